import { useSyncExternalStore } from 'react';
import { createBus } from './store';

/** Whom the signed-in account follows, as far as somebody pressed a button in this run. */
const known = new Map<string, boolean>();
const shown = createBus();
/** Goes up with each switch of accounts. */
let account = 0;
const changed = createBus<[username: string, following: boolean]>();

export function setFollowingFor(username: string, following: boolean): void {
  known.set(username, following);
  shown.emit();
  changed.emit(username, following);
}

/** Shows it at once. The answer takes it back, unless another account is in use by then. */
export function tryFollowing(username: string, following: boolean): () => void {
  const mine = account;
  setFollowingFor(username, following);
  return () => {
    if (mine === account) setFollowingFor(username, !following);
  };
}

/** The newest state of one account's follow button; `initial` until somebody changes it. */
export function useFollowing(username: string, initial: boolean | null | undefined): boolean {
  const read = () => known.get(username) ?? Boolean(initial);
  return useSyncExternalStore(shown.on, read, read);
}

export const onFollowChange = changed.on;

/** For another account: what the one before pressed says nothing about it. */
export function resetFollowing(): void {
  account += 1;
  known.clear();
}
