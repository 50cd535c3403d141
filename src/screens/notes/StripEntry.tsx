import { type ReactNode, type RefObject, useRef } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Avatar, type PersonLook } from '#/components/person/Avatar';
import { OnlineDot } from '#/components/person/OnlineDot';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';

/** The distance between two faces: as wide as a bubble, since a phone gives no touches beyond a view's edge. */
export const ENTRY_W = 82;
/** Room above the face. */
const HEAD = 40;
const FACE = 56;
/** The size of a face with a profile ring: together they take the room of a face without one. */
const RINGED = 46;
const LABEL_W = 64;

interface Props extends PersonLook {
  name: string;
  /** Under the face. */
  label: string;
  /** What a press does. */
  action: string;
  online?: boolean;
  faceRef?: RefObject<View | null>;
  faceStyle?: { transform: { scale: Animated.AnimatedInterpolation<number> }[] };
  onPress: () => void;
  /** Lies over the face. */
  children?: ReactNode;
}

/** One face of the strip. */
export function StripEntry({
  name,
  label,
  action,
  online = false,
  faceRef,
  faceStyle,
  onPress,
  children,
  ...look
}: Props) {
  const theme = useTheme();
  const own = useRef<View>(null);
  return (
    <View style={styles.entry}>
      <Touchable label={action} onPress={onPress} style={styles.button}>
        <Animated.View ref={faceRef ?? own} collapsable={false} style={faceStyle}>
          <Avatar name={name} size={look.ring ? RINGED : FACE} style={look.ring && styles.ringed} {...look} />
          {online && <OnlineDot edge={theme.bg} edgeWidth={2.5} style={styles.online} />}
        </Animated.View>
        <Text numberOfLines={1} style={[styles.label, { color: theme.text }]}>
          {label}
        </Text>
      </Touchable>
      {children}
    </View>
  );
}

/** Places of what floats above a face. */
export const above = StyleSheet.create({
  bubble: {
    position: 'absolute',
    top: HEAD - 30,
    left: (ENTRY_W - FACE) / 2 - 8,
    right: (ENTRY_W - FACE) / 2 - 8,
  },
  pill: {
    position: 'absolute',
    top: HEAD - 24,
    left: (ENTRY_W - FACE) / 2 + 2,
    right: (ENTRY_W - FACE) / 2 + 2,
  },
});

const styles = StyleSheet.create({
  entry: { width: ENTRY_W, alignItems: 'center' },
  button: { width: LABEL_W, alignItems: 'center', paddingTop: HEAD },
  ringed: { margin: (FACE - RINGED) / 2 },
  online: { right: 0, bottom: 0 },
  label: { fontSize: 11.5, maxWidth: LABEL_W, marginTop: 6 },
});
