import { shellSlots, type NotificationInput } from '#/lib/shellSlots';
import { switchAccount } from './accounts';
import { accountsState } from './state';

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
  const { booting, session, accounts } = accountsState.get();
  if (!held || booting || !session || !accounts) return;
  const tap = held;
  held = null;
  if (tap.to && tap.to !== session.user.user_id) {
    const account = accounts.find(({ token, user }) => token && user.user_id === tap.to);
    if (!account) return;
    shellSlots.pendingNotification = tap;
    void switchAccount(account);
  } else if (shellSlots.notificationHandler) {
    shellSlots.notificationHandler(tap);
  } else {
    shellSlots.pendingNotification = tap;
  }
}
