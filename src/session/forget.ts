import { clearChatMediaCache } from '#/crypto/chatMedia';
import { lockE2EE } from '#/crypto/state';
import { dropLocalFiles, forgetChats } from '#/lib/chat/conversation/open';
import { hasUnsent } from '#/lib/chat/conversation/outbox';
import { forgetPosts, hasUnfinishedPosts } from '#/lib/posting/publication';
import { forgetSnaps } from '#/lib/snaps';
import { deleteCacheFile, deletePicked, listCacheFiles } from '#/platform/files';
import type { Session } from '#/sessionStore';
import { accountsState } from './state';

/**
 * The session has ended, here or on the server: what its account could read stays readable to nobody. When it wasn't by
 * the user's wish, they come back: what they hadn't sent or published yet goes out once they have logged in again.
 */
export function forgetAccount({ token, user }: Session, comesBack = false): Promise<void> {
  forgetSnaps(token);
  if (!comesBack) forgetPosts(user.user_id);
  return forgetChats(token, comesBack ? user.user_id : undefined);
}

/**
 * Photos, videos and recordings lie in the cache folder as they were picked or made, whoever sent them. Nothing leads to
 * those of an earlier run any more.
 */
export async function dropPlainCopies(): Promise<void> {
  dropLocalFiles();
  const names = await listCacheFiles().catch(() => []);
  const unsent = names.filter((name) => name.startsWith('unsent_'));
  await Promise.all(unsent.map((name) => deleteCacheFile(name).catch(() => undefined)));
  await deletePicked().catch(() => undefined);
}

/** The same for the account in force, whose keys and opened files are at hand. */
export async function forgetCurrent(session: Session, comesBack = false): Promise<void> {
  lockE2EE();
  void forgetAccount(session, comesBack);
  await clearChatMediaCache().catch(() => undefined);
  // What another account still sends is read from there; then the next start clears up.
  const others = (accountsState.get().accounts ?? []).filter((each) => each.token !== session.token);
  const isNeeded = others.some((each) => hasUnsent(each.token) || hasUnfinishedPosts(each.user.user_id));
  if (!comesBack && !isNeeded) await dropPlainCopies();
}
