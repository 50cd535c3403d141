import type { StoryItem } from '#/contract/stories';
import type { Core } from '../core';
import { newId, now } from '../ids';
import { refuse } from '../refusal';
import { refuseLate } from '../takenBack';
import { holdMedia, releaseMedia, shareMedia } from './uploads';
import { toItem, type StoryRow } from './view';

export interface HighlightRow {
  id: string;
  owner_id: string;
  name: string;
  cover_media_id: string | null;
  created_at: number;
  /** What its owner's phone calls it, over all its retries. */
  client_id: string | null;
}

type ItemRow = Parameters<typeof toItem>[2] & { story_id: string; is_up: number };

/** Whoever opens a highlight loads it whole. */
const ITEMS_MOST = 500;
/** In bytes, of all layers together. */
const LAYERS_MOST = 2_000_000;

export function highlightRow({ db }: Core, id: string): HighlightRow | undefined {
  return db.get<HighlightRow>('SELECT * FROM highlights WHERE id = ?', id);
}

/** How long the layers of each item are, without reading them. */
function sizesIn({ db }: Core, highlight: string): number[] {
  const rows = db.all<{ size: number }>(
    `SELECT coalesce(octet_length(overlays), 0) AS size FROM highlight_items
     WHERE highlight_id = ? ORDER BY added_at, rowid`,
    highlight,
  );
  return rows.map(({ size }) => size);
}

/** How many items are shown. An older highlight may hold more: the others come up as the first ones are taken out. */
function shownCount(core: Core, highlight: string): number {
  let [count, room] = [0, LAYERS_MOST];
  for (const size of sizesIn(core, highlight)) {
    room -= size;
    if (count === ITEMS_MOST || (count > 0 && room < 0)) break;
    count += 1;
  }
  return count;
}

/** In the order in which they were added. */
export function highlightItems(core: Core, viewer: string, highlight: string): StoryItem[] {
  const rows = core.db.all<ItemRow>(
    `SELECT items.*,
       (SELECT count(*) FROM story_likes WHERE story_id = items.story_id) AS likes,
       EXISTS (SELECT 1 FROM story_likes WHERE story_id = items.story_id AND account_id = :me) AS liked,
       EXISTS (SELECT 1 FROM stories WHERE id = items.story_id) AS is_up,
       coalesce((SELECT comments_off FROM stories WHERE id = items.story_id), 1) AS comments_off,
       owner_id <> :me AND items.sensitivity > (SELECT sensitivity FROM accounts WHERE id = :me) AS blurred
     FROM highlight_items AS items JOIN highlights ON highlights.id = items.highlight_id
     WHERE highlight_id = :highlight ORDER BY added_at, items.rowid LIMIT :count`,
    { me: viewer, highlight, count: shownCount(core, highlight) },
  );
  return rows.map((row) => ({ ...toItem(core, viewer, row), story_id: row.is_up ? row.story_id : '' }));
}

/** Answers whether that changed anything: a highlight has each story once. */
export function putInto(core: Core, highlight: string, story: StoryRow): boolean {
  const { db } = core;
  const isThere = 'SELECT 1 FROM highlight_items WHERE highlight_id = ? AND story_id = ?';
  if (db.get(isThere, highlight, story.id)) return false;
  refuseTooLarge(core, highlight, story);
  const id = newId();
  db.run(
    `INSERT INTO highlight_items (id, highlight_id, story_id, kind, media_id, background, overlays, caption,
       sensitivity, created_at, added_at)
     SELECT ?, ?, id, kind, media_id, background, overlays, caption, sensitivity, created_at, ?
     FROM stories WHERE id = ?`,
    id,
    highlight,
    now(),
    story.id,
  );
  shareMedia(core, story.id, id);
  return true;
}

function refuseTooLarge(core: Core, highlight: string, { overlays }: StoryRow): void {
  const sizes = sizesIn(core, highlight);
  if (sizes.length === 0) return;
  const size = sizes.reduce((sum, each) => sum + each, Buffer.byteLength(overlays ?? ''));
  if (sizes.length >= ITEMS_MOST || size > LAYERS_MOST) {
    refuse(400, 'This highlight is full. Put your story into a new one.');
  }
}

/** The last item takes the highlight with it; a cover that came from the item gives way to the next one. */
export function takeOut(core: Core, row: HighlightRow, itemId: string): void {
  const { db } = core;
  const all = db.all<Pick<StoryItem, 'id' | 'kind' | 'media_id'>>(
    'SELECT id, kind, media_id FROM highlight_items WHERE highlight_id = ? ORDER BY added_at, rowid',
    row.id,
  );
  const item = all.find(({ id }) => id === itemId);
  if (!item) return;
  const wasCover = row.cover_media_id === pictureOf(core, item);
  db.run('DELETE FROM highlight_items WHERE id = ?', itemId);
  const left = all.filter((each) => each !== item);
  if (left.length === 0) removeHighlight(core, row);
  else if (wasCover) setCover(core, row.id, firstPicture(core, left));
  releaseMedia(core, itemId);
  tellHighlights(core, row.owner_id);
}

export function removeHighlight(core: Core, { id, owner_id, client_id }: HighlightRow): void {
  const items = core.db.all<{ id: string }>('SELECT id FROM highlight_items WHERE highlight_id = ?', id);
  core.db.run('DELETE FROM highlights WHERE id = ?', id);
  // Another copy of the request that made it may still be on the way.
  refuseLate(core, owner_id, client_id);
  for (const holder of [id, ...items.map((item) => item.id)]) releaseMedia(core, holder);
}

export function setCover(core: Core, highlight: string, cover: string | null): void {
  if (highlightRow(core, highlight)?.cover_media_id === cover) return;
  releaseMedia(core, highlight);
  if (cover !== null) holdMedia(core, highlight, [cover]);
  core.db.run('UPDATE highlights SET cover_media_id = ? WHERE id = ?', cover, highlight);
}

export function firstPicture(core: Core, items: Pick<StoryItem, 'kind' | 'media_id'>[]): string | null {
  for (const item of items) {
    const picture = pictureOf(core, item);
    if (picture !== null) return picture;
  }
  return null;
}

/** Whoever has the highlights on show loads them anew. */
export function tellHighlights({ db, emit }: Core, owner: string): void {
  const rows = db.all<{ id: string }>('SELECT follower_id AS id FROM follows WHERE followed_id = ?', owner);
  emit([owner, ...rows.map(({ id }) => id)], { type: 'highlights', owner_id: owner });
}

function pictureOf({ media }: Core, { kind, media_id }: Pick<StoryItem, 'kind' | 'media_id'>): string | null {
  if (kind === 'image') return media_id;
  return kind === 'video' ? (media.byId(media_id)?.poster_id ?? null) : null;
}
