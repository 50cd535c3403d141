// Indoors and at parties.
import { r1 } from '#/art/kit';
import { S } from '#/art/motifs';
import { at, box, disc, line, path, poly, stroke } from '#/art/svg';
import { band, fillAll, glow, lin, page } from '../canvas';
import { rayFan, repeat, skyline, starDots } from '../scenery';

/**
 * The four beams index this list directly and the floor tiles take a remainder of 4, so both uses
 * depend on its length.
 */
const LIGHTS = ['#ff4fd8', '#4fd8ff', '#ffe14f', '#9d4fff'];

export function discoNight(): string {
  const beams = [-60, -25, 20, 55].map((degrees, i) => {
    // The foot of a beam lies 900 times the sine of its angle from the middle: for -60 degrees
    // that is 195 - 779.4 = -584.4, far off the left side.
    const x = 195 + 900 * Math.sin((degrees * Math.PI) / 180);
    return poly([[195, 95], [r1(x - 40), 900], [r1(x + 40), 900]], { fill: LIGHTS[i], op: 0.1 }); // prettier-ignore
  });
  const spread = (row: number) => 1 + 0.35 * row;
  // Rows deepen towards the viewer, with edges at 620, 649, 696, 761, 844 and 945. Neighbouring
  // tiles take their shared corners from the same formulas, so they join up.
  const top = (row: number) => 620 + 9 * row * row + 20 * row;
  const floor = repeat(5, (j) =>
    repeat(9, (column) => {
      const k = column - 4;
      const corner = (side: number, row: number) => [r1(195 + 46 * side * spread(row)), top(row)] as const;
      // k starts at -4 and a JavaScript remainder keeps its sign, so 8 is added to hold the index
      // at 0 or above. As a multiple of 4 it shifts no colour.
      const fill = LIGHTS[(j + k + 8) % 4];
      return poly([corner(k, j), corner(k + 1, j), corner(k + 1, j + 1), corner(k, j + 1)], {
        fill,
        op: (j + k) % 2 ? 0.55 : 0.2,
      });
    }),
  );
  return page(
    lin('bg', [[0, '#12001f'], [0.7, '#3d0066'], [1, '#22003f']]), // prettier-ignore
    fillAll('url(#bg)') + beams.join('') + floor + box(193, 0, 4, 50, '#b8c0d8'),
  );
}

export function partyTime(): string {
  return page('', fillAll('#ffd95a') + rayFan(18, 195, 420, 900, 0.5, '#fff6d6'));
}

export function monsterParty(): string {
  const colors = ['#ff5d8f', '#ffd84d', '#4cc9f0', '#7dffa0', '#b388ff'];
  return page(
    lin('sky', [[0, '#26114d'], [1, '#5b2a9a']]) + glow('spot', '#ffffff', 0.25), // prettier-ignore
    fillAll('url(#sky)') +
      repeat(9, (i) => box(48 * i - 10, 0, 24, 844, { fill: '#fff', op: 0.04 })) +
      path('M-10 40Q195 110 400 40', { line: '#ffffff', w: 2 }) +
      repeat(9, (i) => {
        const t = i / 8;
        const x = r1(-10 + 410 * t);
        const y = r1(40 + 70 * (1 - (2 * t - 1) ** 2));
        // Nine flags run through the five colours once and then reuse the first four; the 5 has to
        // follow the length of the list.
        return poly([[x - 14, y], [x + 14, y], [x, y + 30]], colors[i % 5]!); // prettier-ignore
      }) +
      disc(195, 560, 260, 'url(#spot)') +
      band(720, 130, '#240f44') +
      line(0, 722, 390, 722, '#ff5d8f', 3, { op: 0.7 }),
  );
}

export function lofiBeats(): string {
  const frame = '#1c1030';
  // The clip path repeats the rectangle of the window pane, so the skyline cannot spill onto the
  // wall. Move the window and the clip, the dusk box and the outline must all move together. The
  // frame is painted after the view, and the pot after the leaves, whose stems start at y 632,
  // just under its rim at 630.
  return page(
    lin('wall', [[0, '#2d1b4e'], [1, '#5e3a75']]) + // prettier-ignore
      lin('dusk', [
        [0, '#1b1f4a'],
        [1, '#ff8a8a'],
      ]) + // prettier-ignore
      `<clipPath id="pane">${box(55, 90, 280, 330, '#fff', 10)}</clipPath>`,
    fillAll('url(#wall)') +
      box(55, 90, 280, 330, 'url(#dusk)', 10) +
      disc(260, 160, 30, '#ffe8b0') +
      `<g clip-path="url(#pane)">${skyline(420, 221, '#241838', '#ffd27a', 0.2)}</g>` +
      box(55, 90, 280, 330, { line: frame, w: 12 }, 10) +
      box(189, 90, 12, 330, frame) +
      box(55, 250, 280, 10, frame) +
      box(0, 690, 390, 160, '#241634') +
      box(0, 680, 390, 14, '#4b2e63') +
      stroke('M60 632C58 600 40 580 22 572M60 632C60 596 62 570 74 546M60 632C66 606 84 592 102 590', '#3fa66b', 7) +
      poly([[40, 630], [80, 630], [90, 680], [30, 680]], '#c4704f'), // prettier-ignore
  );
}

/**
 * The remainder folds the whole part of each star's cx into 80 to 309, between the window's sides
 * at 60 and 330, and leaves the decimals alone: 345.6 becomes 195.6.
 */
export function sleepyKitty(): string {
  // The stars of a whole sky, gathered behind the window.
  const stars = starDots(241, 20, 140, 440, '#ffffff').replace(
    /cx="(\d+)/g,
    (_, x: string) => `cx="${80 + (Number(x) % 230)}`,
  );
  // The moon is a crescent because a dark disc, shifted 14 right and 10 up, is painted over the
  // light one.
  return page(
    lin('wall', [[0, '#23253a'], [1, '#3d405b']]) + lin('night', [[0, '#0b1a3a'], [1, '#2f4a8a']]), // prettier-ignore
    fillAll('url(#wall)') +
      box(60, 120, 270, 360, 'url(#night)', 135) +
      stars +
      disc(250, 220, 36, '#fff1c1') +
      disc(264, 210, 32, '#1a2a55') +
      box(60, 120, 270, 360, { line: '#1b1c2c', w: 12 }, 135) +
      box(0, 500, 390, 350, '#2b2338') +
      box(30, 478, 330, 22, '#8d6e63', 6) +
      at(180, 452, { sx: 4.2 }, S.catSleep('#1b1c2c', '#f2c6de')) +
      stroke('M321 440C334 438 336 462 324 464', '#e07a5f', 4) +
      path('M288 430H320L324 478H284Z', { fill: '#e07a5f', line: '#e07a5f', w: 2, round: true }) +
      repeat(6, (i) => box(20 + 60 * i, 540 + 110 * (i % 2), 40, 8, { fill: '#3b3150', op: 0.6 }, 4)),
  );
}

export function lavaLamp(): string {
  return page(lin('bg', [[0, '#2b0a3d'], [0.55, '#7b1e7a'], [1, '#ff6a3d']]), fillAll('url(#bg)')); // prettier-ignore
}

export function bubblegum(): string {
  return page(
    lin('bg', [[0, '#ffc8f0'], [0.5, '#e6d6ff'], [1, '#c6e2ff']], 1, 1), // prettier-ignore
    fillAll('url(#bg)') +
      disc(60, 160, 120, { fill: '#ffffff', op: 0.25 }) +
      disc(340, 640, 150, { fill: '#ffffff', op: 0.2 }),
  );
}
