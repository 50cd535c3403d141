import type { MessageKind } from '#/contract/chat';
import type { UserSummary } from '#/contract/user';
import { createBus } from '#/lib/store';

/** Something new, told at the top of the screen while the app is open. */
export interface BannerItem {
  name: string;
  body: string;
  avatarKind?: UserSummary['avatar_kind'];
  avatarRef?: string | null;
  /** The user whose message the banner tells: once their chat is open, nobody needs it. */
  chatWith?: string;
  onPress?: () => void;
}

const banners = createBus<[BannerItem]>();
export const showBanner = banners.emit;
export const onBanner = banners.on;

const chatsOpened = createBus<[userId: string]>();
export const chatOpened = chatsOpened.emit;
export const onChatOpened = chatsOpened.on;

const DM_LABELS = new Map<MessageKind, string>([
  ['text', 'Sent a message'],
  ['voice', 'Sent a voice note'],
  ['post', 'Sent a post'],
  ['moment', 'Sent a Moment'],
  ['image', 'Sent a photo'],
  ['video', 'Sent a video'],
  ['story', 'Sent a story'],
]);

/** Kinds without a label get no banner. */
export function dmLabel(kind: MessageKind | undefined): string | undefined {
  return kind && DM_LABELS.get(kind);
}
