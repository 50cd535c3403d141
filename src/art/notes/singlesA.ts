/*
 * Builds self-contained animated scenes: a table maps a scene name to a function that returns sky
 * and ink colours, a string of still SVG shapes and a list of moving sprites. Sprites follow rows
 * of time, x, y and then optional scale, turn, opacity and a seventh number near 1 that gives
 * landings and chewing their bounce. Times run from 0 to 1 and must rise within a list, so a later
 * beat is timed by hand against the one before it. Backgrounds are drawn to 300 by 180, and
 * starting positions beyond that keep a sprite out of view until it enters. One scene hands its
 * thrown objects to a helper at the bottom, which builds their rows.
 */
import { INK } from '../kit';
import { box, disc, line, path } from '../svg';
import { bgCloud, curtains, dots, ground, hills, NIGHT_GRAIN, pines, type SceneArt } from './card';
import { art, popIn } from './kit';
import { arc, burst, heartUp, hops, spark, sprite, still } from './motion';

/**
 * Shared by the sliding penguin and the small one that pops up near the end, so a colour change
 * here reaches both. It is built once when the module loads, not on each call of the scene.
 */
const penguin = art('penguin', '#2b3a55', '#ffffff', '#ff9a2a');

/**
 * Entries are functions, so the sprite lists and SVG strings are built only when a scene is asked
 * for. Because the key type is plain string, the compiler accepts a misspelt scene name and the
 * lookup then gives undefined at run time.
 */
export const singlesA: Record<string, () => SceneArt> = {
  // The penguin slides in on its belly at turn 86 until 0.45, leaves the ice at 0.5, and turns on
  // to 360 in the air by 0.7. The rows after the arc keep 360 instead of 0, since a drop to 0
  // would make it spin backwards. The squashed row at 0.74 is the landing, and the sparkle burst
  // at 0.72 is timed to it. The second penguin waits until 0.82, when the first has settled at
  // 0.8.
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
        // Places the snow puff where the penguin is at time t, by repeating its slide of 180 units
        // from x -30 at 0.12 to x 150 at 0.45. For t = 0.28 this gives -30 + 180 * 0.16 / 0.33,
        // about 57. If the slide rows change, this formula must change with them, or the puffs
        // part from the penguin.
        const x = -30 + (180 * (t - 0.12)) / 0.33;
        // The puff stays at opacity 0 until t, flashes to 0.9 within 0.02, then grows and fades
        // while drifting back and up. The last t, 0.44, is gone by 0.6. The final row returns to
        // the start height, which goes unseen because opacity is already 0.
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
  // The whale has to be in place before it sings: it reaches x 96 at 0.4, and the first note
  // leaves (150, 90) at 0.42. Later notes follow 0.07 apart and end 26 units apart, so they fan
  // out to the right. The last one has its fourth row at 0.74 + 0.21 = 0.95, so a fifth note at
  // this spacing would pass 1 and break the time order. Fish wait at x 330, outside the 300 width,
  // and set off 0.06 apart.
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
  // Light comes first, then the performer, then the act. The beams are fully lit at 0.16 and 0.24,
  // the octopuses pop in at 0.18 and 0.26, and the first thrown object appears just before 0.38.
  // The x values 84 and 216 are repeated in the beams, the octopuses and the juggled calls, so
  // moving one octopus means changing all three. The phase of 0.5 sets the second octopus half a
  // cycle off the first.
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
  // Four hops of 58 carry the bunny from x -40 to 192, the x that the chewing rows repeat; a
  // different hop count or length would make it jump sideways at 0.62. Chewing alternates the
  // seventh value between 0.93 and 1.05 from 0.62 to 0.78, while the carrot shrinks over 0.62 to
  // 0.82. The carrot also sinks from y 134 to 146 as it gets smaller. The last row of popIn is cut
  // off so that the eating rows can follow in its place and run to 1.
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
  // Chewing and the shrinking bamboo share a clock: the panda's seven alternating rows run from
  // 0.32 to 0.32 + 0.05 * 6 = 0.62, and the stalk is down to scale 0.2 at 0.62. At that same
  // moment a new stalk is thrown in. It turns 450 degrees, one full turn and a quarter, so it
  // comes to rest on its side at 0.8, when the puff burst goes off. Its final row must repeat 450,
  // or it would unwind after landing.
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
  // Turns add up instead of wrapping: the astronaut goes from 350 to 366, a small nudge onward,
  // where writing 6 would swing it almost a full turn back. The streak's turn of 152 is the
  // direction of its path, from (290, 10) to (130, 95), that is 160 left and 85 down. Its middle
  // point (250, 31) lies on the same line, so new end points need a new angle and a new middle.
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
  // The floor is two rows of twelve tiles, 25 wide, which fill the 300 width. Twelve divides
  // evenly by the three colours, so without the added row number both rows would match column by
  // column; with it, tile 0 takes colour 0 and tile 12 takes colour 1. Neighbouring gears get
  // opposite signs for both turn and spin, as meshed gears would. The bars stay hidden until 0.24,
  // when the robot starts its hops, and their ten beats end at 0.91.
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
  // The balloon starts at y 240, below the 180 height of the backdrop, and rises past its resting
  // place to 74 at 0.5. It then settles through 84 and 78 to 80, with smaller corrections each
  // time. The hills are joined from far to near because later SVG shapes cover earlier ones, and
  // the sun comes before them so that they can hide its lower edge. Differing phases keep the
  // clouds and gulls from crossing together.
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
  // Three snowballs fall in order of size, the largest first and lowest, and squash to 0.85 on
  // landing. They are then swapped for the finished snowman: it pops in at 0.46, the balls fade
  // between 0.48 and 0.5, and the burst at 0.5 covers the change. The last ball starts at 0.3 and
  // settles at 0.45, so a start later than 0.33 would put its rows out of order with the one at
  // 0.48.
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
  // Each table row yields a pumpkin and a glow 3.4 times its size, both on the same popIn timing
  // so that they appear together. The glow's opacity is cut to 0.28 of the original. The default
  // of 1 matters there, because rows may leave opacity out and undefined times 0.28 would be NaN.
  // The bats wait at x 330 and set off at 0.3, 0.38 and 0.46, after the first two pumpkins have
  // begun to appear.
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
};

