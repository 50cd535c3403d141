import { useSyncExternalStore } from 'react';
import { createBus } from './store';

/** Whom the signed-in account follows, as far as somebody pressed a button in this run. */
const known = new Map<string, boolean>();
const shown = createBus();
const changed = createBus<[username: string, following: boolean]>();

export function setFollowingFor(username: string, following: boolean): void {
  known.set(username, following);
  shown.emit();
  changed.emit(username, following);
}

/** The newest state of one account's follow button; `initial` until somebody changes it. */
export function useFollowing(username: string, initial: boolean | null | undefined): boolean {
  const read = () => known.get(username) ?? Boolean(initial);
  return useSyncExternalStore(shown.on, read, read);
}

export const onFollowChange = changed.on;

/** For another account: what the one before pressed says nothing about it. */
export function resetFollowing(): void {
  known.clear();
}
