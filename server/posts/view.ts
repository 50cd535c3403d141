import type { CaptionWord, VoicePostRecord } from '#/contract/voice';
import type { Core } from '../core';
import { now } from '../ids';
import { KIVO } from '../people/people';
import { commentCount, OPEN_AUTHOR } from '../people/rights';
import { servedTo } from './stats';

/** A row of the table of voice posts. */
export interface VoicePostRow {
  id: string;
  author_id: string;
  caption: string;
  topic: string;
  media_id: string | null;
  duration_s: number;
  created_at: number;
  ready_at: number | null;
  views: number;
  sensitivity: number;
  auto_caption: string;
  auto_caption_lang: string;
  auto_caption_words: string;
  auto_caption_translated: string;
  auto_caption_translated_words: string;
  /** What the author's phone calls it, over all its retries. */
  client_id: string | null;
}

interface SeenRow extends VoicePostRow {
  likes: number;
  reposts: number;
  shares: number;
  comments: number;
  liked: number;
  saved: number;
  reposted: number;
  following: number;
  blurred: number;
  followers_only: number;
}

/** Posts (as `posts`) that the viewer (:me) may see at :now, with their authors (as `authors`). */
export const VISIBLE_POSTS = `voice_posts AS posts CROSS JOIN accounts AS authors ON authors.id = posts.author_id
  AND (authors.id = :me OR (
    posts.ready_at <= :now AND ${OPEN_AUTHOR}))`;

const countOf = (mark: string) =>
  `(SELECT count(*) FROM post_marks WHERE kind = 'voice' AND post_id = posts.id AND mark = '${mark}')`;
const hasMark = (mark: string) => `EXISTS (
  SELECT 1 FROM post_marks WHERE kind = 'voice' AND post_id = posts.id AND mark = '${mark}' AND account_id = :me)`;

const RECORDS = `SELECT posts.*,
    ${countOf('like')} AS likes, ${countOf('repost')} AS reposts,
    (SELECT count(*) FROM post_acts WHERE kind = 'voice' AND post_id = posts.id
       AND act IN ('share_dm', 'share_external')) AS shares,
    ${commentCount("'voice'", 'posts.id')} AS comments,
    ${hasMark('like')} AS liked, ${hasMark('save')} AS saved, ${hasMark('repost')} AS reposted,
    EXISTS (SELECT 1 FROM follows WHERE follower_id = :me AND followed_id = posts.author_id) AS following,
    posts.author_id <> :me
      AND posts.sensitivity > (SELECT sensitivity FROM accounts WHERE id = :me) AS blurred,
    authors.is_private = 1 AND authors.id <> :me AS followers_only
  FROM json_each(:ids) AS wanted CROSS JOIN ${VISIBLE_POSTS}
  WHERE posts.id = wanted.value ORDER BY wanted.key`;

/** The post as this viewer gets it; null when it is gone or not for their eyes. */
export function voicePostRecord(core: Core, viewer: string, id: string): VoicePostRecord | null {
  return voicePostRecords(core, viewer, [id])[0] ?? null;
}

/** In the order of the ids, without those that are gone or not for the viewer's eyes. */
export function voicePostRecords(core: Core, viewer: string, ids: string[]): VoicePostRecord[] {
  const rows = core.db.all<SeenRow>(RECORDS, { me: viewer, now: now(), ids: JSON.stringify(ids) });
  const authors = core.people.summariesById(rows.map((row) => row.author_id));
  return rows.map((row) => {
    servedTo(core, 'voice', row.id, viewer);
    servedTo(core, 'person', row.author_id, viewer);
    return {
      id: row.id,
      author: authors.get(row.author_id) ?? KIVO,
      caption: row.caption,
      topic: row.topic,
      media_id: row.media_id ?? '',
      duration_s: row.duration_s,
      likes: row.likes,
      liked: row.liked === 1,
      following: row.following === 1,
      mine: row.author_id === viewer,
      created_at: row.created_at,
      comments: row.comments,
      shares: row.shares,
      views: row.views,
      reposts: row.reposts,
      saved: row.saved === 1,
      reposted: row.reposted === 1,
      blurred: row.blurred === 1,
      ...(row.followers_only === 1 && { followers_only: true }),
      auto_caption: row.auto_caption,
      auto_caption_lang: row.auto_caption_lang,
      auto_caption_words: JSON.parse(row.auto_caption_words) as CaptionWord[],
      auto_caption_translated: row.auto_caption_translated,
      auto_caption_translated_words: JSON.parse(row.auto_caption_translated_words) as CaptionWord[],
      ...(row.client_id !== null && row.author_id === viewer && { client_id: row.client_id }),
    };
  });
}

export function voicePostRow({ db }: Core, id: string): VoicePostRow | undefined {
  return db.get<VoicePostRow>('SELECT * FROM voice_posts WHERE id = ?', id);
}

/** What VISIBLE_POSTS says, for one post. */
export function maySeePost({ people }: Core, viewer: string, post: VoicePostRow): boolean {
  if (post.author_id === viewer) return true;
  return post.ready_at !== null && post.ready_at <= now() && people.canSee(viewer, post.author_id);
}
