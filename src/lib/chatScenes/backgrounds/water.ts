// Seas and ponds.
import { pick, r1, rng } from '#/art/kit';
import { at, box, disc, line, oval, path, poly, radial, stroke } from '#/art/svg';
import { band, between, fillAll, glow, lin, page } from '../canvas';
import { repeat, starDots } from '../scenery';

export function underSea(): string {
  const next = rng(91);
  // Each weed draws its place, height, colour and width in this order, so an added or dropped draw
  // rearranges all the weeds after it.
  const weed = repeat(9, () => {
    const x = r1(between(next, 0, 390));
    const height = between(next, 120, 260);
    const color = pick(next, ['#1b9e5a', '#2bc47a', '#0e7a4a']);
    const width = r1(between(next, 7, 12));
    const up = (share: number) => r1(844 - share * height);
    return stroke(`M${x} 844C${r1(x - 25)} ${up(0.3)} ${r1(x + 25)} ${up(0.6)} ${x} ${up(1)}`, color, width);
  });
  // Later shapes cover earlier ones: the sand hides the feet of the weeds, whose tips, between 584
  // and 724, clear its crest near 775. The shafts of light widen from 40 to 90 on the way down,
  // the first from 40–80 to 60–150.
  return page(
    lin('sea', [[0, '#27d0e8'], [0.45, '#0a7fc0'], [1, '#062a5e']]), // prettier-ignore
    fillAll('url(#sea)') +
      repeat(6, (i) =>
        poly([[40 + 70 * i, 0], [80 + 70 * i, 0], [150 + 60 * i, 844], [60 + 60 * i, 844]], { fill: '#ffffff', op: 0.06 }), // prettier-ignore
      ) +
      weed +
      path('M-10 854V800C50 786 90 802 140 792C180 784 200 774 236 775C290 776 330 792 400 780V854Z', '#e8c98a') +
      disc(70, 815, 7, '#ff8fab') +
      poly([[300, 812], [306, 800], [312, 812]], '#ffb703'), // prettier-ignore
  );
}

/**
 * A gradient's id has to be unique only within its own page, so 'sea' can come back in other
 * pictures. It must not be g, or g with digits: sprites use those names once a scene is flattened.
 */
export function jellyDrift(): string {
  return page(
    lin('sea', [[0, '#26104f'], [0.6, '#12072e'], [1, '#05020f']]), // prettier-ignore
    fillAll('url(#sea)') + starDots(171, 70, 0, 844, '#9ad8ff', [0.6, 1.8]),
  );
}

/**
 * The arc takes the long way round, which leaves a notch 12 wide at the rim, open to the right
 * until the pad is turned. The veins start at the origin, the tip of that notch.
 */
const LILY_PAD =
  path('M0 0L22-6A24 24 0 1 0 22 6Z', '#2d9d63') + stroke('M0 0L-14-10M0 0L-18 4M0 0L-6 16', '#237a4d', 1.4);

/**
 * The petals reach from 20 above the origin to 2 below it, so turning them opens a fan from a
 * common foot. The upright petal comes last and covers the place where they meet.
 */
const LOTUS =
  [-40, -15, 15, 40].map((turn) => at(0, 0, { turn }, oval(0, -9, 5, 11, '#ffafcc'))).join('') +
  oval(0, -10, 5, 12, '#ffc8dd');

/**
 * Nothing is drawn at random here. The blossoms at (310, 115) and (335, 632) belong to the pads at
 * (300, 120) and (340, 640): move a pad and its blossom has to be moved by hand.
 */
export function koiPond(): string {
  return page(
    radial('w', [[0, '#1a7a7f'], [1, '#0a3336']]), // prettier-ignore
    fillAll('url(#w)') +
      oval(-20, 120, 80, 60, '#51606b') +
      oval(410, 420, 70, 90, '#5d6d78') +
      oval(30, 800, 100, 60, '#4a5863') +
      at(300, 120, { sx: 1.6, turn: 20 }, LILY_PAD) +
      at(80, 330, { sx: 1.2, turn: -60 }, LILY_PAD) +
      at(340, 640, { sx: 1.4, turn: 150 }, LILY_PAD) +
      at(150, 760, { sx: 1.1, turn: 80 }, LILY_PAD) +
      at(230, 470, { sx: 0.8, turn: 200 }, LILY_PAD) +
      at(310, 115, {}, LOTUS) +
      at(335, 632, {}, LOTUS),
  );
}

