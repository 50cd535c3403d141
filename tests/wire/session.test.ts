/*
 * Runs the client's login and its session storage against one real server, started for both tests.
 * The first test follows a single account from sign-up to log-out, so its steps depend on their
 * order; the second only compares two refusals.
 */
import { describe, expect, test } from 'vitest';
import { post, setAuthExpiredHandler } from '#/api/request';
import { AuthClient } from '#/authClient';
import { clearSession, loadAccounts, loadSession, saveSession } from '#/sessionStore';
import { PASSWORD } from '../server';
import { withServer } from './server';

const server = withServer();

describe('a session', () => {
  test('is made by signing up, survives a restart, and ends with the log-out', async () => {
    const client = new AuthClient(server.address);
    const anna = await server.newAccount('Anna');
    await saveSession(anna);
    expect(await loadSession()).toEqual(anna);
    // The token must not lie readable in the stored text, though loading gives it back whole.
    expect(localStorage.getItem('morvex.session')).not.toContain(anna.token);

    const again = await client.login('anna@example.com', PASSWORD);
    expect(again).toMatchObject({ user: { user_id: anna.user.user_id } });

    await client.logout(anna.token);
    await clearSession(anna);
    expect(await loadSession()).toBeNull();
    // Clearing the session leaves the account itself in the stored list.
    expect(await loadAccounts()).toHaveLength(1);

    let expired = 0;
    setAuthExpiredHandler(() => (expired += 1));
    // The log-out above ended this token, so one refused request must call the handler exactly
    // once.
    await expect(post('/auth/session', { token: anna.token })).rejects.toThrow(/expired/);
    setAuthExpiredHandler(null);
    expect(expired).toBe(1);
  });

  test('is refused to a wrong password as to a name that nobody has', async () => {
    const client = new AuthClient(server.address);
    await server.newAccount('Bo Berg');
    // The two messages are compared with each other, so neither tells whether the name exists.
    const refusal = async (name: string) =>
      client.login(name, 'not-the-password').catch((error: Error) => error.message);
    expect(await refusal('boberg')).toBe(await refusal('nobody.at.all'));
  });
});
