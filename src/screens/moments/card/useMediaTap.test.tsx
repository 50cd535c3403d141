// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import type { GestureResponderEvent } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { useMediaTap } from './useMediaTap';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('#/components/motion/heartBursts', () => ({ useHeartBursts: () => ({ spawn: () => undefined }) }));
vi.mock('#/components/pointIn', () => ({ pointIn: async () => ({ x: 0, y: 0 }) }));

test('two quick taps like also where a busy phone hears late of the second one', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const onDouble = vi.fn();
  let taps!: ReturnType<typeof useMediaTap>;
  function Photo() {
    taps = useMediaTap({ box: { current: null }, onDouble });
    return null;
  }
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<Photo />));
  const tapAt = (timestamp: number) => taps.onPress({ nativeEvent: { timestamp } } as GestureResponderEvent);
  tapAt(1_000);
  vi.advanceTimersByTime(500);
  tapAt(1_120);
  expect(onDouble).toHaveBeenCalledOnce();
  tapAt(5_000);
  tapAt(5_600);
  expect(onDouble).toHaveBeenCalledOnce();
  act(() => root.unmount());
});
