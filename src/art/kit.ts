// What every drawn picture stands on. A seed and the order of the draws fix a picture, so a draw is never moved,
// left out or added, not even one whose number goes unused.
import { mulberry32 } from './seeded';

export { mulberry32 as rng };

export type Rng = () => number;

/** The inks of a small print shop. */
export const INK = {
  pink: '#ff48b0',
  red: '#f15060',
  yellow: '#ffe800',
  blue: '#0078bf',
  teal: '#00838a',
  green: '#00a95c',
  orange: '#ff6c2f',
  purple: '#765ba7',
  federal: '#3d5588',
  white: '#fff8ee',
  aqua: '#5ec8e5',
  mint: '#82d8d5',
  sun: '#ffb511',
  black: '#1d1a1f',
  coral: '#ff7477',
  violet: '#9d7ad2',
  navy: '#1f2a6b',
  burgundy: '#914e72',
  lilac: '#e6bcf3',
  cream: '#f6f0e3',
} as const;

/** A number in [a, b). */
export function draw(next: Rng, a: number, b: number): number {
  return a + (b - a) * next();
}

export function pick<T>(next: Rng, list: readonly T[]): T {
  return list[Math.floor(next() * list.length) % list.length]!;
}

/** One decimal, halves up. */
export function r1(value: number): number {
  return Math.round(value * 10) / 10;
}

/** Three decimals. Divided twice on purpose: in one step some pictures would get other numbers. */
export function r3(value: number): number {
  return Math.round(value * 100 * 10) / 10 / 100;
}

/** A screen of ink dots. */
export function halftone(id: string, ink: string, cell = 7, r = 1.7, angle = 25): string {
  return (
    `<pattern id="${id}" width="${cell}" height="${cell}" patternUnits="userSpaceOnUse" ` +
    `patternTransform="rotate(${angle})"><circle cx="${cell / 2}" cy="${cell / 2}" r="${r}" fill="${ink}"/></pattern>`
  );
}

const GRAINS = [
  [1.5, 2, 0.55],
  [6.3, 4.4, 0.45],
  [3.6, 7.4, 0.5],
  [7.8, 8.2, 0.35],
];

/** The specks of rough paper, laid over a finished picture. */
export function grainDef(id: string, color: string): string {
  const specks = GRAINS.map(([x, y, r]) => `<circle cx="${x}" cy="${y}" r="${r}" fill="${color}"/>`).join('');
  return `<pattern id="${id}" width="9" height="9" patternUnits="userSpaceOnUse">${specks}</pattern>`;
}

/** The outline of a star around the origin, its first point up. */
export function starPath(points: number, outer: number, inner: number): string {
  const corners = Array.from({ length: 2 * points }, (_, i) => {
    const angle = (Math.PI * i) / points - Math.PI / 2;
    const radius = i % 2 ? inner : outer;
    return `${r1(Math.cos(angle) * radius)},${r1(Math.sin(angle) * radius)}`;
  });
  return `M${corners.join('L')}Z`;
}
