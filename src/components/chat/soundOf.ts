import { resolveChatMedia } from '#/crypto/chatMedia';
import type { ChatRow } from '#/lib/chat/conversation/types';
import type { ClipSound } from '#/lib/voice/clip';
import { mediaUrl } from '#/media';

/** What a voice message or a shared voice plays; null when it can't be opened. */
export async function soundOf(row: ChatRow): Promise<ClipSound | null> {
  if (row.post) return { mediaId: row.post.media_id, seconds: row.post.duration_s || 0 };
  const seconds = row.duration_s || 0;
  if (row.localUri) return { uri: row.localUri, seconds };
  const uri = row.media_secret ? await resolveChatMedia(row).catch(() => null) : mediaUrl(row.media_id);
  return uri ? { uri, seconds } : null;
}
