/*
 * Builds five page-sized scenes as SVG strings, one of them in a crayon style made of hatched
 * areas and hand-drawn strokes. The gradients, where there are any, go to page first and the
 * shapes second, painted from back to front. The island scene shares one palm drawing at three
 * sizes.
 */
import { r1 } from '#/art/kit';
import { box, disc, line, oval, path, poly, stroke } from '#/art/svg';
import { band, fillAll, glow, lin, page } from '../canvas';
import { crayon, cumulusBg, hill, repeat, ridge, starDots } from '../scenery';
import { hatch } from './hatch';

export function crayonDoodle(): string {
  const rays = repeat(10, (i) => {
    const angle = (2 * Math.PI * i) / 10;
    // Gives a point around the sun's middle, 300 120, as a fixed pair, so that it can be spread
    // into crayon's separate arguments. For i = 0 the ray runs from 362 120 to 384 120, clear of
    // the ring, whose outer edge is at radius 52.
    const on = (radius: number) => [300 + radius * Math.cos(angle), 120 + radius * Math.sin(angle)] as const;
    // The rays use the numbers 380 to 389, which no other stroke or hatch in this scene takes.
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

function palm(x: number, y: number, s: number): string {
  // x and y mark the foot of the trunk and s scales everything. palm(60, 700, 1.2) has its top at
  // 62.4, 584.8.
  const topX = x + 2 * s;
  const topY = y - 96 * s;
  const trunk = `M${x} ${y}C${x - 6 * s} ${y - 40 * s} ${x + 4 * s} ${y - 70 * s} ${topX} ${topY}`;
  const fronds = [-50, -20, 10, 40, 70].map((degrees) => {
    // Two of the five angles are negative, so two fronds fall to the left and three to the right.
    const side = degrees < 0 ? -1 : 1;
    // The cosine part is positive on both sides. At s = 1 the control point is about 30.3 for 70
    // degrees but -0.7 for -50, so left fronds rise almost straight before they bend over.
    const bend = 30 * s * Math.cos((degrees * Math.PI) / 180) + 20 * s * side;
    // Fronds on one side end equally far out, 44 * s, and differ by this drop: 10 for 10 degrees
    // and 22 for 70, at s = 1.
    const drop = (8 + 0.2 * Math.abs(degrees)) * s;
    return `M${topX} ${topY}q${bend} ${-26 * s} ${44 * s * side} ${drop}`;
  });
  return stroke(trunk, '#8a5a2b', 6 * s) + stroke(fronds.join(''), '#2f9e44', 7 * s);
}

/**
 * The volcano stands on y 560, exactly where the sea band begins. Sand, grass and palms follow the
 * sea, since it would cover them.
 */
export function dinoIsland(): string {
  return page(
    lin('sky', [[0, '#4fc3ff'], [1, '#d9f5ff']]) + lin('sea', [[0, '#35b8ee'], [1, '#0a7acb']]), // prettier-ignore
    fillAll('url(#sky)') +
      disc(70, 130, 42, '#ffe066') +
      disc(70, 130, 60, { fill: '#ffe066', op: 0.28 }) +
      poly(
        [
          [180, 560],
          [246, 360],
          [300, 360],
          [372, 560],
        ],
        '#7a5a4a',
      ) + // prettier-ignore
      poly(
        [
          [246, 360],
          [300, 360],
          [292, 380],
          [254, 380],
        ],
        '#ff7a3d',
      ) + // prettier-ignore
      stroke('M262 380C258 410 272 440 268 470M286 380C290 420 278 460 282 500', '#ff9a4d', 5) +
      band(560, 284, 'url(#sea)') +
      path('M-10 600C50 568 140 566 220 610L400 640V700H-10Z', '#f6d58f') +
      path('M-10 640C70 606 150 668 230 640S350 600 400 610V854H-10Z', '#6bd16a') +
      palm(60, 700, 1.2) +
      palm(130, 740, 0.9) +
      palm(330, 760, 1.3),
  );
}

export function monsterParty(): string {
  const colors = ['#ff5d8f', '#ffd84d', '#4cc9f0', '#7dffa0', '#b388ff'];
  return page(
    lin('sky', [[0, '#26114d'], [1, '#5b2a9a']]) + glow('spot', '#ffffff', 0.25), // prettier-ignore
    fillAll('url(#sky)') +
      repeat(9, (i) => box(48 * i - 10, 0, 24, 844, { fill: '#fff', op: 0.04 })) +
      path('M-10 40Q195 110 400 40', { line: '#ffffff', w: 2 }) +
      repeat(9, (i) => {
        // Nine flags make eight gaps, so dividing by 8 puts the first at x -10 and the last at
        // 400.
        const t = i / 8;
        const x = r1(-10 + 410 * t);
        const y = r1(40 + 70 * (1 - (2 * t - 1) ** 2));
        // The remainder stays between 0 and 4, inside the five colours, which is why the non-null
        // mark holds.
        return poly([[x - 14, y], [x + 14, y], [x, y + 30]], colors[i % 5]!); // prettier-ignore
      }) +
      disc(195, 560, 260, 'url(#spot)') +
      band(720, 130, '#240f44') +
      line(0, 722, 390, 722, '#ff5d8f', 3, { op: 0.7 }),
  );
}

export function goldenSavanna(): string {
  // Trunk and crown share this colour and merge into one outline. The trunk's foot, at y 780, is
  // covered by the hill and ground joined on after it.
  const acacia = '#1d0d12';
  return page(
    lin('sky', [[0, '#e8607a'], [0.4, '#ff9a6a'], [0.75, '#ffcf8a'], [1, '#ffe7b0']]) + // prettier-ignore
      glow('sun', '#fff4d0', 0.7),
    fillAll('url(#sky)') +
      disc(250, 470, 300, 'url(#sun)') +
      disc(250, 470, 64, '#fff4d0') +
      cumulusBg(90, 220, 260, '#ffe2bd', '#e88a6a', 431) +
      cumulusBg(320, 330, 260, '#ffd0a2', '#d9707a', 432) +
      path('M-10 560C50 532 110 530 170 546S310 566 400 540V700H-10Z', '#a85a3a') +
      hill(640, 18, 433, '#7a3d2a', 2) +
      stroke('M110 780C108 720 106 650 96 590M110 690C124 650 152 630 190 620', acacia, 9) +
      path(
        'M20 596C28 574 64 562 108 560C156 556 206 570 222 594C190 602 160 596 128 600C92 604 54 602 20 596Z',
        { fill: acacia, line: acacia, w: 2, round: true },
      ) + // prettier-ignore
      hill(770, 14, 434, '#2a1016', 2) +
      band(790, 60, '#1a0a10'),
  );
}

export function emberMountain(): string {
  // The two lava streams start at 186 392 and 204 392, the lower corners of the crater, so they
  // must move with it. The heat glow is painted before the mountain and shows only around its
  // outline, while the ridges cover the ends of the streams.
  return page(
    lin('sky', [[0, '#1a0505'], [0.6, '#5a1a0e'], [1, '#b8431a']]) + glow('heat', '#ff8a3a', 0.6), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(441, 50, 0, 300, '#ffffff', [0.4, 1.1]) +
      oval(195, 380, 260, 200, 'url(#heat)') +
      path('M-10 700L90 480L128 510L195 330L262 520L300 470L400 700Z', '#1a0808') +
      poly(
        [
          [195, 330],
          [210, 350],
          [204, 392],
          [186, 392],
          [180, 350],
        ],
        '#ff7a2a',
      ) + // prettier-ignore
      stroke('M186 392C178 450 168 520 150 600M204 392C214 460 236 540 252 620', '#ff7a2a', 4) +
      ridge(640, 70, 442, '#120505', 16) +
      ridge(730, 50, 443, '#090303', 14) +
      path('M-10 854V800C40 786 90 812 150 802S270 788 320 798S380 806 400 796V854Z', {
        fill: '#ff5a1a',
        op: 0.4,
      }),
  );
}
