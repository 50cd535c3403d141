// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import type { GestureResponderEvent, GestureResponderHandlers } from 'react-native';
import { expect, test, vi } from 'vitest';
import { useFingers, type FingerGesture } from './twoFingers';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('#/platform/window', () => ({ frameLeft: () => 100 }));
vi.mock('./overlay/OverlayHost', () => ({ useCovered: () => false }));

function follow(gesture: FingerGesture): GestureResponderHandlers {
  let handlers: GestureResponderHandlers = {};
  function Area() {
    handlers = useFingers(gesture);
    return null;
  }
  act(() => createRoot(document.createElement('div')).render(<Area />));
  return handlers;
}

/** The second finger at that angle, 50 from the first. */
function turned(degrees: number, ...more: object[]) {
  const angle = (degrees * Math.PI) / 180;
  const second = { pageX: 150 + 50 * Math.cos(angle), pageY: 20 + 50 * Math.sin(angle) };
  return { nativeEvent: { touches: [{ pageX: 150, pageY: 20 }, second, ...more] } } as GestureResponderEvent;
}

test('turns add up past a full circle, and another number of fingers begins anew', () => {
  const turns: number[] = [];
  const onBase = vi.fn();
  const onEnd = vi.fn();
  const area = follow({
    onBase,
    onMove: (now, from) => turns.push(Math.round(((now.angle - from.angle) * 180) / Math.PI)),
    onEnd,
  });
  area.onResponderStart!(turned(170));
  expect(onBase.mock.lastCall![0]).toMatchObject({ count: 2, distance: expect.closeTo(50) });
  for (const degrees of [260, 350, 440, 530, 620]) area.onResponderMove!(turned(degrees));
  area.onResponderMove!(turned(530));
  expect(turns).toEqual([90, 180, 270, 360, 450, 360]);

  area.onResponderMove!({ nativeEvent: { touches: [{ pageX: 130, pageY: 8 }] } } as GestureResponderEvent);
  expect(onBase).toHaveBeenCalledTimes(2);
  expect(onBase.mock.lastCall![0]).toMatchObject({ count: 1, middle: { x: 30, y: 8 } });
  area.onResponderRelease!(turned(0));
  area.onResponderTerminate!(turned(0));
  expect([onEnd.mock.calls.length, turns.length]).toEqual([1, 6]);
});
