/*
 * Turns each step of a call into one `post` and hands back its promise, so replies and failures
 * reach the caller as they come. Nothing is kept between the steps: the caller passes the session
 * token each time, and after the invite the room, or for a group its id, says which call is meant.
 */
import type { Body } from '#/contract';
import type { GroupSignal, Signal } from '#/contract/calls';
import { post } from './request';

/** Setting up calls between two people and in groups. */
export const calls = {
  // An empty or null `user_id` becomes undefined, which JSON drops, so no empty id goes out beside
  // the name.
  callInvite: (
    token: string,
    { to_username, user_id, video = false }: Partial<Body<'/call/invite'>> & { to_username: string },
  ) => post('/call/invite', { token, to_username, user_id: user_id || undefined, video }),
  callAccept: (token: string, room: string) => post('/call/accept', { token, room }),
  callHangup: (token: string, room: string, reason: 'hangup' | 'busy' = 'hangup') =>
    post('/call/hangup', { token, room, reason }),
  // `kind` and `payload` arrive as two separate parameters, so the cast vouches for them being a
  // pair; the caller must pass a payload that fits the kind.
  rtcSignal: (
    token: string,
    room: string,
    kind: Signal['kind'],
    payload: Signal['payload'],
    user_id?: string | null,
  ) => post('/signal', { ...({ kind, payload } as Signal), token, room, user_id: user_id || undefined }),

  groupCallStart: (token: string, group_id: string, video = false, stay?: string) =>
    post('/groups/call/start', { token, group_id, video, stay }),
  groupCallJoin: (token: string, group_id: string, stay?: string) =>
    post('/groups/call/join', { token, group_id, stay }),
  groupCallLeave: (token: string, group_id: string, stay?: string) =>
    post('/groups/call/leave', { token, group_id, stay }),
  /** `to`: a user id. */
  groupCallSignal: (
    token: string,
    group_id: string,
    to: string,
    kind: GroupSignal['kind'],
    payload: GroupSignal['payload'],
  ) => post('/groups/call/signal', { ...({ kind, payload } as GroupSignal), token, group_id, to }),
  groupCallState: (token: string, group_id: string) => post('/groups/call/state', { token, group_id }),
  groupCallKick: (token: string, group_id: string, user_id: string) =>
    post('/groups/call/kick', { token, group_id, user_id }),
  groupCallForceMute: (token: string, group_id: string, user_id: string, on = true) =>
    post('/groups/call/force_mute', { token, group_id, user_id, on }),
};
