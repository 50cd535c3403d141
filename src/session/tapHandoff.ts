import { shellSlots, type NotificationInput } from '#/lib/shellSlots';
import { cancelAdding, switchAccount } from './accounts';
import { accountsState } from './state';

/** The shell that is to open a notification comes within moments, or the switch to its account has failed. */
const KEPT_MS = 10_000;

/** The last tapped notification that no shell has taken yet. */
let held: NotificationInput | null = null;

/** A tap waits until somebody is signed in; a newer one takes its place. */
export function handOffTap(tap: NotificationInput): void {
  held = tap;
  handOff();
}

/** Tries again whenever there are news about the accounts. */
export function followAccounts(): () => void {
  return accountsState.subscribe(handOff);
}

function handOff(): void {
  const { booting, session, accounts, addingAccount } = accountsState.get();
  if (!held || booting || !session || !accounts) return;
  const tap = held;
  held = null;
  const isForOther = Boolean(tap.to) && tap.to !== session.user.user_id;
  const account = isForOther && accounts.find(({ token, user }) => token && user.user_id === tap.to);
  if (isForOther && !account) return;

  // What opens now would lie under the sign-in pages.
  if (addingAccount) cancelAdding();
  if (!account && shellSlots.notificationHandler) return shellSlots.notificationHandler(tap);
  if (account) void switchAccount(account, () => leaveForNextShell(tap));
  else leaveForNextShell(tap);
}

function leaveForNextShell(tap: NotificationInput): void {
  shellSlots.pendingNotification = tap;
  setTimeout(() => {
    if (shellSlots.pendingNotification === tap) shellSlots.pendingNotification = null;
  }, KEPT_MS);
}
