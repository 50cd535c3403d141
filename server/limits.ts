import { refuse } from './refusal';

export type Limits = ReturnType<typeof createLimits>;

/** Holds back whoever guesses passwords or floods an address. The counts live as long as the server runs. */
export function createLimits() {
  const counts = new Map<string, { count: number; until: number }>();
  return {
    /** Counts one more; refuses when there have been `most` within the time. */
    count(key: string, most: number, seconds: number): void {
      const time = Date.now();
      for (const [name, { until }] of counts) if (until <= time) counts.delete(name);
      const kept = counts.get(key) ?? { count: 0, until: time + seconds * 1000 };
      if (kept.count >= most) refuse(429, 'That was tried too often. Wait a few minutes and try again.');
      counts.set(key, { ...kept, count: kept.count + 1 });
    },
    clear(key: string): void {
      counts.delete(key);
    },
  };
}
