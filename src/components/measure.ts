import type { View } from 'react-native';

/** A rectangle that counts from the top left of the phone frame. */
export interface ScreenRect {
  x: number;
  y: number;
  w: number;
  h: number;
}

let frame: View | null = null;

/** The overlay host names the view that fills the frame. */
export function setFrame(view: View | null): void {
  frame = view;
}

/** Where a view stands now; null when it can't be measured (gone, or without size). */
export async function measureInFrame(view: View | null): Promise<ScreenRect | null> {
  // The window begins elsewhere: beside the frame in a wide browser, and below the status bar on a phone.
  const [rect, origin] = await Promise.all([measureInWindow(view), measureInWindow(frame)]);
  return rect && origin && { ...rect, x: rect.x - origin.x, y: rect.y - origin.y };
}

function measureInWindow(view: View | null): Promise<ScreenRect | null> {
  return new Promise((resolve) => {
    if (!view) return resolve(null);
    view.measureInWindow((x, y, w, h) => {
      const measured = [x, y, w, h].every(Number.isFinite) && w > 0 && h > 0;
      resolve(measured ? { x, y, w, h } : null);
    });
  });
}
