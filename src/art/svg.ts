// Short words for SVG text, y pointing down. Only what Android's parser draws as well: no style, filter, mask or use,
// and no gradient on a straight stroked line.

/** A colour to fill with, or more. What isn't named isn't painted. */
export type Paint =
  | string
  | {
      fill?: string;
      line?: string;
      /** Of the line. */
      w?: number;
      /** Of the whole shape. */
      op?: number;
      fillOp?: number;
      lineOp?: number;
      /** Round ends and corners of the line. */
      round?: boolean;
      dash?: string;
    };

/**
 * A landmark of an outline. The curve runs smoothly through it; "h" makes it level there (a top or a bottom), "v"
 * upright (the widest place of a side), "c" leaves a corner (a tip or a notch).
 */
export type Mark = readonly [x: number, y: number, kind?: 'h' | 'v' | 'c'];

export type Stop = readonly [offset: number, color: string, opacity?: number];

export function disc(x: number, y: number, r: number, paint: Paint): string {
  return `<circle cx="${x}" cy="${y}" r="${r}"${painted(paint)}/>`;
}

export function oval(x: number, y: number, rx: number, ry: number, paint: Paint, turn = 0): string {
  const turned = turn ? ` transform="rotate(${turn} ${x} ${y})"` : '';
  return `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}"${painted(paint)}${turned}/>`;
}

/** From its top left corner. */
export function box(x: number, y: number, w: number, h: number, paint: Paint, corner = 0): string {
  return `<rect x="${x}" y="${y}" width="${w}" height="${h}"${corner ? ` rx="${corner}"` : ''}${painted(paint)}/>`;
}

export function poly(points: readonly (readonly [number, number])[], paint: Paint): string {
  return `<polygon points="${points.map(([x, y]) => `${x},${y}`).join(' ')}"${painted(paint)}/>`;
}

export function path(d: string, paint: Paint): string {
  return `<path d="${d}"${painted(paint)}/>`;
}

/** A line along a path, with round ends unless told otherwise. */
export function stroke(d: string, line: string, w: number, more?: Exclude<Paint, string>): string {
  return path(d, { line, w, round: true, ...more });
}

/** A straight line, with flat ends unless told otherwise. */
export function line(
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  color: string,
  w: number,
  more?: Exclude<Paint, string>,
): string {
  return `<line x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}"${painted({ line: color, w, ...more })}/>`;
}

export function text(
  x: number,
  y: number,
  words: string,
  fill: string,
  { size, weight = 'bold', font = 'sans-serif' }: { size: number; weight?: string; font?: string },
): string {
  return (
    `<text x="${x}" y="${y}" font-size="${size}" font-weight="${weight}" font-family="${font}" ` +
    `text-anchor="middle" fill="${fill}">${words}</text>`
  );
}

/** Something drawn around the origin, placed: scaled first, then turned, then moved. */
export function at(
  x: number,
  y: number,
  { turn = 0, sx = 1, sy = sx }: { turn?: number; sx?: number; sy?: number },
  body: string,
): string {
  const steps = [`translate(${x} ${y})`];
  if (turn) steps.push(`rotate(${turn})`);
  if (sx !== 1 || sy !== 1) steps.push(`scale(${sx} ${sy})`);
  return `<g transform="${steps.join(' ')}">${body}</g>`;
}

export function group(paint: Paint, body: string): string {
  return `<g${painted(paint)}>${body}</g>`;
}

/** `count` copies, each turned by `step` degrees more about the origin. */
export function around(count: number, step: number, body: string | ((index: number) => string)): string {
  return Array.from({ length: count }, (_, i) => {
    const piece = typeof body === 'string' ? body : body(i);
    return `<g transform="rotate(${i * step})">${piece}</g>`;
  }).join('');
}

/** Eyes, ears, feet: once with -1 for the left, once with 1 for the right. */
export function pair(side: (sign: -1 | 1) => string): string {
  return side(-1) + side(1);
}

/** The right half as drawn and its mirror image on the left. */
export function mirrored(body: string): string {
  return at(0, 0, { sx: -1, sy: 1 }, body) + body;
}

/** Path data of a smooth line through the landmarks. Four of them on a circle give the circle. */
export function curve(marks: readonly Mark[], closed = false): string {
  const count = marks.length;
  const heading = marks.map((mark, i) => {
    const before = marks[closed ? (i + count - 1) % count : Math.max(0, i - 1)]!;
    const after = marks[closed ? (i + 1) % count : Math.min(count - 1, i + 1)]!;
    return headingAt(mark, before, after, closed || (i > 0 && i < count - 1));
  });
  let d = `M${r2(marks[0]![0])} ${r2(marks[0]![1])}`;
  for (let i = 0; i < (closed ? count : count - 1); i++) {
    const next = (i + 1) % count;
    d += bend(marks[i]!, heading[i]!, marks[next]!, heading[next]!);
  }
  return closed ? `${d}Z` : d;
}

