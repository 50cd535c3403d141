/*
 * Builds a robot cat and a handful of separate props as SVG strings. One function draws the whole
 * cat and takes the finished markup of the mouth, so the painters for its moods differ in nothing
 * else. Beneath it goes a light silhouette that is put together once, when the module loads, from
 * the same paths and helpers.
 */
import { box, disc, oval, pair, path, poly, type SpritePainter, stroke } from '../svg';

/**
 * Stroked 2.3 wide for the light and 1.3 wide for the cable itself, so 0.5 of light shows on each
 * side.
 */
const CABLE = 'M6 11.6C13 13.6 16.4 9 14.2 5.4';
const ARMS = 'M-6 6L-11.4 9.4M6 6L10.6 9.8';
const ear = (s: number) => `M${s * 13}-6L${s * 16.2}-19.4L${s * 5}-17Z`;
const whiskers = (s: number) => `M${s * 12}-4L${s * 17.6}-5.2M${s * 12}-1.6L${s * 17.2}-.8`;

/** A thin light around the whole figure: its dark outline would be lost in the night. */
const LIGHT = '#fff';
/**
 * The line is 1.7 wide against 0.8 on the figure. Half of the difference, 0.45, is what stands out
 * beyond the dark outline.
 */
const lit = { fill: LIGHT, line: LIGHT, w: 1.7, round: true };
/**
 * The boxes and discs repeat the numbers used in pip, so a part that is moved or resized there
 * must be changed here as well. The whole rim is painted before the figure; otherwise the light of
 * one part would cross another.
 */
const RIM =
  stroke(CABLE, LIGHT, 2.3) +
  box(12, 1.6, 4.2, 4, lit, 1) +
  pair(
    (s) => box(s * 4 - 3.2, 14.8, 6.4, 4.4, lit, 2) + path(ear(s), lit) + stroke(whiskers(s), LIGHT, 1.4),
  ) +
  stroke(ARMS, LIGHT, 3.8) +
  disc(-12.4, 10, 2.1, lit) +
  disc(11.4, 10.4, 2.1, lit) +
  box(-7.6, 0, 15.2, 16.4, lit, 5.4) +
  box(-13, -18.2, 26, 18.6, lit, 7);

/**
 * Pip, a robot cat: a lit screen for a face, ears at the corners of its head, a patch pocket and a plug for a tail. Its
 * head is level on top, so that a propeller can stand there.
 */
function pip(c1: string, c2: string, c3: string, mouth: string): string {
  const shell = { fill: c1, line: c2, w: 0.8, round: true };
  // The head comes after ears and whiskers and hides their inner ends: whiskers start at 12, the
  // head ends at 13. The collar covers the seam of head and body, and the mouth must stay last to
  // lie on the screen.
  return [
    RIM,
    stroke(CABLE, c2, 1.3),
    box(12, 1.6, 4.2, 4, { fill: c3, line: c2, w: 0.6 }, 1),
    pair((s) => box(s * 4 - 3.2, 14.8, 6.4, 4.4, shell, 2)),
    stroke(ARMS, c2, 2.9),
    stroke(ARMS, c1, 1.4),
    disc(-12.4, 10, 2.1, shell),
    disc(11.4, 10.4, 2.1, shell),
    box(-7.6, 0, 15.2, 16.4, shell, 5.4),
    path('M-4.4 7.6H4.4V11.2A2.6 2.6 0 0 1 1.8 13.8H-1.8A2.6 2.6 0 0 1-4.4 11.2Z', {
      fill: '#fff',
      line: c2,
      w: 0.7,
      round: true,
    }),
    poly([[0, 8.7], [1.4, 10.2], [0, 11.7], [-1.4, 10.2]], c3), // prettier-ignore
    pair((s) => path(ear(s), shell) + path(`M${s * 12.6}-11L${s * 14.4}-17L${s * 9.4}-15.4Z`, c3)),
    pair((s) => stroke(whiskers(s), c2, 0.7)),
    box(-13, -18.2, 26, 18.6, shell, 7),
    box(-6.8, 0.4, 13.6, 2.6, { fill: c3, line: c2, w: 0.6 }, 1.3),
    box(-10.4, -14, 20.8, 11.8, c2, 5),
    pair((s) => box(s * 4.6 - 1.4, -11.6, 2.8, 4.2, c3, 1.4)),
    mouth,
  ].join('');
}

export const pips = {
  pip: (c1, c2, c3) => pip(c1, c2, c3, stroke('M-2.4-5.8C-1.2-4.4 1.2-4.4 2.4-5.8', c3, 0.9)),
  // A mouth has to fit the screen, which spans y -14 to -2.2 and has its eyes down to -7.4; this
  // one runs from -6.4 to -2.9.
  pipO: (c1, c2, c3) => pip(c1, c2, c3, path('M-3-6.4H3C2.8-3.8 1.6-2.9 0-2.9S-2.8-3.8-3-6.4Z', c3)),
  waffle: (c1, c2, c3) =>
    oval(0, 3.8, 16, 7, c2) +
    oval(0, 1.6, 15.4, 7, '#6b2d2d') +
    oval(0, -1.4, 16, 8, c1) +
    stroke('M-11-3C-8-6.2-3-7.4 2-7', c3, 1.6, { op: 0.8 }),
  copter: (c1, c2, c3) =>
    path('M-8.4 8.6C-8.4 3.6-5 1.4 0 1.4S8.4 3.6 8.4 8.6Z', { fill: c1, line: c2, w: 0.8, round: true }) +
    box(-1.4, -14, 2.8, 18, { fill: c3, line: c2, w: 0.6 }, 1.2),
  // Centred on the origin, so turning it there spins it about its own middle.
  blade: (c1, c2) =>
    oval(0, 0, 2.6, 17.4, { fill: c1, line: c2, w: 0.7 }) +
    oval(-0.7, -8.4, 0.7, 6.4, { fill: '#fff', op: 0.55 }),
  door: (c1, c2, c3) =>
    box(-11, -18, 22, 36, { fill: c1, line: c2, w: 1.2 }, 1) +
    box(-7.6, -14.6, 15.2, 12.6, { line: c2, w: 0.8 }, 0.8) +
    box(-7.6, 2, 15.2, 12.6, { line: c2, w: 0.8 }, 0.8) +
    disc(7.8, 0, 1.5, { fill: c3, line: '#8a6a00', w: 0.5 }),
  // The frame has the same box as the closed door, so one can replace the other in place. The leaf
  // is 33.8 high at the hinge and 27.6 at its free edge, which makes it look swung towards the
  // viewer. c3 fills the opening here, whereas it colours the knob on the closed door.
  doorOpen: (c1, c2, c3) =>
    box(-11, -18, 22, 36, c2, 1) +
    box(-8.8, -15.8, 17.6, 33.8, c3) +
    path('M-8.8-15.8H8.8V-9.4L-8.8-3Z', { fill: '#fff', op: 0.35 }) +
    disc(3.6, 1.6, 0.9, '#fff') +
    disc(-1.4, 8, 0.7, '#fff') +
    path('M-8.8-15.8L-18-12.4V15.2L-8.8 18Z', { fill: c1, line: c2, w: 0.9, round: true }) +
    disc(-16, 2, 1.2, '#ffd33d'),
} satisfies Record<string, SpritePainter>;
