/*
 * Builds card scenes, 300 wide and 180 high. Each is a function that returns a sky, inks, a drawn
 * backdrop in extra and a list of moving sprites, so a scene is laid out only when it is called. A
 * motion is a list of rows in order of time, which runs from 0 to 1: time, x, y, size, turn in
 * degrees, opacity, and a seventh factor set around jumps, landings and bites. Sprites act
 * together only through matching times and places, so changing one number often means changing
 * another sprite's too.
 */
import { INK } from '../kit';
import { box, disc, line, oval, path } from '../svg';
import { bgCloud, curtains, dots, ground, hills, NIGHT_GRAIN, pines, type SceneArt } from './card';
import { art, popIn } from './kit';
import { arc, burst, heartUp, hops, spark, sprite, still } from './motion';
import type { NoteKeyframe } from './types';

const penguin = art('penguin', '#2b3a55', '#ffffff', '#ff9a2a');
const SHELL = ['#fff6e0', '#c9a86a', '#ff9ad5'] as const;
/**
 * Twelve tilts from 0.1 to 0.43, to one side and the other, each 0.9 degrees wider: k = 0 gives
 * -3, k = 1 gives 3.9 and k = 11 gives 12.9. Both halves of the shell use these rows, so they rock
 * as one egg.
 */
const SHAKE: NoteKeyframe[] = [
  [0.08, 70, 132],
  ...Array.from({ length: 12 }, (_, k): NoteKeyframe => [
    0.1 + 0.03 * k,
    70,
    132,
    1,
    (k % 2 ? 1 : -1) * (3 + 0.9 * k),
  ]),
];
/**
 * The upper shell's way from its seat at 70 132 to 160 30, with one and a half turns. egg_hatch
 * replaces the last row, so the end point and the 540 are written there again and must match.
 */
const FLIGHT = arc([0.47, 0.7], [70, 132], [160, 30], 40, 8, { turn: [0, 540] });

