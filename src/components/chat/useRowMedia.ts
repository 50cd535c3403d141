import { useChatMedia } from '#/crypto/chatMedia';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { mediaUrl } from '#/media';
import { useFileAddress } from '#/platform/files';

export interface RowMedia {
  /** What is drawn or played; null while it is on its way. */
  uri: string | null;
  /** What a download button saves; null while the message is being sent. */
  download: string | null;
  /** It can't be opened on this phone. */
  failed: boolean;
}

/** The photo or video of a message: the picked file while it is sent, the opened one, or its address. */
export function useRowMedia(row: ChatRow): RowMedia {
  const { uri: opened, failed } = useChatMedia(row);
  const local = useFileAddress(row.localUri ?? null);
  const download = row.media_secret ? opened : mediaUrl(row.media_id);
  return { uri: local ?? download, download, failed: failed && !local };
}