export function toadPond(): string {
  // Each pad is x, y and half its width; its half height is 0.3 of that, so 58 gives 17.4. The two
  // small discs further down sit on the third and fourth pads and don't follow them.
  const pads = [[90, 560, 58], [250, 640, 66], [330, 520, 44], [70, 760, 70], [200, 740, 50]] as const; // prettier-ignore
  const reeds = [[14, 700], [30, 660], [372, 720], [352, 680]] as const; // prettier-ignore
  return page(
    lin('sky', [[0, '#061a2a'], [1, '#14405a']]) + // prettier-ignore
      glow('moon', '#fff3b0', 0.5) +
      lin('water', [[0, '#14506a'], [1, '#062a3a']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(621, 40, 0, 330, '#ffffff', [0.4, 1.2]) +
      disc(290, 130, 40, '#fff3b0') +
      disc(290, 130, 80, 'url(#moon)') +
      band(380, 464, 'url(#water)') +
      oval(290, 440, 30, 6, { fill: '#fff3b0', op: 0.35 }) +
      oval(290, 470, 20, 4, { fill: '#fff3b0', op: 0.2 }) +
      repeat(10, (i) =>
        path(`M${(83 * i) % 390} ${420 + 38 * i}q20 -6 40 0`, { line: '#7fd0e0', w: 1.5, op: 0.3 }),
      ) +
      pads
        .map(
          ([x, y, r]) =>
            oval(x, y, r, 0.3 * r, '#2f9a4a') + line(x, y, x + 0.9 * r, y - 0.08 * r, '#0a2a3a', 2),
        )
        .join('') +
      disc(330, 513, 9, '#ff9ad5') +
      disc(72, 750, 10, '#ffffff') +
      reeds
        .map(([x, top]) => {
          // The bends sit a third of the way from either end: a top of 700 gives 50, so they lie
          // at 800 and 750, 4 to the left and 4 to the right. The foot at 850 is below the canvas
          // and out of sight.
          const third = (850 - top) / 3;
          const stem = `M${x} 850C${x - 4} ${r1(850 - third)} ${x + 4} ${r1(top + third)} ${x} ${top}`;
          return path(stem, { line: '#1f6a3a', w: 5 }) + oval(x, top - 10, 5, 16, '#6a4a2a');
        })
        .join(''),
  );
}

export function pirateSeas(): string {
  const next = rng(91);
  // A wave is three arcs of 16, so 48 wide: starting at 330 at the latest, it ends by 378, inside
  // the canvas. The lowest y of 520 keeps the crests below the horizon at 500.
  const waves = repeat(26, () => {
    const x = r1(between(next, 0, 330));
    const y = r1(between(next, 520, 840));
    return stroke(`M${x} ${y}q8 -7 16 0q8 7 16 0q8 -7 16 0`, '#ffffff', 1.6, {
      op: r1(between(next, 0.25, 0.6)),
    });
  });
  return page(
    lin('sky', [[0, '#51c4ff'], [1, '#d6f6ff']]) + lin('sea', [[0, '#31b6ee'], [1, '#0a62b8']]), // prettier-ignore
    fillAll('url(#sky)') +
      disc(310, 140, 46, '#ffe066') +
      disc(310, 140, 64, { fill: '#ffe066', op: 0.25 }) +
      path('M230 500C254 482 278 472 302 472S350 482 372 500Z', '#f4d58d') +
      stroke('M300 480C298 462 300 446 310 432', '#8a5a2b', 5) +
      stroke(
        'M310 432C296 424 284 428 276 440M310 432C316 418 328 412 340 412M310 432C322 426 336 426 346 432M310 432C322 432 332 440 336 452',
        '#2f9e44',
        5,
      ) + // prettier-ignore
      band(500, 344, 'url(#sea)') +
      waves,
  );
}

export function oceanSunset(): string {
  // The width is the full breadth, but the height is a radius: 340 and 26 paint an oval 340 by 52,
  // with a paler one inside it, 4 higher.
  const streak = (x: number, y: number, width: number, height: number, color: string) =>
    oval(x, y, width / 2, height, { fill: color, op: 0.55 }) +
    oval(x, y - 4, width / 2.4, height * 0.6, { fill: '#fff3d9', op: 0.28 });
  // The sea has to come after the sun and the dark shapes on the horizon: it starts at 562 and
  // hides the sun's lower part, which would reach down to 596.
  return page(
    lin('sky', [[0, '#16123f'], [0.28, '#5c2d7c'], [0.5, '#e0587a'], [0.68, '#ff9a5c'], [0.78, '#ffd9a0']]) + // prettier-ignore
      radial('dusk', [[0, '#ffb870', 0.8], [0.4, '#ff8a5c', 0.3], [1, '#ff8a5c', 0]]) + // prettier-ignore
      radial('sun', [[0, '#ffffff'], [0.6, '#fff0c8'], [1, '#ffd18a']]) + // prettier-ignore
      lin('sea', [[0, '#e8845e'], [0.12, '#7a3b6b'], [0.5, '#2a1a4a'], [1, '#0d0822']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(121, 24, 0, 230, '#ffffff', [0.4, 1.1]) +
      disc(195, 548, 300, 'url(#dusk)') +
      streak(80, 300, 340, 26, '#ff8aa0') +
      streak(330, 360, 300, 22, '#ffb27a') +
      streak(150, 430, 380, 20, '#ff7a85') +
      streak(310, 480, 300, 16, '#ffd08a') +
      disc(195, 548, 48, 'url(#sun)') +
      path(
        'M-10 566V556C20 550 60 552 90 556S130 562 150 566ZM260 566C284 562 306 558 330 554S380 550 400 552V566Z',
        { fill: '#2a1038', op: 0.85 },
      ) + // prettier-ignore
      band(562, 282, 'url(#sea)') +
      repeat(34, (i) => {
        // The sun's reflection widens and fades towards the viewer: the first bar is 48 wide at
        // opacity 0.55, the last, with i at 33, 219.6 wide at 0.088. The floor of 0.05 would take
        // over from i = 36, should the loop grow.
        const half = 24 + 2.6 * i;
        const paint = { fill: '#ffd9a0', op: r1(Math.max(0.05, 0.55 - 0.014 * i)) };
        return box(r1(195 - half), r1(566 + 8.2 * i), r1(2 * half), r1(1.2 + 0.05 * i), paint, 1);
      }),
  );
}
