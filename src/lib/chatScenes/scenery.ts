// What the pictures behind chats have in common: hills, woods, towns and clouds on a canvas of 390 by 844. Shapes run
// a little past its edges. The order of the draws is part of every picture.
import { r1, rng } from '#/art/kit';
import { box, disc, oval, path, poly, stroke } from '#/art/svg';
import { between, CANVAS_HEIGHT, CANVAS_WIDTH } from './canvas';

const LEFT = -10;
const RIGHT = CANVAS_WIDTH + 10;
const BOTTOM = CANVAS_HEIGHT + 10;

/** A wavy band of ground down to the canvas's foot. */
export function hill(y: number, amp: number, seed: number, color: string, bumps = 2): string {
  const next = rng(seed);
  // Each bump is a rise and a dip, so bumps 1 gives two curves of 205 units: the first bends
  // around x 92.5 and ends at 195.
  const width = (RIGHT - LEFT) / (2 * bumps);
  let d = `M${LEFT} ${BOTTOM}L${LEFT} ${y}`;
  for (let i = 0; i < 2 * bumps; i++) {
    // The swing is 0.6 to 1.2 times amp, but a quadratic curve goes only about halfway to its
    // control point, so with amp 44 the crests show as roughly 13 to 26 units.
    const swing = amp * (0.6 + 0.6 * next());
    const top = y + (i % 2 ? swing : -swing);
    const end = y - 6 + 12 * next();
    d += `Q${r1(LEFT + width * (i + 0.5))} ${r1(top)} ${r1(LEFT + width * (i + 1))} ${r1(end)}`;
  }
  return path(`${d}L${RIGHT} ${BOTTOM}Z`, color);
}

/** A row of pines on a line; with `light`, their tips catch some. */
export function pines(
  y: number,
  count: number,
  low: number,
  high: number,
  seed: number,
  color: string,
  light?: string,
): string {
  const next = rng(seed);
  return repeat(count, (i) => {
    // Trees are spaced evenly, then shifted by up to 12 units either way. The division needs a
    // count of at least 2.
    const x = (CANVAS_WIDTH / (count - 1)) * i - 12 + 24 * next();
    const height = between(next, low, high);
    const triangle = (half: number, foot: number, paint: string) =>
      poly(
        [
          [r1(x), r1(y - height)],
          [r1(x + half), r1(foot)],
          [r1(x - half), r1(foot)],
        ],
        paint,
      );
    const tree = triangle(0.21 * height, y, color);
    // The lit tip shares the tree's apex and stays inside its sides: at height 100 its foot lies
    // 34 below the apex with a half width of 6.72, where the tree's is 7.14.
    return light ? tree + triangle(0.0672 * height, y - 0.66 * height, light) : tree;
  });
}

export function starDots(
  seed: number,
  count: number,
  top: number,
  bottom: number,
  color: string,
  [small, large]: readonly [number, number] = [0.6, 1.6],
): string {
  const next = rng(seed);
  // Four draws go to each star in a fixed order, so raising count adds stars and leaves the
  // earlier ones where they were.
  return repeat(count, () => {
    const x = CANVAS_WIDTH * next();
    const y = between(next, top, bottom);
    const radius = between(next, small, large);
    return disc(r1(x), r1(y), r1(radius), { fill: color, op: r1(0.4 + 0.6 * next()) });
  });
}

/** Flat-topped buildings with lit windows. */
export function skyline(y: number, seed: number, building: string, window: string, lit = 0.35): string {
  const next = rng(seed);
  let body = '';
  for (let x = LEFT; x < RIGHT;) {
    const width = 30 + 28 * next();
    const height = 60 + 130 * next();
    body += box(r1(x), r1(y - height), r1(width), r1(height + 400), building);
    for (let row = y - height + 10; row < y - 8; row += 16) {
      for (let column = x + 6; column < x + width - 8; column += 11) {
        // A dark window uses one draw and a lit one two, so another lit value also changes the
        // buildings that follow.
        if (next() >= lit) continue;
        body += box(r1(column), r1(row), 5, 7, { fill: window, op: r1(0.5 + 0.5 * next()) });
      }
    }
    x += width + 4 * next();
  }
  return body;
}

/** One cloud, lit from above. */
export function cumulusBg(
  cx: number,
  cy: number,
  width: number,
  light: string,
  shade: string,
  seed: number,
): string {
  const next = rng(seed);
  const count = Math.max(4, Math.round(width / 30));
  const puffs = Array.from({ length: count }, (_, i) => {
    const f = (i + 0.5) / count;
    // Puffs shrink towards both ends. At width 100 the base radius is 8 to 13, and at f 0.125 it
    // is multiplied by about 0.68.
    const radius = (0.08 * width + 0.05 * width * next()) * (1 - 0.85 * Math.abs(f - 0.5));
    const x = cx - width / 2 + width * f - 5 + 10 * next();
    return { x, y: cy - Math.sin(Math.PI * f) * 0.07 * width, radius };
  });
  // Later shapes cover earlier ones. All shaded puffs come before the lit ones, so no shade lands
  // on a lit neighbour, and the smaller, higher lit discs leave a rim of shade below.
  return (
    oval(cx, r1(cy + 0.06 * width), r1(0.52 * width), r1(0.07 * width), shade) +
    puffs.map(({ x, y, radius }) => disc(r1(x), r1(y + 0.35 * radius), r1(radius), shade)).join('') +
    puffs
      .map(({ x, y, radius }) => disc(r1(x - 0.08 * radius), r1(y - 0.06 * radius), r1(0.9 * radius), light))
      .join('') +
    oval(cx, r1(cy + 0.035 * width), r1(0.46 * width), r1(0.05 * width), light)
  );
}

