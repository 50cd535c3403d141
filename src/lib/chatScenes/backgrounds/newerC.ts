/*
 * Builds more page-sized SVG scenes, mostly evening and night skies with dark shapes in front.
 * Every function passes gradient definitions and then the shapes to page, and the order of joining
 * is the order of painting, far to near. Two drawings, the bird and the star, are kept as
 * constants around the origin so that at can place, shrink or mirror them.
 */
import { pick, r1, rng } from '#/art/kit';
import { at, box, disc, line, oval, path, poly, stroke } from '#/art/svg';
import { band, between, fillAll, glow, heartPath, lin, page } from '../canvas';
import { cumulusBg, hill, pines, repeat, roofs, skyline, starDots } from '../scenery';

export function loveMoon(): string {
  const next = rng(312);
  // Odd leaves go to the right tree and even ones to the left, 17 each. Both branches take one
  // draw for x, so each leaf uses four draws whichever side it is on.
  const leaves = repeat(34, (i) => {
    const x = r1(i % 2 ? between(next, 200, 290) : between(next, 90, 170));
    const y = r1(between(next, 500, 600));
    const scale = between(next, 0.6, 1.1);
    const fill = i % 2 ? '#ff6fa3' : '#ff9ec4';
    return at(x, y, { sx: scale }, path(heartPath, { fill, op: r1(between(next, 0.65, 1)) }));
  });
  // The crescent lies between two arcs joining 262 134 and 262 306. The radius 86 arc is a half
  // circle reaching left to x 176; the flatter radius 104 arc bulges the same way to about 216.5,
  // leaving a moon some 40 thick. The hill comes last and covers the feet of the trunks.
  return page(
    lin('sky', [[0, '#12062e'], [0.5, '#3a1560'], [1, '#8a3a86']]) + glow('moon', '#ffd9a0', 0.4), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(311, 70, 0, 520, '#ffffff', [0.5, 1.5]) +
      disc(270, 220, 200, 'url(#moon)') +
      path('M262 134A86 86 0 0 0 262 306A104 104 0 0 1 262 134Z', '#fff0d0') +
      at(110, 300, { sx: 3.4 }, path(heartPath, { fill: '#ff6f9f', op: 0.18 })) +
      stroke('M90 780C88 700 118 640 140 560M300 780C304 700 262 640 236 556', '#12071f', 12) +
      leaves +
      hill(740, 20, 313, '#12071f', 2),
  );
}

/**
 * Faces right, with the beak tip at x 26, the tail at -28 and the legs ending at y 18. The eye has
 * to follow the head, which would otherwise hide it.
 */
const LOVEBIRD =
  path('M-10-2L-28 6L-26-2Z', '#3a1530') +
  oval(0, 0, 15, 11, '#3a1530', -12) +
  disc(12, -8, 8, '#3a1530') +
  poly(
    [
      [19, -10],
      [26, -7],
      [19, -5],
    ],
    '#ffb347',
  ) + // prettier-ignore
  disc(14, -10, 1.5, '#fff') +
  box(-4, 9, 2, 9, '#3a1530') +
  box(3, 9, 2, 9, '#3a1530');

export function loveBirds(): string {
  // The wire's curve sinks half way to its control point, so it is lowest at 195 585, and the
  // birds are placed by that height. The second is mirrored by sx -1, with sy 1 keeping it
  // upright: beaks at 170 + 26 and 222 - 26 meet at x 196.
  return page(
    lin('sky', [[0, '#ff6f91'], [0.55, '#ff9a8a'], [1, '#ffcf94']]) + glow('sun', '#fff0c8', 0.7), // prettier-ignore
    fillAll('url(#sky)') +
      disc(195, 470, 260, 'url(#sun)') +
      disc(195, 470, 86, '#fff0c8') +
      cumulusBg(90, 300, 220, '#ffd9d0', '#f29aa8', 321) +
      cumulusBg(310, 380, 240, '#ffe3d2', '#f4a2a0', 322) +
      hill(660, 22, 323, '#c2456d', 2) +
      hill(730, 20, 324, '#8a2a56', 2) +
      path('M-10 560Q195 610 400 560', { line: '#3a1530', w: 2 }) +
      at(170, 585, {}, LOVEBIRD) +
      at(222, 586, { sx: -1, sy: 1 }, LOVEBIRD),
  );
}

