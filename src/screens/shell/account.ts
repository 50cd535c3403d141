import { AuthClient } from '#/authClient';
import { SERVER_URL } from '#/config';
import { askedNow } from '#/lib/asked';
import { errorText } from '#/lib/errorText';
import { tellNewLook } from '#/lib/newLooks';
import { noteRestrictionError, setRestriction } from '#/lib/restriction';
import { loadSurely } from '#/lib/serverBack';
import { social } from '#/social';
import { changeUser, type ShellCore } from './core';

/** Takes over what another phone of the account has changed, such as its email, and how the server treats it. */
export async function refreshAccount(core: ShellCore): Promise<void> {
  const { session } = core.host;
  const { token } = session;
  try {
    const { restriction, ...account } = (await new AuthClient(SERVER_URL).session(token)).user;
    if (!core.alive) return;
    setRestriction(restriction);
    const isNews = Object.entries(account).some(([field, value]) => session.user[field] !== value);
    // Changes that were made here since the request may be newer than the reply. The root hands the same user back in
    // another record.
    const isSame = JSON.stringify(core.host.session.user) === JSON.stringify(session.user);
    if (isNews && isSame) changeUser(core, account);
  } catch (error) {
    if (core.alive) noteRestrictionError(errorText(error), token);
  }
}

/** Ids of the phone's other accounts. */
export function otherAccounts({ host: { session, accounts = [] } }: ShellCore): string[] {
  return accounts.map(({ user }) => user.user_id).filter((id) => id !== session.user.user_id);
}

/**
 * The server tells how other people look once this account has asked about them: the phone's other accounts, which
 * have no poll of their own, are on its list. The returned function gives that up.
 */
export function askOtherAccounts(core: ShellCore): () => void {
  const { token } = core.host.session;
  const people = otherAccounts(core);
  if (!token || people.length === 0) return () => undefined;
  return loadSurely(
    async () => {
      const asked = askedNow();
      return { asked, ...(await social.missedEvents(token, { posts: [], people })) };
    },
    ({ asked, events }) => {
      for (const event of events) if (event.type === 'person') tellNewLook(event.user, asked);
    },
  );
}
