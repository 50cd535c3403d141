import { useState, useSyncExternalStore } from 'react';
import type { UserSummary } from '#/contract/user';
import { askedNow } from './asked';
import { createBus } from './store';

const told = createBus<[person: UserSummary]>();
const latest = new Map<string, { person: UserSummary; at: number }>();

/** Somebody has another name, picture or ring: whatever shows them takes it over. */
export const onNewLook = told.on;

/** `asked`: when the server was asked for it; what it has told since is newer. */
export function tellNewLook(person: UserSummary, asked = askedNow()): void {
  if ((latest.get(person.user_id)?.at ?? 0) > asked) return;
  latest.set(person.user_id, { person, at: asked });
  told.emit(person);
}

/** Somebody on show for a while, as they look by now: what opened them holds them as they were then. */
export function useNewLook<P extends Partial<UserSummary> | null>(person: P): P {
  const [opened, setOpened] = useState(() => ({ person, at: askedNow() }));
  const held = opened.person === person ? opened : { person, at: askedNow() };
  if (held !== opened) setOpened(held);
  const news = useSyncExternalStore(told.on, () => {
    const known = latest.get(person?.user_id ?? '');
    return known && known.at > held.at ? known.person : null;
  });
  return news ? { ...person, ...news } : person;
}

/** People whose looks have changed since `asked`: the reply to what was asked for then may have the old ones. */
export function looksSince(asked: number): UserSummary[] {
  return [...latest.values()].filter(({ at }) => at > asked).map(({ person }) => person);
}
