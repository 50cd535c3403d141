// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import type { GestureResponderEvent, GestureResponderHandlers } from 'react-native';
import { expect, test, vi } from 'vitest';
import { useViewerTouch } from './useViewerTouch';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('#/components/overlay/OverlayHost', () => ({ useCovered: () => false }));

test('a video is thrown away by a drag, and not by the second finger of a pinch', () => {
  const onThrow = vi.fn();
  const onTap = vi.fn();
  let viewer: GestureResponderHandlers = {};
  function Viewer() {
    viewer = useViewerTouch({ zooms: false, onTap, onThrow }).handlers;
    return null;
  }
  act(() => createRoot(document.createElement('div')).render(<Viewer />));
  /** Fingers at these heights, a tenth of a second after the ones before. */
  let timestamp = 0;
  const at = (...heights: number[]) => {
    const touches = heights.map((pageY) => ({ pageX: 100, pageY }));
    return { nativeEvent: { touches, timestamp: (timestamp += 100) } } as unknown as GestureResponderEvent;
  };

  viewer.onResponderStart!(at(200));
  viewer.onResponderStart!(at(200, 500));
  viewer.onResponderMove!(at(260, 440));
  viewer.onResponderMove!(at(440));
  viewer.onResponderRelease!(at());
  expect([onThrow, onTap].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);

  viewer.onResponderStart!(at(200));
  viewer.onResponderMove!(at(230));
  viewer.onResponderStart!(at(230, 530));
  viewer.onResponderMove!(at(240, 540));
  viewer.onResponderRelease!(at());
  expect(onThrow).not.toHaveBeenCalled();

  viewer.onResponderStart!(at(200));
  viewer.onResponderMove!(at(330));
  viewer.onResponderRelease!(at());
  expect(onThrow).toHaveBeenCalledOnce();
});
