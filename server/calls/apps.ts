import type { FastifyInstance } from 'fastify';
import type { Db } from '../db';
import { digest } from '../ids';
import { repeat } from '../timers';

export type CallApps = ReturnType<typeof createCallApps>;

/** An app polls without a pause and pings every 10 seconds. */
const SILENT_MS = 60_000;

/** Which apps are still there: one that is closed or loaded anew in the middle of a call says no goodbye. */
export function createCallApps(fastify: FastifyInstance, db: Db) {
  /** By session: when it last polled or pinged. */
  const lastHeard = new Map<string, number>();
  /** By session: how many polls are held. */
  const polls = new Map<string, number>();
  const restarted: ((session: string) => void)[] = [];

  fastify.addHook<{ Querystring: { after?: unknown }; Body: { token?: unknown } | null }>(
    'preHandler',
    async (request, reply) => {
      const path = request.routeOptions.url;
      if (path === '/presence/ping') heard(sessionOf(request.body?.token));
      if (path !== '/poll') return;
      const session = sessionOf(request.headers['x-auth-token']);
      if (session === null) return;
      heard(session);
      // An app begins with -1. When another page of the same session listens too, the call may be that one's.
      if (request.query.after === '-1' && !polls.has(session)) restarted.forEach((tell) => tell(session));
      polls.set(session, (polls.get(session) ?? 0) + 1);
      reply.raw.on('close', () => {
        const left = (polls.get(session) ?? 1) - 1;
        if (left > 0) polls.set(session, left);
        else polls.delete(session);
      });
    },
  );

  function sessionOf(token: unknown): string | null {
    if (typeof token !== 'string') return null;
    // The app of a suspended account goes on asking, behind its wall; it is in no call any more.
    const found = db.get<{ id: string }>(
      `SELECT sessions.id FROM sessions JOIN accounts ON accounts.id = account_id
       WHERE token = ? AND suspended_reason IS NULL`,
      digest(token),
    );
    return found?.id ?? null;
  }

  function heard(session: string | null): void {
    if (session !== null) lastHeard.set(session, Date.now());
  }

  const isSilent = (session: string) => (lastHeard.get(session) ?? 0) <= Date.now() - SILENT_MS;

  return {
    heard,
    isSilent,
    /** The app of a session was started anew, and knows nothing of the call it was in. */
    onRestart: (listener: (session: string) => void) => void restarted.push(listener),
    close: repeat(() => {
      for (const session of lastHeard.keys()) if (isSilent(session)) lastHeard.delete(session);
    }, SILENT_MS),
  };
}
