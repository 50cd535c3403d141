/** The compact person record in every list and row. */
export interface UserSummary {
  user_id: string;
  username: string;
  name: string;
  avatar_kind: 'photo' | 'builtin' | null;
  avatar_ref: string | null;
  ring: string | null;
}

/** Whom a call means. Names change hands: with a `user_id` it is that account, whatever it is called by now. */
export interface Named {
  username: string;
  user_id?: string;
}

/** The same for calls in which null stands for the caller. */
export interface NamedOrMe {
  username: string | null;
  user_id?: string;
}
