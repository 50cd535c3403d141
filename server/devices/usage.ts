import type { UsageDay } from '#/contract/services';
import * as check from '../check';
import type { Family } from '../core';
import { refuse } from '../refusal';

const SHOWN_DAYS = 7;
const DAY_SECONDS = 86_400;

/** Time with the app open, by the phone's own days. */
export const usage: Family = {
  steps: [
    {
      name: 'usage',
      sql: `
        CREATE TABLE usage (
          account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          day TEXT NOT NULL,
          seconds REAL NOT NULL,
          PRIMARY KEY (account_id, day)
        ) WITHOUT ROWID;
      `,
    },
  ],
  routes({ route, db }) {
    route('/usage/log', ({ me, body }) => {
      // The app would send refused time again, with more added: so too much is cut instead.
      const seconds = Math.min(check.number(body.seconds, 'The time', { least: 0 }), DAY_SECONDS);
      db.run(
        `INSERT INTO usage (account_id, day, seconds) VALUES (:me, :day, :seconds)
         ON CONFLICT DO UPDATE SET seconds = min(seconds + :seconds, ${DAY_SECONDS})`,
        { me: me.id, day: dayOf(body.day), seconds },
      );
    });

    route('/usage/summary', ({ me, body }) => {
      const today = dayOf(body.today);
      const first = db.get<{ day: string | null }>(
        'SELECT min(day) AS day FROM usage WHERE account_id = ?',
        me.id,
      );
      const days = Array.from({ length: SHOWN_DAYS }, (_, index): UsageDay => {
        const day = daysBefore(today, SHOWN_DAYS - 1 - index);
        const used = db.get<{ seconds: number }>(
          'SELECT seconds FROM usage WHERE account_id = ? AND day = ?',
          me.id,
          day,
        );
        return { day, seconds: Math.round(used?.seconds ?? 0) };
      });
      const averaged = Math.max(1, days.filter(({ day }) => first?.day && day >= first.day).length);
      const total = days.reduce((sum, { seconds }) => sum + seconds, 0);
      return {
        days,
        today_seconds: days[SHOWN_DAYS - 1]?.seconds ?? 0,
        week_avg_seconds: Math.round(total / averaged),
        avg_days: averaged,
      };
    });
  },
};

function dayOf(value: unknown): string {
  const time = typeof value === 'string' && /^\d{4}-\d\d-\d\d$/.test(value) ? Date.parse(value) : NaN;
  return Number.isNaN(time) ? refuse(400, "That isn't a day") : new Date(time).toISOString().slice(0, 10);
}

function daysBefore(day: string, count: number): string {
  return new Date(Date.parse(day) - count * DAY_SECONDS * 1000).toISOString().slice(0, 10);
}
