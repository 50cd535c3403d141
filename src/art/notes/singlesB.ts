/*
 * Maps scene names to functions that assemble a still SVG backdrop and a list of sprites moved by
 * timed rows. A row holds a time from 0 to 1, a position, and optional scale, turn, opacity and a
 * seventh number used for squash and stretch. Sprites that must move as one are given the same
 * rows, either through constants built at load or through locals inside a scene. Scattered
 * positions come from multiplying an index and taking a remainder, so they look random yet stay
 * the same on every call. Events that belong together, such as a landing and its burst, are linked
 * only by matching times and coordinates, which have to be edited together.
 */
import { INK } from '../kit';
import { box, disc, line, oval, path } from '../svg';
import { bgCloud, curtains, dots, ground, hills, NIGHT_GRAIN, pines, type SceneArt } from './card';
import { art, popIn } from './kit';
import { arc, burst, dropIn, heartUp, spark, sprite, still } from './motion';
import type { NoteKeyframe } from './types';

/**
 * Both halves of the hatching egg use these colours, so they read as one shell until it splits.
 * The const assertion keeps a tuple of three, so spreading it passes exactly three arguments as
 * far as the compiler can tell.
 */
const SHELL = ['#fff6e0', '#c9a86a', '#ff9ad5'] as const;
/**
 * Rocks the egg harder and harder on the spot: the turn changes sign from row to row and grows by
 * 0.9, from -3 at 0.1 to 12.9 at 0.43. Both shell halves spread these rows, which keeps them
 * closed while shaking. Rows appended after them start at 0.46 or later, so more shakes would soon
 * break the time order.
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
 * The lid's flight starts at the position where the shaking leaves the egg and makes one and a
 * half turns on its way to (160, 30). Its first time, 0.47, must stay after the upright row at
 * 0.46 that precedes it.
 */
const FLIGHT = arc([0.47, 0.7], [70, 132], [160, 30], 40, 8, { turn: [0, 540] });

/**
 * A scene's sprites are built on each call, but the shell, shake and flight constants above are
 * built once and shared by all calls. Copy them by spreading or slicing, as the egg scene does;
 * changing them in place would alter later calls.
 */
