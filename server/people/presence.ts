import type { PresenceEvent } from '#/contract/events';
import type { Db } from '../db';
import type { Events } from '../events';
import { now } from '../ids';
import { createHeardPages } from '../pages';
import { repeat, steadyNow } from '../timers';
import { unblocked } from './rights';

export type Presence = ReturnType<typeof createPresence>;

/** The app pings every 10 seconds. */
const ONLINE_MS = 25_000;
const SWEEP_MS = 1_000;

/** Who has the app open. People they follow and chat with see it, while their own setting allows it. */
export function createPresence(db: Db, events: Events) {
  /** By user: the pages that ping. */
  const online = new Map<string, ReturnType<typeof createHeardPages>>();
  const stopSweep = repeat(dropSilent, SWEEP_MS);

  return {
    ping(userId: string, page: string): void {
      const known = online.get(userId);
      db.run('UPDATE accounts SET last_seen = ? WHERE id = ?', now(), userId);
      const pages = known ?? createHeardPages();
      pages.heard(page);
      if (known) return;
      online.set(userId, pages);
      tell(userId);
    },

    /** That page went to the background, or its session ended; another one may still be open. */
    leave(userId: string, page: string): void {
      online.get(userId)?.forget(page);
      tellIfGone(userId);
    },

    /** Every page at once. Call it before the account goes: afterwards nobody knows whom to tell. */
    leaveAll(userId: string): void {
      if (online.delete(userId)) tell(userId);
    },

    /** What the viewer may know of the person. */
    seenBy(viewer: string, person: string): { online: boolean; last_seen: number | null } {
      const lastSeen = lastSeenOf(viewer, [person]).get(person);
      return lastSeen === undefined
        ? { online: false, last_seen: null }
        : { online: online.has(person), last_seen: lastSeen };
    },

    /** Which of the people show the viewer whether they are online, and whether each is. */
    shownTo(viewer: string, people: string[]): Map<string, boolean> {
      return new Map([...lastSeenOf(viewer, people).keys()].map((person) => [person, online.has(person)]));
    },

    /** Those of the people that the viewer may see online. */
    onlineFor(viewer: string, people: string[]): Set<string> {
      return new Set(
        lastSeenOf(
          viewer,
          people.filter((person) => online.has(person)),
        ).keys(),
      );
    },

    /** Call it after the person changed whether others see them. */
    settingsChanged: (userId: string) => tell(userId, true),

    close: stopSweep,
  };

  function tell(userId: string, settings = false): void {
    const account = db.get<{ activity_status: number; last_seen: number | null }>(
      'SELECT activity_status, last_seen FROM accounts WHERE id = ?',
      userId,
    );
    if (!account || (account.activity_status === 0 && !settings)) return;
    const shown = account.activity_status === 1;
    const event: PresenceEvent = {
      type: 'presence',
      user_id: userId,
      online: shown && online.has(userId),
      last_seen: shown ? account.last_seen : null,
    };
    events.emit(audience(userId), settings ? { ...event, settings } : event);
  }

  /** Whoever the person follows, or has taken up a chat with; `lastSeenOf` asks the same of some of them. */
  function audience(userId: string): string[] {
    const rows = db.all<{ id: string }>(
      `SELECT id FROM (
         SELECT followed_id AS id FROM follows WHERE follower_id = :user
         UNION SELECT peer_id FROM thread_sides WHERE user_id = :user AND peer_id <> :user AND accepted = 1
       )
       WHERE ${unblocked(':user', 'id')}`,
      { user: userId },
    );
    return rows.map((row) => row.id);
  }

  /** Without those who don't show the viewer whether they are online. */
  function lastSeenOf(viewer: string, people: string[]): Map<string, number | null> {
    const rows = db.all<{ id: string; last_seen: number | null }>(
      `SELECT accounts.id, last_seen FROM json_each(:people) AS asked CROSS JOIN accounts ON accounts.id = asked.value
       WHERE activity_status = 1 AND accounts.id <> :viewer
         AND (
           EXISTS (SELECT 1 FROM follows WHERE follower_id = accounts.id AND followed_id = :viewer)
           OR EXISTS (SELECT 1 FROM thread_sides WHERE user_id = accounts.id AND peer_id = :viewer AND accepted = 1)
         )
         AND ${unblocked('accounts.id', ':viewer')}`,
      { viewer, people: JSON.stringify(people) },
    );
    return new Map(rows.map(({ id, last_seen }) => [id, last_seen]));
  }

  function dropSilent(): void {
    // Reading that clock for each of ten thousand people would hold up everybody.
    const time = steadyNow() - ONLINE_MS;
    for (const [userId, pages] of online) {
      pages.forgetSilent(time);
      tellIfGone(userId);
    }
  }

  function tellIfGone(userId: string): void {
    if (!online.get(userId)?.isEmpty()) return;
    online.delete(userId);
    tell(userId);
  }
}
