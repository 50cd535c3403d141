import type { MomentEdit, StoredPiece } from '#/contract/overlays';
import { MOMENT_VIDEO_SECS, type MediaPick } from '#/lib/pictures/pickImage';
import { captionTags, MAX_TAGS, mergeTags, normalizeTag } from '#/shared/captionTags';

export const MAX_CAPTION = 400;
const MB = 1024 * 1024;
const MAX_MB = { video: 500, image: 40 };

export interface TagEntry {
  extra: readonly string[];
  draft: string;
}

/** Why a file can't be taken; null when it can. */
export function refusal({ asset, kind }: MediaPick): { title: string; text: string } | null {
  const seconds = Math.round((asset.duration ?? 0) / 1000);
  const size = (asset.fileSize ?? 0) / MB;
  if (kind === 'video' && seconds > MOMENT_VIDEO_SECS) {
    const text = `The limit is ${minutes(MOMENT_VIDEO_SECS)} — yours is ${minutes(seconds)}`;
    return { title: 'Video is too long', text };
  }
  if (size <= MAX_MB[kind]) return null;
  return {
    title: kind === 'video' ? 'Video is too big' : 'Photo is too big',
    text: `The limit is ${MAX_MB[kind]} MB — yours is ${Math.round(size)} MB`,
  };
}

/** Adds a typed word to the tags, when it is one and there is room. */
export function addTag(caption: string, extra: readonly string[], word: string): readonly string[] {
  const tag = normalizeTag(word);
  if (tag === null || extra.includes(tag) || mergeTags(caption, extra).length >= MAX_TAGS) return extra;
  return [...extra, tag];
}

/** The tag field holds `text` now: every comma or blank has finished a word. */
export function typeTags(caption: string, extra: readonly string[], text: string): TagEntry {
  const words = text.split(/[,\s]+/);
  const draft = words.pop()!.replace(/^#+/, '');
  return { extra: words.reduce((tags, word) => addTag(caption, tags, word), extra), draft };
}

/** The tags that go out beside the caption, with the word that is still in the field. */
export function tagsToSend(caption: string, { extra, draft }: TagEntry): string[] {
  const written = captionTags(caption);
  return mergeTags(caption, [...extra, draft]).filter((tag) => !written.includes(tag));
}

/** What was done to the media; `cut` and `silent` are a video's. */
export function editToSend(
  look: MomentEdit | null,
  { cut, silent, duration }: { cut: StoredPiece[] | null; silent: boolean; duration: number },
): MomentEdit | null {
  if (!cut && !silent) return look;
  const segments: StoredPiece[] = cut ?? [[0, duration || 3600]];
  return { ...look, video: silent ? { segments, mute: true } : { segments } };
}

/** Whole minutes, not wrapped into hours, and seconds. */
export function minutes(seconds: number): string {
  return `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`;
}
