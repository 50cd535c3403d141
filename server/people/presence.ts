import type { PresenceEvent } from '#/contract/events';
import type { Db } from '../db';
import type { Events } from '../events';
import { now } from '../ids';
import { createHeardPages } from '../pages';
import { repeat } from '../timers';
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

    maySee: (viewer: string, person: string): boolean => lastSeen(viewer, person) !== undefined,

    /** What the viewer may know of the person. */
    seenBy(viewer: string, person: string): { online: boolean; last_seen: number | null } {
      const found = lastSeen(viewer, person);
      return found ? { online: online.has(person), ...found } : { online: false, last_seen: null };
    },

    /** Those of the people that the viewer may see online. */
    onlineFor(viewer: string, people: string[]): Set<string> {
      return new Set(people.filter((person) => online.has(person) && lastSeen(viewer, person) !== undefined));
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

  /** Whoever the person follows, or has taken up a chat with; `lastSeen` asks the same for one of them. */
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

  /**
   * undefined where the person doesn't show the viewer whether they are online. Lists of chats ask it for every row.
   */
  function lastSeen(viewer: string, person: string): { last_seen: number | null } | undefined {
    return db.get<{ last_seen: number | null }>(
      `SELECT last_seen FROM accounts
       WHERE id = :person AND activity_status = 1 AND id <> :viewer
         AND (
           EXISTS (SELECT 1 FROM follows WHERE follower_id = :person AND followed_id = :viewer)
           OR EXISTS (SELECT 1 FROM thread_sides WHERE user_id = :person AND peer_id = :viewer AND accepted = 1)
         )
         AND ${unblocked(':person', ':viewer')}`,
      { viewer, person },
    );
  }

  function dropSilent(): void {
    for (const [userId, pages] of online) {
      pages.forgetSilent(Date.now() - ONLINE_MS);
      tellIfGone(userId);
    }
  }

  function tellIfGone(userId: string): void {
    if (!online.get(userId)?.isEmpty()) return;
    online.delete(userId);
    tell(userId);
  }
}
