export function median(values: number[]): number {
  const sorted = [...values].sort((one, other) => one - other);
  const middle = sorted.length / 2;
  return ((sorted[Math.ceil(middle) - 1] ?? 0) + (sorted[Math.floor(middle)] ?? 0)) / 2;
}

/** Sums of so many neighbours each, such as the days of a series of hours. */
export function gathered(values: number[], size: number): number[] {
  return Array.from({ length: Math.ceil(values.length / size) }, (_, at) =>
    values.slice(at * size, (at + 1) * size).reduce((sum, value) => sum + value, 0),
  );
}

/** Share of plays that were still running at each point, from how many ended at it. */
export function retentionOf(ended: number[]): number[] {
  const plays = ended.reduce((sum, count) => sum + count, 0);
  if (plays === 0) return [];
  let running = plays;
  return ended.map((count) => {
    const share = running / plays;
    running -= count;
    return share;
  });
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
