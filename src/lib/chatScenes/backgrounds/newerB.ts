/*
 * Builds page-sized SVG pictures as strings, one for each exported function, from sweets and
 * sunsets to a love letter. Each function hands page the gradient definitions and then the shapes,
 * which name those gradients by id, so an id and its url(#...) must change together. SVG paints in
 * string order: the sky goes first and later pieces cover earlier ones. Coordinates assume a sheet
 * 390 wide and 844 high, and scatter comes from generators started at fixed seeds.
 */
import { pick, r1, rng } from '#/art/kit';
import { at, box, disc, line, oval, path, poly, radial, stroke } from '#/art/svg';
import { band, between, fillAll, glow, heartPath, lin, page } from '../canvas';
import { cabinSnowPine, hill, pines, repeat, ridge, skyline, starDots } from '../scenery';

export function candyLand(): string {
  const icing = rng(114);
  // Each piece is a relative curve that moves 26 right and ends at its starting height, so 16 of
  // them run from x -10 to 406. A quadratic curve reaches half its control depth, so draws of 14
  // to 24 sag about 7 to 12 below y 760.
  const edge = repeat(16, () => `q13 ${r1(between(icing, 14, 24))} 26 0`);
  const next = rng(115);
  const sprinkles = repeat(36, () => {
    const x = r1(between(next, 6, 370));
    const y = r1(between(next, 560, 830));
    // The colour and the turn come off the same generator as x and y, so adding or moving a draw
    // changes the sprinkles that follow.
    const color = pick(next, ['#fff', '#ffe066', '#74c0fc', '#ff8787']);
    return at(x, y, { turn: Math.floor(between(next, 0, 180)) }, box(0, 0, 7, 2.4, color, 1.2));
  });
  return page(
    lin('sky', [[0, '#ffc2ea'], [0.55, '#e4d4ff'], [1, '#bdf0ff']]), // prettier-ignore
    fillAll('url(#sky)') +
      disc(80, 120, 50, { fill: '#fff3a8', op: 0.8 }) +
      hill(540, 36, 111, '#ffc6e6') +
      hill(620, 30, 112, '#bdf0d6') +
      hill(700, 26, 113, '#ffb3d9') +
      path(`M-10 760${edge}L404 854L-10 854Z`, '#c8a4ff') +
      path(`M-10 760${repeat(16, () => 'q13 18 26 0')}`, { line: '#ffffff', w: 3, op: 0.8 }) +
      sprinkles,
  );
}

