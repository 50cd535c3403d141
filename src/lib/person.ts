import type { UserSummary } from '#/contract/user';

/** What the opener of a page knows of somebody; always the username. */
export type Person = Pick<UserSummary, 'username'> & Partial<UserSummary>;

/** Names change hands: they decide only where somebody is known by nothing else. */
export function isSame(one: Person, other: Person): boolean {
  if (one.user_id && other.user_id) return one.user_id === other.user_id;
  // eslint-disable-next-line no-restricted-syntax -- the one place where nothing else may be known
  return one.username === other.username;
}
