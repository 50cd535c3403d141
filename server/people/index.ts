import type { FollowListUser, Gender, SuggestedAccount } from '#/contract/people';
import * as check from '../check';
import type { Core, Family } from '../core';
import { now } from '../ids';
import { pageOf } from '../paging';
import { lookChanged, withholdPosts } from '../posts/stats';
import { refuse } from '../refusal';
import { profileOf } from './profile';
import { unblocked } from './rights';

const FOLLOW_PAGE = 50;
/** An account that becomes public gets all who had asked as followers at the same moment. */
const SAME_TIME_MOST = 1000;
const SEARCH_MOST = 30;
/** So many friends of friends, much followed people and newcomers each are looked at. */
const CANDIDATES = 500;
const CONTACTS_MOST = 10_000;
const DAY = 86_400;
/** Country codes and leading zeros differ from phone to phone; these digits don't. */
const MATCHED_DIGITS = 9;
const LOOK = ['name', 'avatar_kind', 'avatar_ref'] as const;
const GENDERS: Gender[] = ['male', 'female', 'non_binary', 'prefer_not_to_say'];

/** Accounts that the viewer (:me) may come across. */
const REACHABLE = `suspended_reason IS NULL AND ${unblocked(':me', 'accounts.id')}`;

export const people: Family = {
  steps: [
    {
      name: 'people: contacts',
      sql: `
        CREATE TABLE contacts (
          account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          digits TEXT NOT NULL,
          PRIMARY KEY (account_id, digits)
        ) WITHOUT ROWID;
        -- accounts that shared their contacts, an empty address book included
        CREATE TABLE contact_sharers (account_id TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE);
      `,
    },
    {
      name: 'people: ways to suggestions',
      sql: `
        CREATE INDEX accounts_digits ON accounts (substr(phone, -${MATCHED_DIGITS}));
        CREATE INDEX accounts_created ON accounts (created_at);
      `,
    },
    {
      name: 'people: numbers that were tried',
      sql: `
        -- within the last day, also those that are in nobody's contacts any more
        CREATE TABLE tried_numbers (
          account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          digits TEXT NOT NULL,
          tried_at REAL NOT NULL,
          PRIMARY KEY (account_id, digits)
        ) WITHOUT ROWID;
      `,
    },
  ],
  routes(core) {
    profiles(core);
    follows(core);
    discovery(core);
  },
};

function profiles(core: Core): void {
  const { route, db, people, media } = core;

  route('/profile', ({ me, body }) => {
    return profileOf(core, me, people.namedOr(me, body));
  });

  route('/profile/update', ({ me, body }) => {
    const changes: Record<string, string | number | null> = {};
    if (body.name !== undefined) changes.name = check.name(body.name, 'Your name', { most: 40 });
    if (body.bio !== undefined) changes.bio = check.paragraphs(body.bio, 'Your bio', { most: 300 });
    if (body.gender !== undefined) {
      changes.gender = body.gender === null ? '' : check.oneOf(body.gender, GENDERS, 'Your gender');
    }
    if (body.remove_intro === true) Object.assign(changes, { intro_ref: null, intro_dur: null });
    else if (body.intro_ref !== undefined) {
      changes.intro_ref = media.own(me.id, check.id(body.intro_ref, 'The voice intro'), 'audio').id;
      changes.intro_dur = check.number(body.intro_dur, 'The length of the voice intro', {
        least: 0,
        most: 60,
      });
    }
    if (body.remove_avatar === true) Object.assign(changes, { avatar_kind: null, avatar_ref: null });
    else if (body.avatar_kind !== undefined) Object.assign(changes, avatarChange(me.id, body));

    for (const [column, value] of Object.entries(changes)) {
      db.run(`UPDATE accounts SET ${column} = ? WHERE id = ?`, value, me.id);
    }
    const changed = people.byId(me.id) ?? me;
    if (LOOK.some((field) => changed[field] !== me[field])) lookChanged(core, me.id);
    // The old voice intro is removed. An old picture stays, as lists and stickers on other phones still show it.
    if (me.intro_ref !== null && me.intro_ref !== changed.intro_ref) media.remove([me.intro_ref]);
    return profileOf(core, changed, changed) as ReturnType<typeof profileOf> & { unavailable: false };
  });

  function avatarChange(owner: string, { avatar_kind: kind, avatar_ref: ref }: Record<string, unknown>) {
    if (check.oneOf(kind, ['photo', 'builtin'], 'The picture') === 'photo') {
      return { avatar_kind: 'photo', avatar_ref: media.own(owner, check.id(ref, 'The picture'), 'image').id };
    }
    if (typeof ref !== 'string' || !/^v(0[1-9]|[12]\d|30)$/.test(ref))
      refuse(400, "That face isn't known here");
    return { avatar_kind: 'builtin', avatar_ref: ref };
  }
}

