import { T } from '#/art/cartoons';
import { BISCUIT, JUNO, PIP, TAVI } from '#/art/notes/cast';
import { around, at, box, defs, disc, oval, pair, path, radial, type SpritePainter, stroke } from '#/art/svg';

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
  beanCake: () =>
    oval(0, 6, 16, 7, '#a8602a') +
    oval(0, 2.4, 15.4, 6.4, '#6b2d2d') +
    oval(0, -2.6, 16, 8, { fill: '#d9893b', line: '#a8602a', w: 0.7 }) +
    stroke('M-9.4-5.4C-6-7.6-1-8.2 4-7.6', '#ffd9a0', 1.8, { op: 0.8 }),
  popcorn: () => T.popcorn('#e8362e', '#7a1f1a', '#ffe9b0'),
  ramen: () => T.ramen('#f2b84b', '#d63a3a', '#ffe8a8'),
  fishcake: (c1) => T.fishcake(c1),
  windOrb: () =>
    defs(radial('g', [[0, '#ffffff'], [0.42, '#47b8ff', 0.9], [1, '#1170d8', 0]])) + // prettier-ignore
    disc(0, 0, 19, 'url(#g)') +
    around(5, 72, stroke('M2-1C7-2 11-7 9-14', '#ffffff', 1.5, { op: 0.9 })) +
    around(5, 72, stroke('M6 5C9.4 5 13 2.4 14-2', '#cfeaff', 0.8, { op: 0.7 })),
  toad: () => T.toad('#6dbf4b', '#2e6b2a', '#d9f2a8'),
  foxFace: () => T.foxFace('#ff8a1f', '#7a2a00', '#ffe14d'),
  foxFan: (c1, c2) => {
    const tail =
      path('M0 18C-6 12-8-2-4.6-10C-3.4-13-1.4-15.6 0-18C1.4-15.6 3.4-13 4.6-10C8-2 6 12 0 18Z', { fill: c1, line: c2, w: 0.5 }) + // prettier-ignore
      path('M0-18C-1.4-15.6-3.4-13-4.6-10L-2.4-8.4L0-11L2.4-8.4L4.6-10C3.4-13 1.4-15.6 0-18Z', c2);
    return Array.from({ length: 9 }, (_, i) =>
      at(0, 15, { turn: -80 + 20 * i }, at(0, -10, { sx: 0.58 }, tail)),
    ).join('');
  },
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
