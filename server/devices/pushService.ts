import type { Gets } from '#/contract/gets';
import type { PushData } from '#/contract/events';
import * as check from '../check';
import type { Family } from '../core';
import { now } from '../ids';
import { refuse } from '../refusal';
import { repeat } from '../timers';

interface Query {
  device?: unknown;
  wait?: unknown;
}

interface Waiting {
  push: PushData;
  at: number;
}

const LONGEST_WAIT_S = 30;
const KEPT_PER_DEVICE = 50;
const KEEP_SECONDS = 600;
const SWEEP_MS = 60_000;
/** Of one account. An app registers its device again at each start. */
const DEVICES = 20;

/** Which devices get the pushes of which accounts, and the push service of browsers, which is this server itself. */
export const push: Family = {
  steps: [
    {
      name: 'push: devices',
      sql: `
        CREATE TABLE push_devices (
          -- one device serves every account that is signed in on it, and hears of each until that signs out
          session_id TEXT NOT NULL REFERENCES sessions ON DELETE CASCADE,
          device TEXT NOT NULL,
          platform TEXT NOT NULL,
          PRIMARY KEY (session_id, device)
        ) WITHOUT ROWID;
      `,
    },
    {
      name: 'push: the newest devices',
      sql: 'ALTER TABLE push_devices ADD COLUMN registered_at REAL NOT NULL DEFAULT 0;',
    },
  ],
  routes({ fastify, route, db, content, push: service, onStop }) {
    const waiting = new Map<string, Waiting[]>();
    /** By device: what ends each of its held requests. */
    const held = new Map<string, Set<() => void>>();

    route('/push/register', ({ me, session, body }) => {
      db.run(
        'INSERT OR REPLACE INTO push_devices (session_id, device, platform, registered_at) VALUES (?, ?, ?, ?)',
        session,
        check.text(body.expo_token, 'The device', { most: 500 }),
        check.oneOf(body.platform, ['android', 'web'], 'The platform'),
        now(),
      );
      const dropped = db.all<{ device: string }>(
        `DELETE FROM push_devices WHERE (session_id, device) IN (
           SELECT session_id, device FROM push_devices JOIN sessions ON sessions.id = session_id
           WHERE account_id = ? ORDER BY registered_at DESC LIMIT -1 OFFSET ${DEVICES})
         RETURNING device`,
        me.id,
      );
      for (const { device } of dropped) forget(device, me.id);
    });

    route('/push/unregister', ({ me, session, body }) => {
      const device = check.text(body.expo_token, 'The device', { most: 500 });
      db.run('DELETE FROM push_devices WHERE session_id = ? AND device = ?', session, device);
      forget(device, me.id);
    });

    /** The browsers that get an account's pushes. */
    const devicesOf = (account: string) =>
      db
        .all<{ device: string }>(
          `SELECT DISTINCT device FROM push_devices JOIN sessions ON sessions.id = session_id
             JOIN accounts ON accounts.id = account_id
           WHERE account_id = ? AND platform = 'web' AND suspended_reason IS NULL`,
          account,
        )
        .map(({ device }) => device);

    /** What waits for a device that no longer gets the account's pushes would never be told. */
    function forget(device: string, account: string) {
      if (!waiting.has(device) || devicesOf(account).includes(device)) return;
      keep(
        device,
        (waiting.get(device) ?? []).filter(({ push }) => push.to !== account),
      );
    }

    function keep(device: string, pushes: Waiting[]) {
      if (pushes.length > 0) waiting.set(device, pushes);
      else waiting.delete(device);
    }

    const isRecent = ({ at }: Waiting) => at > now() - KEEP_SECONDS;
    onStop(
      repeat(() => {
        for (const [device, pushes] of waiting) keep(device, pushes.filter(isRecent));
      }, SWEEP_MS),
    );

    service.deliverBy((push) => {
      for (const device of devicesOf(push.to)) {
        const pushes = [...(waiting.get(device) ?? []), { push, at: now() }];
        waiting.set(device, pushes.slice(-KEPT_PER_DEVICE));
        held.get(device)?.forEach((release) => release());
      }
    });

    // The device's name is a secret that only its own browser knows; what it is told, it is told once.
    fastify.get<{ Querystring: Query }>(
      '/dev/push',
      async (request, reply): Promise<Gets['/dev/push']['reply']> => {
        const { device, wait } = request.query;
        if (typeof device !== 'string' || !/^[\w-]{16,200}$/.test(device)) refuse(400, "That isn't a device");
        const gone = new AbortController();
        reply.raw.on('close', () => gone.abort());
        const seconds = Math.min(Math.max(Number(wait) || 0, 0), LONGEST_WAIT_S);
        if (!waiting.has(device)) await hold(device, seconds * 1000, gone.signal);
        if (gone.signal.aborted) return { pushes: [] };
        const recent = (waiting.get(device) ?? []).filter(isRecent);
        waiting.delete(device);
        // An account may have signed out since, and a message may have been taken back.
        const isGone = ({ message }: PushData) => message && !content.of('chat')?.find(message.id)?.exists;
        const due = recent.filter(({ push }) => devicesOf(push.to).includes(device) && !isGone(push));
        return { pushes: due.map(({ push }) => push) };
      },
    );

    function hold(device: string, ms: number, signal: AbortSignal): Promise<void> {
      return new Promise((resolve) => {
        const mine = held.get(device) ?? new Set();
        held.set(device, mine.add(release));
        const timer = setTimeout(release, ms);
        signal.addEventListener('abort', release);

        function release() {
          clearTimeout(timer);
          mine.delete(release);
          if (mine.size === 0 && held.get(device) === mine) held.delete(device);
          resolve();
        }
      });
    }

    onStop(() => {
      for (const releases of [...held.values()]) [...releases].forEach((release) => release());
    });
  },
};
