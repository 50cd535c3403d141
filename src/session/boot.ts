import { looksExpired } from '#/authClient';
import { loadServerUrl } from '#/config';
import { errorText } from '#/lib/errorText';
import { pause } from '#/lib/pause';
import { sayGoodbyes } from '#/lib/push/goodbyes';
import { noteRestrictionError } from '#/lib/restriction';
import { applyUpdateAtStart, consumeJustUpdated } from '#/lib/updates/updates';
import { loadCachedMediaKey } from '#/media';
import { loadAccounts, loadSession, saveSession, type Session } from '#/sessionStore';
import { usable } from './barred';
import { authClient, isInOtherHands, signOutIfExpired } from './expiry';
import { dropPlainCopies } from './forget';
import { change, isInForce, putInForce, renewUser } from './state';

const SETTLE_MS = 30;

let run: Promise<void> | null = null;

/** Brings back who was signed in, without waiting for the network. Happens once. */
export function boot(): Promise<void> {
  run ??= restore();
  return run;
}

export async function reloadAccounts(): Promise<void> {
  change({ accounts: await loadAccounts() });
}

async function restore(): Promise<void> {
  // Stored records are read one after the other, and the first screen waits for this one only.
  const stored = loadSession();
  void reloadAccounts();
  await loadServerUrl().catch(() => undefined);
  const session = await usable(await stored);
  await consumeJustUpdated().catch(() => false);
  if (session?.token) {
    await loadCachedMediaKey(session.user.user_id).catch(() => '');
    putInForce(session);
    void checkStored(session);
  }
  await Promise.all([pause(SETTLE_MS), dropPlainCopies()]);
  change({ booting: false });
  void sayGoodbyes();
  await applyUpdateAtStart();
}

async function checkStored(stored: Session): Promise<void> {
  const { token } = stored;
  try {
    const { user } = await authClient().session(token);
    // An account that is just being logged out must not come back to the list.
    if (!isInForce(token) || isInOtherHands(token)) return;
    const session = renewUser(stored, user);
    if (session) await saveSession(session);
    await reloadAccounts();
  } catch (error) {
    noteRestrictionError(errorText(error), token);
    if (looksExpired(error)) await signOutIfExpired(token);
  }
}
