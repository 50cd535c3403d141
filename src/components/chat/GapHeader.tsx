import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '../theme';
import { ChatLookContext } from './colors';

/** The time above messages that follow a silence. */
export function GapHeader({ text }: { text: string | undefined }) {
  const theme = useTheme();
  const { ink } = useContext(ChatLookContext);
  if (!text) return null;
  return (
    <View style={[styles.place, ink && [styles.pill, { backgroundColor: ink.pill }]]}>
      <Text style={[styles.text, { color: ink?.pillText ?? theme.text3 }]}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { alignSelf: 'center', marginTop: 8, marginBottom: 10 },
  pill: { borderRadius: 10, paddingHorizontal: 10, paddingVertical: 3 },
  text: { fontSize: 11.5, fontWeight: '600' },
});
