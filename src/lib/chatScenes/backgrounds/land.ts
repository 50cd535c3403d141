// Hills, meadows and mountains.
import { pick, r1, rng } from '#/art/kit';
import { around, at, box, disc, oval, path, poly, stroke } from '#/art/svg';
import { band, between, fillAll, glow, lin, page } from '../canvas';
import { cumulusBg, hill, repeat, ridge, starDots } from '../scenery';

/**
 * The dots are made first but joined on last, so they lie over all three hills.
 */
export function meadow(): string {
  const next = rng(161);
  // Each dot takes x, y, radius and colour in that order from one shared generator, so an extra
  // draw here would change every dot after it.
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

function flowerBed(top: number, seed: number, count: number): string {
  // Each bed starts its own generator, so changing the count of one bed leaves the flowers of the
  // others where they are.
  const next = rng(seed);
  return repeat(count, () => {
    const x = r1(between(next, 8, 382));
    const y = r1(between(next, top, top + 40));
    const radius = r1(between(next, 2, 3.4));
    return disc(x, y, radius, pick(next, ['#fff', '#ffd43b', '#ff8787', '#ffa8d8']));
  });
}

/**
 * The point given is the top middle of the trunk, not the ground. roundTree(330, 590, 1.2) has a
 * trunk 9.6 wide from 590 to 621.2 and a crown of radius 26.4 centred at 585.2, which hides the
 * trunk's upper end.
 */
function roundTree(x: number, y: number, s: number): string {
  return (
    box(x - 4 * s, y, 8 * s, 26 * s, '#a9733f', 3) +
    disc(x, y - 4 * s, 22 * s, '#2f9e44') +
    disc(x - 7 * s, y - 10 * s, 10 * s, { fill: '#51cf66', op: 0.7 })
  );
}

export function toonHills(): string {
  // Order is depth: each flower bed follows the hill it grows on and precedes the next hill, which
  // may cover its lower flowers. The trees come last, so no hill cuts into them.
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
          // The step equals the stroke width of 22, so the bands touch without a gap: radius 330
          // fills 319 to 341, and radius 308 fills 297 to 319. Change both numbers together.
          const radius = 330 - 22 * i;
          // Sweep flag 1 sends the arc over the top. The outer one runs from x -135 to 525 and
          // peaks at y 370; even the innermost, radius 220, starts at -25, so every foot is
          // outside the 390-wide picture.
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

/**
 * Five steps of 72 degrees close the circle. The petals overshoot the origin by half a unit, and
 * the middle disc, painted last, covers their meeting point.
 */
const BLOSSOM = around(5, 72, oval(0, -7, 5, 7.5, '#ffc2d4')) + disc(0, 0, 3, '#ff7aa2');

/**
 * The order of the pairs matters: sakura takes three draws for each, so a new pair changes the
 * offset and size of all the blossoms behind it.
 */
const TWIGS = [[40, 60], [90, 90], [130, 70], [170, 120], [210, 110], [60, 140], [250, 150], [290, 175], [150, 40], [20, 110], [320, 210], [230, 70]] as const; // prettier-ignore

export function sakura(): string {
  const next = rng(131);
  const blossoms = TWIGS.map(([x, y]) => {
    const dx = between(next, -8, 8);
    const dy = between(next, -8, 8);
    return at(x + dx, y + dy, { sx: between(next, 1, 1.6) }, BLOSSOM);
  }).join('');
  // The snow cap shares the mountain's tip at (195, 560), and its corners at y 625, x 160 and 230,
  // sit on the slopes. Reshaping the triangle means refitting the cap.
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
    // Trunks stand about 90 apart, at 20, 110, 200, 290 and 380, each shifted by up to 15 either
    // way.
    const x = r1(20 + 90 * i + between(next, -15, 15));
    // This is the radius of the main crown, not a height: the disc is centred at y 540.
    const top = r1(between(next, 52, 70));
    return (
      box(r1(x - 6), 560, 12, 220, '#5c3317') +
      disc(x, 540, top, pick(next, ['#d9480f', '#e8590c', '#c92a2a', '#f08c00'])) +
      disc(r1(x - 24), 575, 36, pick(next, ['#f76707', '#e03131', '#fab005'])) +
      disc(r1(x + 26), 570, 38, pick(next, ['#d9480f', '#f59f00', '#c2255c']))
    );
  });
  // The trunks end at y 780, and the hills are painted after them so that the ground covers their
  // feet.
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
  // The sun reaches down to y 575, but the sea is painted over it from 490, which makes it look
  // half set. The nine glints shrink around x 195: the first is 100 wide at y 500, the last 36
  // wide at y 708.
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

export function sunsetStroll(): string {
  const dark = '#2a0f2e';
  // `x` is the middle of the post. pole(50, 560) gives a post from 47 to 53 and a crossbar from 28
  // to 72 at y 580.
  const pole = (x: number, top: number) => box(x - 3, top, 6, 200, dark) + box(x - 22, top + 20, 44, 5, dark);
  // The wire's ends are typed by hand to meet the outer ends of the crossbars, (28, 580) and (352,
  // 600), so moving a pole means editing that path too.
  return page(
    lin('sky', [[0, '#ff6a8a'], [0.5, '#ffa070'], [1, '#ffe0a0']]) + glow('sun', '#fff0c0', 0.8), // prettier-ignore
    fillAll('url(#sky)') +
      disc(195, 560, 260, 'url(#sun)') +
      disc(195, 560, 84, '#fff0c0') +
      cumulusBg(70, 250, 200, '#ffd0b0', '#e88a8a', 581) +
      cumulusBg(320, 380, 220, '#ffc0a0', '#d9707a', 582) +
      hill(640, 22, 583, '#c0506a', 2) +
      hill(700, 18, 584, '#7a2a52', 2) +
      band(760, 90, '#3a1238') +
      pole(50, 560) +
      pole(330, 580) +
      path('M28 580Q190 640 352 600', { line: dark, w: 2 }),
  );
}

export function doorField(): string {
  // The body runs from y - 36 to y + 28, with the rim and then the dark opening painted over its
  // top. The opening is 8 narrower on each side, so `width` must stay above 16.
  const pipe = (x: number, y: number, width: number) =>
    box(x - width / 2, y - 36, width, 64, '#9aa0aa', 4) +
    oval(x, y - 36, width / 2, 12, '#b9bfc9') +
    oval(x, y - 36, width / 2 - 8, 8, '#3a3f48');
  const edge = '#b03a6a';
  // The third pipe is painted last because it rests on the other two and overlaps their rims. The
  // door's glow has to come before the door, or it would wash over it.
  return page(
    lin('sky', [[0, '#2a1a68'], [0.5, '#ff7a8a'], [1, '#ffc27a']]) + // prettier-ignore
      glow('sun', '#ffe0a0', 0.8) +
      glow('doorGlow', '#fff6a8', 0.8),
    fillAll('url(#sky)') +
      starDots(531, 40, 0, 360, '#ffffff', [0.5, 1.4]) +
      disc(80, 560, 130, 'url(#sun)') +
      disc(80, 560, 40, '#ffd27a') +
      hill(620, 24, 532, '#2f7a4a', 2) +
      hill(700, 20, 533, '#245f3a', 2) +
      band(760, 90, '#1c4a2e') +
      pipe(60, 700, 70) +
      pipe(120, 710, 62) +
      pipe(90, 650, 66) +
      oval(290, 650, 100, 120, 'url(#doorGlow)') +
      box(256, 580, 68, 120, { fill: '#ff7fb0', line: edge, w: 4 }, 3) +
      box(265, 590, 50, 44, { line: edge, w: 3 }, 2) +
      box(265, 642, 50, 50, { line: edge, w: 3 }, 2) +
      disc(312, 642, 6, { fill: '#ffd33d', line: '#8a6a00', w: 1.5 }),
  );
}

export function goldenSavanna(): string {
  const acacia = '#1d0d12';
  // The left stem ends at (96, 590), inside the crown, which is painted over it in the same colour
  // so that the two merge. The last hill and the band follow, to ground the tree.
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
  // Both lava streams start at the lower corners of the glowing vent, (186, 392) and (204, 392),
  // and the vent shares the peak's tip at (195, 330). These shapes have to move together.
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

function palm(x: number, y: number, s: number): string {
  // `x` and `y` mark the foot of the trunk; the fronds spring from its tip. For palm(60, 700, 1.2)
  // the tip is at (62.4, 584.8).
  const topX = x + 2 * s;
  const topY = y - 96 * s;
  const trunk = `M${x} ${y}C${x - 6 * s} ${y - 40 * s} ${x + 4 * s} ${y - 70 * s} ${topX} ${topY}`;
  const fronds = [-50, -20, 10, 40, 70].map((degrees) => {
    // Only the sign of the angle picks the side, so two fronds go left and three go right.
    const side = degrees < 0 ? -1 : 1;
    const bend = 30 * s * Math.cos((degrees * Math.PI) / 180) + 20 * s * side;
    // Steeper angles hang lower: at scale 1, -50 ends 18 below the tip and 10 ends 10 below it.
    const drop = (8 + 0.2 * Math.abs(degrees)) * s;
    // Each frond moves back to the tip before its relative curve, so all five can be joined into
    // one path.
    return `M${topX} ${topY}q${bend} ${-26 * s} ${44 * s * side} ${drop}`;
  });
  return stroke(trunk, '#8a5a2b', 6 * s) + stroke(fronds.join(''), '#2f9e44', 7 * s);
}

export function dinoIsland(): string {
  // The sea starts at y 560, exactly where the volcano's base ends. The palms come last, since
  // their feet stand on the sand and grass painted before them.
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
