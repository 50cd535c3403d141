import { askedNow } from '#/lib/asked';
import type { Peer } from '#/lib/chat/convo';
import { setFollowingFor } from '#/lib/followStore';
import { NoAnswer } from '#/lib/insist';
import { allowPostsOf, dropPostsOf } from '#/lib/posts/marks';
import { createBus } from '#/lib/store';
import { emitNewStoryEvent } from '#/lib/stories/storyBuses';
import { social } from '#/social';

const blocked = createBus<[userId: string]>();
/** Tells who was blocked, for lists of people that still have them. */
export const onBlocked = blocked.on;

const changed = createBus();
/** Somebody was blocked or no longer is, here or on another phone. */
export const onBlocksChanged = changed.on;

/** Ends all ties with somebody. Their posts leave every list at once; fails with what the server says. */
export async function blockPerson(token: string, person: Peer): Promise<void> {
  const asked = askedNow();
  await send(token, person, true);
  blockHolds(person.user_id, asked);
}

/** Their posts come back with the next page or reload of each list; fails with what the server says. */
export async function unblockPerson(token: string, person: Peer): Promise<void> {
  const asked = askedNow();
  await send(token, person, false);
  blockEnded(person.user_id, asked);
}

/** When the user last ended each block: what was asked for before that is older. */
const endedAt = new Map<string, number>();

/** Somebody is blocked now. `asked`: right before the server was asked for it, or told of it. */
export function blockHolds(userId: string, asked: number): void {
  if ((endedAt.get(userId) ?? 0) > asked) return;
  dropPostsOf(userId, asked);
  setFollowingFor(userId, false, asked);
  blocked.emit(userId);
  changed.emit();
  emitNewStoryEvent();
}

export function blockEnded(userId: string, asked: number): void {
  endedAt.set(userId, Math.max(asked, endedAt.get(userId) ?? 0));
  allowPostsOf(userId, asked);
  changed.emit();
  emitNewStoryEvent();
}

/** When only the answer was lost, the block is as it was wanted. */
async function send(token: string, person: Peer, on: boolean): Promise<void> {
  try {
    await social.blockUser(token, person, on);
  } catch (error) {
    const profile = error instanceof NoAnswer ? await social.profile(token, person).catch(() => null) : null;
    if (!profile || profile.unavailable || profile.is_blocked !== on) throw error;
  }
}
