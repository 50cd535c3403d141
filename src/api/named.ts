import type { Named, NamedOrMe } from '#/contract/user';

/** What a call says of a person, and nothing else of a longer record. */
export function named({ username, user_id }: Named): Named {
  return { username, ...(user_id && { user_id }) };
}

export const namedOrMe = (whom: Named | null): NamedOrMe =>
  whom === null ? { username: null } : named(whom);
