import type { PostComment } from '#/contract/comments';
import * as check from '../check';
import type { Core } from '../core';
import type { Step } from '../db';
import { KIVO } from '../people/people';
import { unblocked } from '../people/rights';
import { servedTo, type PostKind } from '../posts/stats';

/** A row of the table of comments on voice posts and Moments. */
export interface CommentRow {
  id: string;
  kind: PostKind;
  post_id: string;
  /** Always a top-level comment. */
  parent_id: string | null;
  author_id: string;
  text: string;
  media_id: string | null;
  duration_s: number;
  auto_caption: string | null;
  auto_caption_lang: string | null;
  auto_caption_translated: string | null;
  created_at: number;
  /** What the author's phone calls it, over all its retries. */
  client_id: string | null;
}

export const COMMENT_STEPS: Step[] = [
  {
    name: 'comments',
    sql: `
      CREATE TABLE comments (
        id TEXT PRIMARY KEY,
        kind TEXT NOT NULL,
        post_id TEXT NOT NULL,
        parent_id TEXT REFERENCES comments ON DELETE CASCADE,
        author_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        text TEXT NOT NULL,
        media_id TEXT,
        duration_s REAL NOT NULL,
        auto_caption TEXT,
        auto_caption_lang TEXT,
        auto_caption_translated TEXT,
        created_at REAL NOT NULL
      );
      CREATE INDEX comments_post ON comments (kind, post_id, created_at);
      CREATE INDEX comments_parent ON comments (parent_id);
      CREATE INDEX comments_author ON comments (author_id, created_at);

      CREATE TABLE comment_likes (
        comment_id TEXT NOT NULL REFERENCES comments ON DELETE CASCADE,
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        PRIMARY KEY (comment_id, account_id)
      ) WITHOUT ROWID;
      CREATE INDEX comment_likes_account ON comment_likes (account_id);
    `,
  },
  {
    name: 'comments: ids of retries',
    sql: `
      ALTER TABLE comments ADD COLUMN client_id TEXT;
      CREATE UNIQUE INDEX comments_client ON comments (author_id, client_id) WHERE client_id IS NOT NULL;
    `,
  },
];

const TEXT_MOST = 2000;
/** So many newest ones are sent, and besides them the comments that they reply to. */
const COMMENTS_MOST = 5000;
/** In characters, of all that are sent: everybody waits while an answer is made. */
const WORDS_MOST = 2_000_000;

/** What somebody writes below a post, "" without a word. */
export const readWords = (value: unknown) => check.paragraphs(value, 'That comment', { most: TEXT_MOST });

/** The comments of a post as the viewer gets them, oldest first. */
export function commentsOf(core: Core, viewer: string, kind: PostKind, post: string): PostComment[] {
  const rows = newestComments<CommentRow>(core, 'comments', 'kind = :kind AND post_id = :post', {
    ...{ kind, post },
    me: viewer,
  });
  return toComments(core, viewer, rows);
}

/**
 * The newest comments that the viewer (:me) may see and those they reply to, oldest first. A reply to a comment that
 * the viewer may not see is left out, too.
 */
export function newestComments<Row extends Pick<CommentRow, 'id' | 'parent_id' | 'created_at'>>(
  { db }: Core,
  table: 'comments' | 'story_comments',
  where: string,
  values: { me: string } & Record<string, string>,
): Row[] {
  const newestFirst = `ORDER BY ${table}.created_at DESC, ${table}.rowid DESC`;
  const find = (which: string, more: Record<string, string> = {}) =>
    db.all<Row & { place: number }>(
      `SELECT ${table}.*, place FROM (
         SELECT ${table}.rowid AS place,
           sum(length(text)) OVER (${newestFirst} ROWS UNBOUNDED PRECEDING) AS words
         FROM ${table} JOIN accounts ON accounts.id = author_id
         WHERE ${which} AND suspended_reason IS NULL AND ${unblocked(':me', 'author_id')}
         ${newestFirst} LIMIT ${COMMENTS_MOST}
       ) JOIN ${table} ON ${table}.rowid = place WHERE words <= ${WORDS_MOST}`,
      { ...values, ...more },
    );
  const newest = find(where);
  const known = new Set(newest.map(({ id }) => id));
  const missing = newest.flatMap(({ parent_id: parent }) => (parent && !known.has(parent) ? parent : []));
  const answered =
    missing.length === 0
      ? []
      : find(`${where} AND ${table}.id IN (SELECT value FROM json_each(:ids))`, {
          ids: JSON.stringify(missing),
        });
  for (const { id } of answered) known.add(id);
  return [...newest, ...answered]
    .filter(({ parent_id: parent }) => parent === null || known.has(parent))
    .sort((one, other) => one.created_at - other.created_at || one.place - other.place);
}

