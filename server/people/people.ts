import type { NotificationKind, NotificationTarget } from '#/contract/notifications';
import type { UserSummary } from '#/contract/user';
import * as check from '../check';
import type { Db, Values } from '../db';
import type { Push } from '../devices/push';
import type { Events } from '../events';
import { newId, now } from '../ids';
import { refuse } from '../refusal';
import type { Account } from '../sessions';

export interface Notice {
  to: string;
  /** null for a notice from the app itself, whose `text` is a whole sentence. */
  actor: string | null;
  kind: NotificationKind;
  target?: NotificationTarget;
  post_id?: string;
  comment_id?: string;
  text?: string;
  /** The words of the comment that it is about. */
  comment_text?: string;
}

/** What a call says of somebody, unchecked. */
export interface Naming {
  username?: unknown;
  user_id?: unknown;
}

const namesNobody = ({ username, user_id }: Naming) => check.isBlank(username) && check.isBlank(user_id);

export type People = ReturnType<typeof createPeople>;

/** The app itself, where it acts in place of a person. */
export const KIVO: UserSummary = {
  user_id: '',
  username: '',
  name: 'Kivo',
  avatar_kind: null,
  avatar_ref: null,
  ring: null,
};

const SUSPENDED = '(SELECT id FROM accounts WHERE suspended_reason IS NOT NULL)';
const SUMMARY = 'accounts.id AS user_id, username, name, avatar_kind, avatar_ref, ring';

type About = Pick<Notice, 'to' | 'actor' | 'kind' | 'post_id' | 'comment_id'>;
type Told = { created_at: number; read: number };

const SAME = 'account_id = ? AND actor_id IS ? AND kind = ? AND post_id IS ? AND comment_id IS ?';
const valuesOf = ({ to, actor, kind, post_id, comment_id }: About) => [
  ...[to, actor, kind],
  ...[post_id ?? null, comment_id ?? null],
];
const TAKEN_BACK_SECONDS = 86_400;

/** Notices that were taken back within a day of being told. */
function createTakenBack() {
  const kept = new Map<string, Told>();
  return {
    keep(notice: About, told: Told): void {
      const oldest = now() - TAKEN_BACK_SECONDS;
      for (const [key, { created_at }] of kept) {
        if (created_at >= oldest) break;
        kept.delete(key);
      }
      kept.set(valuesOf(notice).join(' '), told);
    },
    take(notice: About): Told | undefined {
      const key = valuesOf(notice).join(' ');
      const told = kept.get(key);
      kept.delete(key);
      return told && told.created_at >= now() - TAKEN_BACK_SECONDS ? told : undefined;
    },
  };
}

