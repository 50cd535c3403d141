import { cardCount, MILLIONS } from '../card/cardCount';

/** As cards write numbers, but with no unit above the million. */
export function fmtCount(value: number): string {
  return cardCount(value, MILLIONS);
}

export function fmtAgo(minutes: number): string {
  if (minutes < 60) return `${minutes}m ago`;
  return minutes < 1440 ? `${Math.floor(minutes / 60)}h ago` : `${Math.floor(minutes / 1440)}d ago`;
}

/** "12 views  ·  3m ago" */
export function fmtMeta(views: number, minutesAgo: number): string {
  const seen = views > 0 ? `${fmtCount(views)} ${views === 1 ? 'view' : 'views'}  ·  ` : '';
  return seen + fmtAgo(minutesAgo);
}
