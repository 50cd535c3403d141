/*
 * Builds another set of page-sized SVG scenes, from a tunnel of rings to a pond and a noodle
 * stall. Each exported function joins its shapes from back to front and passes them to page after
 * any gradients they use. Repeated objects come from small local functions or from loops, where
 * remainders of the index vary colour, width and height without random draws. Two scenes share a
 * helper that scatters pale discs.
 */
import { r1, rng } from '#/art/kit';
import { box, disc, line, oval, path, poly, stroke } from '#/art/svg';
import { band, between, fillAll, glow, lin, page } from '../canvas';
import { crayon, cumulusBg, hill, repeat, ridge, skyline, starDots } from '../scenery';
import { hatch } from './hatch';

/** Discs of faint white, scattered from one generator. */
function softDiscs(
  seed: number,
  count: number,
  bottom: number,
  radius: readonly [number, number],
  opacity: readonly [number, number],
): string {
  // A new generator for each call, so the same seed and ranges give the same discs. Every disc
  // uses four draws, in the order x, y, radius, opacity; a larger count adds discs without moving
  // the earlier ones.
  const next = rng(seed);
  return repeat(count, () => {
    const x = r1(between(next, 0, 390));
    const y = r1(between(next, 0, bottom));
    // The pair is spread into the low and high bounds. Only middles are kept within the ranges
    // above, so a disc may hang over an edge.
    const r = r1(between(next, ...radius));
    return disc(x, y, r, { fill: '#ffffff', op: r1(between(next, ...opacity)) });
  });
}

export function toonSkyHop(): string {
  // x and y are the top left corner of the wall. The roof overhangs it by 6 on both sides and
  // starts 2 below its top, so no gap shows, and the door ends level with the wall's foot.
  const cottage = (x: number, y: number) =>
    box(x, y, 42, 30, '#fffaf0') +
    poly(
      [
        [x - 6, y + 2],
        [x + 21, y - 24],
        [x + 48, y + 2],
      ],
      '#ff7a6a',
    ) + // prettier-ignore
    box(x + 16, y + 12, 10, 18, '#8a5a2b');
  // The crown spans y - 36 to y - 8 and the trunk starts at y - 14, so the crown is painted second
  // to hide the trunk's top.
  const tree = (x: number, y: number) =>
    box(x - 2, y - 14, 4, 20, '#8a5a2b') + disc(x, y - 22, 14, '#3fa84a');
  return page(
    lin('sky', [[0, '#3fb0ff'], [0.6, '#a8e2ff'], [1, '#e6f8ff']]) + glow('sun', '#fff6a0', 0.8), // prettier-ignore
    fillAll('url(#sky)') +
      disc(318, 120, 150, 'url(#sun)') +
      disc(318, 120, 46, '#ffe14d') +
      cumulusBg(70, 250, 220, '#ffffff', '#cfe9f7', 501) +
      cumulusBg(310, 430, 240, '#ffffff', '#cfe9f7', 502) +
      cumulusBg(90, 590, 260, '#ffffff', '#cfe9f7', 503) +
      hill(730, 24, 504, '#7be08a', 2) +
      hill(780, 18, 505, '#53c46a', 2) +
      cottage(40, 722) +
      cottage(300, 738) +
      tree(150, 760) +
      tree(232, 770),
  );
}

export function dorayakiRain(): string {
  // The discs may reach below y 690, so the table is painted after them and covers those parts.
  // The plate comes last, to lie across the table's edge.
  return page(
    lin('sky', [[0, '#ffe58a'], [0.5, '#ffc978'], [1, '#ff9f66']]), // prettier-ignore
    fillAll('url(#sky)') +
      softDiscs(511, 22, 700, [14, 44], [0.1, 0.22]) +
      band(690, 154, '#c98a4a') +
      repeat(6, (i) => line(0, 705 + 28 * i, 390, 705 + 28 * i, '#a8683a', 2, { op: 0.7 })) +
      line(0, 690, 390, 690, '#8a5a2a', 4) +
      oval(195, 700, 130, 18, { fill: '#fff6e8', line: '#d9b98a', w: 3 }),
  );
}

export function timeTunnel(): string {
  const colors = ['#ff7fb0', '#5ec8e5', '#ffe066', '#9d7ad2'];
  // Ring colours repeat after four and widths after three, so a pairing would return only after
  // twelve and all nine rings differ. Opacity falls from 0.5 to 0.18 as the radius grows from 40
  // to 424.
  return page(
    lin('sky', [[0, '#12062e'], [0.5, '#2a0f5a'], [1, '#0e0626']]) + glow('core', '#ffffff', 0.5), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(521, 70, 0, 844, '#ffffff', [0.4, 1.3]) +
      repeat(9, (i) =>
        disc(195, 420, 40 + 48 * i, { line: colors[i % 4], w: r1(1.4 + (i % 3)), op: r1(0.5 - 0.04 * i) }),
      ) +
      repeat(24, (i) => {
        // 24 spokes stand 15 degrees apart. Their length of 700 is more than the 467 or so from
        // the middle to the farthest corner, so no end shows.
        const angle = (2 * Math.PI * i) / 24;
        const x = r1(195 + 700 * Math.cos(angle));
        return line(195, 420, x, r1(420 + 700 * Math.sin(angle)), '#ffffff', 1, { op: 0.07 });
      }) +
      disc(195, 420, 120, 'url(#core)'),
  );
}

