/*
 * Maps scene ids to functions that build a card's drawing when called: background SVG text in
 * `extra`, and a list of sprites, each with its keyframes and, where wanted, an idle motion. The
 * functions keep no state and take no arguments; what they share is the figure, the dusk fields
 * and the lantern helper, which exist once the module has loaded. Keyframe times run from 0 to 1
 * over one play, and sprites are listed back to front, so moving an entry changes what covers
 * what.
 */
import { INK } from '../kit';
import { box, disc, path } from '../svg';
import { bgCloud, dots, ground, hills, type SceneArt } from './card';
import { enter, TAVI, tossed } from './cast';
import { art, popIn } from './kit';
import { burst, dropIn, heartUp, ripple, shake, spark, sprite, still } from './motion';
import type { NoteKeyframe } from './types';

/**
 * Built once at load, so the scenes reuse one SVG text for the figure instead of making equal
 * copies.
 */
const tavi = art('ninja', ...TAVI);
/**
 * Spread first in the scenes with a dark sky, so a `grain` set in the scene itself would win.
 */
const dusk = { grain: 'rgba(255,255,255,0.07)' };
/**
 * Hangs from the card's top edge: the cord ends at y, where the disc of radius 12 begins. With y =
 * 24 the disc's centre is at 36 and the caps start at 22 and 47. Whatever is to sit on the lantern
 * must therefore aim at y + 12.
 */
const lantern = (x: number, y: number, color: string) => path(`M${x} 0V${y}`, { line: '#2a1a30', w: 1.5 }) + disc(x, y + 12, 12, color) + box(x - 6, y - 2, 12, 3, '#2a1a30') + box(x - 6, y + 23, 12, 3, '#2a1a30'); // prettier-ignore