/** A jagged band of mountains. */
export function ridge(y: number, height: number, seed: number, color: string, steps = 14): string {
  const next = rng(seed);
  const crest = repeat(steps + 1, (i) => {
    const x = LEFT + ((RIGHT - LEFT) * i) / steps;
    return `L${r1(x)} ${r1(y - next() * height)}`;
  });
  return path(`M${LEFT} ${BOTTOM}L${LEFT} ${y}${crest}L${RIGHT} ${BOTTOM}Z`, color);
}

/** Small houses under round roofs. */
export function roofs(y: number, seed: number, wall: string, window?: string): string {
  const next = rng(seed);
  let body = '';
  for (let x = LEFT; x < RIGHT;) {
    const width = 46 + 38 * next();
    const height = 34 + 40 * next();
    const eaves = r1(y - height + 18);
    const middle = r1(x + width / 2);
    body += box(r1(x + 6), r1(y - height + 16), r1(width - 12), r1(height + 400), wall);
    // Two curves share their ends at the eaves. Measured down from y - height, the upper one
    // passes the middle at 5 and the lower at 13, so the roof is 8 thick there and closes to
    // points.
    body += path(
      `M${r1(x - 6)} ${eaves}Q${middle} ${r1(y - height - 8)} ${r1(x + width + 6)} ${eaves}` +
        `Q${middle} ${r1(y - height + 8)} ${r1(x - 6)} ${eaves}Z`,
      wall,
    );
    // Without a window colour no draw is spent here, so the same seed gives a different row of
    // houses with and without one.
    if (window && next() < 0.5) {
      body += box(r1(x + 0.4 * width), r1(y - height + 30), 6, 9, { fill: window, op: 0.85 });
    }
    // Neighbouring roofs overlap by 8 to 16 units, since each hangs 6 over both sides, while the
    // inset walls stay 8 to 16 apart.
    x += width - 4 + 8 * next();
  }
  return body;
}

/** A line that a child drew. */
export function crayon(
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  color: string,
  width: number,
  seed: number,
  jitter = 3,
): string {
  const next = rng(seed);
  const way = repeat(7, (i) => {
    const x = x1 + ((x2 - x1) * (i + 1)) / 7 + between(next, -jitter, jitter);
    const y = y1 + ((y2 - y1) * (i + 1)) / 7 + between(next, -jitter, jitter);
    return `L${r1(x)} ${r1(y)}`;
  });
  return stroke(`M${x1} ${y1}${way}`, color, width, { op: 0.92 });
}

/** A pine with snow on its three tiers. */
export function cabinSnowPine(x: number, y: number, height: number, green: string, snow: string): string {
  // Measured from the top, the tiers span 0 to 0.5, 0.3 to 0.8 and 0.6 to 1.1 of the height, and
  // each is painted over the foot of the one above.
  const tiers = repeat(3, (i) => {
    const top = y - height + 0.3 * height * i;
    const tall = 0.5 * height;
    const half = (tall * (0.55 + 0.28 * i)) / 2;
    const side = 0.6 * half;
    const edge = r1(top + 0.55 * tall);
    return (
      poly(
        [
          [x, r1(top)],
          [r1(x + half), r1(top + tall)],
          [r1(x - half), r1(top + tall)],
        ],
        green,
      ) +
      path(
        `M${x} ${r1(top)}L${r1(x + side)} ${edge}Q${x} ${r1(top + 0.7 * tall)} ${r1(x - side)} ${edge}Z`,
        snow,
      )
    );
  });
  return box(r1(x - 1.6), y - 4, 3.2, 6, '#3a2a22') + tiers;
}

/** The texts of `count` shapes, one after another. */
export function repeat(count: number, draw: (index: number) => string): string {
  // Indexes run upward from 0, which keeps the callers' random draws in order; a count of 0 gives
  // an empty text.
  return Array.from({ length: count }, (_, i) => draw(i)).join('');
}

/** Thin triangles of light around a point; each fills `share` of its place. */
export function rayFan(
  count: number,
  x: number,
  y: number,
  reach: number,
  share: number,
  color: string,
  op = 1,
): string {
  // A turn counts places, not degrees: with count 12 and share 0.5, ray 1 runs from 30 to 45
  // degrees.
  const on = (turn: number) => {
    const angle = (2 * Math.PI * turn) / count;
    return [r1(x + reach * Math.cos(angle)), r1(y + reach * Math.sin(angle))] as const;
  };
  return repeat(count, (i) => poly([[x, y], on(i), on(i + share)], op === 1 ? color : { fill: color, op }));
}
