// Clouds, stars and what flies.
import { r1, rng } from '#/art/kit';
import { box, disc, line, oval, path, poly, radial, stroke } from '#/art/svg';
import { band, between, fillAll, glow, lin, page } from '../canvas';
import { cumulusBg, hill, pines, repeat, skyline, starDots } from '../scenery';

export function cloudNine(): string {
  // Each entry is x, y and radius. Neighbouring discs overlap and together reach from -30 to 440,
  // so the bank has no break across the width; the overlaps look denser because the white is
  // slightly transparent.
  const bank = [[40, 820, 70], [140, 800, 80], [260, 830, 90], [370, 800, 70]] as const; // prettier-ignore
  return page(
    lin('sky', [[0, '#3d9bff'], [0.55, '#8fcaff'], [1, '#e6f4ff']]) + // prettier-ignore
      radial('sun', [[0, '#fff7c2'], [0.35, '#ffe066', 0.9], [1, '#ffe066', 0]]), // prettier-ignore
    fillAll('url(#sky)') +
      disc(330, 100, 140, 'url(#sun)') +
      disc(330, 100, 44, '#fff3a3') +
      bank.map(([x, y, r]) => disc(x, y, r, { fill: '#ffffff', op: 0.9 })).join(''),
  );
}

export function orvaneSky(): string {
  // Shared by the post, its two crossbars and the wires, so they read as one silhouette. The wires
  // pass x 299 at y 502 and 524, which is inside the crossbars drawn at 500 and 522; moving the
  // post means editing the path as well.
  const pole = '#1a2140';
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

export function toonSkyHop(): string {
  // x and y are the top left corner of the wall. The roof overhangs it by 6 on both sides and
  // peaks 24 above it, and the door ends on the wall's lower edge at y + 30. For cottage(40, 722)
  // the peak is at (61, 698) and the foot at 752.
  const cottage = (x: number, y: number) =>
    box(x, y, 42, 30, '#fffaf0') +
    poly(
      [
        [x - 6, y + 2],
        [x + 21, y - 24],
        [x + 48, y + 2],
      ],
      '#ff7a6a',
    ) + // prettier-ignore
    box(x + 16, y + 12, 10, 18, '#8a5a2b');
  // The trunk ends 6 below the given y, so tree(150, 760) stands on 766. The crown is painted
  // second and covers the top 6 units of the trunk.
  const tree = (x: number, y: number) =>
    box(x - 2, y - 14, 4, 20, '#8a5a2b') + disc(x, y - 22, 14, '#3fa84a');
  return page(
    lin('sky', [[0, '#3fb0ff'], [0.6, '#a8e2ff'], [1, '#e6f8ff']]) + glow('sun', '#fff6a0', 0.8), // prettier-ignore
    fillAll('url(#sky)') +
      disc(318, 120, 150, 'url(#sun)') +
      disc(318, 120, 46, '#ffe14d') +
      cumulusBg(70, 250, 220, '#ffffff', '#cfe9f7', 501) +
      cumulusBg(310, 430, 240, '#ffffff', '#cfe9f7', 502) +
      cumulusBg(90, 590, 260, '#ffffff', '#cfe9f7', 503) +
      hill(730, 24, 504, '#7be08a', 2) +
      hill(780, 18, 505, '#53c46a', 2) +
      cottage(40, 722) +
      cottage(300, 738) +
      tree(150, 760) +
      tree(232, 770),
  );
}

/**
 * The dotted trail is the last thing painted, so it crosses in front of the clouds. Its S segment
 * mirrors the previous control point, (150, 720) about (230, 640) to (310, 560), which keeps the
 * bend smooth where the two curves meet.
 */
export function gadgetSky(): string {
  return page(
    lin('sky', [[0, '#3fb5ff'], [0.6, '#9fe0ff'], [1, '#e6f8ff']]) + glow('sun', '#ffffff', 0.85), // prettier-ignore
    fillAll('url(#sky)') +
      disc(300, 150, 200, 'url(#sun)') +
      cumulusBg(100, 160, 240, '#ffffff', '#b5dcf5', 411) +
      cumulusBg(300, 330, 230, '#ffffff', '#b5dcf5', 412) +
      cumulusBg(90, 520, 250, '#ffffff', '#b5dcf5', 413) +
      cumulusBg(320, 690, 260, '#ffffff', '#b5dcf5', 414) +
      stroke('M0 700C60 740 150 720 230 640S320 440 400 420', '#ffffff', 3, { op: 0.8, dash: '2 12' }),
  );
}

/** Discs of faint white, scattered from one generator. */
function softDiscs(
  seed: number,
  count: number,
  bottom: number,
  radius: readonly [number, number],
  opacity: readonly [number, number],
): string {
  // One generator serves the whole call, so the discs depend on the seed and on how many draws
  // came before them. Raising the count adds discs at the end and leaves the earlier ones where
  // they were.
  const next = rng(seed);
  return repeat(count, () => {
    // The draws must stay in this order: x, y, radius, opacity. Adding, dropping or swapping one
    // changes the discs that follow.
    const x = r1(between(next, 0, 390));
    const y = r1(between(next, 0, bottom));
    // The range is typed as a pair, not as a plain array, because TypeScript has to know that the
    // spread fills exactly the two remaining parameters.
    const r = r1(between(next, ...radius));
    return disc(x, y, r, { fill: '#ffffff', op: r1(between(next, ...opacity)) });
  });
}

export function snackSky(): string {
  return page(
    lin('sky', [[0, '#6fd0ff'], [0.55, '#ffd0f0'], [1, '#fff0d8']]), // prettier-ignore
    fillAll('url(#sky)') +
      softDiscs(551, 26, 844, [6, 22], [0.12, 0.28]) +
      cumulusBg(80, 180, 190, '#ffffff', '#cfe9f7', 552) +
      cumulusBg(310, 420, 210, '#ffffff', '#f6d6ea', 553) +
      cumulusBg(100, 640, 230, '#ffffff', '#cfe9f7', 554) +
      hill(770, 18, 555, '#8fdc7a', 2),
  );
}

/**
 * Disc centres go down to y 700 and radii up to 44, so some discs may reach past the edge of the
 * table at 690. The table is painted after them and hides those parts; its planks, edge line and
 * plate then go on top.
 */
export function dorayakiRain(): string {
  return page(
    lin('sky', [[0, '#ffe58a'], [0.5, '#ffc978'], [1, '#ff9f66']]), // prettier-ignore
    fillAll('url(#sky)') +
      softDiscs(511, 22, 700, [14, 44], [0.1, 0.22]) +
      band(690, 154, '#c98a4a') +
      repeat(6, (i) => line(0, 705 + 28 * i, 390, 705 + 28 * i, '#a8683a', 2, { op: 0.7 })) +
      line(0, 690, 390, 690, '#8a5a2a', 4) +
      oval(195, 700, 130, 18, { fill: '#fff6e8', line: '#d9b98a', w: 3 }),
  );
}

/**
 * Two star layers use different seeds: 190 small white ones, then 24 larger warm ones. The haze
 * comes before the skyline, so it glows behind the buildings and not over them.
 */
export function cometNight(): string {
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

export function starryNight(): string {
  const next = rng(71);
  // Inside this function the name stands for a string of ovals and shadows the imported band
  // helper, so the helper cannot be called here without renaming one of them.
  const band = repeat(9, (i) => {
    const x = r1(between(next, 60, 330));
    const rx = r1(between(next, 90, 150));
    const ry = r1(between(next, 40, 70));
    // The ovals are stacked upright, from y 80 to 520 in steps of 55, and the group turn then
    // leans the stack to the left at the top: the point (195, 80) ends up near (57, 123). Each
    // oval is very faint, so brightness builds up where several overlap.
    return `<g transform="rotate(-35 195 320)">${oval(x, 80 + 55 * i, rx, ry, 'url(#mw)')}</g>`;
  });
  return page(
    lin('sky', [[0, '#070b1f'], [0.6, '#16244f'], [1, '#2d3f7a']]) + // prettier-ignore
      radial('mw', [[0, '#c9d6ff', 0.16], [1, '#c9d6ff', 0]]), // prettier-ignore
    fillAll('url(#sky)') +
      band +
      starDots(72, 90, 0, 640, '#ffffff', [0.5, 1.4]) +
      path('M-10 854V640L60 560L110 610L180 520L250 600L300 560L400 630V854Z', '#141d3d') +
      path('M-10 854V700L80 640L150 690L230 630L320 690L400 660V854Z', '#0a0f24'),
  );
}

export function northernLights(): string {
  // The snow is painted before both rows of pines, so the trees stand in front of it. The narrow
  // strip along its top is a darker edge on the same box.
  return page(
    lin('sky', [[0, '#010a10'], [0.6, '#062a33'], [1, '#0b3d3a']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(81, 60, 0, 520, '#ffffff', [0.5, 1.3]) +
      box(0, 720, 390, 130, '#e8f4f2') +
      box(0, 720, 390, 10, '#bfe3de') +
      pines(740, 14, 90, 170, 82, '#031a1a', '#dff3ef') +
      pines(770, 10, 60, 100, 83, '#021212'),
  );
}

/**
 * Layers go from far to near, and each one is darker than the one behind it: hill, hill, then the
 * flat ground from 790 down.
 */
export function lanternNight(): string {
  return page(
    lin('sky', [[0, '#140f38'], [0.55, '#3b2466'], [0.85, '#a3456b'], [1, '#e9806e']]) + // prettier-ignore
      radial('moon', [[0, '#fff6d8'], [0.6, '#fff6d8', 0.35], [1, '#fff6d8', 0]]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(61, 45, 0, 420, '#ffffff') +
      disc(300, 150, 90, 'url(#moon)') +
      disc(300, 150, 34, '#fff3cf') +
      hill(690, 60, 62, '#241545', 2) +
      hill(740, 34, 63, '#170d30', 3) +
      box(0, 790, 390, 60, '#0e0822'),
  );
}
