// Streets, roofs and skylines.
import { pick, r1, rng, type Rng } from '#/art/kit';
import { at, box, disc, line, oval, path, poly, radial, stroke } from '#/art/svg';
import { band, between, fillAll, glow, lin, page } from '../canvas';
import { cumulusBg, hill, repeat, ridge, roofs, skyline, starDots } from '../scenery';

export function rainyCity(): string {
  const next = rng(111);
  // The lights are built before the page is put together, but their place in the page call decides
  // the painting: over the skyline and under the street. A light can reach down to 806, and the
  // street from 800 on covers that rim.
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

/** A building's wall with windows that are lit at random. All walls and the reflections draw on one generator. */
function litWall(next: Rng, left: number, right: number, top: number, color: string): string {
  let windows = '';
  // Rows start 16 below the top, 22 apart, and stop before 700. The street is painted from 690
  // down, so it covers the lower end of a last row such as 684 to 694.
  for (let y = top + 16; y < 700; y += 22) {
    // A window is 7 wide, and stopping short of right - 12 leaves more than 5 of bare wall beside
    // the last one. A wall from 120 to 190 gets columns at 128, 143, 158 and 173.
    for (let x = left + 8; x < right - 12; x += 15) {
      // A dark window ends here after a single draw, while a lit one goes on to draw its colour
      // and opacity. Changing the threshold or the size of a wall therefore alters everything
      // drawn later from the same generator.
      if (next() >= 0.38) continue;
      const fill = pick(next, ['#ffd98a', '#ff9ec4', '#9fd8ff']);
      windows += box(x, y, 7, 10, { fill, op: r1(between(next, 0.35, 0.9)) });
    }
  }
  // The wall is 844 high whatever its top, so it runs past the bottom of the scene; the street
  // painted afterwards covers its foot.
  return box(left, top, right - left, 844, color) + windows;
}

export function neonRain(): string {
  const next = rng(61);
  // The order of these calls fixes which draws each wall receives, so swapping two of them
  // relights both, even though the walls do not overlap. The strip between 190 and 200 stays open
  // and shows the glow behind.
  const walls =
    litWall(next, 120, 190, 250, '#151a3d') +
    litWall(next, 200, 270, 290, '#171c42') +
    litWall(next, 0, 120, 120, '#0f132f') +
    litWall(next, 270, 390, 90, '#0d1129');
  // Has to stay after the walls, as it takes up the generator where they leave it.
  const reflections = repeat(14, () => {
    const x = r1(between(next, 10, 380));
    const y = r1(between(next, 700, 830));
    const width = r1(between(next, 1.5, 3));
    const height = r1(between(next, 40, 120));
    return box(x, y, width, height, { fill: pick(next, ['#ff3d8b', '#38d9ff', '#ffd43b']), op: 0.18 });
  });
  // Each neon tube is two boxes with the same centre line: a faint one 9 wide as the halo and a
  // bright one 4 wide inside it. For the left tube both are centred on x 16.5. The street goes
  // over the feet of the walls, and the reflections go over the street.
  return page(
    lin('sky', [[0, '#080a1f'], [0.5, '#161344'], [1, '#2a1650']]) + // prettier-ignore
      glow('core', '#7a4cff', 0.45) +
      lin('street', [[0, '#1c1646'], [1, '#0a0820']]), // prettier-ignore
    fillAll('url(#sky)') +
      oval(195, 470, 150, 260, 'url(#core)') +
      walls +
      box(12, 300, 9, 190, { fill: '#ff3d8b', op: 0.2 }, 4) +
      box(14.5, 304, 4, 182, '#ff7fb3', 2) +
      box(352, 260, 9, 150, { fill: '#38d9ff', op: 0.2 }, 4) +
      box(354.5, 264, 4, 142, '#a5f0ff', 2) +
      band(690, 154, 'url(#street)') +
      reflections,
  );
}

export function thunderstorm(): string {
  const next = rng(153);
  // Wide, very flat ovals that look like water seen at a low angle. With y from 720 and a half
  // height of at most 5, they stay below the edge of the street at 700.
  const puddles = repeat(18, () => {
    const x = r1(between(next, 10, 380));
    const y = r1(between(next, 720, 830));
    const rx = r1(between(next, 18, 40));
    return oval(x, y, rx, r1(between(next, 2, 5)), { fill: '#9fb8d0', op: 0.14 });
  });
  // The dark cloud is wider than the scene, from -125 to 515, so its ends are out of view. The
  // ridge, the skyline and the street follow from back to front.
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

export function sunsetCrossing(): string {
  // Used for the signal post and its arm. The post is centred on x 315 and the two lamps sit 29 to
  // either side of it, resting just above the arm at 540.
  const iron = '#0e0618';
  // The stripes of the crossing widen by 14 and move left by 7 at each step, which keeps them
  // centred on 195. Their spacing grows with the square of i to suggest depth: the first lies at
  // 670 and is 60 wide, the last at 836.4 and is 172 wide, ending at 844.
  return page(
    lin('sky', [[0, '#3d2a7a'], [0.35, '#c04a8a'], [0.7, '#ff8a6a'], [1, '#ffd08a']]) + // prettier-ignore
      glow('sun', '#fff0c8', 0.7),
    fillAll('url(#sky)') +
      cumulusBg(110, 170, 260, '#ffd6b8', '#d9608a', 361) +
      cumulusBg(300, 270, 240, '#ffc1a0', '#b84a8a', 362) +
      cumulusBg(120, 380, 200, '#ff9a7a', '#8a3a8a', 363) +
      disc(195, 560, 230, 'url(#sun)') +
      disc(195, 570, 70, '#fff0c8') +
      skyline(650, 364, '#3a1c4e', '#ffd98a', 0.15) +
      band(650, 200, '#1c0f2e') +
      line(150, 844, 186, 650, '#5a3a6a', 3) +
      line(240, 844, 204, 650, '#5a3a6a', 3) +
      repeat(9, (i) => box(165 - 7 * i, r1(670 + 2.6 * i * i), 60 + 14 * i, r1(2 + 0.7 * i), '#3a2250')) +
      box(312, 520, 6, 320, iron) +
      box(280, 540, 70, 5, iron) +
      poly([[290, 545], [300, 545], [295, 553]], '#e8d2ff') + // prettier-ignore
      disc(286, 530, 9, '#2b0f1c') +
      disc(344, 530, 9, '#2b0f1c') +
      path('M-10 400C60 426 130 426 195 402S330 376 400 420M-10 420C60 446 130 446 195 422S330 396 400 440', { line: '#1a0c26', w: 1.4 }), // prettier-ignore
  );
}

export function ramenNight(): string {
  // Panels alternate between the two colours, and the ring on each panel takes the other one, so
  // it always stands out from its cloth.
  const cloth = ['#d9363e', '#f6ecd8'];
  return page(
    lin('sky', [[0, '#120a30'], [0.6, '#2a1a5a'], [1, '#4a2a6a']]) + glow('warm', '#ffb347', 0.45), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(601, 30, 0, 200, '#ffffff', [0.4, 1.2]) +
      disc(300, 120, 34, '#fff3b0') +
      skyline(560, 602, '#150c2e', '#ffbf5a', 0.45) +
      skyline(640, 603, '#0e0820', '#ff9a4d', 0.35) +
      repeat(8, (i) => {
        // Panels are 48 wide on a pitch of 50, which leaves a slit of 2 between them. The eighth
        // runs from 350 to 398, past the right side, so the curtain has no open end.
        const x = 50 * i;
        return (
          path(`M${x} 0H${x + 48}V72L${x + 24} 86L${x} 72Z`, cloth[i % 2]!) +
          disc(x + 24, 38, 12, { line: cloth[(i + 1) % 2], w: 4 })
        );
      }) +
      band(700, 144, '#6a3a1a') +
      line(0, 700, 390, 700, '#3a1c08', 5) +
      oval(195, 640, 190, 120, 'url(#warm)'),
  );
}

export function ninjaVillage(): string {
  // The post ends at 760, where the ground band begins, and shares its colour so that no seam
  // shows.
  const dark = '#1d0a20';
  // The mountains are painted over the sun and are slightly transparent, so a little of the sky's
  // warmth comes through them. The two rows of roofs then darken towards the viewer.
  return page(
    lin('sky', [[0, '#ff6a3d'], [0.45, '#ff9a5c'], [1, '#ffd08a']]) + glow('sun', '#fff2cf', 0.7), // prettier-ignore
    fillAll('url(#sky)') +
      disc(250, 300, 300, 'url(#sun)') +
      disc(250, 300, 110, '#fff2cf') +
      path('M-10 520L60 430L112 478L170 400L250 474L330 410L400 470V700H-10Z', { fill: '#a8365a', op: 0.8 }) +
      roofs(640, 331, '#5a1f4a', '#ffd27a') +
      roofs(710, 332, '#2b0f2e', '#ffbf5a') +
      band(760, 90, dark) +
      path('M300 760V520M284 540H316M290 560H310', { line: dark, w: 5 }),
  );
}

export function hanabiNight(): string {
  // The moon becomes a crescent through the second disc, which is coloured like the night sky and
  // set 12 right and 8 up. If the sky gradient changes, that colour has to follow.
  return page(
    lin('sky', [[0, '#060b2e'], [0.6, '#1a2570'], [1, '#6a3a8a']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(371, 90, 0, 520, '#ffffff', [0.5, 1.4]) +
      disc(70, 110, 34, '#fff4d0') +
      disc(82, 102, 30, '#0f1750') +
      roofs(700, 372, '#0a0f30', '#ffd27a') +
      roofs(770, 373, '#050820', '#ffbf5a') +
      band(800, 60, '#03061a') +
      path('M-10 640C60 674 130 674 195 640S330 590 400 650', { line: '#0a0f30', w: 1.4 }) +
      repeat(8, (i) => {
        const x = 20 + 52 * i;
        // The sine gives the row an uneven hang between 648 and 672 without any random draws: i =
        // 1 lies at about 671.6 and i = 3 at about 651.7.
        const y = r1(660 + 12 * Math.sin(1.3 * i));
        return disc(x, y, 6, { fill: '#ff7a5c', op: 0.9 }) + disc(x, y, 12, { fill: '#ff7a5c', op: 0.25 });
      }),
  );
}

export function matsuri(): string {
  const next = rng(74);
  const stalls = repeat(9, (i) => {
    // Stalls are 44 apart with up to 6 of jitter, so two starts can be as close as 32 while a
    // stall may be 40 wide; neighbours can overlap, and their shared colour lets them merge.
    const x = 10 + 44 * i + between(next, -6, 6);
    const width = between(next, 28, 40);
    // Measured up from the ground line at 770, which the stall's box also ends on. The eaves fall
    // between 730 and 748, so the lit strip, ending 14 below them, stays above the ground.
    const eaves = 770 - between(next, 22, 40);
    // Position, width and eaves are drawn before any shape is made, so the roof, the body and the
    // lit strip all fit the same stall. The narrowest width, 28, still leaves 22 for the body and
    // 12 for the light.
    const roof = [[r1(x), r1(eaves)], [r1(x + width / 2), r1(eaves - 22)], [r1(x + width), r1(eaves)]] as const; // prettier-ignore
    return (
      poly(roof, '#0a0518') +
      box(r1(x + 3), r1(eaves), r1(width - 6), r1(770 - eaves), '#0a0518') +
      box(r1(x + 8), r1(eaves + 6), r1(width - 16), 8, { fill: '#ffc86b', op: 0.8 })
    );
  });
  return page(
    lin('sky', [[0, '#050722'], [0.55, '#1a2468'], [1, '#3e2a74']]) + glow('fair', '#ffb86b', 0.5), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(71, 100, 0, 520, '#ffffff', [0.5, 1.4]) +
      oval(195, 800, 300, 150, 'url(#fair)') +
      hill(700, 24, 72, '#1a1038') +
      hill(760, 20, 73, '#0e0722', 3) +
      stalls +
      path('M0 36Q195 100 390 36M0 96Q195 150 390 96', { line: '#2b1a14', w: 1.4 }),
  );
}

export function toriiMoon(): string {
  // The pillars, beams and centre strut are separate shapes in one colour, all symmetrical around
  // x 195, so they read as a single gate.
  const gate = '#14091f';
  // Each ridge is followed by a haze band whose gradient starts fully transparent in that ridge's
  // own colour, so the band has no visible upper edge. The order matters: far ridge, far haze,
  // near ridge, near haze, gate, water. The pillars reach 680 and the water starts at 660, which
  // hides their feet. The reflected streaks shrink from 140 to 20 and stay centred; a count above
  // 18 would make the width negative.
  return page(
    lin('sky', [[0, '#150b30'], [0.45, '#5d2a6c'], [0.72, '#e8704f'], [1, '#ffb36b']]) + // prettier-ignore
      glow('halo', '#ffcf8f', 0.55) +
      lin('moon', [[0, '#fff1c8'], [1, '#ffbf7a']]) + // prettier-ignore
      lin('far', [[0, '#7a3a73', 0], [1, '#ff9a8a', 0.5]]) + // prettier-ignore
      lin('near', [[0, '#4a2260', 0], [1, '#c76a8c', 0.45]]) + // prettier-ignore
      lin('water', [[0, '#3a1c52'], [1, '#12081f']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(51, 70, 0, 260, '#ffffff', [0.5, 1.3]) +
      disc(195, 300, 260, 'url(#halo)') +
      disc(195, 300, 118, 'url(#moon)') +
      disc(160, 268, 14, { fill: '#f0b074', op: 0.5 }) +
      disc(224, 330, 20, { fill: '#f0b074', op: 0.4 }) +
      disc(200, 262, 8, { fill: '#f0b074', op: 0.45 }) +
      ridge(500, 70, 52, '#7a3a73') +
      band(470, 120, 'url(#far)') +
      ridge(560, 60, 53, '#4a2260') +
      band(530, 120, 'url(#near)') +
      box(118, 360, 16, 320, gate) +
      box(256, 360, 16, 320, gate) +
      path('M72 352Q195 320 318 352L314 372Q195 340 76 372Z', gate) +
      box(100, 394, 190, 12, gate) +
      box(186, 360, 18, 36, gate) +
      band(660, 184, 'url(#water)') +
      repeat(16, (i) =>
        box(
          195 - (140 - 8 * i) / 2,
          670 + 9 * i,
          140 - 8 * i,
          2.2,
          { fill: '#ffd9a0', op: r1(0.55 - 0.03 * i) },
          1,
        ),
      ),
  );
}

export function retroDrive(): string {
  // The bars across the sun grow from 3 to 11 in height and move further apart towards the
  // horizon. The ground at 450 then covers the lower part of the sun. The grid lines are 12 apart
  // at the horizon and 90 apart at y 844, which gives the perspective, and the bright bar painted
  // last covers their upper ends.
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

export function kinderDay(): string {
  // The fence posts run from 610 to 654, and the road painted after them from 640 hides their
  // lower 14 units. The flag starts at x 196, the right edge of its pole, and the pole overlaps
  // the tip of the roof by 4. The windows come from a list because their spacing is uneven.
  return page(
    lin('sky', [[0, '#4fb8ff'], [1, '#d6f2ff']]), // prettier-ignore
    fillAll('url(#sky)') +
      cumulusBg(90, 200, 200, '#ffffff', '#d6ecf8', 541) +
      cumulusBg(300, 330, 220, '#ffffff', '#d6ecf8', 542) +
      hill(600, 20, 543, '#8fdc7a', 2) +
      box(70, 470, 250, 140, { fill: '#fff4d6', line: '#e0c890', w: 3 }) +
      poly(
        [
          [52, 474],
          [195, 396],
          [338, 474],
        ],
        '#e8564a',
      ) + // prettier-ignore
      box(170, 530, 50, 80, '#8a5a2b') +
      [92, 120, 252, 280]
        .map((x) => box(x, 500, 28, 30, { fill: '#bfeaff', line: '#8a6a3a', w: 3 }))
        .join('') +
      box(193, 360, 3, 40, '#7a5a3a') +
      poly(
        [
          [196, 362],
          [226, 372],
          [196, 384],
        ],
        '#ffd23d',
      ) + // prettier-ignore
      repeat(17, (i) => box(24 * i, 610, 14, 44, { fill: '#ffffff', line: '#d0d0d0', w: 1.5 })) +
      band(640, 204, '#6a707c') +
      band(640, 8, '#9aa0aa'),
  );
}

/**
 * Drawn around the point (0, 0), so the scene can choose where it goes. The body covers the lower
 * end of the stem, and the ribs and the face go on top of the body. The string is built once, when
 * the module loads.
 */
const PUMPKIN =
  path('M-2-18C-3-24 0-28 6-29L8-25C4-24 3-21 4-18Z', '#2d6a4f') +
  oval(0, 0, 26, 20, '#ff7b00') +
  stroke('M-9-18C-14-8-14 8-9 18M9-18C14-8 14 8 9 18', '#d95f00', 2, { op: 0.6 }) +
  path('M-14-2L-8-11L-2-2ZM2-2L8-11L14-2Z', '#3b1f00') +
  path('M-16 4L-11 7L-7 4L-3 8L0 5L3 8L7 4L11 7L16 4C13 12 7 15 0 15S-13 12-16 4Z', '#3b1f00');

export function spooky(): string {
  const house = '#150c24';
  // Hides the browser's global window inside this function; here the name means a lit pane with
  // its top left corner at x, y.
  const window = (x: number, y: number) => box(x, y, 14, 18, '#ffc94d', 2);
  // A stone 30 wide standing on y 700. The curve's control points are at 648, but the arch itself
  // rises only to 652.
  const tomb = (x: number) => path(`M${x} 700V664C${x} 648 ${x + 30} 648 ${x + 30} 664V700Z`, '#241640');
  // The house is one path of three pieces that touch at x 120 and x 160. The hill is painted after
  // the house and the stones, so it passes in front of their feet, and the pumpkin comes last, in
  // front of the hill.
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
