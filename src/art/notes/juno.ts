/*
 * Describes ten scenes with the same child and pup, each as a function that returns its art when
 * called. The sky, inks and extra go into the still background, while the sprites move over it and
 * are listed back to front. A keyframe starts with its time as a part of the whole, then x, y,
 * scale and turn. Sprites aren't linked to each other: what seems to touch, carry or answer
 * something else does so only because times and places in separate lists agree, so they have to be
 * changed together.
 */
import { INK } from '../kit';
import { box, disc, path, poly } from '../svg';
import { bgCloud, dots, ground, hills, pines, type SceneArt } from './card';
import { BISCUIT, enter, JUNO } from './cast';
import { art, popIn } from './kit';
import { arc, burst, floatUp, heartUp, hops, ripple, spark, sprite, still } from './motion';

/**
 * Painted once and shared by the scenes. Where she is drawn from behind or as a head alone, the
 * same JUNO colours are passed, so that she stays recognisable.
 */
const juno = art('kid', ...JUNO);
const biscuit = art('pup', ...BISCUIT);
/**
 * The nearer hill comes last and so covers the foot of the farther one. Its rise of 0.6 makes it
 * flatter: its first control point lies 13.2 above y 148, not 22.
 */
const meadow = disc(258, 30, 15, '#ffd23d') + hills(124, '#9ad88a') + hills(148, '#6fc060', 0.6);