/** Who may see whom, how people are shown, and what they are told. */
export function createPeople(db: Db, events: Events, push: Push) {
  const isRow = (sql: string, ...values: string[]) => db.get(sql, ...values) !== undefined;
  const count = (sql: string, id: string) => db.get<{ n: number }>(sql, id)?.n ?? 0;
  const takenBack = createTakenBack();

  const people = {
    byId: (id: string) => db.get<Account>('SELECT * FROM accounts WHERE id = ?', id),

    byUsername: (username: string) => db.get<Account>('SELECT * FROM accounts WHERE username = ?', username),

    /** Whom a call means: the account of its `user_id`, whatever that is called by now, else the one of that name. */
    named({ username, user_id }: Naming): Account | undefined {
      const id = check.optionalId(user_id, 'The person');
      return id === null ? people.byUsername(check.text(username, 'The username')) : people.byId(id);
    },

    /** Like `named`, but a call that names nobody means the caller. */
    namedOr: (me: Account, call: Naming): Account | undefined =>
      namesNobody(call) ? me : people.named(call),

    /** The person that a caller names, unless that person is gone, suspended or behind a block. */
    reach(me: string, call: Naming): Account {
      const found = people.named(call);
      if (!found || found.suspended_reason !== null || people.isBlocked(me, found.id)) {
        refuse(404, 'User not found');
      }
      return found;
    },

    reachOr: (me: Account, call: Naming): Account => (namesNobody(call) ? me : people.reach(me.id, call)),

    summary(id: string): UserSummary {
      return db.get<UserSummary>(`SELECT ${SUMMARY} FROM accounts WHERE id = ?`, id) ?? KIVO;
    },

    /** In the order of the ids; unknown ones are left out. */
    summaries(ids: string[]): UserSummary[] {
      return db.all<UserSummary>(
        `SELECT ${SUMMARY} FROM json_each(?) AS wanted JOIN accounts ON accounts.id = wanted.value
         ORDER BY wanted.key`,
        JSON.stringify(ids),
      );
    },

    summariesById(ids: Iterable<string>): Map<string, UserSummary> {
      return new Map(people.summaries([...new Set(ids)]).map((person) => [person.user_id, person]));
    },

    follows: (follower: string, followed: string) =>
      isRow('SELECT 1 FROM follows WHERE follower_id = ? AND followed_id = ?', follower, followed),

    /** Asked to follow a private account, without an answer yet. */
    asksToFollow: (follower: string, followed: string) =>
      isRow('SELECT 1 FROM follow_requests WHERE follower_id = ? AND followed_id = ?', follower, followed),

    // Counts as the lists do, which leave out suspended accounts.
    followerCount: (id: string) =>
      count(
        `SELECT count(*) AS n FROM follows WHERE followed_id = ? AND follower_id NOT IN ${SUSPENDED}`,
        id,
      ),
    followingCount: (id: string) =>
      count(
        `SELECT count(*) AS n FROM follows WHERE follower_id = ? AND followed_id NOT IN ${SUSPENDED}`,
        id,
      ),

    /** Whether somebody follows the other, or has written to them or let them write. */
    welcomes: (id: string, other: string) =>
      people.follows(id, other) ||
      isRow('SELECT 1 FROM thread_sides WHERE user_id = ? AND peer_id = ? AND accepted = 1', id, other),

    /** Whether the sender may write first, or go on in a chat that the other has accepted. */
    mayMessage(sender: string, { id, is_private, msg_requests }: Account): boolean {
      if (sender === id) return true;
      if (people.isBlocked(sender, id)) return false;
      const mayAsk = msg_requests === 'everyone' && (is_private === 0 || people.follows(sender, id));
      return mayAsk || people.welcomes(id, sender);
    },

    /** Whether either of the two blocked the other. */
    isBlocked: (one: string, other: string) => people.blocks(one, other) || people.blocks(other, one),

    blocks: (blocker: string, blocked: string) =>
      isRow('SELECT 1 FROM blocks WHERE blocker_id = ? AND blocked_id = ?', blocker, blocked),

    /** Whether what the author publishes is for the viewer's eyes. */
    canSee(viewer: string, author: string): boolean {
      if (viewer === author) return true;
      const account = people.byId(author);
      if (!account || account.suspended_reason !== null || people.isBlocked(viewer, author)) return false;
      return account.is_private === 0 || people.follows(viewer, author);
    },

    /**
     * Tells somebody what another did. There is one row for each person, kind, post and comment, and none
     * for what one does oneself.
     */
    notify(notice: Notice): void {
      const { to, actor, kind, target, post_id, comment_id, text, comment_text } = notice;
      if (actor !== null && (actor === to || people.isBlocked(actor, to))) return;
      const before = takenBack.take(notice);
      db.write(() => {
        if (actor !== null) drop(notice);
        db.insert('notifications', {
          id: newId(),
          account_id: to,
          actor_id: actor,
          kind,
          target: target ?? null,
          post_id: post_id ?? null,
          comment_id: comment_id ?? null,
          text: text ?? null,
          comment_text: comment_text ?? null,
          created_at: before?.created_at ?? now(),
          read: before?.read ?? 0,
        });
        // Liked, not liked and liked again: it was told the first time, and only the badges count it again.
        if (before) {
          if (before.read === 0) events.emit(to, { type: 'notify' });
          return;
        }
        const who = actor === null ? KIVO : people.summary(actor);
        const about = { kind, target, post_id, comment_id };
        events.emit(to, { type: 'notify', actor: who, ...about });
        push.send({ type: kind, to, actor: who.username, from: who.user_id, ...about });
      });
    },

    /** Takes a notice back, such as that of a like that is no more. */
    unnotify(notice: About): void {
      const told = db.get<Told>(
        `SELECT created_at, read FROM notifications WHERE ${SAME}`,
        ...valuesOf(notice),
      );
      if (told) takenBack.keep(notice, told);
      people.settleNotice(notice);
    },
    /** The receiver has dealt with it. Should it come again, it is news. */
    settleNotice: (notice: About) => void people.dropNotices(SAME, ...valuesOf(notice)),

    /** Removes notices, and answers how many. Whoever had not read one of them learns that there are fewer new ones. */
    dropNotices(where: string, ...values: Values): number {
      const gone = db.all<{ account_id: string; read: number }>(
        `DELETE FROM notifications WHERE ${where} RETURNING account_id, read`,
        ...values,
      );
      const unread = gone.filter(({ read }) => read === 0);
      events.emit(
        unread.map(({ account_id }) => account_id),
        { type: 'notify' },
      );
      return gone.length;
    },
  };
  return people;

  function drop(notice: About): void {
    db.run(`DELETE FROM notifications WHERE ${SAME}`, ...valuesOf(notice));
  }
}
