import type { GroupSignal, Signal } from './calls';
import type { DmMessage, MessageKind } from './chat';
import type { NotificationKind, NotificationTarget } from './notifications';
import type { Named, UserSummary } from './user';

/** What the long poll delivers. A "dm" is told apart by its `message` and `read_at`. */
export type PollEvent =
  | DmMessageEvent
  | DmChangeEvent
  | DmReadEvent
  | GroupEvent
  | NotifyEvent
  | NotifyReadEvent
  | PostRemovedEvent
  | PostStatsEvent
  | RestrictedEvent
  | SuspendedEvent
  | CallInviteEvent
  | CallAcceptEvent
  | CallEndEvent
  | GroupCallInviteEvent
  | GroupCallEndEvent
  | GroupCallKickedEvent
  | CallEvent
  | TypingEvent
  | GroupTypingEvent
  | PresenceEvent
  | PersonEvent
  | PostMarkEvent
  | TieEvent
  | HighlightsEvent
  | StoryEvent;

/** The events that an open call screen takes. */
export type CallEvent =
  | CallSignal
  | GroupCallSignal
  | GroupCallJoinEvent
  | GroupCallLeaveEvent
  | GroupCallMuteEvent
  | GroupCallMutedEvent;

export interface EventCalls {
  /**
   * For a page that was away, as most changes are told only to those who are there: how the posts and people that it
   * shows stand now, in the events that tell of it. At most 200 of each.
   */
  '/poll/missed': { body: { posts: string[]; people: string[] }; reply: { events: PollEvent[] } };
}

export interface PollReply {
  /** The next request's `after`. */
  cursor: number;
  events: PollEvent[];
  /** By the server's clock, in Unix seconds. */
  now: number;
}

/** A direct message that has arrived: by the poll, or by a push or list, which tell less. */
export interface DmEvent {
  type: 'dm';
  thread_id: string | null;
  /** The sender's user id. */
  from: string;
  kind: MessageKind;
  sender: Pick<UserSummary, 'username'> & Partial<Pick<UserSummary, 'name' | 'avatar_kind' | 'avatar_ref'>>;
  /** As the server sent it, perhaps still sealed. */
  message: DmMessage;
  /** The reader muted this chat. */
  muted?: boolean;
  /** When it was sent, by the server's clock. */
  ts?: number;
  read_at?: undefined;
}

export interface DmMessageEvent extends DmEvent {
  thread_id: string;
  sender: Pick<UserSummary, 'username' | 'name' | 'avatar_kind' | 'avatar_ref'>;
  muted: boolean;
  ts: number;
}

/** Something in the conversation changed: an edit, a reaction, its look. */
export interface DmChangeEvent {
  type: 'dm';
  thread_id: string;
  from: string;
  sender: Pick<UserSummary, 'username'>;
  kind?: undefined;
  message?: undefined;
  read_at?: undefined;
}

/** Somebody has read up to `read_at`: the peer, or in another page the reader themselves. */
export interface DmReadEvent {
  type: 'dm';
  thread_id: string;
  from: string;
  read_at: number;
  sender?: undefined;
  kind?: undefined;
  message?: undefined;
}

export interface GroupEvent {
  type: 'group';
  group_id: string;
}

export interface NotifyEvent {
  type: 'notify';
  kind: NotificationKind;
  actor: UserSummary;
  target?: NotificationTarget;
  post_id?: string;
  comment_id?: string;
}

/** In another page the reader has read or removed notifications: there are fewer new ones. */
export interface NotifyReadEvent {
  type: 'notify';
  actor?: undefined;
}

/** Gone for good, or hidden from the reader until it has returned. */
export interface PostRemovedEvent {
  type: 'post_removed' | 'post_returned';
  id: string;
  /** Absent for a voice post. */
  kind?: 'moment';
}

export interface PostStatsEvent {
  type: 'post_stats';
  items: PostStats[];
}

/** Only the counts that changed. */
export interface PostStats {
  id: string;
  /** Absent for a voice post. */
  kind?: 'moment';
  likes?: number;
  comments?: number;
  shares?: number;
  views?: number;
  reposts?: number;
}

/** A time-out began, or without `until` was lifted. */
export interface RestrictedEvent {
  type: 'restricted';
  until?: number;
  reason?: string;
}

export interface SuspendedEvent {
  type: 'suspended';
  reason: string;
}

export interface CallInviteEvent {
  type: 'call_invite';
  room: string;
  from: UserSummary;
  video: boolean;
}

export interface CallAcceptEvent {
  type: 'call_accept';
  room: string;
}

export interface CallEndEvent {
  type: 'call_end';
  room: string;
}

export type CallSignal = Signal & { type: 'signal'; room: string };

export interface GroupCallInviteEvent {
  type: 'group_call_invite';
  group_id: string;
  /** The group's. */
  name: string;
  video: boolean;
  from: UserSummary;
}

export interface GroupCallEndEvent {
  type: 'group_call_end';
  group_id: string;
}

/** An admin took the reader out of the call. */
export interface GroupCallKickedEvent {
  type: 'group_call_kicked';
  group_id: string;
}

/** `from`: a user id. */
export type GroupCallSignal = GroupSignal & { type: 'group_signal'; group_id: string; from: string };

export interface GroupCallJoinEvent {
  type: 'group_call_join';
  group_id: string;
  user: UserSummary;
}

export interface GroupCallLeaveEvent {
  type: 'group_call_leave';
  group_id: string;
  user_id: string;
}

/** An admin muted the reader, or lets them speak again. */
export interface GroupCallMuteEvent {
  type: 'group_call_mute';
  group_id: string;
  on: boolean;
}

/** The same, told to the others. */
export interface GroupCallMutedEvent {
  type: 'group_call_muted';
  group_id: string;
  user_id: string;
  on: boolean;
}

/** `from`: a user id. */
export interface TypingEvent {
  type: 'typing' | 'typing_stop';
  from: string;
}

export interface GroupTypingEvent {
  type: 'group_typing' | 'group_typing_stop';
  group_id: string;
  from: string;
  name: string;
}

export interface PresenceEvent {
  type: 'presence';
  user_id: string;
  online: boolean;
  last_seen: number | null;
  /** Set when the person changed whether others see them. */
  settings?: true;
}

/** Somebody whom the reader has on show, or the reader on another phone, has another name, picture or ring. */
export interface PersonEvent {
  type: 'person';
  user: UserSummary;
}

/** On another phone the reader has liked, saved or reposted a post, or taken that back. */
export interface PostMarkEvent {
  type: 'post_mark';
  id: string;
  liked?: boolean;
  saved?: boolean;
  reposted?: boolean;
}

/** On another phone the reader has followed or blocked somebody, or ceased to. */
export interface TieEvent {
  type: 'tie';
  user_id: string;
  following?: boolean;
  blocked?: boolean;
}

/** Somebody's highlights changed. */
export interface HighlightsEvent {
  type: 'highlights';
  owner_id: string;
}

export interface StoryEvent {
  type: 'story_activity' | 'story_new' | 'story_removed';
}

/** What a push notification carries. */
export interface PushData {
  type: 'dm' | 'group' | NotificationKind;
  /** The user id of the account it is for. */
  to: string;
  kind?: NotificationKind;
  target?: NotificationTarget;
  /** Who caused a notification. */
  actor?: string | Named;
  /** The sender of a message. */
  username?: string;
  /** The user id of either. */
  from?: string;
  message?: DmMessage;
  thread_id?: string;
  group_id?: string;
  /** The group's. */
  name?: string;
  post_id?: string;
  comment_id?: string;
}
