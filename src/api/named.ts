import type { Named, NamedOrMe } from '#/contract/user';

/** Somebody as the screen knows them; a name alone where nothing else is known, as from a link. */
export type Whom = Named | string;

/** What a call says of a person, and nothing else of a longer record. */
export function named(whom: Whom): Named {
  const { username, user_id } = typeof whom === 'string' ? { username: whom, user_id: '' } : whom;
  return { username, ...(user_id && { user_id }) };
}

export const namedOrMe = (whom: Whom | null): NamedOrMe => (whom === null ? { username: null } : named(whom));
