/*
 * Builds animated card scenes around one child, some with its dog, each as a function that gives a
 * backdrop and a list of sprites. Pictures come from art, and the rows that move them come from
 * the motion helpers or are written out by hand; sprite joins the two. Row times are shares of one
 * play, from 0 to 1. Sprites that act together are tied just by matching numbers, so moving one
 * event means moving its partners as well. y grows downward, and sprites that must cover others
 * come later in the list.
 */
import { INK, r1, rng } from '../kit';
import { box, disc, line, path } from '../svg';
import { bgCloud, curtains, dots, ground, hills, type SceneArt } from './card';
import { BISCUIT, JUNO } from './cast';
import { art, popIn } from './kit';
import { arc, burst, dropIn, floatUp, hops, ripple, sprite, still } from './motion';
import type { NoteKeyframe } from './types';

/**
 * Spreading JUNO fills the colour arguments of art, so the child looks the same in each scene.
 */
const kid = art('kid', ...JUNO);
const pup = art('pup', ...BISCUIT);
/**
 * Calls make with 0 to count - 1 and collects the results: times(3, f) is [f(0), f(1), f(2)], and
 * a count of 0 gives an empty list.
 */
const times = <T>(count: number, make: (k: number) => T): T[] =>
  Array.from({ length: count }, (_, k) => make(k));

/** Houses with some of their windows lit. */
function skyline(): string {
  // Widths, heights, lit windows and gaps take their draws from this one generator in turn, so
  // adding or moving a draw changes the houses after it.
  const next = rng(5);
  // The first house starts left of the card's edge at 0, and the loop runs until x reaches 300, so
  // the town spans the card.
  let x = -6;
  let town = '';
  while (x < 300) {
    // A draw of 0.5 gives a width of 18 + 8 = 26.
    const width = 18 + 16 * next();
    const height = 20 + 42 * next();
    const top = 180 - height;
    // The box is 40 taller than the house, so its foot lies at 220, below the 180 from which top
    // is measured. Only the written values go through r1; the sums carry on with the raw ones.
    town += box(r1(x), r1(top), r1(width), r1(height + 40), '#150f4a');
    for (let y = top + 6; y < 176; y += 9) {
      // The limit keeps windows off the right wall: with a width of 26 the columns start 4, 11 and
      // 18 from the left edge, and the next, at 25, is past the limit of 21.
      for (let column = x + 4; column < x + width - 5; column += 7) {
        // Each place takes one draw, whether its window ends up lit or dark.
        if (next() < 0.4) town += box(r1(column), r1(y), 3, 4, { fill: '#ffd966', op: 0.85 });
      }
    }
    x += width + 1 + 3 * next();
  }
  return town;
}

/** Places on the circle that the crayon draws, from its top. */
const round = (k: number) => {
  // Sixteen steps make a full turn, and the quarter turn taken off puts k = 0 at the top: round(0)
  // is (64, 36) and round(4) is (94, 66). round(16) is the first place again, which closes the
  // circle.
  const angle = (2 * Math.PI * k) / 16 - Math.PI / 2;
  return [64 + 30 * Math.cos(angle), 66 + 30 * Math.sin(angle)] as const;
};

/**
 * Six hops of 46 bring the child from x = -40 to 236, landing at 0.05 + 6 * 0.085 = 0.56.
 * splashJump starts from that place and time, so a new step, count or distance here must be
 * carried over to it.
 */
const splashHops = hops(-40, 124, 22, 0.05, 0.085, 6, 1, 0, 46);
/**
 * It ends at 0.66 in (240, 134). The umbrella's own flight starts from where held puts that row,
 * (264, 88).
 */
const splashJump = arc([0.56, 0.66], [236, 124], [240, 134], 38, 5);
/**
 * Takes just time and place from a row of the child and sets its own turn, so the thing held
 * follows the path without the child's squash and stretch.
 */
const held = ([t, x, y]: NoteKeyframe, turn: number): NoteKeyframe => [t, x + 24, y - 46, 1, turn];

