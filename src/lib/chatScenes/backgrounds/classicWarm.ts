// Hearts, flowers and warm light.
import { pick, r1, rng } from '#/art/kit';
import { around, at, box, disc, line, oval, path, poly, radial, stroke } from '#/art/svg';
import { between, CANVAS_HEIGHT, fillAll, heartPath, lin, page } from '../canvas';
import { hill, repeat } from '../scenery';

const WHITE_GLOW = radial('sun', [[0, '#ffffff', 0.85], [1, '#ffffff', 0]]); // prettier-ignore

/** Thin triangles of light around a point; each fills `share` of its place. */
function rayFan(
  count: number,
  x: number,
  y: number,
  reach: number,
  share: number,
  color: string,
  op = 1,
): string {
  const on = (turn: number) => {
    const angle = (2 * Math.PI * turn) / count;
    return [r1(x + reach * Math.cos(angle)), r1(y + reach * Math.sin(angle))] as const;
  };
  return repeat(count, (i) => poly([[x, y], on(i), on(i + share)], op === 1 ? color : { fill: color, op }));
}

export function loveBloom(): string {
  const next = rng(8);
  const flowers = repeat(18, () => {
    const x = r1(between(next, 10, 380));
    const y = r1(between(next, 700, 830));
    const scale = between(next, 0.45, 0.8);
    const color = pick(next, ['#ffffff', '#ffe066', '#ff8fab']);
    return line(x, r1(y + 14), x, y, '#d6336c', 1.6) + at(x, y, { sx: scale }, path(heartPath, color));
  });
  return page(
    lin('sky', [[0, '#ff7eb3'], [0.55, '#ffc2d4'], [1, '#ffe3cf']]) + WHITE_GLOW, // prettier-ignore
    fillAll('url(#sky)') +
      rayFan(16, 195, 250, 700, 0.45, '#ffffff', 0.13) +
      disc(195, 250, 190, 'url(#sun)') +
      at(195, 258, { sx: 6.2 }, path(heartPath, '#ff3d7f')) +
      at(186, 246, { sx: 4.4 }, path(heartPath, { fill: '#ff6fa3', op: 0.55 })) +
      stroke('M150 205C156 190 172 184 190 190', '#fff', 7, { op: 0.6 }) +
      hill(640, 36, 3, '#ff9ebf') +
      hill(700, 30, 4, '#ff6f9f', 3) +
      hill(760, 22, 5, '#f0457f', 2) +
      flowers,
  );
}

export function heartbeat(): string {
  const beat = 'M-10 640H90L110 610L125 640H150L165 560L182 700L198 640H260L275 620L290 640H400';
  const grid = { fill: '#ff2d55', op: 0.07 };
  return page(
    radial('v', [[0, '#6b0f25'], [1, '#12030a']]), // prettier-ignore
    fillAll('url(#v)') +
      repeat(11, (i) => box(39 * i, 0, 1, CANVAS_HEIGHT, grid)) +
      repeat(22, (i) => box(0, 39 * i, 390, 1, grid)) +
      stroke(beat, '#ff2d55', 7, { op: 0.18 }) +
      stroke(beat, '#ff5c7c', 2.4, { op: 0.8 }),
  );
}

const ROSE =
  path('M-18 18C-44 22-66 40-80 66C-50 68-26 58-8 34ZM14 22C40 18 62 28 76 48C50 58 26 54 6 36Z', '#2d6a4f') +
  disc(0, 0, 36, '#a4133c') +
  stroke(
    'M0-26C16-26 24-14 22 0C20 14 8 20-4 18C-16 16-20 4-15-6C-10-14 2-16 9-8C14-1 9 8 1 8C-5 8-7 2-4-2M-29-8C-30 10-20 25-4 29M29-6C30 10 22 24 8 29',
    '#ff4d6d',
    3.4,
  ) + // prettier-ignore
  disc(0, 0, 36, { line: '#6a040f', w: 3 });

export function rosePetals(): string {
  return page(
    lin('bg', [[0, '#3b0716'], [0.6, '#6a0f2a'], [1, '#8f1238']]) + // prettier-ignore
      radial('glow', [[0, '#ff4d6d', 0.35], [1, '#ff4d6d', 0]]), // prettier-ignore
    fillAll('url(#bg)') +
      disc(330, 740, 230, 'url(#glow)') +
      at(320, 760, { sx: 1.6 }, ROSE) +
      at(40, 800, { sx: 1.1 }, ROSE) +
      at(390, 640, { sx: 0.9 }, ROSE),
  );
}

