import type { UserSummary } from '#/contract/user';

/** Somebody as well as the opener knows them; the username always. */
export type Person = Pick<UserSummary, 'username'> & Partial<UserSummary>;

/** Names change hands: they decide only where somebody is known by nothing else. */
export function isSame(one: Person, other: Person): boolean {
  return one.user_id && other.user_id ? one.user_id === other.user_id : one.username === other.username;
}
