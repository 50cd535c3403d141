import { forgetComments } from '../comments/table';
import { contentIn } from '../content';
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
      canSee: (viewer, { author_id, ready_at }) =>
        author_id === viewer || (ready_at !== null && people.canSee(viewer, author_id)),
      remove: (row) => removeMoment(core, row),
      hide: ({ id, author_id }, isHidden) => postHidden(core, 'moment', id, author_id, isHidden),
    }),
  );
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