export function ninjaVillage(): string {
  const dark = '#1d0a20';
  // The post starts at y 760, the top of the ground band, and shares its colour, so the two read
  // as one outline.
  return page(
    lin('sky', [[0, '#ff6a3d'], [0.45, '#ff9a5c'], [1, '#ffd08a']]) + glow('sun', '#fff2cf', 0.7), // prettier-ignore
    fillAll('url(#sky)') +
      disc(250, 300, 300, 'url(#sun)') +
      disc(250, 300, 110, '#fff2cf') +
      path('M-10 520L60 430L112 478L170 400L250 474L330 410L400 470V700H-10Z', { fill: '#a8365a', op: 0.8 }) +
      roofs(640, 331, '#5a1f4a', '#ffd27a') +
      roofs(710, 332, '#2b0f2e', '#ffbf5a') +
      band(760, 90, dark) +
      path('M300 760V520M284 540H316M290 560H310', { line: dark, w: 5 }),
  );
}

export function spiritForest(): string {
  // Fades out at both ends, so the bands between the rows of pines have no visible edge. The last
  // band has the colour of the nearest pines and starts at 789, one above their 790, so no seam
  // shows. The light shafts come last, to fall across the trees.
  const mist = (id: string, peak: number) =>
    lin(id, [[0, '#9fe8d4', 0], [0.5, '#9fe8d4', peak], [1, '#9fe8d4', 0]]); // prettier-ignore
  return page(
    lin('sky', [[0, '#0c3b3d'], [0.6, '#145a52'], [1, '#0a2a2a']]) + // prettier-ignore
      glow('moon', '#bff7e6', 0.5) +
      mist('far', 0.28) +
      mist('near', 0.32) +
      lin('shaft', [[0, '#d8fff1', 0.13], [1, '#d8fff1', 0]]), // prettier-ignore
    fillAll('url(#sky)') +
      disc(195, 260, 230, 'url(#moon)') +
      pines(560, 11, 280, 420, 341, '#0a2023') +
      band(470, 220, 'url(#far)') +
      pines(660, 9, 260, 420, 342, '#071619') +
      band(580, 200, 'url(#near)') +
      pines(790, 7, 300, 520, 343, '#04100f') +
      band(789, 55, '#04100f') +
      poly([[120, 0], [170, 0], [260, 800], [60, 800]], 'url(#shaft)') + // prettier-ignore
      poly([[250, 0], [280, 0], [380, 800], [260, 800]], 'url(#shaft)'), // prettier-ignore
  );
}

/** A star with its middle at the origin, 264 wide. */
const GREAT_STAR = 'M0-130L36-44L132-38L58 20L82 108L0 60L-82 108L-58 20L-132-38L-36-44Z';

/**
 * Both stars share the middle 195 330. The inner one, scaled by 0.708, is about 187 wide against
 * 264, which leaves the outer star as a border.
 */
export function magicGirl(): string {
  return page(
    lin('sky', [[0, '#d7a8ff'], [0.5, '#ffb3ec'], [1, '#ffe6f6']]) + glow('aura', '#ffffff', 0.8), // prettier-ignore
    fillAll('url(#sky)') +
      disc(195, 330, 360, 'url(#aura)') +
      at(195, 330, {}, path(GREAT_STAR, { fill: '#fff6a8', line: '#ffffff', w: 10, op: 0.95, round: true })) +
      at(195, 330, { sx: 0.708 }, path(GREAT_STAR, '#ffd0f0')) +
      disc(195, 330, 28, { fill: '#fff', op: 0.75 }) +
      stroke('M-10 470C60 420 120 420 195 462S340 500 400 480', '#ffffff', 8, { op: 0.5 }) +
      hill(760, 20, 351, '#d9a8ff', 2) +
      hill(800, 14, 352, '#b77cf0', 2),
  );
}