/** Penguins, whales, cats: one animal or a few, each on a card of its own. */
export const animals: Record<string, () => SceneArt> = {
  // The penguin slides at 86 degrees, takes off at 0.5 and turns on to 360 in the air. The rows
  // after that stay at 360, as going back to 0 would spin it backwards. The burst at 0.72 marks
  // the landing. Flakes start at y = -12, above the card, and a drift of 200 takes them to 188,
  // below it.
  penguin_slide: () => ({
    sky: ['#8fd8ff', '#eefaff'],
    inks: [INK.aqua, INK.blue],
    extra:
      path('M0 30C60 0 120 50 180 20S280 30 300 10V48C240 70 160 30 100 60S20 50 0 60Z', {
        fill: '#7dffc4',
        op: 0.28,
      }) +
      path('M0 146C80 138 200 150 300 140V180H0Z', '#ffffff') +
      line(0, 162, 300, 162, '#cfe8f6', 2) +
      path('M214 146A38 34 0 0 1 290 146Z', { fill: '#f4fbff', line: '#bcd8ea', w: 2 }) +
      path('M230 146A14 16 0 0 1 258 146Z', '#3a5a7a') +
      path('M220 128H284M226 112H278', { line: '#bcd8ea', w: 1.5 }),
    sprites: [
      ...[24, 80, 140, 200, 262].map((x, i) =>
        sprite(art('flake', '#ffffff'), 14 + 4 * (i % 2), still(x, -12), {
          drift: 200,
          sway: 8,
          phase: i / 5,
        }),
      ),
      ...[0.2, 0.28, 0.36, 0.44].map((t) => {
        // The penguin's own x at time t: it covers 180 between 0.12 and 0.45, from -30 to 150, so
        // t = 0.28 gives about 57. Change those rows and this line together.
        const x = -30 + (180 * (t - 0.12)) / 0.33;
        // The row at t repeats the first one to hold the puff unseen; without it the puff would
        // fade in slowly from time 0. It shows at t + 0.02 and is gone by t + 0.16.
        return sprite(art('puff', '#ffffff'), 18, [
          [0, x, 150, 0.3, 0, 0],
          [t, x, 150, 0.3, 0, 0],
          [t + 0.02, x, 148, 0.8, 0, 0.9],
          [t + 0.16, x - 8, 138, 1.8, 0, 0],
          [1, x, 150, 1.8, 0, 0],
        ]);
      }),
      sprite(
        penguin,
        80,
        [
          [0, -50, 140, 1, 86],
          [0.12, -30, 140, 1, 86],
          [0.45, 150, 142, 1, 86],
          ...arc([0.5, 0.7], [170, 140], [236, 130], 60, 8, { turn: [86, 360] }),
          [0.74, 236, 132, 1.06, 360, 1, 0.88],
          [0.8, 236, 128, 1, 360],
          [1, 236, 128, 1, 360],
        ],
        { sway: 3, bob: 1.5 },
      ),
      sprite(art('bang', INK.blue), 22, popIn(172, 108, 0.5, 1, 8)),
      ...burst({
        at: [236, 138],
        t: 0.72,
        count: 4,
        key: 'sparkle',
        colors: [INK.aqua, '#ffffff', INK.sun],
        radius: 36,
        size: 14,
        seed: 301,
      }),
      sprite(penguin, 34, popIn(262, 136, 0.82, 1, 0, 0.14), { bob: 2, sway: 3, phase: 0.4 }),
      heartUp(236, 96, 0.84),
    ],
  }),
  // Bubbles start at y = 176, and the negative drift carries them up. The fish wait off the card
  // at x = 330 and leave 0.06 apart. The notes begin once the whale is near x = 100; the fourth
  // has its last step before the end at 0.95, so a fifth would pass 1, and would have no colour
  // either.
  whale_song: () => ({
    sky: ['#1e8ad8', '#06326a'],
    inks: [INK.aqua, INK.blue],
    grain: NIGHT_GRAIN,
    extra:
      path('M70 0H110L60 180H0ZM190 0H220L230 180H170Z', { fill: '#ffffff', op: 0.08 }) +
      hills(160, '#0a2a50', 0.6) +
      path(
        'M24 180Q14 160 24 142T22 116M40 180Q50 164 40 150M262 180Q252 160 262 140T260 112M280 180Q290 162 280 146',
        { line: '#1f9a7a', w: 4, round: true },
      ),
    sprites: [
      ...[30, 90, 150, 210, 270].map((x, i) =>
        sprite(art('bubble', '#bfeaff'), 12 + 4 * (i % 3), still(x, 176), {
          drift: -170,
          sway: 6,
          phase: i / 5 + 0.1,
        }),
      ),
      ...[40, 66, 128, 146].map((y, i) =>
        sprite(
          art('fish', [INK.coral, INK.sun][i % 2]!, '#06326a'),
          22,
          [
            [0, 330, y],
            [0.1 + 0.06 * i, 330, y],
            [0.9, 40 + 60 * i, y],
            [1, 34 + 60 * i, y],
          ],
          { bob: 3, phase: i / 4 },
        ),
      ),
      sprite(
        art('whale', '#5ab0f0', '#e4f5ff', '#bfeaff'),
        112,
        [
          [0, -70, 112],
          [0.4, 96, 96, 1, -4],
          [0.5, 104, 98, 1, 3],
          [0.62, 104, 94, 1.05, -3],
          [0.78, 104, 98, 1, 2],
          [1, 104, 96],
        ],
        { bob: 4 },
      ),
      ...[0, 1, 2, 3].map((i) =>
        sprite(
          art('note', [INK.yellow, INK.pink, '#ffffff', INK.mint][i]!),
          24,
          [
            [0, 150, 90, 0.3, 0, 0],
            [0.42 + 0.07 * i, 150, 90, 0.3, 0, 0],
            [0.5 + 0.07 * i, 176, 74, 1, -10, 1],
            [0.74 + 0.07 * i, 186 + 26 * i, 50 - 8 * (i % 2), 1, 10, 1],
            [1, 190 + 26 * i, 44 - 8 * (i % 2), 1, 0, 1],
          ],
          { bob: 3, phase: i / 4 },
        ),
      ),
      sprite(art('jelly', '#ffb8e0', '#ff9ad5'), 44, popIn(262, 104, 0.66), { bob: 4 }),
      spark(40, 40, 0.76, '#ffffff'),
      spark(232, 130, 0.82, INK.yellow),
    ],
  }),
  // The numbers 84 and 216 stand in the beams, in the octopuses and in the calls of juggled, so
  // moving an octopus means changing all three. The beams light first, the octopuses pop in at
  // 0.18 and 0.26, and the first throws start at 0.38.
  octo_juggle: () => ({
    sky: ['#2a1050', '#5a2a8a'],
    inks: [INK.pink, INK.violet],
    grain: NIGHT_GRAIN,
    extra: ground(150, '#a8703a', '#6a4020') + curtains('#d9363e', '#a82028'),
    sprites: [
      ...[84, 216].map((x, i) =>
        sprite(
          art('beam', '#fff0a8'),
          130,
          [
            [0, x, 84, 1, 0, 0],
            [0.06 + 0.08 * i, x, 84, 1, 0, 0],
            [0.16 + 0.08 * i, x, 84, 1, 0, 0.9],
            [1, x, 84, 1, 0, 0.9],
          ],
          { pulse: 0.05, phase: i / 2 },
        ),
      ),
      sprite(art('octopus', '#ff9a5a', '#b8502a', '#ffc8b0'), 74, popIn(84, 122, 0.18), {
        squash: 0.05,
        rate: 3,
      }),
      sprite(art('octopus', '#5ec8e5', '#1f7a9a', '#ffb3d0'), 74, popIn(216, 122, 0.26), {
        squash: 0.05,
        rate: 3,
        phase: 0.5,
      }),
      ...[0, 1, 2].map((i) =>
        sprite(art('ball', [INK.red, INK.sun, INK.green][i]!, '#3a1a5a'), 24, juggled(216, i)),
      ),
      ...[0, 1, 2].map((i) => sprite(art('star', [INK.yellow, INK.pink, '#ffffff'][i]!), 22, juggled(84, i))),
      spark(60, 22, 0.7),
      spark(150, 30, 0.76, '#ffffff'),
      spark(240, 22, 0.82, INK.pink),
    ],
  }),
  // Four hops of 58 take the bunny from -40 to 192, next to the carrot at 234. It bites from 0.62
  // to 0.78 while the carrot shrinks, gone at 0.82. The carrot drops popIn's last row so that the
  // rows of the shrinking decide how it ends.
  bunny_hop: () => ({
    sky: ['#a8dcff', '#f4fbff'],
    inks: [INK.aqua, INK.green],
    extra:
      disc(256, 30, 15, '#ffd23d') +
      bgCloud(90, 30, 0.9, '#ffffff') +
      hills(122, '#9ad88a') +
      hills(144, '#6fc060', 0.6) +
      line(0, 168, 300, 168, '#57a84a', 2),
    sprites: [
      sprite(art('cloud', '#fffaf2'), 52, still(170, 30), { slide: 400, phase: 0.35 }),
      ...[26, 118, 282].map((x, i) =>
        sprite(art('daisy', '#ffffff', '#ffffff', INK.sun), 22, popIn(x, 152 - 4 * i, 0.12 + 0.08 * i), {
          sway: 6,
          phase: i / 3,
        }),
      ),
      sprite(art('carrot', '#ff8a2a', '#3f9a3a'), 46, [
        ...popIn(234, 134, 0.08).slice(0, -1),
        [0.62, 234, 134],
        [0.68, 234, 140, 0.7],
        [0.76, 234, 144, 0.4],
        [0.82, 234, 146, 0.1, 0, 0],
        [1, 234, 146, 0.1, 0, 0],
      ]),
      sprite(
        art('bunny', '#fffaf6', '#a8808a', '#ff9ab8'),
        78,
        [
          [0, -40, 126],
          ...hops(-40, 126, 32, 0.1, 0.11, 4, 1, 0, 58),
          ...[0, 1, 2, 3, 4].map((k) => [0.62 + 0.04 * k, 192, 126, 1, 0, 1, k % 2 ? 1.05 : 0.93] as const),
          [0.84, 192, 126],
          [1, 192, 126],
        ],
        { squash: 0.03 },
      ),
      ...[0, 1].map((i) =>
        sprite(
          art('butterfly', [INK.pink, INK.violet][i]!, '#4a2a4a', INK.sun),
          22,
          [
            [0, 320, 60 + 20 * i],
            [0.3, 210, 44 + 16 * i, 1, -12],
            [0.6, 130, 66, 1, 10],
            [1, 44 + 60 * i, 50 + 16 * i, 1, -8],
          ],
          { bob: 4, rate: 3, phase: i / 2 },
        ),
      ),
      heartUp(196, 84, 0.8),
      spark(270, 92, 0.84),
    ],
  }),
  // The panda chews from 0.32 to 0.62 while the first bamboo shrinks, and the second is thrown in
  // just as that one runs out. Its 450 degrees are a full turn and a quarter, repeated in the last
  // row so that it does not turn back. The puffs burst where and when it lands, at 0.8.
  panda_munch: () => ({
    sky: ['#e4f8dc', '#a8e0a0'],
    inks: [INK.green, INK.yellow],
    extra:
      [18, 70, 130, 200, 262, 286]
        .map(
          (x, i) =>
            box(x - 4, 0, 8, 160, i % 2 ? '#8fd07a' : '#7bc06a') +
            path(`M${x - 5} ${40 + 9 * i}h10M${x - 5} ${92 + 6 * i}h10`, { line: '#4f9a4a', w: 2 }),
        )
        .join('') + ground(154, '#6fb85a', '#4f9a4a'),
    sprites: [
      sprite(
        art('panda', '#ffffff', '#2a2630'),
        92,
        [
          ...popIn(92, 116, 0.1).slice(0, -1),
          ...[0, 1, 2, 3, 4, 5, 6].map(
            (k) => [0.32 + 0.05 * k, 92, 116, 1, 0, 1, k % 2 ? 1.04 : 0.95] as const,
          ),
          [1, 92, 116],
        ],
        { bob: 1.5 },
      ),
      sprite(art('bamboo', '#a8e07a', '#3f8a3a'), 56, [
        [0, 122, 124, 0, 24, 0],
        [0.2, 122, 124, 0, 24, 0],
        [0.26, 122, 124, 1, 24],
        [0.62, 116, 128, 0.2, 24],
        [0.66, 116, 128, 0, 24, 0],
        [1, 116, 128, 0, 24, 0],
      ]),
      sprite(art('bamboo', '#a8e07a', '#3f8a3a'), 52, [
        [0, 330, 60],
        ...arc([0.62, 0.8], [330, 60], [160, 146], 40, 7, { turn: [0, 450] }),
        [1, 160, 146, 1, 450],
      ]),
      ...burst({
        at: [160, 152],
        t: 0.8,
        count: 4,
        key: 'puff',
        colors: ['#eaffdc'],
        radius: 24,
        size: 12,
        seed: 331,
      }),
      sprite(art('panda', '#ffffff', '#2a2630'), 50, popIn(232, 136, 0.5), { sway: 4 }),
      ...[50, 120, 180, 250].map((x, i) =>
        sprite(art('leafy', '#5fb04a', '#2f6a2a'), 16, still(x, -10), {
          drift: 190,
          sway: 20,
          phase: i / 4 + 0.12,
        }),
      ),
      heartUp(92, 66, 0.68),
      heartUp(232, 104, 0.78, INK.pink),
      spark(270, 40, 0.82),
    ],
  }),
  jelly_glow: () => ({
    sky: ['#040824', '#0a3a6a'],
    inks: [INK.blue, INK.violet],
    grain: 'rgba(255,255,255,0.06)',
    extra: path(
      'M0 180V138C20 126 34 150 52 146S80 172 96 180ZM300 180V126C280 120 270 146 250 146S216 168 204 180Z',
      '#0a2a50',
    ),
    sprites: [
      ...[
        [62, 82, 72, '#ff9ad5'],
        [148, 58, 56, '#9fd8ff'],
        [226, 92, 84, '#c79aff'],
        [118, 134, 42, '#9fffd8'],
      ].flatMap(([x, y, size, color], i) => {
        // The table mixes numbers with a colour, so each value is typed as string or number until
        // Number or String settles it. The jellies pop in at 0.08, 0.21, 0.34 and 0.47.
        const rows = popIn(Number(x), Number(y), 0.08 + 0.13 * i);
        // Glow and jelly share this object; with different phases the light would slip off the
        // body.
        const idle = { bob: 5, phase: i / 4 };
        // The glow is 1.9 times the jelly's size and follows the same rows at half the opacity. A
        // row may lack its sixth number, which then counts as 1 and gives 0.5; without that
        // default the product would be NaN.
        return [
          sprite(
            art('glow', String(color)),
            Number(size) * 1.9,
            rows.map(([t, px, py, s, r, o = 1]): NoteKeyframe => [t, px, py, s, r, o * 0.5]),
            idle,
          ),
          sprite(art('jelly', String(color), '#ffffff'), Number(size), rows, idle),
        ];
      }),
      ...[24, 96, 176, 204, 280].map((x, i) =>
        sprite(art('bubble', '#bfeaff'), 12 + 3 * (i % 3), still(x, 176), {
          drift: -170,
          sway: 6,
          phase: i / 5 + 0.1,
        }),
      ),
      ...[
        [24, 26],
        [106, 24],
        [190, 30],
        [272, 40],
        [180, 140],
      ].map(([x, y], i) => spark(x!, y!, 0.56 + 0.06 * i, '#dff6ff', 12)),
    ],
  }),
  firefly_night: () => ({
    sky: ['#050f0a', '#0e3a24'],
    inks: [INK.green, INK.teal],
    grain: 'rgba(255,255,255,0.06)',
    extra:
      dots(41, 24, '#ffffff', 0.7, [0.4, 1.1], [0, 80]) +
      disc(250, 34, 16, '#f4ffd8') +
      pines(130, 7, '#0c2c1c', 14) +
      pines(156, 9, '#061a10', 9),
    sprites: [
      ...Array.from({ length: 9 }, (_, i) => {
        // Remainders scatter the lights without random draws, so each call gives the same places.
        // i = 0 gives 24, i = 1 gives 121, and i = 3, where 291 passes 260, gives 55. The result
        // stays below 284 and so on the card.
        const x = 24 + ((i * 97) % 260);
        const y = 36 + ((i * 53) % 90);
        const t = 0.05 + 0.06 * i;
        // The fourth row lies halfway between t + 0.06 and 1, at 0.555 for the first firefly, so
        // the rows stay in order as long as t is below 0.94. The ninth and last has t = 0.53.
        return sprite(
          art('glow', '#d8ff6a'),
          22 + 6 * (i % 3),
          [
            [0, x, y, 0.2, 0, 0],
            [t, x, y, 0.2, 0, 0],
            [t + 0.06, x, y, 1.2, 0, 1],
            [(t + 1.06) / 2, x + 22, y - 14, 0.8, 0, 0.7],
            [1, x + 6, y + 8, 1, 0, 1],
          ],
          { pulse: 0.25, phase: i / 9 },
        );
      }),
      ...[
        [40, 40],
        [66, 28],
        [272, 36],
      ].map(([x, size], i) =>
        sprite(
          art('mushroom', ['#5ee0c8', '#ff8ac0', '#b89aff'][i]!, '#ffffff', '#e8f8e0'),
          size!,
          popIn(x!, 158 - size! / 4, 0.32 + 0.08 * i),
          { pulse: 0.04 },
        ),
      ),
      sprite(art('bunny', '#fff8f0', '#8a7080', '#ffb0c8'), 64, popIn(206, 132, 0.5), { squash: 0.04 }),
      sprite(
        art('zz', '#ffffff'),
        22,
        [
          [0, 232, 100, 0.4, 0, 0],
          [0.64, 232, 100, 0.4, 0, 0],
          [0.76, 240, 84, 1, 8, 1],
          [1, 246, 74, 1, 0, 1],
        ],
        { bob: 3 },
      ),
      spark(120, 30, 0.8, '#d8ff6a'),
    ],
  }),
  // The phase steps by 0.37 and drops the whole part: 0.02, 0.39, 0.76, then 0.13. Neighbouring
  // petals are thus far apart in their fall instead of forming a slanted line. The butterfly
  // settles at 0.82 on x = 196, which is also the cat's x.
  sakura_breeze: () => ({
    sky: ['#ffc8dc', '#fff4f6'],
    inks: [INK.pink, INK.coral],
    extra:
      disc(238, 44, 22, '#fff6dc') +
      path('M0 38C50 34 92 52 150 30M70 42C90 56 104 58 122 56', { line: '#6a4a3a', w: 6, round: true }) +
      [
        [22, 30],
        [46, 44],
        [66, 32],
        [88, 50],
        [106, 36],
        [124, 56],
        [134, 30],
        [152, 28],
      ]
        .map(([x, y]) => disc(x!, y!, 9, '#ff9ac4') + disc(x!, y!, 3, '#ffe07a'))
        .join('') +
      ground(154, '#b8dca0', '#8ec070'),
    sprites: [
      ...Array.from({ length: 10 }, (_, i) =>
        sprite(art('petal', '#ff9ac4'), 12 + 2 * (i % 3), still(14 + 30 * i, -8), {
          drift: 190,
          sway: 24,
          phase: ((i * 0.37) % 1) + 0.02,
        }),
      ),
      sprite(art('catSit', '#6a4a5a', '#ffe9c0'), 82, popIn(196, 124, 0.18), { sway: 2 }),
      sprite(
        art('butterfly', INK.violet, '#3a2040', INK.sun),
        26,
        [
          [0, 330, 90],
          [0.3, 330, 90],
          [0.5, 262, 60, 1, -14],
          [0.7, 216, 84, 1, 10],
          [0.82, 196, 72, 1, 0],
          [1, 196, 72],
        ],
        { squash: 0.1, bob: 2 },
      ),
      ...burst({
        at: [110, 46],
        t: 0.44,
        count: 5,
        key: 'petal',
        colors: ['#ff8abc', '#ffc0d8'],
        radius: 50,
        size: 14,
        seed: 361,
      }),
      heartUp(160, 100, 0.74),
      spark(270, 96, 0.76),
      spark(60, 100, 0.82, INK.pink),
    ],
  }),
  // Both halves of the shell come upright after the last tilt, then the lower one stays while the
  // upper one follows FLIGHT. Its final row has opacity 0, so it fades on the last stretch. The
  // dino is unseen until 0.44, fully there at 0.46, springs to y = 100 and settles at 110, with
  // the burst at 0.48 in between.
  egg_hatch: () => ({
    sky: ['#bfeaff', '#eaffd8'],
    inks: [INK.green, INK.sun],
    extra:
      disc(262, 28, 14, '#ffd23d') +
      bgCloud(180, 30, 0.9, '#fff') +
      hills(120, '#9ad88a') +
      hills(146, '#6fc060', 0.6) +
      oval(70, 158, 46, 10, '#a8742a') +
      line(30, 156, 110, 156, '#8a5a2a', 3),
    sprites: [
      sprite(
        art('dino', '#6dd47a', '#2e7a3a', '#ffd23d'),
        70,
        [
          [0, 70, 156, 1, 0, 0],
          [0.44, 70, 156, 1, 0, 0],
          [0.46, 70, 156],
          [0.5, 70, 100, 1.15, 0, 1, 1.1],
          [0.56, 70, 114, 0.96, 0, 1, 0.94],
          [0.62, 70, 110],
          [1, 70, 110],
        ],
        { bob: 2, sway: 3 },
      ),
      sprite(art('eggBot', ...SHELL), 70, [...SHAKE, [0.47, 70, 132]]),
      sprite(art('eggTop', ...SHELL), 70, [
        ...SHAKE,
        [0.46, 70, 132],
        ...FLIGHT.slice(0, -1),
        [0.7, 160, 30, 1, 540, 0],
        [1, 160, 30, 1, 540, 0],
      ]),
      sprite(art('egg', '#d6f0ff', '#7aa8c8', '#ffd23d'), 46, popIn(214, 142, 0.2, 1, 0, 0.14), {
        sway: 7,
        rate: 1,
        phase: 0.3,
      }),
      sprite(art('egg', '#ffe0f0', '#c97a9a', '#5ec8e5'), 38, popIn(262, 150, 0.28, 1, 0, 0.14), {
        sway: 8,
        rate: 1,
        phase: 0.7,
      }),
      ...burst({
        at: [70, 112],
        t: 0.48,
        count: 6,
        key: 'confetti',
        colors: [INK.pink, INK.aqua, INK.sun, INK.green],
        radius: 52,
        size: 14,
        seed: 371,
      }),
      heartUp(110, 90, 0.7, INK.pink),
      spark(30, 60, 0.74),
      spark(150, 90, 0.8, '#ffffff'),
    ],
  }),
  // The times form a chain: the wand swings from 0.16 to 0.32, the sparkles set off from 0.26 on
  // and reach the hat between 0.42 and 0.51, the hat shakes from 0.36 and dips at 0.52, just as
  // the bunny shows. Move one and the others have to follow. The bunny is listed ahead of the hat,
  // whose place it starts from.
  magic_hat: () => ({
    sky: ['#1a0a3a', '#4a2a8a'],
    inks: [INK.violet, INK.pink],
    grain: NIGHT_GRAIN,
    extra:
      dots(51, 26, '#ffffff', 0.7, [0.5, 1.3], [0, 110]) +
      ground(150, '#5a3a7a', '#3a2058') +
      curtains('#7a1f6a', '#56124a'),
    sprites: [
      sprite(
        art('bunny', '#fffaf6', '#a8808a', '#ff9ab8'),
        70,
        [
          [0, 150, 128, 0.6, 0, 0],
          [0.5, 150, 128, 0.6, 0, 0],
          [0.52, 150, 122, 0.8],
          [0.6, 150, 56, 1.1, 0, 1, 1.1],
          [0.68, 150, 74, 1, 0, 1, 0.95],
          [1, 150, 72],
        ],
        { bob: 2 },
      ),
      sprite(art('topHat', '#2a2438', '#4a4460', INK.red), 84, [
        [0, 150, 126],
        [0.34, 150, 126],
        ...[0, 1, 2, 3, 4].map((k): NoteKeyframe => [0.36 + 0.03 * k, 150, 126, 1, k % 2 ? 7 : -7]),
        [0.52, 150, 128, 1, 0, 1, 0.84],
        [0.58, 150, 126],
        [1, 150, 126],
      ]),
      sprite(
        art('wand', '#1a1424', INK.sun, '#ffffff'),
        58,
        [
          [0, 340, 20, 1, 40],
          [0.16, 226, 66, 1, -70],
          [0.24, 222, 62, 1, -100],
          [0.32, 226, 66, 1, -64],
          [0.6, 236, 70, 1, -80],
          [1, 236, 72, 1, -80],
        ],
        { sway: 4 },
      ),
      ...[0, 1, 2, 3].map((i) =>
        sprite(art('sparkle', ['#ffffff', INK.sun][i % 2]!), 16, [
          [0, 206, 60, 0, 0, 0],
          ...arc([0.26 + 0.03 * i, 0.42 + 0.03 * i], [206, 60], [150, 104], 16 + 6 * i, 5),
          [0.44 + 0.03 * i, 150, 106, 0, 0, 0],
          [1, 150, 106, 0, 0, 0],
        ]),
      ),
      ...burst({
        at: [150, 92],
        t: 0.54,
        count: 6,
        key: 'star',
        colors: [INK.sun, INK.pink, INK.aqua],
        radius: 70,
        size: 16,
        seed: 381,
      }),
      ...[
        [80, 30],
        [110, 80],
        [214, 24],
      ].map(([x, y], i) => sprite(art('star', INK.sun), 16, popIn(x!, y!, 0.68 + 0.05 * i), { pulse: 0.2 })),
      heartUp(186, 70, 0.76),
    ],
  }),
  // Drops start at y = 24, and a drift of 90 takes them to 114, inside the pane that ends at 122;
  // their x values also keep clear of the bar at 163. The steam puffs start 0.1 apart and the
  // third is gone at 0.92, so a fourth would end after 1. The bolt flashes twice, at 0.62 and
  // 0.68, with a dip to 0.2 between.
  rainy_window: () => ({
    sky: ['#2a1c26', '#4a3238'],
    inks: [INK.orange, INK.burgundy],
    grain: 'rgba(255,255,255,0.06)',
    extra:
      box(88, 12, 150, 116, '#6a4a3a', 4) +
      box(94, 18, 138, 104, '#3a5a80', 2) +
      path('M163 18V122M94 70H232', { line: '#6a4a3a', w: 5 }) +
      box(78, 126, 170, 9, '#7a5642', 2) +
      box(0, 158, 300, 22, '#2a1a20'),
    sprites: [
      sprite(
        art('puff', '#ffb347'),
        190,
        [
          [0, 40, 70, 0.6, 0, 0],
          [0.1, 40, 70, 1, 0, 0.25],
          [1, 40, 70, 1, 0, 0.25],
        ],
        { pulse: 0.05 },
      ),
      ...[106, 126, 148, 180, 202, 222].map((x, i) =>
        sprite(art('drop', '#a8d4ff'), 10, still(x, 24), { drift: 90, phase: ((i * 0.37) % 1) + 0.05 }),
      ),
      sprite(art('catSit', '#e0904a', '#3a2020'), 74, popIn(130, 100, 0.12), { squash: 0.02 }),
      sprite(
        art('zz', '#fff4e6'),
        20,
        [
          [0, 156, 70, 0.4, 0, 0],
          [0.4, 156, 70, 0.4, 0, 0],
          [0.54, 164, 54, 1, 8, 1],
          [1, 170, 44, 1, 0, 1],
        ],
        { bob: 3 },
      ),
      sprite(art('coffee', '#d0604a', '#fff4e6', '#fff4e6'), 48, popIn(212, 112, 0.3)),
      ...[0, 1, 2].map((i) =>
        sprite(art('puff', '#ffffff'), 12, [
          [0, 212, 88, 0.4, 0, 0],
          [0.44 + 0.1 * i, 212, 88, 0.4, 0, 0],
          [0.54 + 0.1 * i, 208 + 4 * i, 74, 0.9, 0, 0.5],
          [0.72 + 0.1 * i, 212, 58, 1.4, 0, 0],
          [1, 212, 58, 1.4, 0, 0],
        ]),
      ),
      sprite(art('bolt', '#ffe98a'), 30, [
        [0, 198, 44, 1, 0, 0],
        [0.6, 198, 44, 1, 0, 0],
        [0.62, 198, 44, 1.2, 0, 1],
        [0.65, 198, 44, 1, 0, 0.2],
        [0.68, 198, 44, 1.1, 0, 1],
        [0.74, 198, 44, 1, 0, 0],
        [1, 198, 44, 1, 0, 0],
      ]),
      heartUp(130, 64, 0.76),
      spark(40, 66, 0.8, '#ffb347'),
    ],
  }),
};

