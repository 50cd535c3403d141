import { steadyNow } from './timers';

/**
 * One page or app as calls, presence and events tell it apart: two tabs share a session, so each names itself
 * in the header X-Page. Without a name it stands for all of its session.
 */
export function pageOf(session: string, name: unknown): string {
  return typeof name === 'string' && /^[\w-]{1,64}$/.test(name) ? `${session}.${name}` : session;
}

export function isSamePage(one: string, other: string): boolean {
  return one === other || one.startsWith(`${other}.`) || other.startsWith(`${one}.`);
}

/** A browser rarely has as many tabs. */
const PAGES_MOST = 50;

/**
 * For how long each page has been silent, in ms, also when the server's clock is set meanwhile. Of a session with more of
 * them, the one that was silent longest is forgotten.
 */
export function createHeardPages() {
  /** By session, and in it by page: whichever was heard last stands last. */
  const sessions = new Map<string, Map<string, number>>();

  return {
    heard(page: string): void {
      const session = sessionOf(page);
      const pages = sessions.get(session) ?? new Map<string, number>();
      sessions.set(session, pages);
      pages.delete(page);
      pages.set(page, steadyNow());
      if (pages.size <= PAGES_MOST) return;
      for (const silent of pages.keys()) return void pages.delete(silent);
    },

    /** Infinity for a page that isn't known. */
    silentFor: (page: string): number =>
      steadyNow() - (sessions.get(sessionOf(page))?.get(page) ?? -Infinity),

    /** All of the page's session. */
    beside: (page: string): string[] => [...(sessions.get(sessionOf(page))?.keys() ?? [])],

    forget(page: string): void {
      const session = sessionOf(page);
      const pages = sessions.get(session);
      if (!pages) return;
      for (const other of pages.keys()) if (isSamePage(page, other)) pages.delete(other);
      if (pages.size === 0) sessions.delete(session);
    },

    /** Forgets what was last heard then or before, by `steadyNow`. */
    forgetSilent(time: number): void {
      for (const [session, pages] of sessions) {
        for (const [page, at] of pages) {
          if (at > time) break;
          pages.delete(page);
        }
        if (pages.size === 0) sessions.delete(session);
      }
    },

    isEmpty: (): boolean => sessions.size === 0,
  };
}

function sessionOf(page: string): string {
  return page.split('.', 1)[0]!;
}
