import type { MomentEdit } from '#/contract/overlays';
import { contentIn } from '../content';
import type { Core } from '../core';
import { saidIn } from '../layers';
import { forgetPosts } from '../posts/forget';
import { postHidden, postRemoved } from '../posts/stats';
import type { MomentRow } from './view';

/** So that Moments can be reported, taken down and deleted with their author's account. */
export function addContent(core: Core): void {
  forgetPosts(core, 'moment');
  const { db, content, people } = core;
  const moments = contentIn<MomentRow>(db, {
    kind: 'moment',
    table: 'moments',
    tell: ({ caption, media_id, media_kind, poster_id, duration_s }) => ({
      caption,
      media_id,
      media_kind,
      poster_id,
      duration_s,
    }),
    // The whole upload is told, too: it shows more than its cut.
    tellMore: ({ edit, source_id }) => {
      const { text, more_media } = saidOver(edit);
      return { text, more_media: [source_id, ...more_media] };
    },
    canSee: (viewer, { author_id, ready_at }) =>
      author_id === viewer || (ready_at !== null && people.canSee(viewer, author_id)),
    remove: (row) => removeMoment(core, row),
    hide: ({ id, author_id }, isHidden) => postHidden(core, 'moment', id, author_id, isHidden),
  });
  content.add({
    ...moments,
    removeAllOf(author) {
      // All of the account's uploads go with it: nobody need look whether other Moments play a recording.
      db.run('UPDATE moments SET edit = NULL WHERE author_id = ?', author);
      moments.removeAllOf(author);
    },
  });
}

const saidOver = (edit: string | null) => saidIn((JSON.parse(edit ?? '{}') as MomentEdit).overlays);

/** With its files and all that people did with it. */
export function removeMoment(core: Core, row: MomentRow): void {
  const { id, author_id, source_id, media_id, poster_id, edit } = row;
  postRemoved(core, 'moment', id, author_id);
  core.db.run('DELETE FROM moments WHERE id = ?', id);
  core.leftovers.remove('moment', id);
  const posters = [poster_id, core.media.byId(source_id)?.poster_id];
  const laidOver = unusedRecordings(core, author_id, saidOver(edit).more_media);
  core.media.remove([source_id, media_id, ...posters.flatMap((poster) => poster ?? []), ...laidOver]);
}

/** A layer can name any file: only the author's own recordings count, and of those what nothing else plays. */
function unusedRecordings({ db }: Core, author: string, ids: string[]): string[] {
  if (ids.length === 0) return [];
  const rows = db.all<{ id: string }>(
    `SELECT id FROM media
     WHERE id IN (SELECT value FROM json_each(:ids)) AND owner_id = :author AND kind = 'audio'
       AND NOT EXISTS (SELECT 1 FROM moments WHERE author_id = :author AND instr(edit, media.id) > 0)
       AND NOT EXISTS (SELECT 1 FROM voice_posts WHERE author_id = :author AND media_id = media.id)
       AND NOT EXISTS (SELECT 1 FROM comments WHERE author_id = :author AND media_id = media.id)
       AND NOT EXISTS (SELECT 1 FROM notes WHERE author_id = :author AND media_id = media.id)
       AND NOT EXISTS (SELECT 1 FROM accounts WHERE accounts.id = :author AND intro_ref = media.id)
       AND NOT EXISTS (SELECT 1 FROM messages WHERE media_id = media.id)
       AND NOT EXISTS (SELECT 1 FROM story_media WHERE media_id = media.id)`,
    { author, ids: JSON.stringify(ids) },
  );
  return rows.map((row) => row.id);
}
