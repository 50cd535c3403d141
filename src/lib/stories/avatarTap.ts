import { getRing } from './storyRingCache';

/** Where a tapped avatar stands; the story viewer grows out of it. */
export interface StoryOriginRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

type AvatarTap = (
  username: string,
  userId: string,
  /** Opens the profile. */
  fallback: ((username: string) => void) | undefined,
  rect: StoryOriginRect | null,
) => void;

let handler: AvatarTap | null = null;

/** The shell's: it knows whether a tap opens somebody's stories or their profile. */
export function setAvatarTapHandler(next: AvatarTap | null): void {
  handler = next;
}

export const tapAvatar: AvatarTap = (username, userId, fallback, rect) => {
  if (!username) return;
  if (handler) handler(username, userId, fallback, rect);
  else fallback?.(username);
};

export function hasRing(token: string | null | undefined, userId: string): boolean {
  return Boolean(userId) && getRing(token, userId)?.has_story === true;
}
