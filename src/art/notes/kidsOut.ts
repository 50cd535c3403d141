/*
 * Makes animated card scenes in which one child rides along, loses a treat and gets a new one, and
 * sits by a fire. Each scene is a function that returns a backdrop and a list of sprites. Things
 * that belong together are separate sprites on one path at a fixed offset, so their rows must be
 * changed together. Ready-made rows are also reshaped here: shifted, turned, or cut short so that
 * another movement can follow.
 */
import { INK } from '../kit';
import { box, disc, line, poly } from '../svg';
import { dots, ground, hills, pines, type SceneArt } from './card';
import { BISCUIT, JUNO } from './cast';
import { art, popIn } from './kit';
import { arc, burst, floatUp, hops, shake, sprite, still } from './motion';
import type { NoteKeyframe } from './types';

const kid = art('kid', ...JUNO);

/** What the child holds at its side while it hops at (96, 116). */
const held = (rows: readonly NoteKeyframe[]) => rows.map(([t, x, y]): NoteKeyframe => [t, x + 33, y + 2]);
/**
 * Lands at 0.14 + 3 * 0.09 = 0.41 and settles at 0.43, just before the scoops start to fall at
 * 0.44. The child uses these rows as they are; cone and scoops get them through held, which drops
 * the squash and starts them at (129, 118).
 */
const icyHops = hops(96, 116, 18, 0.14, 0.09, 3);

