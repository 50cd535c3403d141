import type { ContentItem } from '../content';
import type { Core } from '../core';
import { forgetPost } from '../posts/acts';
import { forgetComments } from '../posts/comments';
import { postRemoved } from '../stats';
import { momentRow, type MomentRow } from './view';

/** So that Moments can be reported, taken down and deleted with their author's account. */
export function addContent(core: Core): void {
  const { db, content, people } = core;
  const ofAuthor = (author: string, most: number) =>
    db.all<MomentRow>(
      'SELECT * FROM moments WHERE author_id = ? ORDER BY created_at DESC LIMIT ?',
      ...[author, most],
    );

  content.add({
    kind: 'moment',
    find(id) {
      const row = momentRow(core, id);
      return row ? toItem(row) : null;
    },
    canSee(viewer, id) {
      const row = momentRow(core, id);
      if (!row || (row.ready_at === null && row.author_id !== viewer)) return false;
      return people.canSee(viewer, row.author_id);
    },
    remove(id) {
      const row = momentRow(core, id);
      if (row) removeMoment(core, row);
    },
    ofAuthor: (author, most) => ofAuthor(author, most).map(toItem),
    countOf: (author) =>
      db.get<{ n: number }>('SELECT count(*) AS n FROM moments WHERE author_id = ?', author)?.n ?? 0,
    removeAllOf(author) {
      for (const row of ofAuthor(author, -1)) removeMoment(core, row);
    },
  });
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

function toItem(row: MomentRow): ContentItem {
  return {
    ...{ kind: 'moment', exists: true, id: row.id, author_id: row.author_id },
    ...{ caption: row.caption, text: '', transcript: '' },
    ...{ media_id: row.media_id, media_kind: row.media_kind, poster_id: row.poster_id },
    duration_s: row.duration_s,
  };
}
