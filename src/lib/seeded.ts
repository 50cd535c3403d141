import { hashStr, mulberry32 } from '#/art/seeded';

// Pictures made from an id: the same input gives the same picture on every device, so none of this may change.

export { hashStr, mulberry32 };

/** A colour of fixed strength whose hue follows the text. */
export function pastel(text = ''): string {
  return `hsl(${hashStr(text) % 360} 55% 55%)`;
}

/** The heights of a waveform's bars: one slow wave and noise. */
export function buildBars(seed: number, count: number): number[] {
  const next = mulberry32(seed);
  const bars: number[] = [];
  for (let i = 0; i < count; i++) {
    const wave = 0.35 * Math.sin((i / count) * Math.PI * 2 + 6 * next());
    const bar = (0.45 + wave) * 0.5 + (0.25 + 0.75 * next()) * 0.6;
    bars.push(Math.min(1, Math.max(0.16, bar)));
  }
  return bars;
}
