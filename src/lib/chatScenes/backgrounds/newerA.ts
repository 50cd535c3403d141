/*
 * Builds still background pictures, 390 wide and 844 high, as strings. Each exported function
 * takes no arguments and hands `page` two strings: the gradients, and the shapes that refer to
 * them by id, so an id must match in both. Shapes are joined from back to front, as later ones
 * cover earlier ones. Scattered details are drawn from generators with fixed seeds, often before
 * the page is put together, so the order of the draws shapes the picture as much as the numbers
 * do.
 */
import { pick, r1, type Rng, rng } from '#/art/kit';
import { box, disc, oval, path, poly, radial, stroke } from '#/art/svg';
import { band, between, fillAll, glow, lin, page } from '../canvas';
import { cumulusBg, hill, repeat, ridge, skyline, starDots } from '../scenery';

export function orvaneSky(): string {
  const pole = '#1a2140';
  // The post and both crossbars are centred on x 299.5, and the wires pass through (299, 502) and
  // (299, 524), at the height of the bars. Move them as one. The post runs on past the bottom
  // edge.
  return page(
    lin('sky', [[0, '#1d5ed0'], [0.32, '#3d8ff2'], [0.6, '#8fd1ff'], [0.82, '#ffdccb'], [1, '#ffb9a2']]) + // prettier-ignore
      radial('sun', [[0, '#ffffff', 0.9], [0.4, '#fff3d6', 0.35], [1, '#ffffff', 0]]), // prettier-ignore
    fillAll('url(#sky)') +
      disc(70, 140, 330, 'url(#sun)') +
      cumulusBg(110, 190, 250, '#ffffff', '#b5d3f7', 11) +
      cumulusBg(300, 300, 220, '#ffffff', '#b9d4f5', 12) +
      cumulusBg(90, 450, 300, '#fff8f2', '#f2c6c3', 13) +
      cumulusBg(320, 560, 260, '#fff4ee', '#f3bfb5', 14) +
      skyline(790, 21, '#33437a', '#ffe9a8', 0.28) +
      band(790, 60, '#232c52') +
      box(296, 480, 7, 380, pole) +
      box(278, 500, 43, 4, pole) +
      box(283, 522, 33, 3, pole) +
      path('M0 516Q150 558 299 502Q345 526 390 500M0 540Q150 582 299 524Q345 548 390 522', {
        line: pole,
        w: 1.4,
      }),
  );
}

export function cometNight(): string {
  // Two layers of stars give depth: 190 small white ones, then 24 larger warm ones. The haze goes
  // before the skyline, so it glows behind the buildings.
  return page(
    lin('sky', [[0, '#080a2c'], [0.38, '#2a1a6a'], [0.68, '#8a2f95'], [0.88, '#ff6f91'], [1, '#ffb88c']]) + // prettier-ignore
      glow('haze', '#ff9ec4', 0.5),
    fillAll('url(#sky)') +
      starDots(31, 190, 0, 640, '#ffffff', [0.5, 1.5]) +
      starDots(32, 24, 0, 500, '#ffe9b8', [1.2, 2.2]) +
      oval(195, 720, 260, 120, 'url(#haze)') +
      skyline(844, 41, '#150b33', '#ffd98a', 0.45) +
      band(817, 2, { fill: '#ff9ec4', op: 0.25 }),
  );
}

