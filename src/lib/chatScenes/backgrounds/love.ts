// What goes with hearts.
import { pick, r1, rng } from '#/art/kit';
import { at, box, disc, line, oval, path, poly, radial, stroke } from '#/art/svg';
import { between, CANVAS_HEIGHT, fillAll, glow, heartPath, lin, page } from '../canvas';
import { cumulusBg, hill, rayFan, repeat, starDots } from '../scenery';

/**
 * The gradient's id is fixed as `sun`, so a page that includes this must not define another `sun`.
 * It fades to nothing at the rim, leaving no visible edge on the disc it fills.
 */
const WHITE_GLOW = radial('sun', [[0, '#ffffff', 0.85], [1, '#ffffff', 0]]); // prettier-ignore

export function loveBloom(): string {
  const next = rng(8);
  const flowers = repeat(18, () => {
    const x = r1(between(next, 10, 380));
    const y = r1(between(next, 700, 830));
    const scale = between(next, 0.45, 0.8);
    const color = pick(next, ['#ffffff', '#ffe066', '#ff8fab']);
    // The stem runs from 14 below the flower up to its middle and is painted first, so the heart
    // covers its upper end.
    return line(x, r1(y + 14), x, y, '#d6336c', 1.6) + at(x, y, { sx: scale }, path(heartPath, color));
  });
  // The rays and the white glow go beneath the big heart. The smaller, paler heart sits 9 left and
  // 12 up from it, like light falling from the upper left.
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
  // The line runs from x -10 to 400, so its ends stay out of sight. It is stroked twice, wide and
  // faint and then thin and bright, which gives it a glow.
  const beat = 'M-10 640H90L110 610L125 640H150L165 560L182 700L198 640H260L275 620L290 640H400';
  const grid = { fill: '#ff2d55', op: 0.07 };
  // Grid lines stand 39 apart because 390 divides evenly by it. Twenty-two rows reach y 819; one
  // more would fall at 858, below the picture.
  return page(
    radial('v', [[0, '#6b0f25'], [1, '#12030a']]), // prettier-ignore
    fillAll('url(#v)') +
      repeat(11, (i) => box(39 * i, 0, 1, CANVAS_HEIGHT, grid)) +
      repeat(22, (i) => box(0, 39 * i, 390, 1, grid)) +
      stroke(beat, '#ff2d55', 7, { op: 0.18 }) +
      stroke(beat, '#ff5c7c', 2.4, { op: 0.8 }),
  );
}

/**
 * Leaves come first so the bloom hides their inner ends, and the outline comes last so the petal
 * strokes cannot break it. Everything is drawn around the origin, with a bloom of radius 36.
 */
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

export function cupidClouds(): string {
  const cloud = (x: number, y: number, scale: number, fill: string, op = 1) => {
    // The base is 26 high with corners of 13, so its ends are half circles. The discs reach no
    // lower than 28 while the base ends at 30, which keeps the underside flat.
    const puffs =
      disc(-30, 6, 22, fill) + disc(0, -8, 30, fill) + disc(32, 4, 24, fill) + box(-52, 4, 106, 26, fill, 13);
    // Opacity belongs to the group, not to the single shapes: the puffs overlap, and translucent
    // ones would show a seam at each overlap.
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
    // The stripes run from x -680 to 986, far past the picture, because the tilt carries them left
    // on the way down: about 449 by y 844.
    const x = 34 * (i - 20);
    const stripe = box(x, -200, 15, 1300, { fill: '#ffffff', op: 0.45 });
    // Each stripe turns about its own top point at y 0. The spacing of 34 then measures about 30
    // across the tilted stripes, so the 15-wide bars and the gaps come out nearly equal.
    return `<g transform="rotate(28 ${x} 0)">${stripe}</g>`;
  });
  return page('', fillAll('#ffd1e3') + stripes);
}

export function loveNotes(): string {
  const next = rng(301);
  const hearts = repeat(26, () => {
    const x = r1(between(next, 10, 380));
    const y = r1(between(next, 20, 820));
    const scale = between(next, 0.4, 0.9);
    // The opacity is the fourth and last draw for each heart, after x, y and scale.
    return at(x, y, { sx: scale }, path(heartPath, { fill: '#ffffff', op: r1(between(next, 0.2, 0.45)) }));
  });
  // The flap's tip at (195, 490) is where the sealing heart is placed, and the lower folds stop
  // close to the flap's edges. Moving the envelope means shifting all of these by the same amount.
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

export function loveMoon(): string {
  const next = rng(312);
  const leaves = repeat(34, (i) => {
    // Odd leaves go to the right-hand crown and even ones to the left, 17 each. Only one branch
    // runs, so every leaf uses the same number of draws.
    const x = r1(i % 2 ? between(next, 200, 290) : between(next, 90, 170));
    const y = r1(between(next, 500, 600));
    const scale = between(next, 0.6, 1.1);
    const fill = i % 2 ? '#ff6fa3' : '#ff9ec4';
    return at(x, y, { sx: scale }, path(heartPath, { fill, op: r1(between(next, 0.65, 1)) }));
  });
  // Two arcs between the same points make the crescent. The radius 86 one is a half circle
  // reaching left to x 176, and the radius 104 one returns by about x 216, leaving a moon some 40
  // thick that opens to the right.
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

/**
 * The wire is painted before the birds. Its lowest point is (195, 585), and the birds' y values of
 * 585 and 586 follow from that.
 */
export function loveBirds(): string {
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

/** A star with its middle at the origin, 264 wide. */
const GREAT_STAR = 'M0-130L36-44L132-38L58 20L82 108L0 60L-82 108L-58 20L-132-38L-36-44Z';

export function magicGirl(): string {
  // The star is painted twice: the second, at 0.708 of the size and without an outline, leaves the
  // yellow one showing as a rim.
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

export function candyLand(): string {
  // The icing has its own generator, so changing its edge does not move the sprinkles.
  const icing = rng(114);
  // Sixteen scallops of 26 lead from x -10 to 406, past the right edge. A curve dips half as far
  // as its control point, so these hang 7 to 12 deep.
  const edge = repeat(16, () => `q13 ${r1(between(icing, 14, 24))} 26 0`);
  const next = rng(115);
  const sprinkles = repeat(36, () => {
    const x = r1(between(next, 6, 370));
    const y = r1(between(next, 560, 830));
    const color = pick(next, ['#fff', '#ffe066', '#74c0fc', '#ff8787']);
    // Angles below 180 are enough, because a plain bar looks the same after half a turn.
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
