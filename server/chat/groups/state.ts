import type { ChatGroup, GroupMember } from '#/contract/chat';
import type { GroupState } from '#/contract/groups';
import type { UserSummary } from '#/contract/user';
import type { Core } from '../../core';
import { newId } from '../../ids';
import { refuse } from '../../refusal';
import { addMessage } from '../acts';
import type { ChatView } from '../messages';
import { chatTime } from '../time';

export interface GroupRow {
  id: string;
  name: string;
  avatar_ref: string | null;
  /** '' once that person has left. */
  created_by: string;
  theme: string | null;
  font: string | null;
  created_at: number;
}

/** A member of a group, with the group as that one has it. Flags are 0 or 1. */
export interface MemberRow {
  group_id: string;
  user_id: string;
  is_admin: number;
  /** Unix seconds; an admin keeps the member from writing until then. */
  muted_until: number;
  silenced: number;
  cleared_before: number;
  read_at: number;
  joined_at: number;
}

export interface Membership {
  group: GroupRow;
  member: MemberRow;
}

export type Groups = ReturnType<typeof createGroupState>;

/** Groups and who is in them. */
export function createGroupState(core: Core) {
  const { db, people, emit } = core;
  const groups = {
    member: (groupId: string, userId: string) =>
      db.get<MemberRow>('SELECT * FROM group_members WHERE group_id = ? AND user_id = ?', groupId, userId),

    /** Refuses a group that the person isn't in like one that doesn't exist. */
    mine(me: string, groupId: string): Membership {
      const group = db.get<GroupRow>('SELECT * FROM groups WHERE id = ?', groupId);
      const member = groups.member(groupId, me);
      return group && member ? { group, member } : refuse(404, 'Group not found');
    },

    administered(me: string, groupId: string): Membership {
      const found = groups.mine(me, groupId);
      return found.member.is_admin === 1 ? found : refuse(403, 'Only admins of the group can do that');
    },

    idsOf(userId: string): string[] {
      const rows = db.all<{ id: string }>(
        'SELECT group_id AS id FROM group_members WHERE user_id = ?',
        userId,
      );
      return rows.map(({ id }) => id);
    },

    /** In the order in which they came. */
    memberIds(groupId: string): string[] {
      const sql = 'SELECT user_id AS id FROM group_members WHERE group_id = ? ORDER BY joined_at, user_id';
      return db.all<{ id: string }>(sql, groupId).map(({ id }) => id);
    },

    create(me: string, name: string): string {
      const id = newId();
      db.insert('groups', { id, name, created_by: me, created_at: chatTime(db) });
      groups.add(id, me, null);
      groups.setAdmin(id, me, true);
      return id;
    },

    /** New members don't get earlier messages, and don't count among their readers. */
    add(groupId: string, userId: string, by: string | null): void {
      const time = chatTime(db);
      db.insert('group_members', {
        group_id: groupId,
        user_id: userId,
        added_by: by,
        joined_at: time,
        cleared_before: time,
      });
    },

    setAdmin(groupId: string, userId: string, on: boolean): void {
      db.run('UPDATE group_members SET is_admin = ? WHERE group_id = ? AND user_id = ?', on, groupId, userId);
    },

    /** The group never stays without an admin, nor without anybody. */
    leave(groupId: string, userId: string, page: string | null = null): void {
      groups.tell(groupId, page);
      db.run(
        `INSERT OR IGNORE INTO group_leavers (user_id, added_by)
         SELECT user_id, added_by FROM group_members JOIN accounts ON accounts.id = added_by
         WHERE group_id = ? AND user_id = ?`,
        groupId,
        userId,
      );
      db.run('INSERT OR IGNORE INTO left_groups (user_id, group_id) VALUES (?, ?)', userId, groupId);
      groups.remove(groupId, userId);
      const [oldest] = groups.memberIds(groupId);
      if (oldest === undefined) return groups.end(groupId);
      if (!db.get('SELECT 1 FROM group_members WHERE group_id = ? AND is_admin = 1', groupId)) {
        groups.setAdmin(groupId, oldest, true);
      }
      groups.note(groupId, userId, `${nameOf(people.summary(userId))} left`);
    },

    remove(groupId: string, userId: string): void {
      db.run('DELETE FROM group_members WHERE group_id = ? AND user_id = ?', groupId, userId);
      // The group's maker is a member like all others when they come back.
      db.run("UPDATE groups SET created_by = '' WHERE id = ? AND created_by = ?", groupId, userId);
    },

    end(groupId: string): void {
      core.leftovers.remove('chat', groupId);
      db.run('DELETE FROM groups WHERE id = ?', groupId);
    },

    /** A line in the chat about what somebody did with the group. */
    note: (groupId: string, by: string, text: string, client_id: string | null = null) =>
      addMessage(db, groupId, by, { kind: 'system', text, client_id }),

    /** Every member's phone loads the group again, but the one that made the change. */
    tell: (groupId: string, page: string | null = null, others: string[] = []) =>
      emit([...groups.memberIds(groupId), ...others], { type: 'group', group_id: groupId }, page),

    /** How the group stands, as one of its members sees it. */
    stateFor(me: string, groupId: string): GroupState {
      const { group, member } = groups.mine(me, groupId);
      const rows = db.all<MemberRow & { read_receipts: number }>(
        `SELECT group_members.*, read_receipts FROM group_members JOIN accounts ON accounts.id = user_id
         WHERE group_id = ? ORDER BY joined_at, user_id`,
        groupId,
      );
      const summaries = people.summaries(rows.map((row) => row.user_id));
      const members = rows.map((row, index): GroupMember => ({
        ...(summaries[index] as UserSummary),
        is_admin: row.is_admin === 1,
        muted_until: row.muted_until,
        read_at: row.read_receipts === 1 || row.user_id === me ? row.read_at : 0,
      }));
      return { group: toGroup(group, member), members };
    },
  };
  return groups;
}

function toGroup(group: GroupRow, member: MemberRow): ChatGroup {
  return {
    group_id: group.id,
    name: group.name,
    avatar_ref: group.avatar_ref,
    created_by: group.created_by,
    is_admin: member.is_admin === 1,
    silenced: member.silenced === 1,
    my_muted_until: member.muted_until,
    theme: group.theme ?? 'default',
    font: group.font ?? 'default',
  };
}

export function viewOf({
  group_id: chat,
  user_id: viewer,
  cleared_before: clearedBefore,
}: MemberRow): ChatView {
  return { chat, viewer, clearedBefore };
}

export function nameOf({ name, username }: UserSummary): string {
  return name || username;
}