/** Tavi keeps a lantern shop, quietly. */
export const taviScenes: Record<string, () => SceneArt> = {
  // The lanterns in `extra` are painted dull, and a glow pops in over each, from left to right at
  // 0.26, 0.38, 0.5 and 0.62. Both lists use the same x values, and the glow's 36 is the lantern's
  // 24 plus 12, so change them together.
  tavi_lanterns: () => ({
    ...dusk,
    sky: ['#2a1a4a', '#c0607a'],
    inks: [INK.purple, INK.coral],
    extra:
      [40, 100, 200, 260].map((x, i) => lantern(x, 24 + 14 * (i % 2), '#7a4a5a')).join('') +
      ground(150, '#3a2040', '#5a3050'),
    sprites: [
      ...[40, 100, 200, 260].map((x, i) =>
        sprite(art('glow', '#ffc85a'), 74, popIn(x, 36 + 14 * (i % 2), 0.26 + 0.12 * i), {
          pulse: 0.1,
          phase: i / 4,
        }),
      ),
      sprite(tavi, 88, enter(-50, [150, 112], 0.2, 6, 22), { bob: 1 }),
      spark(150, 40, 0.82, '#ffe9a8'),
    ],
  }),
  // There is no sky here; a box of the full 300 by 180 serves as the wall. The leaves start at
  // 0.54, just after the cup's drop ends at 0.5.
  tavi_tea: () => ({
    inks: [INK.green, INK.sun],
    extra: box(0, 0, 300, 180, '#e8f0d0') + disc(222, 62, 40, '#fff8e0') + ground(146, '#c89a6a', '#8a6040'),
    sprites: [
      sprite(tavi, 88, popIn(92, 108, 0.08), { squash: 0.02 }),
      sprite(art('coffee', INK.teal, '#ffffff', '#5a7a6a'), 60, dropIn(198, 122, 0.24, 0.5)),
      ...[0, 1, 2].map((i) =>
        sprite(
          art('leafy', '#6fb85a', '#2f6a2a'),
          18,
          popIn(150 + 46 * i, 56 - 12 * (i % 2), 0.54 + 0.08 * i),
          { sway: 10, phase: i / 3 },
        ),
      ),
      heartUp(92, 60, 0.74, INK.coral),
    ],
  }),
  // Tavi runs to the ledge, somersaults over it and lands before the moon, whose centre is also at
  // x = 206. The turn stays at 360 in the closing rows because an absent turn means 0, which would
  // spin the figure backwards. The 0.86 flattens the landing for a moment.
  tavi_moon: () => ({
    ...dusk,
    sky: ['#0a1240', '#3f4f9f'],
    inks: [INK.blue, INK.violet],
    extra:
      dots(81, 28, '#ffffff', 0.8, [0.5, 1.2], [0, 110]) +
      disc(206, 66, 44, '#fff3c8') +
      path('M0 150H120L140 132H300V180H0Z', '#141a3a'),
    sprites: [
      sprite(
        tavi,
        74,
        [
          [0, -40, 122],
          [0.24, 90, 122, 1, 6],
          [0.4, 150, 60, 1, 180],
          [0.54, 206, 104, 1, 360, 1, 0.86],
          [0.6, 206, 102, 1, 360],
          [1, 206, 102, 1, 360],
        ],
        { bob: 1 },
      ),
      sprite(art('catSit', '#0a0f28', '#ffe98a'), 46, popIn(262, 118, 0.66)),
      spark(60, 40, 0.76, '#ffffff'),
    ],
  }),
  // The eight steps go from x = 10 at 0.1 to x = 122 at 0.52, leaning 8 degrees to alternate
  // sides; the row at 0.62 keeps x and stands the figure upright. The return type is needed
  // because a bare array literal would be inferred as an array, not as a tuple. Leaves fly from
  // 0.2 on, while the sweeping still goes on.
  tavi_sweeps: () => ({
    sky: ['#ffe0c0', '#fff8ec'],
    inks: [INK.orange, INK.coral],
    extra: hills(126, '#d8c090') + ground(150, '#c8b8a0', '#9a8a70'),
    sprites: [
      sprite(
        tavi,
        88,
        [
          [0, -50, 110],
          ...Array.from({ length: 8 }, (_, k): NoteKeyframe => [
            0.1 + 0.06 * k,
            10 + 16 * k,
            110,
            1,
            k % 2 ? 8 : -8,
          ]),
          [0.62, 122, 110],
          [1, 122, 110],
        ],
        { bob: 1 },
      ),
      ...Array.from({ length: 8 }, (_, i) =>
        tossed(
          'leafy',
          [[INK.orange, INK.red, INK.sun][i % 3]!, '#7a3010'],
          22,
          [130, 140],
          [170 + 14 * i, 148 - 9 * (i % 3)],
          0.2 + 0.05 * i,
        ),
      ),
      spark(224, 92, 0.76),
    ],
  }),
  // The yarn comes in from x = 350, beyond the right edge, and the cats follow at 0.36, 0.48 and
  // 0.58. The sleeping cat is listed last of the three, so it lies in front.
  tavi_cats: () => ({
    sky: ['#ffd8b0', '#fff4e4'],
    inks: [INK.coral, INK.sun],
    extra: hills(128, '#e0b890') + ground(150, '#a87858', '#7a5038'),
    sprites: [
      sprite(tavi, 88, popIn(150, 106, 0.08), { bob: 1 }),
      sprite(art('yarn', INK.pink, '#ffffff'), 38, enter(350, [208, 142], 0.3), { sway: 4 }),
      sprite(art('catSit', '#e0904a', '#3a2020'), 58, popIn(60, 128, 0.36), { sway: 2 }),
      sprite(art('catLoaf', '#5a4a5a', '#ffe9c0'), 54, popIn(256, 132, 0.48)),
      sprite(art('catSleep', '#ffffff', '#5a4a5a'), 46, popIn(110, 148, 0.58)),
      heartUp(150, 60, 0.72),
    ],
  }),
  // The last row of `popIn` is cut off so that the shaking can follow it, and a row at 1 closes
  // the list. The three parts use the same point, 150, 108, which avoids a jump. The shaking from
  // 0.28 to 0.84 spans the start of the four ripples.
  tavi_drums: () => ({
    inks: [INK.red, INK.sun],
    extra: box(0, 0, 300, 180, '#ffe0a8') + disc(150, 92, 66, '#f4785a') + ground(152, '#8a3a3a', '#5a2020'),
    sprites: [
      ...[0.3, 0.44, 0.58, 0.72].map((t) => ripple(150, 92, t, '#fff8e0', 60, 3)),
      sprite(
        tavi,
        92,
        [...popIn(150, 108, 0.08).slice(0, -1), ...shake([0.28, 0.84], [150, 108], 10, 12), [1, 150, 108]],
        { sway: 3 },
      ),
      ...[50, 250].map((x, i) =>
        sprite(art('vinyl', '#6a2a2a', '#8a4a3a', '#fff0d0'), 56, popIn(x, 126, 0.16 + 0.06 * i), {
          pulse: 0.05,
          rate: 4,
        }),
      ),
      spark(60, 50, 0.76, '#ffffff'),
    ],
  }),
  // The pinwheels shrink from 58 to 52 to 46 towards the right. Another x would need another
  // colour too, since the `!` merely quiets the type check.
  tavi_pinwheels: () => ({
    sky: ['#a8e8d8', '#f0fff8'],
    inks: [INK.teal, INK.mint],
    extra: bgCloud(200, 34, 1.1, '#ffffff') + hills(134, '#7ac8a0'),
    sprites: [
      ...[150, 200, 250].map((x, i) =>
        sprite(
          art('pinwheel', [INK.pink, INK.sun, INK.violet][i]!, '#ffffff', '#6a4a2a'),
          58 - 6 * i,
          popIn(x, 116 + 4 * i, 0.26 + 0.1 * i),
          { sway: 6, phase: i / 3 },
        ),
      ),
      sprite(tavi, 86, enter(-50, [82, 114], 0.18), { bob: 1 }),
      ...burst({
        at: [200, 72],
        t: 0.56,
        count: 8,
        key: 'petal',
        colors: ['#ffb0d0', '#ffffff'],
        radius: 64,
        size: 16,
        seed: 621,
        hold: true,
      }),
    ],
  }),
  // Flakes wait at y = -10, and a drift of 190 brings them to 180, the card's lower edge. Their
  // phases spread them over the loop, so they don't fall in one line.
  tavi_snow: () => ({
    ...dusk,
    sky: ['#3a4a7a', '#a8b8e0'],
    inks: [INK.blue, INK.lilac],
    extra: lantern(232, 30, '#ffc85a') + path('M0 146C80 138 200 152 300 144V180H0Z', '#ffffff'),
    sprites: [
      ...[0, 1, 2, 3, 4, 5].map((i) =>
        sprite(art('flake', '#ffffff'), 15, still(20 + 52 * i, -10), {
          drift: 190,
          sway: 8,
          phase: i / 6 + 0.08,
        }),
      ),
      sprite(tavi, 86, enter(-50, [92, 112], 0.24), { bob: 1 }),
      sprite(art('snowman', '#ffffff', '#2a2630', TAVI[1]), 78, popIn(196, 118, 0.44), { sway: 2 }),
      heartUp(146, 90, 0.72),
    ],
  }),
  // A book's top and height always add up to 60, the shelf's upper edge: the third has top 16 and
  // height 44. The last one ends at x = 288, inside the shelf's end at 292. The glow and the
  // mushroom share x and time, so they appear as one lamp.
  tavi_books: () => ({
    inks: [INK.coral, INK.sun],
    extra:
      box(0, 0, 300, 180, '#f4e4cc') +
      Array.from({ length: 26 }, (_, i) =>
        box(
          14 + 10.6 * i,
          24 - (i % 3) * 4,
          9,
          36 + (i % 3) * 4,
          [INK.teal, INK.coral, INK.sun, INK.federal][i % 4]!,
          1,
        ),
      ).join('') +
      box(8, 60, 284, 6, '#8a5a3a') +
      ground(148, '#b8845a', '#7a5030'),
    sprites: [
      sprite(art('glow', '#ffc85a'), 130, popIn(222, 96, 0.1), { pulse: 0.05 }),
      sprite(art('mushroom', INK.sun, '#fff8e0', '#8a5a3a'), 60, popIn(222, 126, 0.1)),
      sprite(tavi, 82, popIn(110, 112, 0.24), { squash: 0.02 }),
      sprite(art('zz', '#5a3a2a'), 24, popIn(146, 80, 0.6), { bob: 3 }),
    ],
  }),
  // A row holds x, y and start time of one burst. `flatMap` is needed because `burst` gives a list
  // of sprites, and each burst gets its own seed, 631 to 633.
  tavi_fireworks: () => ({
    ...dusk,
    sky: ['#0a0a2a', '#3a1a5a'],
    inks: [INK.violet, INK.pink],
    extra: dots(91, 22, '#ffffff', 0.7, [0.4, 1.1], [0, 100]) + hills(148, '#140a28'),
    sprites: [
      ...[
        [72, 50, 0.28],
        [156, 38, 0.42],
        [236, 60, 0.56],
      ].flatMap(([x, y, t], i) =>
        burst({
          at: [x!, y!],
          t: t!,
          count: 9,
          key: 'sparkle',
          colors: [
            [INK.sun, '#ffffff'],
            [INK.pink, INK.lilac],
            [INK.aqua, INK.mint],
          ][i]!,
          radius: 40,
          size: 15,
          seed: 631 + i,
          hold: true,
        }),
      ),
      sprite(tavi, 80, enter(-50, [150, 122], 0.2, 5), { bob: 1 }),
      sprite(art('catSit', '#f4ecff', '#2a1a40'), 46, popIn(214, 138, 0.36)),
    ],
  }),
};
