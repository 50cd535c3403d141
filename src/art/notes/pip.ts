/*
 * Builds ten short animated scenes, each a function in one lookup table that returns its ink
 * colours, a drawn backdrop and a list of moving sprites. The backdrop is joined up as a string of
 * shapes, while each sprite pairs a picture and a size with rows of poses. Rows begin with a time
 * from 0 to 1 and then a place, so a story is told by making the times of separate sprites agree.
 * Nothing links them in code: move one event and the sprites that answer it must be retimed by
 * hand. Only the two Pip pictures are shared between scenes.
 */
import { INK } from '../kit';
import { box, disc, path } from '../svg';
import { bgCloud, dots, ground, hills, type SceneArt } from './card';
import { enter, PIP, tossed } from './cast';
import { art, popIn } from './kit';
import { burst, dropIn, heartUp, ripple, shake, spark, sprite, still } from './motion';

/**
 * Built once when the module loads and reused by seven scenes, so a scene should treat it as
 * read-only.
 */
const pip = art('pip', ...PIP);
/**
 * Takes the same PIP values as `pip`, so the colours agree; the tapes, band and party scenes use
 * this one instead.
 */
const laughing = art('pipO', ...PIP);
/**
 * The wall covers y 0 to 150 and the floor begins at 150, so the two meet without a gap. Scenes
 * built on it give no `sky`.
 */
const room = (wall: string, floor: string, edge: string) =>
  box(0, 0, 300, 150, wall) + ground(150, floor, edge);

