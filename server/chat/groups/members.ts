import * as check from '../../check';
import type { Core } from '../../core';
import { now } from '../../ids';
import { refuse } from '../../refusal';
import type { Account } from '../../sessions';
import { sentBefore } from '../acts';
import { nameOf, type Groups, type Membership } from './state';

const NAME_UNITS = 40;
const MOST_ADDED = 500;
const LONGEST_MUTE = 366 * 86_400;

const MOST_NAMED = 5;

/** Fifty names would fill the chat. */
function few(names: string[]): string {
  if (names.length <= MOST_NAMED) return names.join(', ');
  return `${names.slice(0, MOST_NAMED - 1).join(', ')} and ${names.length - MOST_NAMED + 1} more`;
}

/** Making groups and looking after them. Each change is told to all members. */
export function administration({ route, db, people, media }: Core, groups: Groups): void {
  route(
    '/groups/create',
    ({ me, page, body }) => {
      // A group's first line carries the `client_id` it was made with.
      const known = sentBefore(db, me.id, body.client_id);
      if (known) return { group: groups.stateFor(me.id, known.chat_id).group };
      const name = check.name(body.name, 'The name', { most: NAME_UNITS });
      const others = newcomers(me, body.user_ids);
      if (others.length === 0) refuse(400, 'Pick at least one person');
      const id = groups.create(me.id, name);
      for (const account of others) groups.add(id, account.id, me.id);
      groups.note(
        id,
        me.id,
        `${nameOf(people.summary(me.id))} created the group`,
        check.optionalId(body.client_id, 'The id of the group'),
      );
      groups.tell(id, page);
      return { group: groups.stateFor(me.id, id).group };
    },
    { stopsInTimeout: true },
  );

  route(
    '/groups/update',
    ({ me, page, body }) => {
      const { group } = administered(me, body.group_id);
      const name = check.isBlank(body.name)
        ? group.name
        : check.name(body.name, 'The name', { most: NAME_UNITS });
      const picture = check.optionalId(body.avatar_ref, 'The picture');
      const avatar = body.remove_avatar === true ? null : (picture ?? group.avatar_ref);
      if (picture !== null) media.own(me.id, picture, 'image');
      db.run('UPDATE groups SET name = ?, avatar_ref = ? WHERE id = ?', name, avatar, group.id);
      if (name !== group.name)
        groups.note(group.id, me.id, `${nameOf(people.summary(me.id))} named the group “${name}”`);
      return changed(me, page, group.id);
    },
    { stopsInTimeout: true },
  );

  route(
    '/groups/add',
    ({ me, page, body }) => {
      const { group } = administered(me, body.group_id);
      const added = newcomers(me, body.user_ids, group.id);
      for (const account of added) groups.add(group.id, account.id, me.id);
      if (added.length > 0) {
        const names = added.map((account) => nameOf(people.summary(account.id)));
        groups.note(group.id, me.id, `${nameOf(people.summary(me.id))} added ${few(names)}`);
      }
      return changed(me, page, group.id);
    },
    { stopsInTimeout: true },
  );

  route('/groups/remove', ({ me, page, body }) => {
    const { group, target } = targetOf(me, body);
    groups.remove(group.id, target);
    groups.note(
      group.id,
      me.id,
      `${nameOf(people.summary(me.id))} removed ${nameOf(people.summary(target))}`,
    );
    return changed(me, page, group.id, [target]);
  });

  route('/groups/mute', ({ me, page, body }) => {
    const seconds = check.number(body.seconds, 'The time', { least: 0, most: LONGEST_MUTE });
    const { group, target } = targetOf(me, body);
    db.run(
      'UPDATE group_members SET muted_until = ? WHERE group_id = ? AND user_id = ?',
      seconds > 0 ? now() + seconds : 0,
      group.id,
      target,
    );
    return changed(me, page, group.id);
  });

  route('/groups/admin', ({ me, page, body }) => {
    const on = check.flag(body.on, 'The right');
    const { group, target } = targetOf(me, body);
    if (!on && group.created_by !== me.id) refuse(403, 'Only who created the group can do that');
    groups.setAdmin(group.id, target, on);
    return changed(me, page, group.id);
  });

  route('/groups/delete', ({ me, page, body }) => {
    const { group } = administered(me, body.group_id);
    groups.tell(group.id, page);
    groups.end(group.id);
  });

  const administered = (me: Account, groupId: unknown) =>
    groups.administered(me.id, check.id(groupId, 'The group'));

  /** Another member, whom an admin may do something about. */
  function targetOf(
    me: Account,
    body: { group_id?: unknown; user_id?: unknown },
  ): Membership & { target: string } {
    const found = administered(me, body.group_id);
    const target = check.id(body.user_id, 'The member');
    if (!groups.member(found.group.id, target)) refuse(404, "They aren't in this group");
    if (target === me.id) refuse(400, "You can't do that to yourself");
    if (target === found.group.created_by) refuse(403, "You can't do that to who created the group");
    return { ...found, target };
  }

  function changed(me: Account, page: string, groupId: string, others: string[] = []) {
    groups.tell(groupId, page, others);
    return groups.stateFor(me.id, groupId);
  }

  /** People who let the caller add them to the group, or to a new one, each once. */
  function newcomers(me: Account, value: unknown, groupId = ''): Account[] {
    const ids = new Set(check.list(value, 'The people', check.id, { most: MOST_ADDED }));
    for (const id of [me.id, ...groups.memberIds(groupId)]) ids.delete(id);
    return [...ids].map((id) => {
      const name = nameOf(people.summary(id));
      if (people.blocks(me.id, id)) refuse(403, `You can't add ${name}.`);
      // Nobody learns here that they are blocked.
      const account = people.reach(me.id, { user_id: id });
      if (account.group_add === 'following' && !people.follows(id, me.id)) {
        refuse(403, `${name} can only be added by people they follow.`);
      }
      if (!people.welcomes(id, me.id) && keepsAway(account, me.id, groupId))
        refuse(403, `You can't add ${name}.`);
      return account;
    });
  }

  /** Strangers reach nobody through a group who is private, has left one of theirs, or has left this one. */
  function keepsAway({ id, is_private }: Account, stranger: string, groupId: string): boolean {
    if (is_private === 1 && !people.follows(stranger, id)) return true;
    const left = `
      SELECT 1 FROM group_leavers WHERE user_id = :id AND added_by = :stranger
      UNION ALL SELECT 1 FROM left_groups WHERE user_id = :id AND group_id = :groupId`;
    return db.get(left, { id, stranger, groupId }) !== undefined;
  }
}
