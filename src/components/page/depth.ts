import { useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { LOW_END } from '#/lib/device';
import { NATIVE } from '#/platform/motion';

// A screen under another full-screen page steps back: a little to the left, smaller, darker. How far each is
// covered (0 to 1) stands in `levels`: the shell's tabs first, then the stacked screens from the bottom up.
const levels: Animated.Value[] = [];
const openScreens: object[] = [];
let scrimMax = 0.4;

/** How far the shell's tab content is covered. */
export const slideDepth = levelAt(0);

/**
 * Takes part in the effect while `open`, and answers how far this screen itself is covered. Without `animateBase`
 * a screen that lies directly on the shell leaves the shell's content where it is.
 */
export function useSlideDepth(open: boolean, animateBase = true): Animated.Value {
  const [cover, setCover] = useState(() => levelAt(1));
  useEffect(() => (open && !LOW_END ? joinStack(animateBase, setCover) : undefined), [open, animateBase]);
  return cover;
}

/** For a covered screen; its own slide goes in front of these. */
export function coverTransform(depth: Animated.Value) {
  return [
    { translateX: depth.interpolate({ inputRange: [0, 1], outputRange: [0, -22] }) },
    { scale: depth.interpolate({ inputRange: [0, 1], outputRange: [1, 0.9] }) },
  ];
}

/** The opacity of the black layer over a covered screen. */
export function coverScrimOpacity(depth: Animated.Value) {
  return depth.interpolate({ inputRange: [0, 1], outputRange: [0, scrimMax] });
}

export function setCoverScrimMax(opacity: number): void {
  scrimMax = opacity;
}

/** Lays a screen on the stack and tells it which level covers it from now on. The returned function takes it off. */
function joinStack(animateBase: boolean, covered: (level: Animated.Value) => void): () => void {
  const screen = {};
  const position = openScreens.push(screen) - 1;
  covered(levelAt(position + 1));
  const below = position === 0 && !animateBase ? null : levelAt(position);
  moveLevel(below, 1, 240, Easing.out(Easing.cubic));
  return () => {
    const at = openScreens.indexOf(screen);
    if (at >= 0) openScreens.splice(at, 1);
    moveLevel(below, 0, 200, Easing.inOut(Easing.cubic));
  };
}

function levelAt(index: number): Animated.Value {
  return (levels[index] ??= new Animated.Value(0));
}

function moveLevel(
  level: Animated.Value | null,
  toValue: number,
  duration: number,
  easing: (t: number) => number,
): void {
  if (!level) return;
  level.stopAnimation();
  Animated.timing(level, { toValue, duration, easing, useNativeDriver: NATIVE }).start();
}
