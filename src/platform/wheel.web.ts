import type { WheelEvent } from 'react';
import type { ViewProps } from 'react-native';

/** How many points a line or a page of the wheel stands for. */
const UNITS = [1, 16, 400];

export function onWheel(roll: (by: number, turned: boolean) => void): ViewProps {
  return {
    onWheel({ deltaX, deltaY, deltaMode, shiftKey }: WheelEvent) {
      // With Shift some browsers roll sideways.
      const by = (deltaY || (shiftKey ? deltaX : 0)) * (UNITS[deltaMode] ?? 1);
      if (by) roll(by, shiftKey);
    },
  } as ViewProps;
}
