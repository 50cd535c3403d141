import { newClientId } from '../clientId';
import { newSending, type Sending } from './publication';

/** One note, over all its tries. */
export interface SharedNote {
  id: string;
  /** The same for the same note. */
  says: string;
  /** It is to take the place of another one. */
  isUpdate: boolean;
  sending: Sending;
}

export function newSharedNote(says: string, isUpdate: boolean): SharedNote {
  const id = newClientId();
  return { id, says, isUpdate, sending: newSending(id) };
}

/** What an account has shared, also from composers that have closed. */
interface SharedNotes {
  /** Since a note arrived. Nothing may take the place of the last one. */
  underWay: readonly SharedNote[];
  /** The id of the last one that arrived: the list may still show the note before it. */
  lastSaved?: string;
}

const accounts = new Map<string, SharedNotes>();

export function sharedNotes(token: string): SharedNotes {
  const known = accounts.get(token) ?? { underWay: [] };
  accounts.set(token, known);
  return known;
}

/** The session is over: what isn't on its way to the server yet stays here. */
export function forgetNotes(token: string): void {
  sharedNotes(token).underWay = [];
  accounts.delete(token);
}
