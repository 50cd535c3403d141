import type { GroupSignal, Signal } from '#/contract/calls';
import * as check from '../check';
import type { Family } from '../core';
import { refuse } from '../refusal';
import { refuseInTimeout } from '../sessions';
import { createCallApps } from './apps';
import { createGroupCalls } from './groupCalls';
import { createCallRooms } from './rooms';

/** In characters: a long description of a call's media has some 20,000, and a way to reach a phone a few hundred. */
const DESCRIPTION_MOST = 40_000;
const SIGNAL_MOST = 5_000;
/** In bytes of the whole call: it has other fields, too, and some characters take several bytes. */
const IN_SIZE = { longest: 2 * DESCRIPTION_MOST };
const NEGOTIATION = ['offer', 'answer', 'ice'] as const;

export const calls: Family = {
  routes({ fastify, route, db, emit, events, people, settings, onStop }) {
    const { ringSeconds } = settings;
    const apps = createCallApps(fastify, db);
    const rooms = createCallRooms(emit, apps, ringSeconds);
    const groupCalls = createGroupCalls({ db, emit, people, apps, ringSeconds });
    events.tellOnStart(rooms.invitationsFor);
    onStop(() => {
      rooms.close();
      groupCalls.close();
      apps.close();
    });

    route(
      '/call/invite',
      ({ me, page, body }) => {
        const callee = people.named({ username: body.to_username, user_id: body.user_id });
        const video = check.optionalFlag(body.video, 'Video') ?? false;
        if (!callee || callee.suspended_reason !== null) refuse(404, 'User not found');
        if (callee.id === me.id) refuse(400, "You can't call yourself");
        if (people.blocks(me.id, callee.id)) refuse(403, 'You blocked this account.');
        const side = db.get<{ muted_calls: number; hidden: number; accepted: number }>(
          'SELECT muted_calls, hidden, accepted FROM thread_sides WHERE user_id = ? AND peer_id = ?',
          callee.id,
          me.id,
        );
        // Callers learn that they are blocked only where the two have a chat.
        if (!side && people.blocks(callee.id, me.id)) refuse(404, 'User not found');
        if (!people.mayMessage(me.id, callee)) refuse(403, "You can't call this account.");
        const caller = { user: me.id, page };
        // Whoever turned a request down isn't rung either, and the caller isn't told.
        const isRejected = side?.hidden === 1 && side.accepted === 0 && !people.follows(callee.id, me.id);
        const isMuted = side?.muted_calls === 1 || isRejected;
        return { room: rooms.invite(caller, people.summary(me.id), callee.id, video, isMuted) };
      },
      { stopsInTimeout: true },
    );

    route('/call/accept', ({ me, page, body }) =>
      rooms.accept({ user: me.id, page }, check.id(body.room, 'The call')),
    );

    route('/call/hangup', ({ me, page, body }) =>
      rooms.hangUp({ user: me.id, page }, check.id(body.room, 'The call')),
    );

    route(
      '/signal',
      ({ me, page, body }) => {
        const sender = check.optionalId(body.user_id, 'The sender');
        if (sender !== null && sender !== me.id) refuse(403, 'That page belongs to somebody else');
        const room = check.id(body.room, 'The call');
        const kind = check.oneOf(body.kind, NEGOTIATION, 'The signal');
        const payload = readPayload(kind, body.payload);
        rooms.signal({ user: me.id, page }, room, { kind, payload } as Signal);
      },
      IN_SIZE,
    );

    route('/groups/call/start', ({ me, page, body }) => {
      const group = check.id(body.group_id, 'The group');
      // A time-out stops new calls; whoever is called may still join.
      const caller = { user: me.id, page };
      if (!groupCalls.isRunning(caller, group)) refuseInTimeout(me);
      const video = check.optionalFlag(body.video, 'Video') ?? false;
      return groupCalls.start(caller, group, video, stayOf(body));
    });

    route('/groups/call/join', ({ me, page, body }) =>
      groupCalls.join({ user: me.id, page }, check.id(body.group_id, 'The group'), stayOf(body)),
    );

    route('/groups/call/leave', ({ me, page, body }) =>
      groupCalls.leave({ user: me.id, page }, check.id(body.group_id, 'The group'), stayOf(body)),
    );

    route('/groups/call/state', ({ me, body }) =>
      groupCalls.state(me.id, check.id(body.group_id, 'The group')),
    );

    route(
      '/groups/call/signal',
      ({ me, body }) => {
        const group = check.id(body.group_id, 'The group');
        const to = check.id(body.to, 'The receiver');
        const kind = check.oneOf(body.kind, [...NEGOTIATION, 'meta'], 'The signal');
        const payload = readPayload(kind, body.payload);
        groupCalls.signal(me.id, group, to, { kind, payload } as GroupSignal);
      },
      IN_SIZE,
    );

    route('/groups/call/kick', ({ me, body }) =>
      groupCalls.kick(me.id, check.id(body.group_id, 'The group'), check.id(body.user_id, 'The member')),
    );

    route('/groups/call/force_mute', ({ me, page, body }) => {
      const group = check.id(body.group_id, 'The group');
      const member = check.id(body.user_id, 'The member');
      const on = check.optionalFlag(body.on, 'Muting') ?? true;
      groupCalls.forceMute({ user: me.id, page }, group, member, on);
    });
  },
};

const stayOf = ({ stay }: { stay?: unknown }) => check.optionalId(stay, 'The stay');

function readPayload(kind: Signal['kind'] | GroupSignal['kind'], value: unknown): Record<string, unknown> {
  const isDescription = kind === 'offer' || kind === 'answer';
  return check.record(value, 'The signal', { most: isDescription ? DESCRIPTION_MOST : SIGNAL_MOST });
}
