import type { StoryOverlay } from '#/contract/overlays';
import { gifSource } from '#/shared/gifService';
import * as check from './check';
import type { ContentItem } from './content';
import { refuse } from './refusal';

type Fields = Record<string, unknown>;
type Length = Parameters<typeof check.record>[2];

const LAYERS_MOST = 200;
const STROKES_MOST = 5_000;
const POINTS_MOST = 100_000;
const MEASURED = { most: Infinity };

const PLACE = ['scale', 'x', 'y', 'rotate'];
const NUMBERS = ['ar', 'duration_s', 'aspect', 'w', 'h'];
const TEXTS = [
  ...['text', 'color', 'font', 'bg', 'emoji', 'url', 'media_id'],
  ...['username', 'name', 'avatar_kind', 'avatar_ref'],
  ...['kind', 'post_id', 'caption', 'audio_id', 'media_kind', 'poster_id'],
];

/**
 * What lies over a photo or video, kept as it was sent. Everybody's phone draws it, and one field of another
 * kind than it expects would take the whole page down. How long it may be, the caller checks.
 */
export function readLayers(value: unknown, what: string): Fields[] {
  check.depth(value, what);
  return layersIn(value, what);
}

function layersIn(value: unknown, what: string): Fields[] {
  return check.list(value, what, (each) => layer(check.record(each, what, MEASURED), what), {
    most: LAYERS_MOST,
  });
}

/** How a photo or video is framed, and what lies over it. */
export function readEdit(value: unknown, what: string, length?: Length): Fields {
  const sent = check.record(value, what, length);
  check.optionalNumber(sent.aspect, what);
  if (sent.crop !== undefined && sent.crop !== null) place(check.record(sent.crop, what), what);
  layersIn(sent.overlays, what);
  return sent;
}

/** Moments have no cards of other posts, as nothing keeps such cards up to date with their posts. */
export function withoutCards<Edit extends { overlays?: unknown }>(edit: Edit): Edit {
  const { overlays } = edit;
  if (!Array.isArray(overlays)) return edit;
  return { ...edit, overlays: overlays.filter((each: { type?: unknown }) => each.type !== 'share') };
}

/** The words and recordings among layers that are stored. */
export function saidIn(
  layers: StoryOverlay[] | null | undefined,
): Required<Pick<ContentItem, 'text' | 'more_media'>> {
  const all = layers ?? [];
  return {
    text: all.flatMap((each) => (each.type === 'text' ? [each.text] : [])).join('\n'),
    more_media: all.flatMap((each) => (each.type === 'voice' ? (each.media_id ?? []) : [])),
  };
}

function layer(sent: Fields, what: string): Fields {
  const type = check.text(sent.type, what);
  place(sent, what);
  for (const name of NUMBERS) check.optionalNumber(sent[name], what);
  for (const name of TEXTS) check.optionalText(sent[name], what);
  // `uri` is a file on the author's phone. Other phones would play whatever address stands there.
  if (type === 'voice') for (const own of ['uri', 'durationMs']) delete sent[own];
  if (type === 'gif') {
    sent.url =
      gifSource(check.text(sent.url, what)) ?? refuse(400, `${what} can only show GIFs of the GIF service`);
  }
  if (type === 'text' && sent.align) check.oneOf(sent.align, ['left', 'center', 'right'], what);
  if (type === 'draw') check.list(sent.strokes, what, stroke, { most: STROKES_MOST });
  // What the shared post looks like, the post itself says.
  if (type === 'share') delete sent.edit;
  return sent;
}

function stroke(value: unknown, what: string): void {
  const { pts, color, width } = check.record(value, what, MEASURED);
  check.optionalText(color, what);
  check.optionalNumber(width, what);
  check.list(pts, what, point, { most: POINTS_MOST });
}

function point(value: unknown, what: string): void {
  if (!Array.isArray(value) || value.length !== 2) refuse(400, `${what} could not be read`);
  for (const each of value) check.number(each, what);
}

function place(sent: Fields, what: string): void {
  for (const name of PLACE) if (sent[name] !== undefined) check.number(sent[name], what);
}
