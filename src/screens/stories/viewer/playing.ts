import type { StoryOverlay } from '#/contract/overlays';
import type { StoryItem } from '#/contract/stories';

const DAY_S = 86_400;
const PHOTO_MS = 5_000;
const VOICE_STORY_MS = 15_000;
const AFTER_SOUND_MS = 600;
const LONGEST_MS = 60_000;
const SHORTEST_REST_MS = 50;

export type StoryMediaKind = StoryItem['kind'];

/** Unknown kinds, too, are shown as a picture. */
export function kindOf({ kind }: StoryItem): StoryMediaKind {
  return kind === 'video' || kind === 'audio' ? kind : 'image';
}

/** What a highlight holds stays; a story goes after its day. */
export function visibleItems(items: StoryItem[], isHighlight: boolean, now: number): StoryItem[] {
  if (isHighlight) return items;
  return items.filter(({ created_at }) => !created_at || now / 1000 - created_at < DAY_S);
}

/**
 * Where the viewer stands among those that are still visible, when it was at `at` of all: at that item, else at
 * the one after it. -1 when none is left.
 */
export function placeAmong(visible: StoryItem[], items: StoryItem[], at: number): number {
  const ahead = new Set(items.slice(at));
  return visible.findIndex((item) => ahead.has(item));
}

/** How long a photo or voice story stays on show: until its sound has been heard. A video's own length counts. */
export function lengthOf(item: StoryItem): number {
  const least = kindOf(item) === 'audio' ? VOICE_STORY_MS : PHOTO_MS;
  return Math.min(LONGEST_MS, Math.max(least, soundMs(item)));
}

function soundMs({ overlays }: StoryItem): number {
  for (const layer of overlays ?? []) {
    if (layer.type === 'voice')
      return (layer.duration_s ? layer.duration_s * 1000 : (layer.durationMs ?? 0)) + AFTER_SOUND_MS;
    if (layer.type === 'share' && layer.kind === 'voice')
      return (layer.duration_s || 0) * 1000 + AFTER_SOUND_MS;
  }
  return 0;
}

/** How long the rest of an item takes that has been played to this part. */
export function restOf(length: number, played: number): number {
  return Math.max(SHORTEST_REST_MS, length * (1 - played));
}

export interface StoryLayers {
  /** Beneath the places that are tapped to move on. */
  still: StoryOverlay[];
  /** Above them: what is tapped itself, and all that its author laid over it. */
  live: StoryOverlay[];
  caption: string;
}

export function layersOf({ overlays, caption }: StoryItem): StoryLayers {
  const layers = (overlays ?? []).filter(({ type }) => type !== 'crop');
  const shared = new Set(
    layers.map((layer) => (layer.type === 'share' && layer.kind === 'voice' ? layer.audio_id : null)),
  );
  const isTold = layers.every(({ type }) => type === 'share');
  // The card of a shared voice plays it already.
  const shown = layers.filter(
    (layer) => !(layer.type === 'voice' && layer.media_id && shared.has(layer.media_id)),
  );
  const first = shown.findIndex(({ type }) => type === 'voice' || type === 'share');
  // A drawing lies beneath all others.
  const isLive = ({ type }: StoryOverlay, at: number) => first >= 0 && at >= first && type !== 'draw';
  return {
    still: shown.filter((layer, at) => !isLive(layer, at)),
    live: shown.filter(isLive),
    caption: isTold ? caption : '',
  };
}

// The system's own formatter takes long to begin with, just when the first picture is to be drawn.
const MONTHS = 'January February March April May June July August September October November December'.split(
  ' ',
);

/** "March 5"; "" without a time. */
export function dateText(seconds: number): string {
  if (!seconds) return '';
  const date = new Date(seconds * 1000);
  return `${MONTHS[date.getMonth()]} ${date.getDate()}`;
}
