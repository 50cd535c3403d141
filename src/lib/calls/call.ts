import type { UserSummary } from '#/contract/user';
import type { Peer } from '../chat/convo';

/** The one call between two people that somebody can be in. */
export interface DirectCall {
  room: string;
  peer: Peer;
  video: boolean;
  role: 'caller' | 'callee';
  phase: 'ringing' | 'incoming' | 'connected';
}

/** The group that somebody wants to talk to. */
export interface CalledGroup {
  group_id: string;
  name: string;
  /** They saw that others talk there: if that is over by now, nobody is rung. */
  joins?: boolean;
}

export interface GroupCall {
  group_id: string;
  name: string;
  video: boolean;
  phase: 'incoming' | 'active';
  /** As in `GroupCallStay`, from the moment that the user joins. */
  stay?: string;
  /** Who was in the call when the user joined. */
  peers: UserSummary[];
  /** Who offered it. */
  from?: UserSummary;
  is_admin?: boolean;
  forced_mute?: boolean;
}

/** What became of a call that the user placed. */
export interface CallLog {
  video: boolean;
  connected: boolean;
  secs?: number;
  peer: Peer;
}
