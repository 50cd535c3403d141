/*
 * Builds ten animated scenes as functions in a lookup table, each returning inks, a backdrop
 * string and sprites driven by rows of timed poses. A row holds time, x, y, then optional scale,
 * turn, opacity and a squash figure, with times rising from 0 to 1. Two local helpers write longer
 * row lists: one throws an object out of a pocket, the other repeats a falling drop. Where the cat
 * changes expression, two sprites of equal size trade opacity at the same spot. Timings that must
 * agree across sprites are plain numbers, so an edit to one usually means editing its partners.
 */
import { INK } from '../kit';
import { around, at, box, disc, line, oval, path, poly } from '../svg';
import { bgCloud, dots, ground, hills, type SceneArt } from './card';
import { flight, PIP, riseUp } from './cast';
import { art, popIn } from './kit';
import { arc, burst, dropIn, floatUp, hops, type Place, ripple, shake, sprite } from './motion';
import type { NoteKeyframe, NoteSprite } from './types';

/**
 * In the four scenes that use this face it later gives way to `laughing`. Both pictures take the
 * same PIP values, so only the drawing changes at the swap.
 */
const calm = art('pip', ...PIP);
/**
 * Where it follows `calm`, it must keep the same size and meet it at the same place, or the cat
 * would seem to jump or grow.
 */
const laughing = art('pipO', ...PIP);
/**
 * Shared by the pocket scene and the feast, so a new colour here shows in both.
 */
const waffle = art('waffle', '#d9893b', '#a8602a', '#ffd9a0');
/**
 * Start of every `gadget` path. The puff in `pocket_magic` repeats 62, 148 by hand, and the cat
 * there stands at x 62 to match; moving the pocket means moving all three.
 */
const POCKET: Place = [62, 148];

/** Out of the pocket in an arc, to stay where it lands. */
function gadget(
  t0: number,
  t1: number,
  [x, y]: Place,
  lift: number,
  turn: Place = [0, 0],
  up = 0,
): NoteKeyframe[] {
  // The arc runs to the plain landing point; `up` is taken off later, so two parts given the same
  // target and times fly as one while one of them sits higher.
  const way = arc([t0, t1], POCKET, [x, y], lift, 8, { turn });
  // The hidden rows must already hold the opening angle. With a turn of [90, 90] they start at 90;
  // starting them at 0 would let the part swing round as it comes out.
  const start = turn[0] ? turn[0] : 0;
  // Rows go in time order: two hidden ones at the pocket, the arc, then the resting pose. The last
  // row repeats `turn[1]`, so an object that spun to 360 stays there instead of unwinding. `up`
  // shifts the arc and the rest but not the hidden rows; with 21 and a target y of 132 the part
  // rests at 111.
  return [
    [0, ...POCKET, 0, start, 0],
    [t0, ...POCKET, 0.2, start, 0],
    ...way.map(([t, wx, wy, ...pose]): NoteKeyframe => [t, wx, wy - up, ...pose]),
    [1, x, y - up, 1, turn[1]],
  ];
}

/** Rain that falls again and again until it stops. */
function shower(x: number, from: number, to: number, start: number, stop: number): NoteKeyframe[] {
  // Holds the drop unseen at the top from time 0 until its first fall.
  const rows: NoteKeyframe[] = [[0, x, from, 1, 0, 0]];
  // `stop` limits when a fall may begin, not when it ends. From 0.16 with a stop of 0.46, falls
  // begin at 0.16, 0.29 and 0.42, and the last is over at 0.54. Keep `stop` at 0.88 or less, so
  // that no fall can run past the closing row at time 1. A `start` at or after `stop` gives no
  // rain at all.
  for (let t = start; t < stop; t += 0.13) {
    // One fall takes 0.12 of the 0.13 step: hidden at the top, shown 0.01 later, at the bottom by
    // 0.11, hidden again by 0.12. The 0.01 left over carries the drop back to the top while its
    // opacity is 0; without the hidden rows it would be seen flying upwards.
    rows.push([t, x, from, 1, 0, 0], [t + 0.01, x, from + 4, 1, 0, 1], [t + 0.11, x, to, 1, 0, 1], [t + 0.12, x, to, 1, 0, 0]); // prettier-ignore
  }
  // Opacity stays 0 from the last fall onwards, so the way back to the top is never seen.
  return [...rows, [1, x, from, 1, 0, 0]];
}

