import type { StoryOverlay } from '#/contract/overlays';
import { contentIn } from '../content';
import type { Core } from '../core';
import { saidIn } from '../layers';
import { PIECE } from '../leftovers';
import { highlightRow, removeHighlight, takeOut, tellHighlights, type HighlightRow } from './highlightItems';
import { tellStory } from './publish';
import { releaseMedia } from './uploads';
import { canSeeStory, type StoryRow } from './view';

type Told = Pick<StoryRow, 'caption' | 'media_id' | 'kind' | 'overlays'>;

/** A story in a highlight, which may be deleted itself. */
interface CopyRow extends Told, Pick<StoryRow, 'id' | 'author_id' | 'created_at'> {
  highlight_id: string;
  story_id: string;
}

const COPIES = `(SELECT items.*, owner_id AS author_id
  FROM highlight_items AS items JOIN highlights ON highlights.id = highlight_id)`;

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
  core.leftovers.add('story', (id) => forgetSome(core, id));
  addStories(core);
  addComments(core);
}

/** Its copies in highlights stay. */
export function removeStory(core: Core, { id, author_id }: StoryRow): void {
  removeQuietly(core, id);
  tellStory(core, author_id, 'story_removed');
}

function removeQuietly(core: Core, id: string): void {
  core.db.run('DELETE FROM stories WHERE id = ?', id);
  core.leftovers.remove('story', id);
  releaseMedia(core, id);
}

/** Takes away some of the notices, views and likes of a story that is gone, and answers whether there may be more. */
function forgetSome({ db, people }: Core, id: string): boolean {
  const some = (table: string, where: string, key: string) =>
    `(${key}) IN (SELECT ${key} FROM ${table} WHERE ${where} LIMIT ${PIECE})`;
  return (
    people.dropNotices(
      some('notifications', "post_id = ? AND target = 'story' AND kind <> 'removed'", 'id'),
      id,
    ) === PIECE ||
    ['story_views', 'story_likes'].some(
      (table) =>
        db.run(`DELETE FROM ${table} WHERE ${some(table, 'story_id = ?', 'story_id, account_id')}`, id) ===
        PIECE,
    )
  );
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
  const told = {
    kind: 'story',
    tell: ({ caption, media_id, kind }: Told) => ({
      caption,
      media_id,
      media_kind: kind,
      poster_id: media.byId(media_id)?.poster_id ?? null,
    }),
    tellMore: ({ overlays }: Told) => saidIn(JSON.parse(overlays ?? 'null') as StoryOverlay[] | null),
  } as const;
  // What is taken down must not live on in a highlight.
  const takeOutCopies = (story: string) => {
    const copies = db.all<CopyRow>('SELECT * FROM highlight_items WHERE story_id = ?', story);
    for (const copy of copies) takeOut(core, highlightRow(core, copy.highlight_id)!, copy.id);
  };
  const stories = contentIn<StoryRow>(db, {
    ...told,
    table: 'stories',
    canSee: (viewer, { id }) => canSeeStory(core, viewer, id),
    remove(row) {
      takeOutCopies(row.id);
      removeStory(core, row);
    },
  });
  const kept = contentIn<CopyRow>(db, {
    ...told,
    table: COPIES,
    where: 'NOT EXISTS (SELECT 1 FROM stories WHERE stories.id = story_id)',
    canSee: () => false,
    // Several highlights may hold a copy.
    remove: ({ story_id }) => takeOutCopies(story_id),
  });
  /** A report names the story itself, which its author may have deleted since. */
  const keptAs = (id: string) =>
    db.get<CopyRow>('SELECT id FROM highlight_items WHERE story_id = ?', id)?.id ?? id;
  content.add({
    ...stories,
    find: (id) => stories.find(id) ?? kept.find(keptAs(id)),
    remove(id) {
      stories.remove(id);
      kept.remove(keptAs(id));
    },
    ofAuthor: (author, most) => [...stories.ofAuthor(author, most), ...kept.ofAuthor(author, most)],
    removeAllOf(author) {
      const highlights = db.all<HighlightRow>('SELECT * FROM highlights WHERE owner_id = ?', author);
      for (const row of highlights) removeHighlight(core, row);
      if (highlights.length > 0) tellHighlights(core, author);
      const all = db.all<{ id: string }>('SELECT id FROM stories WHERE author_id = ?', author);
      for (const { id } of all) removeQuietly(core, id);
      // Once: there may be years of stories, and thousands of followers.
      if (all.length > 0) tellStory(core, author, 'story_removed');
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
