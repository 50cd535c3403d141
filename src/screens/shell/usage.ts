import { activity, onActivity } from '#/platform/appState';
import { social } from '#/social';
import { awakeTime } from '#/lib/awakeTime';
import { lastReports } from '#/lib/lastReports';
import { localDay } from '#/lib/localDay';

const FLUSH_MS = 20_000;

/** Counts the time that the app is in front, and reports it by the day, until the returned function is called. */
export function trackUsage(token: () => string | null | undefined): () => void {
  let countedFrom = activity() === 'active' ? Date.now() : null;
  /** Seconds that were counted and not yet sent. */
  let carry = 0;

  function flush() {
    if (countedFrom === null) return;
    // The day on which the stretch began.
    const day = localDay(new Date(countedFrom + 1));
    const seconds = awakeTime(countedFrom, Date.now(), FLUSH_MS) / 1000 + carry;
    countedFrom = Date.now();
    const whole = Math.floor(seconds);
    carry = seconds - whole;
    const session = token();
    if (session && whole > 0) social.usageLog(session, whole, day).catch(() => (carry += whole));
  }

  const timer = setInterval(flush, FLUSH_MS);
  const stopListening = onActivity((now) => {
    if (now === 'active') {
      countedFrom ??= Date.now();
      return;
    }
    flush();
    countedFrom = null;
  });
  const stopLast = lastReports.on(flush);
  return () => {
    flush();
    clearInterval(timer);
    stopListening();
    stopLast();
  };
}
