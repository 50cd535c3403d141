import { BRAND_A, BRAND_B } from '#/lib/brand';

const COUNT = 160;
export const BAR = 3;
export const PITCH = 5.4;

/** The heights of a seek bar's bars, 0 to 1: always the same for one Moment. */
export function barPattern(seed: string | number): number[] {
  let hash = 0;
  for (const unit of String(seed).split('')) hash = (Math.imul(hash, 31) + unit.charCodeAt(0)) >>> 0;
  const a = (hash % 1000) / 159;
  // This shift keeps the sign. It has to stay: bars that people have seen must not change.
  const b = ((hash >> 10) % 1000) / 271;
  return Array.from({ length: COUNT }, (_, i) => {
    const waves =
      0.55 * Math.abs(Math.sin(0.42 * i + a)) +
      0.3 * Math.abs(Math.sin(0.17 * i + b)) +
      0.15 * Math.abs(Math.sin(1.3 * i + a * b));
    return 0.22 + 0.78 * Math.min(1, waves);
  });
}

export function trackOf(width: number): { count: number; track: number } {
  const gap = PITCH - BAR;
  const count = Math.max(8, Math.floor((width + gap) / PITCH));
  return { count, track: count * PITCH - gap };
}

/** Along the brand's colours. */
export function barColor(index: number, count: number): string {
  const t = index / Math.max(1, count - 1);
  const channels = [1, 3, 5].map((at) => {
    const [from, to] = [BRAND_A, BRAND_B].map((color) => parseInt(color.slice(at, at + 2), 16));
    return Math.round(from! + (to! - from!) * t);
  });
  return `rgb(${channels.join(',')})`;
}

/** 65 is "1:05", 3725 "1:02:05". */
export function playTime(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds || 0));
  const [hours, mins] = [Math.floor(whole / 3600), Math.floor((whole % 3600) / 60)];
  const tail = String(whole % 60).padStart(2, '0');
  return hours > 0 ? `${hours}:${String(mins).padStart(2, '0')}:${tail}` : `${mins}:${tail}`;
}