/** A child and its dog, at home and around the house. */
export const kidsAtPlay: Record<string, () => SceneArt> = {
  // The left figure reaches x = 62 at 0.18 and then changes sides every 0.05: even k leans left at
  // 59 and stretches to 1.05, odd k leans right at 65 and squashes to 0.95. The last of these 16
  // rows is at 0.95, and normKf repeats its pose at 1. The right figure waits off the card until
  // 0.1 and slides in to be at 238 when its first hop starts at 0.2. Each beam stays dark until
  // its t and is at full strength 0.08 later.
  wiggle_dance: () => ({
    inks: [INK.orange, INK.pink],
    extra: ground(150, '#c98a4a', '#8a5a2a') + curtains('#d9363e', '#a82028'),
    sprites: [
      ...[
        { x: 62, t: 0.1, color: '#fff6a8', idle: { pulse: 0.05 } },
        { x: 238, t: 0.2, color: '#bff6ff', idle: { pulse: 0.05, phase: 0.5 } },
      ].map(
        ({ x, t, color, idle }) =>
        sprite(art('beam', color), 130, [[0, x, 80, 1, 0, 0], [t, x, 80, 1, 0, 0], [t + 0.08, x, 80, 1, 0, 0.9], [1, x, 80, 1, 0, 0.9]], idle), // prettier-ignore
      ),
      sprite(
        art('kidBack', ...JUNO),
        84,
        [
          [0, -50, 112, 1, -6],
          [0.18, 62, 112, 1, -4],
          ...times(16, (k): NoteKeyframe =>
            k % 2 ? [0.2 + 0.05 * k, 65, 112, 1, 14, 1, 0.95] : [0.2 + 0.05 * k, 59, 112, 1, -14, 1, 1.05],
          ),
        ],
        { sway: 8, rate: 3 },
      ),
      sprite(kid, 84, [[0, 350, 112], [0.1, 350, 112], ...hops(238, 112, 26, 0.2, 0.09, 8)], {
        bob: 4,
        rate: 3,
        phase: 0.2,
      }),
      ...(
        [
          [110, 0.3, INK.pink],
          [196, 0.42, INK.blue],
          [128, 0.56, INK.orange],
          [176, 0.68, INK.green],
        ] as const
      ).map(
        // prettier-ignore
        ([x, t, ink], k) =>
          sprite(art('note', ink), 28, floatUp(x, 128, 18, t, t + 0.34, 1, 9), { bob: 3, phase: k / 4 }),
      ),
      ...(
        [
          [22, 22],
          [278, 26],
          [150, 12],
        ] as const
      ).map(([x, y], k) =>
        // prettier-ignore
        sprite(art('sparkle', INK.sun), 18, popIn(x, y, 0.5 + 0.07 * k), { pulse: 0.3, phase: k / 3 }),
      ),
    ],
  }),
  // The child hops on the left while boxes pile up on the right; bang, star and heart come in
  // after the last box has touched down at about 0.64.
  snack_attack: () => {
    // Each pair is a box's resting y and its start time. The y values are 28 apart and go up the
    // card, so the lower boxes have to come first. A box first touches down at 55% of its 0.26,
    // which is 0.143 after its start, and the sprinkles thrown at t + 0.14 come with that touch.
    // The second box starts at 0.3, before the first is at rest at 0.36, but touches only at
    // 0.443.
    const boxes = [[146, 0.1], [118, 0.3], [90, 0.5]] as const; // prettier-ignore
    return {
      sky: ['#a8dcff', '#e6f6ff'],
      inks: [INK.aqua, INK.yellow],
      extra: bgCloud(40, 28, 1.2, '#fff') + bgCloud(200, 18, 1, '#fff') + ground(156, '#8fd16a', '#5fa845'),
      sprites: [
        sprite(kid, 84, [[0, -50, 118], [0.1, 56, 118], ...hops(56, 118, 24, 0.14, 0.09, 9)], {
          bob: 3,
          rate: 2,
        }),
        ...boxes.map(([y, t], k) =>
          sprite(
            art('snackBox', '#e8362e', '#7a1f1a', '#ffd23d'),
            46,
            dropIn(250, y, t, t + 0.26, 1, k % 2 ? 10 : -12),
            { sway: 2, phase: k / 3 },
          ),
        ),
        ...boxes.flatMap(([y, t], k) =>
          burst({
            at: [250, y + 10],
            t: t + 0.14,
            count: 3,
            key: 'sprinkle',
            colors: ['#7a4a2a', '#a8703a', '#ffd23d'],
            radius: 30,
            size: 14,
            seed: 60 + k,
          }),
        ),
        sprite(art('heart', INK.red), 26, popIn(56, 56, 0.78), { pulse: 0.15 }),
        sprite(art('star', INK.sun), 24, popIn(250, 44, 0.72, 1, 10), { spin: 0.15, pulse: 0.1 }),
        sprite(art('bang', INK.orange), 24, popIn(284, 70, 0.66, 1, 14)),
      ],
    };
  },
  // The ball leaves (80, 98) at 0.26, while the child swings from a turn of -16 at 0.2 to 14 at
  // 0.27. Its three arcs join in time, place and turn: down at x = 240 at 0.58, then two lower
  // bounces to 262 at 0.76. The dog's first hops end at x = 249 at 0.76, next to the ball. The
  // ball shrinks and fades from 0.78 to 0.82 while the dog swells to 1.12, and then the dog hops
  // towards the child.
  fetch_buddy: () => ({
    sky: ['#9ad8ff', '#e8f8ff'],
    inks: [INK.aqua, INK.green],
    extra:
      disc(262, 28, 14, '#ffd23d') +
      bgCloud(30, 30, 1.1, '#fff') +
      bgCloud(150, 46, 0.8, '#fff') +
      hills(132, '#8fd16a') +
      hills(152, '#5fb04a', 0.6) +
      box(280, 96, 6, 40, '#8a5a2b') +
      disc(283, 86, 18, '#3f9a3a') +
      disc(272, 96, 12, '#4fae48'),
    sprites: [
      sprite(art('cloud', '#fffaf2'), 56, still(330, 26), { slide: 400, phase: 0.3 }),
      sprite(
        kid,
        84,
        [
          [0, 56, 120],
          [0.1, 56, 120, 1, -12],
          [0.2, 56, 118, 1, -16],
          [0.27, 60, 118, 1.04, 14],
          [0.34, 56, 120, 1, 0],
          [0.8, 56, 120],
          [0.86, 56, 112, 1.06, 0, 1, 1.1],
          [0.92, 56, 120, 1, 0, 1, 0.9],
          [1, 56, 120],
        ],
        { bob: 2, rate: 2 },
      ),
      sprite(art('ball', '#ff5d6c', '#7a1f2a'), 24, [
        [0, 80, 98, 1, 0, 0],
        [0.24, 80, 98, 1, 0, 0],
        ...arc([0.26, 0.58], [80, 98], [240, 150], 96, 9, { turn: [0, 720] }),
        ...arc([0.58, 0.68], [240, 150], [258, 150], 22, 4, { turn: [720, 900] }),
        ...arc([0.68, 0.76], [258, 150], [262, 150], 8, 3, { turn: [900, 1000] }),
        [0.78, 262, 150, 1, 1000],
        [0.82, 262, 150, 0.4, 1000, 0],
        [1, 262, 150, 0.4, 1000, 0],
      ]),
      sprite(
        pup,
        62,
        [
          [0, 276, 136],
          [0.44, 276, 136],
          ...hops(276, 136, 15, 0.46, 0.1, 3, 1, 0, -9),
          [0.8, 249, 136, 1.12],
          ...hops(249, 136, 13, 0.82, 0.05, 3, 1, 0, -32),
        ],
        { sway: 4, rate: 3 },
      ),
      sprite(art('heart', INK.red), 22, popIn(150, 104, 0.9), { pulse: 0.2 }),
      sprite(art('sparkle', INK.sun), 16, popIn(262, 118, 0.62), { pulse: 0.3 }),
    ],
  }),
  // Cape and child are two sprites with rows at the same times and the same turn of 55 in flight;
  // at 0.45 the cape is 16 to the left of the child and 14 below. Change their times together, or
  // the cape comes loose. The cape is listed first so that the child covers it. The sparkles start
  // at 0.5 from (244, 60), close to where the child then is, about (243, 56).
  super_kid: () => ({
    sky: ['#1c1566', '#6a3fa0'],
    inks: [INK.violet, INK.pink],
    grain: 'rgba(255,255,255,0.08)',
    extra: dots(8, 30, '#ffffff', 0.9, [0.4, 1.2], [0, 110]) + disc(40, 36, 14, '#fff3b0') + skyline(),
    sprites: [
      sprite(art('focus', '#ffffff'), 300, [
        [0, 60, 130, 0.2, 0, 0],
        [0.04, 60, 130, 0.5, 0, 0.45],
        [0.3, 60, 130, 1.4, 0, 0],
        [1, 60, 130, 1.4, 0, 0],
      ]),
      ...(
        [
          [0.12, 20],
          [0.2, 80],
          [0.28, 140],
          [0.36, 195],
        ] as const
      ).map(([t, x]) => {
        // prettier-ignore
        const y = 170 - 0.4 * x;
        // The streaks sit on the line y = 170 - 0.4x, which climbs at about 22 degrees, hence the
        // turn of -22: x = 20 gives y = 162 and x = 195 gives 92. Each one is gone 0.2 after its
        // t, slipping back down the line as it fades.
        return sprite(art('streak', '#ffffff'), 54, [
          [0, x, y, 1, -22, 0],
          [t, x, y, 1, -22, 0],
          [t + 0.03, x, y, 1, -22, 0.9],
          [t + 0.2, x - 10, y + 6, 1, -22, 0],
          [1, x, y, 1, -22, 0],
        ]);
      }),
      sprite(
        art('cape', '#ee3b34', '#8a1a1a'),
        84,
        [
          [0, -58, 182, 1, 55],
          [0.45, 224, 72, 1, 55],
          [0.55, 232, 60, 1.12, 20],
          [0.65, 238, 66, 1, 8],
          [1, 238, 66, 1, 8],
        ],
        { sway: 7, rate: 2 },
      ),
      sprite(
        kid,
        84,
        [
          [0, -44, 172, 1, 55],
          [0.45, 240, 58, 1, 55],
          [0.55, 246, 54, 1.15, 10],
          [0.65, 244, 62, 1, 0],
          [1, 244, 62, 1, 0],
        ],
        { bob: 4 },
      ),
      ...burst({
        at: [244, 60],
        t: 0.5,
        count: 8,
        key: 'sparkle',
        colors: ['#ffd23d', '#ffffff', INK.pink],
        radius: 46,
        size: 16,
        seed: 71,
      }),
      sprite(art('bang', '#ffd23d'), 26, popIn(286, 30, 0.62, 1, 12)),
      sprite(art('cloud', '#8a7fd0'), 56, still(330, 150), { slide: 400 }),
      sprite(art('cloud', '#6a5fb8'), 44, still(330, 112), { slide: 400, phase: 0.55 }),
    ],
  }),
  // Dog and child take turns: the dog is up from 0.2 to 0.44, hides, and is back by 0.8, while the
  // child rises between 0.34 and 0.46, rocks through six rows and stays. Both are listed before
  // the sofas, which therefore cover them. The picture on the wall gets its outline after its
  // contents, so the line lies over their edges.
  sofa_peekaboo: () => ({
    inks: [INK.pink, INK.orange],
    extra:
      times(8, (i) => box(40 * i, 0, 20, 140, { fill: '#ffc4a6', op: 0.6 })).join('') +
      ground(140, '#c89a6a', '#8a6a3a') +
      box(118, 22, 64, 48, '#fff6e8', 3) +
      disc(150, 46, 12, '#ffd23d') +
      path('M119.5 62C132 52 142 56 152 60S172 52 180.5 58V68.5H119.5Z', '#7bc96a') +
      box(118, 22, 64, 48, { line: '#a8742a', w: 3 }, 3),
    // Behind their sofas they are small: no feet come out below.
    sprites: [
      sprite(
        pup,
        70,
        [
          [0, 62, 150, 0.5],
          [0.1, 62, 150, 0.5],
          [0.2, 62, 124, 1, -6],
          [0.26, 62, 124, 1, 6],
          [0.32, 62, 124, 1, -4],
          [0.44, 62, 124, 1, 0],
          [0.52, 62, 150, 0.5],
          [0.7, 62, 150, 0.5],
          [0.8, 62, 121, 1.05],
          [1, 62, 124],
        ],
        { sway: 3 },
      ),
      sprite(
        kid,
        84,
        [
          [0, 238, 148, 0.45],
          [0.34, 238, 148, 0.45],
          [0.46, 238, 120],
          [0.5, 238, 117, 1.05],
          ...times(6, (k): NoteKeyframe => [0.52 + 0.045 * k, 238, 120, 1, k % 2 ? 6 : -6]),
          [0.9, 238, 120],
          [1, 238, 120],
        ],
        { bob: 3 },
      ),
      sprite(art('sofa', '#7a4aa8', '#3a1a5a', '#a574d6'), 84, still(62, 148)),
      sprite(art('sofa', '#d0504a', '#6a1a1a', '#f08078'), 84, still(238, 148)),
      sprite(art('bang', INK.pink), 26, popIn(278, 84, 0.5, 1, 14)),
      ...(
        [
          [20, 100, 0.55],
          [150, 98, 0.8],
          [210, 98, 0.62],
        ] as const
      ).map(([x, y, t], k) =>
        // prettier-ignore
        sprite(art('heart', k % 2 ? INK.red : INK.pink), 20, floatUp(x, y, y - 50, t, t + 0.34, 1, 8)),
      ),
      ...(
        [
          [110, 100],
          [200, 110],
        ] as const
      ).map(([x, y], k) =>
        // prettier-ignore
        sprite(art('sparkle', INK.sun), 16, popIn(x, y, 0.84 + 0.05 * k), { pulse: 0.3, phase: k / 2 }),
      ),
    ],
  }),
  // The drawing works by timing alone: the crayon passes place k at 0.08 + 0.04 * k, and dot k
  // starts to show at that same moment. From 0.72 the dots shrink away and the sun pops in at (64,
  // 66), the centre of their circle.
  crayon_time: () => ({
    inks: [INK.sun, INK.aqua],
    extra:
      times(8, (i) => line(0, 28 + 20 * i, 300, 28 + 20 * i, '#bcd6f0', 1)).join('') +
      line(26, 0, 26, 180, '#ff9aa6', 1.4),
    sprites: [
      ...times(16, (k) => {
        const [x, y] = round(k);
        // Must match the crayon's row for the same k. For k = 15 it is 0.68, so the row at t +
        // 0.05 falls at 0.73, after the row at 0.72 that is written below it; normKf puts them in
        // order.
        const t = 0.08 + 0.04 * k;
        return sprite(art('dot', INK.orange), 30, [
          [0, x, y, 0, 0, 0],
          [t, x, y, 0, 0, 0],
          [t + 0.02, x, y, 1.3, 0, 1],
          [t + 0.05, x, y, 1, 0, 1],
          [0.72, x, y, 1, 0, 1],
          [0.76, x, y, 0.4, 0, 0],
          [1, x, y, 0.4, 0, 0],
        ]);
      }),
      sprite(art('crayon', '#3da5ff', '#1a5a9a', '#ffffff'), 46, [
        [0, 150, 220],
        [0.05, 49, 91],
        ...times(17, (k): NoteKeyframe => {
          // Seventeen rows for sixteen dots: k = 16 gives the first place again, at 0.72, so the
          // crayon closes the circle before it leaves.
          const [x, y] = round(k);
          // The offset puts the crayon's middle beside the dot rather than on it, and the turn
          // flips with each dot, as in scribbling.
          return [0.08 + 0.04 * k, x - 15, y + 12, 1, k % 2 ? 4 : -4];
        }),
        [0.76, 90, 110],
        [0.86, 200, 190, 1, 30],
        [1, 200, 190, 1, 30],
      ]),
      sprite(art('sun', INK.orange), 78, popIn(64, 66, 0.72, 1, 0, 0.16), { spin: 0.1, bob: 2 }),
      sprite(
        kid,
        84,
        [[0, 350, 118], [0.2, 350, 118], [0.34, 244, 118], ...hops(244, 118, 22, 0.72, 0.06, 4)], // prettier-ignore
        { bob: 2, rate: 2 },
      ),
      sprite(art('heart', INK.red), 22, popIn(214, 84, 0.78), { pulse: 0.2 }),
      sprite(art('sparkle', INK.pink), 18, popIn(284, 74, 0.82), { pulse: 0.3 }),
    ],
  }),
  // Child and umbrella share splashHops and splashJump, so they stay together until 0.66, when the
  // umbrella flies off. The splash and the two rings have their own times, 0.64 and 0.74, and must
  // be moved by hand if the landing moves. The phases of the rain drops step by 0.37 and wrap at 1
  // (0, 0.37, 0.74, 0.11), so neighbours do not fall in line.
  puddle_jump: () => ({
    sky: ['#8aa6c4', '#dbe6f0'],
    inks: [INK.federal, INK.aqua],
    extra:
      bgCloud(20, 18, 1.4, '#7a8aa0') +
      bgCloud(120, 10, 1.6, '#8896ab') +
      bgCloud(220, 20, 1.3, '#7a8aa0') +
      ground(150, '#7f8a99', '#5a6472'),
    sprites: [
      ...times(8, (k) =>
        sprite(art('drop', '#4f9af0'), 14, still(18 + 37 * k, -14), { drift: 210, phase: (k * 0.37) % 1 }),
      ),
      sprite(art('puddle', '#6aa8e8'), 70, still(236, 160)),
      sprite(
        art('umbrella', '#ff5d6c', '#7a1f2a', '#ffd23d'),
        62,
        [
          [0, -20, 70],
          ...splashHops.map((row) => held(row, 6)),
          ...splashJump.map((row) => held(row, 0)),
          ...arc([0.66, 0.9], [264, 88], [274, 24], 20, 6, { turn: [0, 40] }),
          [1, 274, 24, 1, 40],
        ],
        { sway: 8 },
      ),
      sprite(
        kid,
        84,
        [
          [0, -40, 124],
          ...splashHops,
          ...splashJump,
          [0.68, 240, 136, 1.1, 0, 1, 0.8],
          [0.74, 240, 132, 1, -8],
          [0.8, 240, 132, 1, 8],
          [0.86, 240, 132, 1, -5],
          [0.92, 240, 132, 1, 0],
          [1, 240, 132, 1, 0],
        ],
        { bob: 3 },
      ),
      ...burst({
        at: [240, 150],
        t: 0.64,
        count: 7,
        key: 'drop',
        colors: ['#6aa8e8', '#9ac8ff', '#ffffff'],
        radius: 40,
        size: 14,
        seed: 81,
      }),
      ripple(240, 156, 0.64, '#9ac8ff', 34, 3.2),
      ripple(240, 156, 0.74, '#9ac8ff', 34, 2.6),
      sprite(art('sparkle', INK.sun), 16, popIn(274, 120, 0.86), { pulse: 0.3 }),
    ],
  }),
};
