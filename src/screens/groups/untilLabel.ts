import { serverTime } from '#/lib/serverTime';

const MINUTE_S = 60;
const HOUR_S = 3_600;
const DAY_S = 86_400;

/** How long until a time in Unix seconds: rounded up, so that nobody is told too little. */
export function untilLabel(until: number, now = serverTime()): string {
  const left = Math.max(0, Math.round(until - now / 1000));
  if (left >= DAY_S) {
    const days = Math.ceil(left / DAY_S);
    return days === 1 ? '1 day' : `${days} days`;
  }
  if (left >= HOUR_S) return `${Math.ceil(left / HOUR_S)} hr`;
  return `${Math.max(1, Math.ceil(left / MINUTE_S))} min`;
}
