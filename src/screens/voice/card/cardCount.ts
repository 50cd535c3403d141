type Unit = readonly [size: number, letter: string];

export const MILLIONS: readonly Unit[] = [
  [1e6, 'm'],
  [1e3, 'k'],
];
const BILLIONS: readonly Unit[] = [[1e9, 'b'], ...MILLIONS];

/** As cards write numbers: 1,250 is "1.3k". */
export function cardCount(value: number | null | undefined, units = BILLIONS): string {
  const whole = Math.max(0, Math.trunc(value ?? 0));
  const unit = units.find(([size]) => whole >= size);
  if (!unit) return String(whole);
  const share = whole / unit[0];
  const text = share >= 100 ? String(Math.round(share)) : (Math.round(share * 10) / 10).toFixed(1);
  return text.replace(/\.0$/, '') + unit[1];
}

/** "1 like", "1.3k likes". */
export function counted(value: number, word: string): string {
  return `${cardCount(value)} ${word}${value === 1 ? '' : 's'}`;
}
