// Pictures made from an id: the same input gives the same picture on every device, so none of this may change.

/** FNV-1a over whole UTF-16 code units: an unsigned 32-bit number. */
export function hashStr(text: string): number {
  let hash = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 16777619);
  return hash >>> 0;
}

/** A generator of numbers in [0, 1). */
export function mulberry32(seed: number): () => number {
  let state = seed | 0;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
}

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
