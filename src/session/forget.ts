import { clearChatMediaCache } from '#/crypto/chatMedia';
import { lockE2EE } from '#/crypto/state';
import { forgetChats } from '#/lib/chat/conversation/open';
import { forgetSnaps } from '#/lib/snaps';

/** The session has ended, here or on the server: what its account could read stays readable to nobody. */
export function forgetAccount(token: string): void {
  forgetChats(token);
  forgetSnaps(token);
}

/** The same for the account in force, whose keys and opened files are at hand. */
export async function forgetCurrent(token: string): Promise<void> {
  lockE2EE();
  forgetAccount(token);
  await clearChatMediaCache().catch(() => undefined);
}