/** One of three things kept in the air above (x, 100). */
function juggled(x: number, i: number) {
  // Gives 0.38, 0.43 or 0.48 for i from 0 to 2. Three throws of 0.16 follow, so the latest ends at
  // 0.955; i = 3 would reach 1.005, past the end of time.
  const start = 0.38 + 0.05 * i;
  const rows = [0, 1, 2].flatMap((k) => {
    // Throws go right, left and right again, so each starts where the one before came down.
    const [from, to] = k % 2 ? [x + 26, x - 26] : [x - 26, x + 26];
    // The 0.005 keeps two rows from sharing a time: for i = 0 the first throw ends at 0.535 and
    // the next starts at 0.54. Each throw adds half a turn and picks up at the angle the last one
    // reached.
    return arc([start + 0.16 * k, start + 0.16 * (k + 1) - 0.005], [from, 96], [to, 96], 56, 6, {
      turn: [180 * k, 180 * k + 180],
    });
  });
  // The thing has no size or opacity until 0.02 before its first throw. At the end the three hang
  // apart: with x = 216 they come to 190 74, 216 52 and 242 74. The 540 is the last throw's angle,
  // so they do not spin back.
  return [
    [0, x - 26, 96, 0, 0, 0] as const,
    [start - 0.02, x - 26, 96, 0, 0, 0] as const,
    ...rows,
    [1, x - 26 + 26 * i, 74 - 22 * (i % 2), 1, 540] as const,
  ];
}
