import type { StoryOverlay } from '#/contract/overlays';
import { contentIn } from '../content';
import type { Core } from '../core';
import { saidIn } from '../layers';
import { highlightRow, removeHighlight, takeOut, tellHighlights, type HighlightRow } from './highlightItems';
import { tellStory } from './publish';
import { releaseMedia } from './uploads';
import { canSeeStory, type StoryRow } from './view';

export interface StoryCommentRow {
  id: string;
  story_id: string;
  /** Always a top-level comment. */
  parent_id: string | null;
  author_id: string;
  text: string;
  created_at: number;
  client_id: string | null;
}

/** So that stories and what is said about them can be reported, taken down and deleted with an account. */
export function addContent(core: Core): void {
  addStories(core);
  addComments(core);
}

/** Its copies in highlights stay. */
export function removeStory(core: Core, { id, author_id }: StoryRow): void {
  const { db, people } = core;
  db.run("UPDATE highlight_items SET story_id = '' WHERE story_id = ?", id);
  people.dropNotices("target = 'story' AND post_id = ?", id);
  db.run('DELETE FROM stories WHERE id = ?', id);
  releaseMedia(core, id);
  tellStory(core, author_id, 'story_removed');
}

export function removeComment({ db, people }: Core, id: string): void {
  people.dropNotices(
    `kind = 'story_comment' AND comment_id IN (
       SELECT id FROM story_comments WHERE id = :id OR parent_id = :id)`,
    { id },
  );
  db.run('DELETE FROM story_comments WHERE id = ?', id);
}

export function commentRow({ db }: Core, id: string): StoryCommentRow | undefined {
  return db.get<StoryCommentRow>('SELECT * FROM story_comments WHERE id = ?', id);
}

function addStories(core: Core): void {
  const { db, content, media } = core;
  const stories = contentIn<StoryRow>(db, {
    kind: 'story',
    table: 'stories',
    tell: ({ caption, media_id, kind }) => ({
      caption,
      media_id,
      media_kind: kind,
      poster_id: media.byId(media_id)?.poster_id ?? null,
    }),
    tellMore: ({ overlays }) => saidIn(JSON.parse(overlays ?? 'null') as StoryOverlay[] | null),
    canSee: (viewer, { id }) => canSeeStory(core, viewer, id),
    remove(row) {
      // What is taken down must not live on in a highlight.
      const copies = db.all<{ id: string; highlight_id: string }>(
        'SELECT id, highlight_id FROM highlight_items WHERE story_id = ?',
        row.id,
      );
      for (const copy of copies) takeOut(core, highlightRow(core, copy.highlight_id)!, copy.id);
      removeStory(core, row);
    },
  });
  content.add({
    ...stories,
    removeAllOf(author) {
      const highlights = db.all<HighlightRow>('SELECT * FROM highlights WHERE owner_id = ?', author);
      for (const row of highlights) removeHighlight(core, row);
      if (highlights.length > 0) tellHighlights(core, author);
      stories.removeAllOf(author);
    },
    hideAllOf(author, isHidden) {
      if (stories.countOf(author) > 0) tellStory(core, author, isHidden ? 'story_removed' : 'story_new');
    },
  });
}

function addComments(core: Core): void {
  core.content.add(
    contentIn<StoryCommentRow>(core.db, {
      kind: 'comment_story',
      table: 'story_comments',
      tell: ({ text }) => ({ text }),
      canSee: (viewer, { story_id }) => canSeeStory(core, viewer, story_id),
      remove: ({ id }) => removeComment(core, id),
    }),
  );
}