export function oceanSunset(): string {
  // Width is a full span and gets halved, while height is used as the vertical radius: streak(80,
  // 300, 340, 26, ...) runs from x -90 to 250 and 26 both up and down.
  const streak = (x: number, y: number, width: number, height: number, color: string) =>
    oval(x, y, width / 2, height, { fill: color, op: 0.55 }) +
    oval(x, y - 4, width / 2.4, height * 0.6, { fill: '#fff3d9', op: 0.28 });
  // The sun's disc reaches y 596, and the sea band from 562 is painted over it, so the sun looks
  // partly sunk. The glints must follow the sea or it would hide them.
  return page(
    lin('sky', [[0, '#16123f'], [0.28, '#5c2d7c'], [0.5, '#e0587a'], [0.68, '#ff9a5c'], [0.78, '#ffd9a0']]) + // prettier-ignore
      radial('dusk', [[0, '#ffb870', 0.8], [0.4, '#ff8a5c', 0.3], [1, '#ff8a5c', 0]]) + // prettier-ignore
      radial('sun', [[0, '#ffffff'], [0.6, '#fff0c8'], [1, '#ffd18a']]) + // prettier-ignore
      lin('sea', [[0, '#e8845e'], [0.12, '#7a3b6b'], [0.5, '#2a1a4a'], [1, '#0d0822']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(121, 24, 0, 230, '#ffffff', [0.4, 1.1]) +
      disc(195, 548, 300, 'url(#dusk)') +
      streak(80, 300, 340, 26, '#ff8aa0') +
      streak(330, 360, 300, 22, '#ffb27a') +
      streak(150, 430, 380, 20, '#ff7a85') +
      streak(310, 480, 300, 16, '#ffd08a') +
      disc(195, 548, 48, 'url(#sun)') +
      path(
        'M-10 566V556C20 550 60 552 90 556S130 562 150 566ZM260 566C284 562 306 558 330 554S380 550 400 552V566Z',
        { fill: '#2a1038', op: 0.85 },
      ) + // prettier-ignore
      band(562, 282, 'url(#sea)') +
      repeat(34, (i) => {
        // The glints widen toward the viewer, from 48 at y 566 to 219.6 at 836.6 for i = 33, and
        // starting at 195 - half keeps them centred under the sun.
        const half = 24 + 2.6 * i;
        // With 34 glints the fade ends at 0.088, above the floor; the floor would take hold from i
        // = 36 if the count grew.
        const paint = { fill: '#ffd9a0', op: r1(Math.max(0.05, 0.55 - 0.014 * i)) };
        return box(r1(195 - half), r1(566 + 8.2 * i), r1(2 * half), r1(1.2 + 0.05 * i), paint, 1);
      }),
  );
}

export function milkyWay(): string {
  // The dust goes on where the band's draws end.
  const next = rng(131);
  // The blobs lie along a level strip, and the group's rotate tilts them all at once. The index
  // takes m0, m1 and m2 in turn, so all three glows must be defined.
  const galaxy = repeat(46, (i) => {
    const x = -120 + 12 * i + between(next, -8, 8);
    const y = 330 + between(next, -38, 38);
    const rx = between(next, 40, 90);
    const ry = rx * between(next, 0.25, 0.5);
    return oval(r1(x), r1(y), r1(rx), r1(ry), { fill: `url(#m${i % 3})`, op: r1(between(next, 0.12, 0.3)) });
  });
  // In radians, about -32.1 degrees, to match the group's rotate(-32) about the same point, 195
  // 330. Changing one alone would swing the dust off the band.
  const tilt = -0.56;
  const dust = repeat(160, () => {
    const u = between(next, -300, 300);
    const v = between(next, -60, 60);
    const radius = r1(between(next, 0.4, 1.1));
    // Rotates u along the band and v across it. For u = 300 and v = 0 the point is about 449.2,
    // 170.6: SVG's y grows downward, so a negative angle lifts the right end.
    const x = 195 + u * Math.cos(tilt) - v * Math.sin(tilt);
    const y = 330 + u * Math.sin(tilt) + v * Math.cos(tilt);
    return disc(r1(x), r1(y), radius, { fill: '#fff', op: r1(between(next, 0.4, 0.95)) });
  });
  return page(
    lin('sky', [[0, '#02030c'], [0.5, '#0a1236'], [0.82, '#1d1b52'], [1, '#33224f']]) + // prettier-ignore
      glow('m0', '#9fb6ff', 0.9) +
      glow('m1', '#e6c8ff', 0.8) +
      glow('m2', '#ffffff', 0.9) +
      glow('tent', '#ffb347', 0.5),
    fillAll('url(#sky)') +
      `<g transform="rotate(-32 195 330)">${galaxy}</g>` +
      dust +
      starDots(132, 90, 0, 650, '#ffffff', [0.5, 1.5]) +
      starDots(133, 10, 0, 500, '#ffe6b8', [1.5, 2.3]) +
      ridge(700, 70, 134, '#0b0f26') +
      ridge(748, 50, 135, '#06081a') +
      pines(780, 16, 30, 60, 136, '#03040c') +
      poly(
        [
          [250, 790],
          [276, 752],
          [302, 790],
        ],
        '#1a1f3d',
      ) + // prettier-ignore
      poly(
        [
          [268, 790],
          [276, 770],
          [284, 790],
        ],
        '#ffb347',
      ) + // prettier-ignore
      disc(276, 784, 26, 'url(#tent)'),
  );
}

export function mistyForest(): string {
  // Clear at both ends and densest half way, so a band of mist shows no hard edge. Pines and mist
  // alternate in the page, each mist veiling the rows behind it but not the next one.
  const mist = (id: string, color: string, peak: number) =>
    lin(id, [[0, color, 0], [0.5, color, peak], [1, color, 0]]); // prettier-ignore
  return page(
    lin('sky', [[0, '#f2f7ea'], [0.5, '#d4e8df'], [1, '#b6d2c8']]) + // prettier-ignore
      radial('sun', [
        [0, '#fffbe0', 0.95],
        [0.4, '#fff3c0', 0.3],
        [1, '#fff3c0', 0],
      ]) + // prettier-ignore
      mist('m0', '#e8f2ee', 0.7) +
      mist('m1', '#dcebe5', 0.65) +
      mist('m2', '#cfe2da', 0.55),
    fillAll('url(#sky)') +
      disc(340, 40, 260, 'url(#sun)') +
      pines(560, 18, 150, 230, 141, '#9bb8ae') +
      band(380, 260, 'url(#m0)') +
      pines(650, 15, 170, 260, 142, '#6f9488') +
      band(470, 260, 'url(#m1)') +
      pines(740, 13, 200, 300, 143, '#46695f') +
      band(560, 260, 'url(#m2)') +
      pines(850, 10, 260, 380, 144, '#223d37') +
      band(780, 70, '#162b27'),
  );
}

export function thunderstorm(): string {
  const next = rng(153);
  const puddles = repeat(18, () => {
    const x = r1(between(next, 10, 380));
    const y = r1(between(next, 720, 830));
    const rx = r1(between(next, 18, 40));
    // With y from 720 to 830 and a vertical radius of at most 5, the puddles stay within the
    // street band, 700 to 844. They are joined on after it, as the band would cover them.
    return oval(x, y, rx, r1(between(next, 2, 5)), { fill: '#9fb8d0', op: 0.14 });
  });
  return page(
    lin('sky', [[0, '#0a1119'], [0.45, '#1c3041'], [1, '#3b5568']]) + // prettier-ignore
      lin('street', [[0, '#16222d'], [1, '#07101a']]), // prettier-ignore
    fillAll('url(#sky)') +
      oval(195, 120, 320, 140, { fill: '#0a131c', op: 0.8 }) +
      ridge(640, 24, 151, '#0c1620', 22) +
      skyline(700, 152, '#0a121b', '#ffd98a', 0.14) +
      band(700, 144, 'url(#street)') +
      puddles,
  );
}

export function campfire(): string {
  // The firelight is painted before the tent and logs, so it glows behind them. The logs cross at
  // 195 764, which is also the middle of the ember bar, so the three move together.
  return page(
    lin('sky', [[0, '#03050f'], [0.5, '#0c1530'], [1, '#1b2347']]) + // prettier-ignore
      glow('moon', '#fff4d6', 0.4) +
      radial('fire', [[0, '#ff8a2a', 0.6], [0.4, '#ff5a1a', 0.22], [1, '#ff5a1a', 0]]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(161, 150, 0, 560, '#ffffff', [0.5, 1.6]) +
      disc(300, 140, 26, '#fff4d6') +
      disc(300, 140, 70, 'url(#moon)') +
      ridge(640, 60, 162, '#0e1630') +
      pines(700, 14, 90, 170, 163, '#070b19') +
      ridge(760, 20, 164, '#05070f') +
      disc(195, 740, 230, 'url(#fire)') +
      poly(
        [
          [30, 760],
          [96, 660],
          [162, 760],
        ],
        '#162040',
      ) + // prettier-ignore
      poly(
        [
          [80, 760],
          [96, 700],
          [112, 760],
        ],
        { fill: '#ffb347', op: 0.7 },
      ) + // prettier-ignore
      stroke('M165 772L225 756', '#3b2417', 9) +
      stroke('M165 756L225 772', '#4a2d1c', 9) +
      box(172, 762.5, 46, 3, { fill: '#ff7a1a', op: 0.7 }, 1.5) +
      band(780, 64, '#05070f'),
  );
}

export function snowCabin(): string {
  const dark = '#4b2e1a';
  // The window's middle is 191 654, shared by both bars and the lamp glow; moving the window means
  // moving all of them. Its flat fill lies under the pane gradient, which is slightly see-through.
  // The six plank lines, 16 apart, end at 692, inside the wall's foot at 706.
  return page(
    lin('sky', [[0, '#0a1233'], [0.5, '#22397a'], [1, '#6b8fc8']]) + // prettier-ignore
      glow('moon', '#fff6dc', 0.4) +
      lin('pane', [
        [0, '#fff0b0', 0.9],
        [1, '#ff9a3a', 0.9],
      ]) + // prettier-ignore
      glow('lamp', '#ffd27a', 0.5),
    fillAll('url(#sky)') +
      starDots(171, 110, 0, 420, '#ffffff', [0.5, 1.5]) +
      disc(80, 120, 30, '#fff6dc') +
      disc(80, 120, 80, 'url(#moon)') +
      ridge(560, 90, 172, '#4a6aa6') +
      ridge(600, 60, 173, '#7d9bd0') +
      path('M-10 854V640C50 622 110 650 180 634S320 604 400 610V854Z', '#dce8ff') +
      path('M-10 854V700C60 684 130 712 210 698S340 684 400 690V854Z', '#c4d6f6') +
      box(226, 560, 14, 34, '#5a3a2a') +
      box(224, 556, 18, 6, '#e9f0ff', 2) +
      box(150, 610, 180, 96, '#6b4328') +
      repeat(6, (k) => box(150, 612 + 16 * k, 180, 1.6, dark)) +
      poly(
        [
          [136, 616],
          [240, 552],
          [344, 616],
        ],
        '#3a2a22',
      ) + // prettier-ignore
      path('M130 616L240 550L350 616Q240 602 130 616Z', '#f0f6ff') +
      box(170, 636, 42, 36, '#ffd27a') +
      box(170, 636, 42, 36, 'url(#pane)') +
      line(191, 636, 191, 672, dark, 3) +
      line(170, 654, 212, 654, dark, 3) +
      box(256, 640, 36, 66, '#3a2314') +
      disc(285, 676, 2, '#ffd27a') +
      disc(191, 654, 70, 'url(#lamp)') +
      cabinSnowPine(60, 700, 130, '#1f4a44', '#eaf2ff') +
      cabinSnowPine(360, 690, 150, '#1c423d', '#eaf2ff') +
      cabinSnowPine(24, 770, 190, '#17383a', '#f2f7ff') +
      cabinSnowPine(386, 780, 210, '#143531', '#f2f7ff'),
  );
}

export function loveNotes(): string {
  const next = rng(301);
  const hearts = repeat(26, () => {
    const x = r1(between(next, 10, 380));
    const y = r1(between(next, 20, 820));
    const scale = between(next, 0.4, 0.9);
    return at(x, y, { sx: scale }, path(heartPath, { fill: '#ffffff', op: r1(between(next, 0.2, 0.45)) }));
  });
  // Hearts are joined on before the envelope, which hides those behind it. The flap's point and
  // the large heart seal share 195 490, and the lower folds stop at 161 462 and 229 462, close to
  // the flap's edges.
  return page(
    lin('sky', [[0, '#ff9ec0'], [0.6, '#ffd0e0'], [1, '#fff0e6']]) + glow('light', '#ffffff', 0.75), // prettier-ignore
    fillAll('url(#sky)') +
      hearts +
      disc(195, 430, 230, 'url(#light)') +
      box(75, 390, 240, 160, '#fff5f8', 12) +
      stroke('M75 400L195 490L315 400', '#f2a3bd', 3) +
      stroke('M77 546L161 462M313 546L229 462', '#f2a3bd', 2.4) +
      at(195, 490, { sx: 2.4 }, path(heartPath, '#ff3d7f')) +
      at(190, 485, { sx: 1.5 }, path(heartPath, { fill: '#ff7da6', op: 0.7 })) +
      hill(770, 18, 302, '#ffb6cb'),
  );
}