export function toriiMoon(): string {
  const gate = '#14091f';
  // Each mist band follows its own ridge and precedes the next layer; it starts fully clear at the
  // top, so no edge shows. The gate's pillars reach y 680, and the water, painted from 660, covers
  // their feet. The glints keep the moon's middle, x 195, and narrow from 140 wide at y 670 to 20
  // wide at y 805.
  return page(
    lin('sky', [[0, '#150b30'], [0.45, '#5d2a6c'], [0.72, '#e8704f'], [1, '#ffb36b']]) + // prettier-ignore
      glow('halo', '#ffcf8f', 0.55) +
      lin('moon', [[0, '#fff1c8'], [1, '#ffbf7a']]) + // prettier-ignore
      lin('far', [[0, '#7a3a73', 0], [1, '#ff9a8a', 0.5]]) + // prettier-ignore
      lin('near', [[0, '#4a2260', 0], [1, '#c76a8c', 0.45]]) + // prettier-ignore
      lin('water', [[0, '#3a1c52'], [1, '#12081f']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(51, 70, 0, 260, '#ffffff', [0.5, 1.3]) +
      disc(195, 300, 260, 'url(#halo)') +
      disc(195, 300, 118, 'url(#moon)') +
      disc(160, 268, 14, { fill: '#f0b074', op: 0.5 }) +
      disc(224, 330, 20, { fill: '#f0b074', op: 0.4 }) +
      disc(200, 262, 8, { fill: '#f0b074', op: 0.45 }) +
      ridge(500, 70, 52, '#7a3a73') +
      band(470, 120, 'url(#far)') +
      ridge(560, 60, 53, '#4a2260') +
      band(530, 120, 'url(#near)') +
      box(118, 360, 16, 320, gate) +
      box(256, 360, 16, 320, gate) +
      path('M72 352Q195 320 318 352L314 372Q195 340 76 372Z', gate) +
      box(100, 394, 190, 12, gate) +
      box(186, 360, 18, 36, gate) +
      band(660, 184, 'url(#water)') +
      repeat(16, (i) =>
        box(
          195 - (140 - 8 * i) / 2,
          670 + 9 * i,
          140 - 8 * i,
          2.2,
          { fill: '#ffd9a0', op: r1(0.55 - 0.03 * i) },
          1,
        ),
      ),
  );
}

/** A building's wall with windows that are lit at random. All walls and the reflections draw on one generator. */
function litWall(next: Rng, left: number, right: number, top: number, color: string): string {
  let windows = '';
  // Rows stop before the street, which is painted over the walls from y 690. With a top of 250,
  // they run from 266 to 684.
  for (let y = top + 16; y < 700; y += 22) {
    // The bound keeps a 7-wide window at least 5 away from the right edge. A wall from 120 to 190
    // gets columns at 128, 143, 158 and 173.
    for (let x = left + 8; x < right - 12; x += 15) {
      // A dark window uses one draw and a lit one needs more for its colour and opacity. Changing
      // the threshold therefore alters all the later windows, the walls that follow and the
      // reflections.
      if (next() >= 0.38) continue;
      const fill = pick(next, ['#ffd98a', '#ff9ec4', '#9fd8ff']);
      windows += box(x, y, 7, 10, { fill, op: r1(between(next, 0.35, 0.9)) });
    }
  }
  // The height is 844 whatever the top, so a wall always reaches the bottom of the picture.
  return box(left, top, right - left, 844, color) + windows;
}

export function neonRain(): string {
  const next = rng(61);
  // The order of these calls sets both the painting order and each wall's share of the random
  // numbers, so swapping two of them changes their windows as well.
  const walls =
    litWall(next, 120, 190, 250, '#151a3d') +
    litWall(next, 200, 270, 290, '#171c42') +
    litWall(next, 0, 120, 120, '#0f132f') +
    litWall(next, 270, 390, 90, '#0d1129');
  // This has to run after the walls, as it carries on with the same generator.
  const reflections = repeat(14, () => {
    const x = r1(between(next, 10, 380));
    const y = r1(between(next, 700, 830));
    const width = r1(between(next, 1.5, 3));
    const height = r1(between(next, 40, 120));
    return box(x, y, width, height, { fill: pick(next, ['#ff3d8b', '#38d9ff', '#ffd43b']), op: 0.18 });
  });
  // Each neon tube is a faint box 9 wide with a bright core 4 wide on the same centre line, such
  // as x 16.5 on the left.
  return page(
    lin('sky', [[0, '#080a1f'], [0.5, '#161344'], [1, '#2a1650']]) + // prettier-ignore
      glow('core', '#7a4cff', 0.45) +
      lin('street', [[0, '#1c1646'], [1, '#0a0820']]), // prettier-ignore
    fillAll('url(#sky)') +
      oval(195, 470, 150, 260, 'url(#core)') +
      walls +
      box(12, 300, 9, 190, { fill: '#ff3d8b', op: 0.2 }, 4) +
      box(14.5, 304, 4, 182, '#ff7fb3', 2) +
      box(352, 260, 9, 150, { fill: '#38d9ff', op: 0.2 }, 4) +
      box(354.5, 264, 4, 142, '#a5f0ff', 2) +
      band(690, 154, 'url(#street)') +
      reflections,
  );
}

export function matsuri(): string {
  const next = rng(74);
  const stalls = repeat(9, (i) => {
    // Stalls start about 44 apart with 6 of play either way, so two wide neighbours may overlap by
    // up to 8. They share one dark colour and simply merge.
    const x = 10 + 44 * i + between(next, -6, 6);
    const width = between(next, 28, 40);
    // The eaves fall between y 730 and 748, while every stall stands on y 770.
    const eaves = 770 - between(next, 22, 40);
    // The ridge is 22 above the eaves at half the width: x 10, width 30 and eaves 740 give (10,
    // 740), (25, 718) and (40, 740).
    const roof = [[r1(x), r1(eaves)], [r1(x + width / 2), r1(eaves - 22)], [r1(x + width), r1(eaves)]] as const; // prettier-ignore
    return (
      poly(roof, '#0a0518') +
      box(r1(x + 3), r1(eaves), r1(width - 6), r1(770 - eaves), '#0a0518') +
      box(r1(x + 8), r1(eaves + 6), r1(width - 16), 8, { fill: '#ffc86b', op: 0.8 })
    );
  });
  return page(
    lin('sky', [[0, '#050722'], [0.55, '#1a2468'], [1, '#3e2a74']]) + glow('fair', '#ffb86b', 0.5), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(71, 100, 0, 520, '#ffffff', [0.5, 1.4]) +
      oval(195, 800, 300, 150, 'url(#fair)') +
      hill(700, 24, 72, '#1a1038') +
      hill(760, 20, 73, '#0e0722', 3) +
      stalls +
      path('M0 36Q195 100 390 36M0 96Q195 150 390 96', { line: '#2b1a14', w: 1.4 }),
  );
}

/**
 * The seed and count fix the bed's pattern, and `top` only slides it up or down. Flowers fall at
 * most 40 below it.
 */
function flowerBed(top: number, seed: number, count: number): string {
  const next = rng(seed);
  return repeat(count, () => {
    const x = r1(between(next, 8, 382));
    const y = r1(between(next, top, top + 40));
    const radius = r1(between(next, 2, 3.4));
    return disc(x, y, radius, pick(next, ['#fff', '#ffd43b', '#ff8787', '#ffa8d8']));
  });
}

/**
 * All offsets grow with `s` except the trunk's corner size of 3. At scale 1 the crown ends 18
 * below `y` and the trunk 26 below, so 8 of the trunk shows.
 */
function roundTree(x: number, y: number, s: number): string {
  return (
    box(x - 4 * s, y, 8 * s, 26 * s, '#a9733f', 3) +
    disc(x, y - 4 * s, 22 * s, '#2f9e44') +
    disc(x - 7 * s, y - 10 * s, 10 * s, { fill: '#51cf66', op: 0.7 })
  );
}

export function toonHills(): string {
  // The beds sit between the hills in the sum, so a nearer hill can overlap flowers on the one
  // behind it. Moving a bed to the end would lift it in front of everything.
  return page(
    lin('sky', [[0, '#5dc8ff'], [1, '#d7f4ff']]), // prettier-ignore
    fillAll('url(#sky)') +
      hill(520, 44, 81, '#8ce99a', 1) +
      hill(580, 38, 82, '#69db7c') +
      flowerBed(590, 83, 14) +
      hill(660, 34, 84, '#51cf66') +
      flowerBed(670, 85, 18) +
      hill(740, 28, 86, '#40c057') +
      roundTree(60, 560, 1) +
      roundTree(330, 590, 1.2) +
      roundTree(250, 530, 0.8),
  );
}

export function pirateSeas(): string {
  const next = rng(91);
  const waves = repeat(26, () => {
    // A wave is three arcs of 16, so 48 wide; starting no later than 330 keeps it inside the
    // picture.
    const x = r1(between(next, 0, 330));
    const y = r1(between(next, 520, 840));
    return stroke(`M${x} ${y}q8 -7 16 0q8 7 16 0q8 -7 16 0`, '#ffffff', 1.6, {
      op: r1(between(next, 0.25, 0.6)),
    });
  });
  // The island's flat base lies on y 500, where the sea begins, and the palm's fronds all start at
  // the trunk's tip, (310, 432). Waves start at 520, clear of the horizon.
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

export function toonSpace(): string {
  // The last two hex digits are the alpha, about 13 percent, so the planet's shading shows through
  // the craters.
  const crater = '#00000022';
  // The stripes on the peach planet are fitted to its disc: at y 224 the disc spans about 36.5 to
  // 153.5, and the stripe runs from 40.5 to 149.5. Moving or resizing the planet means redrawing
  // them.
  return page(
    lin('sky', [[0, '#1b0b4f'], [0.6, '#4a1f9a'], [1, '#c43d9a']]) + // prettier-ignore
      radial('peach', [[0, '#ffd4a8'], [1, '#ff8e5e']]) + // prettier-ignore
      radial('cyan', [[0, '#b9f2ff'], [1, '#3bb2d6']]) + // prettier-ignore
      radial('lilac', [[0, '#e0d4ff'], [1, '#8f6cf0']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(101, 60, 0, 844, '#ffffff', [0.6, 1.8]) +
      disc(95, 250, 64, 'url(#peach)') +
      path('M40.5 224Q95 212 149.5 224M33 258Q95 248 157 258', { line: '#fff', w: 7, op: 0.25 }) +
      disc(318, 610, 82, 'url(#cyan)') +
      disc(292, 590, 12, crater) +
      disc(340, 632, 8, crater) +
      disc(324, 574, 6, crater) +
      disc(60, 700, 28, 'url(#lilac)'),
  );
}