/** Ten adventures of a robot cat with a magic pocket. */
export const robotCat: Record<string, () => SceneArt> = {
  // The cat pops up calm, then `laughing` takes over at about 0.3 as the first gadget leaves the
  // pocket. Gadgets land at 0.46, 0.58, 0.7 and 0.8, and the sparkle table below repeats those
  // places and times, so the two must be changed together. The copter and its blade are separate
  // sprites with equal times, target, lift, bob and phase; if one of these differed, the blade
  // would drift off. The blade's `up` of 21 sets it above the body, and it has its own fast squash
  // to look like spinning.
  pocket_magic: () => ({
    sky: ['#9fd4ff', '#eaf6ff'],
    inks: [INK.aqua, INK.blue],
    extra:
      dots(31, 22, '#ffffff', 0.9, [0.6, 1.8], [0, 160]) +
      bgCloud(30, 140, 1.4, '#ffffff') +
      bgCloud(190, 150, 1.6, '#ffffff'),
    sprites: [
      sprite(
        calm,
        84,
        [
          [0, 62, 190, 0, 0, 0],
          [0.04, 62, 190, 0.1],
          [0.14, 62, 112, 1.15],
          [0.2, 62, 120, 0.94],
          [0.26, 62, 118],
          [0.29, 62, 118],
          [0.3, 62, 118, 1, 0, 0],
          [1, 62, 118, 1, 0, 0],
        ],
        { bob: 2 },
      ),
      sprite(
        laughing,
        84,
        [
          [0, 62, 118, 1, 0, 0],
          [0.29, 62, 118, 1, 0, 0],
          [0.32, 62, 118],
          ...shake([0.34, 0.5], [62, 118], 4, 4),
          [0.56, 62, 118],
          [1, 62, 118],
        ],
        { bob: 2 },
      ),
      sprite(
        art('puff', '#fff6a8'),
        50,
        [
          [0, 62, 148, 0, 0, 0],
          [0.26, 62, 148, 0.4, 0, 0],
          [0.32, 62, 148, 1.3, 0, 0.9],
          [0.4, 62, 148, 0.9, 0, 0.7],
          [0.7, 62, 148, 1, 0, 0.5],
          [1, 62, 148, 1, 0, 0.5],
        ],
        { pulse: 0.15, rate: 2 },
      ),
      sprite(waffle, 46, gadget(0.3, 0.46, [242, 52], 60, [0, 360]), { bob: 3 }),
      sprite(art('clock', INK.sun, '#1d1a1f', '#e8362e'), 40, gadget(0.42, 0.58, [150, 30], 50, [0, -360]), {
        sway: 8,
        rate: 2,
      }),
      sprite(art('copter', '#e8362e', '#555555', '#ffd33d'), 50, gadget(0.54, 0.7, [258, 132], 30), {
        bob: 3,
        phase: 0.3,
      }),
      sprite(art('blade', '#ffd33d', '#a8860a'), 50, gadget(0.54, 0.7, [258, 132], 30, [90, 90], 21), {
        squash: 0.7,
        rate: 9,
        bob: 3,
        phase: 0.3,
      }),
      sprite(art('door', '#ff7fb0', '#b03a6a', '#ffd33d'), 54, gadget(0.62, 0.8, [206, 62], 50), {
        sway: 2,
        phase: 0.6,
      }),
      ...(
        [
          [242, 52, 0.46, INK.sun],
          [150, 30, 0.58, INK.pink],
          [258, 132, 0.7, INK.sun],
          [206, 62, 0.8, INK.aqua],
        ] as const
      ).flatMap(
        // prettier-ignore
        ([x, y, t, ink], i) =>
          burst({
            at: [x, y],
            t,
            count: 3,
            key: 'sparkle',
            colors: [ink, '#fffaf2'],
            radius: 34,
            size: 14,
            seed: 101 + i,
          }),
      ),
    ],
  }),
  // Clouds and streaks move left while the cat moves right, which makes the flight look faster.
  // The clouds cross at different speeds: the first goes from x 330 to 80, the third from 400 to
  // 190. Each streak is hidden until its own time, flashes within 0.03 and fades as it slides 26
  // to the left. The cat reaches x 222 at 0.72, dips with a slight squash and stays there, so the
  // sparkles at 0.7 are centred on that x.
  prop_copter: () => ({
    sky: ['#6cc4ff', '#e8f8ff'],
    inks: [INK.aqua, INK.yellow],
    extra: disc(40, 34, 16, '#ffd23d') + hills(142, '#9ad88a') + hills(160, '#6fc060', 0.6),
    sprites: [
      ...(
        [
          [330, 40, 58],
          [350, 84, 40],
          [400, 116, 50],
        ] as const
      ).map(
        ([x, y, size], i) => // prettier-ignore
        sprite(art('cloud', '#ffffff'), size, [[0, x, y], [1, x - 250 + 20 * i, y]]), // prettier-ignore
      ),
      ...(
        [
          [96, 74, 0.2],
          [30, 112, 0.28],
          [130, 120, 0.38],
          [70, 60, 0.48],
        ] as const
      ).map(([x, y, t]) =>
        // prettier-ignore
        sprite(art('streak', '#ffffff'), 46, [
          [0, x, y, 1, 0, 0],
          [t, x, y, 1, 0, 0],
          [t + 0.03, x, y, 1, 0, 0.9],
          [t + 0.18, x - 26, y, 1, 0, 0],
          [1, x - 26, y, 1, 0, 0],
        ]),
      ),
      ...flight(
        [
          [0, -60, 120],
          [0.08, -50, 120],
          [0.24, 30, 96, 1, 4],
          [0.38, 92, 122, 1, 2],
          [0.52, 152, 100, 1, 4],
          [0.66, 212, 118, 1, 2],
          [0.72, 222, 132, 1, 0, 1, 0.94],
          [0.78, 222, 128],
          [1, 222, 128],
        ],
        80,
        { bob: 3 },
      ),
      ...burst({
        at: [222, 116],
        t: 0.7,
        count: 7,
        key: 'sparkle',
        colors: [INK.sun, '#ffffff', INK.pink],
        radius: 64,
        size: 18,
        seed: 111,
      }),
      sprite(art('heart', INK.red), 24, popIn(156, 66, 0.8), { pulse: 0.2 }),
    ],
  }),
  // Closed and open doors are two sprites at one spot that swap at 0.30 to 0.32 and back at 0.78
  // to 0.80, each swelling to 1.04 to cover the change. Four hops of 53 take the cat from -46 to
  // 166, where the next row picks him up; alter the count or the stride and that row must move
  // too. He shrinks towards the doorway and is hidden by 0.76, before the door closes. The glow
  // behind it grows as the door opens and is gone by 0.8.
  magic_door: () => ({
    sky: ['#d8b8ff', '#ffe4f0'],
    inks: [INK.violet, INK.pink],
    extra: ground(150, '#b890e0', '#8a60b8') + dots(121, 24, '#ffffff', 0.9, [0.6, 1.8], [0, 140]),
    sprites: [
      sprite(art('focus', '#fff6c8'), 230, [
        [0, 226, 92, 0.2, 0, 0],
        [0.28, 226, 92, 0.2, 0, 0],
        [0.36, 226, 92, 1.8, 6, 0.75],
        [0.72, 226, 92, 1.85, 24, 0.75],
        [0.8, 226, 92, 0.5, 30, 0],
        [1, 226, 92, 0.5, 30, 0],
      ]),
      sprite(art('door', '#ff7fb0', '#b03a6a', '#ffd33d'), 104, [
        [0, 226, 154, 1, 0, 0, 0.02],
        [0.06, 226, 154, 1, 0, 1, 0.02],
        [0.18, 226, 92, 1, 0, 1, 1.06],
        [0.22, 226, 96],
        [0.3, 226, 96],
        [0.32, 226, 96, 1, 0, 0],
        [0.78, 226, 96, 1, 0, 0],
        [0.8, 226, 96, 1.04],
        [0.84, 226, 96],
        [1, 226, 96],
      ]),
      sprite(art('doorOpen', '#ff7fb0', '#b03a6a', '#bff0ff'), 104, [
        [0, 226, 96, 1, 0, 0],
        [0.3, 226, 96, 1, 0, 0],
        [0.32, 226, 96, 1.04],
        [0.36, 226, 96],
        [0.78, 226, 96],
        [0.8, 226, 96, 1, 0, 0],
        [1, 226, 96, 1, 0, 0],
      ]),
      sprite(laughing, 84, [
        [0, -46, 116],
        ...hops(-46, 116, 24, 0.16, 0.09, 4, 1, 0, 53),
        [0.58, 166, 116],
        [0.66, 206, 108, 0.8, 4],
        [0.74, 228, 102, 0.2, 10],
        [0.76, 228, 102, 0.05, 10, 0],
        [1, 228, 102, 0.05, 10, 0],
      ]),
      ...burst({
        at: [226, 96],
        t: 0.72,
        count: 8,
        key: 'sparkle',
        colors: [INK.sun, '#ffffff', INK.pink],
        radius: 66,
        size: 18,
        seed: 122,
      }),
      ...(
        [
          [84, 0.72, INK.pink],
          [128, 0.62, INK.red],
          [40, 0.66, INK.violet],
        ] as const
      ).map(([x, t, ink]) =>
        // prettier-ignore
        sprite(art('heart', ink), 24, floatUp(x, 120, 44, t, t + 0.5, 1, 9)),
      ),
      sprite(art('sparkle', INK.sun), 22, popIn(268, 34, 0.84), { pulse: 0.3 }),
    ],
  }),
  // The calm cat is replaced at 0.20 to 0.21 and returns at 0.80 to 0.81, squashed to 0.88 as he
  // lands. In between he hangs in the air, shaking, while the mouse passes beneath him at 0.5. The
  // mouse goes off at the left, is hidden, and is carried back to x 330 between 0.65 and 0.67, so
  // the jump across the stage isn't seen; it then peeps in again from the right. Sweat drops start
  // at the head and use `x < 78` to choose a side: the one at 126 tilts -40 and drifts 6 to the
  // right.
  mouse_panic: () => ({
    inks: [INK.orange, INK.sun],
    extra:
      box(196, 24, 62, 54, '#fff6e0', 4) +
      box(201, 29, 52, 44, '#9fdcff', 2) +
      path('M227 29V73M201 51H253', { line: '#fff6e0', w: 4 }) +
      ground(146, '#e0925a', '#a85f30') +
      path('M40 146L14 180M100 146L84 180M160 146V180M220 146L236 180M280 146L306 180', {
        line: '#c8784a',
        w: 2,
      }) + // prettier-ignore
      line(0, 162, 300, 162, '#c8784a', 2),
    sprites: [
      sprite(calm, 88, [
        [0, 78, 112],
        [0.2, 78, 112],
        [0.21, 78, 112, 1, 0, 0],
        [0.8, 78, 112, 1, 0, 0],
        [0.81, 78, 114, 1, 0, 1, 0.88],
        [0.86, 78, 112],
        [1, 78, 112],
      ]),
      sprite(laughing, 88, [
        [0, 78, 112, 1, 0, 0],
        [0.2, 78, 112, 1, 0, 0],
        [0.21, 78, 112, 1, 0, 1, 0.9],
        [0.28, 78, 62, 1.06, 0, 1, 1.12],
        ...shake([0.32, 0.72], [78, 66], 6, 14),
        [0.8, 78, 112],
        [0.81, 78, 112, 1, 0, 0],
        [1, 78, 112, 1, 0, 0],
      ]),
      sprite(art('mouse', '#b8bcc8', '#5a5f6e'), 44, [
        [0, 330, 152],
        [0.06, 330, 152],
        [0.18, 196, 152, 1, -4],
        [0.22, 190, 152],
        [0.34, 190, 152],
        [0.42, 130, 152, 1, 4],
        [0.5, 78, 152, 1, -4],
        [0.64, -40, 152],
        [0.65, -40, 152, 1, 0, 0],
        [0.67, 330, 152, 1, 0, 0],
        [0.84, 330, 152],
        [0.91, 266, 152, 1, -6],
        [0.95, 272, 152],
        [1, 272, 152],
      ]),
      ...(
        [
          [30, 44],
          [126, 40],
          [22, 78],
        ] as const
      ).map(([x, y], i) =>
        // prettier-ignore
        sprite(art('drop', '#4f9af0'), 18, [
          [0, 78, 50, 0.3, 0, 0],
          [0.28 + 0.06 * i, 78, 50, 0.3, 0, 0],
          [0.34 + 0.06 * i, x, y, 1, x < 78 ? 40 : -40, 1],
          [0.56 + 0.06 * i, x + (x < 78 ? -6 : 6), y + 24, 1, 0, 1],
          [0.6 + 0.06 * i, x, y + 34, 0.6, 0, 0],
          [1, x, y + 34, 0.6, 0, 0],
        ]),
      ),
      sprite(art('bang', INK.red), 34, [
        ...popIn(146, 52, 0.22, 1, 10).slice(0, -1),
        [0.7, 146, 52, 1, 10],
        [0.75, 146, 52, 0.3, 10, 0],
        [1, 146, 52, 0.3, 10, 0],
      ]),
      sprite(art('puff', '#fff2dc'), 90, [
        [0, 78, 152, 0.2, 0, 0],
        [0.79, 78, 152, 0.2, 0, 0],
        [0.82, 78, 152, 1, 0, 0.9, 0.4],
        [0.94, 78, 150, 2.2, 0, 0, 0.3],
        [1, 78, 150, 2.2, 0, 0, 0.3],
      ]),
    ],
  }),
  // The pile is eaten from the top down, so the departure times run backwards: the third waffle,
  // highest at y 108, leaves first at 0.30. Each flight lasts 0.12, which gives bites at 0.42,
  // 0.58 and 0.74. Those three times appear again in the cat's chewing rows and in the sparkles,
  // so all three lists must change together. The rows after a flight keep the turn at -360 so a
  // waffle doesn't spin back while it vanishes. `riseUp` has to finish before 0.42, since the
  // chewing rows follow it.
  sweet_bean_feast: () => ({
    inks: [INK.sun, INK.orange],
    extra:
      ground(148, '#d88a5a', '#a85f34') +
      oval(222, 156, 50, 9, { fill: '#ffffff', line: '#9fc4e0', w: 2 }) +
      oval(222, 154, 34, 5, { line: '#cfe4f4', w: 1.5 }),
    sprites: [
      sprite(
        laughing,
        92,
        [
          ...riseUp(78, 108),
          ...[0.42, 0.58, 0.74].flatMap((t): NoteKeyframe[] => [
            [t, 78, 108],
            [t + 0.03, 78, 110, 1.05, 0, 1, 0.9],
            [t + 0.07, 78, 106, 1, 0, 1, 1.05],
            [t + 0.1, 78, 108],
          ]),
          [1, 78, 108],
        ],
        { bob: 2 },
      ),
      ...[0.62, 0.46, 0.3].map((t, i) =>
        sprite(waffle, 58, [
          ...popIn(222, 142 - 17 * i, 0.08 + 0.05 * i, 1, 0, 0.08).slice(0, -1),
          ...arc([t, t + 0.12], [222, 142 - 17 * i], [80, 92], 56, 8, { turn: [0, -360] }),
          [t + 0.14, 78, 92, 0.2, -360, 0],
          [1, 78, 92, 0.2, -360, 0],
        ]),
      ),
      ...[0.42, 0.58, 0.74].flatMap((t, i) =>
        burst({
          at: [90, 92],
          t,
          count: 3,
          key: 'sparkle',
          colors: ['#ffffff', INK.orange],
          radius: 50,
          size: 18,
          seed: 131 + i,
        }),
      ),
      ...(
        [
          [140, 0.46, INK.red],
          [28, 0.6, INK.pink],
          [150, 0.72, INK.red],
        ] as const
      ).map(([x, t, ink]) =>
        // prettier-ignore
        sprite(art('heart', ink), 24, floatUp(x, 96, 30, t, t + 0.4, 1, 8)),
      ),
      sprite(art('star', INK.orange), 40, popIn(222, 104, 0.82, 1, 8), { spin: 0.1 }),
    ],
  }),
  // Two rings turn opposite ways, with the sign of `turn` also choosing the direction of `spin`;
  // the larger goes through 108 and 129.6 to 540 degrees, then on to 648 as it shrinks away. The
  // calm cat spirals into their centre and is hidden by 0.56. `laughing` waits there unseen until
  // 0.64, when the sparkles go off, then unwinds from -540 to 0 and lands at 0.82. Each clock wags
  // four times from `t + 0.2` to `t + 0.35`; the latest `t`, 0.6, ends at 0.95, and a value of
  // 0.65 or more would collide with the closing row.
  time_warp: () => ({
    sky: ['#150a3a', '#4a1f8a'],
    inks: [INK.violet, INK.aqua],
    grain: 'rgba(255,255,255,0.08)',
    extra: dots(141, 40, '#ffffff', 0.9, [0.4, 1.4], [0, 180]),
    sprites: [
      ...(
        [
          [132, 0.04, 540, INK.pink, INK.aqua, INK.yellow],
          [80, 0.1, -720, INK.aqua, INK.yellow, INK.pink],
        ] as const
      ).map(
        // prettier-ignore
        ([size, t, turn, c1, c2, c3]) =>
          sprite(
            art('warp', c1, c2, c3),
            size,
            [
              [0, 218, 90, 0, 0, 0],
              [t, 218, 90, 0, 0, 0],
              [t + 0.14, 218, 90, 1.1, turn * 0.2, 1],
              [t + 0.18, 218, 90, 1, turn * 0.24, 1],
              [0.9, 218, 90, 1, turn, 1],
              [0.98, 218, 90, 0.1, turn * 1.2, 0],
              [1, 218, 90, 0.1, turn * 1.2, 0],
            ],
            { spin: turn > 0 ? 1 : -1 },
          ),
      ),
      sprite(calm, 84, [
        [0, -50, 116],
        [0.12, 20, 116, 1, 4],
        [0.18, 44, 116, 1, -4],
        [0.26, 74, 116],
        [0.34, 78, 114, 1, 10],
        [0.42, 132, 74, 0.86, 130],
        [0.5, 196, 70, 0.5, 330],
        [0.56, 218, 90, 0.05, 540, 0],
        [1, 218, 90, 0.05, 540, 0],
      ]),
      sprite(
        laughing,
        84,
        [
          [0, 218, 90, 0.05, -540, 0],
          [0.64, 218, 90, 0.05, -540, 0],
          [0.66, 208, 84, 0.2, -480],
          [0.74, 142, 60, 0.8, -200],
          [0.82, 82, 116, 1, 0, 1, 0.86],
          [0.86, 82, 110, 1, 0, 1, 1.04],
          [0.9, 82, 116],
          [1, 82, 116],
        ],
        { bob: 2 },
      ),
      ...(
        [
          [30, 34, 0.3],
          [146, 150, 0.4],
          [274, 28, 0.5],
          [270, 152, 0.6],
        ] as const
      ).map(([x, y, t], i) =>
        // prettier-ignore
        sprite(
          art('clock', INK.orange, '#1d1a1f', '#e8362e'),
          34,
          [
            ...popIn(x, y, t, 1, -20).slice(0, -1),
            ...[0, 1, 2, 3].map((k): NoteKeyframe => [t + 0.2 + 0.05 * k, x, y, 1, k % 2 ? -14 : 14]),
            [1, x, y, 1, 0],
          ],
          { sway: 8, phase: i / 4 },
        ),
      ),
      ...burst({
        at: [218, 90],
        t: 0.64,
        count: 8,
        key: 'sparkle',
        colors: [INK.yellow, '#ffffff', INK.aqua],
        radius: 74,
        size: 18,
        seed: 142,
      }),
      sprite(art('sparkle', INK.yellow), 26, popIn(140, 40, 0.82), { pulse: 0.3 }),
    ],
  }),
  // Even entries in the star table are white sparkles and odd ones smaller yellow stars, appearing
  // from 0.14 to 0.70 as the cat climbs. The shooting streaks are turned 150 degrees to lie along
  // their own path: moving 120 left and 69 down is a slope of about 30 degrees, so a change to
  // either offset needs a new angle. The cloud slides left for the whole scene while the cat flies
  // right. From 0.7 he hovers near x 208, with small changes in height in place of a landing.
  moon_flight: () => ({
    sky: ['#070b2c', '#2a2a78'],
    inks: [INK.blue, INK.violet],
    grain: 'rgba(255,255,255,0.08)',
    extra: dots(151, 44, '#ffffff', 0.9, [0.4, 1.3], [0, 170]),
    sprites: [
      sprite(art('moon', '#ffe9a0'), 180, popIn(226, 92, 0.06, 1, -14, 0.2), { bob: 1 }),
      ...(
        [
          [30, 30],
          [92, 22],
          [150, 44],
          [60, 76],
          [118, 92],
          [272, 30],
          [284, 120],
          [24, 132],
        ] as const
      ).map(
        // prettier-ignore
        ([x, y], i) =>
          sprite(
            art(i % 2 ? 'star' : 'sparkle', i % 2 ? '#fff3b0' : '#ffffff'),
            i % 2 ? 13 : 18,
            popIn(x, y, 0.14 + 0.08 * i),
            { pulse: 0.3, phase: i / 8 },
          ),
      ),
      ...(
        [
          [200, 6, 0.3],
          [120, 4, 0.6],
        ] as const
      ).map(([x, y, t]) =>
        // prettier-ignore
        sprite(art('streak', '#bfe8ff'), 46, [
          [0, x, y, 1, 150, 0],
          [t, x, y, 1, 150, 0],
          [t + 0.03, x - 26, y + 15, 1, 150, 1, 0.4],
          [t + 0.16, x - 120, y + 69, 1, 150, 0, 0.4],
          [1, x - 120, y + 69, 1, 150, 0],
        ]),
      ),
      sprite(art('cloud', '#3a3a90'), 110, [[0, 370, 164], [1, 90, 164]]), // prettier-ignore
      ...flight(
        [
          [0, -50, 150],
          [0.12, -40, 150],
          [0.3, 44, 116, 1, 4],
          [0.44, 104, 132, 1, 2],
          [0.6, 174, 98, 1, 4],
          [0.7, 206, 108],
          [0.8, 208, 102],
          [0.9, 208, 108],
          [1, 208, 104],
        ],
        72,
        { bob: 4 },
      ),
    ],
  }),
  // The bell finishes its drop at 0.28 and begins to swing at 0.34. Rings spread at 0.32, 0.48 and
  // 0.64, each 0.02 ahead of every second swing, so the 0.08 swing step and the ring times go
  // together. The cat arrives by 0.26 and makes six hops of 0.09 from 0.32, ending at 0.86, when
  // the swings have nearly died away.
  bell_chime: () => ({
    inks: [INK.sun, INK.orange],
    extra: ground(150, '#e8a04a', '#b8702a'),
    sprites: [
      sprite(art('focus', '#fffbe4'), 250, [
        [0, 216, 80, 0.3, 0, 0],
        [0.2, 216, 80, 0.3, 0, 0],
        [0.3, 216, 80, 1.6, 4, 0.7],
        [1, 216, 80, 1.6, 30, 0.55],
      ]),
      sprite(art('bellBig', '#ffd33d', '#b8860b', '#ffffff'), 104, [
        ...dropIn(216, 80, 0.04, 0.28).slice(0, -1),
        ...[0, 1, 2, 3, 4, 5, 6].map((k): NoteKeyframe => {
          // Sides alternate and each swing is 2 degrees smaller: -18, 16, -14, down to -6 for k =
          // 6. The size reaches zero at k = 9, so a longer list would need a gentler step.
          const swing = (k % 2 ? 1 : -1) * (18 - 2 * k);
          // Shifting x against the turn makes the bell seem to hang from above instead of spinning
          // about its middle. At k = 0 the turn is -18 and x becomes 226.8; at k = 1 the turn is
          // 16 and x is 206.4. The last swing is at 0.82, before the rest row at 0.92.
          return [0.34 + 0.08 * k, 216 - swing * 0.6, 80, 1, swing];
        }),
        [0.92, 216, 80],
        [1, 216, 80],
      ], { sway: 3 }), // prettier-ignore
      ...[0.32, 0.48, 0.64].map((t) => ripple(216, 84, t, INK.orange, 90, 2.6, 0.26)),
      sprite(
        laughing,
        84,
        [[0, -50, 114], [0.1, -50, 114], [0.18, 10, 114, 1, 5], [0.26, 74, 114, 1, -3], ...hops(74, 114, 20, 0.32, 0.09, 6), [1, 74, 114]], // prettier-ignore
        { bob: 2 },
      ),
      ...(
        [
          [150, 0.36, INK.pink],
          [276, 0.46, INK.blue],
          [158, 0.58, INK.red],
          [284, 0.66, INK.violet],
        ] as const
      ).map(
        // prettier-ignore
        ([x, t, ink]) => sprite(art('note', ink), 28, floatUp(x, 112, 20, t, t + 0.34, 1, 8), { bob: 3 }),
      ),
      ...burst({
        at: [74, 84],
        t: 0.6,
        count: 5,
        key: 'sparkle',
        colors: ['#ffffff', INK.pink, INK.orange],
        radius: 66,
        size: 20,
        seed: 161,
        hold: true,
      }),
    ],
  }),
  // New falls stop at 0.46, the umbrella starts to drop after 0.5 and the clouds part from 0.54.
  // `(i - 1) * 120` sends the left cloud left, the right one right and the middle one straight up,
  // all fading by 0.66. The faces cross-fade between 0.54 and 0.58, then three hops run from 0.64
  // to 0.91. The rainbow begins to show after 0.6 and is fully up at 0.72, which is when its
  // sparkles start.
  rainy_rainbow: () => ({
    sky: ['#7a8ca4', '#d6e2ee'],
    inks: [INK.federal, INK.aqua],
    extra: ground(152, '#7fb87a', '#5a9058') + oval(212, 166, 44, 7, { fill: '#8ac0f0', op: 0.9 }),
    sprites: [
      ...(
        [
          [50, 22, 76],
          [150, 16, 92],
          [246, 24, 80],
        ] as const
      ).map(([x, y, size], i) =>
        // prettier-ignore
        sprite(art('cloud', ['#8a98ae', '#76849c', '#8a98ae'][i]!), size, [
          [0, x, -40],
          [0.04 + 0.03 * i, x, -40],
          [0.14 + 0.03 * i, x, y + 4],
          [0.17 + 0.03 * i, x, y],
          [0.54, x, y],
          [0.66, x + (i - 1) * 120, y - 60, 1, 0, 0],
          [1, x + (i - 1) * 120, y - 60, 1, 0, 0],
        ]),
      ),
      ...Array.from({ length: 9 }, (_, i): NoteSprite => {
        // Nine columns, 32 apart, from x 20 to 276.
        const x = 20 + 32 * i;
        // True for x 52, 84 and 116, the columns over the umbrella, which is 92 wide and centred
        // on x 84. If the umbrella or the cat beneath it moves, these bounds must follow.
        const covered = x > 30 && x < 130;
        // Covered drops end at y 50, on top of the umbrella, and the others at 150, near the
        // ground. The 0.37 step staggers the starts by up to 0.12 so columns don't fall together.
        // A later start can cost a fall: column 0 starts at 0.16 and falls three times, while
        // column 1 starts at about 0.204 and falls twice.
        return sprite(
          art('drop', '#4f9af0'),
          14,
          shower(x, 32, covered ? 50 : 150, 0.16 + ((i * 0.37) % 1) * 0.12, 0.46),
        );
      }),
      sprite(art('umbrella', '#ff5d6c', '#7a1f2a', '#ffd23d'), 92, [
        [0, 84, 66],
        [0.5, 84, 66, 1, 3],
        [0.58, 130, 110, 0.8, 110],
        [0.62, 138, 134, 0.7, 156],
        [1, 138, 134, 0.7, 156],
      ], { sway: 2 }), // prettier-ignore
      sprite(calm, 80, [[0, 80, 118], [0.54, 80, 118], [0.58, 80, 118, 1, 0, 0], [1, 80, 118, 1, 0, 0]]), // prettier-ignore
      sprite(
        laughing,
        80,
        [[0, 80, 118, 1, 0, 0], [0.54, 80, 118, 1, 0, 0], [0.58, 80, 118], ...hops(80, 118, 18, 0.64, 0.09, 3), [1, 80, 118]], // prettier-ignore
        { bob: 2 },
      ),
      sprite(art('rainbow', INK.red), 150, [
        [0, 206, 128, 0.2, 0, 0],
        [0.6, 206, 128, 0.2, 0, 0],
        [0.72, 206, 88, 1.06, 0, 1],
        [0.76, 206, 92, 1, 0, 1],
        [1, 206, 92, 1, 0, 1],
      ]),
      sprite(art('sun', INK.sun), 64, popIn(262, 34, 0.66), { spin: 0.1 }),
      ...burst({
        at: [206, 84],
        t: 0.72,
        count: 5,
        key: 'sparkle',
        colors: ['#ffffff', INK.sun],
        radius: 74,
        size: 18,
        seed: 171,
        hold: true,
      }),
      ripple(196, 166, 0.22, '#ffffff', 24, 2.4),
      ripple(226, 166, 0.38, '#ffffff', 24, 2.4),
    ],
  }),
  // Fourteen rays stand about 25.7 degrees apart, and each triangle, 68 wide at a length of 300,
  // spans about 13 degrees, so rays and gaps come out nearly equal; another count needs another
  // width. They fan out from 70, 100, close behind the cat. Two hops of 66 bring him from -60 to
  // 72, matching the row at 0.2, and ten small hops on the spot then carry the laughing to 0.97.
  // Tears burst out at 0.3 and 0.62, while the `laugh` pictures pop in one by one from 0.26 to
  // 0.62.
  big_laugh: () => ({
    inks: [INK.pink, INK.sun],
    extra: at(70, 100, {}, around(14, 360 / 14, poly([[0, 0], [-34, -300], [34, -300]], { fill: '#ff9ac8', op: 0.55 }))), // prettier-ignore
    sprites: [
      sprite(
        laughing,
        100,
        [[0, -60, 110], ...hops(-60, 110, 30, 0.02, 0.08, 2, 1, 0, 66), [0.2, 72, 110], ...hops(72, 110, 14, 0.22, 0.075, 10)], // prettier-ignore
        { sway: 3, rate: 3 },
      ),
      ...[0.3, 0.62].flatMap((t, i) =>
        burst({
          at: [72, 82],
          t,
          count: 4,
          key: 'drop',
          colors: ['#4f9af0', '#9fd0ff'],
          radius: 62,
          size: 18,
          seed: 181 + i,
        }),
      ),
      ...(
        [
          [164, 46, 44, -12],
          [236, 82, 62, 8],
          [160, 126, 40, 10],
          [256, 146, 46, -8],
        ] as const
      ).map(
        // prettier-ignore
        ([x, y, size, turn], i) =>
          sprite(
            art('laugh', [INK.pink, INK.red, INK.orange, INK.violet][i]!),
            size,
            popIn(x, y, 0.26 + 0.12 * i, 1, turn),
            { pulse: 0.08, rate: 2, phase: i / 4 },
          ),
      ),
      ...(
        [
          [20, 30],
          [204, 26],
          [282, 34],
        ] as const
      ).map(([x, y], i) =>
        // prettier-ignore
        sprite(art('star', INK.sun), 22, popIn(x, y, 0.5 + 0.08 * i), { pulse: 0.2 }),
      ),
      ...(
        [
          [126, 0.66],
          [206, 0.7],
          [24, 0.68],
        ] as const
      ).map(([x, t], i) =>
        // prettier-ignore
        sprite(art('heart', i % 2 ? INK.pink : INK.red), 24, floatUp(x, 150, 66, t, t + 0.5, 1, 8)),
      ),
    ],
  }),
};
