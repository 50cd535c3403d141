// The way of the repost arrows: a rounded loop, walked clockwise on screen from its left side, bottom cut square.
export const LOOP = 'M3 11V10A4 4 0 0 1 7 6H21V14A4 4 0 0 1 17 18H3Z';

const CORNER = 4;
const QUARTER = (CORNER * Math.PI) / 2;

type Piece =
  | { length: number; from: [number, number]; heading: [number, number] }
  | { length: number; centre: [number, number]; start: number };

const PIECES: Piece[] = [
  { length: 1, from: [3, 11], heading: [0, -1] },
  { length: QUARTER, centre: [7, 10], start: Math.PI },
  { length: 14, from: [7, 6], heading: [1, 0] },
  { length: 8, from: [21, 6], heading: [0, 1] },
  { length: QUARTER, centre: [17, 14], start: 0 },
  { length: 14, from: [17, 18], heading: [-1, 0] },
  { length: 7, from: [3, 18], heading: [0, -1] },
];
const LENGTH = PIECES.reduce((sum, piece) => sum + piece.length, 0);
/** An arrow's body: the first three pieces. */
const BODY = 15 + QUARTER;
const HEAD = 5.66;

export interface Arrow {
  dash: [number, number];
  dashOffset: number;
  head: string;
}

/** Both arrows after a part of their half turn (0 to 1): how the loop is dashed to show a body, and the head's path. */
export function repostArrows(progress: number): Arrow[] {
  const eased = progress < 0.5 ? 2 * progress ** 2 : 1 - (2 - 2 * progress) ** 2 / 2;
  const travelled = (LENGTH / 2) * eased;
  return [BODY + travelled, BODY + LENGTH / 2 + travelled].map((tip) => ({
    dash: [BODY, LENGTH - BODY],
    dashOffset: (LENGTH - ((tip - BODY) % LENGTH)) % LENGTH,
    head: headAt(tip),
  }));
}

/** The point at a distance along the loop and the direction there. */
export function loopPoint(distance: number): { x: number; y: number; dx: number; dy: number } {
  let rest = ((distance % LENGTH) + LENGTH) % LENGTH;
  for (const piece of PIECES) {
    if (rest > piece.length) {
      rest -= piece.length;
      continue;
    }
    if ('from' in piece) {
      const [dx, dy] = piece.heading;
      return { x: piece.from[0] + dx * rest, y: piece.from[1] + dy * rest, dx, dy };
    }
    const angle = piece.start + rest / CORNER;
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    return { x: piece.centre[0] + CORNER * cos, y: piece.centre[1] + CORNER * sin, dx: -sin, dy: cos };
  }
  return { x: 3, y: 11, dx: 0, dy: -1 };
}

function headAt(distance: number): string {
  const { x, y, dx, dy } = loopPoint(distance);
  const along = Math.atan2(dy, dx);
  const barb = (turn: number) =>
    `${(x + HEAD * Math.cos(along + turn)).toFixed(2)} ${(y + HEAD * Math.sin(along + turn)).toFixed(2)}`;
  return `M${barb(0.75 * Math.PI)}L${x.toFixed(2)} ${y.toFixed(2)}L${barb(-0.75 * Math.PI)}`;
}
