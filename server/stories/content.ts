import type { ContentItem } from '../content';
import type { Core } from '../core';
import { highlightRow, removeHighlight, takeOut, tellHighlights, type HighlightRow } from './highlights';
import { tellStory } from './publish';
import { releaseMedia } from './uploads';
import { canSeeStory, storyRow, type StoryRow } from './view';

export interface StoryCommentRow {
  id: string;
  story_id: string;
  /** Always a top-level comment. */
  parent_id: string | null;
  author_id: string;
  text: string;
  created_at: number;
}

/** So that stories and what is said about them can be reported, taken down and deleted with an account. */
export function addContent(core: Core): void {
  addStories(core);
  addComments(core);
}

/** Its copies in highlights stay. */
export function removeStory(core: Core, { id, author_id }: StoryRow): void {
  const { db } = core;
  db.run("UPDATE highlight_items SET story_id = '' WHERE story_id = ?", id);
  db.run("DELETE FROM notifications WHERE target = 'story' AND post_id = ?", id);
  db.run('DELETE FROM stories WHERE id = ?', id);
  releaseMedia(core, id);
  tellStory(core, author_id, 'story_removed');
}

export function removeComment({ db }: Core, id: string): void {
  db.run(
    `DELETE FROM notifications WHERE kind = 'story_comment' AND comment_id IN (
       SELECT id FROM story_comments WHERE id = :id OR parent_id = :id)`,
    { id },
  );
  db.run('DELETE FROM story_comments WHERE id = ?', id);
}

export function commentRow({ db }: Core, id: string): StoryCommentRow | undefined {
  return db.get<StoryCommentRow>('SELECT * FROM story_comments WHERE id = ?', id);
}

function addStories(core: Core): void {
  const { db, content } = core;
  const ofAuthor = (author: string, most: number) =>
    db.all<StoryRow>(
      'SELECT * FROM stories WHERE author_id = ? ORDER BY created_at DESC LIMIT ?',
      ...[author, most],
    );

  content.add({
    kind: 'story',
    find(id) {
      const row = storyRow(core, id);
      return row ? storyItem(core, row) : null;
    },
    canSee: (viewer, id) => canSeeStory(core, viewer, id),
    remove(id) {
      const row = storyRow(core, id);
      if (!row) return;
      // What is taken down must not live on in a highlight.
      const copies = db.all<{ id: string; highlight_id: string }>(
        'SELECT id, highlight_id FROM highlight_items WHERE story_id = ?',
        id,
      );
      for (const copy of copies) takeOut(core, highlightRow(core, copy.highlight_id)!, copy.id);
      removeStory(core, row);
    },
    ofAuthor: (author, most) => ofAuthor(author, most).map((row) => storyItem(core, row)),
    countOf: (author) => count(core, 'SELECT count(*) AS n FROM stories WHERE author_id = ?', author),
    removeAllOf(author) {
      const highlights = db.all<HighlightRow>('SELECT * FROM highlights WHERE owner_id = ?', author);
      for (const row of highlights) removeHighlight(core, row);
      if (highlights.length > 0) tellHighlights(core, author);
      for (const row of ofAuthor(author, -1)) removeStory(core, row);
    },
  });
}

function addComments(core: Core): void {
  const { db, content } = core;
  const ofAuthor = (author: string, most: number) =>
    db.all<StoryCommentRow>(
      'SELECT * FROM story_comments WHERE author_id = ? ORDER BY created_at DESC LIMIT ?',
      ...[author, most],
    );

  content.add({
    kind: 'comment_story',
    find(id) {
      const row = commentRow(core, id);
      return row ? commentItem(row) : null;
    },
    canSee(viewer, id) {
      const row = commentRow(core, id);
      return row !== undefined && canSeeStory(core, viewer, row.story_id);
    },
    remove: (id) => removeComment(core, id),
    ofAuthor: (author, most) => ofAuthor(author, most).map(commentItem),
    countOf: (author) => count(core, 'SELECT count(*) AS n FROM story_comments WHERE author_id = ?', author),
    removeAllOf(author) {
      for (const { id } of ofAuthor(author, -1)) removeComment(core, id);
    },
  });
}

function storyItem({ media }: Core, row: StoryRow): ContentItem {
  return {
    ...{ kind: 'story', exists: true, id: row.id, author_id: row.author_id },
    ...{ caption: row.caption, text: '', transcript: '' },
    ...{
      media_id: row.media_id,
      media_kind: row.kind,
      poster_id: media.byId(row.media_id)?.poster_id ?? null,
    },
  };
}

function commentItem(row: StoryCommentRow): ContentItem {
  return {
    ...{ kind: 'comment_story', exists: true, id: row.id, author_id: row.author_id, media_id: null },
    ...{ caption: '', text: row.text, transcript: '' },
  };
}

function count({ db }: Core, sql: string, author: string): number {
  return db.get<{ n: number }>(sql, author)?.n ?? 0;
}
