const FRAME_MS = 1000 / 60;

/** The value below which a share of all samples lies. */
export function percentile(samples: number[], share: number): number {
  const sorted = [...samples].sort((a, b) => a - b);
  return sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * share))] ?? NaN;
}

/** How much a benchmark does: all of it for figures, the least when it only has to show that it still works. */
export function sized(full: number, short: number): number {
  return process.env.KIVO_BENCH_SHORT ? short : full;
}

/** How evenly something moves: each frame's time in ms. */
export function printFrames(what: string, frames: number[]): void {
  print(`${what}: frame time, median`, percentile(frames, 0.5), 'ms');
  print(`${what}: frame time, 99 of 100`, percentile(frames, 0.99), 'ms');
  const dropped = frames.filter((time) => time > 1.5 * FRAME_MS).length;
  print(`${what}: frames dropped of 100`, (100 * dropped) / frames.length, '');
}

export function print(name: string, value: number, unit: string): void {
  const text = Number.isInteger(value) ? String(value) : value.toFixed(value < 10 ? 2 : 1);
  console.log(`  ${name.padEnd(56)} ${text.padStart(9)} ${unit}`);
}
