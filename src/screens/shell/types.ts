import type { NotificationTarget } from '#/contract/notifications';
import type { StoryGroup, StoryItem } from '#/contract/stories';
import type { UserSummary } from '#/contract/user';
import type { StoryOriginRect } from '#/lib/stories/avatarTap';

export type SettingsPage =
  | 'guidelines'
  | 'childsafety'
  | 'admin'
  | 'support'
  | 'editProfile'
  | 'password'
  | 'sessions'
  | 'changeEmail'
  | 'timeManagement';
export type CreateFlow = 'create' | 'newpost' | 'story' | 'newvisual';

/** Somebody as well as the opener knows them; the username always. */
export type Person = Pick<UserSummary, 'username'> & Partial<UserSummary>;

/** The open conversation. */
export interface Convo {
  /** null until the conversation has loaded. */
  thread_id: string | null;
  user: Person;
  fromProfile?: true;
  block?: 'me' | 'them' | null;
}

/** A story on its way to the server. */
export interface StoryUpload {
  id: number;
  /** Milliseconds. */
  startedAt: number;
  /** 0 to 1. */
  progress: number;
}

/** A voice post of one's own that the server still works on. */
export interface VoiceProcessing {
  id: string;
  /** Milliseconds. */
  startedAt: number;
  stage: string;
  /** 0 to 1. */
  progress: number;
  elapsedSeconds: number;
  done: boolean;
}

export interface StoryOpenRequest {
  items: StoryItem[];
  author: StoryGroup['author'];
  mine: boolean;
  /** The avatar that the viewer grows from. */
  rect?: StoryOriginRect | null;
}

/** A notification that the notifications page opens at once. */
export interface NotificationLaunch {
  n: {
    kind?: string;
    target: NotificationTarget;
    post_id: string;
    comment_id?: string;
    actor: { username: string };
  };
  /** Differs at each launch. */
  k: number;
}

/** The one call between two people that somebody can be in. */
export interface DirectCall {
  room: string;
  peer: Partial<UserSummary>;
  video: boolean;
  role: 'caller' | 'callee';
  phase: 'ringing' | 'incoming' | 'connected';
}

export interface GroupCall {
  group_id: string;
  name: string;
  video: boolean;
  phase: 'incoming' | 'active';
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
  peer: Partial<UserSummary>;
}