/** The child on its way: a bus ride, ice cream, a night in a tent. */
export const kidsOut: Record<string, () => SceneArt> = {
  // Wheels, bus and head follow one path, the wheels 36 to each side of the bus and the head 37 to
  // its left. The bus runs to x = 84, rocks back to 78 and settles at 82, so the wheels go to 48
  // and 120, then 42 and 114, then 46 and 118. Bus and head also share bob and rate, so they shake
  // as one. The dashes have phases a fifth apart, which spreads them evenly along their slide.
  bus_ride: () => ({
    sky: ['#8fd4ff', '#eaf8ff'],
    inks: [INK.aqua, INK.yellow],
    extra:
      hills(120, '#9ad88a') +
      hills(136, '#6fc060', 0.6) +
      box(0, 146, 300, 34, '#6a707c') +
      line(0, 146, 300, 146, '#4a505a', 2) +
      disc(262, 30, 14, '#ffd23d'),
    sprites: [
      sprite(art('cloud', '#fffaf2'), 58, still(150, 28), { slide: 420, phase: 0.1 }),
      sprite(art('cloud', '#fffaf2'), 44, still(150, 56), { slide: 420, phase: 0.6 }),
      ...[0, 1, 2, 3, 4].map((i) =>
        sprite(art('dash', '#ffffff'), 44, still(150, 166), { slide: 360, phase: i / 5 }),
      ),
      sprite(
        art('bus', '#ffd23d', '#8a6a00', '#ff5d6c'),
        100,
        [
          [0, -80, 124],
          [0.3, 84, 124],
          [0.36, 78, 124, 1, -2, 1, 0.97],
          [0.42, 82, 124],
          [1, 82, 124],
        ],
        { bob: 2, rate: 6 },
      ),
      ...[-36, 36].map((d) =>
        sprite(
          art('wheel', '#2a2630', '#000000'),
          52,
          [
            [0, -80 + d, 151],
            [0.3, 84 + d, 151],
            [0.36, 78 + d, 151],
            [0.42, 82 + d, 151],
            [1, 82 + d, 151],
          ],
          { spin: 9 },
        ),
      ),
      sprite(
        art('kidHead', ...JUNO),
        22,
        [
          [0, -117, 118],
          [0.3, 47, 118],
          [0.42, 45, 118],
          ...[0, 1, 2, 3, 4, 5].map((j): NoteKeyframe =>
            j % 2 ? [0.5 + 0.07 * j, 45, 114, 1, 10] : [0.5 + 0.07 * j, 45, 118, 1, -10],
          ),
          [1, 45, 118],
        ],
        { bob: 2, rate: 6 },
      ),
      sprite(art('note', INK.orange), 22, floatUp(140, 94, 30, 0.36, 0.8, 1, 8), { bob: 2 }),
      sprite(art('note', INK.pink), 18, floatUp(160, 100, 40, 0.5, 0.95, 1, 8), { bob: 2, phase: 0.4 }),
      sprite(art('heart', INK.red), 18, popIn(250, 110, 0.82), { pulse: 0.2 }),
    ],
  }),
  // The scoops share the cone's path until 0.44, then fall in an arc of their own and are gone by
  // 0.82, while the cone stays at the child's side. The tears start at 0.54, when the scoops are
  // down, and the new ice cream comes with its sparkles at 0.72. The bang uses popIn without its
  // last row: that row has full size at 1 and would bring the bang back after its fade at 0.74.
  ice_cream_oops: () => ({
    sky: ['#ffd0e0', '#fff0d8'],
    inks: [INK.pink, INK.sun],
    extra: ground(152, '#f2b98a', '#c8865a'),
    sprites: [
      sprite(art('sun', INK.sun), 62, popIn(262, 34, 0.04), { spin: 0.1 }),
      sprite(
        kid,
        84,
        [
          [0, -50, 116],
          [0.12, 96, 116],
          ...icyHops,
          [0.46, 96, 116],
          ...shake([0.5, 0.74], [96, 118], 5, 8),
          ...hops(96, 116, 20, 0.78, 0.07, 3),
        ],
        { bob: 2 },
      ),
      sprite(art('cone', '#e8b25a'), 46, [[0, -17, 118], [0.12, 129, 118], ...held(icyHops), [1, 129, 118]]), // prettier-ignore
      sprite(art('scoops', '#ff9ac8', '#b85a88', '#fff0b8'), 46, [
        [0, -17, 118],
        [0.12, 129, 118],
        ...held(icyHops),
        ...arc([0.44, 0.54], [129, 118], [164, 158], 14, 6, { turn: [0, 96] }),
        [0.57, 164, 160, 1.1, 96],
        [0.76, 164, 160, 1.1, 96],
        [0.82, 164, 160, 0.7, 96, 0],
        [1, 164, 160, 0.7, 96, 0],
      ]),
      ...[-9, 9].map((dx, i) =>
        sprite(art('drop', '#4f9af0'), 15, [
          [0, 96 + dx, 104, 0.3, 0, 0],
          [0.54 + 0.05 * i, 96 + dx, 104, 0.3, 0, 0],
          [0.58 + 0.05 * i, 96 + 1.4 * dx, 108, 1, 0, 1],
          [0.7 + 0.05 * i, 96 + 2 * dx, 140, 1, 0, 1],
          [0.73 + 0.05 * i, 96 + 2 * dx, 150, 0.6, 0, 0],
          [1, 96 + 2 * dx, 150, 0.6, 0, 0],
        ]),
      ),
      sprite(art('bang', INK.pink), 26, [
        ...popIn(150, 76, 0.46, 1, 10).slice(0, -1),
        [0.7, 150, 76, 1, 10],
        [0.74, 150, 76, 0.4, 10, 0],
        [1, 150, 76, 0.4, 10, 0],
      ]),
      sprite(art('iceCream', '#ff9ac8', '#b85a88', '#fff0b8'), 96, popIn(218, 100, 0.72, 1, 6, 0.14), {
        sway: 3,
      }),
      ...burst({
        at: [218, 92],
        t: 0.72,
        count: 8,
        key: 'sparkle',
        colors: [INK.sun, '#ffffff', INK.pink],
        radius: 62,
        size: 18,
        seed: 91,
      }),
      sprite(art('heart', INK.red), 24, popIn(96, 48, 0.82), { pulse: 0.2 }),
    ],
  }),
  // The flames use popIn without its last row, then sway from 0.36 on; k + i flips lean and
  // stretch, so neighbours move against each other. The latest flame settles at 0.15 + 0.168 =
  // 0.318, before the sway starts. The dog's four hops of -42 take it from 300 to 132, landing at
  // 0.74. The streak travels 160 left and 84 down, a direction of about 152 degrees, which is its
  // turn. Its row at 0.66 is a quarter of the way after a quarter of the time, so the speed is
  // even.
  camp_out: () => ({
    sky: ['#0b0f3a', '#33256e'],
    inks: [INK.violet, INK.blue],
    grain: 'rgba(255,255,255,0.08)',
    extra:
      dots(101, 34, '#ffffff', 0.9, [0.4, 1.3], [0, 100]) +
      disc(150, 32, 14, '#fff3b0') +
      pines(138, 13, '#10163a', 13) +
      ground(152, '#1e2a4a', '#141c38') +
      poly([[4, 156], [54, 76], [104, 156]], '#ff8a5a') + // prettier-ignore
      poly([[54, 76], [104, 156], [78, 156]], '#d8603a') + // prettier-ignore
      poly([[36, 156], [54, 96], [70, 156]], '#4a1f3a'), // prettier-ignore
    sprites: [
      sprite(art('puff', '#ff9a3a'), 250, [
        [0, 190, 136, 0.2, 0, 0],
        [0.08, 190, 136, 0.2, 0, 0],
        [0.16, 190, 136, 1, 0, 0.18],
        [0.5, 190, 136, 0.92, 0, 0.14],
        [1, 190, 136, 1, 0, 0.18],
      ], { pulse: 0.06 }), // prettier-ignore
      sprite(art('log', '#8a5a34', '#4a2c14', '#d8b080'), 34, still(182, 158).map(turned(74))),
      sprite(art('log', '#7a4c2a', '#4a2c14', '#d8b080'), 34, still(198, 158).map(turned(-74))),
      ...[
        { x: 190, y: 134, size: 54, t: 0.08 },
        { x: 178, y: 142, size: 34, t: 0.12 },
        { x: 202, y: 142, size: 34, t: 0.15 },
      ].map(({ x, y, size, t }, i) =>
        sprite(
          art('flame', INK.orange, INK.orange, '#ffe066'),
          size,
          [
            ...popIn(x, y, t).slice(0, -1),
            ...[0, 1, 2, 3, 4, 5, 6].map((k): NoteKeyframe => [
              0.36 + 0.09 * k,
              x,
              y,
              1,
              (k + i) % 2 ? 4 : -4,
              1,
              (k + i) % 2 ? 1.1 : 0.92,
            ]),
            [1, x, y],
          ],
          { squash: 0.1, rate: 3, phase: i / 3 },
        ),
      ),
      ...[0, 1, 2, 3].map((i) =>
        sprite(
          art('dot', '#ffb04a'),
          12,
          floatUp(178 + 8 * i, 118, 48, 0.2 + 0.16 * i, 0.5 + 0.16 * i, 1, 9),
        ),
      ),
      sprite(kid, 76, [[0, 350, 116], [0.2, 350, 116], [0.4, 256, 116, 1, -4], [0.45, 256, 116], [1, 256, 116]], { bob: 1 }), // prettier-ignore
      sprite(
        art('pup', ...BISCUIT),
        56,
        [[0, 350, 144], [0.4, 350, 144], ...hops(300, 144, 12, 0.46, 0.07, 4, 1, 0, -42), [1, 132, 144]], // prettier-ignore
        { squash: 0.02 },
      ),
      sprite(art('zz', '#ffffff'), 20, floatUp(72, 96, 44, 0.5, 0.86, 1, 6)),
      sprite(art('zz', '#ffffff'), 24, popIn(80, 66, 0.72, 1, 8), { bob: 3 }),
      sprite(art('streak', '#fff3b0'), 46, [
        [0, 292, 14, 1, 152, 0],
        [0.62, 292, 14, 1, 152, 0],
        [0.66, 252, 35, 1, 152, 1, 0.4],
        [0.78, 132, 98, 1, 152, 0, 0.4],
        [1, 132, 98, 1, 152, 0],
      ]),
      sprite(art('star', '#fff3b0'), 14, popIn(222, 30, 0.76), { pulse: 0.3 }),
      sprite(art('star', '#fff3b0'), 12, popIn(284, 56, 0.82), { pulse: 0.3, phase: 0.5 }),
    ],
  }),
};

/**
 * Gives a function for map that keeps a row's time and place, sets the turn and puts the scale at
 * 1. Opacity and stretch are dropped, so normKf fills in 1 for them. With both rows of still
 * turned alike, a log lies at its angle and does not rotate.
 */
function turned(turn: number): (row: NoteKeyframe) => NoteKeyframe {
  return ([t, x, y]) => [t, x, y, 1, turn];
}
