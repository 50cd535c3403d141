import { Animated } from 'react-native';
import type { LayerPlace } from '#/contract/overlays';
import { NATIVE } from '#/platform/motion';

/** Of a layer or of the media itself: `x` and `y` are fractions of the box. */
export type Place = Required<LayerPlace>;

const PARTS = ['x', 'y', 'scale', 'rotate'] as const;
const GLIDE_MS = 140;
const ARRIVE_MS = 200;

/** A place that follows fingers without anything being drawn anew. */
export interface LivePlace {
  readonly values: Readonly<Record<keyof Place, Animated.Value>>;
  get(): Place;
  move(next: Place): void;
  /** Fingers that take hold of it on its way find it at `next`. */
  glide(next: Place, springs?: boolean): void;
  /** Moves from `from` to the place where it is. */
  arrive(from: Place): void;
}

export function createLivePlace(start: Place): LivePlace {
  let place = start;
  const go = (to: Place, duration: number) => {
    for (const part of PARTS)
      Animated.timing(values[part], { toValue: to[part], duration, useNativeDriver: NATIVE }).start();
  };
  const values = {
    x: new Animated.Value(start.x),
    y: new Animated.Value(start.y),
    scale: new Animated.Value(start.scale),
    rotate: new Animated.Value(start.rotate),
  };
  return {
    values,
    get: () => place,
    move(next) {
      place = next;
      for (const part of PARTS) values[part].setValue(next[part]);
    },
    glide(next, springs = false) {
      place = next;
      if (!springs) return go(next, GLIDE_MS);
      const spring = { damping: 16, stiffness: 220, useNativeDriver: NATIVE };
      for (const part of PARTS) Animated.spring(values[part], { ...spring, toValue: next[part] }).start();
    },
    arrive(from) {
      for (const part of PARTS) values[part].setValue(from[part]);
      go(place, ARRIVE_MS);
    },
  };
}

/** How a view shows a place, given how far apart the two edges of the box are. */
export function movedBy({ values }: LivePlace, width: number, height: number, from = 0) {
  const along = (value: Animated.Value, length: number) =>
    value.interpolate({ inputRange: [0, 1], outputRange: [-from * length, (1 - from) * length] });
  return [{ translateX: along(values.x, width) }, { translateY: along(values.y, height) }];
}

export function shapedBy({ values }: LivePlace) {
  // Turns add up without end.
  const rotate = values.rotate.interpolate({ inputRange: [0, 360], outputRange: ['0deg', '360deg'] });
  return [{ scale: values.scale }, { rotate }];
}
