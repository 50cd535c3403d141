import type { Peer } from '../chat/convo';
import { getRing } from './storyRingCache';

/** Where a tapped avatar stands; the story viewer grows out of it. */
export interface StoryOriginRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

type AvatarTap = (
  person: Peer,
  /** Opens the profile. */
  fallback: (() => void) | undefined,
  rect: StoryOriginRect | null,
) => void;

let handler: AvatarTap | null = null;

/** The shell's: it knows whether a tap opens somebody's stories or their profile. */
export function setAvatarTapHandler(next: AvatarTap | null): void {
  handler = next;
}

export const tapAvatar: AvatarTap = (person, fallback, rect) => {
  if (!person.username) return;
  if (handler) handler(person, fallback, rect);
  else fallback?.();
};

export function hasRing(token: string | null | undefined, userId: string): boolean {
  return Boolean(userId) && getRing(token, userId)?.has_story === true;
}
