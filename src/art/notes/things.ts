/*
 * Maps scene ids to functions that each return new art for one card: sky and ink colours,
 * background SVG text in `extra`, and sprites listed back to front. Still parts go into the
 * background text, while what moves becomes a sprite with keyframes, and often an endless idle
 * motion on top. Helpers such as `popIn`, `dropIn` and `hops` supply ready rows; longer paths are
 * written out by hand, in order of time from 0 to 1. The functions share no state, so one scene
 * can be changed without touching another.
 */
import { INK } from '../kit';
import { box, disc, path } from '../svg';
import { dots, ground, hills, NIGHT_GRAIN, pines, type SceneArt } from './card';
import { art, popIn } from './kit';
import { arc, burst, dropIn, heartUp, hops, spark, sprite, still } from './motion';
import type { NoteKeyframe } from './types';

/** What is built, flown, baked or played. */
export const things: Record<string, () => SceneArt> = {
  // The ufo waits at x = 340 until 0.3 and leaves at -40; its square is 40 * 1.2 = 48 wide, so
  // both places are off the card. The streak is held at opacity 0 until 0.62, because without that
  // second row it would fade in slowly from the start. It travels 160 left and 85 down, which is
  // the direction of its 152 degree turn; change the path and the angle together.
  astro_float: () => ({
    sky: ['#070b2a', '#2a1a6a'],
    inks: [INK.violet, INK.blue],
    grain: 'rgba(255,255,255,0.08)',
    extra:
      dots(21, 34, '#ffffff', 0.9, [0.4, 1.3], [0, 150]) +
      disc(276, 186, 64, '#ff8ac0') +
      path('M216 170C240 158 270 166 300 152M222 152C246 144 270 148 300 134', {
        line: '#ffb8dc',
        w: 4,
        op: 0.7,
      }),
    sprites: [
      sprite(art('planet', '#5ec8e5', '#ffffff', INK.sun), 44, popIn(48, 46, 0.24), { bob: 3 }),
      sprite(
        art('ufo', '#9fb4d0', '#ffe800', '#7dffc4'),
        40,
        [
          [0, 340, 54],
          [0.3, 340, 54],
          [0.7, 120, 30, 1, -8],
          [1, -40, 46, 1, 6],
        ],
        { bob: 3 },
      ),
      sprite(
        art('astro', '#f4f7fb', '#2a4a8a', '#ff8a3a'),
        88,
        [
          [0, -50, 190, 0.8, -60],
          [0.5, 130, 104, 1, 200],
          [0.8, 206, 76, 1, 350],
          [1, 212, 74, 1, 366],
        ],
        { bob: 4, sway: 3 },
      ),
      ...[
        [92, 24],
        [140, 56],
        [30, 104],
        [266, 30],
        [110, 140],
      ].map(([x, y], i) =>
        sprite(art(i % 2 ? 'star' : 'sparkle', '#fff3b0'), 13, popIn(x!, y!, 0.4 + 0.07 * i), {
          pulse: 0.3,
          phase: i / 5,
        }),
      ),
      sprite(art('streak', '#bfe8ff'), 44, [
        [0, 290, 10, 1, 152, 0],
        [0.62, 290, 10, 1, 152, 0],
        [0.66, 250, 31, 1, 152, 1, 0.4],
        [0.78, 130, 95, 1, 152, 0, 0.4],
        [1, 130, 95, 1, 152, 0],
      ]),
      heartUp(212, 40, 0.8),
    ],
  }),
  // The floor is two rows of twelve tiles, 12 * 25 = 300 wide. Adding the row number to the colour
  // index shifts the second row by one; as 12 is a multiple of 3, the rows would otherwise match
  // column by column. Tile 0 is pink and tile 12 below it violet. A gear's keyframed turn and its
  // idle spin have the same sign, so they add up rather than cancel. The bars stay hidden until
  // 0.24, then alternate between heights 1.1 and 0.6 from 0.28 to 0.91, which leaves room for the
  // closing row at 1.
  robo_dance: () => ({
    sky: ['#12183a', '#2a2a7a'],
    inks: [INK.pink, INK.aqua],
    grain: NIGHT_GRAIN,
    extra:
      Array.from({ length: 24 }, (_, i) =>
        box(
          (i % 12) * 25,
          138 + 21 * Math.floor(i / 12),
          25,
          21,
          [INK.pink, INK.violet, INK.aqua][(i + Math.floor(i / 12)) % 3]!,
        ),
      ).join('') + box(0, 138, 300, 42, { fill: '#12183a', op: 0.3 }),
    sprites: [
      ...[
        [40, 36, 46],
        [74, 58, 30],
        [262, 36, 42],
      ].map(([x, y, size], i) =>
        sprite(
          art('gear', '#5a6aa8', '#2a3468'),
          size!,
          [
            [0, x!, y!],
            [1, x!, y!, 1, i % 2 ? -240 : 240],
          ],
          { spin: i % 2 ? -1 : 1 },
        ),
      ),
      sprite(
        art('robot', '#c8d6ea', '#3a55a0', '#5effe0'),
        92,
        [[0, -50, 112], [0.2, 150, 112, 1, 4], ...hops(150, 112, 20, 0.24, 0.08, 8), [1, 150, 112]],
        { sway: 5, rate: 2 },
      ),
      ...[64, 236].map((x, i) =>
        sprite(
          art('eqBars', [INK.sun, INK.mint][i]!),
          54,
          [
            [0, x, 130, 1, 0, 0, 0],
            [0.24, x, 130, 1, 0, 0, 0],
            ...Array.from(
              { length: 10 },
              (_, k) => [0.28 + 0.07 * k, x, 124, 1, 0, 1, k % 2 ? 0.6 : 1.1] as const,
            ),
            [1, x, 124],
          ],
          { squash: 0.3, rate: 4 },
        ),
      ),
      ...[104, 196, 216].map((x, i) =>
        sprite(
          art('note', [INK.yellow, INK.pink, INK.aqua][i]!),
          24,
          i ? popIn(x, 40 + 12 * i, 0.5 + 0.1 * i) : popIn(x, 46, 0.44),
          { bob: 4, phase: i / 3 },
        ),
      ),
      ...[20, 150, 280].map((x, i) =>
        sprite(art('puff', [INK.pink, INK.sun, INK.aqua][i]!), 22, popIn(x, 12, 0.56 + 0.08 * i), {
          pulse: 0.3,
          phase: i / 3,
        }),
      ),
    ],
  }),
  // Hills are painted from far to near, each lower and darker than the one before. The balloon
  // rises from below to y = 74, then settles through 84 and 78 to 80, in ever smaller swings. The
  // clouds share one slide length but differ in phase, 0.2 against 0.75, which keeps them apart;
  // the gulls are spaced in the same way.
  balloon_ride: () => ({
    sky: ['#ff9ac0', '#ffd9a0', '#bfe8ff'],
    inks: [INK.pink, INK.orange],
    extra:
      disc(226, 112, 24, '#fff0b0') +
      hills(132, '#c79ad0') +
      hills(148, '#9a70b8', 0.8) +
      hills(164, '#704a98', 0.6),
    sprites: [
      sprite(art('cloud', '#fffaf2'), 58, still(150, 36), { slide: 420, phase: 0.2 }),
      sprite(art('cloud', '#fffaf2'), 42, still(150, 74), { slide: 420, phase: 0.75 }),
      sprite(
        art('hotAir', INK.red, '#ffd23d', '#ffffff'),
        112,
        [
          [0, 84, 240],
          [0.5, 92, 74, 1, -4],
          [0.62, 90, 84, 1, 3],
          [0.76, 90, 78],
          [1, 90, 80],
        ],
        { bob: 4, sway: 2 },
      ),
      sprite(art('hotAir', INK.aqua, '#ffffff', INK.pink), 46, popIn(212, 58, 0.5), { bob: 3, phase: 0.4 }),
      ...[0, 1, 2].map((i) =>
        sprite(art('gull', '#704a98'), 20, still(150, 26 + 22 * i), {
          slide: 380,
          bob: 3,
          phase: 0.16 + 0.3 * i,
        }),
      ),
      spark(30, 50, 0.66, '#ffffff'),
      spark(150, 40, 0.72),
      spark(264, 90, 0.78, '#ffffff'),
      heartUp(128, 74, 0.8),
    ],
  }),
  // Three snowballs fall and stack, then give way to the finished snowman. A ball starts at t,
  // lands flattened at t + 0.1 and is round again at t + 0.15; for the last one that is 0.3, 0.4
  // and 0.45. A start later than 0.33 would put its rows out of order with the fixed one at 0.48.
  // The balls vanish by 0.5 while the snowman, due from 0.46, pops in, and the sparkles at 0.5
  // dress up the change.
  snow_buddy: () => ({
    sky: ['#14205a', '#3a5aa8'],
    inks: [INK.blue, INK.aqua],
    grain: 'rgba(255,255,255,0.08)',
    extra:
      dots(31, 26, '#ffffff', 0.8, [0.5, 1.2], [0, 90]) +
      disc(46, 34, 15, '#fff3c8') +
      pines(140, 5, '#1a2f6a') +
      path('M0 146C80 136 200 152 300 142V180H0Z', '#eef6ff'),
    sprites: [
      ...[20, 72, 124, 176, 228, 280].map((x, i) =>
        sprite(art('flake', '#ffffff'), 13 + 3 * (i % 3), still(x, -12), {
          drift: 200,
          sway: 8,
          phase: i / 6 + 0.08,
        }),
      ),
      ...[
        [140, 60, 0.06],
        [112, 48, 0.18],
        [90, 38, 0.3],
      ].map(([y, size, t]) =>
        sprite(art('puff', '#ffffff'), size! * 1.2, [
          [0, 150, -40],
          [t!, 150, -40],
          [t! + 0.1, 150, y!, 1, 0, 1, 0.85],
          [t! + 0.15, 150, y!],
          [0.48, 150, y!],
          [0.5, 150, y!, 1, 0, 0],
          [1, 150, y!, 1, 0, 0],
        ]),
      ),
      sprite(art('snowman', '#ffffff', '#2a2630', INK.red), 104, popIn(150, 108, 0.46), { sway: 3 }),
      ...burst({
        at: [150, 100],
        t: 0.5,
        count: 5,
        key: 'sparkle',
        colors: [INK.aqua, INK.sun, '#ffffff'],
        radius: 70,
        size: 16,
        seed: 351,
      }),
      sprite(art('pine', '#2f8a6a', '#ffffff'), 66, popIn(50, 122, 0.6)),
      sprite(art('pine', '#2f7a6a', '#ffffff'), 54, popIn(250, 126, 0.68)),
      sprite(art('heart', INK.red), 20, popIn(196, 60, 0.8), { pulse: 0.2 }),
    ],
  }),
  // Each pumpkin gets a puff 3.4 times its size as a glow, listed directly before it and so behind
  // it. The glow reuses the pumpkin's own `popIn` rows with opacity cut to 0.28, so the two stay
  // in step. The default `o = 1` matters: a row may leave opacity out, and undefined times 0.28
  // would be NaN. The mapping returns six columns, so a `scaleY` in those rows would be lost. The
  // bats wait at x = 330 and set off at 0.3, 0.38 and 0.46.
  pumpkin_party: () => ({
    sky: ['#1a0f3a', '#6a2a7a'],
    inks: [INK.purple, INK.orange],
    grain: NIGHT_GRAIN,
    extra:
      disc(226, 44, 26, '#ffe9b0') +
      hills(136, '#2a1448') +
      ground(152, '#1c0e30', '#120a1e') +
      path('M28 156C32 120 24 100 30 66M30 104L52 78M29 90L10 66M42 90L58 92', {
        line: '#120a1e',
        w: 4,
        round: true,
      }) +
      [84, 196, 268].map((x) => path(`M${x - 10} 154V132a10 10 0 0 1 20 0V154Z`, '#5a4a78')).join(''),
    sprites: [
      ...[
        [70, 136, 62, 0.1],
        [146, 130, 82, 0.2],
        [222, 138, 56, 0.3],
      ].flatMap(([x, y, size, t]) => [
        sprite(
          art('puff', '#ffb04a'),
          size! * 3.4,
          popIn(x!, y!, t!).map(
            ([t, px, py, scale, turn, o = 1]) => [t, px, py, scale, turn, 0.28 * o] as const,
          ),
          { pulse: 0.08 },
        ),
        sprite(art('pumpkin', '#ff8a2a', '#8a3a0a', '#ffe066'), size!, popIn(x!, y!, t!), {
          squash: 0.03,
          rate: 2,
        }),
      ]),
      sprite(art('ghost', '#f4ecff', '#2a1450', 'none'), 56, popIn(264, 94, 0.46), { bob: 5, sway: 4 }),
      ...[0, 1, 2].map((i) =>
        sprite(
          art('bat', '#120a1e'),
          30,
          [
            [0, 330, 30 + 20 * i],
            [0.3 + 0.08 * i, 330, 30 + 20 * i],
            [0.9, 60 + 50 * i, 26 + 14 * i],
            [1, 56 + 50 * i, 24 + 14 * i],
          ],
          { squash: 0.4, rate: 6, phase: i / 3 },
        ),
      ),
      ...[
        [20, 26],
        [118, 60],
        [180, 84],
      ].map(([x, y], i) => sprite(art('star', INK.sun), 15, popIn(x!, y!, 0.62 + 0.06 * i), { pulse: 0.2 })),
      sprite(art('bang', INK.orange), 22, popIn(176, 100, 0.82, 1, 12)),
    ],
  }),
  // The pale circles are scattered by remainders, not by chance, so the card looks the same each
  // time: circle 5 has x = 335 % 300 = 35, y = 12 + 205 % 120 = 97 and radius 8. The four pearls
  // begin at scale 0 on one point above the first cup, 92, 60, and fan out to x = 62, 86, 110 and
  // 134. The first burst, at 0.36, follows the end of that cup's drop at 0.34; the second starts
  // with the end of the other drop, at 0.46.
  boba_bliss: () => ({
    sky: ['#ffd6e8', '#e8d6ff'],
    inks: [INK.pink, INK.violet],
    extra:
      Array.from({ length: 16 }, (_, i) =>
        disc((i * 67) % 300, 12 + ((i * 41) % 120), 5 + (i % 4) * 3, { fill: '#ffffff', op: 0.35 }),
      ).join('') + ground(150, '#ff9ac8', '#e070a8'),
    sprites: [
      sprite(art('boba', '#e8b890', '#5a3020', '#ff7ab8'), 100, dropIn(92, 106, 0.04, 0.34, 1, -10), {
        sway: 3,
      }),
      sprite(art('boba', '#c8a8e8', '#4a2a6a', '#5ec8e5'), 74, dropIn(206, 120, 0.18, 0.46, 1, 10), {
        sway: 3,
        phase: 0.5,
      }),
      ...[0, 1, 2, 3].map((i) =>
        sprite(
          art('puff', '#5a3020'),
          18,
          [
            [0, 92, 60, 0, 0, 0],
            [0.44 + 0.05 * i, 92, 60, 0.3, 0, 0],
            [0.5 + 0.05 * i, 80 + 12 * i, 40, 1, 0, 1],
            [1, 62 + 24 * i, 20 + 8 * (i % 2), 1, 0, 1],
          ],
          { bob: 3, phase: i / 4 },
        ),
      ),
      ...burst({
        at: [206, 92],
        t: 0.46,
        count: 4,
        key: 'sparkle',
        colors: [INK.sun, '#ffffff'],
        radius: 44,
        size: 16,
        seed: 311,
      }),
      ...burst({
        at: [92, 92],
        t: 0.36,
        count: 4,
        key: 'heart',
        colors: [INK.pink, INK.red],
        radius: 60,
        size: 16,
        seed: 312,
      }),
      sprite(art('star', INK.sun), 22, popIn(262, 48, 0.66), { pulse: 0.15 }),
      heartUp(206, 78, 0.72),
      spark(24, 60, 0.74),
      spark(150, 40, 0.8, '#ffffff'),
    ],
  }),
  // The cloth is a white box with two rows of fifteen pink checks. The second row is moved right
  // by 10, the width of one check, which makes the chequered pattern; its last check ends at 280 +
  // 10 + 10 = 300.
  cupcake_pop: () => ({
    inks: [INK.pink, INK.sun],
    extra:
      path('M0 10Q150 44 300 10', { line: '#914e72', w: 2 }) +
      Array.from({ length: 9 }, (_, i) => {
        // Nine flags run from x = 22 to x = 278, evenly about the middle at 150.
        const x = 22 + 32 * i;
        // Gives the cord's height at x, so the flags hang exactly on it. The curve's control point
        // is at 44, which puts its lowest point halfway between 10 and 44, at 27; hence the 17. At
        // x = 150 the result is 27, at x = 22 about 14.6. If the cord's path changes, this must
        // follow.
        const y = 10 + 17 * (1 - ((x - 150) / 150) ** 2);
        // A flag is 18 wide and 18 deep, pointing down, which leaves a gap of 14 to the next.
        return path(`M${x - 9} ${y}H${x + 9}L${x} ${y + 18}Z`, [INK.pink, INK.aqua, INK.sun][i % 3]!);
      }).join('') +
      box(0, 146, 300, 34, '#ffffff') +
      Array.from({ length: 30 }, (_, i) =>
        box((i % 15) * 20 + (i > 14 ? 10 : 0), i > 14 ? 163 : 146, 10, 17, '#ff9ab8'),
      ).join(''),
    sprites: [
      ...[0, 1, 2, 3].flatMap((i) => {
        // The places are 48, 116, 184 and 252, balanced about the card's middle.
        const x = 48 + 68 * i;
        // The drops overlap: one lasts 0.26, but the next begins after 0.12. The last ends at 0.42
        // + 0.26 = 0.68, just before the closing sparks at 0.72.
        const t = 0.06 + 0.12 * i;
        // The sprinkles come after their cupcake in the list and so fly in front of it. They start
        // 0.14 into the drop; for the first cupcake that is 0.2, with the drop ending at 0.32.
        return [
          sprite(
            art(
              'cupcake',
              [INK.pink, '#8fe0d0', '#c8a0f0', '#ffd27a'][i]!,
              ['#7a4ab0', '#e07a4a', '#d04a80', '#3f8ab0'][i]!,
              '#e8362e',
            ),
            66,
            dropIn(x, 124, t, t + 0.26, 1, i % 2 ? 10 : -10),
            { squash: 0.03, phase: i / 4 },
          ),
          ...burst({
            at: [x, 130],
            t: t + 0.14,
            count: 3,
            key: 'sprinkle',
            colors: [INK.red, INK.aqua, INK.sun],
            radius: 34,
            size: 14,
            seed: 320 + i,
          }),
        ];
      }),
      spark(82, 74, 0.72),
      spark(150, 66, 0.76, INK.pink),
      spark(218, 74, 0.8),
      heartUp(116, 96, 0.72),
    ],
  }),
  // The rings, the pink haze and the record's resting place share the centre 110, 92, so move them
  // together. Rings grow from radius 66 to 144 while their opacity falls from 0.29 to 0.11; a
  // sixth ring would get a negative value. The record rolls in with a full turn, overshoots to x =
  // 116 and rolls back 6 units with a turn of -12, then goes on turning. Its idle spin comes on
  // top of that.
  vinyl_vibes: () => ({
    sky: ['#150a38', '#0f3a5a'],
    inks: [INK.pink, INK.aqua],
    grain: NIGHT_GRAIN,
    extra: [1, 2, 3, 4]
      .map((k) => disc(110, 92, 40 + 26 * k, { line: '#ff48b0', w: 1.5, op: 0.35 - 0.06 * k }))
      .join(''),
    sprites: [
      sprite(
        art('puff', INK.pink),
        300,
        [
          [0, 110, 92, 0.3, 0, 0],
          [0.3, 110, 92, 1, 0, 0.25],
          [1, 110, 92, 1, 0, 0.25],
        ],
        { pulse: 0.06 },
      ),
      sprite(
        art('vinyl', '#0c0a14', '#4a4658', INK.pink),
        108,
        [
          [0, -80, 92, 1, -360],
          [0.34, 116, 92, 1, 0],
          [0.42, 110, 92, 1, -12],
          [1, 110, 92, 1, 90],
        ],
        { spin: 1 },
      ),
      sprite(art('headphones', '#f4ecff', INK.aqua), 74, popIn(222, 74, 0.36, 1, 10), { sway: 4 }),
      ...[200, 256].map((x, i) =>
        sprite(
          art('eqBars', [INK.sun, INK.mint][i]!),
          46,
          [
            [0, x, 146, 1, 0, 0, 0],
            [0.4, x, 146, 1, 0, 0, 0],
            ...[0, 1, 2, 3, 4, 5].map((k): NoteKeyframe => [
              0.46 + 0.08 * k,
              x,
              146,
              1,
              0,
              1,
              k % 2 ? 0.6 : 1.15,
            ]),
            [1, x, 146],
          ],
          { squash: 0.3, rate: 4 },
        ),
      ),
      ...[
        [34, 40],
        [176, 28],
        [270, 34],
        [40, 146],
      ].map(([x, y], i) =>
        sprite(
          art('note', [INK.yellow, INK.aqua, INK.pink, '#ffffff'][i]!),
          24,
          popIn(x!, y!, 0.5 + 0.07 * i),
          { bob: 4, phase: i / 4 },
        ),
      ),
      spark(150, 26, 0.76),
      spark(186, 118, 0.82, '#ffffff'),
    ],
  }),
  // A wave of size 125 is drawn 125 * 1.2 = 150 wide, so two of them, centred at 75 and 225, just
  // span the card. The fish is hidden outside its leap: the rows before and after the arc have
  // opacity 0, and their times, 0.5 and 0.76, must enclose the arc's 0.52 to 0.74. Its turn goes
  // from 50 to -50 on the way. The two drop bursts sit at the ends of the leap, x = 262 and x =
  // 190, and need to move with it.
  sail_away: () => ({
    sky: ['#ff9a8a', '#ffd9a0', '#bfe8ff'],
    inks: [INK.orange, INK.pink],
    extra:
      disc(214, 112, 26, '#fff0b0') +
      box(0, 118, 300, 62, '#2f7fc0') +
      path('M190 126H238M198 136H230M204 146H224', { line: '#ffe0a0', w: 3, round: true }),
    sprites: [
      ...[0, 1, 2, 3].map((i) =>
        sprite(art('waveL', '#9fd4ff'), 125, still(i % 2 ? 225 : 75, i > 1 ? 160 : 136), {
          bob: 2,
          phase: i / 4,
        }),
      ),
      sprite(
        art('sailboat', '#c0392b', '#ffffff', INK.sun),
        104,
        [
          [0, -70, 94, 1, -4],
          [0.24, 30, 98, 1, 4],
          [0.48, 104, 92, 1, -4],
          [0.7, 108, 96, 1, 3],
          [1, 106, 94],
        ],
        { sway: 3, bob: 2 },
      ),
      ...[0, 1, 2].map((i) =>
        sprite(art('gull', '#ffffff'), 20, still(150, 22 + 18 * i), {
          slide: 380,
          bob: 3,
          phase: 0.2 + 0.28 * i,
        }),
      ),
      sprite(art('fish', INK.coral, '#4a1a2a'), 30, [
        [0, 262, 150, 1, 60, 0],
        [0.5, 262, 150, 1, 60, 0],
        ...arc([0.52, 0.74], [262, 146], [190, 146], 56, 8, { turn: [50, -50] }),
        [0.76, 188, 152, 1, -60, 0],
        [1, 188, 152, 1, -60, 0],
      ]),
      ...burst({
        at: [262, 142],
        t: 0.5,
        count: 3,
        key: 'drop',
        colors: ['#dff2ff'],
        radius: 22,
        size: 12,
        seed: 341,
      }),
      ...burst({
        at: [190, 142],
        t: 0.72,
        count: 3,
        key: 'drop',
        colors: ['#dff2ff'],
        radius: 22,
        size: 12,
        seed: 342,
      }),
      spark(40, 40, 0.74, '#ffffff'),
      heartUp(136, 72, 0.78),
    ],
  }),
};
