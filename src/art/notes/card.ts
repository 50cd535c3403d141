import { draw, grainDef, halftone, r1, rng } from '../kit';
import { at, box, coverDoc, disc, linear, oval, path, poly } from '../svg';
import { CH, CW, type NoteSprite } from './types';

export const NIGHT_GRAIN = 'rgba(255,255,255,0.07)';

export interface CardOptions {
  /** From top to bottom; two colours or more. */
  sky?: readonly string[];
  /** Blots of print dots: by turns at the top left and the bottom right. */
  inks?: readonly string[];
  defs?: string;
  /** Under the inks. */
  extra?: string;
  /** Over the inks. */
  decor?: string;
  grain?: string;
}

/** How a scene is drawn: its background and what plays on it, back to front. */
export interface SceneArt extends CardOptions {
  sprites: readonly NoteSprite[];
}

/** The printed background of a scene. The id alone decides where the inks lie. */
export function card(id: string, paper: string, options: CardOptions): string {
  const { sky, inks = [], defs = '', extra = '', decor = '', grain = 'rgba(40,20,20,0.12)' } = options;
  const next = rng(id.length * 131 + id.charCodeAt(1));
  const blots = inks.map((_, i) => {
    const [left, top] = i % 2 ? [200, 110] : [10, 10];
    const x = r1(draw(next, left, left + 90));
    const y = r1(draw(next, top, top + 60));
    const rx = r1(draw(next, 70, 110));
    const ry = r1(draw(next, 45, 70));
    return oval(x, y, rx, ry, `url(#n_${id}_${i})`, r1(draw(next, -30, 30)));
  });
  const definitions = [
    defs,
    ...inks.map((ink, i) => halftone(`n_${id}_${i}`, ink, 6, 1.6, 20 + 40 * i)),
    sky ? linear(`sk_${id}`, sky.map((color, j) => [j / (sky.length - 1), color])) : '',
    grainDef(`n_${id}_g`, grain),
  ]; // prettier-ignore
  const layers = [
    full(paper),
    sky ? full(`url(#sk_${id})`) : '',
    extra,
    ...blots,
    decor,
    full(`url(#n_${id}_g)`),
  ];
  return coverDoc(CW, CH, definitions.join(''), layers.join(''));
}

export function full(fill: string): string {
  return box(0, 0, CW, CH, fill);
}

/** Stars and specks. */
export function dots(
  seed: number,
  count: number,
  color: string,
  top = 0.8,
  [r0, r9]: readonly [number, number] = [0.5, 1.4],
  [y0, y9]: readonly [number, number] = [0, 100],
): string {
  const next = rng(seed);
  return Array.from({ length: count }, () => {
    const x = r1(CW * next());
    const y = r1(draw(next, y0, y9));
    const r = r1(draw(next, r0, r9));
    return disc(x, y, r, { fill: color, op: r1(0.4 * top + 0.6 * top * next()) });
  }).join('');
}

/** A row of trees and the ground under them. */
export function pines(ground: number, seed: number, color: string, count = 12): string {
  const next = rng(seed);
  const trees = Array.from({ length: count }, (_, i) => {
    const x = (CW / (count - 1)) * i - 6 + 12 * next();
    const height = 26 + 26 * next();
    const half = 0.26 * height;
    return poly([[r1(x - half), ground], [r1(x), r1(ground - height)], [r1(x + half), ground]], color); // prettier-ignore
  });
  return trees.join('') + box(0, ground - 1, CW, CH + 1 - ground, color);
}

/** Rolling hills down to the foot of the card. */
export function hills(y: number, color: string, rise = 1): string {
  const top = `C60 ${y - 22 * rise} 120 ${y + 8 * rise} 180 ${y - 10 * rise}S270 ${y - 16 * rise} 300 ${y - 2}`;
  return path(`M0 ${y}${top}V180H0Z`, color);
}

export function bgCloud(x: number, y: number, scale: number, color: string): string {
  const puffs = disc(0, 0, 9, color) + disc(12, -4, 11, color) + disc(26, 0, 9, color);
  return at(x, y, { sx: scale }, puffs + box(-9, 0, 44, 9, color, 4.5));
}

/** A floor with an edge line along its top. */
export function ground(y: number, color: string, edge: string): string {
  return box(0, y, CW, CH - y, color) + path(`M0 ${y}H${CW}`, { line: edge, w: 2 });
}

/** Drawn back to both sides of a stage whose floor is at 150. */
export function curtains(color: string, fold: string): string {
  return (
    path('M0 0H46C38 50 52 90 42 150H0ZM300 0H254C262 50 248 90 258 150H300Z', color) +
    path('M14 0V150M30 0V150M270 0V150M286 0V150', { line: fold, w: 2 })
  );
}
