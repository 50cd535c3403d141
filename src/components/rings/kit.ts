// What ring art is drawn with: SVG text in a box of 100 by 100 units around (50, 50). Angles are degrees clockwise
// from the top. Gradient ids hold within one layer, since every layer is a picture of its own.

/** How much wider a ring's box is than the avatar in its middle. */
export const FACTOR = 1.42;
/** Where the avatar's edge lies. */
export const AV_R = 50 / FACTOR;

export interface RingLayer {
  /** Clockwise turns per loop. */
  k: number;
  /** Periods per loop, lowest and highest opacity, shift in periods. */
  pulse?: readonly [cycles: number, low: number, high: number, phase: number];
  /** A third of the levels per loop, lowest and highest opacity. Without a pulse only. */
  flicker?: readonly [n: number, low: number, high: number];
  /** Drawn on small avatars too. */
  core?: boolean;
  el: string;
}

export interface RingArt {
  /** Back to front. */
  layers: readonly RingLayer[];
}

/** The angles between `count` pieces spread evenly. */
export function spread(count: number, draw: (angle: number, index: number) => string, start = 0): string {
  return Array.from({ length: count }, (_, index) => draw((index * 360) / count + start, index)).join('');
}

export function at(angles: readonly number[], draw: (angle: number, index: number) => string): string {
  return angles.map(draw).join('');
}

export function polar(angle: number, distance: number): [x: number, y: number] {
  const radians = ((angle - 90) * Math.PI) / 180;
  return [round(50 + distance * Math.cos(radians)), round(50 + distance * Math.sin(radians))];
}

/** The place of a piece that stands on the ring and points outwards. */
export function placed(angle: number, distance: number, turn = angle, scale = 1): string {
  return `translate(${polar(angle, distance).join(' ')}) rotate(${round(turn)}) scale(${round(scale)})`;
}

interface TrackProps {
  r: number;
  w: number;
  stroke: string;
  op?: number;
  dash?: string;
  cap?: 'round';
}

/** A circle around the avatar. Its dashes begin at 3 o'clock. */
export function Track({ r, w, stroke, op = 1, dash, cap }: TrackProps): string {
  return (
    `<circle cx="50" cy="50" r="${r}" fill="none" stroke="${stroke}" stroke-width="${w}" stroke-opacity="${op}"` +
    `${dash ? ` stroke-dasharray="${dash}"` : ''}${cap ? ` stroke-linecap="${cap}"` : ''}/>`
  );
}

export function Dot({
  x,
  y,
  r = 1,
  fill = '#fff',
  op = 1,
}: {
  x: number;
  y: number;
  r?: number;
  fill?: string;
  op?: number;
}) {
  return `<circle cx="${x}" cy="${y}" r="${round(r)}" fill="${fill}" fill-opacity="${round(op)}"/>`;
}

export function dotAt(angle: number, distance: number, r: number, fill = '#fff'): string {
  const [x, y] = polar(angle, distance);
  return Dot({ x, y, r, fill });
}

/** A four-pointed star. */
export function Spark({
  x,
  y,
  s = 1,
  fill = '#fff',
  op = 1,
}: {
  x: number;
  y: number;
  s?: number;
  fill?: string;
  op?: number;
}) {
  return (
    `<path d="M0-2.8.7-.7 2.8 0 .7.7 0 2.8-.7.7-2.8 0-.7-.7Z" transform="translate(${x} ${y}) scale(${round(s)})" ` +
    `fill="${fill}" fill-opacity="${op}"/>`
  );
}

export function sparkAt(angle: number, distance: number, s: number, fill: string): string {
  const [x, y] = polar(angle, distance);
  return Spark({ x, y, s, fill });
}

type Stop = readonly [offset: number, color: string, opacity?: number];
interface GradProps {
  id: string;
  stops: readonly Stop[];
  x1?: number;
  y1?: number;
  x2?: number;
  y2?: number;
}

/** Across the box of the shape that it paints, from its top left to its bottom right unless told otherwise. */
export function Grad({ id, stops, x1 = 0, y1 = 0, x2 = 1, y2 = 1 }: GradProps): string {
  return (
    `<defs><linearGradient id="${id}" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">` +
    `${stopTags(stops)}</linearGradient></defs>`
  );
}

/** From the foot of a shape to its top. */
export function upward(id: string, stops: readonly Stop[]): string {
  return Grad({ id, stops, x1: 0, y1: 1, x2: 0, y2: 0 });
}

/** A sphere lit from the top left. */
export function Radial({ id, stops }: Pick<GradProps, 'id' | 'stops'>): string {
  return `<defs><radialGradient id="${id}" cx="0.35" cy="0.35" r="0.75">${stopTags(stops)}</radialGradient></defs>`;
}

export function planet(angle: number, distance: number, r: number, gradient: string): string {
  return dotAt(angle, distance, r, `url(#${gradient})`);
}

/** A tongue of fire, its tip away from the avatar. */
export function flame(angle: number, distance: number, h: number, w: number, fill: string): string {
  const left = [-1.4 * w, -0.4 * h, -0.3 * w, -0.62 * h, 0, -h].map(round);
  const right = [0.5 * w, -0.6 * h, 1.5 * w, -0.4 * h, w, 0].map(round);
  return `<path d="M${round(-w)} 0C${left.join(' ')}C${right.join(' ')}Z" transform="${placed(angle, distance)}" fill="${fill}"/>`;
}

/** Painted with the layer's gradient "lf". */
export function leaf(angle: number, distance: number, scale: number, tilt: 1 | -1): string {
  return (
    '<path d="M0 0C3.2-2 5.2-6.2 0-10.5C-5.2-6.2-3.2-2 0 0Z" ' +
    `transform="${placed(angle, distance, angle + 38 * tilt, scale)}" ` +
    'fill="url(#lf)" stroke="#bbf7d0" stroke-width="0.3" stroke-opacity="0.5"/>'
  );
}

/** The outline of a wavy circle. */
export function vinePath(r: number, amp: number, phase: number, waves = 10): string {
  const points = Array.from({ length: 121 }, (_, step) => {
    const angle = 3 * step;
    return polar(angle, r + amp * Math.sin((waves * angle * Math.PI) / 180 + phase));
  });
  return closed(points);
}

/** A lying eight, `a` from its middle to either end. */
export function lemn(a: number, n = 72): string {
  const points = Array.from({ length: n + 1 }, (_, step) => {
    const turn = (2 * Math.PI * step) / n;
    const x = (a * Math.cos(turn)) / (1 + Math.sin(turn) ** 2);
    return [round(50 + x), round(50 + x * Math.sin(turn))] as const;
  });
  return closed(points);
}

export function round(value: number): number {
  return Math.round(value * 100) / 100;
}

function closed(points: readonly (readonly [number, number])[]): string {
  return `M${points.map(([x, y]) => `${x} ${y}`).join('L')}Z`;
}

function stopTags(stops: readonly Stop[]): string {
  return stops
    .map(
      ([offset, color, opacity = 1]) =>
        `<stop offset="${offset}" stop-color="${color}" stop-opacity="${opacity}"/>`,
    )
    .join('');
}
