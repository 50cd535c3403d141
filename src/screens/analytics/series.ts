import type { PostAnalytics } from '#/contract/analytics';
import { clockHour } from './formats';

export type Metric = 'views' | 'watch_s' | 'likes' | 'comments' | 'shares' | 'saves' | 'follows';

const YOUNG_H = 48;
const HOUR_MS = 3_600_000;

export interface Growth {
  /** Running totals. */
  totals: number[];
  hourly: boolean;
  labelFor: (index: number) => string;
}

/** How a count has grown since publishing: by the hour for the views of a young post, else by the day. */
export function growthOf(post: PostAnalytics, metric: Metric, now = Date.now()): Growth {
  const born = post.created_at * 1000;
  const age = (now - born) / HOUR_MS;
  const hourly = metric === 'views' && age <= YOUNG_H;
  const series = hourly
    ? post.timeline.hourly_first_48h.slice(0, Math.max(1, Math.ceil(age)))
    : (post.timeline[metric] ?? []);
  let sum = 0;
  return {
    totals: series.map((value) => (sum += value)),
    hourly,
    labelFor(index) {
      if (hourly) return `Hour ${index + 1} (${clockHour(new Date(born + index * HOUR_MS))})`;
      const day = new Date(born);
      day.setDate(day.getDate() + index);
      return `Day ${index + 1} (${day.toLocaleDateString(undefined, { month: 'short', day: 'numeric' })})`;
    },
  };
}

/** The same week in the phone's time zone: hours that are pushed over its end come in at the other. */
export function localWeek(utc: readonly (readonly number[])[], offsetMinutes: number): number[][] {
  const offset = Math.floor(offsetMinutes / 60 + 0.5);
  const week = Array.from({ length: 7 }, () => Array<number>(24).fill(0));
  for (let slot = 0; slot < 168; slot += 1) {
    const local = (((slot + offset) % 168) + 168) % 168;
    const row = week[Math.floor(local / 24)];
    if (row) row[local % 24]! += utc[Math.floor(slot / 24)]?.[slot % 24] ?? 0;
  }
  return week;
}

/** The entry under a finger, also while the series gets shorter. */
export const clampTo = (index: number, length: number) => Math.max(0, Math.min(length - 1, index));