/** Juno and her pup Biscuit, out and about. */
export const junoScenes: Record<string, () => SceneArt> = {
  // The ball waits until 0.2, then flies to (212, 146) while turning to 540 degrees; the last
  // frame repeats 540 so that it doesn't turn back on the ground. The pup's three hops of -24 lead
  // from 320 to 248, where its last frame holds it. They take 0.1 each from 0.4 on, so they end at
  // 0.7, just before the heart rises at the same x.
  juno_ball: () => ({
    sky: ['#9ad8ff', '#eef9ff'],
    inks: [INK.aqua, INK.green],
    extra: meadow,
    sprites: [
      sprite(juno, 84, enter(-50, [58, 116], 0.14), { bob: 2 }),
      sprite(art('ball', INK.orange, '#8a3010'), 26, [
        [0, 84, 110, 1, 0, 0],
        [0.2, 84, 110, 1, 0, 0],
        ...arc([0.22, 0.5], [84, 106], [212, 146], 80, 9, { turn: [0, 540] }),
        [1, 212, 146, 1, 540],
      ]),
      sprite(
        biscuit,
        70,
        [[0, 350, 134], [0.34, 350, 134], ...hops(320, 134, 18, 0.4, 0.1, 3, 1, 0, -24), [1, 248, 134]],
        { sway: 3 },
      ),
      heartUp(248, 96, 0.74),
    ],
  }),
  // The leaves burst from x 110, where Juno stands. They come after her in the list and so fly in
  // front of her, but behind the pup. The trunk reaches down to y 154, 2 past the top of the
  // ground, which leaves no gap.
  juno_leaves: () => ({
    sky: ['#ffd9a0', '#fff4e0'],
    inks: [INK.orange, INK.red],
    extra:
      hills(128, '#e8a860') +
      ground(152, '#b8703a', '#8a4a20') +
      box(244, 40, 14, 114, '#6a4028') +
      disc(250, 36, 36, '#f08030') +
      disc(220, 52, 22, '#e8602a'),
    sprites: [
      sprite(juno, 84, enter(-50, [110, 112], 0.2, 5, 24), { bob: 2 }),
      ...burst({
        at: [110, 140],
        t: 0.32,
        count: 10,
        key: 'leafy',
        colors: [INK.orange, INK.red, INK.sun],
        accent: '#7a3010',
        radius: 72,
        size: 22,
        seed: 511,
        hold: true,
      }),
      sprite(biscuit, 60, popIn(190, 136, 0.54), { sway: 3 }),
    ],
  }),
  // The string belongs to the still background and ends at (214, 56). The star must therefore
  // settle there: its last frame is (216, 50). Whoever moves the star's resting place or Juno has
  // to redraw the path as well.
  juno_kite: () => ({
    sky: ['#8fd0ff', '#e8f8ff'],
    inks: [INK.aqua, INK.pink],
    extra:
      bgCloud(30, 34, 1.1, '#ffffff') +
      bgCloud(150, 70, 0.7, '#ffffff') +
      hills(134, '#8fd07a') +
      path('M92 104Q150 110 214 56', { line: '#ffffff', w: 1.5 }),
    sprites: [
      sprite(juno, 80, enter(-50, [72, 118], 0.2), { bob: 2 }),
      sprite(
        art('star', INK.pink),
        66,
        [
          [0, 100, 120, 0.4, 0, 0],
          [0.2, 100, 110, 0.5],
          [0.5, 220, 44, 1, 20],
          [0.7, 212, 54, 1, -12],
          [1, 216, 50],
        ],
        { sway: 8 },
      ),
      sprite(biscuit, 56, popIn(150, 142, 0.5), { sway: 3 }),
      sprite(art('gull', '#5a7a9a'), 22, popIn(264, 96, 0.66), { bob: 3 }),
    ],
  }),
  // Juno is kept 30 above the sled: 70 over 100 at the start, 122 over 152 at 0.5, 124 over 154 at
  // the end. Only her own frame at 0.58 lifts her for a moment. The flakes share one loop at
  // phases a fifth apart, so they are spread over the fall from the outset: at the loop's start
  // idleAt() moves the first down by 19 and the last by 171. Its fade hides the jump back to the
  // top.
  juno_sled: () => ({
    sky: ['#a8c8f0', '#f4faff'],
    inks: [INK.blue, INK.aqua],
    extra: pines(110, 11, '#5a8a9a', 12) + path('M0 84C90 90 150 150 300 150V180H0Z', '#ffffff'),
    sprites: [
      ...[0, 1, 2, 3, 4].map((i) =>
        sprite(art('flake', '#ffffff'), 16, still(24 + 62 * i, -10), {
          drift: 190,
          sway: 8,
          phase: i / 5 + 0.1,
        }),
      ),
      sprite(art('dash', INK.red), 92, [
        [0, -50, 100, 1, 20],
        [0.5, 190, 152, 1, 14],
        [1, 204, 154],
      ]),
      sprite(juno, 74, [
        [0, -50, 70, 1, 16],
        [0.5, 186, 122, 1, 12],
        [0.58, 206, 118, 1, -6],
        [1, 204, 124],
      ]),
      sprite(
        biscuit,
        50,
        [
          [0, -110, 60, 1, 20],
          [0.6, 118, 118, 1, 16],
          [0.72, 130, 126],
          [1, 130, 126],
        ],
        { sway: 2 },
      ),
      heartUp(204, 78, 0.72),
    ],
  }),
  // The pale box from x 60 to 240 is the screen, and the rocket's centre stays within it, from 74
  // to 212. The rocket comes first in the list so that it passes behind the watchers. The white
  // grain replaces the dark default on this dark sky.
  juno_popcorn: () => ({
    sky: ['#2a1430', '#5a2a4a'],
    inks: [INK.red, INK.purple],
    grain: 'rgba(255,255,255,0.07)',
    extra: box(60, 12, 180, 70, '#fff8e0', 4) + ground(150, '#3a1a2a', '#7a3a4a'),
    sprites: [
      sprite(art('rocket', INK.red, '#ffffff', INK.sun), 52, [
        [0, 74, 62, 0.6, 70, 0],
        [0.2, 80, 60, 0.7, 70],
        [0.8, 210, 34, 0.7, 70],
        [1, 212, 34, 0.7, 70],
      ]),
      sprite(art('kidBack', ...JUNO), 84, popIn(110, 124, 0.08), { sway: 2 }),
      sprite(biscuit, 60, popIn(184, 138, 0.18), { sway: 3 }),
      sprite(art('popcorn', INK.red, '#6a2a2a', '#fff0b8'), 50, popIn(244, 128, 0.28)),
      ...burst({
        at: [244, 108],
        t: 0.46,
        count: 7,
        key: 'puff',
        colors: ['#fff0b8', '#ffffff'],
        radius: 40,
        size: 14,
        seed: 521,
        hold: true,
      }),
    ],
  }),
  // The sea reaches down to y 136 and the sand, painted after it, begins at 132, so no strip of
  // sky shows between them. The spark comes at 0.7, 24 above the shell, which is there from about
  // 0.46.
  juno_beach: () => ({
    sky: ['#7fd4ff', '#fff0d0'],
    inks: [INK.aqua, INK.sun],
    extra: disc(46, 34, 16, '#ffd23d') + box(0, 104, 300, 32, '#2fa0d0') + ground(132, '#ffe0a0', '#ffffff'),
    sprites: [
      sprite(art('palm', INK.green, '#000000', '#a8703a'), 120, popIn(256, 92, 0.06), { sway: 2 }),
      sprite(juno, 80, enter(-50, [92, 118], 0.22, 3), { bob: 2 }),
      sprite(art('shell', INK.pink, '#914e72'), 30, popIn(160, 150, 0.46)),
      sprite(biscuit, 58, popIn(204, 136, 0.56), { sway: 3 }),
      spark(160, 126, 0.7, '#ffffff'),
    ],
  }),
  // There is no sky: a box over the whole card takes its place and hides the paper. The inks still
  // lie over it, canvas included. The drops burst at 0.22 near the middle of the rainbow, which
  // follows at 0.36.
  juno_paint: () => ({
    inks: [INK.sun, INK.aqua],
    extra:
      box(0, 0, 300, 180, '#fff4e0') +
      ground(154, '#d8a878', '#a87848') +
      box(120, 18, 150, 104, { fill: '#ffffff', line: '#a87848', w: 5 }, 3),
    sprites: [
      sprite(art('rainbow', INK.red), 96, popIn(196, 66, 0.36, 1, 0, 0.2)),
      ...burst({
        at: [196, 70],
        t: 0.22,
        count: 9,
        key: 'drop',
        colors: [INK.red, INK.sun, INK.green, INK.blue],
        radius: 58,
        size: 20,
        seed: 541,
      }),
      sprite(juno, 84, enter(-50, [62, 118], 0.16), { bob: 2 }),
      sprite(biscuit, 54, popIn(236, 146, 0.62), { sway: 3 }),
    ],
  }),
  // Four hops of 61 lead from -50 to 194, and at 0.11 each from 0.06 on they end at 0.5. The
  // splash and the ripple start at that moment and at that x, so a change to the hops has to be
  // carried over to both.
  juno_puddles: () => ({
    sky: ['#a8bcd0', '#e8f0f4'],
    inks: [INK.federal, INK.mint],
    extra: bgCloud(60, 20, 1.5, '#8896ab') + ground(148, '#8a94a0', '#66707c'),
    sprites: [
      sprite(art('puddle', '#5aa8e8'), 90, still(196, 160)),
      sprite(juno, 82, [[0, -50, 114], ...hops(-50, 114, 26, 0.06, 0.11, 4, 1, 0, 61), [1, 194, 114]], {
        bob: 2,
      }),
      ...burst({
        at: [194, 148],
        t: 0.5,
        count: 8,
        key: 'drop',
        colors: ['#5aa8e8', '#bfe4ff'],
        radius: 54,
        size: 16,
        seed: 531,
      }),
      ripple(194, 158, 0.5, '#ffffff'),
      sprite(biscuit, 58, popIn(90, 136, 0.6), { sway: 5 }),
      sprite(art('rainbow', INK.red), 72, popIn(84, 58, 0.72)),
    ],
  }),
  // The head keeps 41 to the left of the bus at each of its frames, as in 89 beside 130 and 81
  // beside 122, and so seems to sit inside. It must stay after the bus in the list to be seen. The
  // wheels rest 36 to the left and 40 to the right of the bus's centre, and start two whole turns
  // back so that they roll in.
  juno_bus: () => ({
    sky: ['#a8e0e8', '#f4fff4'],
    inks: [INK.mint, INK.yellow],
    extra: hills(120, '#a8dc9a') + ground(146, '#6a707c', '#4a505a'),
    sprites: [
      sprite(art('bus', INK.mint, '#0a4a4a', INK.pink), 110, [
        [0, -80, 118],
        [0.34, 130, 118],
        [0.42, 122, 118, 1, -2],
        [0.5, 126, 118],
        [1, 126, 118],
      ]),
      ...[-36, 40].map((d) =>
        sprite(art('wheel', '#2a2630', '#000000'), 52, [
          [0, -80 + d, 148, 1, -720],
          [0.42, 126 + d, 148],
          [1, 126 + d, 148],
        ]),
      ),
      sprite(art('kidHead', ...JUNO), 20, [
        [0, -121, 109],
        [0.34, 89, 109],
        [0.42, 81, 109],
        [0.5, 85, 109],
        [1, 85, 109],
      ]),
      sprite(biscuit, 58, enter(350, [236, 136], 0.56, 3), { sway: 3 }),
      sprite(art('heart', INK.red), 20, floatUp(236, 100, 50, 0.62, 0.94)),
    ],
  }),
  // The glow is listed before the flame to lie behind it. The flame's height swings between 0.9
  // and 1.1 three times a loop; the rate must be a whole number, or idleAt() would jump where the
  // loop starts again. The tent is part of the background, painted after the ground.
  juno_camp: () => ({
    sky: ['#0b143a', '#2a4a6a'],
    inks: [INK.teal, INK.blue],
    grain: 'rgba(255,255,255,0.08)',
    extra: dots(71, 30, '#ffffff', 0.9, [0.5, 1.3], [0, 90]) + pines(134, 13, '#0a2430', 13) + ground(152, '#1a3a30', '#0a2420') + poly([[186, 154], [234, 84], [282, 154]], INK.coral) + poly([[222, 154], [234, 100], [246, 154]], '#4a1a2a'), // prettier-ignore
    sprites: [
      sprite(art('glow', '#ff9a2a'), 120, popIn(130, 138, 0.12), { pulse: 0.08 }),
      sprite(art('flame', INK.orange, INK.orange, '#ffe066'), 48, popIn(130, 136, 0.12), {
        squash: 0.1,
        rate: 3,
      }),
      sprite(juno, 76, enter(-50, [64, 120], 0.26), { bob: 1 }),
      sprite(biscuit, 54, popIn(186, 142, 0.44), { squash: 0.02 }),
      sprite(art('zz', '#ffffff'), 20, popIn(206, 104, 0.66), { bob: 3 }),
      spark(90, 36, 0.76, '#ffffff'),
    ],
  }),
};