export const singlesB: Record<string, () => SceneArt> = {
  // The pale discs are scattered by remainders: for i = 5, x is 335 % 300 = 35, y is 12 + 205 %
  // 120 = 97 and the radius is 8. The cups drop in during 0.04 to 0.34 and 0.18 to 0.46, and their
  // bursts follow at 0.36 and 0.46. The dark puffs leave from x 92, the first cup's position, only
  // from 0.44 on, so moving that cup means moving them and the heart burst too.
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
  // This scene gives no sky. The checked cloth is thirty tiles in two rows of fifteen, 20 apart;
  // the second row is shifted by 10 so its tiles fall under the gaps of the first. Two rows of 17
  // exactly fill the white band of 34 beneath them.
  cupcake_pop: () => ({
    inks: [INK.pink, INK.sun],
    extra:
      path('M0 10Q150 44 300 10', { line: '#914e72', w: 2 }) +
      Array.from({ length: 9 }, (_, i) => {
        // Nine flags from x 22 to 278, with the middle one at 150, so the row is symmetrical under
        // the string.
        const x = 22 + 32 * i;
        // Follows the string's curve so that the flags hang from it. A quadratic curve sags half
        // as far as its control point, (44 - 10) / 2 = 17, which gives y 27 at the centre and
        // about 14.6 at x 22. If the string's path changes, the 10, 17 and 150 here must follow.
        const y = 10 + 17 * (1 - ((x - 150) / 150) ** 2);
        // The top edge lies on the string and the point hangs 18 below it. Flags are 18 wide at a
        // spacing of 32, leaving gaps of 14 where the string shows.
        return path(`M${x - 9} ${y}H${x + 9}L${x} ${y + 18}Z`, [INK.pink, INK.aqua, INK.sun][i % 3]!);
      }).join('') +
      box(0, 146, 300, 34, '#ffffff') +
      Array.from({ length: 30 }, (_, i) =>
        box((i % 15) * 20 + (i > 14 ? 10 : 0), i > 14 ? 163 : 146, 10, 17, '#ff9ab8'),
      ).join(''),
    sprites: [
      ...[0, 1, 2, 3].flatMap((i) => {
        // Gives 48, 116, 184 and 252, which leaves the same margin of 48 at both sides.
        const x = 48 + 68 * i;
        // Start times are 0.06, 0.18, 0.3 and 0.42. A drop lasts 0.26, so neighbouring drops
        // overlap, and the last ends at 0.68, before the closing sparks begin at 0.72.
        const t = 0.06 + 0.12 * i;
        // Returns the cupcake and its sprinkles as a pair, which flatMap merges into the sprite
        // list. The burst fires 0.14 into the 0.26 long drop, and the seed grows with i so that
        // the four bursts do not share one. Odd cupcakes tilt the other way.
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
  // Rings, glow and record share the centre (110, 92), so they have to move together. The rings
  // grow by 26 while their opacity falls by 0.06, from 0.29 to 0.11. The record rolls in with one
  // full turn, from -360 to 0, overshoots to x 116 at 0.34 and rocks back to 110. The bars stay
  // hidden until 0.4, when the record has nearly settled, then alternate between 1.15 and 0.6 up
  // to 0.86.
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
  // The sea box is drawn after the sun so that it covers the part below y 118; the sun reaches
  // down to 138 and looks half set. The light strokes come later still, or the water would hide
  // them. The fish is invisible except around its leap from x 262 to 190, with its turn going from
  // 50 to -50 so that it rises and then dives. Drop bursts at 0.5 and 0.72 mark where it leaves
  // and re-enters the water.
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
  // The table mixes numbers with colour strings, so its values are typed as either one; the Number
  // and String calls narrow them for the helpers. Jellies appear at 0.08, 0.21, 0.34 and 0.47, and
  // the sparks start at 0.56, once the last has begun to show.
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
        // One set of rows serves both the glow and the jelly, so the two cannot drift apart in
        // time or place.
        const rows = popIn(Number(x), Number(y), 0.08 + 0.13 * i);
        // Sharing the idle motion makes the glow bob in step with its jelly, while the phase of i
        // / 4 keeps the four jellies out of step with one another.
        const idle = { bob: 5, phase: i / 4 };
        // The glow is 1.9 times as large, about 137 for the jelly of size 72, at half its opacity.
        // Rows may omit opacity, so it defaults to 1 before halving; otherwise the product would
        // be NaN. Mapping builds new rows and leaves the jelly's own untouched.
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
  // The pines further back are added first and the darker row at 156 after them, so the nearer
  // trees cover the far ones. Subtracting a quarter of the size sets smaller mushrooms lower, 151
  // for size 28 against 148 for size 40. The bunny pops in at 0.5, well before the letters above
  // it start to show after 0.64.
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
        // Spreads the fireflies without randomness, within 24 to 283. For i = 3, 291 % 260 = 31
        // gives x 55.
        const x = 24 + ((i * 97) % 260);
        // A different multiplier and remainder from x keep the lights from falling on one line.
        // For i = 3, 159 % 90 = 69 gives y 105.
        const y = 36 + ((i * 53) % 90);
        // The lights come on one by one, from 0.05 to 0.53.
        const t = 0.05 + 0.06 * i;
        // The fourth time is halfway between being fully lit at t + 0.06 and the end at 1: 0.555
        // for the first light and 0.795 for the last. Computing it this way keeps the rows in
        // order however late a light starts, as long as t stays below 0.94. The light wanders up
        // and right, then settles close to its starting point.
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
  // Blossoms are drawn after the branch so that they sit on top of it, each as a large disc with a
  // small centre. The petals' phases step by 0.37 and wrap at 1, giving 0.02, 0.39, 0.76, 0.13 and
  // so on, so they do not fall in a left-to-right sweep. The butterfly comes to rest at x 196,
  // right above the cat, by 0.82; move the cat and its last rows must move as well.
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
  // The hatch hangs on a few close times. Both shell halves shake alike until 0.43, the lid
  // straightens at 0.46 and flies from 0.47, and the dino, hidden until 0.44, shoots up to y 100
  // at 0.5 before settling at 110. Confetti at 0.48 marks the break. The flight's last row is cut
  // and replaced by one with the same time, place and turn but opacity 0, so the lid fades out as
  // it arrives rather than hanging in the air.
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
  // Cause and effect run from wand to hat to bunny. The wand flicks between 0.16 and 0.32, and
  // four sparkles leave its tip from 0.26 on, taking higher and higher arcs and reaching the hat
  // by 0.51. The hat wobbles from 0.36 to 0.48 and is squashed at 0.52, just as the bunny becomes
  // visible. The bunny overshoots to y 56 and settles near 72. Shifting one of these steps means
  // shifting those after it.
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
  // The pane sits 6 inside its frame, and the bars cross at its centre, (163, 70). Raindrops start
  // at y 24 and drift 90, to 114, so they stay within the pane, which ends at 122. Lightning
  // flashes twice by falling to opacity 0.2 at 0.65 between two peaks. Steam puffs leave the cup
  // 0.1 apart, and the third is gone at 0.92; a fourth would end at 1.02, past the closing row.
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