const BLOSSOM = around(5, 72, oval(0, -7, 5, 7.5, '#ffc2d4')) + disc(0, 0, 3, '#ff7aa2');
const TWIGS = [[40, 60], [90, 90], [130, 70], [170, 120], [210, 110], [60, 140], [250, 150], [290, 175], [150, 40], [20, 110], [320, 210], [230, 70]] as const; // prettier-ignore

export function sakura(): string {
  const next = rng(131);
  const blossoms = TWIGS.map(([x, y]) => {
    const dx = between(next, -8, 8);
    const dy = between(next, -8, 8);
    return at(x + dx, y + dy, { sx: between(next, 1, 1.6) }, BLOSSOM);
  }).join('');
  return page(
    lin('sky', [[0, '#fff7fa'], [0.7, '#ffe0ea'], [1, '#ffcfdf']]), // prettier-ignore
    fillAll('url(#sky)') +
      poly(
        [
          [195, 560],
          [350, 844],
          [40, 844],
        ],
        '#e7d9f2',
      ) + // prettier-ignore
      path('M195 560L230 625L212 615L195 630L178 615L160 625Z', '#ffffff') +
      hill(760, 18, 132, '#f7c1d4', 3) +
      stroke('M-10 40C50 70 110 92 170 120S280 190 340 215', '#5b3a3a', 9) +
      stroke('M90 85C110 64 134 50 160 38M200 140C216 120 236 106 260 98', '#5b3a3a', 5) +
      blossoms,
  );
}

export function autumnWalk(): string {
  const next = rng(141);
  const trees = repeat(5, (i) => {
    const x = r1(20 + 90 * i + between(next, -15, 15));
    const top = r1(between(next, 52, 70));
    return (
      box(r1(x - 6), 560, 12, 220, '#5c3317') +
      disc(x, 540, top, pick(next, ['#d9480f', '#e8590c', '#c92a2a', '#f08c00'])) +
      disc(r1(x - 24), 575, 36, pick(next, ['#f76707', '#e03131', '#fab005'])) +
      disc(r1(x + 26), 570, 38, pick(next, ['#d9480f', '#f59f00', '#c2255c']))
    );
  });
  return page(
    lin('sky', [[0, '#ffe8a3'], [0.5, '#ffc078'], [1, '#e8590c']]), // prettier-ignore
    fillAll('url(#sky)') +
      disc(300, 170, 60, { fill: '#fff4d6', op: 0.8 }) +
      trees +
      hill(760, 20, 142, '#a0522d', 3) +
      hill(790, 16, 143, '#7a3b1d', 2),
  );
}

export function goldenHour(): string {
  return page(
    lin('sky', [[0, '#5b2a86'], [0.3, '#ff6f61'], [0.55, '#ffb36b'], [1, '#ffb36b']]) + // prettier-ignore
      lin('sea', [[0, '#6d3b8c'], [1, '#1f1147']]), // prettier-ignore
    fillAll('url(#sky)') +
      disc(195, 480, 95, '#ffe29a') +
      disc(195, 480, 130, { fill: '#ffe29a', op: 0.25 }) +
      box(0, 490, 390, 354, 'url(#sea)') +
      repeat(9, (i) =>
        box(
          195 - 50 + 4 * i,
          500 + 26 * i,
          2 * (50 - 4 * i),
          5,
          { fill: '#ffd28a', op: r1(0.7 - 0.06 * i) },
          2.5,
        ),
      ) +
      path(
        'M-10 854V770C40 756 90 776 140 766C180 758 240 752 290 762C330 770 360 766 400 760V854Z',
        '#2a1540',
      ),
  );
}

export function meadow(): string {
  const next = rng(161);
  const dots = repeat(34, () => {
    const x = r1(between(next, 0, 390));
    const y = r1(between(next, 690, 840));
    const radius = r1(between(next, 3, 6));
    return disc(x, y, radius, pick(next, ['#ffffff', '#ffe066', '#ff8fab', '#b197fc']));
  });
  return page(
    lin('sky', [[0, '#bde9ff'], [0.6, '#eaf9ff'], [1, '#f6fff0']]), // prettier-ignore
    fillAll('url(#sky)') +
      disc(70, 110, 46, '#fff6b0') +
      hill(620, 40, 162, '#a7e3a0', 2) +
      hill(680, 30, 163, '#7fcf7a', 3) +
      hill(740, 22, 164, '#5cb85c', 2) +
      dots,
  );
}

export function partyTime(): string {
  return page('', fillAll('#ffd95a') + rayFan(18, 195, 420, 900, 0.5, '#fff6d6'));
}