export function sunsetCrossing(): string {
  const iron = '#0e0618';
  // The ties stay centred on x 195, because each step moves the left edge by 7 and adds 14 to the
  // width. Their distance grows with the square of i, as if nearing the viewer: the last, i = 8,
  // starts at 836.4, is 7.6 high and so ends at 844.
  return page(
    lin('sky', [[0, '#3d2a7a'], [0.35, '#c04a8a'], [0.7, '#ff8a6a'], [1, '#ffd08a']]) + // prettier-ignore
      glow('sun', '#fff0c8', 0.7),
    fillAll('url(#sky)') +
      cumulusBg(110, 170, 260, '#ffd6b8', '#d9608a', 361) +
      cumulusBg(300, 270, 240, '#ffc1a0', '#b84a8a', 362) +
      cumulusBg(120, 380, 200, '#ff9a7a', '#8a3a8a', 363) +
      disc(195, 560, 230, 'url(#sun)') +
      disc(195, 570, 70, '#fff0c8') +
      skyline(650, 364, '#3a1c4e', '#ffd98a', 0.15) +
      band(650, 200, '#1c0f2e') +
      line(150, 844, 186, 650, '#5a3a6a', 3) +
      line(240, 844, 204, 650, '#5a3a6a', 3) +
      repeat(9, (i) => box(165 - 7 * i, r1(670 + 2.6 * i * i), 60 + 14 * i, r1(2 + 0.7 * i), '#3a2250')) +
      box(312, 520, 6, 320, iron) +
      box(280, 540, 70, 5, iron) +
      poly([[290, 545], [300, 545], [295, 553]], '#e8d2ff') + // prettier-ignore
      disc(286, 530, 9, '#2b0f1c') +
      disc(344, 530, 9, '#2b0f1c') +
      path('M-10 400C60 426 130 426 195 402S330 376 400 420M-10 420C60 446 130 446 195 422S330 396 400 440', { line: '#1a0c26', w: 1.4 }), // prettier-ignore
  );
}

export function hanabiNight(): string {
  // The crescent is a pale disc with a smaller, sky-dark disc over its upper right. That cover is
  // one flat colour, so it has to be matched again if the sky gradient changes.
  return page(
    lin('sky', [[0, '#060b2e'], [0.6, '#1a2570'], [1, '#6a3a8a']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(371, 90, 0, 520, '#ffffff', [0.5, 1.4]) +
      disc(70, 110, 34, '#fff4d0') +
      disc(82, 102, 30, '#0f1750') +
      roofs(700, 372, '#0a0f30', '#ffd27a') +
      roofs(770, 373, '#050820', '#ffbf5a') +
      band(800, 60, '#03061a') +
      path('M-10 640C60 674 130 674 195 640S330 590 400 650', { line: '#0a0f30', w: 1.4 }) +
      repeat(8, (i) => {
        const x = 20 + 52 * i;
        // The height comes from a sine, between 648 and 672, and not from the wire's path, so
        // reshaping the wire leaves the lanterns where they are.
        const y = r1(660 + 12 * Math.sin(1.3 * i));
        return disc(x, y, 6, { fill: '#ff7a5c', op: 0.9 }) + disc(x, y, 12, { fill: '#ff7a5c', op: 0.25 });
      }),
  );
}

export function rainbowSunny(): string {
  const next = rng(425);
  const flowers = repeat(16, () => {
    const x = r1(between(next, 10, 380));
    const y = r1(between(next, 760, 830));
    const radius = r1(between(next, 3, 5));
    return disc(x, y, radius, pick(next, ['#fff', '#ffe14d', '#ff8fab', '#b197fc']));
  });
  const colors = ['#ff4d4d', '#ff9f43', '#ffe14d', '#5fd36b', '#4dabf7', '#9775fa'];
  return page(
    lin('sky', [[0, '#5cc8ff'], [1, '#e2f6ff']]), // prettier-ignore
    fillAll('url(#sky)') +
      colors
        .map((color, i) => {
          // Radii fall by 22, the same as the line width, so the six bands touch without gaps,
          // from 330 for red to 220 for violet. The outer arch starts at x -135, off the sheet,
          // and the clouds and hills are painted over the feet.
          const radius = 330 - 22 * i;
          const arch = `M${195 - radius} 700A${radius} ${radius} 0 0 1 ${195 + radius} 700`;
          return path(arch, { line: color, w: 22, op: 0.92 });
        })
        .join('') +
      cumulusBg(70, 700, 200, '#ffffff', '#cfe9f7', 421) +
      cumulusBg(320, 700, 200, '#ffffff', '#cfe9f7', 422) +
      hill(740, 20, 423, '#7be08a', 2) +
      hill(790, 16, 424, '#53c46a', 2) +
      flowers,
  );
}
