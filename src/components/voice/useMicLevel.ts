import { useEffect, useEffectEvent } from 'react';
import { Animated } from 'react-native';
import { createNormaliser, METER_MS, readLevel } from '#/lib/voice/levelMeter';
import { NATIVE } from '#/platform/motion';
import type { Recorder } from '#/platform/recorder';

/** Reads the microphone's level while `active`: 0 to 1, every 70 ms. `amp` follows it. */
export function useMicLevel(
  recorder: Recorder | null | undefined,
  active: boolean,
  onLevel?: (level: number) => void,
  amp?: Animated.Value,
): void {
  const tell = useEffectEvent((level: number) => onLevel?.(level));
  useEffect(() => {
    const follow = (toValue: number, duration: number) =>
      amp && Animated.timing(amp, { toValue, duration, useNativeDriver: NATIVE }).start();
    if (!active) {
      follow(0, 200);
      return;
    }
    const normalise = createNormaliser();
    const timer = setInterval(() => {
      const level = normalise(readLevel(recorder)) ?? 0;
      follow(level, 90);
      tell(level);
    }, METER_MS);
    return () => clearInterval(timer);
  }, [recorder, active, amp]);
}
