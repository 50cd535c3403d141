/** The square that a round picture is cut from, in fractions of the photo. */
export interface AvatarCrop {
  x: number;
  y: number;
  w: number;
  h: number;
  /** Degrees clockwise; absent for a photo that stands upright. */
  rot?: number;
}

/** How the photo lies under the circle: the centre's offset, the scale and the angle in radians. */
export interface Framing {
  x: number;
  y: number;
  scale: number;
  angle: number;
}

export interface Photo {
  width: number;
  height: number;
}

export interface Point {
  x: number;
  y: number;
}

const MIN_SCALE = 0.5;
const MAX_SCALE = 2.5;
export const UPRIGHT: Framing = { x: 0, y: 0, scale: MIN_SCALE, angle: 0 };

/** Screen units per photo pixel at scale 1: at the smallest scale the short side fills the circle. */
export function layoutFactor({ width, height }: Photo, circle: number): number {
  return (circle / Math.min(width, height)) * 2;
}

/** The nearest framing that leaves no part of the circle uncovered. */
export function clampFraming(framing: Framing, photo: Photo, circle: number): Framing {
  const [cos, sin] = [Math.cos(framing.angle), Math.sin(framing.angle)];
  const reach = Math.abs(cos) + Math.abs(sin);
  const scale = Math.max(framing.scale, MIN_SCALE * reach);
  const unit = layoutFactor(photo, circle) * scale;
  const room = (side: number) => Math.max(0, (side * unit - circle * reach) / 2);
  const within = (value: number, most: number) => Math.min(most, Math.max(-most, value));
  const u = within(framing.x * cos + framing.y * sin, room(photo.width));
  const v = within(-framing.x * sin + framing.y * cos, room(photo.height));
  return { x: u * cos - v * sin, y: u * sin + v * cos, scale, angle: framing.angle };
}

/** Two fingers turn and scale the photo about the point between them, and carry it along. */
export interface Pinch {
  middle: Point;
  distance: number;
  angle: number;
}

/** `from` counts from the circle's centre, as `to` does. */
export function pinchFraming(start: Framing, from: Pinch, to: Pinch): Framing {
  const scale = Math.min(MAX_SCALE, Math.max(MIN_SCALE, (start.scale * to.distance) / from.distance));
  const ratio = scale / start.scale;
  const turn = to.angle - from.angle;
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  const [dx, dy] = [start.x - from.middle.x, start.y - from.middle.y];
  return {
    x: to.middle.x + ratio * (cos * dx - sin * dy),
    y: to.middle.y + ratio * (sin * dx + cos * dy),
    scale,
    angle: start.angle + turn,
  };
}

export function cropOf({ x, y, scale, angle }: Framing, photo: Photo, circle: number): AvatarCrop {
  const unit = layoutFactor(photo, circle) * scale;
  const side = circle / unit;
  const { width, height } = photo;
  const rot = ((((angle * 180) / Math.PI) % 360) + 360) % 360;
  if (rot >= 0.5 && rot <= 359.5) {
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    const [u, v] = [-x / unit, -y / unit];
    const centre = { x: width / 2 + u * cos + v * sin, y: height / 2 - u * sin + v * cos };
    return {
      x: (centre.x - side / 2) / width,
      y: (centre.y - side / 2) / height,
      w: side / width,
      h: side / height,
      rot,
    };
  }
  const along = (length: number, offset: number) => {
    const share = Math.min(1, side / length);
    const start = Math.max(0, (length / 2 - offset / unit - side / 2) / length);
    return { share, start: Math.min(start, 1 - share) };
  };
  const [across, down] = [along(width, x), along(height, y)];
  return { x: across.start, y: down.start, w: across.share, h: down.share };
}
