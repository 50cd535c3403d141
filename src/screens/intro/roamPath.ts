import { REST } from './logoGeometry';

/** Where the roaming dot is at which moment, from the place where it rests; it moves evenly in between. */
export interface RoamPath {
  /** Milliseconds. */
  T: number[];
  X: number[];
  Y: number[];
}

const WALL_HITS = 60;
const MARGIN = 12;
/** A second. */
const SPEED = { x: 540, y: 720 };
const SHORTEST_STEP = 0.05;

/** The dot runs from wall to wall like a ball. */
export function roamPath(width: number, height: number): RoamPath {
  const [reachX, reachY] = [width / 2 - MARGIN, height / 2 - MARGIN];
  let { x, y }: { x: number; y: number } = REST;
  let [vx, vy] = [SPEED.x, SPEED.y];
  let time = 0;
  const path: RoamPath = { T: [0], X: [0], Y: [0] };
  for (let hit = 0; hit < WALL_HITS; hit += 1) {
    const toX = (Math.sign(vx) * reachX - x) / vx;
    const toY = (Math.sign(vy) * reachY - y) / vy;
    const step = Math.max(SHORTEST_STEP, Math.min(toX, toY));
    // In a corner both walls are hit within one shortest step; the dot doesn't leave the window for that.
    x = clamp(x + vx * step, reachX);
    y = clamp(y + vy * step, reachY);
    time += step * 1000;
    if (toX <= toY) vx = -vx;
    else vy = -vy;
    path.T.push(time);
    path.X.push(x - REST.x);
    path.Y.push(y - REST.y);
  }
  return path;
}

export function placeAt({ T, X, Y }: RoamPath, time: number): { x: number; y: number } {
  const next = T.findIndex((at) => at > time);
  if (next === 0) return { x: 0, y: 0 };
  if (next < 0) return { x: X.at(-1) ?? 0, y: Y.at(-1) ?? 0 };
  const share = (time - T[next - 1]!) / (T[next]! - T[next - 1]!);
  const between = (places: number[]) => places[next - 1]! + (places[next]! - places[next - 1]!) * share;
  return { x: between(X), y: between(Y) };
}

function clamp(value: number, reach: number): number {
  return Math.min(reach, Math.max(-reach, value));
}
