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

/** Whom the signed-in account follows, by username. */
const known = new Map<string, Known>();
const shown = createBus();
const changed = createBus<[username: string, following: boolean]>();
/** Answers to what was asked for before belong to another account. */
let accountSince = 0;

/** `asked`: when the request went out whose answer this is. It may have been another account's. */
export function setFollowingFor(username: string, following: boolean, asked = Infinity): void {
  if (asked >= accountSince) press(username, { following, since: askedNow() });
}

/**
 * Shows it at once and sends it. The answer decides, unless the button was pressed again or another account is in use
 * by then; null when there is none.
 */
export async function tryFollowing<Reply extends { following?: boolean }>(
  username: string,
  following: boolean,
  send: () => Promise<Reply>,
): Promise<Reply | null> {
  const held = known.get(username);
  const stood = held?.since === Infinity ? held.stands : undefined;
  const pressed = { following, since: Infinity, stands: stood ?? !following };
  press(username, pressed);
  const reply = await insist(send, () => known.get(username) === pressed).catch(() => null);
  const stands = reply ? (reply.following ?? following) : pressed.stands;
  const latest = known.get(username);
  if (latest !== pressed) {
    if (reply && latest) latest.stands = stands;
    return reply;
  }
  if (stands === following) pressed.since = askedNow();
  else setFollowingFor(username, stands);
  return reply;
}

/** What fresh profiles and lists say, `asked` right before they were asked for. Nobody pressed anything. */
export function noteFollowing(people: Iterable<[username: string, following: boolean]>, asked: number): void {
  if (asked < accountSince) return;
  for (const [username, following] of people) {
    if ((known.get(username)?.since ?? 0) <= asked) known.set(username, { following, since: asked });
  }
  shown.emit();
}

/** Whoever follows somebody goes on following them under another username. */
export function renameFollowed(was: string, username: string): void {
  const held = known.get(was);
  known.delete(was);
  if (held) known.set(username, held);
  shown.emit();
}

/** The newest state of one account's follow button; `initial` as long as nothing else is known. */
export function useFollowing(username: string, initial: boolean | null | undefined): boolean {
  const read = () => followingNow(username, initial);
  return useSyncExternalStore(shown.on, read, read);
}

export function followingNow(username: string, initial?: boolean | null): boolean {
  return known.get(username)?.following ?? Boolean(initial);
}

/** Hears of presses alone. */
export const onFollowChange = changed.on;

/** For another account: whom the one before follows says nothing about it. */
export function resetFollowing(): void {
  accountSince = askedNow();
  known.clear();
}

function press(username: string, pressed: Known): void {
  known.set(username, pressed);
  shown.emit();
  changed.emit(username, pressed.following);
}
