import type { StoryOverlay } from '#/contract/overlays';
import type { StoryGroup, StoryItem, StoryRingStatus } from '#/contract/stories';
import type { Core } from '../core';
import { now } from '../ids';
import { KIVO } from '../people/people';
import { OPEN_AUTHOR } from '../people/rights';
import { servedTo } from '../posts/stats';
import { asStored } from '../storedJson';
import { cardFor, isOut } from './cards';

/** A row of the table of stories. */
export interface StoryRow {
  id: string;
  author_id: string;
  kind: StoryItem['kind'];
  media_id: string;
  background: string | null;
  overlays: string | null;
  /** In characters. */
  overlays_length: number;
  caption: string;
  comments_off: number;
  sensitivity: number;
  created_at: number;
  /** What the author's phone calls it, over all its retries. */
  client_id: string | null;
}

interface SeenRow extends StoryRow {
  likes: number;
  liked: number;
  viewed: number;
  blurred: number;
}

export const DAY = 86_400;

/**
 * Stories of the last day (as `stories`) that the viewer (:me) may see at :now, with their authors (as
 * `authors`). Whoever an author hides from sees none.
 */
const LIVE_STORIES = `accounts AS authors CROSS JOIN stories ON stories.author_id = authors.id
  AND stories.created_at > :now - ${DAY}
  AND (authors.id = :me OR (
    ${OPEN_AUTHOR}
    AND NOT EXISTS (SELECT 1 FROM story_hides WHERE owner_id = authors.id AND hidden_id = :me)))`;

/** The live stories of these authors that the viewer may see; authors without one are left out. */
export function storyGroups(core: Core, viewer: string, authors: string[]): StoryGroup[] {
  const rows = core.db.all<SeenRow>(
    `SELECT stories.*,
       (SELECT count(*) FROM story_likes WHERE story_id = stories.id) AS likes,
       EXISTS (SELECT 1 FROM story_likes WHERE story_id = stories.id AND account_id = :me) AS liked,
       EXISTS (SELECT 1 FROM story_views WHERE story_id = stories.id AND account_id = :me) AS viewed,
       authors.id <> :me AND stories.sensitivity > (SELECT sensitivity FROM accounts WHERE id = :me) AS blurred
     FROM json_each(:authors) AS wanted CROSS JOIN ${LIVE_STORIES}
     WHERE authors.id = wanted.value ORDER BY wanted.key, stories.created_at`,
    { me: viewer, now: now(), authors: JSON.stringify([...new Set(authors)]) },
  );
  const byAuthor = new Map<string, SeenRow[]>();
  for (const row of rows) byAuthor.set(row.author_id, [...(byAuthor.get(row.author_id) ?? []), row]);
  const faces = core.people.summariesById(byAuthor.keys());
  for (const author of byAuthor.keys()) servedTo(core, 'person', author, viewer);
  return [...byAuthor].map(([author, theirs]) => ({
    author: faces.get(author) ?? KIVO,
    items: theirs.map((row) => ({
      ...toItem(core, viewer, row),
      ...(row.client_id !== null && author === viewer && { client_id: row.client_id }),
    })),
    seen: theirs.every((row) => row.viewed === 1),
  }));
}

/** Who of these authors has a live story for the viewer, and whether all of it was seen. */
export function storyRings(core: Core, viewer: string, authors: string[]): Map<string, StoryRingStatus> {
  const rows = core.db.all<{ author: string; seen: number }>(
    `SELECT authors.id AS author,
       min(EXISTS (SELECT 1 FROM story_views WHERE story_id = stories.id AND account_id = :me)) AS seen
     FROM json_each(:authors) AS wanted CROSS JOIN ${LIVE_STORIES}
     WHERE authors.id = wanted.value GROUP BY authors.id`,
    { me: viewer, now: now(), authors: JSON.stringify([...new Set(authors)]) },
  );
  return new Map(rows.map(({ author, seen }) => [author, { has_story: true, seen: seen === 1 }]));
}

/** Stored layers, with the cards of shared posts as the viewer may see them. */
export function layersFor(core: Core, viewer: string, overlays: string | null): StoryOverlay[] | null {
  const layers = JSON.parse(overlays ?? 'null') as StoryOverlay[] | null;
  return layers?.map((layer) => (layer.type === 'share' ? cardFor(core, viewer, layer) : layer)) ?? null;
}

/** The fields that stories and the items of highlights share. */
export function toItem(
  core: Core,
  viewer: string,
  row: Omit<SeenRow, 'author_id' | 'viewed' | 'sensitivity' | 'client_id'>,
): StoryItem {
  // Only the cards of shared posts are made for the viewer. Drawings are long.
  const isAsStored = row.overlays !== null && !row.overlays.includes('"share"');
  const shown = isAsStored ? null : layersFor(core, viewer, row.overlays);
  // A voice story without a voice of its own has that of the post.
  const isSilent =
    row.kind === 'audio' &&
    shown?.some((layer) => layer.type === 'share' && isOut(layer)) &&
    !shown.some((layer) => layer.type === 'voice' && layer.media_id === row.media_id);
  return {
    id: row.id,
    kind: row.kind,
    media_id: isSilent ? '' : row.media_id,
    background: row.background,
    overlays: isAsStored ? asStored(row.overlays!) : shown,
    caption: row.caption,
    created_at: row.created_at,
    likes: row.likes,
    liked: row.liked === 1,
    comments_off: row.comments_off === 1,
    blurred: row.blurred === 1,
  };
}

export function storyRow({ db }: Core, id: string): StoryRow | undefined {
  return db.get<StoryRow>('SELECT * FROM stories WHERE id = ?', id);
}

export function canSeeStory({ db }: Core, viewer: string, id: string): boolean {
  const sql = `SELECT 1 FROM ${LIVE_STORIES} WHERE stories.id = :id AND authors.id = :author`;
  const author = db.get<{ author_id: string }>('SELECT author_id FROM stories WHERE id = ?', id)?.author_id;
  return author !== undefined && db.get(sql, { me: viewer, now: now(), id, author }) !== undefined;
}
