/** The animated rings that somebody earned by inviting friends. */
export interface RingsState {
  rings: RingEntry[];
  /** The ring worn. */
  equipped: string | null;
  /** The invite code. */
  code: string;
  active_invites: number;
  /** Friends who joined but haven't started yet. */
  pending_invites: number;
  /** null once every ring is unlocked. */
  next: { need: number; name: string } | null;
}

export interface RingEntry {
  id: string;
  name: string;
  /** Active invites that unlock it. */
  need: number;
  unlocked: boolean;
}

export interface RingCalls {
  '/rings': { body: object; reply: RingsState };
  /** null takes the ring off. */
  '/rings/equip': { body: { ring: string | null }; reply: RingsState };
}
