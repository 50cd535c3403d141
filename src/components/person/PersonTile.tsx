import { useEffect } from 'react';
import { Animated, StyleSheet, Text } from 'react-native';
import type { UserSummary } from '#/contract/user';
import { memo } from '#/lib/memo';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';
import { Avatar } from './Avatar';

interface Props<Who> {
  user: Who;
  selected: boolean;
  onToggle: (user: Who) => void;
  width: number;
}

const PICTURE = 66;
const FRAME = 74;

/** Somebody to be picked, in a grid. */
export const PersonTile = memo(function PersonTile<Who extends UserSummary & { is_me?: boolean }>({
  user,
  selected,
  onToggle,
  width,
}: Props<Who>) {
  const theme = useTheme();
  const picked = useAnimatedValue(selected ? 1 : 0);
  useEffect(() => {
    Animated.spring(picked, {
      toValue: selected ? 1 : 0,
      friction: 4,
      tension: 230,
      useNativeDriver: NATIVE,
    }).start();
  }, [selected, picked]);
  const scale = picked.interpolate({ inputRange: [0, 1], outputRange: [1, 1.14] });
  const name = user.name || user.username;
  return (
    <Touchable
      accessibilityRole="checkbox"
      aria-checked={selected}
      label={name}
      onPress={() => onToggle(user)}
      style={[styles.tile, { width }]}
    >
      <Animated.View style={[styles.frame, { transform: [{ scale }] }]}>
        <Avatar
          name={name}
          size={PICTURE}
          avatarKind={user.avatar_kind}
          avatarRef={user.avatar_ref}
          ring={user.ring}
        />
        <Animated.View style={[styles.ring, { borderColor: theme.primary, opacity: picked }]} />
      </Animated.View>
      <Text
        numberOfLines={1}
        style={[
          styles.name,
          { color: selected ? theme.primary : theme.text, maxWidth: width - 8 },
          selected && styles.picked,
        ]}
      >
        {user.is_me ? 'You' : name}
      </Text>
    </Touchable>
  );
});

const styles = StyleSheet.create({
  tile: { alignItems: 'center', gap: 8, paddingVertical: 10 },
  frame: { width: FRAME, height: FRAME, alignItems: 'center', justifyContent: 'center' },
  ring: { ...StyleSheet.absoluteFill, borderWidth: 3, borderRadius: FRAME / 2, pointerEvents: 'none' },
  name: { fontSize: 12.5 },
  picked: { fontWeight: '700' },
});
