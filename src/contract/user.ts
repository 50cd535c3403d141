/** The compact person record in every list and row. */
export interface UserSummary {
  user_id: string;
  username: string;
  name: string;
  avatar_kind: 'photo' | 'builtin' | null;
  avatar_ref: string | null;
  ring: string | null;
}
