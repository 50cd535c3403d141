import type { ViewProps } from 'react-native';

/** For a view that answers a mouse's wheel itself; `turned` says that Shift is held. Phones have none. */
export function onWheel(_roll: (by: number, turned: boolean) => void): ViewProps {
  return {};
}

export interface WheelPinch {
  x: number;
  y: number;
  /** By how much it grows. */
  factor: number;
}

/** A touchpad's pinch, and a mouse's wheel with Ctrl, anywhere: the page isn't enlarged then. Phones have neither. */
export function onWheelPinch(_pinch: (pinch: WheelPinch) => void): () => void {
  return () => undefined;
}
