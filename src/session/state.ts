import type { SessionUser } from '#/contract/auth';
import { createStore } from '#/lib/store';
import type { SavedAccount, Session } from '#/sessionStore';
import { enterSession } from './enter';

export interface AccountsState {
  /** The stored session hasn't been read yet. */
  booting: boolean;
  /** Whose app it is now; null shows the sign-in pages. */
  session: Session | null;
  /** All who are signed in on this phone, the latest first; null until they have been read. */
  accounts: SavedAccount[] | null;
  /** Goes up when the pictures' addresses change under the shell, which is then built anew. */
  mediaKeyEpoch: number;
  /** The sign-in pages lie over the app to add an account. */
  addingAccount: boolean;
}

export const accountsState = createStore<AccountsState>({
  booting: true,
  session: null,
  accounts: null,
  mediaKeyEpoch: 0,
  addingAccount: false,
});

export function change(part: Partial<AccountsState>): void {
  accountsState.set((state) => ({ ...state, ...part }));
}

export function currentSession(): Session | null {
  return accountsState.get().session;
}

/** Replies belong to the session that asked for them; another may have come since. */
export function isInForce(token: string): boolean {
  return currentSession()?.token === token;
}

/**
 * Takes over what the server says of the account in force. Whatever was changed on this phone since it was asked is
 * newer: `known` is the account as it was then. Answers the session that counts now.
 */
export function renewUser({ token, user: known }: Session, user: SessionUser): Session | null {
  const session = currentSession();
  if (session?.token !== token || JSON.stringify(session.user) !== JSON.stringify(known)) return session;
  putInForce({ token, user });
  return currentSession();
}

export function putInForce(session: Session | null): void {
  enterSession(session);
  // At a start the server mostly answers what the phone knew: no screen need draw again for that.
  if (JSON.stringify(session) === JSON.stringify(currentSession())) return;
  change(session ? { session } : { session, addingAccount: false });
}
