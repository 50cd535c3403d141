import type { DmMessage, GroupChat, SentKind } from '#/contract/chat';
import { shorten } from '#/shared/cutText';
import { gifPreviewText } from '#/shared/gifToken';
import * as check from '../../check';
import type { Family } from '../../core';
import { now } from '../../ids';
import { refuse } from '../../refusal';
import type { Account } from '../../sessions';
import { refuseTakenBack } from '../../takenBack';
import { addMessage, like, messageIn, react, readDraft, sentBefore, unsendOwn } from '../acts';
import { withoutHeld } from '../held';
import {
  lastMessages,
  likesOf,
  messagePage,
  previewOf,
  toMessages,
  unreadCount,
  type MessageRow,
} from '../messages';
import { chatTime, knownUntil } from '../time';
import { administration } from './members';
import { createGroupState, nameOf, viewOf, type GroupRow, type MemberRow } from './state';

interface Listed extends GroupRow, MemberRow {
  /** When anything was written there last; null in an empty group. */
  newest_at: number | null;
}

const PAGE = 200;
const PREVIEW_UNITS = 70;
const KINDS: SentKind[] = ['text', 'image', 'video', 'voice'];
const IN_TIMEOUT = { stopsInTimeout: true };

export const groups: Family = {
  steps: [
    {
      name: 'groups: groups',
      sql: `
        CREATE TABLE groups (
          id TEXT PRIMARY KEY,
          name TEXT NOT NULL,
          avatar_ref TEXT,
          created_by TEXT NOT NULL,
          theme TEXT,
          font TEXT,
          created_at REAL NOT NULL
        );
        CREATE TABLE group_members (
          group_id TEXT NOT NULL REFERENCES groups ON DELETE CASCADE,
          user_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          is_admin INTEGER NOT NULL DEFAULT 0,
          muted_until REAL NOT NULL DEFAULT 0,
          silenced INTEGER NOT NULL DEFAULT 0,
          cleared_before REAL NOT NULL DEFAULT 0,
          read_at REAL NOT NULL DEFAULT 0,
          joined_at REAL NOT NULL,
          PRIMARY KEY (group_id, user_id)
        ) WITHOUT ROWID;
        CREATE INDEX group_members_user ON group_members (user_id);
      `,
    },
    {
      name: 'groups: made by somebody who has left',
      sql: `
        UPDATE groups SET created_by = '' WHERE created_by <> coalesce(
          (SELECT user_id FROM group_members WHERE group_id = groups.id ORDER BY joined_at, user_id LIMIT 1), '');
      `,
    },
    {
      name: 'groups: who left after whom',
      sql: `
        ALTER TABLE group_members ADD COLUMN added_by TEXT;
        -- Somebody left a group that the other had added them to.
        CREATE TABLE group_leavers (
          user_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          added_by TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          PRIMARY KEY (user_id, added_by)
        ) WITHOUT ROWID;
        CREATE INDEX group_leavers_added_by ON group_leavers (added_by);
      `,
    },
    {
      name: 'groups: who left which',
      sql: `
        -- Somebody left the group by themselves.
        CREATE TABLE left_groups (
          user_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          group_id TEXT NOT NULL REFERENCES groups ON DELETE CASCADE,
          PRIMARY KEY (user_id, group_id)
        ) WITHOUT ROWID;
        CREATE INDEX left_groups_group ON left_groups (group_id);
      `,
    },
  ],
  routes(core) {
    const { route, readRoute, db, people, emit } = core;
    const state = createGroupState(core);
    administration(core, state);

    readRoute('/groups/list', ({ me }) => {
      const rows = db.all<Listed>(
        `SELECT *, (SELECT max(messages.created_at) FROM messages WHERE chat_id = group_id) AS newest_at
         FROM group_members JOIN groups ON groups.id = group_id WHERE user_id = ?`,
        me.id,
      );
      const lasts = lastMessages(db, me.id, rows.map(viewOf));
      const listed = rows.map((row) => toListed(row, lasts.get(row.group_id)));
      return { groups: listed.sort((one, other) => other.last_at - one.last_at) };
    });

    route('/groups/open', ({ me, page, body }) => {
      const { group, member } = mine(me, body.group_id);
      const before = check.optionalNumber(body.before, 'The time') || null;
      const after = check.optionalNumber(body.after, 'The time') ?? 0;
      const limit = check.optionalNumber(body.limit, 'The limit', { least: 0, whole: true });
      if (body.peek !== true && before === null) read(member, page);
      const most = Math.min(limit || PAGE, PAGE);
      const rows = messagePage(db, viewOf(member), { most, before, after, withUnsent: true });
      const opened = {
        ...state.stateFor(me.id, group.id),
        messages: toMessages(core, me.id, rows, true),
        cleared_to: member.cleared_before,
      };
      return withoutHeld(opened, body.held, ['messages', 'members']);
    });

    route(
      '/groups/send',
      ({ me, page, body }) => {
        const { group, member } = mine(me, body.group_id);
        const known = sentBefore(db, me.id, body.client_id);
        if (known) return { message: shown(me, known) };
        refuseTakenBack(core, me.id, check.optionalId(body.client_id, 'The id of the message'));
        if (member.muted_until > now()) refuse(403, 'An admin muted you in this group.');
        const kind = check.oneOf(body.kind ?? 'text', KINDS, 'The kind of message');
        const row = addMessage(db, group.id, me.id, readDraft(core, viewOf(member), kind, body));
        state.tell(group.id, page);
        push(group.id, group.name, me);
        return { message: shown(me, row) };
      },
      IN_TIMEOUT,
    );

    route('/groups/silence', ({ me, page, body }) => {
      const { member } = mine(me, body.group_id);
      setMember(member, 'silenced', check.flag(body.on, 'Muting'));
      tellOwn(member, page);
    });

    route('/groups/clear', ({ me, page, body }) => {
      const { member } = mine(me, body.group_id);
      const until = knownUntil(db, viewOf(member), body);
      setMember(member, 'cleared_before', Math.max(member.cleared_before, until));
      tellOwn(member, page);
    });

    route('/groups/leave', ({ me, page, body }) => {
      const id = check.id(body.group_id, 'The group');
      // Whoever isn't in it any more has left it: the answer to an earlier try may have been lost.
      if (state.member(id, me.id)) state.leave(id, me.id, page);
    });

    route(
      '/groups/look',
      ({ me, page, body }) => {
        const { group } = state.administered(me.id, check.id(body.group_id, 'The group'));
        const theme = check.optionalId(body.theme, 'The theme') ?? group.theme;
        const font = check.optionalId(body.font, 'The font') ?? group.font;
        if (theme === group.theme && font === group.font) return;
        db.run('UPDATE groups SET theme = ?, font = ? WHERE id = ?', theme, font, group.id);
        // As a sentence: a group's rows have no words of their own for a theme's id.
        state.note(group.id, me.id, `${nameOf(people.summary(me.id))} changed the look of the chat`);
        state.tell(group.id, page);
      },
      IN_TIMEOUT,
    );

    route('/groups/typing', ({ me, body }) => {
      const { group, member } = mine(me, body.group_id);
      if (member.muted_until > now()) return;
      const others = state.memberIds(group.id).filter((id) => id !== me.id);
      const type = body.stop === true ? 'group_typing_stop' : 'group_typing';
      emit(others, { type, group_id: group.id, from: me.id, name: nameOf(people.summary(me.id)) });
    });

    route('/groups/unsend', ({ me, page, body }) => {
      const sent = sentBefore(db, me.id, body.client_id);
      if (!sent && body.client_id !== undefined) return;
      const row = messageOf(me, sent ? { ...body, message_id: sent.id } : body);
      unsendOwn(core, me.id, row);
      state.tell(row.chat_id, page);
    });

    route(
      '/groups/like',
      ({ me, page, body }) => withLikes(me, page, body, (row) => like(db, me.id, row, body.on)),
      IN_TIMEOUT,
    );
    route(
      '/groups/react',
      ({ me, page, body }) => withLikes(me, page, body, (row) => react(db, me.id, row, body.emoji)),
      IN_TIMEOUT,
    );

    const shown = (me: Account, row: MessageRow) => toMessages(core, me.id, [row], true)[0] as DmMessage;
    const mine = (me: Account, groupId: unknown) => state.mine(me.id, check.id(groupId, 'The group'));

    function toListed(row: Listed, last: MessageRow | undefined): GroupChat {
      const from = last?.sender_id === row.user_id ? 'me' : 'them';
      const name = last ? nameOf(people.summary(last.sender_id)) : '';
      const text = last ? previewOf(last) : '';
      return {
        group_id: row.group_id,
        name: row.name,
        avatar_ref: row.avatar_ref,
        unread: unreadCount(db, viewOf(row), row.read_at),
        muted_msgs: row.silenced === 1,
        preview: last
          ? `${from === 'me' ? 'You' : name}: ${shorten(gifPreviewText(text), PREVIEW_UNITS)}`
          : '',
        last: last ? { kind: last.kind, text, from, name } : null,
        // The newest message may have gone with its author's account.
        last_at: last?.created_at ?? row.newest_at ?? row.created_at,
      };
    }

    /** Only the reader's other pages are told: in an open group every phone would load it again, for ever. */
    function read(member: MemberRow, page: string): void {
      if (unreadCount(db, viewOf(member), member.read_at) === 0) return;
      setMember(member, 'read_at', chatTime(db));
      tellOwn(member, page);
    }

    /** The badges of the member's other pages count anew. */
    function tellOwn({ user_id, group_id }: MemberRow, page: string): void {
      emit(user_id, { type: 'group', group_id }, page);
    }

    function setMember(
      { group_id, user_id }: MemberRow,
      field: 'silenced' | 'cleared_before' | 'read_at',
      value: boolean | number,
    ): void {
      db.run(
        `UPDATE group_members SET ${field} = ? WHERE group_id = ? AND user_id = ?`,
        value,
        group_id,
        user_id,
      );
    }

    /** The phone fetches the messages itself. */
    function push(group_id: string, name: string, { id: from, username }: Account): void {
      const members = db.all<{ to: string }>(
        'SELECT user_id AS "to" FROM group_members WHERE group_id = ? AND user_id <> ? AND silenced = 0',
        group_id,
        from,
      );
      for (const { to } of members) core.push.send({ type: 'group', to, group_id, name, from, username });
    }

    function messageOf(me: Account, body: { group_id?: unknown; message_id?: unknown }): MessageRow {
      const { group } = mine(me, body.group_id);
      return messageIn(db, group.id, check.id(body.message_id, 'The message'));
    }

    function withLikes(
      me: Account,
      page: string,
      body: { group_id?: unknown; message_id?: unknown },
      change: (row: MessageRow) => void,
    ) {
      const row = messageOf(me, body);
      change(row);
      state.tell(row.chat_id, page);
      return { likes: likesOf(db, me.id, row.id) };
    }
  },
};
