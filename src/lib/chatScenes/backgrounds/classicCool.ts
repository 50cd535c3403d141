// Nights, water, snow and towns.
import { pick, r1, rng } from '#/art/kit';
import { at, box, disc, group, line, oval, path, poly, radial, stroke } from '#/art/svg';
import { between, fillAll, heartPath, lin, page } from '../canvas';
import { hill, pines, repeat, skyline, starDots } from '../scenery';

export function starryNight(): string {
  const next = rng(71);
  const band = repeat(9, (i) => {
    const x = r1(between(next, 60, 330));
    const rx = r1(between(next, 90, 150));
    const ry = r1(between(next, 40, 70));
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

export function underSea(): string {
  const next = rng(91);
  const weed = repeat(9, () => {
    const x = r1(between(next, 0, 390));
    const height = between(next, 120, 260);
    const color = pick(next, ['#1b9e5a', '#2bc47a', '#0e7a4a']);
    const width = r1(between(next, 7, 12));
    const up = (share: number) => r1(844 - share * height);
    return stroke(`M${x} 844C${r1(x - 25)} ${up(0.3)} ${r1(x + 25)} ${up(0.6)} ${x} ${up(1)}`, color, width);
  });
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

export function snowDay(): string {
  return page(
    lin('sky', [[0, '#8fa9cf'], [0.6, '#c9d9ee'], [1, '#e9f1fa']]), // prettier-ignore
    fillAll('url(#sky)') +
      disc(80, 140, 40, { fill: '#fff', op: 0.5 }) +
      hill(600, 40, 101, '#e3edf8', 2) +
      pines(640, 8, 80, 140, 102, '#2f5d50', '#ffffff') +
      hill(680, 30, 103, '#f4f8fd', 3) +
      pines(740, 6, 100, 160, 104, '#244a40', '#ffffff') +
      hill(770, 24, 105, '#ffffff', 2),
  );
}

export function rainyCity(): string {
  const next = rng(111);
  const lights = repeat(20, () => {
    const x = r1(between(next, 0, 390));
    const y = r1(between(next, 380, 760));
    const radius = r1(between(next, 14, 46));
    const fill = pick(next, ['#ffb86b', '#ff6b9a', '#6bd3ff', '#ffe66b']);
    return disc(x, y, radius, { fill, op: r1(between(next, 0.12, 0.3)) });
  });
  return page(
    lin('sky', [[0, '#0b1422'], [0.6, '#1b263b'], [1, '#2a2f4a']]), // prettier-ignore
    fillAll('url(#sky)') +
      skyline(800, 112, '#0d1626', '#ffd27a', 0.25) +
      lights +
      box(0, 800, 390, 50, '#0a111d'),
  );
}

export function fireflyWoods(): string {
  const next = rng(121);
  const trees = repeat(7, () => {
    const x = between(next, -20, 410);
    const width = between(next, 14, 26);
    const y = r1(between(next, 40, 160));
    const rx = r1(between(next, 70, 110));
    const crown = oval(r1(x + width / 2), y, rx, r1(between(next, 60, 90)), '#0a1d14');
    return box(r1(x), 0, r1(width), 844, '#07140e') + crown;
  });
  return page(
    lin('bg', [[0, '#12382a'], [0.6, '#0c2419'], [1, '#050d09']]) + // prettier-ignore
      radial('m', [[0, '#d8ffcf', 0.35], [1, '#d8ffcf', 0]]), // prettier-ignore
    fillAll('url(#bg)') + disc(200, 250, 220, 'url(#m)') + trees + hill(760, 26, 122, '#06110b', 3),
  );
}

const LILY_PAD =
  path('M0 0L22-6A24 24 0 1 0 22 6Z', '#2d9d63') + stroke('M0 0L-14-10M0 0L-18 4M0 0L-6 16', '#237a4d', 1.4);
const LOTUS =
  [-40, -15, 15, 40].map((turn) => at(0, 0, { turn }, oval(0, -9, 5, 11, '#ffafcc'))).join('') +
  oval(0, -10, 5, 12, '#ffc8dd');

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

export function retroDrive(): string {
  return page(
    lin('sky', [[0, '#0d0221'], [0.35, '#3a0d5c'], [0.53, '#ff4f8b']]) + // prettier-ignore
      lin('sun', [[0, '#ffe66b'], [1, '#ff4f8b']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(181, 40, 0, 260, '#ffffff') +
      disc(195, 360, 120, 'url(#sun)') +
      repeat(6, (i) => box(60, r1(300 + 22 * i + 1.5 * i * i), 270, r1(3 + 1.6 * i), '#3a0d5c')) +
      path('M-10 450L60 400L110 430L170 380L240 430L300 395L400 450Z', '#1a0633') +
      box(0, 450, 390, 394, '#12002b') +
      repeat(17, (i) => line(195 + 12 * (i - 8), 450, 195 + 90 * (i - 8), 844, '#ff4fd8', 1.6, { op: 0.7 })) +
      box(0, 449, 390, 2, '#ff4fd8'),
  );
}

const LIGHTS = ['#ff4fd8', '#4fd8ff', '#ffe14f', '#9d4fff'];

export function discoNight(): string {
  const beams = [-60, -25, 20, 55].map((degrees, i) => {
    const x = 195 + 900 * Math.sin((degrees * Math.PI) / 180);
    return poly([[195, 95], [r1(x - 40), 900], [r1(x + 40), 900]], { fill: LIGHTS[i], op: 0.1 }); // prettier-ignore
  });
  const spread = (row: number) => 1 + 0.35 * row;
  const top = (row: number) => 620 + 9 * row * row + 20 * row;
  const floor = repeat(5, (j) =>
    repeat(9, (column) => {
      const k = column - 4;
      const corner = (side: number, row: number) => [r1(195 + 46 * side * spread(row)), top(row)] as const;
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

export function eightBit(): string {
  const next = rng(211);
  const edge = { line: '#004400', w: 3 };
  const block = { line: '#000', w: 2 };
  return page(
    '',
    fillAll('#5c94fc') +
      path('M-10 780V660H20V630H60V600H110V630H150V660H180V780Z', { fill: '#00a800', ...edge }) +
      path('M210 780V700H240V680H300V700H330V780Z', { fill: '#58d854', ...edge }) +
      repeat(4, () => {
        const x = between(next, 0, 390);
        return box(r1(x), 752, 48, 28, '#00a800') + box(r1(x + 12), 740, 24, 14, '#00a800');
      }) +
      box(0, 778, 390, 66, '#9c4a00') +
      repeat(13, (column) =>
        repeat(5, (row) => box(30 * column - ((52 + row) % 2 ? 0 : 15), 780 + 15 * row, 29, 14, '#c84c0c')),
      ) +
      box(250, 520, 34, 34, { fill: '#fc9838', ...block }) +
      box(264, 530, 6, 14, '#000') +
      box(284, 520, 34, 34, { fill: '#c84c0c', ...block }),
  );
}

export function paperPlanes(): string {
  const next = rng(231);
  const pen = '#3b6fd6';
  const doodles = repeat(10, (i) => {
    const x = r1(between(next, 30, 370));
    const y = r1(between(next, 80, 820));
    if (i % 3 === 0) {
      const curl = 'M0 0C-8-12 16-14 14 0C12 10 10 12 10 12C2 18-10 6 2-4';
      return at(x, y, {}, stroke(curl, pen, 1.6, { op: 0.55 }));
    }
    if (i % 3 === 1) return at(x, y, { sx: 0.7 }, path(heartPath, { line: pen, w: 2, op: 0.5 }));
    const star = 'M0-8L2.5-2L8 0L2.5 2L0 8L-2.5 2L-8 0L-2.5-2Z';
    return at(x, y, {}, path(star, { line: pen, w: 1.5, op: 0.5 }));
  });
  return page(
    '',
    fillAll('#f7fbff') +
      group(
        { fill: '#9ec5ff', op: 0.8 },
        repeat(28, (i) => `<rect x="0" y="${60 + 28 * i}" width="390" height="1.2"/>`),
      ) +
      box(46, 0, 2, 844, '#ff8fa3') +
      doodles,
  );
}
