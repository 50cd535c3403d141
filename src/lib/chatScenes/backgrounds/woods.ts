// Pines, with fog, snow or a fire.
import { r1, rng } from '#/art/kit';
import { box, disc, line, oval, path, poly, radial, stroke } from '#/art/svg';
import { band, between, fillAll, glow, lin, page } from '../canvas';
import { cabinSnowPine, hill, pines, repeat, ridge, starDots } from '../scenery';

export function fireflyWoods(): string {
  const next = rng(121);
  // Five draws make a tree, the last of them inside the crown's oval, so their order fixes the
  // whole wood. A trunk may fall outside the canvas, but its crown still reaches in: at x -20 and
  // width 14 the centre is -13, and a radius of at least 70 brings the crown to 57 or beyond.
  const trees = repeat(7, () => {
    const x = between(next, -20, 410);
    const width = between(next, 14, 26);
    const y = r1(between(next, 40, 160));
    const rx = r1(between(next, 70, 110));
    const crown = oval(r1(x + width / 2), y, rx, r1(between(next, 60, 90)), '#0a1d14');
    return box(r1(x), 0, r1(width), 844, '#07140e') + crown;
  });
  // The pale light lies behind the trees, which stand out dark against it. The hill comes last, in
  // front of the trunks that run the full height of the canvas.
  return page(
    lin('bg', [[0, '#12382a'], [0.6, '#0c2419'], [1, '#050d09']]) + // prettier-ignore
      radial('m', [[0, '#d8ffcf', 0.35], [1, '#d8ffcf', 0]]), // prettier-ignore
    fillAll('url(#bg)') + disc(200, 250, 220, 'url(#m)') + trees + hill(760, 26, 122, '#06110b', 3),
  );
}

/**
 * Four rows of pines go from far to near, each darker than the one before. A band of mist follows
 * each of the first three and pales that row before the next is painted over it, so rows and bands
 * have to keep taking turns. The last band is solid ground.
 */
export function mistyForest(): string {
  // The colour stays the same and only its opacity rises and falls, so a band shows no edge at its
  // top or bottom. The one from 380 to 640 is thickest at 510.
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

/**
 * The ground has the colour of the nearest pines and starts at 789, one above their 790, so no
 * seam shows. The shafts of light are painted last, over the trees. Both use one gradient, which
 * is measured on each shape's own box and so fades from 0.13 at the top to nothing at 800.
 */
export function spiritForest(): string {
  const mist = (id: string, peak: number) =>
    lin(id, [[0, '#9fe8d4', 0], [0.5, '#9fe8d4', peak], [1, '#9fe8d4', 0]]); // prettier-ignore
  return page(
    lin('sky', [[0, '#0c3b3d'], [0.6, '#145a52'], [1, '#0a2a2a']]) + // prettier-ignore
      glow('moon', '#bff7e6', 0.5) +
      mist('far', 0.28) +
      mist('near', 0.32) +
      lin('shaft', [[0, '#d8fff1', 0.13], [1, '#d8fff1', 0]]), // prettier-ignore
    fillAll('url(#sky)') +
      disc(195, 260, 230, 'url(#moon)') +
      pines(560, 11, 280, 420, 341, '#0a2023') +
      band(470, 220, 'url(#far)') +
      pines(660, 9, 260, 420, 342, '#071619') +
      band(580, 200, 'url(#near)') +
      pines(790, 7, 300, 520, 343, '#04100f') +
      band(789, 55, '#04100f') +
      poly([[120, 0], [170, 0], [260, 800], [60, 800]], 'url(#shaft)') + // prettier-ignore
      poly([[250, 0], [280, 0], [380, 800], [260, 800]], 'url(#shaft)'), // prettier-ignore
  );
}

/**
 * The fire's glow is laid over the hills and pines but under the tent, the logs and the ground,
 * which keep their own colours. The logs cross at (195, 764), and the glowing bar is centred
 * there: to move the fire, shift all three and the glow together. The tent and its lit opening
 * share the middle line x = 96.
 */
export function campfire(): string {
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

/**
 * Slopes and rows of pines take turns from far to near, at 600, 640, 680, 740 and 770. Swapping
 * two would put a distant layer in front of a nearer one.
 */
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

/**
 * The cabin is built from the back: wall, log seams, roof, snow, window, door. The snow's lower
 * edge bends up to 609 in the middle, which leaves a dark strip of the roof showing above 616. The
 * window bars cross at (191, 654), also the centre of the lamplight, which comes after the door so
 * that it falls on the wall around the window too.
 */
export function snowCabin(): string {
  const dark = '#4b2e1a';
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