export function doorField(): string {
  // x is the middle of the pipe, whose body runs from y - 36 to y + 28. The light oval forms the
  // rim and the dark one, 8 narrower on each side, the opening, so their order matters.
  const pipe = (x: number, y: number, width: number) =>
    box(x - width / 2, y - 36, width, 64, '#9aa0aa', 4) +
    oval(x, y - 36, width / 2, 12, '#b9bfc9') +
    oval(x, y - 36, width / 2 - 8, 8, '#3a3f48');
  const edge = '#b03a6a';
  // The third pipe comes after the other two because it lies on top: its body ends at 678, below
  // their rims at 664 and 674. The door's glow is painted before the door and stays behind it.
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

export function snackSky(): string {
  return page(
    lin('sky', [[0, '#6fd0ff'], [0.55, '#ffd0f0'], [1, '#fff0d8']]), // prettier-ignore
    fillAll('url(#sky)') +
      softDiscs(551, 26, 844, [6, 22], [0.12, 0.28]) +
      cumulusBg(80, 180, 190, '#ffffff', '#cfe9f7', 552) +
      cumulusBg(310, 420, 210, '#ffffff', '#f6d6ea', 553) +
      cumulusBg(100, 640, 230, '#ffffff', '#cfe9f7', 554) +
      hill(770, 18, 555, '#8fdc7a', 2),
  );
}

export function crayonWorld(): string {
  const wall = '#c0392b';
  // There are no gradients here, so the first argument is empty. The sky and grass hatches go
  // first and the house over them; its roof strokes meet at 130 360 and reach 10 beyond each wall.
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

export function sunsetStroll(): string {
  const dark = '#2a0f2e';
  // top is the upper end of the pole, and the crossarm sits 20 below it, reaching 22 to either
  // side. The wire's ends are written out by hand to fit: pole(50, 560) gives 28 580 and pole(330,
  // 580) gives 352 600, so a moved pole needs a new wire.
  const pole = (x: number, top: number) => box(x - 3, top, 6, 200, dark) + box(x - 22, top + 20, 44, 5, dark);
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

export function chakraStorm(): string {
  return page(
    lin('sky', [[0, '#050c22'], [0.55, '#10285a'], [1, '#08142e']]) + glow('aura', '#47b8ff', 0.5), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(591, 40, 0, 380, '#9fd8ff', [0.4, 1.2]) +
      repeat(7, (i) => {
        const y = 70 * i;
        // All seven streaks have one shape, shifted down by 70 each time. The S command mirrors
        // the control point before it, which keeps the joint at x 180 smooth.
        const streak = `M-10 ${120 + y}C40 ${94 + y} 100 ${94 + y} 180 ${114 + y}S330 ${144 + y} 400 ${100 + y}`;
        return path(streak, { line: '#47b8ff', w: 1 + (i % 3), op: 0.16 });
      }) +
      disc(195, 390, 240, 'url(#aura)') +
      ridge(740, 70, 592, '#07102a', 12) +
      band(790, 60, '#050a1c'),
  );
}

export function ramenNight(): string {
  const cloth = ['#d9363e', '#f6ecd8'];
  return page(
    lin('sky', [[0, '#120a30'], [0.6, '#2a1a5a'], [1, '#4a2a6a']]) + glow('warm', '#ffb347', 0.45), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(601, 30, 0, 200, '#ffffff', [0.4, 1.2]) +
      disc(300, 120, 34, '#fff3b0') +
      skyline(560, 602, '#150c2e', '#ffbf5a', 0.45) +
      skyline(640, 603, '#0e0820', '#ff9a4d', 0.35) +
      repeat(8, (i) => {
        const x = 50 * i;
        // Panels are 48 wide and 50 apart, leaving a gap of 2, and hang to a point at y 86. The
        // ring takes the other of the two cloth colours, so it stands out on both kinds.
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

export function scarletMoon(): string {
  const dark = '#0c0204';
  return page(
    lin('sky', [[0, '#080103'], [0.5, '#3a0a14'], [1, '#7a1420']]) + glow('halo', '#ff3a48', 0.55), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(611, 30, 0, 300, '#ffb0b0', [0.4, 1]) +
      disc(195, 330, 260, 'url(#halo)') +
      disc(195, 330, 168, '#c81f2c') +
      repeat(5, (i) => disc(195, 330, 55 + 27 * i, { line: '#7a0a14', w: 3, op: r1(0.8 - 0.1 * i) })) +
      ridge(700, 70, 612, '#1a0508', 14) +
      band(780, 70, dark) +
      path('M300 780V600M286 620H314M290 640H310', { line: dark, w: 5 }),
  );
}

export function toadPond(): string {
  // Each entry is the middle of a pad and its half width; the height is 0.3 of that, as seen from
  // a low angle. The two flowers are placed by hand on the third and fourth pads and do not follow
  // them.
  const pads = [[90, 560, 58], [250, 640, 66], [330, 520, 44], [70, 760, 70], [200, 740, 50]] as const; // prettier-ignore
  const reeds = [[14, 700], [30, 660], [372, 720], [352, 680]] as const; // prettier-ignore
  return page(
    lin('sky', [[0, '#061a2a'], [1, '#14405a']]) + // prettier-ignore
      glow('moon', '#fff3b0', 0.5) +
      lin('water', [[0, '#14506a'], [1, '#062a3a']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(621, 40, 0, 330, '#ffffff', [0.4, 1.2]) +
      disc(290, 130, 40, '#fff3b0') +
      disc(290, 130, 80, 'url(#moon)') +
      band(380, 464, 'url(#water)') +
      oval(290, 440, 30, 6, { fill: '#fff3b0', op: 0.35 }) +
      oval(290, 470, 20, 4, { fill: '#fff3b0', op: 0.2 }) +
      repeat(10, (i) =>
        path(`M${(83 * i) % 390} ${420 + 38 * i}q20 -6 40 0`, { line: '#7fd0e0', w: 1.5, op: 0.3 }),
      ) +
      pads
        .map(
          ([x, y, r]) =>
            oval(x, y, r, 0.3 * r, '#2f9a4a') + line(x, y, x + 0.9 * r, y - 0.08 * r, '#0a2a3a', 2),
        )
        .join('') +
      disc(330, 513, 9, '#ff9ad5') +
      disc(72, 750, 10, '#ffffff') +
      reeds
        .map(([x, top]) => {
          // Places the two control points a third of the way from each end, and 4 to either side
          // gives a slight S. For the reed at 14 with top 700, third is 50 and the points are 10
          // 800 and 18 750.
          const third = (850 - top) / 3;
          const stem = `M${x} 850C${x - 4} ${r1(850 - third)} ${x + 4} ${r1(top + third)} ${x} ${top}`;
          return path(stem, { line: '#1f6a3a', w: 5 }) + oval(x, top - 10, 5, 16, '#6a4a2a');
        })
        .join(''),
  );
}

export function gadgetSky(): string {
  // The clouds follow the sun's glow and so stay in front of it. The trail is a dashed line, marks
  // of 2 with gaps of 12, and lies over the clouds.
  return page(
    lin('sky', [[0, '#3fb5ff'], [0.6, '#9fe0ff'], [1, '#e6f8ff']]) + glow('sun', '#ffffff', 0.85), // prettier-ignore
    fillAll('url(#sky)') +
      disc(300, 150, 200, 'url(#sun)') +
      cumulusBg(100, 160, 240, '#ffffff', '#b5dcf5', 411) +
      cumulusBg(300, 330, 230, '#ffffff', '#b5dcf5', 412) +
      cumulusBg(90, 520, 250, '#ffffff', '#b5dcf5', 413) +
      cumulusBg(320, 690, 260, '#ffffff', '#b5dcf5', 414) +
      stroke('M0 700C60 740 150 720 230 640S320 440 400 420', '#ffffff', 3, { op: 0.8, dash: '2 12' }),
  );
}

export function kinderDay(): string {
  // The flagpole runs down to y 400, past the roof's peak at 396, so it shows no gap. The fence
  // pickets reach 654, and the road from 640 is painted over their lower ends; the thin lighter
  // band must follow the road, since both start at 640.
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

export function nineFlames(): string {
  return page(
    lin('sky', [[0, '#2a0404'], [0.5, '#a82410'], [1, '#ff8a2a']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(631, 24, 0, 240, '#ffd9a0', [0.4, 1]) +
      repeat(9, (i) => {
        // Flames start 48 apart but are 90 wide at the foot, so neighbours overlap, and at half
        // opacity the overlaps look denser.
        const x = 48 * i;
        // Tip heights repeat after four flames, and the bends below after three and two, so the
        // full shape would recur only after twelve. For i = 5, x is 240 and the tip is 248 580.
        const tip = `${x + 8} ${600 - 20 * (i % 4)}`;
        const up = `C${x - 10} ${720 - 30 * (i % 3)} ${x + 20} ${700 - 40 * (i % 2)} ${tip}`;
        const down = `C${x + 30} ${700 - 20 * (i % 3)} ${x + 60} 760 ${x + 70} 850`;
        return path(`M${x - 20} 850${up}${down}Z`, { fill: '#ff7a1a', op: 0.5 });
      }) +
      band(800, 50, '#1a0404') +
      ridge(780, 60, 632, '#220505', 12),
  );
}
