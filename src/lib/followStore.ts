import { useSyncExternalStore } from 'react';
import { askedNow } from './asked';
import { insist } from './insist';
import { createBus } from './store';
import { withNews } from './withNews';

/** How the signed-in account stands to somebody. Who is private is `asked` first. */
export type Tie = 'none' | 'asked' | 'follows';

interface Known {
  tie: Tie;
  /** When it was asked for or settled; Infinity while a press is on its way. */
  since: number;
  /** How the server has it after that press; the next one waits for it. */
  sent?: Promise<Tie>;
}

/** By user id. Whatever has a follow button shows what stands here. */
const known = new Map<string, Known>();
const shown = createBus();
const settled = createBus();
/** Replies to earlier requests belong to another account. */
let accountSince = 0;

/** `asked`: when the request for this went out, perhaps by another account. */
export function setFollowingFor(userId: string, following: boolean, asked = Infinity): void {
  if (asked >= accountSince) settle(userId, tieOf(following));
}

/**
 * Shows a press on a follow button at once and sends it. False when it was the last one and came to nothing. What the
 * server doesn't answer is sent again, unless `tries` says otherwise.
 */
export async function pressFollow(
  userId: string,
  tie: Tie,
  send: () => Promise<{ following?: boolean; requested?: boolean }>,
  tries?: number,
): Promise<boolean> {
  const isLast = () => known.get(userId) === pressed;
  const deliver = (before: Tie) =>
    insist(send, isLast, tries).then(
      ({ following, requested }) => (following === undefined ? tie : tieOf(following, requested)),
      () => before,
    );
  const held = known.get(userId);
  const sent = held?.sent?.then(deliver) ?? deliver(held?.tie ?? tieOf(tie === 'none'));
  const pressed: Known = { tie, since: Infinity, sent };
  known.set(userId, pressed);
  shown.emit();
  const stands = await sent;
  if (!isLast()) return true;
  settle(userId, stands);
  return (stands === 'none') === (tie === 'none');
}

/** Takes over what fresh posts, profiles and lists say, `asked` right before they were asked for. It is no press. */
export function noteFollowing(
  people: Iterable<[userId: string, following: boolean, requested?: boolean]>,
  asked: number,
): void {
  if (asked < accountSince) return;
  for (const [userId, following, requested] of people) {
    const held = known.get(userId);
    // Posts don't tell who was asked.
    const tie = tieOf(following, requested ?? held?.tie === 'asked');
    if ((held?.since ?? 0) <= asked) known.set(userId, { tie, since: asked });
  }
  shown.emit();
}

/** The newest state of one account's follow button; `initial` as long as nothing else is known. */
export function useTie(userId: string, initial?: boolean | null): Tie {
  const read = () => tieNow(userId, initial);
  return useSyncExternalStore(shown.on, read, read);
}

export const useFollowing = (userId: string, initial: boolean | null | undefined) =>
  useTie(userId, initial) === 'follows';

export const followingNow = (userId: string, initial?: boolean | null) =>
  tieNow(userId, initial) === 'follows';

/** Somebody's record with the newest state of their follow button. */
export function withTie<Person extends { user_id: string; is_following: boolean; requested: boolean }>(
  person: Person,
): Person {
  const tie = known.get(person.user_id)?.tie ?? tieOf(person.is_following, person.requested);
  const button = { is_following: tie === 'follows', requested: tie === 'asked' };
  return withNews<object>(person, button) as Person;
}

/** For those who show `withTie`. */
export const onTies = shown.on;

/** Ids of the people whom the server has told of, at most so many: the latest ones. */
export function latestPeople(most: number): string[] {
  // A press that waits for its answer has no time yet.
  const at = ({ since }: Known) => Math.min(since, Number.MAX_SAFE_INTEGER);
  const all = [...known].sort(([, one], [, other]) => at(other) - at(one));
  return all.slice(0, most).map(([userId]) => userId);
}

/** Hears of presses alone, once the server has answered. */
export const onFollowChange = settled.on;

/** Another account is in use now: forgets whom the one before follows. */
export function resetFollowing(): void {
  accountSince = askedNow();
  known.clear();
}

function tieNow(userId: string, initial?: boolean | null): Tie {
  return known.get(userId)?.tie ?? tieOf(Boolean(initial));
}

function settle(userId: string, tie: Tie): void {
  known.set(userId, { tie, since: askedNow() });
  shown.emit();
  settled.emit();
}

function tieOf(following: boolean, requested = false): Tie {
  return following ? 'follows' : requested ? 'asked' : 'none';
}
