import { isOvertaken } from '#/crypto/state';
import { activity, onActivity } from '#/platform/appState';
import { showToast } from '../../toastBus';
import { chatList } from '../list/chatList';
import type { ChatCore } from './core';

const TOAST_MS = 3_000;
/** What nobody has seen yet, by the account that it belongs to. */
const untold = new Set<{ token: string; tell: () => void }>();
let stopWaiting: (() => void) | undefined;

/**
 * Tells the author what isn't sent or changed, by the name of its chat: in their own account, and when somebody looks,
 * if it is still true by then.
 */
export function tellAuthor<Head>(
  { adapter, shown }: ChatCore<Head>,
  about: (chat: string) => string,
  isTrue: () => boolean,
): void {
  const { token } = adapter;
  const tell = async () => {
    if (!adapter.title(shown.get().head)) {
      // A group that nobody could open yet gets its name from the list.
      await chatList(token).loadSoon();
      if (isOvertaken(token)) return void untold.add(each);
    }
    if (isTrue()) showToast(about(adapter.title(shown.get().head) || 'the group'), TOAST_MS);
  };
  const each = { token, tell: () => void tell() };
  if (activity() === 'active' && !isOvertaken(token)) each.tell();
  else {
    untold.add(each);
    stopWaiting ??= onActivity(look);
  }
}

/** The app is looked at again, with this account in force. */
export function tellUntold(token: string): void {
  for (const each of untold) {
    if (each.token !== token) continue;
    untold.delete(each);
    each.tell();
  }
}

function look(now: string): void {
  if (now !== 'active') return;
  for (const { token } of untold) if (!isOvertaken(token)) tellUntold(token);
}
