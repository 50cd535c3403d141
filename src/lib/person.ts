import type { UserSummary } from '#/contract/user';

/** What the opener of a page knows of somebody; always the username. */
export type Person = Pick<UserSummary, 'username'> & Partial<UserSummary>;

/** Names change hands: they decide only where somebody is known by nothing else. */
export function isSame(one: Person, other: Person): boolean {
  return one.user_id && other.user_id ? one.user_id === other.user_id : one.username === other.username;
}
