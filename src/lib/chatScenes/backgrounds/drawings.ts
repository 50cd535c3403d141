// Crayons, pens, pixels and code.
import { r1, rng } from '#/art/kit';
import { at, box, disc, group, path, radial, stroke } from '#/art/svg';
import { band, between, fillAll, heartPath, page } from '../canvas';
import { crayon, repeat, starDots } from '../scenery';
import { hatch } from './hatch';

export function crayonDoodle(): string {
  const rays = repeat(10, (i) => {
    const angle = (2 * Math.PI * i) / 10;
    const on = (radius: number) => [300 + radius * Math.cos(angle), 120 + radius * Math.sin(angle)] as const;
    return crayon(...on(62), ...on(84), '#ff9500', 7, 380 + i, 2);
  });
  const flowers = [[40, 740, '#ff5d8f'], [140, 780, '#ffb703'], [250, 760, '#b388ff'], [340, 790, '#ff5d8f']] as const; // prettier-ignore
  return page(
    '',
    fillAll('#fff6dc') +
      repeat(18, (i) => band(60 + 46 * i, 1, '#d8e8f5')) +
      disc(300, 120, 46, { line: '#ffb703', w: 12 }) +
      hatch('#ffd84d', 10, [262, 338], [86, 156], 371) +
      rays +
      hatch('#5bd16a', 14, [-10, 400], [640, 850], 391) +
      hatch('#ff8a7a', 12, [70, 200], [520, 630], 392) +
      crayon(60, 520, 135, 450, '#c0392b', 12, 393, 2) +
      crayon(135, 450, 210, 520, '#c0392b', 12, 394, 2) +
      hatch('#8a5a2b', 8, [120, 150], [570, 630], 395) +
      hatch('#9ad8ff', 6, [78, 100], [535, 557], 396) +
      stroke(
        'M40 192C10 190 10 154 42 156C44 122 88 108 108 138C136 122 164 142 154 164C172 176 160 194 140 192Z',
        '#5aa9e6',
        9,
      ) + // prettier-ignore
      crayon(290, 640, 292, 520, '#8a5a2b', 14, 397, 2) +
      hatch('#34c759', 12, [250, 340], [440, 530], 398) +
      flowers
        .map(
          ([x, y, color], j) =>
            crayon(x, y, x, y + 40, '#2e9e4f', 6, 400 + j, 2) +
            disc(x, y, 14, { line: color, w: 8 }) +
            disc(x, y, 4, '#ffd84d'),
        )
        .join(''),
  );
}

export function crayonWorld(): string {
  const wall = '#c0392b';
  return page(
    '',
    fillAll('#fffaf0') +
      hatch('#a8dcff', 16, [-10, 400], [-10, 320], 561) +
      hatch('#7bd16a', 16, [-10, 400], [560, 860], 562) +
      hatch('#5bb84a', 12, [60, 330], [560, 600], 563) +
      crayon(70, 430, 70, 560, wall, 12, 564, 2) +
      crayon(70, 430, 190, 430, wall, 12, 565, 2) +
      crayon(190, 430, 190, 560, wall, 12, 566, 2) +
      crayon(60, 435, 130, 360, '#e8564a', 12, 567, 2) +
      crayon(130, 360, 200, 435, '#e8564a', 12, 568, 2) +
      hatch('#8a5a2b', 8, [110, 140], [490, 560], 569) +
      hatch('#ffffff', 6, [150, 176], [450, 476], 570) +
      crayon(310, 560, 312, 440, '#8a5a2b', 14, 571, 2) +
      hatch('#34c759', 12, [272, 356], [370, 454], 572) +
      disc(318, 96, 46, { line: '#ffb703', w: 12 }) +
      hatch('#ffd84d', 8, [298, 338], [76, 116], 573),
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

export function hacker(): string {
  return page(
    radial('bg', [[0, '#062612'], [1, '#010502']]), // prettier-ignore
    fillAll('url(#bg)') + starDots(201, 60, 0, 844, '#1aff5a', [0.5, 1.1]),
  );
}
