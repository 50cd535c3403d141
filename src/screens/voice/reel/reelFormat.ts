/** 1,234 reads 1.2k. */
export function fmtCount(value: number): string {
  const count = Math.max(0, Math.floor(value));
  if (count < 1000) return String(count);
  return count < 1_000_000 ? shorten(count / 1000, 'k') : shorten(count / 1_000_000, 'm');
}

function shorten(count: number, unit: string): string {
  return (count >= 100 ? String(Math.round(count)) : count.toFixed(1).replace(/\.0$/, '')) + unit;
}

export function fmtAgo(minutes: number): string {
  if (minutes < 60) return `${minutes}m ago`;
  return minutes < 1440 ? `${Math.floor(minutes / 60)}h ago` : `${Math.floor(minutes / 1440)}d ago`;
}

/** 65.4 seconds read 1:05. */
export function fmtClock(seconds: number): string {
  const whole = Math.max(0, Math.round(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

/** "12 views  ·  3m ago" */
export function fmtMeta(views: number, minutesAgo: number): string {
  const seen = views > 0 ? `${fmtCount(views)} ${views === 1 ? 'view' : 'views'}  ·  ` : '';
  return seen + fmtAgo(minutesAgo);
}
