/** Something that happened at a time, in Unix seconds, and what it adds. */
export type Moment = [time: number, amount?: number];

const HOUR = 3600;
const DAY = 86_400;

/** Sums over steps of equal length from `start` on, first step first; what lies outside is left out. */
export function series(happened: Moment[], start: number, step: number, length: number): number[] {
  const sums = new Array<number>(length).fill(0);
  for (const [time, amount = 1] of happened) {
    const at = Math.floor((time - start) / step);
    if (at >= 0 && at < length) sums[at]! += amount;
  }
  return sums;
}

export function hourly(happened: Moment[], start: number, hours: number): number[] {
  return series(happened, start, HOUR, hours);
}

export function daily(happened: Moment[], start: number, until: number): number[] {
  return series(happened, start, DAY, Math.max(1, Math.floor((until - start) / DAY) + 1));
}

export function median(values: number[]): number {
  const sorted = [...values].sort((one, other) => one - other);
  const middle = sorted.length / 2;
  return ((sorted[Math.ceil(middle) - 1] ?? 0) + (sorted[Math.floor(middle)] ?? 0)) / 2;
}

const POINTS = 21;

/** Share of plays that were still running at evenly spaced points, from the furthest point of each. */
export function retentionOf(reached: number[]): number[] {
  if (reached.length === 0) return [];
  const running = (point: number) => reached.filter((furthest) => furthest >= point).length / reached.length;
  return Array.from({ length: POINTS }, (_, at) => running(at / (POINTS - 1)));
}

export interface Drop {
  at_s: number;
  until_s: number;
  lost: number;
}

/** Where most plays ended; null while none did. */
export function biggestDrop(retention: number[], duration: number): Drop | null {
  const step = duration / (retention.length - 1);
  const drops = retention.slice(1).map((share, at) => ({
    at_s: at * step,
    until_s: (at + 1) * step,
    lost: retention[at]! - share,
  }));
  const [worst] = drops.sort((one, other) => other.lost - one.lost);
  return worst && worst.lost > 0 ? worst : null;
}
