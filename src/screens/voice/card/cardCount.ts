const UNITS = [
  [1e9, 'b'],
  [1e6, 'm'],
  [1e3, 'k'],
] as const;

/** As cards write numbers: 1,250 is "1.3k". */
export function cardCount(value: number | null | undefined): string {
  const whole = Math.max(0, Math.trunc(value ?? 0));
  const unit = UNITS.find(([size]) => whole >= size);
  if (!unit) return String(whole);
  const share = whole / unit[0];
  const text = share >= 100 ? String(Math.round(share)) : (Math.round(share * 10) / 10).toFixed(1);
  return text.replace(/\.0$/, '') + unit[1];
}

/** "1 like", "1.3k likes". */
export function counted(value: number, word: string): string {
  return `${cardCount(value)} ${word}${value === 1 ? '' : 's'}`;
}

/** Each part is cut down: 119 minutes are "1 hours ago". */
export function ageText(minutes: number): string {
  if (minutes < 60) return `${minutes} minutes ago`;
  if (minutes < 1440) return `${Math.floor(minutes / 60)} hours ago`;
  return `${Math.floor(minutes / 1440)} days ago`;
}

export function clockText(seconds: number): string {
  const whole = Math.max(0, Math.round(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}
