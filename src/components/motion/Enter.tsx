import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Easing, type StyleProp, type ViewStyle } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from './useAnimatedValue';

interface Props {
  /** Its place in the order of entering. */
  index?: number;
  /** How far below its place it starts. */
  from?: number;
  spring?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

const WINDOW_MS = 12_000;
let windowEnds = 0;

/** What appears within the next seconds comes in with a movement. For the moment after signing in. */
export function playEntrance(): void {
  windowEnds = Date.now() + WINDOW_MS;
}

const isEntrance = () => Date.now() < windowEnds;

/** Rises and fades in after signing in, one `index` after another; at any other time it is simply there. */
export function Enter({ index = 0, from = 90, spring = false, style, children }: Props) {
  const [enters] = useState(isEntrance);
  const progress = useAnimatedValue(enters ? 0 : 1);
  const [start] = useState({ index, spring });

  useEffect(() => {
    if (!enters) return;
    const run = { toValue: 1, delay: start.index * 140, useNativeDriver: NATIVE };
    const move = start.spring
      ? Animated.spring(progress, { ...run, stiffness: 140, damping: 13, mass: 0.9 })
      : Animated.timing(progress, { ...run, duration: 620, easing: Easing.out(Easing.cubic) });
    move.start();
    return () => move.stop();
  }, [enters, progress, start]);

  if (!enters) return <Animated.View style={style}>{children}</Animated.View>;
  const motion = {
    opacity: progress.interpolate({ inputRange: [0, 0.5], outputRange: [0, 1], extrapolate: 'clamp' }),
    transform: [{ translateY: progress.interpolate({ inputRange: [0, 1], outputRange: [from, 0] }) }],
  };
  return <Animated.View style={[style, motion]}>{children}</Animated.View>;
}
