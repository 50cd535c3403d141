/** What somebody did, behind their name: on notification rows and banners alike. */
const LABELS = new Map([
  ['like', 'liked your voice post'],
  ['comment', 'commented on your voice post'],
  ['reply', 'replied to your comment'],
  ['follow', 'started following you'],
  ['follow_request', 'requested to follow you'],
  ['follow_accept', 'accepted your follow request'],
  ['note_like', 'liked your note'],
  ['note_reply', 'replied to your note'],
  ['story_like', 'liked your story'],
  ['story_comment', 'commented on your story'],
  ['visual_like', 'liked your Moment'],
  ['visual_comment', 'commented on your Moment'],
  ['visual_reply', 'replied to your comment'],
]);

export function notifyLabel(kind: string): string | undefined {
  return LABELS.get(kind);
}
