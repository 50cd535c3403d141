import { AuthClient, looksExpired } from '#/authClient';
import { SERVER_URL } from '#/config';
import { pause } from '#/lib/pause';
import { clearSession, loadAccounts } from '#/sessionStore';
import { noteBarred } from './barred';
import { forgetCurrent } from './forget';
import { currentSession, putInForce } from './state';

const SECOND_LOOK_MS = 900;

/** Sessions that a switch or a log-out is dealing with; sometimes both are, with the same one. */
const inOtherHands = new Set<{ token: string }>();
let isChecking = false;

export function authClient(): AuthClient {
  return new AuthClient(SERVER_URL);
}

/** One answer is not enough to sign anybody out: the server is asked again after a moment. */
export async function reallyExpired(token: string): Promise<boolean> {
  await pause(SECOND_LOOK_MS);
  return authClient()
    .session(token)
    .then(() => false, looksExpired);
}

/** Until the returned function is called, nobody else signs this session out. */
export function keepFromExpiry(token: string): () => void {
  const hand = { token };
  inOtherHands.add(hand);
  return () => void inOtherHands.delete(hand);
}

export function isInOtherHands(token: string): boolean {
  return [...inOtherHands].some((hand) => hand.token === token);
}

/** Called whenever a request was refused for want of a session, often many times at once. */
export function checkExpiry(): void {
  const session = currentSession();
  if (isChecking || !session || isInOtherHands(session.token)) return;
  isChecking = true;
  void signOutIfExpired(session.token).finally(() => (isChecking = false));
}

/** The account stays on the phone's list: a tap on it offers to log in again. */
export async function signOutIfExpired(token: string): Promise<void> {
  if (!(await reallyExpired(token))) return;
  const accounts = await loadAccounts();
  if (isInOtherHands(token)) return;
  const ended = currentSession();
  if (ended?.token !== token) return;
  // An account that was logged out in another tab is off the list, and nothing of it is to be sent later. One that has
  // signed in anew there is on it with another session, and the next start opens that.
  const listed = accounts.find(({ user }) => user.user_id === ended.user.user_id);
  if (!listed || listed.token === token) noteBarred(ended.user.user_id, null);
  putInForce(null);
  await Promise.all([clearSession(ended), forgetCurrent(ended, Boolean(listed))]);
}
