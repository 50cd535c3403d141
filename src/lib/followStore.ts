import { useSyncExternalStore } from 'react';
import { askedNow } from './asked';
import { insist } from './insist';
import { createBus } from './store';

interface Known {
  following: boolean;
  /** When it was pressed or asked for; Infinity until the server has answered a press. */
  since: number;
  /** How the server has it, while a press waits for its answer. */
  stands?: boolean;
}

/** Whom the signed-in account follows, by user id. */
const known = new Map<string, Known>();
const shown = createBus();
const changed = createBus<[userId: string, following: boolean]>();
/** Replies to earlier requests belong to another account. */
let accountSince = 0;

/** `asked`: when the request for this went out, perhaps by another account. */
export function setFollowingFor(userId: string, following: boolean, asked = Infinity): void {
  if (asked >= accountSince) press(userId, { following, since: askedNow() });
}

/**
 * Shows a press on a follow button at once and sends it. The reply decides, unless the button was pressed again or
 * another account is in use by then; null when there is none.
 */
export async function tryFollowing<Reply extends { following?: boolean }>(
  userId: string,
  following: boolean,
  send: () => Promise<Reply>,
): Promise<Reply | null> {
  const held = known.get(userId);
  const stood = held?.since === Infinity ? held.stands : undefined;
  const pressed = { following, since: Infinity, stands: stood ?? !following };
  press(userId, pressed);
  const reply = await insist(send, () => known.get(userId) === pressed).catch(() => null);
  const stands = reply ? (reply.following ?? following) : pressed.stands;
  const latest = known.get(userId);
  if (latest !== pressed) {
    if (reply && latest) latest.stands = stands;
    return reply;
  }
  if (stands === following) pressed.since = askedNow();
  else setFollowingFor(userId, stands);
  return reply;
}

/** Takes over what fresh profiles and lists say, `asked` right before they were asked for. It is no press. */
export function noteFollowing(people: Iterable<[userId: string, following: boolean]>, asked: number): void {
  if (asked < accountSince) return;
  for (const [userId, following] of people) {
    if ((known.get(userId)?.since ?? 0) <= asked) known.set(userId, { following, since: asked });
  }
  shown.emit();
}

/** The newest state of one account's follow button; `initial` as long as nothing else is known. */
export function useFollowing(userId: string, initial: boolean | null | undefined): boolean {
  const read = () => followingNow(userId, initial);
  return useSyncExternalStore(shown.on, read, read);
}

export function followingNow(userId: string, initial?: boolean | null): boolean {
  return known.get(userId)?.following ?? Boolean(initial);
}

/** Ids of the people whom the server has told of, at most so many: the latest ones. */
export function latestPeople(most: number): string[] {
  // A press that waits for its answer has no time yet.
  const at = ({ since }: Known) => Math.min(since, Number.MAX_SAFE_INTEGER);
  const all = [...known].sort(([, one], [, other]) => at(other) - at(one));
  return all.slice(0, most).map(([userId]) => userId);
}

/** Hears of presses alone. */
export const onFollowChange = changed.on;

/** Another account is in use now: forgets whom the one before follows. */
export function resetFollowing(): void {
  accountSince = askedNow();
  known.clear();
}

function press(userId: string, pressed: Known): void {
  known.set(userId, pressed);
  shown.emit();
  changed.emit(userId, pressed.following);
}
