import * as check from '../../check';
import type { Family } from '../../core';
import { refuse } from '../../refusal';
import type { Account } from '../../sessions';
import { storyRings } from '../../stories/view';
import { like, messageById, react, sentBefore, TEXT_LIMIT, unsendOwn } from '../acts';
import { addChatContent } from '../content';
import { withoutHeld } from '../held';
import { hasCome, toMessages, unreadCount, type MessageRow } from '../messages';
import { CHAT_STEPS } from '../schema';
import { knownUntil } from '../time';
import { listThreads } from './list';
import { look } from './look';
import { send } from './send';
import { createThreads, viewOf, type Side } from './threads';

const PAGE = 150;
const OLDER_PAGE = 60;
const IN_TIMEOUT = { stopsInTimeout: true };

export const dm: Family = {
  steps: [
    {
      name: 'dm: threads',
      sql: `
        CREATE TABLE threads (
          id TEXT PRIMARY KEY,
          theme TEXT,
          font TEXT,
          created_at REAL NOT NULL
        );
        -- The thread as each of the two has it; a chat with oneself has one side.
        CREATE TABLE thread_sides (
          thread_id TEXT NOT NULL REFERENCES threads ON DELETE CASCADE,
          user_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          peer_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          accepted INTEGER NOT NULL DEFAULT 0,
          hidden INTEGER NOT NULL DEFAULT 0,
          cleared_before REAL NOT NULL DEFAULT 0,
          pinned INTEGER NOT NULL DEFAULT 0,
          muted_msgs INTEGER NOT NULL DEFAULT 0,
          muted_calls INTEGER NOT NULL DEFAULT 0,
          read_at REAL NOT NULL DEFAULT 0,
          -- what the user calls the peer
          nickname TEXT,
          PRIMARY KEY (user_id, peer_id)
        ) WITHOUT ROWID;
        CREATE INDEX thread_sides_thread ON thread_sides (thread_id);
        CREATE INDEX thread_sides_peer ON thread_sides (peer_id);
      `,
    },
    ...CHAT_STEPS,
  ],
  routes(core) {
    const { route, readRoute, db, emit } = core;
    const threads = createThreads(core);
    addChatContent(core);
    look(core, threads);

    readRoute('/dm/list', ({ me }) => listThreads(core, me.id));
    route('/dm/send', (call) => send(core, threads, call), IN_TIMEOUT);

    route('/dm/open', ({ me, page, body }) => {
      const account = threads.named(me.id, body);
      const known = threads.with(me.id, account.id);
      const block = threads.blockOf(me.id, account.id);
      const before = check.optionalNumber(body.before, 'The time') || null;
      const limit = check.optionalNumber(body.limit, 'The limit', { least: 0, whole: true });
      const isPeek = body.peek === true || before !== null;
      const side = isPeek ? known : threads.open(me.id, account.id);
      if (side && !isPeek) threads.read(side, page, tellsReads(me));
      const most = Math.min(limit || (before === null ? PAGE : OLDER_PAGE), PAGE);
      const opened = {
        thread_id: side?.thread_id ?? null,
        user: threads.peer(me.id, account.id, side?.nickname),
        block,
        messages: side ? toMessages(core, me.id, threads.messages(side, most, before)) : [],
        ...lookOf(side),
        // Without a word from the other there is nothing to accept.
        accepted: !side || threads.hasAccepted(side) || !hasCome(db, side.thread_id, account.id),
        waiting_accept: side !== undefined && threads.isWaiting(side),
        peer_read_at: side && tellsReads(account) && !block ? threads.readByPeer(side) : 0,
        cleared_to: side?.cleared_before ?? 0,
        story_ring: storyRings(core, me.id, [account.id]).get(account.id) ?? {
          has_story: false,
          seen: false,
        },
      };
      return withoutHeld(opened, body.held, ['messages']);
    });

    route('/dm/read', ({ me, page, body }) => {
      threads.read(threads.mine(me.id, check.id(body.thread_id, 'The conversation')), page, tellsReads(me));
    });

    route(
      '/dm/edit',
      ({ me, page, body }) => {
        const { row, side } = messageOf(me, body.message_id);
        if (row.sender_id !== me.id || row.kind !== 'text') refuse(403, 'You can only edit your own texts');
        if (row.unsent === 1) refuse(409, "That message isn't there any more");
        threads.refuseBlocked(me.id, side.peer_id);
        const text = check.text(body.text, 'The message', TEXT_LIMIT);
        db.run('UPDATE messages SET text = ? WHERE id = ?', text, row.id);
        threads.tellChange(side, page, threads.isOpen(side));
        return {
          message: toMessages(core, me.id, [{ ...row, text }])[0] ?? refuse(404, 'Message not found'),
        };
      },
      IN_TIMEOUT,
    );

    route('/dm/unsend', ({ me, page, body }) => {
      const sent = sentBefore(db, me.id, body.client_id);
      if (!sent && body.client_id !== undefined) return;
      const { row, side } = messageOf(me, sent?.id ?? body.message_id);
      unsendOwn(core, me.id, row);
      // Only the first time. Also to somebody who hasn't accepted the chat: the request leaves their list.
      if (row.unsent === 0) threads.tellChange(side, page);
    });

    route('/dm/hide', ({ me, page, body }) => {
      const { row, side } = messageOf(me, body.message_id);
      const sql = 'INSERT OR IGNORE INTO hidden_messages (message_id, account_id) VALUES (?, ?)';
      if (db.run(sql, row.id, me.id) > 0) threads.tellChange(side, page, false);
    });

    route(
      '/dm/like',
      ({ me, page, body }) => withLikes(me, page, body.message_id, (row) => like(db, me.id, row, body.on)),
      IN_TIMEOUT,
    );
    route(
      '/dm/react',
      ({ me, page, body }) =>
        withLikes(me, page, body.message_id, (row) => react(db, me.id, row, body.emoji)),
      IN_TIMEOUT,
    );

    route('/dm/typing', ({ me, body }) => {
      const side = threads.mine(me.id, check.id(body.thread_id, 'The conversation'));
      const { peer_id: peer } = side;
      if (peer === me.id || threads.blockOf(me.id, peer) !== null || !threads.peerAccepts(side)) return;
      emit(peer, { type: body.stop === true ? 'typing_stop' : 'typing', from: me.id });
    });

    route('/dm/flag', ({ me, page, body }) => {
      const side = threads.mine(me.id, check.id(body.thread_id, 'The conversation'));
      for (const flag of ['pinned', 'muted_msgs', 'muted_calls'] as const) {
        const on = check.optionalFlag(body[flag], 'That setting');
        if (on !== null) setSide(side, flag, on);
      }
      const until = knownUntil(db, viewOf(side), body);
      if (body.hidden === true && unreadCount(db, viewOf(side), until) === 0) setSide(side, 'hidden', true);
      if (body.clear === true) setSide(side, 'cleared_before', Math.max(side.cleared_before, until));
      if (body.accepted === true && side.accepted === 0) {
        setSide(side, 'accepted', true);
        // It may have been rejected before.
        setSide(side, 'hidden', false);
        threads.tellChange(side, page);
      } else {
        // The badges of the caller's other pages count anew.
        threads.tellChange(side, page, false);
      }
    });

    // Nobody else is told: to the sender the request looks as if it still waited.
    route('/dm/reject', ({ me, page, body }) => {
      const side = threads.mine(me.id, check.id(body.thread_id, 'The conversation'));
      if (threads.hasAccepted(side)) return;
      setSide(side, 'hidden', true);
      threads.tellChange(side, page, false);
    });

    const tellsReads = (me: Account) => me.read_receipts === 1;

    function setSide(
      { user_id, peer_id }: Side,
      field: 'accepted' | 'hidden' | 'pinned' | 'muted_msgs' | 'muted_calls' | 'cleared_before',
      value: boolean | number,
    ): void {
      db.run(
        `UPDATE thread_sides SET ${field} = ? WHERE user_id = ? AND peer_id = ?`,
        value,
        user_id,
        peer_id,
      );
    }

    function messageOf(me: Account, value: unknown): { row: MessageRow; side: Side } {
      const row = messageById(db, check.id(value, 'The message'));
      const side =
        row &&
        db.get<Side>('SELECT * FROM thread_sides WHERE thread_id = ? AND user_id = ?', row.chat_id, me.id);
      return row && side ? { row, side } : refuse(404, "That message isn't there any more");
    }

    function withLikes(me: Account, page: string, id: unknown, change: (row: MessageRow) => void) {
      const { row, side } = messageOf(me, id);
      threads.refuseBlocked(me.id, side.peer_id);
      change(row);
      threads.tellChange(side, page, threads.isOpen(side));
      return { likes: toMessages(core, me.id, [row])[0]!.likes };
    }

    function lookOf(side: Side | undefined): { theme: string; font: string } {
      const found =
        side &&
        db.get<{ theme: string | null; font: string | null }>(
          'SELECT theme, font FROM threads WHERE id = ?',
          side.thread_id,
        );
      return { theme: found?.theme ?? 'default', font: found?.font ?? 'default' };
    }
  },
};
