import type { ViewStyle } from 'react-native';

/** Lengths in pixels, rotation in degrees. What is absent is neutral. */
export interface Pose {
  x?: number;
  y?: number;
  rotation?: number;
  scale?: number;
  scaleX?: number;
  scaleY?: number;
  opacity?: number;
}

/** For each property one value at each offset, or one for all of them; straight lines run between the offsets. */
export type KeyframeTable = {
  /** Positions of the clock, never falling. Before the first and after the last their values hold. */
  offsets: readonly number[];
} & { [Property in keyof Pose]?: Channel };

export type Channel = number | readonly number[];

/** The same entries in the same order as a moving view has them. */
export function poseStyle(pose: Pose): ViewStyle {
  const { x = 0, y = 0, rotation = 0, scale = 1, scaleX = 1, scaleY = 1, opacity } = pose;
  return {
    ...(opacity !== undefined && { opacity }),
    transform: [
      { translateX: x },
      { translateY: y },
      { rotate: `${rotation}deg` },
      { scale },
      { scaleX },
      { scaleY },
    ],
  };
}

/** Whether a property needs no entry of its own. */
export function isNeutral(channel: Channel | undefined, neutral: number): boolean {
  if (typeof channel !== 'object') return channel === undefined || channel === neutral;
  return channel.every((value) => value === neutral);
}
