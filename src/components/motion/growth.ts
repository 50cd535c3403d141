import { Animated } from 'react-native';
import type { ScreenRect } from '../measure';

/** Where a card begins to grow, seen from its place at rest: its centre's distance and its scale. */
export interface GrowthStart {
  dx: number;
  dy: number;
  scale: number;
}

/** The start at which a card that rests in `box` covers `rect` with its width; in place and small without both. */
export function startFrom(
  rect: ScreenRect | null | undefined,
  box: ScreenRect | null,
  restWidth?: number,
): GrowthStart {
  if (!rect || !box || box.w <= 0) return { dx: 0, dy: 0, scale: 0.3 };
  return {
    dx: rect.x + rect.w / 2 - (box.x + box.w / 2),
    dy: rect.y + rect.h / 2 - (box.y + box.h / 2),
    scale: Math.min(1, Math.max(0.08, rect.w / Math.max(1, restWidth || box.w))),
  };
}

/** A card on its way between a start that can be set anew (`from`) and its place at rest, with its style. */
export function createGrowth() {
  const p = new Animated.Value(0);
  const dx = new Animated.Value(0);
  const dy = new Animated.Value(0);
  const scale = new Animated.Value(1);
  const remaining = Animated.subtract(1, p);
  return {
    /** 0 at the start, 1 at rest. */
    p,
    from(start: GrowthStart) {
      dx.setValue(start.dx);
      dy.setValue(start.dy);
      scale.setValue(start.scale);
    },
    style: {
      opacity: p.interpolate({ inputRange: [0, 0.05], outputRange: [0, 1], extrapolate: 'clamp' }),
      transform: [
        { translateX: Animated.multiply(dx, remaining) },
        { translateY: Animated.multiply(dy, remaining) },
        { scale: Animated.add(1, Animated.multiply(Animated.subtract(scale, 1), remaining)) },
      ],
    },
  };
}