type Direction = readonly [number, number] | null;

function headingAt(mark: Mark, before: Mark, after: Mark, inner: boolean): Direction {
  const dx = after[0] - before[0];
  const dy = after[1] - before[1];
  if (mark[2] === 'h') return [Math.sign(dx) || 1, 0];
  if (mark[2] === 'v') return [0, Math.sign(dy) || 1];
  const length = Math.hypot(dx, dy);
  return mark[2] === 'c' || !inner || !length ? null : [dx / length, dy / length];
}

/** The arc of a circle where both headings allow one. */
function bend(from: Mark, leave: Direction, to: Mark, arrive: Direction): string {
  const dx = to[0] - from[0];
  const dy = to[1] - from[1];
  const chord = Math.hypot(dx, dy);
  if (!chord) return '';
  const reach = (way: Direction) => {
    const cos = way ? (way[0] * dx + way[1] * dy) / chord : 1;
    return ((chord / 3) * 2) / (1 + Math.max(0, cos));
  };
  let a: readonly [number, number] = [from[0], from[1]];
  let b: readonly [number, number] = [to[0], to[1]];
  if (leave) a = [from[0] + leave[0] * reach(leave), from[1] + leave[1] * reach(leave)];
  if (arrive) b = [to[0] - arrive[0] * reach(arrive), to[1] - arrive[1] * reach(arrive)];
  // Out of a corner the line sets off towards the far handle.
  if (!leave) a = [from[0] + (b[0] - from[0]) / 3, from[1] + (b[1] - from[1]) / 3];
  if (!arrive) b = [to[0] + (a[0] - to[0]) / 3, to[1] + (a[1] - to[1]) / 3];
  return `C${[...a, ...b, to[0], to[1]].map(r2).join(' ')}`;
}

export function defs(...definitions: string[]): string {
  return `<defs>${definitions.join('')}</defs>`;
}

/** In parts of the painted shape's box; from its top to its foot unless told otherwise. */
export function linear(
  id: string,
  stops: readonly Stop[],
  { x1 = 0, y1 = 0, x2 = 0, y2 = 1 }: { x1?: number; y1?: number; x2?: number; y2?: number } = {},
): string {
  return `<linearGradient id="${id}" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">${stopTags(stops)}</linearGradient>`;
}

/** In parts of the painted shape's box. */
export function radial(
  id: string,
  stops: readonly Stop[],
  { cx = 0.5, cy = 0.5, r = 0.5 }: { cx?: number; cy?: number; r?: number } = {},
): string {
  return `<radialGradient id="${id}" cx="${cx}" cy="${cy}" r="${r}">${stopTags(stops)}</radialGradient>`;
}

/** Draws itself around the origin, 20 units to each side. What a colour paints is the painter's to say. */
export type SpritePainter = (c1: string, c2: string, c3: string) => string;

/** A sprite as a picture of its own, so that its ids meet no others. */
export function spriteDoc(body: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-20 -20 40 40">${body}</svg>`;
}

/** A picture that covers whatever box it is shown in. */
export function coverDoc(width: number, height: number, definitions: string, body: string): string {
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" ` +
    `preserveAspectRatio="xMidYMid slice">${defs(definitions)}${body}</svg>`
  );
}

function stopTags(stops: readonly Stop[]): string {
  return stops
    .map(([offset, color, opacity = 1]) => {
      const clear = opacity === 1 ? '' : ` stop-opacity="${opacity}"`;
      return `<stop offset="${offset}" stop-color="${color}"${clear}/>`;
    })
    .join('');
}

function painted(paint: Paint): string {
  if (typeof paint === 'string') return ` fill="${paint}"`;
  const { fill = 'none', line: color, w, op, fillOp, lineOp, round, dash } = paint;
  let text = ` fill="${fill}"`;
  if (color !== undefined) text += ` stroke="${color}" stroke-width="${w ?? 1}"`;
  if (round) text += ' stroke-linecap="round" stroke-linejoin="round"';
  if (dash) text += ` stroke-dasharray="${dash}"`;
  if (op !== undefined) text += ` opacity="${op}"`;
  if (fillOp !== undefined) text += ` fill-opacity="${fillOp}"`;
  if (lineOp !== undefined) text += ` stroke-opacity="${lineOp}"`;
  return text;
}

/** Outlines stay short to read and to parse. */
function r2(value: number): number {
  return Math.round(value * 100) / 100;
}
