import { type ReactNode, useMemo } from 'react';
import { Animated, Easing, type StyleProp, type ViewStyle } from 'react-native';
import { type Channel, type KeyframeTable, type Pose, isNeutral, poseStyle } from './keyframeTable';

export type { KeyframeTable, Pose } from './keyframeTable';

/** Runs evenly from 0 to 1 and moves all views that were given it, without any work of the logic thread. */
export interface Clock {
  /** From 0, also when it runs already. */
  start(): void;
  /** Stays where it is. */
  stop(): void;
  /** Jumps to its end and stays there. */
  finish(): void;
}

export interface ClockOptions {
  /** Of one run from 0 to 1, in milliseconds. */
  duration: number;
  /** Begins again at its end; without it the clock stays there. */
  endless?: boolean;
}

interface PhoneClock extends Clock {
  position: Animated.Value;
}

/** A clock that rests at 0. */
export function createClock({ duration, endless = false }: ClockOptions): Clock {
  const position = new Animated.Value(0);
  const run = { toValue: 1, duration, easing: Easing.linear, isInteraction: false, useNativeDriver: true };
  const clock: PhoneClock = {
    position,
    start() {
      position.setValue(0);
      const once = Animated.timing(position, run);
      (endless ? Animated.loop(once) : once).start();
    },
    stop: () => position.stopAnimation(),
    finish: () => position.setValue(1),
  };
  return clock;
}

export type KeyframeViewProps = { style?: StyleProp<ViewStyle>; children?: ReactNode } & (
  | { clock: Clock; table: KeyframeTable; pose?: undefined }
  | { pose: Pose; clock?: undefined; table?: undefined }
);

/**
 * A view that a clock moves through a table, or one that stands in a pose. It turns and grows about its middle and takes
 * no touches. A new table doesn't disturb the clock, and a view that comes late joins where the clock is.
 */
export function KeyframeView({ clock, table, pose, style, children }: KeyframeViewProps) {
  const moved = useMemo(
    () => (clock ? movingStyle((clock as PhoneClock).position, table) : poseStyle(pose)),
    [clock, table, pose],
  );
  return (
    <Animated.View
      pointerEvents="none"
      renderToHardwareTextureAndroid={clock !== undefined}
      style={[style, moved]}
    >
      {children}
    </Animated.View>
  );
}

function movingStyle(position: Animated.Value, table: KeyframeTable) {
  const inputRange = [...table.offsets];
  const along = (channel: Channel) =>
    typeof channel === 'number'
      ? channel
      : position.interpolate({ inputRange, outputRange: [...channel], extrapolate: 'clamp' });
  const turn = (channel: Channel) => {
    const degrees = typeof channel === 'number' ? inputRange.map(() => channel) : channel;
    const outputRange = degrees.map((value) => `${value}deg`);
    return position.interpolate({ inputRange, outputRange, extrapolate: 'clamp' });
  };
  const { x = 0, y = 0, rotation = 0, scale = 1, scaleX = 1, scaleY = 1, opacity } = table;
  return {
    ...(opacity !== undefined && { opacity: along(opacity) }),
    transform: [
      { translateX: along(x) },
      { translateY: along(y) },
      ...(isNeutral(rotation, 0) ? [] : [{ rotate: turn(rotation) }]),
      ...(isNeutral(scale, 1) ? [] : [{ scale: along(scale) }]),
      ...(isNeutral(scaleX, 1) ? [] : [{ scaleX: along(scaleX) }]),
      ...(isNeutral(scaleY, 1) ? [] : [{ scaleY: along(scaleY) }]),
    ],
  };
}
