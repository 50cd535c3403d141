import { T } from '#/art/cartoons';
import { BISCUIT, JUNO, PIP, TAVI } from '#/art/notes/cast';
import { around, at, box, disc, oval, pair, path, type SpritePainter } from '#/art/svg';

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
  // Petals and seeds of light, as if cut into a moon.
  moonDial: (c1, c2) =>
    disc(0, 0, 17, { line: c2, w: 0.7, op: 0.8 }) +
    around(12, 30, path('M0-16C2.6-13 2.6-10 0-7.4C-2.6-10-2.6-13 0-16Z', { fill: c2, op: 0.55 })) +
    disc(0, 0, 6, { fill: c1, line: c2, w: 0.7 }) +
    around(6, 60, disc(0, -3.6, 0.8, c2)),
  ember: (c1) => T.ember(c1),
} satisfies Record<string, SpritePainter>;
