import type { NotificationKind } from '#/contract/notifications';

/** What somebody did, behind their name: on notification rows and banners alike. null: it comes with words of its own. */
const LABELS: Record<NotificationKind, string | null> = {
  like: 'liked your voice post',
  comment: 'commented on your voice post',
  reply: 'replied to your comment',
  follow: 'started following you',
  follow_request: 'requested to follow you',
  follow_accept: 'accepted your follow request',
  note_like: 'liked your note',
  note_reply: 'replied to your note',
  story_like: 'liked your story',
  story_comment: 'commented on your story',
  visual_like: 'liked your Moment',
  visual_comment: 'commented on your Moment',
  visual_reply: 'replied to your comment',
  unfollow: null,
  dm: null,
  removed: null,
  support_reply: null,
};
const BY_KIND = new Map(Object.entries(LABELS));

export function notifyLabel(kind: string): string | undefined {
  return BY_KIND.get(kind) ?? undefined;
}
