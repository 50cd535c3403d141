import type { Nothing } from './index';
import type { UserSummary } from './user';

export interface SessionDescription {
  type: 'offer' | 'answer';
  sdp: string;
}

/** The JSON form of a WebRTC candidate. */
export interface IceCandidate {
  candidate?: string;
  sdpMid?: string | null;
  sdpMLineIndex?: number | null;
  usernameFragment?: string | null;
}

/** One step of agreeing on a call's media. */
export type Signal =
  { kind: 'offer' | 'answer'; payload: SessionDescription } | { kind: 'ice'; payload: IceCandidate };

/** In groups members also tell whether they use their front camera, and whether it is on, which older apps don't. */
export type GroupSignal = Signal | { kind: 'meta'; payload: { front: boolean; camera?: boolean } };

/**
 * What two apps in a call tell each other directly, as JSON: whether the microphone is muted, the camera is on, and
 * the front camera in use.
 */
export interface CallMetaMessage {
  t: 'mute' | 'cam' | 'face';
  v: boolean;
}

/**
 * `stay`: a random id for the time between entering a group's call and leaving it, which older apps don't have. A goodbye
 * that names one ends no other: it may come late, when the user is in the call again.
 */
export interface GroupCallStay {
  group_id: string;
  stay?: string;
}

/** What somebody finds on entering a group call. */
export interface GroupCallEntry {
  /** Everybody else in the call. */
  peers: UserSummary[];
  video: boolean;
  is_admin: boolean;
  forced_mute: boolean;
}

export interface GroupCallStatus {
  active: boolean;
  in_call: boolean;
  video: boolean;
  count: number;
}

export interface CallCalls {
  '/call/invite': {
    body: { to_username: string; user_id?: string; video: boolean };
    reply: { room: string };
  };
  '/call/accept': { body: { room: string }; reply: Nothing };
  '/call/hangup': { body: { room: string; reason: 'hangup' | 'busy' }; reply: Nothing };
  '/signal': { body: Signal & { room: string; user_id?: string }; reply: Nothing };

  /** Joins the call when one is running. */
  '/groups/call/start': { body: GroupCallStay & { video: boolean }; reply: GroupCallEntry };
  '/groups/call/join': { body: GroupCallStay; reply: GroupCallEntry };
  '/groups/call/leave': { body: GroupCallStay; reply: Nothing };
  /** `to`: a user id. */
  '/groups/call/signal': { body: GroupSignal & { group_id: string; to: string }; reply: Nothing };
  '/groups/call/state': { body: { group_id: string }; reply: GroupCallStatus };
  '/groups/call/kick': { body: { group_id: string; user_id: string }; reply: Nothing };
  '/groups/call/force_mute': { body: { group_id: string; user_id: string; on: boolean }; reply: Nothing };
}
