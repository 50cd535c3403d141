import type { SessionUser } from '#/contract/auth';
import { authClient } from '#/session/expiry';

/**
 * The last step of a change to the account. When it fails, only its reply may have been lost: the account as the
 * server has it now says whether it is done.
 */
export async function unlessDone<T>(
  token: string,
  change: () => Promise<T>,
  isDone: (user: SessionUser) => boolean,
): Promise<T | SessionUser> {
  try {
    return await change();
  } catch (failure) {
    const reply = await authClient()
      .session(token)
      .catch(() => null);
    if (reply && isDone(reply.user)) return reply.user;
    throw failure;
  }
}
