import { clearChatMediaCache } from '#/crypto/chatMedia';
import { lockE2EE } from '#/crypto/state';
import { forgetChats } from '#/lib/chat/conversation/open';
import { forgetSnaps } from '#/lib/snaps';

/**
 * The session has ended, here or on the server: what its account could read stays readable to nobody. When it wasn't by
 * the user's wish, `heir` is their id: what they hadn't sent yet goes out once they have logged in again.
 */
export function forgetAccount(token: string, heir?: string): Promise<void> {
  forgetSnaps(token);
  return forgetChats(token, heir);
}

/** The same for the account in force, whose keys and opened files are at hand. */
export async function forgetCurrent(token: string, heir?: string): Promise<void> {
  lockE2EE();
  void forgetAccount(token, heir);
  await clearChatMediaCache().catch(() => undefined);
}
