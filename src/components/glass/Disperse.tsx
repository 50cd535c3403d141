import type { ReactNode } from 'react';
import { Animated, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { BLUE, PINK } from './faceLooks';

interface Props {
  /** 0 at rest. */
  amount: Animated.Value | Animated.AnimatedInterpolation<number>;
  render: (color: string) => ReactNode;
  color: string;
  /** How far the coloured copies slide apart. */
  spread?: number;
  /** How much the icon grows. */
  lens?: number;
  style?: StyleProp<ViewStyle>;
}

/** An icon seen through a lens: a pink and a blue copy slide out from under it. */
export function Disperse({ amount, render, color, spread = 2, lens = 0.08, style }: Props) {
  const scale = amount.interpolate({ inputRange: [0, 1], outputRange: [1, 1 + lens] });
  const opacity = amount.interpolate({
    inputRange: [0, 0.2, 1],
    outputRange: [0, 0.3, 0.55],
    extrapolate: 'clamp',
  });
  const copy = (tint: string, shift: number) => {
    const translateX = amount.interpolate({ inputRange: [0, 1], outputRange: [0, shift] });
    return (
      <Animated.View
        style={[
          StyleSheet.absoluteFill,
          styles.centred,
          styles.untouchable,
          { opacity, transform: [{ translateX }, { scale }] },
        ]}
      >
        {render(tint)}
      </Animated.View>
    );
  };
  return (
    <View style={[styles.centred, style]}>
      {copy(PINK, -spread)}
      {copy(BLUE, spread)}
      <Animated.View style={{ transform: [{ scale }] }}>{render(color)}</Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  untouchable: { pointerEvents: 'none' },
});