/** Lets the follower's strip of stories load again when they begin or cease to follow somebody who has some. */
export function tellStories(
  { content, emit }: Core,
  follower: string,
  followed: string,
  type: 'story_new' | 'story_removed',
): void {
  if ((content.of('story')?.countOf(followed) ?? 0) > 0) emit(follower, { type });
}

function follows(core: Core): void {
  const { route, readRoute, db, people } = core;
  const drop = (table: 'follows' | 'follow_requests', follower: string, followed: string) =>
    db.run(`DELETE FROM ${table} WHERE follower_id = ? AND followed_id = ?`, follower, followed);
  const add = (table: 'follows' | 'follow_requests', follower: string, followed: string) =>
    db.run(
      `INSERT OR IGNORE INTO ${table} (follower_id, followed_id, created_at) VALUES (?, ?, ?)`,
      follower,
      followed,
      now(),
    );

  route(
    '/follow',
    ({ me, page, body }) => {
      const other = people.reach(me.id, body);
      if (other.id === me.id) refuse(400, "You can't follow yourself");
      const notice = { to: other.id, actor: me.id };
      if (!check.flag(body.on, 'Following')) {
        if (drop('follows', me.id, other.id) > 0) {
          tellStories(core, me.id, other.id, 'story_removed');
          withholdPosts(core, other.id, me.id);
        }
        drop('follow_requests', me.id, other.id);
        people.unnotify({ ...notice, kind: 'follow' });
        people.unnotify({ ...notice, kind: 'follow_request' });
      } else if (!people.follows(me.id, other.id)) {
        const asks = other.is_private === 1;
        const isNew = add(asks ? 'follow_requests' : 'follows', me.id, other.id) > 0;
        if (isNew) people.notify({ ...notice, kind: asks ? 'follow_request' : 'follow' });
        if (!asks) tellStories(core, me.id, other.id, 'story_new');
      }
      const following = people.follows(me.id, other.id);
      core.emit(me.id, { type: 'tie', user_id: other.id, following }, page);
      return {
        following,
        requested: people.asksToFollow(me.id, other.id),
        followers: people.followerCount(other.id),
      };
    },
    { stopsInTimeout: true },
  );

  route('/follow/requests', ({ me }) => {
    const rows = db.all<{ id: string }>(
      `SELECT accounts.id FROM follow_requests JOIN accounts ON accounts.id = follower_id
       WHERE followed_id = :me AND ${REACHABLE} ORDER BY follow_requests.created_at DESC`,
      { me: me.id },
    );
    return { requests: people.summaries(rows.map((row) => row.id)) };
  });

  route('/follow/respond', ({ me, body }) => {
    const follower = people.named(body);
    const accept = check.flag(body.accept, 'The answer');
    if (!follower || drop('follow_requests', follower.id, me.id) === 0) {
      refuse(404, 'That request is no longer there');
    }
    people.settleNotice({ to: me.id, actor: follower.id, kind: 'follow_request' });
    if (!accept) return;
    add('follows', follower.id, me.id);
    people.notify({ to: follower.id, actor: me.id, kind: 'follow_accept' });
    tellStories(core, follower.id, me.id, 'story_new');
  });

  route('/account/remove_follower', ({ me, body }) => {
    const follower = people.named(body);
    if (!follower) refuse(404, 'User not found');
    if (drop('follows', follower.id, me.id) > 0) {
      tellStories(core, follower.id, me.id, 'story_removed');
      withholdPosts(core, me.id, follower.id);
    }
    return { followers: people.followerCount(me.id) };
  });

  readRoute('/follow/list', ({ me, body }) => {
    const owner = people.reach(me.id, body);
    const kind = check.oneOf(body.kind, ['followers', 'following'], 'The list');
    const before = check.optionalNumber(body.cursor, 'The place in the list', { least: 0 }) || 1e12;
    if (!people.canSee(me.id, owner.id)) return { users: [], private: true, next_cursor: null };

    const [listed, side] =
      kind === 'followers' ? ['follower_id', 'followed_id'] : ['followed_id', 'follower_id'];
    const rows = db.all<{ id: string; is_private: number; time: number }>(
      `SELECT accounts.id, is_private, follows.created_at AS time
       FROM follows JOIN accounts ON accounts.id = ${listed}
       WHERE ${side} = :owner AND follows.created_at < :before AND ${REACHABLE}
         AND (username LIKE :q ESCAPE '\\' OR name LIKE :q ESCAPE '\\')
       ORDER BY follows.created_at DESC, accounts.id LIMIT :most`,
      { owner: owner.id, me: me.id, q: likePattern(body.q), most: FOLLOW_PAGE + SAME_TIME_MOST, before },
    );
    const { page, next } = pageOf(rows, FOLLOW_PAGE);
    const users = page.map(({ id, is_private }): FollowListUser => ({
      ...people.summary(id),
      is_me: id === me.id,
      is_following: people.follows(me.id, id),
      requested: people.asksToFollow(me.id, id),
      is_private: is_private === 1,
    }));
    return { users, private: false, next_cursor: next === null ? null : Number(next) };
  });
}

