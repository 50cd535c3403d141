/*
 * Gives a labelled button that owns one open flag and passes it, with a function that clears it,
 * to whatever the caller wants opened; the bare button can also be used alone.
 */
import { useState, type ReactNode } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import { useTheme } from '#/components/theme';

interface Props {
  label: string;
  /**
   * Runs on each render, closed or open, so the content can stay mounted and take `open` as a
   * prop.
   */
  children: (open: boolean, close: () => void) => ReactNode;
}

/** A button, and what it opens. */
export function Opens({ label, children }: Props) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Press label={label} onPress={() => setOpen(true)} />
      {children(open, () => setOpen(false))}
    </>
  );
}

export function Press({ label, onPress }: { label: string; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={[styles.button, { backgroundColor: theme.fill }]}
    >
      <Text style={[styles.label, { color: theme.text }]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: { padding: 12, borderRadius: 12, marginVertical: 4, alignItems: 'center' },
  label: { fontSize: 15, fontWeight: '600' },
});
