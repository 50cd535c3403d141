import type { UserSummary } from '#/contract/user';

/** Somebody as well as the opener knows them; the username always. */
export type Person = Pick<UserSummary, 'username'> & Partial<UserSummary>;
