import type { ChatRow } from '#/lib/chat/conversation/types';
import { parseGif } from '#/shared/gifToken';

/**
 * Words can be drawn anew without anybody's seeing it. So the layers in which a message moves are made when it does;
 * around a picture, which would flicker, they stand from the beginning.
 */
export function isWords({ kind, text }: Pick<ChatRow, 'kind' | 'text'>): boolean {
  return kind === 'text' && !parseGif(text);
}
