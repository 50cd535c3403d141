import type { MomentEdit } from '#/contract/overlays';
import { forgetComments } from '../comments/table';
import { contentIn, type ContentItem } from '../content';
import type { Core } from '../core';
import { forgetPost } from '../posts/marks';
import { postHidden, postRemoved } from '../posts/stats';
import type { MomentRow } from './view';

/** So that Moments can be reported, taken down and deleted with their author's account. */
export function addContent(core: Core): void {
  const { db, content, people } = core;
  content.add(
    contentIn<MomentRow>(db, {
      kind: 'moment',
      table: 'moments',
      tell: ({ caption, media_id, media_kind, poster_id, duration_s }) => ({
        caption,
        media_id,
        media_kind,
        poster_id,
        duration_s,
      }),
      tellMore: ({ edit }) => saidOver(edit === null ? {} : (JSON.parse(edit) as MomentEdit)),
      canSee: (viewer, { author_id, ready_at }) =>
        author_id === viewer || (ready_at !== null && people.canSee(viewer, author_id)),
      remove: (row) => removeMoment(core, row),
      hide: ({ id, author_id }, isHidden) => postHidden(core, 'moment', id, author_id, isHidden),
    }),
  );
}

/** The words and recordings that lie over the photo or video. */
function saidOver(edit: MomentEdit): Pick<ContentItem, 'text' | 'more_media'> {
  const overlays = edit.overlays ?? [];
  return {
    text: overlays.flatMap((layer) => (layer.type === 'text' ? [layer.text] : [])).join('\n'),
    more_media: overlays.flatMap((layer) => (layer.type === 'voice' ? (layer.media_id ?? []) : [])),
  };
}

/** With its files and all that people did with it. */
export function removeMoment(core: Core, row: MomentRow): void {
  const { id, author_id, source_id, media_id, poster_id } = row;
  postRemoved(core, 'moment', id, author_id);
  forgetComments(core, 'moment', id);
  forgetPost(core, 'moment', id);
  core.db.run('DELETE FROM moments WHERE id = ?', id);
  const posters = [poster_id, core.media.byId(source_id)?.poster_id];
  core.media.remove([source_id, media_id, ...posters.flatMap((poster) => poster ?? [])]);
}
