// Puts motifs on a sheet of 390 by 844 and makes it a finished print. The order of the draws is part of every picture.
import { draw, grainDef, halftone, pick, r1, r3, rng } from '../kit';
import { S } from '../motifs';
import { box, coverDoc, path, type SpritePainter } from '../svg';

const WIDTH = 390;
const HEIGHT = 844;

/** A second print of a motif in one ink, beside its place and behind it. */
export interface Misregistration {
  ink: string;
  dx: number;
  dy: number;
}

export type ScatterItem = readonly [key: keyof typeof S, c1: string, c2?: string, c3?: string];

export interface ScatterOptions {
  cols?: number;
  rows?: number;
  /** Makes the motifs larger, and from 1.2 on the grid wider. */
  k?: number;
  items: readonly ScatterItem[];
  size: readonly [number, number];
  rot?: number;
  jitter?: number;
  /** How likely a place stays empty. */
  skip?: number;
  /** Odd rows lie half a place further. */
  stagger?: boolean;
  /** For items without a second colour. */
  paper: string;
  mis?: string;
  dx?: number;
  dy?: number;
}

export interface SvgParts {
  defs: string;
  body: string;
}

export function place(
  painter: SpritePainter,
  x: number,
  y: number,
  scale: number,
  rot: number,
  c1: string,
  c2: string,
  c3: string,
  mis?: Misregistration,
): string {
  const where = `translate(${r1(x)},${r1(y)}) rotate(${r1(rot)}) scale(${r3(scale)})`;
  const print = `<g transform="${where}">${painter(c1, c2, c3)}</g>`;
  if (!mis?.ink) return print;
  const beside = `translate(${mis.dx},${mis.dy}) ${where}`;
  return `<g transform="${beside}" opacity="0.85">${painter(mis.ink, mis.ink, mis.ink)}</g>${print}`;
}

/** Motifs on a grid that is staggered and shaken. */
export function scatter(seed: number, options: ScatterOptions): string {
  const { k = 1.45, items, size, rot = 20, jitter = 0.28, skip, stagger = true, paper } = options;
  const next = rng(seed);
  const thinned = k > 1.2 ? 1.3 : 1;
  const cols = Math.max(2, Math.round((options.cols || 4) / thinned));
  const rows = Math.max(3, Math.round((options.rows || 9) / thinned));
  const width = WIDTH / cols;
  const height = HEIGHT / rows;
  const mis = options.mis && { ink: options.mis, dx: options.dx ?? 3.2, dy: options.dy ?? -2.4 };

  let body = '';
  for (let row = -1; row <= rows; row++) {
    for (let column = -1; column <= cols; column++) {
      if (skip && next() < skip) {
        next();
        next();
        continue;
      }
      const jx = draw(next, -width, width) * jitter;
      const jy = draw(next, -height, height) * jitter;
      const [key, c1, c2 = paper, c3 = c1] = pick(next, items);
      const scale = draw(next, ...size) * k;
      const angle = draw(next, -rot, rot);
      const shift = row % 2 && stagger ? width / 2 : 0;
      const x = column * width + width / 2 + shift + jx;
      const y = row * height + height / 2 + jy;
      body += place(S[key], x, y, scale, angle, c1, c2, c3, mis || undefined);
    }
  }
  return body;
}

export function confetti(
  seed: number,
  n: number,
  colors: readonly string[],
  keys: readonly (keyof typeof S)[] = ['dot', 'plus', 'sparkle'],
  size: readonly [number, number] = [0.18, 0.4],
): string {
  const next = rng(seed);
  return Array.from({ length: n }, () => {
    const key = pick(next, keys);
    const x = draw(next, 0, WIDTH);
    const y = draw(next, 0, HEIGHT);
    const scale = draw(next, ...size);
    const angle = draw(next, 0, 90);
    return place(S[key], x, y, scale, angle, pick(next, colors), 'none', 'none');
  }).join('');
}

/** A motif as a field of ink dots. Its painter may use no transform of its own. */
export function htShape(
  id: string,
  painter: SpritePainter,
  x: number,
  y: number,
  scale: number,
  rot: number,
  ink: string,
  cell = 7,
  r = 2.1,
): SvgParts {
  // On each element: some phones leave out groups within a clip path.
  const where = `transform="translate(${r1(x)},${r1(y)}) rotate(${r1(rot)}) scale(${scale})"`;
  const shape = painter('#000', '#000', '#000').replace(/<(path|circle|ellipse|rect) /g, `<$1 ${where} `);
  return {
    defs: `${halftone(`${id}_p`, ink, cell, r, 15)}<clipPath id="${id}_c">${shape}</clipPath>`,
    body: `<g clip-path="url(#${id}_c)">${sheet(`url(#${id}_p)`)}</g>`,
  };
}

export interface PageOptions {
  defs?: string;
  body?: string;
  grain?: string;
  /** Inks of the soft spots behind the picture; false for none. */
  back?: readonly string[] | false;
}

export function page(
  id: string,
  paper: string,
  { defs = '', body = '', grain = 'rgba(40,20,20,0.16)', back = ['rgba(0,0,0,0.12)'] }: PageOptions = {},
): string {
  const spots = back ? blobs(id, back) : { defs: '', body: '' };
  return coverDoc(
    WIDTH,
    HEIGHT,
    spots.defs + defs + grainDef(`${id}_g`, grain),
    sheet(paper) + spots.body + body + sheet(`url(#${id}_g)`),
  );
}

function blobs(id: string, inks: readonly string[]): SvgParts {
  const next = rng(id.length * 97 + id.charCodeAt(0));
  const third = HEIGHT / 3;
  const parts = [0, 1, 2].map((b) => {
    const cx = draw(next, 20, 370);
    const cy = third * b + draw(next, 60, third - 20);
    const base = draw(next, 120, 190);
    const points = Array.from({ length: 9 }, (_, j) => {
      const angle = (2 * Math.PI * j) / 9;
      const radius = base * draw(next, 0.72, 1.12);
      return [cx + Math.cos(angle) * radius, cy + Math.sin(angle) * radius] as const;
    });
    const name = `${id}_b${b}`;
    return {
      defs: halftone(name, inks[b % inks.length]!, 7, 2.1, 20 + 35 * b),
      body: path(smoothLoop(points), `url(#${name})`),
    };
  });
  return { defs: parts.map((it) => it.defs).join(''), body: parts.map((it) => it.body).join('') };
}

/** A closed curve through all the points. */
function smoothLoop(points: readonly (readonly [number, number])[]): string {
  const at = (index: number) => points[(index + points.length) % points.length]!;
  const bends = points.map((from, i) => {
    const to = at(i + 1);
    const before = at(i - 1);
    const after = at(i + 2);
    const handles = [0, 1].flatMap((axis) => [
      from[axis]! + (to[axis]! - before[axis]!) / 6,
      to[axis]! - (after[axis]! - from[axis]!) / 6,
    ]);
    const [ax, bx, ay, by] = handles as [number, number, number, number];
    return `C${[ax, ay, bx, by, to[0], to[1]].map(r1).join(' ')}`;
  });
  return `M${r1(at(0)[0])} ${r1(at(0)[1])}${bends.join('')}Z`;
}

function sheet(fill: string): string {
  return box(0, 0, WIDTH, HEIGHT, fill);
}
