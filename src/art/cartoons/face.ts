import { disc, oval, pair } from '../svg';

/** Pupils, mouths and the outlines that no colour is given for. */
export const LINE = '#1d1a1f';
export const SKIN = '#ffd9b8';
const BLUSH = '#ff9aa8';

export function dotEyes(apart: number, y: number, r = 1.3): string {
  return pair((s) => disc(s * apart, y, r, LINE));
}

/** White eyes that look to the side. */
export function sideEyes(apart: number, y: number, r: number): string {
  return pair((s) => disc(s * apart, y, r, '#fff') + disc(s * apart + r * 0.32, y + r * 0.1, r * 0.55, LINE));
}

export function blush(apart: number, y: number, op: number, color = BLUSH, x = 0): string {
  return pair((s) => oval(x + s * apart, y, 1.9, 1.2, { fill: color, op }));
}
