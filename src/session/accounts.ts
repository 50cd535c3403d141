import { looksExpired } from '#/authClient';
import { leaveSessions } from '#/config';
import type { SessionReply } from '#/contract/auth';
import { Alert } from '#/lib/appAlert';
import { lastReports } from '#/lib/lastReports';
import { inherit, isOver } from '#/lib/sessionEnd';
import { shellSlots } from '#/lib/shellSlots';
import { isInCall, isMaking } from '#/lib/unsavedWork';
import { cameBack, keepGoodbye, sayGoodbyes } from '#/lib/push/goodbyes';
import { unregisterPush } from '#/lib/push/push';
import { readyMediaKeyFor } from '#/media';
import {
  clearSession,
  pushedOff,
  removeAccount,
  saveSession,
  takeAccounts,
  type SavedAccount,
  type Session,
} from '#/sessionStore';
import { noteBarred } from './barred';
import { reloadAccounts } from './boot';
import { authClient, keepFromExpiry, reallyExpired } from './expiry';
import { forgetAccount, forgetCurrent } from './forget';
import { forgetPlace, keepPlace } from './place';
import { accountsState, change, currentSession, isInForce, putInForce, renewUser } from './state';

const NEXT_CHOICE_MS = 900;

let switchedRecently = false;
/** Counts the choices of an account: a slow switch must not undo a later one. */
let choice = 0;
let loggingOut = false;

// The phone holds only so many accounts: that which was used longest ago is logged out.
pushedOff.on((session) => {
  void Promise.all([forgetAccount(session), keepGoodbye(session)]).then(sayGoodbyes);
});

/**
 * Makes another account of this phone the current one; the user stays on the same page. No call is ended and
 * nothing that is being made is thrown away unasked. `onLeaving` is called when it is certain.
 */
export async function switchAccount(target: SavedAccount, onLeaving?: () => void): Promise<void> {
  const isOther = () => target.user.user_id !== currentSession()?.user.user_id;
  const mayLeave = () => Boolean(target.token) && isOther() && !switchedRecently;
  if (!mayLeave() || !(await isFreeToLeave(target)) || !mayLeave()) return;
  const before = currentSession();
  onLeaving?.();
  switchedRecently = true;
  setTimeout(() => (switchedRecently = false), NEXT_CHOICE_MS);
  choice += 1;
  const mine = choice;
  try {
    await readyMediaKeyFor(target.token, target.user.user_id);
    if (mine !== choice) return;
    keepPlace();
    await enterStored(target, (remaining) => returnTo(before, target, remaining));
  } catch (error) {
    if (!looksExpired(error)) {
      const text = "Couldn't reach the server. Check your connection and try again.";
      return Alert.alert("Couldn't switch", text, [{ text: 'OK' }]);
    }
    void forgetAccount(target, true);
    change({ accounts: await removeAccount(target) });
    offerLogIn(target);
  }
}

/** Signs an account out of this phone. After the current one, that which was used before it takes over. */
export async function logout(session = currentSession()): Promise<void> {
  if (!session || loggingOut) return;
  const { token } = session;
  // The account was deleted, and the user has switched to another one meanwhile, which stays.
  if (!isInForce(token)) {
    void forgetAccount(session);
    return change({ accounts: await removeAccount(session) });
  }
  loggingOut = true;
  const letGo = keepFromExpiry(token);
  shellSlots.leaveCalls?.();
  lastReports.emit();
  try {
    await forgetCurrent(session);
    // Doesn't wait for the server: meanwhile the account's pages would store things, which the next user mustn't find.
    await sayGoodbye(session);
    const remaining = await removeAccount(session);
    change({ accounts: remaining });
    // The page that a switch just before has kept is no place for the next account.
    forgetPlace();
    await replace(session, remaining);
    // Again, as the account's pages were there until now and may have stored something, or the account itself.
    void forgetAccount(session);
    change({ accounts: await removeAccount(session) });
  } finally {
    letGo();
    // The second tap of a double tap must not log out the next account too.
    setTimeout(() => (loggingOut = false), NEXT_CHOICE_MS);
  }
}

/**
 * The app is about to take another server, while nobody is signed in. A token is only for the server that gave it,
 * which learns of the log-out at its own address. If the same server only has a new address, its users log
 * in again and find what wasn't sent yet.
 */
export async function leaveServer(): Promise<void> {
  for (const session of await takeAccounts()) {
    // The goodbye takes back what the user has given up, so that must be known by then.
    await Promise.all([forgetAccount(session, true), keepGoodbye(session)]);
  }
  leaveSessions();
  void sayGoodbyes();
  change({ accounts: [] });
}