export function toComment(core: Core, viewer: string, row: CommentRow): PostComment {
  return toComments(core, viewer, [row])[0] as PostComment;
}

/** Comments of one post as the viewer gets them. */
function toComments(core: Core, viewer: string, rows: CommentRow[]): PostComment[] {
  const [first] = rows;
  if (!first) return [];
  const isPostMine = postAuthor(core, first) === viewer;
  const authors = core.people.summariesById(rows.map((row) => row.author_id));
  for (const id of authors.keys()) servedTo(core, 'person', id, viewer);
  const likes = core.db.all<{ id: string; n: number; mine: number }>(
    `SELECT comment_id AS id, count(*) AS n, total(account_id = ?) AS mine FROM comment_likes
     WHERE comment_id IN (SELECT value FROM json_each(?)) GROUP BY comment_id`,
    viewer,
    JSON.stringify(rows.map((row) => row.id)),
  );
  const likesOf = new Map(likes.map((row) => [row.id, row]));
  return rows.map((row) => {
    const mine = row.author_id === viewer;
    return {
      id: row.id,
      parent_id: row.parent_id,
      text: row.text,
      created_at: row.created_at,
      author: authors.get(row.author_id) ?? KIVO,
      likes: likesOf.get(row.id)?.n ?? 0,
      liked: likesOf.get(row.id)?.mine === 1,
      mine,
      can_delete: mine || isPostMine,
      duration_s: row.duration_s,
      ...(mine && row.client_id !== null && { client_id: row.client_id }),
      ...(row.media_id !== null && { media_id: row.media_id }),
      ...(row.auto_caption !== null && { auto_caption: row.auto_caption }),
      ...(row.auto_caption_lang !== null && { auto_caption_lang: row.auto_caption_lang }),
      ...(row.auto_caption_translated !== null && { auto_caption_translated: row.auto_caption_translated }),
    };
  });
}

export function postAuthor(core: Core, { kind, post_id }: Pick<CommentRow, 'kind' | 'post_id'>) {
  return core.content.of(kind)?.find(post_id)?.author_id ?? null;
}

/** Removes a comment with its answers, their recordings and the notices about them. */
export function removeComment(core: Core, id: string): void {
  forget(core, 'comments.id = :id OR comments.parent_id = :id', { id });
}

/** Removes so many comments under a post that is no more, answers first, and tells how many they were. */
export function forgetComments(core: Core, kind: PostKind, post: string, most: number): number {
  return forget(core, `kind = :kind AND post_id = :post ORDER BY created_at DESC LIMIT ${most}`, {
    kind,
    post,
  });
}

function forget({ db, media, people }: Core, which: string, values: Record<string, string>): number {
  const rows = db.all<{ id: string; media_id: string | null }>(
    `SELECT id, media_id FROM comments WHERE ${which}`,
    values,
  );
  const ids = JSON.stringify(rows.map((row) => row.id));
  people.dropNotices(
    `comment_id IN (SELECT value FROM json_each(?))
       AND kind IN ('comment', 'reply', 'visual_comment', 'visual_reply')`,
    ids,
  );
  db.run('DELETE FROM comments WHERE id IN (SELECT value FROM json_each(?))', ids);
  media.remove(rows.flatMap((row) => row.media_id ?? []));
  return rows.length;
}
