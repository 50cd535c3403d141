import type { View } from 'react-native';
import { frameLeft } from '#/platform/window';

/** A rectangle that counts from the top left of the phone frame. */
export interface ScreenRect {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** Where a view stands now; null when it can't be measured (gone, or without size). */
export function measureInFrame(view: View | null): Promise<ScreenRect | null> {
  return new Promise((resolve) => {
    if (!view) return resolve(null);
    view.measureInWindow((x, y, w, h) => {
      const measured = [x, y, w, h].every(Number.isFinite) && w > 0 && h > 0;
      resolve(measured ? { x: x - frameLeft(), y, w, h } : null);
    });
  });
}
