import { clearChatMediaCache } from '#/crypto/chatMedia';
import { lockE2EE } from '#/crypto/state';
import { forgetAside } from '#/lib/chat/conversation/aside';
import { dropLocalFiles, forgetChats, hasTakes, hasUnsent } from '#/lib/chat/conversation/open';
import { forgetComments } from '#/lib/comments/leftComments';
import { hasUnposted } from '#/lib/comments/unposted';
import { forgetLostMedia } from '#/lib/pictures/pickImage';
import { forgetPosts, hasUnfinishedPosts, takeBackLater } from '#/lib/posting/publication';
import { forgetNotes } from '#/lib/posting/sharedNotes';
import { areFilesLeft, endSession } from '#/lib/sessionEnd';
import { forgetSnaps } from '#/lib/snaps';
import { forgetWords } from '#/lib/useWriting';
import { deleteCacheFile, deletePicked, listCacheFiles } from '#/platform/files';
import type { Session } from '#/sessionStore';
import { accountsState } from './state';

/**
 * The session has ended, here or on the server: the phone forgets what its account could read. `comesBack`: the user
 * didn't log out themselves, so what they hadn't sent or published yet goes out once they log in again.
 */
export async function forgetAccount({ token, user }: Session, comesBack = false): Promise<void> {
  endSession(token);
  forgetSnaps(token);
  forgetWords();
  forgetNotes(token);
  const made = comesBack ? [] : [forgetPosts(user.user_id), forgetLostMedia(user.user_id)];
  const heir = comesBack ? user.user_id : undefined;
  const left = Promise.all([...made, forgetChats(token, heir), forgetComments(token, heir)]);
  const takenBack = await forgetAside(token);
  await Promise.all(takenBack.map((id) => takeBackLater(user.user_id, id)));
  await left;
}

/**
 * Deletes the photos, videos and recordings of all accounts that lie unsealed in the cache folder. Nothing leads to
 * those of an earlier run any more.
 */
export async function dropPlainCopies(): Promise<void> {
  dropLocalFiles();
  const names = await listCacheFiles().catch(() => []);
  const unsent = names.filter((name) => name.startsWith('unsent_'));
  await Promise.all(unsent.map((name) => deleteCacheFile(name).catch(() => undefined)));
  await deletePicked().catch(() => undefined);
}

/** Like `forgetAccount`, for the account in force: its keys are locked and the files it opened deleted, too. */
export async function forgetCurrent(session: Session, comesBack = false): Promise<void> {
  lockE2EE();
  // The goodbye to the server, which follows, looks for what is to be taken back.
  await Promise.all([forgetAccount(session, comesBack), clearChatMediaCache().catch(() => undefined)]);
  // Another account may still need files from the cache folder: then the next start clears it.
  const others = (accountsState.get().accounts ?? []).filter((each) => each.token !== session.token);
  const comments = await Promise.all(others.map((each) => hasUnposted(each.token, true)));
  const isNeeded =
    hasTakes() ||
    areFilesLeft() ||
    comments.includes(true) ||
    others.some((each) => hasUnsent(each.token) || hasUnfinishedPosts(each.user.user_id));
  if (!comesBack && !isNeeded) await dropPlainCopies();
}
