import { box, disc, pair, path, poly, type SpritePainter, stroke } from '../svg';

/** Pip: a peach-coloured robot with pointed ears, a lit screen for a face, one ball to roll on and a plug for a tail. */
function pip(c1: string, c2: string, c3: string, mouth: string): string {
  const shell = { fill: c1, line: c2, w: 0.8, round: true };
  return [
    stroke('M6 11C13 13 16 8 13.6 4.6', c2, 1.3),
    box(11.4, 0.6, 4.2, 4, { fill: c3, line: c2, w: 0.6 }, 1),
    disc(0, 15.6, 4, { fill: c2 }),
    disc(0, 15.6, 1.5, c3),
    stroke('M-6 6L-11.4 9.4M6 6L10.6 9.8', c2, 1.6),
    disc(-12.4, 10, 2.1, shell),
    disc(11.4, 10.4, 2.1, shell),
    box(-7, 1, 14, 12.4, shell, 5.4),
    disc(0, 7.4, 3, { fill: '#fff', line: c2, w: 0.7 }),
    poly([[0, 5.4], [1.7, 7.4], [0, 9.4], [-1.7, 7.4]], c3), // prettier-ignore
    pair((s) => path(`M${s * 11}-11L${s * 10}-19L${s * 3.6}-14Z`, shell)),
    box(-13, -14.6, 26, 16.4, shell, 6.4),
    box(-10, -11.6, 20, 10.6, c2, 4.6),
    pair((s) => box(s * 4.4 - 1.3, -9.4, 2.6, 4, c3, 1.3)),
    mouth,
  ].join('');
}

export const pips = {
  pip: (c1, c2, c3) => pip(c1, c2, c3, stroke('M-2.2-4C-1.2-2.8 1.2-2.8 2.2-4', c3, 0.9)),
  pipO: (c1, c2, c3) => pip(c1, c2, c3, path('M-2.8-4.6H2.8C2.6-2.4 1.4-1.6 0-1.6S-2.6-2.4-2.8-4.6Z', c3)),
  door: (c1, c2, c3) =>
    path('M-11 18V-6C-11-14-6-18 0-18S11-14 11-6V18Z', { fill: c1, line: c2, w: 1.2 }) +
    path('M-4 18V-1M4 18V-1', { line: c2, w: 0.7, op: 0.6 }) +
    disc(0, -8, 4.6, { fill: c3, line: c2, w: 1 }) +
    disc(7.6, 5, 1.2, c2),
  doorOpen: (c1, c2, c3) =>
    path('M-11 18V-6C-11-14-6-18 0-18S11-14 11-6V18Z', c2) +
    path('M-9 18V-6C-9-12.6-5-16 0-16S9-12.6 9-6V18Z', c3) +
    disc(3.4, -8, 2.4, '#fff') +
    path('M-9 18V-6C-10-10-13-12-17-10V14Z', { fill: c1, line: c2, w: 0.9, round: true }),
} satisfies Record<string, SpritePainter>;
