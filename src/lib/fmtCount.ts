const STEPS = [
  [1e9, 'B'],
  [1e6, 'M'],
  [1e3, 'K'],
] as const;

/** A count in short: 999, 1.2K, 10K, 3M. Always rounded down. */
export function fmtCount(value: unknown): string {
  const count = Math.max(0, Math.floor(Number(value) || 0));
  for (const [size, suffix] of STEPS) {
    if (count < size) continue;
    const whole = Math.floor(count / size);
    const tenths = whole < 10 ? Math.floor((count % size) / (size / 10)) : 0;
    return `${whole}${tenths > 0 ? `.${tenths}` : ''}${suffix}`;
  }
  return String(count);
}

export const viewsText = (views: number): string => `${fmtCount(views)} ${views === 1 ? 'view' : 'views'}`;