function discovery({ route, readRoute, db, people }: Core): void {
  readRoute('/search/users', ({ me, body }) => {
    const q = (check.optionalText(body.q, 'The search', { most: 100 }) ?? '').trim().replace(/^@/, '');
    if (q === '') return { users: [] };
    const rows = db.all<{ id: string }>(
      `SELECT id FROM accounts
       WHERE (username LIKE :q ESCAPE '\\' OR name LIKE :q ESCAPE '\\') AND ${REACHABLE}
       ORDER BY username <> :exact, instr(lower(username), lower(:exact)) <> 1,
         followers DESC, username
       LIMIT :most`,
      { me: me.id, q: likePattern(q), exact: q, most: SEARCH_MOST },
    );
    return { users: people.summaries(rows.map((row) => row.id)) };
  });

  readRoute('/people/suggested', ({ me, body }) => {
    const most = check.optionalNumber(body.limit, 'The limit', { least: 1, most: 100, whole: true }) ?? 20;
    const rows = db.all<{
      id: string;
      is_private: number;
      in_contacts: number;
      via: string | null;
      via_id: string | null;
    }>(
      `WITH friends(id, username) AS (
         SELECT accounts.id, username FROM follows JOIN accounts ON accounts.id = followed_id
         WHERE follower_id = :me AND suspended_reason IS NULL
         ORDER BY follows.created_at DESC LIMIT ${CANDIDATES}
       ),
       shared(id, via, via_id) AS MATERIALIZED (
         SELECT followed_id, min(username), friends.id FROM friends JOIN follows ON follower_id = friends.id
         WHERE followed_id NOT IN (SELECT followed_id FROM follows WHERE follower_id = :me)
         GROUP BY followed_id ORDER BY count(*) DESC
       ),
       candidates(id) AS (
         SELECT accounts.id FROM contacts JOIN accounts ON substr(phone, -${MATCHED_DIGITS}) = digits
           WHERE account_id = :me
         UNION SELECT * FROM (SELECT id FROM shared LIMIT ${CANDIDATES})
         UNION SELECT * FROM (
           SELECT id FROM accounts
           WHERE followers > 0 AND id NOT IN (SELECT followed_id FROM follows WHERE follower_id = :me)
           ORDER BY followers DESC LIMIT ${CANDIDATES})
         UNION SELECT * FROM (SELECT id FROM accounts ORDER BY created_at DESC LIMIT ${CANDIDATES})
       )
       SELECT accounts.id, is_private, via, via_id,
         EXISTS (SELECT 1 FROM contacts WHERE account_id = :me AND digits = substr(phone, -${MATCHED_DIGITS}))
           AS in_contacts
       FROM accounts LEFT JOIN shared ON shared.id = accounts.id
       WHERE accounts.id IN (SELECT id FROM candidates) AND accounts.id <> :me AND suggestible = 1 AND ${REACHABLE}
         AND NOT EXISTS (SELECT 1 FROM follows WHERE follower_id = :me AND followed_id = accounts.id)
         AND NOT EXISTS (SELECT 1 FROM follow_requests WHERE follower_id = :me AND followed_id = accounts.id)
       ORDER BY in_contacts DESC, via IS NULL,
         followers DESC, created_at DESC
       LIMIT :most`,
      { me: me.id, most },
    );
    const accounts = rows.map(({ id, is_private, in_contacts, via, via_id }): SuggestedAccount => {
      const account = { ...people.summary(id), is_private: is_private === 1 };
      if (in_contacts === 1) return { ...account, reason: 'In your contacts' };
      return via && via_id ? { ...account, reason: `Followed by @${via}`, reason_user_id: via_id } : account;
    });
    const shared = db.get('SELECT 1 FROM contact_sharers WHERE account_id = ?', me.id) !== undefined;
    return { accounts, can_connect: true, contacts_connected: shared };
  });

  route('/people/connect_contacts', ({ me, body }) => {
    const numbers = check.list(body.contacts, 'The contacts', check.looseText, { most: CONTACTS_MOST });
    const digits = numbers.map((number) => number.replace(/\D/g, '').slice(-MATCHED_DIGITS));
    countTried(me.id, digits);
    db.run('INSERT OR IGNORE INTO contact_sharers (account_id) VALUES (?)', me.id);
    db.run('DELETE FROM contacts WHERE account_id = ?', me.id);
    db.run(
      `INSERT OR IGNORE INTO contacts (account_id, digits)
       SELECT ?, value FROM json_each(?) WHERE length(value) = ${MATCHED_DIGITS}`,
      me.id,
      JSON.stringify(digits),
    );
  });

  /** Whoever could try number after number would find out who is behind each account. */
  function countTried(me: string, digits: string[]): void {
    db.run('DELETE FROM tried_numbers WHERE account_id = ? AND tried_at < ?', me, now() - DAY);
    db.run(
      `INSERT OR IGNORE INTO tried_numbers (account_id, digits, tried_at)
       SELECT ?, value, ? FROM json_each(?) WHERE length(value) = ${MATCHED_DIGITS}`,
      me,
      now(),
      JSON.stringify(digits),
    );
    const tried = db.get<{ n: number }>('SELECT count(*) AS n FROM tried_numbers WHERE account_id = ?', me);
    if ((tried?.n ?? 0) > CONTACTS_MOST) {
      refuse(
        403,
        `You can look for ${CONTACTS_MOST.toLocaleString('en')} numbers a day. Try again tomorrow.`,
      );
    }
  }
}

function likePattern(q: unknown): string {
  const text = (check.optionalText(q, 'The search', { most: 100 }) ?? '').trim();
  return `%${text.replace(/[\\%_]/g, '\\$&')}%`;
}
