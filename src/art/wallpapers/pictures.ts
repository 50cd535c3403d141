// Wallpapers that are more than layers of motifs.
import { draw, halftone, INK, pick, r1, rng } from '../kit';
import { S } from '../motifs';
import { box, disc, path, stroke } from '../svg';
import { htShape, type PageOptions, place } from './layout';

/**
 * What a picture may borrow from print: finished layers, found by seed, with ink names already
 * turned into colours and 'paper' into this wallpaper's own. Each call starts a generator of its
 * own, so it does not disturb the picture's draws.
 */
export interface Layers {
  scatter(seed: number): string;
  confetti(seed: number): string;
}

/**
 * Returns defs and body; print sets grain and back from the row afterwards. Ids in defs start with
 * the wallpaper's id, and the endings _g and _b0 to _b2 belong to page.
 */
type Picture = (id: string, paper: string, layers: Layers) => PageOptions;

const meowtropolis: Picture = (id, _, { confetti }) => {
  const next = rng(21);
  let skyline = '';
  let x = -10;
  // Width and step are drawn apart, so houses may overlap (50 wide, the next 34 on) or leave a gap
  // (30 wide, the next 52 on).
  do {
    const height = draw(next, 120, 300);
    const width = draw(next, 30, 50);
    const top = 844 - height;
    // The pink copy goes down first, so that the purple house leaves only a rim of it above and to
    // the right.
    skyline += box(r1(x + 4), r1(top - 3), r1(width), r1(height), { fill: INK.pink, op: 0.8 });
    skyline += box(r1(x), r1(top), r1(width), r1(height), INK.purple);
    for (let y = top + 12; y < 832; y += 18) {
      // A house 30 wide gets 2 windows in a row, at 6 and 17; one 50 wide gets 4, the last at 39.
      // Stopping 8 short of the wall leaves room for the window's own 5.
      for (let slot = x + 6; slot < x + width - 8; slot += 11) {
        // The number is drawn for dark windows, too, so the count of draws depends on the house's
        // size and not on what is lit.
        if (next() < 0.55) skyline += box(r1(slot), r1(y), 5, 7, INK.yellow);
      }
    }
    x += draw(next, 34, 52);
  } while (x < 410);
  return {
    defs: halftone(`${id}_h`, INK.pink, 8, 2.2, 25),
    body:
      disc(280, 210, 120, `url(#${id}_h)`) +
      disc(276, 206, 86, INK.yellow) +
      confetti(22) +
      skyline +
      place(S.catSit, 200, 560, 7.2, 0, INK.black, INK.yellow, INK.black, { ink: INK.pink, dx: 5, dy: -4 }),
  };
};

const yarnRiot: Picture = (_, __, { scatter }) => {
  const next = rng(41);
  const point = () => {
    const x = r1(draw(next, 0, 390));
    return `${x} ${r1(draw(next, 0, 844))}`;
  };
  const threads = Array.from({ length: 4 }, () => {
    const x = r1(draw(next, -20, 390));
    let d = `M${x} ${r1(draw(next, -20, 60))}`;
    // Two handles and an end for each bend, x before y: six numbers a time, 36 for the whole
    // thread before its colour is picked.
    for (let bend = 0; bend < 6; bend++) d += `C${point()} ${point()} ${point()}`;
    return stroke(d, pick(next, [INK.pink, INK.blue, INK.red]), 2.2, { op: 0.4 });
  });
  return { body: threads.join('') + scatter(42) };
};

const loafMode: Picture = (_, paper, { confetti }) => {
  const next = rng(61);
  const shelves = [150, 300, 450, 600, 750].map(
    (y) =>
      box(-5, y, 400, 10, { fill: INK.orange, op: 0.9 }) +
      box(-5, y - 3, 400, 4, { fill: INK.burgundy, op: 0.5 }),
  );
  // The row at 900 has no shelf. Lifted by 30, its cats centre on 870, below the sheet's end at
  // 844, so only their tops can show.
  const cats = [150, 300, 450, 600, 750, 900].flatMap((y) =>
    [70, 195, 320].map((x) => {
      const offset = draw(next, -8, 8);
      const scale = draw(next, 2.7, 3.1);
      const ink = pick(next, [INK.orange, INK.burgundy, INK.sun, INK.black]);
      const mis = { ink: INK.red, dx: 2.4, dy: -1.8 };
      return place(S.catLoaf, x + offset, y - 30, scale, 0, ink, paper, INK.orange, mis);
    }),
  );
  return { body: shelves.join('') + cats.join('') + confetti(62) };
};

const spaceKitten: Picture = (id, paper, { scatter, confetti }) => ({
  defs: halftone(`${id}_h`, INK.blue, 6, 1.6, 25),
  body:
    disc(80, 700, 170, `url(#${id}_h)`) +
    confetti(81) +
    scatter(82) +
    disc(195, 360, 70, { fill: INK.aqua, op: 0.25 }) +
    disc(195, 360, 70, { line: INK.white, w: 5 }) +
    place(S.catFace, 195, 368, 4.2, -8, INK.pink, paper, INK.pink, { ink: INK.aqua, dx: 3, dy: -3 }) +
    stroke('M150 320C158 308 172 300 188 298', INK.white, 5, { op: 0.8 }),
});

/**
 * The endings 1 and 2 keep the two hearts' patterns and clip paths apart, since htShape builds its
 * ids from them.
 */
const crushMode: Picture = (id, _, { scatter }) => {
  const one = htShape(`${id}_1`, S.heart, 110, 230, 11, -14, INK.red);
  const two = htShape(`${id}_2`, S.heart, 290, 610, 13, 12, INK.pink);
  return { defs: one.defs + two.defs, body: one.body + two.body + scatter(101) };
};

