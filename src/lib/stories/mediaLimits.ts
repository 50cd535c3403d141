/**
 * Holds the size and length limits of story media and turns a breach into a message for the user.
 * The messages are built from the same constants as the checks, so changing a limit changes its
 * text too.
 */
const MB = 1_048_576;

export const STORY_PHOTO_MAX_BYTES = 30 * MB;
export const STORY_VIDEO_MAX_BYTES = 250 * MB;
export const STORY_VIDEO_MAX_SECONDS = 60;
export const STORY_VOICE_MAX_BYTES = 50 * MB;
export const STORY_VOICE_MAX_SECONDS = 120;

interface Measures {
  /** Bytes. */
  fileSize?: number | null;
  durationMs?: number | null;
}

/** Why a medium can't become a story; null when it can. What isn't known is let through. */
export function storyMediaLimitError(kind: string, { fileSize, durationMs }: Measures = {}): string | null {
  // An unknown size or length counts as 0, which exceeds no limit.
  const bytes = fileSize ?? 0;
  // Not rounded: 60,001 ms gives 60.001 and is over a limit of 60.
  const seconds = (durationMs ?? 0) / 1000;
  if (kind === 'video') {
    if (bytes > STORY_VIDEO_MAX_BYTES)
      return `That video is too large for a story (max ${STORY_VIDEO_MAX_BYTES / MB} MB).`;
    if (seconds > STORY_VIDEO_MAX_SECONDS)
      return `Story videos can be at most ${STORY_VIDEO_MAX_SECONDS} seconds long.`;
  }
  if (kind === 'image' && bytes > STORY_PHOTO_MAX_BYTES)
    return `That photo is too large for a story (max ${STORY_PHOTO_MAX_BYTES / MB} MB).`;
  if (kind === 'audio') {
    if (bytes > STORY_VOICE_MAX_BYTES)
      return `That voice note is too large (max ${STORY_VOICE_MAX_BYTES / MB} MB).`;
    if (seconds > STORY_VOICE_MAX_SECONDS)
      return `Voice notes on a story can be at most ${STORY_VOICE_MAX_SECONDS} seconds long.`;
  }
  // Kinds without a branch above end here, too.
  return null;
}
