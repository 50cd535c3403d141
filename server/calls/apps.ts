import type { FastifyInstance } from 'fastify';
import type { Db } from '../db';
import { digest } from '../ids';
import { createHeardPages, pageOf } from '../pages';
import { guarded, repeat, steadyNow } from '../timers';

export type CallApps = ReturnType<typeof createCallApps>;

/** An app polls without a pause and pings every 10 seconds. */
const SILENT_MS = 60_000;
/** A page that is still open asks again at once when its poll has ended. */
const BETWEEN_POLLS_MS = 2_000;

/** Which apps are still there: one that is closed or loaded anew in the middle of a call says no goodbye. */
export function createCallApps(fastify: FastifyInstance, db: Db) {
  /** Those that poll or ping. */
  const pages = createHeardPages();
  /** By page: how many polls are held. */
  const polls = new Map<string, number>();
  const restarted: ((page: string) => void)[] = [];

  fastify.addHook<{ Querystring: { after?: unknown }; Body: { token?: unknown } | null }>(
    'preHandler',
    async (request, reply) => {
      const path = request.routeOptions.url;
      const name = request.headers['x-page'];
      if (path === '/presence/ping') heard(pageWith(request.body?.token, name));
      if (path !== '/poll') return;
      const page = pageWith(request.headers['x-auth-token'], name);
      if (page === null) return;
      // The first poll of an app asks after -1.
      if (request.query.after === '-1') begun(page);
      heard(page);
      polls.set(page, (polls.get(page) ?? 0) + 1);
      reply.raw.on('close', () => {
        const left = (polls.get(page) ?? 1) - 1;
        if (left > 0) polls.set(page, left);
        else polls.delete(page);
      });
    },
  );

  function pageWith(token: unknown, name: unknown): string | null {
    if (typeof token !== 'string') return null;
    // The app of a suspended account goes on asking, behind its wall; it is in no call any more.
    const found = db.get<{ id: string }>(
      `SELECT sessions.id FROM sessions JOIN accounts ON accounts.id = account_id
       WHERE token = ? AND suspended_reason IS NULL`,
      digest(token),
    );
    return found ? pageOf(found.id, name) : null;
  }

  function heard(page: string | null): void {
    if (page !== null) pages.heard(page);
  }

  /**
   * An app that begins is in no call. Other pages of its session that don't poll any more have gone, and their calls
   * end.
   */
  function begun(page: string): void {
    if (!polls.has(page)) restarted.forEach((tell) => tell(page));
    const silent = pages.beside(page).filter((other) => other !== page && !polls.has(other));
    if (silent.length === 0) return;
    const look = () => {
      for (const other of silent) {
        if (polls.has(other) || pages.silentFor(other) === Infinity) continue;
        pages.forget(other);
        restarted.forEach((tell) => tell(other));
      }
    };
    setTimeout(() => guarded(look), BETWEEN_POLLS_MS).unref();
  }

  /** Suspended or deleted: their apps can't even hang up. */
  const isOut = (user: string) =>
    db.get('SELECT 1 FROM accounts WHERE id = ? AND suspended_reason IS NULL', user) === undefined;

  /** Also at once when its session has ended: a phone that was signed out from elsewhere can't hang up either. */
  const isSilent = (page: string) =>
    pages.silentFor(page) >= SILENT_MS ||
    db.get('SELECT 1 FROM sessions WHERE id = ?', page.split('.', 1)[0]!) === undefined;

  return {
    heard,
    isSilent,
    isOut,
    /** The page was loaded anew, or has gone for another one, and knows nothing of the call it was in. */
    onRestart: (listener: (page: string) => void) => void restarted.push(listener),
    close: repeat(() => pages.forgetSilent(steadyNow() - SILENT_MS), SILENT_MS),
  };
}
