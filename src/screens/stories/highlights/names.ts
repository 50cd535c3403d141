import type { Highlight } from '#/contract/stories';
import { written } from '#/shared/written';

export const NAME_MOST = 16;

export const highlightName = ({ name }: Pick<Highlight, 'name'>): string => name || 'Highlight';

/** What "/highlights/edit" is to change; null when there is nothing to save. */
export function changesOf(
  highlight: Pick<Highlight, 'name'> | null,
  typed: string,
  cover_media_id: string | null,
): { name?: string; cover_media_id?: string } | null {
  const name = written(typed);
  const isRenamed = name !== '' && name !== (highlight?.name ?? '');
  if (!isRenamed && !cover_media_id) return null;
  return { ...(isRenamed && { name }), ...(cover_media_id && { cover_media_id }) };
}
