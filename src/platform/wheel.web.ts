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
  addEventListener('wheel', turn, { passive: false });
  return () => removeEventListener('wheel', turn);
}
