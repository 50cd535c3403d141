import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { useChatColors } from '#/components/chat/colors';
import { BRAND_LINE } from '#/lib/brand';

interface Props {
  mine: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const TOP_LEFT = { x: 0, y: 0 };
const BOTTOM_RIGHT = { x: 1, y: 1 };

/** The shape around what somebody says. */
export function BubbleBox({ mine, style, children }: Props) {
  const { otherBubble } = useChatColors();
  if (!mine)
    return (
      <View style={[styles.bubble, corners.others, { backgroundColor: otherBubble }, style]}>{children}</View>
    );
  return (
    <LinearGradient
      colors={BRAND_LINE}
      start={TOP_LEFT}
      end={BOTTOM_RIGHT}
      style={[styles.bubble, corners.mine, style]}
    >
      {children}
    </LinearGradient>
  );
}

/** The corner at its author's side is the sharp one. */
export const corners = StyleSheet.create({
  mine: { alignSelf: 'flex-end', borderRadius: 18, borderBottomRightRadius: 5 },
  others: { alignSelf: 'flex-start', borderRadius: 18, borderBottomLeftRadius: 5 },
});

const styles = StyleSheet.create({
  bubble: { paddingVertical: 9, paddingHorizontal: 13 },
});
