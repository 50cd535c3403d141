/*
 * Paints characters and objects as SVG text around the origin. Most entries hand fixed colours to
 * a shared cartoon drawer and ignore their arguments; the others take c1 and c2, which spriteXml
 * fills with the scene's colour and its accent. The closing satisfies checks the painters while
 * keeping the exact keys that SpriteKey is built from.
 */
import { T } from '#/art/cartoons';
import { BISCUIT, JUNO, PIP, TAVI } from '#/art/notes/cast';
import { at, box, disc, oval, pair, path, type SpritePainter } from '#/art/svg';
import { soft } from './sky';

/**
 * Each row is x, y and radius. The farthest edge lies about 17.2 from the centre, inside the
 * body's radius of 20, so no clipping is needed.
 */
const CRATERS = [
  [-7, -8.4, 4.2],
  [6.6, -4.2, 5.6],
  [-5.4, 6.4, 6],
  [8.4, 9.4, 3],
  [-14, -0.6, 2.2],
  [0.6, -14.6, 2.4],
  [3.4, 3.8, 1.5],
  [-0.6, 15.2, 2],
  [14.6, 2.4, 1.7],
  [-1.8, -3.2, 1.2],
] as const;

const pip = () => T.pip(...PIP);

/** The cartoons' cast and its things, in the colours they wear in chats. */
export const cast = {
  pip,
  pipFly: () =>
    at(0, 8, { sx: 0.6 }, pip()) +
    path('M-4.6-2C-4.6-4.8-2.6-6.4 0-6.4S4.6-4.8 4.6-2Z', '#e8362e') +
    box(-0.8, -17, 1.6, 11.6, '#ffd33d') +
    oval(0, -17.6, 15.5, 2, { fill: '#ffd33d', line: '#a8860a', w: 0.5 }),
  juno: () => T.kid(...JUNO),
  biscuit: () => T.pup(...BISCUIT),
  tavi: () => T.ninja(...TAVI),
  beanCake: () => T.waffle('#d9893b', '#a8602a', '#ffd9a0'),
  snackBox: () => T.snackBox('#e8362e', '#7a1f1a', '#ffd23d'),
  ramen: () => T.ramen('#f2b84b', '#d63a3a', '#ffe8a8'),
  fishcake: (c1) => T.fishcake(c1),
  windOrb: () => T.windOrb('#47b8ff', '#1170d8', '#ffffff'),
  toad: () => T.toad('#6dbf4b', '#2e6b2a', '#d9f2a8'),
  foxFace: () => T.foxFace('#ff8a1f', '#7a2a00', '#ffe14d'),
  foxFan: (c1, c2) =>
    Array.from({ length: 9 }, (_, i) =>
      at(0, 15, { turn: -80 + 20 * i }, at(0, -10, { sx: 0.58 }, T.tail(c1, c2))),
    ).join(''),
  clock: () => T.clock('#ffb511', '#1d1a1f', '#e8362e'),
  bus: () =>
    T.bus('#ffd23d', '#8a6a00', '#ff5d6c') +
    pair((s) => disc(s * 12, 9, 3.6, '#2a2630') + disc(s * 12, 9, 1.4, '#cfd6df')),
  warp: (c1, c2) => T.warp(c1, c2, '#ffe066'),
  // The gradient holds c1 up to 0.72, so only the rim shifts towards c2. In each crater the inner
  // disc is moved by 0.14 of the radius on both axes, about 0.2 in all, and at 0.8 of the size it
  // just stays within the outer one.
  cratered: (c1, c2) =>
    soft([[0, c1], [0.72, c1], [1, c2]], disc(0, 0, 20, c1) + disc(0, 0, 20, { fill: 'url(#g)', op: 0.22 })) + // prettier-ignore
    CRATERS.map(([x, y, r]) => disc(x, y, r, { fill: c2, op: 0.3 }) + disc(x + 0.14 * r, y + 0.14 * r, 0.8 * r, { fill: c2, op: 0.22 })).join(''), // prettier-ignore
  ember: (c1) => T.ember(c1),
} satisfies Record<string, SpritePainter>;
