export interface Zoom {
  x: number;
  y: number;
  scale: number;
}

export interface Grip {
  middle: { x: number; y: number };
  distance: number;
  count: number;
}

export const FITTED: Zoom = { x: 0, y: 0, scale: 1 };
const LEAST = 0.7;
const MOST = 5;
/** Anything less counts as not zoomed. */
export const ZOOMED = 1.02;

/** Where a picture in the middle of a window goes with the fingers: the point beneath them stays there. */
export function zoomed(base: Zoom, from: Grip, now: Grip, size: { width: number; height: number }): Zoom {
  const pinches = now.count >= 2;
  const scale = pinches
    ? Math.min(MOST, Math.max(LEAST, (base.scale * now.distance) / from.distance))
    : base.scale;
  const part = scale / base.scale;
  const centred = (at: number, length: number) => (pinches ? at - length / 2 : 0);
  const place = (start: number, at: number, to: number, length: number) => {
    const focus = centred(at, length);
    const free = focus + part * (start - focus) + (to - at);
    const most = (length * Math.max(0, scale - 1)) / 2;
    return Math.min(most, Math.max(-most, free));
  };
  return {
    scale,
    x: place(base.x, from.middle.x, now.middle.x, size.width),
    y: place(base.y, from.middle.y, now.middle.y, size.height),
  };
}