/** Opens the sign-in pages over the app. The current account stays on the list. */
export async function addAnotherAccount(): Promise<void> {
  const session = currentSession();
  if (session && !isOver(session.token)) {
    await saveSession(session);
    await reloadAccounts();
  }
  change({ addingAccount: true });
}

export function cancelAdding(): void {
  change({ addingAccount: false });
}

/** Somebody has signed in or up; their session is stored already. */
export function enterNew({ token, user }: SessionReply): void {
  choice += 1;
  const { session, accounts } = accountsState.get();
  const known = [session, ...(accounts ?? [])].filter((each) => each?.user.user_id === user.user_id);
  change({ addingAccount: false });
  putInForce({ token, user });
  // The reply may have been on its way for long, while another phone changed the name.
  void verify({ token, user });
  void reloadAccounts();
  inherit(token, user.user_id);
  // If the user was signed in here already, they have two sessions now, and no log-out would ever reach the first one.
  for (const before of new Set(known.map((each) => each?.token))) {
    if (!before || before === token) continue;
    void forgetAccount({ token: before, user }, true).then(() => inherit(token, user.user_id));
    void keepGoodbye({ token: before, user }, true).then(sayGoodbyes);
  }
  void cameBack(user.user_id);
  noteBarred(user.user_id, undefined);
}

/**
 * The shell has news about its own account. If the user has switched accounts meanwhile, nothing changes; if they have
 * logged in again, their new session stays.
 */
export function updateSession({ user }: Session): void {
  const session = currentSession();
  if (user.user_id === session?.user.user_id) putInForce({ ...session, user });
}

/** Shows a stored account at once and asks the server about it afterwards. */
async function enterStored(
  { token, user }: SavedAccount,
  onExpired: (remaining: SavedAccount[]) => Promise<void>,
): Promise<void> {
  const letGo = keepFromExpiry(token);
  const check = verify({ token, user });
  putInForce({ token, user });
  await saveSession({ token, user });
  await reloadAccounts();
  void check
    .then(async (expired) => {
      if (!expired) return;
      void forgetAccount({ token, user }, true);
      const remaining = await removeAccount({ token, user });
      change({ accounts: remaining });
      await onExpired(remaining);
    })
    .finally(letGo);
}

/** Whether the session has ended on the server. If not, its fresh user record is taken over. */
async function verify(stored: Session): Promise<boolean> {
  try {
    const { user } = await authClient().session(stored.token);
    renewUser(stored, user);
    return false;
  } catch (error) {
    return looksExpired(error) && (await reallyExpired(stored.token));
  }
}

/** The account that was switched to has been logged out elsewhere. */
async function returnTo(before: Session | null, target: SavedAccount, remaining: SavedAccount[]) {
  if (before && !isOver(before.token) && isInForce(target.token)) {
    await readyMediaKeyFor(before.token, before.user.user_id).catch(() => false);
    if (isInForce(target.token)) {
      putInForce(before);
      await saveSession(before);
      await reloadAccounts();
    }
  } else {
    await replace(target, remaining);
  }
  offerLogIn(target);
}

/** Puts the next account in the place of one that is gone, unless the user has moved on by then. */
async function replace(gone: Session, remaining: SavedAccount[]): Promise<void> {
  if (!isInForce(gone.token)) return;
  const next = remaining.find(({ token, user }) => token && user);
  if (next) await readyMediaKeyFor(next.token, next.user.user_id).catch(() => false);
  if (!isInForce(gone.token)) return;
  choice += 1;
  if (next) return enterStored(next, (others) => replace(next, others));
  putInForce(null);
  await clearSession(gone);
}

/** Settles once the phone has noted the log-out: a server that can't be reached now learns of it later. */
async function sayGoodbye(session: Session): Promise<void> {
  await keepGoodbye(session);
  void unregisterPush(session.token)
    .catch(() => undefined)
    .then(sayGoodbyes);
}

/** Asks the user first if a switch would take something from them. */
async function isFreeToLeave({ user }: SavedAccount): Promise<boolean> {
  const losses = [
    isInCall() && 'You would leave the call.',
    isMaking() && 'What you are making here would be lost.',
  ].filter(Boolean);
  if (losses.length === 0) return true;
  return new Promise((answer) =>
    Alert.alert(`Switch to @${user.username}?`, losses.join(' '), [
      { text: 'Cancel', style: 'cancel', onPress: () => answer(false) },
      { text: 'Switch', style: 'destructive', onPress: () => answer(true) },
    ]),
  );
}

function offerLogIn({ user }: SavedAccount): void {
  const text = `@${user.username} was logged out on this phone. Log in to it again to switch.`;
  Alert.alert('Log in again', text, [
    { text: 'Cancel', style: 'cancel' },
    { text: 'Log in', onPress: () => void addAnotherAccount() },
  ]);
}
