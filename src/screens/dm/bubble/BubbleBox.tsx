import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { useChatColors } from '#/components/chat/colors';
import { BrandGround } from './BrandGround';

interface Props {
  mine: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** The shape around what somebody says. */
export function BubbleBox({ mine, style, children }: Props) {
  const { otherBubble, rim } = useChatColors();
  if (!mine)
    return (
      <View style={[styles.bubble, corners.others, { backgroundColor: otherBubble }, rim, style]}>
        {children}
      </View>
    );
  return <BrandGround style={[styles.bubble, corners.mine, style]}>{children}</BrandGround>;
}

/** The corner at its author's side is the sharp one. */
export const corners = StyleSheet.create({
  mine: { alignSelf: 'flex-end', borderRadius: 18, borderBottomRightRadius: 5 },
  others: { alignSelf: 'flex-start', borderRadius: 18, borderBottomLeftRadius: 5 },
});

const styles = StyleSheet.create({
  // Also a word that is longer than a line stays inside.
  bubble: { maxWidth: '100%', paddingVertical: 9, paddingHorizontal: 13 },
});
