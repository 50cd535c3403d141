import { Vibration } from 'react-native';

/** A phone without a vibrator, and a browser that has none, stay still. */
export function vibrate(ms: number): void {
  Vibration.vibrate(ms);
}
