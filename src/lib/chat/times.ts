const GAP_S = 1_800;
const DAY_MS = 86_400_000;
const WEEKDAYS = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];
const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

interface Timed {
  _key: string;
  created_at: number;
}

/** By row key: the time above a message that follows a silence. Rows come newest first; the oldest always has one. */
export function gapLabels(rows: Timed[], now = Date.now()): Map<string, string> {
  const timed = rows.filter(({ created_at }) => created_at);
  return new Map(
    timed.flatMap(({ _key, created_at }, index) => {
      const older = timed[index + 1];
      return !older || created_at - older.created_at >= GAP_S ? [[_key, fmtGap(created_at, now)]] : [];
    }),
  );
}

/** Times of messages are Unix seconds, `now` is in ms. */
export function fmtGap(seconds: number, now = Date.now()): string {
  const clock = fmtClock(seconds);
  const days = daysAgo(seconds, now);
  if (days <= 0) return `Today ${clock}`;
  if (days === 1) return `Yesterday ${clock}`;
  const date = new Date(seconds * 1000);
  if (days < 7) return `${WEEKDAYS[date.getDay()]} ${clock}`;
  const year = date.getFullYear();
  const isThisYear = year === new Date(now).getFullYear();
  return `${date.getDate()} ${MONTHS[date.getMonth()]}${isThisYear ? '' : ` ${year}`}, ${clock}`;
}

/** "9:05 PM"; "" without a time. */
export function fmtClock(seconds: number): string {
  if (!seconds) return '';
  const date = new Date(seconds * 1000);
  const hours = date.getHours();
  return `${hours % 12 || 12}:${String(date.getMinutes()).padStart(2, '0')} ${hours < 12 ? 'AM' : 'PM'}`;
}

/** When somebody who is away was there last; null when they don't tell. */
export function lastSeenLabel(seconds: number | null | undefined, now = Date.now()): string | null {
  if (!seconds) return null;
  if (Math.round(now / 1000 - seconds) < 60) return 'Last seen just now';
  const days = daysAgo(seconds, now);
  if (days <= 0) return `Last seen today at ${fmtClock(seconds)}`;
  if (days === 1) return `Last seen yesterday at ${fmtClock(seconds)}`;
  return days < 60 ? `Last seen ${days} days ago` : 'Last seen a long time ago';
}

/** What follows "Seen ". */
export function fmtSeenAgo(seconds: number, now = Date.now()): string {
  const since = Math.max(0, now / 1000 - seconds);
  const minutes = Math.floor(since / 60);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (minutes === 0) return 'just now';
  if (hours === 0) return `${minutes}m ago`;
  if (days === 0) return `${hours}h ago`;
  return days < 7 ? `${days}d ago` : `${Math.floor(days / 7)}w ago`;
}

/** From midnight to midnight. Days on which the clocks change have 23 or 25 hours. */
function daysAgo(seconds: number, now: number): number {
  return Math.round((midnight(now) - midnight(seconds * 1000)) / DAY_MS);
}

function midnight(ms: number): number {
  return new Date(ms).setHours(0, 0, 0, 0);
}