const heartStatic: Picture = (_, __, { scatter }) => {
  // The last line starts at 6 * 140 = 840 and is 1.6 high, so 141 lines just fill the height of
  // 844.
  const lines = Array.from({ length: 141 }, (_line, i) =>
    box(0, 6 * i, 390, 1.6, { fill: INK.pink, op: 0.07 }),
  );
  return { body: lines.join('') + scatter(121) };
};

const mushroomRave: Picture = (_, __, { scatter }) => {
  const inks = [INK.pink, INK.orange, INK.yellow, INK.green, INK.aqua];
  const rings = inks.map((line, i) => disc(195, 420, 340 - 60 * i, { line, w: 18, op: 0.28 }));
  return { body: rings.join('') + scatter(171) };
};

const seaBeast: Picture = (_, __, { scatter }) => {
  const waves = Array.from({ length: 12 }, (_wave, i) => {
    const y = 60 + 70 * i;
    // S mirrors the handle before it, so the wave swings to the other side without a kink.
    // Starting at -10 and ending at 400 hides both ends.
    const d = `M-10 ${y}C36 ${y - 18} 84 ${y - 18} 130 ${y}S214 ${y + 18} 260 ${y}S354 ${y - 18} 400 ${y}`;
    return path(d, { line: INK.aqua, w: 3, op: 0.35 });
  });
  return { body: waves.join('') + scatter(241) };
};

const palmStatic: Picture = (_, __, { scatter }) => {
  const inks = [INK.sun, INK.orange, INK.coral, INK.pink, INK.purple];
  // Bars 24 high, one every 38, so the sun behind shows undimmed through gaps of 14.
  const stripes = inks.map((fill, i) => box(0, 310 + 38 * i, 390, 24, { fill, op: 0.8 }));
  return { body: disc(195, 420, 150, INK.sun) + stripes.join('') + scatter(261) };
};

const rainbowGoo: Picture = (_, __, { confetti }) => {
  const inks = [INK.red, INK.orange, INK.sun, INK.green, INK.blue, INK.purple];
  // The half circle at the foot adds its radius, so a drip reaches 7.5 units further than length.
  const drip = (left: number, y: number, length: number, ink: string) =>
    path(`M${left} ${y}V${y + length}A7.5 7.5 0 0 0 ${left + 15} ${y + length}V${y}Z`, ink);
  const rainbows = (
    [
      [110, 190],
      [300, 520],
    ] as const
  ).map(([x, y], g) =>
    // prettier-ignore
    inks
      .map((ink, i) => {
        const radius = 110 - 16 * i;
        // The remainders vary the drips without random numbers. The third ink of the first rainbow
        // hangs 30 + 74 % 50 = 54 on the left and 18 + 46 % 60 = 64 on the right.
        return (
          path(`M${x - radius} ${y}A${radius} ${radius} 0 0 1 ${x + radius} ${y}`, { line: ink, w: 15 }) +
          drip(x - radius - 7, y, 30 + ((37 * i + 11 * g) % 50), ink) +
          drip(x + radius - 8, y, 18 + ((23 * i + 17 * g) % 60), ink)
        );
      })
      .join(''),
  );
  return { body: rainbows.join('') + confetti(271) };
};

const catMoon: Picture = (id, paper, { confetti }) => ({
  defs: halftone(`${id}_h`, INK.violet, 7, 1.9, 25),
  body:
    box(0, 560, 390, 300, `url(#${id}_h)`) +
    confetti(51) +
    place(S.moon, 190, 380, 13, -18, INK.yellow, INK.yellow, INK.yellow, { ink: INK.pink, dx: 6, dy: -5 }) +
    place(S.catSit, 150, 222, 3.6, 0, INK.black, INK.yellow, INK.black, { ink: INK.pink, dx: 3, dy: -2 }) +
    place(S.cloud, 70, 640, 3, 0, INK.lilac, paper, INK.lilac) +
    place(S.cloud, 320, 700, 2.4, 0, INK.violet, paper, INK.violet),
});

const cosmicZine: Picture = (id, _, { scatter, confetti }) => ({
  defs: halftone(`${id}_h`, INK.orange, 7, 2.3, 25) + halftone(`${id}_h2`, INK.violet, 6, 1.7, 60),
  body:
    disc(330, 140, 150, `url(#${id}_h)`) +
    disc(40, 620, 190, `url(#${id}_h2)`) +
    confetti(211) +
    scatter(212),
});

const cactusClub: Picture = (_, __, { scatter }) => ({
  body:
    disc(300, 170, 110, { fill: INK.orange, op: 0.85 }) +
    disc(306, 164, 110, { fill: INK.sun, op: 0.7 }) +
    scatter(251),
});

/**
 * The keys must match ids in ROWS. Without a match print falls back to the row's layers, and a row
 * that has none would show only paper, spots and grain.
 */
export const PICTURES: ReadonlyMap<string, Picture> = new Map([
  ['meowtropolis', meowtropolis],
  ['yarn_riot', yarnRiot],
  ['loaf_mode', loafMode],
  ['space_kitten', spaceKitten],
  ['crush_mode', crushMode],
  ['heart_static', heartStatic],
  ['mushroom_rave', mushroomRave],
  ['sea_beast', seaBeast],
  ['palm_static', palmStatic],
  ['rainbow_goo', rainbowGoo],
  ['cat_moon', catMoon],
  ['cosmic_zine', cosmicZine],
  ['cactus_club', cactusClub],
]);