/** One of three things kept in the air above (x, 100). */
function juggled(x: number, i: number) {
  // Objects enter 0.05 apart, at 0.38, 0.43 and 0.48. Three throws take 0.475, so the last object
  // finishes at 0.955, still before the closing row at 1. A fourth object would finish at 1.005
  // and break the time order.
  const start = 0.38 + 0.05 * i;
  // Makes three throws of 0.16 one after another and flattens their rows into a single list in
  // time order.
  const rows = [0, 1, 2].flatMap((k) => {
    // Odd throws go back from right to left, so each throw begins where the one before it ended.
    // With x = 84 the object goes 58 to 110, 110 to 58, then 58 to 110.
    const [from, to] = k % 2 ? [x + 26, x - 26] : [x - 26, x + 26];
    // Ending a throw 0.005 early keeps its last row from sharing a time with the first row of the
    // next: the first object lands at 0.535 and leaves again at 0.54. The turn picks up where the
    // previous throw stopped, 0 to 180 to 360 to 540, so there is no snap between throws.
    return arc([start + 0.16 * k, start + 0.16 * (k + 1) - 0.005], [from, 96], [to, 96], 56, 6, {
      turn: [180 * k, 180 * k + 180],
    });
  });
  // The object waits unseen at the left hand and grows from scale 0 during the last 0.02 before
  // its first throw. At the end the three spread into a triangle instead of piling up on the
  // right: for x = 84 they rest at (58, 74), (84, 52) and (110, 74). The closing turn of 540
  // equals the end of the third throw. The const assertions keep the rows as fixed-length tuples,
  // not plain number arrays.
  return [
    [0, x - 26, 96, 0, 0, 0] as const,
    [start - 0.02, x - 26, 96, 0, 0, 0] as const,
    ...rows,
    [1, x - 26 + 26 * i, 74 - 22 * (i % 2), 1, 540] as const,
  ];
}
