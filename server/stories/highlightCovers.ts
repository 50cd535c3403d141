import type { StoryOverlay } from '#/contract/overlays';
import type { HighlightPicture, StoryItem } from '#/contract/stories';
import type { Core } from '../core';
import type { HighlightRow } from './highlightItems';
import { layersFor } from './view';

/** In bytes: a minute of drawing. Each look at a profile loads the covers of all its highlights. */
const LAYERS_MOST = 60_000;
export const COVERS_MOST = 6 * LAYERS_MOST;
/** What a photo's place alone takes. */
const FRAMING_MOST = 300;

interface CoverRow extends Pick<StoryItem, 'kind'> {
  overlays: string | null;
  is_long: number;
}

/**
 * A cover that was taken from a story shows what the story shows, and never the bare upload of one that was framed or
 * has something laid over it. `room` is how long its layers may be.
 */
export function coverFor(
  core: Core,
  viewer: string,
  row: HighlightRow,
  room = LAYERS_MOST,
): HighlightPicture {
  const { id, cover_media_id } = row;
  if (cover_media_id === null) return { cover_media_id };
  // The plus lets the story be found by its file: in order of time, all items might have to be read.
  const story = core.db.get<CoverRow>(
    `SELECT kind, octet_length(overlays) > :most AS is_long,
       CASE WHEN octet_length(overlays) <= :most THEN overlays END AS overlays
     FROM highlight_items WHERE highlight_id = :id AND kind <> 'audio'
       AND media_id IN (SELECT :cover UNION ALL SELECT id FROM media WHERE poster_id = :cover)
     ORDER BY +added_at, rowid LIMIT 1`,
    { id, cover: cover_media_id, most: Math.min(Math.max(room, FRAMING_MOST), LAYERS_MOST) },
  );
  if (story?.is_long) return { cover_media_id: null };
  const overlays = story ? layersFor(core, viewer, story.overlays) : null;
  if (!story || !overlays?.length) return { cover_media_id };
  return {
    cover_media_id: overlays.every(isUntouched) ? cover_media_id : null,
    cover: { kind: story.kind, media_id: cover_media_id, overlays },
  };
}

/** The entry of a photo or video that was left as it lay. */
function isUntouched(layer: StoryOverlay): boolean {
  return layer.type === 'crop' && (layer.scale || 1) === 1 && !layer.x && !layer.y && !layer.rotate;
}
