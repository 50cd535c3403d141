// Those that lie only behind one scene each and are made of little.
import { S } from '#/art/motifs';
import { at, box, disc, oval, path, poly, radial, stroke } from '#/art/svg';
import { fillAll, lin, page } from '../canvas';
import { hill, pines, repeat, skyline, starDots } from '../scenery';

export function cupidClouds(): string {
  const cloud = (x: number, y: number, scale: number, fill: string, op = 1) => {
    const puffs =
      disc(-30, 6, 22, fill) + disc(0, -8, 30, fill) + disc(32, 4, 24, fill) + box(-52, 4, 106, 26, fill, 13);
    return `<g opacity="${op}">${at(x, y, { sx: scale }, puffs)}</g>`;
  };
  return page(
    lin('sky', [[0, '#a9b8ff'], [0.5, '#d9c7ff'], [1, '#ffd6ec']]), // prettier-ignore
    fillAll('url(#sky)') +
      cloud(60, 180, 1.2, '#ffffff', 0.55) +
      cloud(330, 330, 1, '#ffffff', 0.45) +
      cloud(40, 780, 2.2, '#fff0f8') +
      cloud(250, 820, 2.6, '#ffffff') +
      cloud(380, 740, 1.6, '#fff0f8'),
  );
}

export function candyHearts(): string {
  const stripes = repeat(50, (i) => {
    const x = 34 * (i - 20);
    const stripe = box(x, -200, 15, 1300, { fill: '#ffffff', op: 0.45 });
    return `<g transform="rotate(28 ${x} 0)">${stripe}</g>`;
  });
  return page('', fillAll('#ffd1e3') + stripes);
}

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

export function northernLights(): string {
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

export function cloudNine(): string {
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

export function jellyDrift(): string {
  return page(
    lin('sea', [[0, '#26104f'], [0.6, '#12072e'], [1, '#05020f']]), // prettier-ignore
    fillAll('url(#sea)') + starDots(171, 70, 0, 844, '#9ad8ff', [0.6, 1.8]),
  );
}

export function orbit(): string {
  return page(
    lin('sky', [[0, '#05060f'], [1, '#141a44']]) + // prettier-ignore
      radial('near', [[0, '#ffb86b'], [0.7, '#ff6b6b'], [1, '#7a1f5c']]) + // prettier-ignore
      radial('far', [[0, '#7fe7ff'], [1, '#3a3f9a']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(191, 110, 0, 844, '#ffffff', [0.4, 1.4]) +
      disc(195, 300, 70, 'url(#near)') +
      oval(195, 300, 130, 26, { line: '#ffd6a5', w: 5, op: 0.7 }, -12) +
      disc(40, 780, 150, { fill: 'url(#far)', op: 0.9 }),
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

export function hacker(): string {
  return page(
    radial('bg', [[0, '#062612'], [1, '#010502']]), // prettier-ignore
    fillAll('url(#bg)') + starDots(201, 60, 0, 844, '#1aff5a', [0.5, 1.1]),
  );
}

export function lofiBeats(): string {
  const frame = '#1c1030';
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

export function sleepyKitty(): string {
  // The stars of a whole sky, gathered behind the window.
  const stars = starDots(241, 20, 140, 440, '#ffffff').replace(
    /cx="(\d+)/g,
    (_, x: string) => `cx="${80 + (Number(x) % 230)}`,
  );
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

const PUMPKIN =
  path('M-2-18C-3-24 0-28 6-29L8-25C4-24 3-21 4-18Z', '#2d6a4f') +
  oval(0, 0, 26, 20, '#ff7b00') +
  stroke('M-9-18C-14-8-14 8-9 18M9-18C14-8 14 8 9 18', '#d95f00', 2, { op: 0.6 }) +
  path('M-14-2L-8-11L-2-2ZM2-2L8-11L14-2Z', '#3b1f00') +
  path('M-16 4L-11 7L-7 4L-3 8L0 5L3 8L7 4L11 7L16 4C13 12 7 15 0 15S-13 12-16 4Z', '#3b1f00');

export function spooky(): string {
  const house = '#150c24';
  const window = (x: number, y: number) => box(x, y, 14, 18, '#ffc94d', 2);
  const tomb = (x: number) => path(`M${x} 700V664C${x} 648 ${x + 30} 648 ${x + 30} 664V700Z`, '#241640');
  return page(
    lin('sky', [[0, '#120b26'], [0.6, '#3b1f4a'], [1, '#5c2a4a']]) + // prettier-ignore
      radial('moon', [[0, '#fff2c4'], [0.55, '#ffd27a', 0.4], [1, '#ffd27a', 0]]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(251, 40, 0, 500, '#ffffff') +
      disc(195, 260, 200, 'url(#moon)') +
      disc(195, 260, 90, '#fff0c2') +
      path(
        'M40 700V560H20L80 480L140 560H120V700ZM120 700V600H160V700ZM160 700V540H148L200 470L252 540H240V700Z',
        house,
      ) +
      window(62, 590) +
      window(180, 560) +
      tomb(270) +
      tomb(320) +
      hill(690, 22, 252, '#0d0718', 3) +
      at(90, 760, {}, PUMPKIN),
  );
}
