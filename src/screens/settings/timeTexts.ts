import type { UsageSummary } from '#/contract/services';

const NAMES = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

/** "1h 2m", "2m 5s" or "7s". */
export function durationText(seconds: number | undefined): string {
  const whole = Math.max(0, Math.round(seconds || 0));
  const [h, m, s] = [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60];
  if (h > 0) return `${h}h ${m}m`;
  return m > 0 ? `${m}m ${s}s` : `${s}s`;
}

/** The weekday of the calendar date itself, wherever the phone is. */
export function weekdayOf(day: string): string {
  return NAMES[new Date(`${day}T00:00:00Z`).getUTCDay()] ?? '';
}

export function averageLabel({ avg_days: days }: Pick<UsageSummary, 'avg_days'>): string {
  if (days === 1) return 'Daily average (1 day)';
  return `Daily average (${days >= 2 && days <= 6 ? days : 7} days)`;
}

export function barHeight(seconds: number, all: readonly { seconds: number }[]): number {
  const most = Math.max(1, ...all.map((day) => day.seconds));
  return Math.max(4, (seconds / most) * 100);
}
