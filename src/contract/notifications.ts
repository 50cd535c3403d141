import type { Nothing } from './index';
import type { UserSummary } from './user';

export type NotificationKind =
  | 'like'
  | 'comment'
  | 'reply'
  | 'follow'
  | 'follow_request'
  | 'follow_accept'
  | 'unfollow'
  | 'note_like'
  | 'note_reply'
  | 'story_like'
  | 'story_comment'
  | 'dm'
  | 'visual_like'
  | 'visual_comment'
  | 'visual_reply'
  | 'removed'
  | 'support_reply';

/** What a notification opens; absent for the ones about a person. */
export type NotificationTarget = 'voice' | 'moment' | 'chat' | 'story';

export interface NotificationItem {
  id: string;
  kind: NotificationKind;
  target?: NotificationTarget;
  post_id?: string;
  comment_id?: string;
  /** With an empty username when no person acted. */
  actor: UserSummary;
  /** The sentence after the actor's name. */
  text: string;
  comment_text?: string;
  created_at: number;
  read: boolean;
}

export interface NotificationCalls {
  '/notifications/list': { body: object; reply: { notifications: NotificationItem[] } };
  '/notifications/unread_count': { body: object; reply: { count: number } };
  /** Marks all of them. */
  '/notifications/read': { body: object; reply: Nothing };
  '/notifications/delete': { body: { id: string }; reply: Nothing };
}
