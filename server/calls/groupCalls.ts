import type { GroupCallEntry, GroupCallStatus, GroupSignal } from '#/contract/calls';
import type { Db } from '../db';
import type { Events } from '../events';
import type { People } from '../people/people';
import { isSamePage } from '../pages';
import { refuse } from '../refusal';
import { repeat, steadyNow } from '../timers';
import type { CallApps } from './apps';
import type { Party } from './rooms';

interface GroupCall {
  video: boolean;
  /** By user, in the order in which they came: the app that each is in the call with. */
  pages: Map<string, string>;
  /** By user: which stay of theirs it is, as in `GroupCallStay`. */
  stays: Map<string, string | null>;
  /** Muted by an admin, for as long as the call runs. */
  muted: Set<string>;
  /** Removed by an admin, for as long as the call runs. */
  removed: Set<string>;
  /** Whose apps ring, and until when. */
  rung: string[];
  ringsUntil: number;
}

interface Tools {
  db: Db;
  emit: Events['emit'];
  people: People;
  apps: CallApps;
  ringSeconds: number;
}

const SWEEP_MS = 250;

/** One call at a time in each group. Everybody in it is connected with everybody else. */
export function createGroupCalls({ db, emit, people, apps, ringSeconds }: Tools) {
  const calls = new Map<string, GroupCall>();
  const stopSweep = repeat(sweep, SWEEP_MS);
  apps.onRestart(leaveAll);

  return {
    /** Whether starting a call joins one. */
    isRunning: (me: Party, groupId: string) => calls.has(groupId) && !isLeftBehind(me, groupId),

    /** Starts the call and rings the others, or joins the one that runs. */
    start(me: Party, groupId: string, video: boolean, stay: string | null): GroupCallEntry {
      const name = nameOf(me.user, groupId);
      if (isLeftBehind(me, groupId)) end(groupId, me.page);
      if (!calls.has(groupId)) {
        const rung = membersOf(groupId).filter((id) => id !== me.user && !people.isBlocked(me.user, id));
        const ringsUntil = steadyNow() + ringSeconds * 1000;
        calls.set(groupId, {
          video,
          pages: new Map(),
          stays: new Map(),
          muted: new Set(),
          removed: new Set(),
          rung,
          ringsUntil,
        });
        const from = people.summary(me.user);
        emit(rung, { type: 'group_call_invite', group_id: groupId, name, video, from });
      }
      return enter(me, groupId, stay);
    },

    join(me: Party, groupId: string, stay: string | null): GroupCallEntry {
      nameOf(me.user, groupId);
      if (!calls.has(groupId)) refuse(404, 'This call has ended');
      return enter(me, groupId, stay);
    },

    leave({ user, page }: Party, groupId: string, stay: string | null): void {
      const call = calls.get(groupId);
      const theirs = call?.pages.get(user);
      if (theirs === undefined || !isSamePage(page, theirs)) return;
      // Held up on its way, a goodbye may come when the user is in the call again.
      if (stay === null || call?.stays.get(user) === stay) leave(groupId, user);
    },

    state(me: string, groupId: string): GroupCallStatus {
      nameOf(me, groupId);
      const call = calls.get(groupId);
      // Whoever was removed is offered no way back.
      if (!call || isRemoved(call, me, groupId))
        return { active: false, in_call: false, video: false, count: 0 };
      return { active: true, in_call: call.pages.has(me), video: call.video, count: call.pages.size };
    },

    signal(me: string, groupId: string, to: string, signal: GroupSignal): void {
      const call = calls.get(groupId);
      if (!call?.pages.has(me)) refuse(404, 'You are not in this call');
      if (!call.pages.has(to)) refuse(404, 'They are not in this call');
      emit(to, { type: 'group_signal', group_id: groupId, from: me, ...signal });
    },

    kick(me: string, groupId: string, userId: string): void {
      adminsCall(me, groupId, userId).removed.add(userId);
      leave(groupId, userId);
      emit(userId, { type: 'group_call_kicked', group_id: groupId });
    },

    forceMute({ user, page }: Party, groupId: string, userId: string, on: boolean): void {
      const { muted, pages } = adminsCall(user, groupId, userId);
      if (on) muted.add(userId);
      else muted.delete(userId);
      emit(userId, { type: 'group_call_mute', group_id: groupId, on });
      const others = [...pages.keys()].filter((id) => id !== userId);
      emit(others, { type: 'group_call_muted', group_id: groupId, user_id: userId, on }, page);
    },

    close(): void {
      stopSweep();
      for (const groupId of calls.keys()) end(groupId);
    },
  };

  function enter({ user, page }: Party, groupId: string, stay: string | null): GroupCallEntry {
    const call = calls.get(groupId) ?? refuse(404, 'This call has ended');
    if (isRemoved(call, user, groupId)) refuse(403, 'The group admin removed you from this call.');
    for (const [other, { pages }] of calls) {
      if (other !== groupId && isSamePage(page, pages.get(user) ?? '')) leave(other, user);
    }
    if (call.pages.delete(user)) {
      // The user comes from another app: the others end their connections to the one before.
      emit(call.pages.keys(), { type: 'group_call_leave', group_id: groupId, user_id: user });
    }
    // An app that reads its events late would take those of an earlier call for news of this one, such as its end.
    db.run(
      `DELETE FROM events WHERE account_id = ? AND json_extract(body, '$.group_id') = ?
         AND (json_extract(body, '$.type') LIKE 'group_call%' OR json_extract(body, '$.type') = 'group_signal')`,
      user,
      groupId,
    );
    // The user's other apps stop ringing, or leave the call.
    emit(user, { type: 'group_call_end', group_id: groupId }, page);
    const others = [...call.pages.keys()];
    call.pages.set(user, page);
    call.stays.set(user, stay);
    apps.heard(page);
    emit(others, { type: 'group_call_join', group_id: groupId, user: people.summary(user) });
    // Who comes wasn't there when an admin muted somebody, and who comes back is new to the others.
    const muted = (id: string) =>
      ({ type: 'group_call_muted', group_id: groupId, user_id: id, on: true }) as const;
    if (call.muted.has(user)) emit(others, muted(user));
    for (const id of others) if (call.muted.has(id)) emit(user, muted(id));
    return {
      peers: people.summaries(others),
      video: call.video,
      is_admin: isAdmin(user, groupId),
      forced_mute: call.muted.has(user),
    };
  }

  function isRemoved({ removed }: GroupCall, user: string, groupId: string): boolean {
    return removed.has(user) && !isAdmin(user, groupId);
  }

  function leave(groupId: string, userId: string): void {
    const call = calls.get(groupId);
    if (!call?.pages.delete(userId)) return;
    if (call.pages.size === 0) end(groupId);
    else emit(call.pages.keys(), { type: 'group_call_leave', group_id: groupId, user_id: userId });
  }

  /** Only another app of the caller is in the call, and may have died there: calling again must ring the group anew. */
  function isLeftBehind({ user, page }: Party, groupId: string): boolean {
    const pages = calls.get(groupId)?.pages;
    const theirs = pages?.get(user);
    return pages?.size === 1 && theirs !== undefined && !isSamePage(page, theirs);
  }

  /** `by`: the page that starts the next call. It isn't told, or it would close that one. */
  function end(groupId: string, by: string | null = null): void {
    const call = calls.get(groupId);
    calls.delete(groupId);
    // Who was rung may have left the group since.
    const people = [...membersOf(groupId), ...(call?.pages.keys() ?? []), ...(call?.rung ?? [])];
    emit(people, { type: 'group_call_end', group_id: groupId }, by);
  }

  function leaveAll(page: string): void {
    for (const [groupId, { pages }] of calls) {
      for (const [user, theirs] of pages) if (isSamePage(page, theirs)) leave(groupId, user);
    }
  }

  function sweep(): void {
    for (const [groupId, call] of calls) {
      const members = membersOf(groupId);
      for (const [user, page] of call.pages) {
        if (members.includes(user) && !apps.isSilent(page) && !apps.isOut(user)) continue;
        leave(groupId, user);
        emit(user, { type: 'group_call_end', group_id: groupId });
      }
      if (call.rung.length === 0 || call.ringsUntil > steadyNow()) continue;
      // The call goes on; only the apps of those who didn't answer fall quiet.
      const unanswered = call.rung.filter((id) => !call.pages.has(id));
      call.rung = [];
      emit(unanswered, { type: 'group_call_end', group_id: groupId });
    }
  }

  /** A group that the person isn't in is no different from one that isn't there. */
  function nameOf(member: string, groupId: string): string {
    const group = db.get<{ name: string }>(
      `SELECT name FROM groups JOIN group_members ON group_id = groups.id WHERE groups.id = ? AND user_id = ?`,
      groupId,
      member,
    );
    return group?.name ?? refuse(404, 'Group not found');
  }

  function membersOf(groupId: string): string[] {
    const rows = db.all<{ id: string }>(
      'SELECT user_id AS id FROM group_members WHERE group_id = ?',
      groupId,
    );
    return rows.map(({ id }) => id);
  }

  function isAdmin(member: string, groupId: string): boolean {
    const row = db.get<{ is_admin: number }>(
      'SELECT is_admin FROM group_members WHERE group_id = ? AND user_id = ?',
      groupId,
      member,
    );
    return row?.is_admin === 1;
  }

  function adminsCall(me: string, groupId: string, target: string): GroupCall {
    nameOf(me, groupId);
    if (!isAdmin(me, groupId)) refuse(403, 'Only admins of the group can do that');
    const call = calls.get(groupId);
    if (!call?.pages.has(target)) refuse(404, 'They are not in this call');
    return call;
  }
}