/** Pip's small jobs around the house. */
export const pipScenes: Record<string, () => SceneArt> = {
  // The clock shakes from 0.16 to 0.36 and sets off the rest: the `zz` is gone by 0.26, Pip stays
  // tilted and low until 0.28, springs to y 92 at 0.34 and settles at 108 by 0.42. Coffee and
  // heart wait until he is up.
  pip_wakes: () => ({
    inks: [INK.sun, INK.aqua],
    extra:
      room('#ffe8c8', '#d89a6a', '#a86a40') +
      box(196, 24, 70, 60, '#8fd8ff', 6) +
      disc(231, 60, 16, '#ffd23d') +
      path('M231 24V84M196 54H266', { line: '#ffffff', w: 4 }),
    sprites: [
      sprite(art('zz', '#4a2f5e'), 24, [
        [0, 128, 62, 1, 0, 1],
        [0.2, 136, 40, 1, 8, 1],
        [0.26, 140, 30, 1, 0, 0],
        [1, 140, 30, 1, 0, 0],
      ]),
      sprite(
        pip,
        100,
        [
          [0, 92, 118, 1, -14, 1, 0.9],
          [0.28, 92, 118, 1, -14, 1, 0.88],
          [0.34, 92, 92, 1.05, 0, 1, 1.12],
          [0.42, 92, 108],
          [1, 92, 108],
        ],
        { bob: 2 },
      ),
      sprite(art('clock', '#4a2f5e', INK.red, INK.sun), 44, [
        [0, 166, 124],
        ...shake([0.16, 0.36], [166, 124], 14, 8),
        [1, 166, 124],
      ]),
      sprite(art('coffee', INK.red, '#ffffff', '#914e72'), 40, popIn(216, 126, 0.5)),
      heartUp(92, 58, 0.6, INK.pink),
      spark(40, 44, 0.7),
      spark(150, 66, 0.78, INK.pink),
    ],
  }),
  // Each drop stays hidden at the spout until its turn, then falls just before its flower opens.
  // For i = 1 it lands at 0.48 and the daisy pops at 0.54; for i = 3 the times are 0.60 and 0.70.
  // Change the 0.06 or 0.08 step and a flower may open before it is watered.
  pip_garden: () => ({
    sky: ['#a8e4ff', '#f4ffe8'],
    inks: [INK.aqua, INK.green],
    extra: bgCloud(40, 28, 1, '#ffffff') + hills(126, '#a8dc8a') + ground(150, '#8a5a3a', '#6a4028'),
    sprites: [
      sprite(pip, 88, enter(-50, [64, 112], 0.2), { bob: 2 }),
      ...[0, 1, 2, 3].map((i) =>
        sprite(art('drop', '#4f9af0'), 14, [
          [0, 96, 110, 0.4, 0, 0],
          [0.26 + 0.06 * i, 96, 110, 0.4, 0, 0],
          [0.3 + 0.06 * i, 110 + 12 * i, 92, 1, 0, 1],
          [0.42 + 0.06 * i, 130 + 36 * i, 144, 1, 0, 0],
          [1, 130 + 36 * i, 144, 1, 0, 0],
        ]),
      ),
      ...(['tulip', 'daisy', 'rose', 'tulip'] as const).map((key, i) =>
        sprite(
          art(key, [INK.pink, '#ffffff', INK.red, INK.sun][i]!, '#914e72', i === 1 ? INK.sun : INK.green),
          42,
          popIn(130 + 42 * i, 134, 0.46 + 0.08 * i),
          { sway: 5, phase: i / 4 },
        ),
      ),
      sprite(art('butterfly', INK.violet, '#2a1420', INK.sun), 24, popIn(212, 76, 0.76), { bob: 4 }),
    ],
  }),
  // Each tape lands 26 higher than the last, at y 136, 110, 84 and 58, with the tilt switching
  // sign so the pile looks uneven. The next one sets off before the last has landed: the second
  // starts at 0.23, the first arrives at 0.34. The fourth is down at 0.73, so the note waits until
  // 0.76.
  pip_tapes: () => ({
    inks: [INK.sun, INK.pink],
    extra: room('#fff4d0', '#f2a07a', '#c8704a') + path('M0 40H300', { line: '#ffd98a', w: 8 }),
    sprites: [
      sprite(laughing, 92, enter(350, [232, 112], 0.16, 5), { bob: 2 }),
      ...[0, 1, 2, 3].map((i) =>
        sprite(
          art('cassette', [INK.teal, INK.pink, INK.federal, INK.orange][i]!, '#fff8ee', INK.sun),
          54,
          dropIn(98, 136 - 26 * i, 0.1 + 0.13 * i, 0.34 + 0.13 * i, 1, i % 2 ? 12 : -12),
        ),
      ),
      sprite(art('note', INK.pink), 26, popIn(150, 52, 0.76), { bob: 4 }),
    ],
  }),
  // Envelopes leave one point near Pip at 0.34, 0.44 and 0.54 and spread out towards the mailbox,
  // the middle one 14 higher. The heart sits at x 244 because the box spans 222 to 268.
  pip_mail: () => ({
    sky: ['#ffd6c0', '#fff6e8'],
    inks: [INK.coral, INK.sun],
    extra:
      hills(132, '#b8dca0') +
      ground(152, '#e8c89a', '#c8a070') +
      box(240, 104, 8, 50, '#6a4a2a') +
      box(222, 82, 46, 30, INK.blue, 12),
    sprites: [
      sprite(pip, 88, enter(-50, [84, 112], 0.26), { bob: 2 }),
      ...[0, 1, 2].map((i) =>
        tossed(
          'envelope',
          ['#ffffff', '#914e72', INK.red],
          32,
          [116, 116],
          [150 + 24 * i, 62 - 14 * (i % 2)],
          0.34 + 0.1 * i,
          { bob: 3, phase: i / 3 },
        ),
      ),
      sprite(art('heart', INK.red), 28, popIn(244, 58, 0.74), { pulse: 0.15 }),
    ],
  }),
  // `slice(0, -1)` drops the closing pose of `popIn` so the shake can follow it, and the row at
  // time 1 then closes the list. The notes skip the middle, at x 60, 98, 206 and 246, to leave Pip
  // clear.
  pip_band: () => ({
    sky: ['#2a1458', '#7a2a8a'],
    inks: [INK.pink, INK.aqua],
    grain: 'rgba(255,255,255,0.07)',
    extra: ground(148, '#4a2f7a', '#8dffd6'),
    sprites: [
      ...[70, 230].map((x, i) =>
        sprite(art('beam', ['#ffe98a', '#8dffd6'][i]!), 130, [
          [0, x, 80, 1, 0, 0],
          [0.14, x, 80, 1, 0, 0.8],
          [1, x, 80, 1, 0, 0.8],
        ]),
      ),
      sprite(
        laughing,
        100,
        [...popIn(150, 104, 0.12).slice(0, -1), ...shake([0.34, 0.9], [150, 104], 9, 12), [1, 150, 104]],
        { sway: 4 },
      ),
      sprite(art('headphones', INK.sun, INK.pink), 66, popIn(150, 76, 0.26)),
      ...[0, 1, 2, 3].map((i) =>
        sprite(
          art('note', [INK.yellow, INK.aqua, '#ffffff', INK.pink][i]!),
          26,
          popIn([60, 98, 206, 246][i]!, 46 + 18 * (i % 2), 0.4 + 0.08 * i),
          { bob: 4, phase: i / 4 },
        ),
      ),
    ],
  }),
  // Multiplying by 0.37 and keeping the fraction scatters the phases: the first drops get 0.03,
  // 0.40, 0.77 and 0.14, so neighbours don't fall in step. Both ripples share x 150 with the
  // puddle and with the spot where Pip stops.
  pip_rain: () => ({
    sky: ['#8aa6c4', '#dbe6f0'],
    inks: [INK.federal, INK.aqua],
    extra:
      bgCloud(40, 18, 1.5, '#7a8aa0') + bgCloud(190, 16, 1.6, '#8896ab') + ground(150, '#7f8a99', '#5a6472'),
    sprites: [
      ...Array.from({ length: 8 }, (_, i) =>
        sprite(art('drop', '#4f9af0'), 13, still(18 + 37 * i, -14), {
          drift: 200,
          phase: ((i * 0.37) % 1) + 0.03,
        }),
      ),
      sprite(art('puddle', '#6aa8e8'), 80, still(150, 160)),
      sprite(art('umbrella', INK.sun, '#8a5a00', '#4a2f5e'), 92, popIn(166, 66, 0.34), { sway: 4 }),
      sprite(pip, 84, enter(-50, [150, 116], 0.28, 4), { bob: 2 }),
      ripple(150, 158, 0.4, '#ffffff'),
      ripple(150, 158, 0.6, '#ffffff'),
    ],
  }),
  // The points are plain number arrays, so x and y carry `!` for the compiler; each row must
  // really hold two numbers. Throws start at 0.28, after Pip's 0.22, and the fifth goes at 0.60.
  pip_stars: () => ({
    sky: ['#0b0f3a', '#4a2f8a'],
    inks: [INK.violet, INK.blue],
    grain: 'rgba(255,255,255,0.08)',
    extra:
      dots(61, 30, '#ffffff', 0.8, [0.5, 1.3], [0, 120]) +
      disc(254, 38, 18, '#fff3b0') +
      hills(146, '#1a1448'),
    sprites: [
      sprite(pip, 84, enter(-50, [70, 118], 0.22), { bob: 2 }),
      ...[
        [118, 64],
        [148, 36],
        [184, 60],
        [214, 96],
        [160, 98],
      ].map(([x, y], i) =>
        tossed('star', [INK.sun], 22, [98, 112], [x!, y!], 0.28 + 0.08 * i, { pulse: 0.2, phase: i / 5 }),
      ),
    ],
  }),
  // The clothes are part of the backdrop and don't move. Their tops are at y 44 because the curved
  // rope sags to about 43 at its middle. `join('')` matters: adding the bare array to a string
  // would put commas between the shapes.
  pip_wash: () => ({
    sky: ['#bff0ff', '#f4ffff'],
    inks: [INK.aqua, INK.mint],
    extra:
      ground(150, '#9ad88a', '#6fb060') +
      path('M0 34Q150 52 300 34', { line: '#6a4a2a', w: 2 }) +
      [70, 130, 190]
        .map((x, i) => path(`M${x} 44h34v34h-34Z`, [INK.coral, INK.sun, INK.violet][i]!))
        .join(''),
    sprites: [
      sprite(pip, 88, enter(350, [226, 112], 0.2, 3), { bob: 2 }),
      ...Array.from({ length: 7 }, (_, i) =>
        sprite(
          art('bubble', '#3fb0e0'),
          20 + 6 * (i % 3),
          popIn(40 + 24 * i, 130 - 26 * (i % 3), 0.3 + 0.06 * i),
          { bob: 5, phase: i / 7 },
        ),
      ),
      spark(256, 60, 0.8, '#ffffff'),
    ],
  }),
  // The row at 0.5 pins each gear at its starting angle, so turning begins only after the sparkles
  // at 0.46; without it the gears would start to turn as soon as they had popped in. The middle
  // gear goes to -180 and its neighbours to 180, as meshing gears do.
  pip_fixes: () => ({
    inks: [INK.orange, INK.aqua],
    extra: room('#d8e8f0', '#8a96a8', '#5a6478'),
    sprites: [
      ...[
        [190, 80, 80],
        [244, 112, 60],
        [236, 44, 44],
      ].map(([x, y, size], i) =>
        sprite(art('gear', [INK.orange, INK.teal, INK.sun][i]!, '#2a3448'), size!, [
          ...popIn(x!, y!, 0.1 + 0.1 * i).slice(0, -1),
          [0.5, x!, y!],
          [1, x!, y!, 1, i % 2 ? -180 : 180],
        ]),
      ),
      sprite(pip, 92, enter(-50, [80, 110], 0.24), { bob: 2 }),
      ...burst({
        at: [150, 96],
        t: 0.46,
        count: 6,
        key: 'sparkle',
        colors: [INK.sun, '#ffffff'],
        radius: 40,
        size: 16,
        seed: 411,
      }),
      heartUp(80, 58, 0.66),
    ],
  }),
  // The confetti goes off at 0.42, just after the cupcake's drop ends at 0.4, so the two times
  // belong together.
  pip_party: () => ({
    sky: ['#ffc0e0', '#fff0c0'],
    inks: [INK.pink, INK.sun],
    extra: ground(150, '#c79af0', '#9a6ac8'),
    sprites: [
      sprite(art('cupcake', INK.pink, '#7a4ab0', INK.red), 78, dropIn(196, 116, 0.1, 0.4)),
      sprite(laughing, 92, enter(-50, [92, 112], 0.2, 5), { bob: 2 }),
      ...burst({
        at: [150, 70],
        t: 0.42,
        count: 12,
        key: 'confetti',
        colors: [INK.red, INK.aqua, INK.green, INK.sun],
        radius: 90,
        size: 18,
        seed: 421,
        hold: true,
      }),
      heartUp(196, 74, 0.7),
    ],
  }),
};
