import type { IconName } from '#/components/icons/Icon';
import type { NotificationItem, NotificationKind, NotificationTarget } from '#/contract/notifications';
import { ageText } from '#/lib/ageText';

const ICONS: Record<NotificationKind, IconName> = {
  like: 'heart',
  comment: 'comment',
  reply: 'comment',
  follow: 'plus',
  follow_request: 'plus',
  follow_accept: 'check',
  unfollow: 'close',
  note_like: 'heart',
  note_reply: 'comment',
  story_like: 'heart',
  story_comment: 'comment',
  dm: 'send',
  visual_like: 'heart',
  visual_comment: 'comment',
  visual_reply: 'comment',
  removed: 'heart',
  support_reply: 'heart',
};
/** A newer server may send kinds that this app doesn't know. */
const ICON_BY_KIND = new Map<string | undefined, IconName>(Object.entries(ICONS));
const OPENS_COMMENTS = new Set<string | undefined>(['comment', 'reply', 'visual_comment', 'visual_reply']);
const LABELS = new Map<NotificationTarget | undefined, string>([
  ['voice', 'Voice post'],
  ['moment', 'Moment'],
]);
const WEEK_S = 604_800;

export const iconOf = (kind?: string): IconName => ICON_BY_KIND.get(kind) ?? 'heart';
export const opensComments = (kind?: string) => OPENS_COMMENTS.has(kind);

/** "3h  ·  Voice post" */
export function underRow({ created_at, target }: NotificationItem, now = Date.now()): string {
  const weeks = Math.floor(Math.round(now / 1000 - created_at) / WEEK_S);
  const age = weeks > 0 ? `${weeks}w` : ageText(created_at, now);
  const label = LABELS.get(target);
  return label ? `${age}  ·  ${label}` : age;
}
