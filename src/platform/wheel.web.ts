import type { WheelEvent as Turn } from 'react';
import type { ViewProps } from 'react-native';
import type { WheelPinch } from './wheel';

/** How many points a line or a page of the wheel stands for. */
const UNITS = [1, 16, 400];

export function onWheel(roll: (by: number, turned: boolean) => void): ViewProps {
  return {
    onWheel({ deltaX, deltaY, deltaMode, shiftKey }: Turn) {
      // With Shift some browsers roll sideways.
      const by = (deltaY || (shiftKey ? deltaX : 0)) * (UNITS[deltaMode] ?? 1);
      if (by) roll(by, shiftKey);
    },
  } as ViewProps;
}

/** A mouse's notch is a hundred points, a touchpad's pinch goes by a few at a time. */
const NOTCH = 25;

export function onWheelPinch(pinch: (pinch: WheelPinch) => void): () => void {
  function turn(event: WheelEvent) {
    if (!event.ctrlKey) return;
    event.preventDefault();
    const by = event.deltaY * (UNITS[event.deltaMode] ?? 1);
    const factor = Math.exp(-Math.max(-NOTCH, Math.min(NOTCH, by)) / 100);
    pinch({ x: event.clientX, y: event.clientY, factor });
  }
  let before = 1;
  function spread(event: Event) {
    event.preventDefault();
    const { clientX: x, clientY: y, scale } = event as PinchEvent;
    if (event.type === 'gesturechange') pinch({ x, y, factor: scale / before });
    before = scale;
  }
  const watching = new AbortController();
  const options = { signal: watching.signal, passive: false };
  addEventListener('wheel', turn, options);
  // Safari on a Mac turns no wheel for a touchpad's pinch. On an iPhone two fingers are counted already.
  if (!('ontouchend' in window))
    for (const name of ['gesturestart', 'gesturechange']) addEventListener(name, spread, options);
  return () => watching.abort();
}

/** Only Safari has such events. `scale` counts from where the fingers began. */
interface PinchEvent extends Event {
  clientX: number;
  clientY: number;
  scale: number;
}
