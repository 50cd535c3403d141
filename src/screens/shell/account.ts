import { AuthClient } from '#/authClient';
import { SERVER_URL } from '#/config';
import { errorText } from '#/lib/errorText';
import { noteRestrictionError, setRestriction } from '#/lib/restriction';
import { changeUser, type ShellCore } from './core';

/** Takes over what another phone of the account has changed, such as its email, and how the server treats it. */
export async function refreshAccount(core: ShellCore): Promise<void> {
  const { session } = core.host;
  const { token } = session;
  const isInForce = () => core.alive && core.host.session.token === token;
  try {
    const { restriction, ...account } = (await new AuthClient(SERVER_URL).session(token)).user;
    if (!isInForce()) return;
    setRestriction(restriction);
    // Changes that were made here since the request may be newer than the reply.
    const isNews = Object.entries(account).some(([field, value]) => session.user[field] !== value);
    if (isNews && core.host.session === session) changeUser(core, account);
  } catch (error) {
    if (isInForce()) noteRestrictionError(errorText(error), token);
  }
}
