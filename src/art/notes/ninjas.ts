/*
 * Builds ten short animated scenes as plain data: each function returns the still backdrop (sky,
 * inks, grain, extra) and a list of sprites, painted from back to front. A sprite moves by rows of
 * time, x, y, scale, turn in degrees, opacity and a stretch factor; time runs from 0 to 1 over the
 * play, and values left off a row count as 1, 0, 1, 1. A sprite that enters late repeats its
 * hidden row just before it appears, so that it doesn't drift in early, and ends with a row at 1
 * that settles its last pose. Sprites know nothing of each other: they meet only because their
 * rows carry matching times and places, so a shifted moment has to be shifted in each sprite that
 * takes part.
 */
import { INK } from '../kit';
import { box, disc, line, oval, path, poly } from '../svg';
import { bgCloud, dots, ground, hills, NIGHT_GRAIN, pines, type SceneArt } from './card';
import { riseUp, TAVI } from './cast';
import { art, popIn } from './kit';
import { arc, burst, dropIn, floatUp, poof, ripple, shake, sprite, throwStar } from './motion';
import type { NoteKeyframe } from './types';

/**
 * Painted once when the module loads and shared by nine of the ten scenes; red_eye shows no ninja.
 * The size is given per sprite, from 60 to 92, so a change to this drawing or its colours shows in
 * all nine.
 */
const ninja = art('ninja', ...TAVI);
/**
 * A faint white, at 8 percent, for the blue and violet skies of spiral_orb and toad_summon. The
 * two dark red scenes take NIGHT_GRAIN instead, and the rest leave the grain out.
 */
const STAR_GRAIN = 'rgba(255,255,255,0.08)';

/** Both parts of an eye open alike: the white first, the iris when the lids part. */
function opening(x: number, y: number, t: number, seen: number): NoteKeyframe[] {
  // The seventh value squeezes the eye to a slit of 0.05 and later lets it spring past full height
  // to 1.2 before it settles. With t = 0.24 and seen = 0.08 the slit is hidden until 0.08, shows
  // at 0.1, parts from 0.24, is widest at 0.34 and rests from 0.4. The last row only holds that
  // pose, which is why a caller can cut it off and add moves of its own.
  return [
    [0, x, y, 1, 0, 0, 0.05],
    [seen, x, y, 1, 0, 0, 0.05],
    [seen + 0.02, x, y, 1, 0, 1, 0.05],
    [t, x, y, 1, 0, 1, 0.08],
    [t + 0.1, x, y, 1.04, 0, 1, 1.2],
    [t + 0.16, x, y],
    [1, x, y],
  ];
}

/** One tail of a fan around its foot: up in the middle first, then out to its side. */
function fanned(x: number, y: number, reach: number, angle: number, t: number): NoteKeyframe[] {
  // Gives the place, scale and turn for a share of the full angle: 0 is upright, 1 is fully out to
  // the side, and a share above 1 swings past the goal. The four values are spread right after a
  // time to make a row, so opacity and stretch stay at their defaults of 1.
  const at = (part: number): [number, number, number, number] => {
    const turn = angle * part;
    // The row wants degrees, but Math.sin and Math.cos take radians, so both forms of the angle
    // are kept.
    const way = (turn * Math.PI) / 180;
    // Puts the tail's centre on a circle of radius reach around the foot. The cosine is subtracted
    // because y grows downwards in SVG. For the foot (206, 128), reach 52 and angle 75, share 0
    // gives (206, 76) and share 1 about (256.2, 114.5). Turning the drawing by the same angle
    // keeps it pointing away from the foot.
    return [x + reach * Math.sin(way), y - reach * Math.cos(way), 1, turn];
  };
  // The quarter steps keep the tail near its circle on the way out; a single move from upright to
  // the side would cut across it. The swing goes to 1.08 of the angle, comes back to 1 at t + 0.2,
  // then sways between 1.04 and 0.96 until t + 0.48. The fixed row at 0.2 means t shouldn't be
  // earlier than that, and the sway needs t below 0.52 to finish before the closing row. With
  // angle 0 each share gives the same place, so the middle tail stays upright.
  return [
    [0, x, y, 0.1, 0, 0],
    [0.1, x, y, 0.1, 0, 0],
    [0.2, ...at(0)],
    [t, ...at(0)],
    ...[0.25, 0.5, 0.75, 1.08, 1].map((part, i): NoteKeyframe => [t + 0.04 * (i + 1), ...at(part)]),
    ...[0, 1, 2, 3].map((k): NoteKeyframe => [t + 0.3 + 0.06 * k, ...at(k % 2 ? 0.96 : 1.04)]),
    [1, ...at(1)],
  ];
}

