import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { SkipLinkProps } from './SkipLink';

/** Seen only while it has the focus. */
export function SkipLink({ to }: SkipLinkProps) {
  const { text, bg } = useTheme();
  const [focused, setFocused] = useState(false);
  function skip() {
    const bar = to.current as HTMLElement | null;
    bar?.querySelector<HTMLElement>('[role=tab][aria-selected=true]')?.focus();
  }
  return (
    <Touchable
      onPress={skip}
      onFocus={() => setFocused(true)}
      onBlur={() => setFocused(false)}
      style={[styles.link, { backgroundColor: text }, !focused && styles.unseen]}
    >
      <Text style={[styles.text, { color: bg }]}>Go to the tabs</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  link: {
    position: 'absolute',
    top: 8,
    left: 12,
    zIndex: 3,
    height: 40,
    justifyContent: 'center',
    paddingHorizontal: 18,
    borderRadius: 20,
  },
  unseen: { opacity: 0, pointerEvents: 'none' },
  text: { fontSize: 14.5, fontWeight: '700' },
});
