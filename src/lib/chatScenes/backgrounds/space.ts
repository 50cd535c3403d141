// Planets, portals and glowing signs.
import { r1, rng } from '#/art/kit';
import { disc, line, oval, path, poly, radial } from '#/art/svg';
import { band, between, fillAll, glow, lin, page } from '../canvas';
import { pines, repeat, ridge, starDots } from '../scenery';

export function orbit(): string {
  // The ring follows the planet in paint order, so its whole loop shows across the disc. The
  // second planet is centred at (40, 780) with radius 150, so part of it lies beyond the left side
  // and the bottom.
  return page(
    lin('sky', [[0, '#05060f'], [1, '#141a44']]) + // prettier-ignore
      radial('near', [[0, '#ffb86b'], [0.7, '#ff6b6b'], [1, '#7a1f5c']]) + // prettier-ignore
      radial('far', [[0, '#7fe7ff'], [1, '#3a3f9a']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(191, 110, 0, 844, '#ffffff', [0.4, 1.4]) +
      disc(195, 300, 70, 'url(#near)') +
      oval(195, 300, 130, 26, { line: '#ffd6a5', w: 5, op: 0.7 }, -12) +
      disc(40, 780, 150, { fill: 'url(#far)', op: 0.9 }),
  );
}

export function toonSpace(): string {
  // Black with an alpha of 22 in hex, about 13 percent. The craters darken whatever is under them
  // and keep the planet's shading visible.
  const crater = '#00000022';
  // The two pale stripes are fitted by hand to the planet at (95, 250) with radius 64. At y 224
  // the disc reaches 58.5 to either side of its centre and the stripe stops at 54.5, so it stays
  // inside the rim. Moving or resizing the planet means working the ends out again.
  return page(
    lin('sky', [[0, '#1b0b4f'], [0.6, '#4a1f9a'], [1, '#c43d9a']]) + // prettier-ignore
      radial('peach', [[0, '#ffd4a8'], [1, '#ff8e5e']]) + // prettier-ignore
      radial('cyan', [[0, '#b9f2ff'], [1, '#3bb2d6']]) + // prettier-ignore
      radial('lilac', [[0, '#e0d4ff'], [1, '#8f6cf0']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(101, 60, 0, 844, '#ffffff', [0.6, 1.8]) +
      disc(95, 250, 64, 'url(#peach)') +
      path('M40.5 224Q95 212 149.5 224M33 258Q95 248 157 258', { line: '#fff', w: 7, op: 0.25 }) +
      disc(318, 610, 82, 'url(#cyan)') +
      disc(292, 590, 12, crater) +
      disc(340, 632, 8, crater) +
      disc(324, 574, 6, crater) +
      disc(60, 700, 28, 'url(#lilac)'),
  );
}

export function milkyWay(): string {
  // The dust goes on where the band's draws end.
  const next = rng(131);
  // The ovals are laid out along a level line, 12 apart with up to 8 of jitter, and the group turn
  // in the page call tilts them all at once. The remainder picks one of the gradients m0, m1 and
  // m2, which have to be declared there under those names.
  const galaxy = repeat(46, (i) => {
    const x = -120 + 12 * i + between(next, -8, 8);
    const y = 330 + between(next, -38, 38);
    const rx = between(next, 40, 90);
    const ry = rx * between(next, 0.25, 0.5);
    return oval(r1(x), r1(y), r1(rx), r1(ry), { fill: `url(#m${i % 3})`, op: r1(between(next, 0.12, 0.3)) });
  });
  // In radians, and about the same as the -32 degrees of the galaxy group. The two values must
  // change together or the dust leaves the band.
  const tilt = -0.56;
  const dust = repeat(160, () => {
    const u = between(next, -300, 300);
    const v = between(next, -60, 60);
    const radius = r1(between(next, 0.4, 1.1));
    // Turns the point by hand around (195, 330), since the dust is placed outside the rotated
    // group. u runs along the band and v across it: u = 300, v = 0 lands near (449, 171), up and
    // to the right.
    const x = 195 + u * Math.cos(tilt) - v * Math.sin(tilt);
    const y = 330 + u * Math.sin(tilt) + v * Math.cos(tilt);
    return disc(r1(x), r1(y), radius, { fill: '#fff', op: r1(between(next, 0.4, 0.95)) });
  });
  // The light of the tent is painted last, over both the canvas and the doorway, so it tints them
  // as well as the ground around them.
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

export function timeTunnel(): string {
  const colors = ['#ff7fb0', '#5ec8e5', '#ffe066', '#9d7ad2'];
  // Ring radii grow from 40 to 424 while their opacity falls from 0.5 to 0.18. The glow comes last
  // and softens the point where the spokes meet.
  return page(
    lin('sky', [[0, '#12062e'], [0.5, '#2a0f5a'], [1, '#0e0626']]) + glow('core', '#ffffff', 0.5), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(521, 70, 0, 844, '#ffffff', [0.4, 1.3]) +
      repeat(9, (i) =>
        disc(195, 420, 40 + 48 * i, { line: colors[i % 4], w: r1(1.4 + (i % 3)), op: r1(0.5 - 0.04 * i) }),
      ) +
      repeat(24, (i) => {
        // Spokes are 15 degrees apart. Their length of 700 takes them past the corners, the
        // farthest of which is about 467 from the centre.
        const angle = (2 * Math.PI * i) / 24;
        const x = r1(195 + 700 * Math.cos(angle));
        return line(195, 420, x, r1(420 + 700 * Math.sin(angle)), '#ffffff', 1, { op: 0.07 });
      }) +
      disc(195, 420, 120, 'url(#core)'),
  );
}

export function chakraStorm(): string {
  return page(
    lin('sky', [[0, '#050c22'], [0.55, '#10285a'], [1, '#08142e']]) + glow('aura', '#47b8ff', 0.5), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(591, 40, 0, 380, '#9fd8ff', [0.4, 1.2]) +
      repeat(7, (i) => {
        const y = 70 * i;
        // The whole streak is shifted by y, so all seven share one shape, 70 apart. The S segment
        // mirrors the control point before it, which makes the join at x 180 smooth.
        const streak = `M-10 ${120 + y}C40 ${94 + y} 100 ${94 + y} 180 ${114 + y}S330 ${144 + y} 400 ${100 + y}`;
        return path(streak, { line: '#47b8ff', w: 1 + (i % 3), op: 0.16 });
      }) +
      disc(195, 390, 240, 'url(#aura)') +
      ridge(740, 70, 592, '#07102a', 12) +
      band(790, 60, '#050a1c'),
  );
}

export function scarletMoon(): string {
  const dark = '#0c0204';
  // The rings have radii from 55 to 163, so even with their line width they stay within the moon's
  // 168. The post ends at 780, where the ground of the same colour begins, and the two merge.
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

export function nineFlames(): string {
  return page(
    lin('sky', [[0, '#2a0404'], [0.5, '#a82410'], [1, '#ff8a2a']]), // prettier-ignore
    fillAll('url(#sky)') +
      starDots(631, 24, 0, 240, '#ffd9a0', [0.4, 1]) +
      repeat(9, (i) => {
        const x = 48 * i;
        // The tip height cycles over four values and the control points over three and two, a
        // pattern that repeats only after twelve, so no two of the nine flames are alike. For i =
        // 5, x is 240 and the tip is at (248, 580).
        const tip = `${x + 8} ${600 - 20 * (i % 4)}`;
        const up = `C${x - 10} ${720 - 30 * (i % 3)} ${x + 20} ${700 - 40 * (i % 2)} ${tip}`;
        const down = `C${x + 30} ${700 - 20 * (i % 3)} ${x + 60} 760 ${x + 70} 850`;
        // A flame is 90 wide at its base but the next one starts 48 further on, so they overlap
        // and the half opacity deepens the colour there. The bases at 850 end behind the dark
        // band.
        return path(`M${x - 20} 850${up}${down}Z`, { fill: '#ff7a1a', op: 0.5 });
      }) +
      band(800, 50, '#1a0404') +
      ridge(780, 60, 632, '#220505', 12),
  );
}
