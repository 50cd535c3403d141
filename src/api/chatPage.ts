import type { DmMessage, MediaSecret, MessageMeta, SentKind } from '#/contract/chat';
import { decryptMessages } from '#/crypto/messages';
import { nativeX25519 } from '#/crypto/nativeCurve';
import { whenReady } from '#/crypto/state';
import { cutText, shorten } from '#/shared/cutText';
import { gifPreviewText } from '#/shared/gifToken';

// What direct and group chats have in common.

const TEXT_UNITS = 2_000;
const PREVIEW_UNITS = 70;
/** How many old sealed messages a first page opens at once. The rest is opened in the background. */
const BUDGET = nativeX25519 ? 400 : 12;

export function messageText(text: string): string {
  return cutText(text.trim(), TEXT_UNITS);
}

export function listPreview(text: string): string {
  return shorten(gifPreviewText(text), PREVIEW_UNITS);
}

/** What opens the media of a message, and the place of a picture in its album. */
export function mediaMeta(
  secret: MediaSecret | null | undefined,
  kind: SentKind | undefined,
  album: string | null | undefined,
): MessageMeta {
  return {
    ...(secret && { mk: secret.mk, mp: secret.mp, mime: secret.mime || '' }),
    ...(album && kind === 'image' && { alb: album }),
  };
}

export function isSealed({ enc, reply }: DmMessage): boolean {
  return Boolean(enc || reply?.enc);
}

/** Makes a page readable and leaves out what can't be read, or not yet. `context` is asked for once there are keys. */
export async function readPage(messages: DmMessage[] = [], context: () => string, isFirstPage: boolean) {
  const times = messages.map((message) => message.created_at).filter(Boolean);
  if (messages.some(isSealed)) await whenReady();
  await decryptMessages(messages, context(), isFirstPage ? { budget: BUDGET } : {});
  const readable = messages.filter((message) => !message.undecryptable && !message.deferred);
  return {
    messages: readable,
    rawOldest: times.reduce((oldest, time) => Math.min(oldest, time), times[0] ?? 0),
    dropped: messages.length - readable.length,
  };
}
