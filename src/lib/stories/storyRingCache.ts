import type { StoryRingStatus } from '#/contract/stories';
import { accountTag } from '../accountTag';
import { createBus } from '../store';

export type { StoryRingStatus };

type Token = string | null | undefined;

/** Who has a story, as each account on this phone knows it. Kept until the app ends. */
const rings = new Map<string, StoryRingStatus>();
const changed = createBus();

export const onRingCache = changed.on;

export function getRing(token: Token, userId: string): StoryRingStatus | undefined {
  return rings.get(keyOf(token, userId));
}

/** Takes in what the server says; those it says nothing about keep what is known. */
export function setRings(token: Token, statuses: Record<string, StoryRingStatus | null | undefined>): void {
  let news = false;
  for (const [userId, status] of Object.entries(statuses)) {
    if (!status) continue;
    const next = { has_story: Boolean(status.has_story), seen: Boolean(status.seen) };
    const known = getRing(token, userId);
    if (known?.has_story === next.has_story && known.seen === next.seen) continue;
    rings.set(keyOf(token, userId), next);
    news = true;
  }
  if (news) changed.emit();
}

/** What is known of these people. */
export function snapshot(token: Token, userIds: readonly string[]): Map<string, StoryRingStatus> {
  const known = new Map<string, StoryRingStatus>();
  for (const userId of userIds) {
    const status = getRing(token, userId);
    if (status) known.set(userId, status);
  }
  return known;
}

function keyOf(token: Token, userId: string): string {
  return `${accountTag(token)}|${userId}`;
}
