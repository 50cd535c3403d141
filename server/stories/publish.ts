import type { ShareLayer } from '#/contract/overlays';
import * as check from '../check';
import type { ContentItem } from '../content';
import type { Core } from '../core';
import { newId, now } from '../ids';
import { readLayers } from '../layers';
import { refuse } from '../refusal';
import { refuseTakenBack } from '../takenBack';
import { cardFor } from './cards';
import { holdMedia } from './uploads';
import { DAY, type StoryRow } from './view';

type Layer = Record<string, unknown>;

const POST_GONE = "That post isn't there any more";
const CAPTION_MOST = 2000;
/** In characters, for all layers together: some ten minutes of drawing. Everybody who may see the story loads them. */
const LAYERS_TEXT_MOST = 400_000;
/** Of all stories that somebody has up: followers load them together. */
const LIVE_TEXT_MOST = 10 * LAYERS_TEXT_MOST;

/** Puts a story up for a day, with its layers as they were sent. */
export function publishStory(core: Core, me: string, body: Record<string, unknown>): void {
  const client_id = check.optionalId(body.client_id, 'The id of the story');
  refuseTakenBack(core, me, client_id);
  const isKnown = 'SELECT 1 FROM stories WHERE author_id = ? AND client_id = ?';
  if (core.db.get(isKnown, me, client_id)) return;
  const kind = check.oneOf(body.kind, ['image', 'video', 'audio'], 'The kind of story');
  const layers = readLayers(body.overlays, 'The layers').map((layer) => {
    if (layer.type !== 'share') return layer;
    sharedPost(core, me, layer);
    return { ...cardFor(core, me, layer as unknown as ShareLayer) };
  });
  const overlays = layers.length > 0 ? JSON.stringify(layers) : null;
  if (overlays) refuseTooLarge(core, me, overlays.length);
  const { media_id, uploads } = mediaOf(core, me, kind, check.id(body.media_id, 'The media'), layers);
  const row: Omit<StoryRow, 'comments_off' | 'sensitivity'> = {
    id: newId(),
    author_id: me,
    kind,
    media_id,
    created_at: now(),
    background: check.optionalText(body.background, 'The background', { most: 40 }),
    overlays,
    overlays_length: overlays?.length ?? 0,
    caption: check.optionalText(body.caption, 'The caption', { most: CAPTION_MOST }) ?? '',
    client_id,
  };
  core.db.insert('stories', row);
  holdMedia(core, row.id, uploads);
  tellStory(core, me, 'story_new');
}

function refuseTooLarge({ db }: Core, me: string, length: number): void {
  if (length > LAYERS_TEXT_MOST) refuse(400, 'The layers take too much room');
  const live = db.get<{ length: number }>(
    'SELECT total(overlays_length) AS length FROM stories WHERE author_id = ? AND created_at > ?',
    me,
    now() - DAY,
  );
  if ((live?.length ?? 0) + length > LIVE_TEXT_MOST) {
    refuse(400, 'Your stories of the last day are full of drawings. Delete one of them first.');
  }
}

/** Tells the author's phones and the followers from whom their stories aren't hidden. */
export function tellStory({ db, emit }: Core, author: string, type: 'story_new' | 'story_removed'): void {
  const rows = db.all<{ id: string }>(
    `SELECT follower_id AS id FROM follows WHERE followed_id = :author
       AND follower_id NOT IN (SELECT hidden_id FROM story_hides WHERE owner_id = :author)`,
    { author },
  );
  emit([author, ...rows.map(({ id }) => id)], { type });
}

/** What the story shows, and which uploads are its own. */
function mediaOf(core: Core, me: string, kind: StoryRow['kind'], id: string, layers: Layer[]) {
  const { media } = core;
  const recordings = layers
    .filter((layer) => layer.type === 'voice' && layer.media_id !== undefined)
    .map((layer) => media.own(me, check.id(layer.media_id, 'The recording'), 'audio').id);
  const card = layers.find((layer) => layer.type === 'share');
  if (kind === 'audio' && card && !recordings.includes(id)) {
    // A shared post's media stays with the post.
    return { media_id: sharedPost(core, me, card).media_id ?? refuse(404, POST_GONE), uploads: recordings };
  }
  const file = media.own(me, id, kind);
  const poster = file.poster_id === null ? [] : [file.poster_id];
  return { media_id: file.id, uploads: [file.id, ...poster, ...recordings] };
}

/** The post of a card. Those of private accounts are refused: people who don't follow them would see an empty card. */
function sharedPost({ content, people }: Core, me: string, card: Layer): ContentItem {
  const family = content.of(check.oneOf(card.kind, ['voice', 'moment'], 'The shared post'));
  const id = check.id(card.post_id, 'The shared post');
  const post = family?.find(id) ?? refuse(404, POST_GONE);
  if (post.author_id !== me && people.byId(post.author_id)?.is_private === 1) {
    refuse(403, "Posts of private accounts can't be added to a story");
  }
  return family?.canSee(me, id) ? post : refuse(404, POST_GONE);
}
