import type { MessageSettings } from '#/contract/account';
import * as check from '../check';
import type { Core, Family } from '../core';
import { now } from '../ids';
import { PIECE } from '../leftovers';
import { commentsParted, returnAllPosts, returnPosts, withholdPosts } from '../posts/stats';
import { refuse } from '../refusal';
import type { Account } from '../sessions';
import { tellStories } from './index';

/** Stories aren't among them: only followers know of those, and go on seeing them. */
const POSTS = ['voice', 'moment'] as const;

/** Who may see, find and write to somebody, and whom they keep away. */
export const privacy: Family = {
  routes(core) {
    const { route, db, people, presence, content, emit, leftovers } = core;
    leftovers.add('asked', (id) => welcomeSome(core, id));
    const set = (me: Account, column: string, value: string | number | boolean) =>
      db.run(`UPDATE accounts SET ${column} = ? WHERE id = ?`, value, me.id);

    route('/account/privacy', ({ me, body }) => {
      const isPrivate = check.flag(body.private, 'The private account');
      set(me, 'is_private', isPrivate);
      if (isPrivate !== (me.is_private === 1)) {
        for (const kind of POSTS) content.of(kind)?.hideAllOf?.(me.id, isPrivate);
      }
      if (isPrivate) return;
      returnAllPosts(core, me.id);
      leftovers.remove('asked', me.id);
    });

    route('/account/suggestions', ({ me, body }) => {
      set(me, 'suggestible', check.flag(body.on, 'Being suggested'));
    });

    route('/account/sensitivity', ({ me, body }) => {
      set(me, 'sensitivity', check.number(body.value, 'The sensitivity', { least: 0, most: 100 }));
    });

    route('/account/message_settings', ({ me, body }) => {
      if (body.msg_requests !== undefined) {
        set(me, 'msg_requests', check.oneOf(body.msg_requests, ['everyone', 'none'], 'Message requests'));
      }
      if (body.group_add !== undefined) {
        set(me, 'group_add', check.oneOf(body.group_add, ['everyone', 'following'], 'Who can add you'));
      }
      if (body.read_receipts !== undefined) {
        set(me, 'read_receipts', check.flag(body.read_receipts, 'Read receipts'));
      }
      if (body.activity_status !== undefined) {
        set(me, 'activity_status', check.flag(body.activity_status, 'Activity status'));
        presence.settingsChanged(me.id);
      }
      return settingsOf(people.byId(me.id) ?? me);
    });

    route('/account/block', ({ me, page, body }) => {
      const other = people.named(body);
      if (!other) refuse(404, 'User not found');
      if (other.id === me.id) refuse(400, "You can't block yourself");
      commentsParted(core, me.id, other.id);
      const on = check.flag(body.on, 'The block');
      emit(me.id, { type: 'tie', user_id: other.id, blocked: on }, page);
      if (!on) {
        db.run('DELETE FROM blocks WHERE blocker_id = ? AND blocked_id = ?', me.id, other.id);
        returnPosts(core, me.id, other.id);
        return;
      }
      db.run(
        'INSERT OR IGNORE INTO blocks (blocker_id, blocked_id, created_at) VALUES (?, ?, ?)',
        me.id,
        other.id,
        now(),
      );
      for (const [follower, followed] of [
        [me.id, other.id],
        [other.id, me.id],
      ] as const) {
        const drop = (table: 'follows' | 'follow_requests') =>
          db.run(`DELETE FROM ${table} WHERE follower_id = ? AND followed_id = ?`, follower, followed);
        drop('follow_requests');
        if (drop('follows') > 0) tellStories(core, follower, followed, 'story_removed');
      }
      withholdPosts(core, me.id, other.id);
      people.dropNotices(
        '(account_id = :me AND actor_id = :other) OR (account_id = :other AND actor_id = :me)',
        { me: me.id, other: other.id },
      );
    });

    route('/account/blocked', ({ me }) => {
      const rows = db.all<{ id: string }>(
        'SELECT blocked_id AS id FROM blocks WHERE blocker_id = ? ORDER BY created_at DESC',
        me.id,
      );
      return { users: people.summaries(rows.map((row) => row.id)) };
    });
  },
};

/** All who had asked to follow an account that is public now do so, a few at a time. Answers whether there may be more. */
function welcomeSome(core: Core, me: string): boolean {
  const { db, people } = core;
  // Private again: the others go on waiting.
  if (people.byId(me)?.is_private !== 0) return false;
  const asking = db.all<{ id: string }>(
    `SELECT follower_id AS id FROM follow_requests WHERE followed_id = ? LIMIT ${PIECE}`,
    me,
  );
  for (const { id } of asking) {
    db.run('DELETE FROM follow_requests WHERE follower_id = ? AND followed_id = ?', id, me);
    db.run(
      'INSERT OR IGNORE INTO follows (follower_id, followed_id, created_at) VALUES (?, ?, ?)',
      id,
      me,
      now(),
    );
    people.settleNotice({ to: me, actor: id, kind: 'follow_request' });
    people.notify({ to: id, actor: me, kind: 'follow_accept' });
    tellStories(core, id, me, 'story_new');
  }
  return asking.length === PIECE;
}

function settingsOf({ msg_requests, group_add, read_receipts, activity_status }: Account): MessageSettings {
  return {
    msg_requests,
    group_add,
    read_receipts: read_receipts === 1,
    activity_status: activity_status === 1,
  };
}