/** Ten tricks of a young ninja. */
export const ninjas: Record<string, () => SceneArt> = {
  // The first ninja jumps up from below the edge (y 190), overshoots to 118 and settles at 124,
  // then shakes from 0.26 to 0.42 as if straining. Each copy pops in 0.04 after the smoke at its
  // own spot: smoke at 0.4, 0.5 and 0.6, copies at 0.44, 0.54 and 0.64. If the smoke came later,
  // the copies would appear out of nothing. The smoke stands before the copies in the list, so it
  // lies behind them, and the phases 0.3, 0.6 and 0.9 keep them from bobbing in step.
  shadow_clones: () => ({
    sky: ['#ff8a4a', '#ffe0a0'],
    inks: [INK.red, INK.orange],
    extra: disc(150, 124, 52, { fill: '#fff0c0', op: 0.8 }) + pines(160, 7, '#2a3a1a', 14),
    sprites: [
      sprite(
        ninja,
        84,
        [
          [0, 52, 190, 0, 0, 0],
          [0.04, 52, 190, 0.1],
          [0.14, 52, 118, 1.15],
          [0.2, 52, 126, 0.94],
          [0.24, 52, 124],
          ...shake([0.26, 0.42], [52, 124], 5, 6),
          [1, 52, 124],
        ],
        { bob: 2 },
      ),
      poof(250, 124, 0.4, 1, 80),
      poof(250, 56, 0.5, 0.8),
      poof(52, 56, 0.6, 0.8),
      sprite(ninja, 84, popIn(250, 124, 0.44, 1, 0, 0.14), { bob: 2.5, sway: 2, phase: 0.3 }),
      sprite(ninja, 60, popIn(250, 56, 0.54, 1, 0, 0.14), { bob: 2.5, sway: 3, phase: 0.6 }),
      sprite(ninja, 60, popIn(52, 56, 0.64, 1, 0, 0.14), { bob: 2.5, sway: 3, phase: 0.9 }),
      ...burst({
        at: [150, 90],
        t: 0.7,
        count: 8,
        key: 'sparkle',
        colors: [INK.sun, '#ffffff', INK.orange],
        radius: 74,
        size: 16,
        seed: 181,
      }),
      sprite(art('bang', INK.red), 24, popIn(150, 26, 0.76, 1, 8)),
    ],
  }),
  // One orb is really two sprites. The first grows by the hand from 0.22, flies with the ninja's
  // lunge between 0.52 and 0.62, then swells to 3.4 and fades out by 0.74; the second is hidden
  // until exactly then and stays as the small orb at the same spot. Turns are running totals (300,
  // 800, up to 1600), since a smaller number would spin it backwards. The four sparkles are drawn
  // in to 40 percent of their distance from (102, 112): the one at (74, 62) ends at (90.8, 92).
  // Their closing row jumps back to the start, unseen at opacity 0.
  spiral_orb: () => {
    // Used for both orb sprites, so that the one that takes over at 0.74 has the same drawing and
    // colours as the one that fades.
    const orb = art('windOrb', '#47b8ff', '#1170d8', '#ffffff');
    return {
      sky: ['#07102a', '#18386e'],
      inks: [INK.blue, INK.aqua],
      grain: STAR_GRAIN,
      extra: ground(152, '#0a1838', '#2a5a9a') + dots(191, 34, '#9fd8ff', 0.8, [0.5, 1.5], [0, 150]),
      sprites: [
        sprite(art('focus', '#bfe8ff'), 300, [
          [0, 236, 96, 0.2, 0, 0],
          [0.62, 236, 96, 0.2, 0, 0],
          [0.66, 236, 96, 1.2, 6, 0.6],
          [0.84, 236, 96, 1.8, 20, 0],
          [1, 236, 96, 1.8, 20, 0],
        ]),
        sprite(
          ninja,
          84,
          [
            [0, -50, 116, 1, 10],
            [0.14, 62, 116, 1, 10],
            [0.18, 58, 116, 1, -4],
            [0.22, 58, 116],
            ...shake([0.3, 0.48], [58, 116], 3, 8),
            [0.52, 50, 118, 1, -12],
            [0.62, 172, 112, 1, 18],
            [0.7, 160, 116, 1, -4],
            [0.76, 160, 116],
            [1, 160, 116],
          ],
          { bob: 2 },
        ),
        sprite(orb, 66, [
          [0, 100, 116, 0, 0, 0],
          [0.22, 100, 116, 0, 0, 0],
          [0.34, 100, 114, 0.8, 300],
          [0.48, 102, 112, 1.1, 800],
          [0.52, 94, 114, 1.1, 940],
          [0.62, 226, 100, 1.2, 1300],
          [0.66, 236, 96, 2.6, 1440],
          [0.74, 236, 96, 3.4, 1600, 0],
          [1, 236, 96, 3.4, 1600, 0],
        ]),
        sprite(orb, 48, [
          [0, 236, 96, 0, 0, 0],
          [0.74, 236, 96, 0, 0, 0],
          [0.82, 236, 96, 1.2, 200],
          [0.86, 236, 96, 1, 300],
          [1, 236, 96, 1, 640],
        ], { spin: 2, pulse: 0.06 }), // prettier-ignore
        ...(
          [
            [74, 62],
            [142, 76],
            [136, 138],
            [30, 70],
          ] as const
        ).map(([x, y], i) =>
          // prettier-ignore
          sprite(
            art('sparkle', i % 2 ? '#ffffff' : INK.aqua),
            20,
            [
              [0, x, y, 0, 0, 0],
              [0.26 + 0.05 * i, x, y, 0, 0, 0],
              [0.31 + 0.05 * i, x, y, 1.2, 30, 1],
              [0.4 + 0.05 * i, 102 + (x - 102) * 0.4, 112 + (y - 112) * 0.4, 0.5, 90, 0],
              [1, x, y, 0, 0, 0],
            ],
            { pulse: 0.3 },
          ),
        ),
        ripple(236, 96, 0.64, '#ffffff', 60, 3.4),
        ripple(236, 96, 0.72, INK.aqua, 60, 3),
        ...burst({
          at: [236, 96],
          t: 0.66,
          count: 10,
          key: 'sparkle',
          colors: ['#ffffff', INK.aqua, '#47b8ff'],
          radius: 78,
          size: 18,
          seed: 192,
        }),
      ],
    };
  },
  // The chewing is eleven rows from 0.44 to 0.84 whose stretch swaps between 0.94 and 1.05, over
  // the time in which the noodles arrive. Two strands, the second 5 lower, make each of three
  // slurps; a strand needs 0.14 from bowl to mouth, which is also the gap between 0.44, 0.58 and
  // 0.72, so one slurp ends as the next begins. The strands shrink and vanish at (76, 101), close
  // to the ninja's centre at (72, 106), so they must move along with him. The fishcakes keep only
  // the first three rows of popIn and then turn slowly to 20 degrees instead of resting.
  ramen_slurp: () => ({
    inks: [INK.orange, INK.red],
    extra:
      line(0, 5, 300, 5, '#8a3a2a', 3) +
      [0, 1, 2, 3, 4, 5]
        .map((i) => path(`M${8 + 49 * i} 5h38v24l-19-8l-19 8Z`, i % 2 ? '#fff8ee' : '#e8503a'))
        .join('') +
      ground(146, '#b8704a', '#7a4428'),
    sprites: [
      sprite(
        ninja,
        92,
        [
          ...riseUp(72, 106),
          ...Array.from({ length: 11 }, (_, k): NoteKeyframe => [
            0.44 + 0.04 * k,
            72,
            106,
            1,
            0,
            1,
            k % 2 ? 1.05 : 0.94,
          ]),
          [0.9, 72, 106],
          [1, 72, 106],
        ],
        { bob: 2 },
      ),
      sprite(art('ramen', '#f0b860', '#e8362e', '#ffe8a0'), 100, dropIn(214, 116, 0.1, 0.4)),
      ...[0, 5].flatMap((lower) =>
        [0.44, 0.58, 0.72].map((t) =>
          sprite(art('squiggle', lower ? '#e8b83a' : '#ffd86a'), 36, [
            [0, 196, 108 + lower, 0.3, 0, 0],
            [t, 196, 108 + lower, 0.3, 0, 0],
            [t + 0.02, 190, 98 + lower, 0.8, 10, 1],
            ...arc([t + 0.03, t + 0.12], [184, 92 + lower], [92, 98 + lower], 22, 5, { turn: [0, -20] }),
            [t + 0.14, 76, 101, 0.2, 0, 0],
            [1, 76, 101, 0.2, 0, 0],
          ]),
        ),
      ),
      ...(
        [
          [130, 0.56],
          [24, 0.66],
          [140, 0.74],
        ] as const
      ).map(([x, t], i) =>
        // prettier-ignore
        sprite(art('heart', i % 2 ? INK.pink : INK.red), 22, floatUp(x, 104, 44, t, t + 0.4, 1, 7)),
      ),
      ...(
        [
          [270, 60, 0.5],
          [154, 58, 0.62],
        ] as const
      ).map(
        ([x, y, t]) => // prettier-ignore
        sprite(art('fishcake', '#ff7aa8'), 36, [...popIn(x, y, t, 1, -180).slice(0, 3), [t + 0.16, x, y, 1, 0], [1, x, y, 1, 20]], { sway: 5 }), // prettier-ignore
      ),
      sprite(art('star', INK.sun), 28, popIn(214, 52, 0.8, 1, 8), { pulse: 0.15 }),
    ],
  }),
  // Four throws follow one pattern: the ninja leans back at 0.2, 0.34, 0.48 and 0.64 and snaps
  // forward 0.03 later. The stars leave at 0.22, 0.36 and 0.5, while his arm is still swinging,
  // and the kunai shows at 0.67. Each star's last number is its landing time, and the kunai's arc
  // ends at 0.8; these must equal the entries of hits, or the target would rock before or after it
  // is struck. The last row of popIn is cut from the target because the rocking rows have to come
  // before the closing one.
  star_storm: () => {
    // The landing times, shared by the target's rocking and the sparkles. The impact points in the
    // burst are picked by the same index, so a new hit needs a point there too. A rocking takes
    // 0.08, so hits have to lie further apart than that; the closest two here are 0.14 apart.
    const hits = [0.34, 0.48, 0.62, 0.8];
    return {
      inks: [INK.green, INK.federal],
      extra:
        hills(118, '#d6dcb8') +
        hills(138, '#b8c898', 0.8) +
        [14, 30, 276, 290]
          .map(
            (x, i) =>
              box(x - 4, 0, 8, 160, i % 2 ? '#7fb06a' : '#6a9c58') +
              path(`M${x - 5} ${34 + 8 * i}h10M${x - 5} ${84 - 5 * i}h10M${x - 5} ${128 + 4 * i}h10`, { line: '#46703a', w: 2 }), // prettier-ignore
          )
          .join('') +
        ground(152, '#a8b87a', '#7a8a50'),
      sprites: [
        sprite(
          ninja,
          84,
          [
            [0, -40, 116, 1, 6],
            [0.14, 58, 116, 1, 6],
            [0.18, 56, 116],
            ...[0.2, 0.34, 0.48, 0.64].flatMap((t): NoteKeyframe[] => [
              [t, 56, 116, 1, -8],
              [t + 0.03, 62, 116, 1, 10],
              [t + 0.08, 56, 116, 1, 0],
            ]),
            [1, 56, 116],
          ],
          { bob: 2 },
        ),
        sprite(art('target', '#f15060', '#5a2a2a'), 92, [
          ...popIn(232, 108, 0.04).slice(0, -1),
          ...hits.flatMap((t): NoteKeyframe[] => [
            [t, 232, 108],
            [t + 0.02, 236, 108, 1, 7],
            [t + 0.05, 230, 108, 1, -4],
            [t + 0.08, 232, 108],
          ]),
          [1, 232, 108],
        ]),
        ...([[222, 92, 0.22, 0.34], [240, 108, 0.36, 0.48], [224, 116, 0.5, 0.62]] as const).flatMap(throwStar), // prettier-ignore
        sprite(art('kunai', '#aeb9c6', '#3a4352'), 46, [
          [0, 80, 100, 0.4, 0, 0],
          [0.66, 80, 100, 0.4, 0, 0],
          [0.67, 84, 100, 1, 0, 1],
          ...arc([0.68, 0.8], [90, 100], [212, 102], 6, 4),
          ...shake([0.8, 0.92], [212, 102], 5, 6),
          [1, 212, 102],
        ]),
        ...hits.flatMap((t, i) =>
          burst({
            at: ([[222, 92], [240, 108], [224, 116], [232, 102]] as const)[i]!, // prettier-ignore
            t,
            count: 2,
            key: 'sparkle',
            colors: [INK.sun, INK.orange],
            radius: 40,
            size: 20,
            seed: 201 + i,
          }),
        ),
        sprite(art('bang', INK.red), 28, popIn(266, 44, 0.82, 1, 10)),
      ],
    };
  },
  // The ninja waits off the left edge, runs leaning at 34 degrees from 0.2 to 0.46, then brakes:
  // he slides on to 234, tips back to -18 and settles at 226. The white leaf goes ahead of him and
  // leaves on the right at 350. Puffs and streaks stand before him in the list and so pass behind
  // him, while the burst at 0.5 lies in front, at his feet as he brakes. A falling leaf takes 0.48
  // to land, so the last one, starting at 0.5, lies still at 0.98, just before the closing row.
  leaf_dash: () => ({
    sky: ['#b8ecb0', '#f0ffd8'],
    inks: [INK.green, INK.sun],
    extra:
      [0, 1, 2, 3]
        .map((i) =>
          poly(
            [
              [40 + 76 * i, 0],
              [66 + 76 * i, 0],
              [34 + 76 * i, 160],
              [-6 + 76 * i, 160],
            ],
            { fill: '#fffbd0', op: 0.45 },
          ),
        ) // prettier-ignore
        .join('') +
      [10, 90, 170, 250]
        .map(
          (x, i) =>
            box(x, 0, 16, 158, i % 2 ? '#9a7850' : '#8a6a44') +
            path(`M${x + 5} 20v44M${x + 10} 76v50`, { line: '#6a4e30', w: 2 }),
        ) // prettier-ignore
        .join('') +
      ground(152, '#7ac060', '#559a40'),
    sprites: [
      sprite(art('leaf', '#ffffff'), 84, [
        [0, -60, 96, 0.6, 0, 0],
        [0.04, -50, 96, 0.6, 0, 0.9],
        [0.3, 130, 76, 1, 700, 0.9],
        [0.46, 300, 70, 1.3, 1200, 0.5],
        [0.5, 350, 66, 1.3, 1300, 0],
        [1, 350, 66, 1.3, 1300, 0],
      ]),
      ...[0, 1, 2, 3, 4].map((i) => {
        // The five puffs stand 38 apart along the runner's path, from 20 to 172, short of the
        // place where he stops.
        const x = 20 + 38 * i;
        // Timed to the run, which covers 264 units between 0.2 and 0.46. At an even pace the ninja
        // is at about 173 when the last puff starts at 0.42, and that puff stands at 172. A change
        // to his rows calls for a new step here.
        const t = 0.24 + 0.045 * i;
        // The puff drifts 14 back, against the run, while it rises, doubles in size and fades. The
        // closing row repeats the faded pose, so nothing moves or shows after t + 0.2.
        return sprite(art('puff', '#f4ead0'), 40, [
          [0, x, 152, 0.3, 0, 0],
          [t, x, 152, 0.3, 0, 0],
          [t + 0.02, x, 150, 0.9, 0, 0.95],
          [t + 0.2, x - 14, 138, 2, 0, 0],
          [1, x - 14, 138, 2, 0, 0],
        ]);
      }),
      ...(
        [
          [66, 78, 0.28],
          [30, 106, 0.32],
          [110, 94, 0.36],
          [84, 128, 0.4],
        ] as const
      ).map(([x, y, t]) =>
        // prettier-ignore
        sprite(art('streak', '#ffffff'), 56, [
          [0, x, y, 1, 0, 0],
          [t, x, y, 1, 0, 0],
          [t + 0.03, x, y, 1, 0, 1],
          [t + 0.18, x - 30, y, 1, 0, 0],
          [1, x - 30, y, 1, 0, 0],
        ]),
      ),
      sprite(
        ninja,
        90,
        [
          [0, -60, 112, 1, 34],
          [0.2, -50, 112, 1, 34],
          [0.46, 214, 112, 1, 34],
          [0.52, 234, 112, 1, -18, 1, 0.94],
          [0.6, 226, 110, 1, 6],
          [0.66, 226, 112],
          [1, 226, 112],
        ],
        { bob: 2 },
      ),
      ...burst({
        at: [250, 150],
        t: 0.5,
        count: 5,
        key: 'puff',
        colors: ['#f4ead0', '#ffffff'],
        radius: 36,
        size: 26,
        seed: 211,
      }),
      ...(
        [
          [40, 0.3],
          [104, 0.44],
          [160, 0.36],
          [276, 0.5],
        ] as const
      ).map(([x, t], i) =>
        // prettier-ignore
        sprite(art('leafy', ['#5fb04a', '#8ac850'][i % 2]!, '#2f6a2a'), 22, [
          [0, x, -14],
          [t, x, -14],
          [t + 0.12, x + 16, 30, 1, 60],
          [t + 0.24, x - 8, 72, 1, -20],
          [t + 0.36, x + 12, 110, 1, 50],
          [t + 0.48, x, 146, 1, 10],
          [1, x, 148, 1, 10],
        ]),
      ),
      sprite(art('bang', INK.red), 28, popIn(272, 54, 0.6, 1, 10)),
      sprite(art('sparkle', INK.sun), 24, popIn(176, 62, 0.74), { pulse: 0.3 }),
    ],
  }),
  // Each eye is a white with an iris right after it, so the iris lies on top and the small eye's
  // pair lies over the large one's. Both use opening with the same t, which makes them widen
  // together, but the white shows as a slit from 0.08 or 0.4 while the iris stays hidden until
  // about t. The iris is 1.15 times the size of the white, 149.5 for 130. It drops the closing row
  // of opening so that it can turn on to 240 at t + 0.3 and 480 at the end. The bolts flicker by
  // going from opacity 1 to 0.2 and back within 0.06.
  red_eye: () => ({
    sky: ['#0d0507', '#3a0a14'],
    inks: [INK.red, INK.burgundy],
    grain: NIGHT_GRAIN,
    extra:
      oval(204, 72, 120, 70, { fill: '#a0102a', op: 0.3 }) +
      path('M0 158L30 150L64 160L110 148L150 158L204 150L250 160L300 150V180H0Z', '#0a0305'),
    sprites: [
      sprite(art('puff', '#ff2a3f'), 400, [
        [0, 200, 70, 0.3, 0, 0],
        [0.14, 200, 70, 0.3, 0, 0],
        [0.34, 200, 70, 1, 0, 0.3],
        [0.7, 200, 70, 0.9, 0, 0.2],
        [1, 200, 70, 1, 0, 0.3],
      ], { pulse: 0.05 }), // prettier-ignore
      ...(
        [
          [200, 70, 130, 0.24, 0.08],
          [72, 132, 64, 0.5, 0.4],
        ] as const
      ).flatMap(([x, y, size, t, seen]) => [
        // prettier-ignore
        sprite(art('eyeShell', '#8a0a18', '#2a060c', '#fff0ec'), size, opening(x, y, t, seen)),
        sprite(
          art('iris', '#e8202e', '#1d060a'),
          size * 1.15,
          [
            ...opening(x, y, t, t - 0.01).slice(0, -1),
            [t + 0.3, x, y, 1, 240],
            [t + 0.34, x, y, 1.06, 240],
            [1, x, y, 1, 480],
          ],
          { spin: 1 },
        ),
      ]),
      ...(
        [
          [110, 34, 0.36, -20],
          [284, 40, 0.42, 24],
          [120, 104, 0.5, 10],
          [280, 112, 0.58, -14],
        ] as const
      ).map(
        // prettier-ignore
        ([x, y, t, turn]) =>
          sprite(art('bolt', '#ff7a86'), 40, [
            [0, x, y, 1, turn, 0],
            [t, x, y, 1, turn, 0],
            [t + 0.01, x, y, 1.2, turn, 1],
            [t + 0.05, x, y, 1, turn, 0.2],
            [t + 0.07, x, y, 1.1, turn, 1],
            [t + 0.16, x, y, 1, turn, 0],
            [1, x, y, 1, turn, 0],
          ]),
      ),
      ...[20, 124, 168, 226, 282].map((x, i) =>
        sprite(
          art('dot', '#ff3344'),
          14,
          floatUp(x, 160, 70 + 12 * (i % 2), 0.3 + 0.1 * i, 0.72 + 0.1 * i, 1, 7),
        ),
      ),
      ripple(200, 70, 0.36, '#ff3344', 110, 2.4, 0.26),
      ripple(200, 70, 0.5, '#ff8a94', 110, 2.2, 0.26),
      ...burst({
        at: [72, 132],
        t: 0.56,
        count: 5,
        key: 'sparkle',
        colors: ['#ff3344', '#ffb0b6'],
        radius: 54,
        size: 18,
        seed: 221,
      }),
    ],
  }),
  // The tails leave the upright bundle one pair after the other: the middle has t = 0.2, then
  // 0.23, 0.26 and 0.29 for the pairs at 25, 50 and 75 degrees on either side. The phase (i + 3) /
  // 7 runs from 0 to 6/7 from left to right, so the sway passes through the fan like a wave. The
  // face pops in at 0.4 and covers the foot of the fan. It loses popIn's closing row because the
  // shaking from 0.62 follows, together with the ninja's, who has climbed into view in two steps
  // by then.
  fox_fury: () => ({
    sky: ['#5a0a0a', '#e0561a'],
    inks: [INK.orange, INK.red],
    grain: NIGHT_GRAIN,
    extra:
      dots(231, 36, '#ffd23d', 0.8, [0.5, 1.5], [0, 130]) +
      path('M0 156L26 142L52 158L92 146L128 160L168 146L210 158L252 142L300 156V180H0Z', '#2a0606'),
    sprites: [
      sprite(art('focus', '#ffb04a'), 320, [
        [0, 206, 96, 0.2, 0, 0],
        [0.04, 206, 96, 0.2, 0, 0],
        [0.16, 206, 96, 1.2, 4, 0.4],
        [1, 206, 96, 1.25, 30, 0.32],
      ]),
      // From the outside in, so that the middle tail lies on top.
      ...[-3, 3, -2, 2, -1, 1, 0].map((i) =>
        sprite(
          art('tail', '#ff8a1f', '#7a2a00'),
          92,
          fanned(206, 128, 52, 25 * i, 0.2 + 0.03 * Math.abs(i)),
          {
            sway: 2,
            phase: (i + 3) / 7,
          },
        ),
      ),
      sprite(
        art('foxFace', '#ff8a1f', '#7a2a00', '#ffe14d'),
        92,
        [
          ...popIn(206, 118, 0.4, 1, 0, 0.14).slice(0, -1),
          ...shake([0.62, 0.92], [206, 118], 5, 12, 1.06),
          [1, 206, 118, 1.04],
        ],
        { bob: 2 },
      ),
      sprite(ninja, 76, [
        [0, 64, 208],
        [0.2, 64, 208],
        [0.32, 64, 176],
        [0.46, 64, 176],
        [0.58, 64, 122],
        ...shake([0.62, 0.94], [64, 124], 4, 14),
        [1, 64, 124],
      ]),
      ...[108, 24, 140, 276, 250].map((x, i) =>
        sprite(
          art('ember', '#ff6c2f'),
          18,
          floatUp(x, 152, 50 + 8 * (i % 3), 0.34 + 0.09 * i, 0.7 + 0.09 * i, 1, 8),
        ),
      ),
      ripple(206, 118, 0.6, '#ffd23d', 110, 2.2, 0.26),
      ripple(206, 118, 0.74, '#ff8a4a', 110, 2.2, 0.26),
      ...burst({
        at: [206, 112],
        t: 0.6,
        count: 5,
        key: 'sparkle',
        colors: ['#ffe14d', '#ffffff'],
        radius: 88,
        size: 20,
        seed: 232,
      }),
    ],
  }),
  // The seal opens on the ground by 0.3, and the toad rises through the smoke around it between
  // 0.32 and 0.52. The ninja crouches at 0.36 and leaps in an arc from 0.4 to 0.66, so the toad is
  // at rest before he lands. At 0.69 both give way together: he sinks from 42 to 46 and is
  // squashed to 0.86, the toad sinks from 112 to 116 and is squashed to 0.92. The leap makes one
  // full turn, and the rows after it must go on saying 360; left out, the turn would be 0 and he
  // would spin back.
  toad_summon: () => ({
    sky: ['#2a1560', '#a85a9a'],
    inks: [INK.violet, INK.pink],
    grain: STAR_GRAIN,
    extra:
      bgCloud(30, 34, 1.3, '#6a3a9a') + bgCloud(150, 24, 1, '#7a4aa8') + ground(150, '#3a1f5a', '#24123c'),
    sprites: [
      sprite(art('seal', '#ff4a5a'), 120, [
        [0, 214, 158, 0.1, 0, 0, 0.3],
        [0.14, 214, 158, 0.1, 0, 0, 0.3],
        [0.26, 214, 158, 1.1, 0, 1, 0.3],
        [0.3, 214, 158, 1, 0, 1, 0.3],
        [1, 214, 158, 1, 0, 0.8, 0.3],
      ]),
      sprite(
        ninja,
        66,
        [
          [0, 64, 126, 0.1, 0, 0],
          [0.02, 64, 190, 0.1],
          [0.1, 64, 120, 1.12],
          [0.14, 64, 126],
          ...shake([0.16, 0.3], [64, 126], 5, 6),
          [0.36, 64, 134, 1, 0, 1, 0.8],
          ...arc([0.4, 0.66], [64, 122], [214, 42], 30, 8, { turn: [0, 360] }),
          [0.69, 214, 46, 1, 360, 1, 0.86],
          [0.74, 214, 42, 1, 360],
          [1, 214, 42, 1, 360],
        ],
        { bob: 2 },
      ),
      poof(214, 130, 0.3, 1.1, 110),
      poof(176, 144, 0.34, 0.9, 80),
      poof(252, 144, 0.38, 0.9, 80),
      sprite(
        art('toad', '#6dbf4b', '#2e6b2a', '#d9f2a8'),
        116,
        [
          [0, 214, 190, 0.4, 0, 0],
          [0.32, 214, 170, 0.4, 0, 0],
          [0.36, 214, 150, 0.8, 0, 1],
          [0.46, 214, 106, 1.06, 0, 1, 1.06],
          [0.52, 214, 112],
          [0.66, 214, 112],
          [0.69, 214, 116, 1, 0, 1, 0.92],
          [0.74, 214, 111, 1, 0, 1, 1.02],
          [0.78, 214, 112],
          [1, 214, 112],
        ],
        { squash: 0.03 },
      ),
      ...(
        [
          [132, 0.6, INK.yellow],
          [112, 0.7, INK.pink],
          [146, 0.76, INK.aqua],
        ] as const
      ).map(([x, t, ink]) =>
        // prettier-ignore
        sprite(art('note', ink), 26, floatUp(x, 120, 40, t, t + 0.42, 1, 8), { bob: 3 }),
      ),
      ...burst({
        at: [214, 42],
        t: 0.7,
        count: 6,
        key: 'sparkle',
        colors: [INK.sun, '#ffffff'],
        radius: 58,
        size: 18,
        seed: 241,
        hold: true,
      }),
      ripple(214, 158, 0.44, '#ff8a94', 110, 2),
    ],
  }),
  // The swap happens at 0.42: the ninja fades out from 0.4 while the log, at nearly the same
  // place, fades in from 0.41, and smoke that starts at 0.4 lies over both. The blade arrives only
  // at 0.48, so it strikes the log, which rocks from then on. It is turned by 180 because it flies
  // to the left. Its quivering dies away by 1.5 degrees a step: 189, 172.5, 186, 175.5, 183,
  // 178.5, and then 180 again. The second ninja pops in at 0.56, just after his own smoke at 0.54.
  log_swap: () => ({
    inks: [INK.orange, INK.sun],
    extra:
      [0, 1, 2, 3, 4, 5].map((i) => box(0, 25 * i, 300, 24, i % 2 ? '#d8ae78' : '#deb684')).join('') +
      path('M70 0V24M210 25V49M120 50V74M260 75V99M40 100V124M180 125V149', { line: '#b88a58', w: 2 }) +
      ground(150, '#a8744a', '#70482a') +
      box(136, 24, 34, 44, { fill: '#fffbe8', line: '#a8744a', w: 1.5 }, 1) +
      path('M143 36H163M143 44H163M143 52H156', { line: '#3a3040', w: 2 }) +
      disc(153, 27, 2, '#e8362e'),
    sprites: [
      sprite(ninja, 90, [[0, 76, 108], [0.3, 76, 108], [0.36, 76, 110, 1, 0, 1, 0.92], [0.4, 76, 108], [0.42, 76, 108, 1, 0, 0], [1, 76, 108, 1, 0, 0]], { bob: 1 }), // prettier-ignore
      sprite(art('log', '#9a6a3a', '#5a3a1a', '#e8c89a'), 96, [
        [0, 76, 110, 1, 0, 0],
        [0.41, 76, 110, 1, 0, 0],
        [0.42, 76, 110],
        [0.48, 76, 110],
        [0.5, 72, 110, 1, -7],
        [0.54, 78, 110, 1, 4],
        [0.58, 76, 110],
        [1, 76, 110],
      ]),
      sprite(art('kunai', '#aeb9c6', '#3a4352'), 50, [
        [0, 340, 96, 1, 180],
        [0.24, 340, 96, 1, 180],
        [0.48, 112, 104, 1, 180],
        ...[0, 1, 2, 3, 4, 5].map((k): NoteKeyframe => [0.5 + 0.025 * k, 112, 104, 1, 180 + (k % 2 ? -1 : 1) * (9 - 1.5 * k)]), // prettier-ignore
        [0.68, 112, 104, 1, 180],
        [1, 112, 104, 1, 180],
      ]),
      poof(76, 108, 0.4, 1.1, 100),
      poof(232, 70, 0.54, 1, 80),
      sprite(
        ninja,
        74,
        [...popIn(232, 70, 0.56, 1, 0, 0.12).slice(0, -1), ...shake([0.74, 0.94], [232, 70], 7, 6), [1, 232, 70]], // prettier-ignore
        { sway: 3, bob: 2 },
      ),
      ...burst({
        at: [232, 70],
        t: 0.58,
        count: 8,
        key: 'sparkle',
        colors: ['#ffffff', INK.orange, INK.red],
        radius: 62,
        size: 18,
        seed: 251,
      }),
      sprite(art('bang', INK.red), 30, popIn(112, 50, 0.52, 1, 10)),
      sprite(art('heart', INK.red), 24, popIn(276, 118, 0.8), { pulse: 0.2 }),
    ],
  }),
  // The ninja swells to 1.18 and leans back until 0.43, then tips forward by 0.47, and the fire
  // leaves his mouth around that moment. The three embers start 0.03 apart and gather at (214,
  // 104) as they fade; the fireball comes later in the list and so covers them. It reaches 238 at
  // 0.62 and bursts by 0.72, and the glow, rings and sparks are set around 0.63 to 0.7 near the
  // same point. The smoke has no resting row, so it is still rising when the play ends. The last
  // of the small embers is asked to float until 1.11, beyond the end, and is cut off there.
  fire_breath: () => ({
    sky: ['#ff7a4a', '#ffd9a0'],
    inks: [INK.red, INK.orange],
    extra: disc(216, 70, 40, { fill: '#fff0c8', op: 0.85 }) + pines(156, 17, '#4a2a2a', 14),
    sprites: [
      sprite(art('puff', '#fff0a0'), 220, [
        [0, 244, 106, 0.2, 0, 0],
        [0.58, 244, 106, 0.2, 0, 0],
        [0.66, 244, 106, 1.2, 0, 0.7],
        [0.84, 244, 106, 1, 0, 0.35],
        [1, 244, 106, 1, 0, 0.3],
      ]),
      sprite(
        ninja,
        88,
        [
          ...riseUp(60, 114),
          [0.28, 58, 114],
          [0.4, 54, 110, 1.16, -8],
          [0.43, 54, 110, 1.18, -8],
          [0.47, 66, 116, 0.98, 10],
          [0.64, 66, 116, 0.98, 10],
          [0.7, 60, 114],
          [1, 60, 114],
        ],
        { bob: 2 },
      ),
      ...[0, 1, 2].map((i) =>
        sprite(art('ember', ['#ff6c2f', '#f15060', '#ff8a2a'][i]!), 58, [
          [0, 84, 112, 0.2, 90, 0],
          [0.45 + 0.03 * i, 84, 112, 0.2, 90, 0],
          [0.48 + 0.03 * i, 104, 110, 0.8, 90, 1, 1.3],
          [0.6 + 0.03 * i, 176 + 14 * i, 100 + 8 * i, 1.2, 90, 1, 1.6],
          [0.68 + 0.03 * i, 214, 104, 1.2, 90, 0, 1.4],
          [1, 214, 104, 1.2, 90, 0, 1.4],
        ]),
      ),
      sprite(art('fireball', '#ffb02a', '#ff5a1f', '#fff3a0'), 78, [
        [0, 96, 108, 0.2, 0, 0],
        [0.48, 96, 108, 0.2, 0, 0],
        [0.5, 112, 108, 0.7],
        [0.62, 238, 106, 1.1],
        [0.67, 248, 106, 2],
        [0.72, 248, 106, 2.4, 0, 0],
        [1, 248, 106, 2.4, 0, 0],
      ]),
      ripple(246, 106, 0.63, '#fff3a0', 80, 3),
      ripple(246, 106, 0.7, '#ff6c2f', 80, 2.6),
      ...burst({
        at: [246, 106],
        t: 0.64,
        count: 6,
        key: 'ember',
        colors: ['#ff6c2f', '#f15060'],
        radius: 64,
        size: 24,
        seed: 261,
      }),
      ...(
        [
          [236, 0.7],
          [262, 0.76],
        ] as const
      ).map(([x, t]) =>
        // prettier-ignore
        sprite(art('smoke', '#e8dcd8', '#a08a8a'), 46, [
          [0, x, 104, 0.3, 0, 0],
          [t, x, 104, 0.3, 0, 0],
          [t + 0.08, x, 88, 0.9, 0, 0.9],
          [1, x + 4, 60, 1.2, 10, 0.7],
        ]),
      ),
      ...[24, 108, 150, 184].map((x, i) =>
        sprite(art('ember', '#ff8a2a'), 16, floatUp(x, 156, 70, 0.5 + 0.07 * i, 0.9 + 0.07 * i, 1, 8)),
      ),
    ],
  }),
};
