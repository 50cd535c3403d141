import type { MessageKind } from '#/contract/chat';
import type { AlbumRow } from '#/lib/chat/albums';
import { splitLinks } from '#/lib/chat/links';
import { gifPreviewText } from '#/shared/gifToken';
import { QUOTE_LABELS } from '#/shared/quoteLabels';
import { isWords } from './isWords';

/** Their words stand below what was passed on. */
const PASSED_ON = new Set<MessageKind>(['post', 'moment']);

/** What a screen reader says of a message: who wrote it, which else only its side and colour show, and what. */
export function messageName(row: AlbumRow, sender: string): string {
  return `${row.from === 'me' ? 'You' : sender}: ${contentOf(row)}`;
}

function contentOf({ kind, text, album, unsent }: AlbumRow): string {
  if (unsent) return 'Message unsent';
  if (album) return `${album.slots} photos`;
  const label = QUOTE_LABELS.get(kind);
  if (!label) return gifPreviewText(text);
  return PASSED_ON.has(kind) && text ? `${label}, ${text}` : label;
}

/** Whether its name says all that there is: screen readers don't look into a button. */
export function isOneButton(row: AlbumRow): boolean {
  if (row.unsent) return true;
  const holdsMore = row.reply ?? row.note_reply ?? row.likes?.count;
  return (
    isWords(row) && !holdsMore && row.state !== 'failed' && splitLinks(row.text).every(({ url }) => !url)
  );
}
