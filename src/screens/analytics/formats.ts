const COUNT = new Intl.NumberFormat('en-US');
type Value = number | null | undefined;

const isMissing = (value: Value): value is null | undefined => value === null || value === undefined;
/** To the nearest tenth, halves upward, without a trailing ".0". */
const tenth = (value: number) => String(Math.round(value * 10) / 10);

/** In full below 10,000, then with a letter. Lists elsewhere shorten sooner. */
export function fmtCount(value: Value): string {
  const count = Math.max(0, Math.trunc(value || 0));
  if (count < 10_000) return COUNT.format(count);
  for (const [letter, size] of [
    ['K', 1e3],
    ['M', 1e6],
  ] as const) {
    const short = count / size;
    const shown = short >= 100 ? String(Math.round(short)) : tenth(short);
    // A figure that rounds up to 1000 gets the next letter: "1M", not "1000K".
    if (Number(shown) < 1000) return shown + letter;
  }
  const billions = count / 1e9;
  return `${billions >= 100 ? Math.round(billions) : tenth(billions)}B`;
}

export function fmtHours(seconds: Value): string {
  if (!seconds) return '0';
  return seconds < 3600 ? `${tenth(seconds / 60)} min` : `${tenth(seconds / 3600)} h`;
}

export function fmtDuration(value: Value): string {
  if (isMissing(value)) return '—';
  const seconds = Math.max(0, value);
  if (seconds < 10) return `${tenth(seconds)}s`;
  const whole = Math.round(seconds);
  if (whole < 60) return `${whole}s`;
  const two = (part: number) => String(part).padStart(2, '0');
  if (whole < 3600) return `${Math.floor(whole / 60)}:${two(whole % 60)}`;
  return `${Math.floor(whole / 3600)}h ${two(Math.floor((whole % 3600) / 60))}m`;
}

export const wholePercent = (part: Value) => (isMissing(part) ? '—' : `${Math.round(part * 100)}%`);
export const sharePercent = (part: Value) => (isMissing(part) ? '—' : `${per100(part)}%`);
/** Per 100 views. */
export const per100 = (part: Value) => (isMissing(part) ? '—' : (Math.round(part * 1000) / 10).toFixed(1));

export function clockHour(date: Date): string {
  const hour = date.getHours();
  return `${hour % 12 || 12}${hour < 12 ? 'am' : 'pm'}`;
}

/** `created` in Unix seconds, `now` in ms. */
export function postedText(created: number, now = Date.now()): string {
  const age = Math.max(0, now / 1000 - created);
  if (age < 60) return 'just now';
  if (age < 3600) return `${Math.floor(age / 60)} min ago`;
  if (age < 86_400) return `${Math.floor(age / 3600)} h ago`;
  return `${Math.floor(age / 86_400)} days ago`;
}
