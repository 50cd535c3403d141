import { beforeEach, describe, expect, test, vi } from 'vitest';
import '../tests/wire/setup';
import type { SessionUser } from '#/contract/auth';
import * as secure from '#/platform/secure';
import {
  addAccount,
  clearSession,
  loadAccounts,
  loadSession,
  removeAccount,
  saveSession,
  takeAccounts,
  type Session,
} from './sessionStore';
import { dropToken, getToken, putToken } from './tokenStore';

function account(id: string, token = `token-${id}`): Session {
  return { token, user: { user_id: id, username: `user${id}`, plan: 'kept' } as unknown as SessionUser };
}
const namesOf = (accounts: Session[]) => accounts.map(({ user }) => user.user_id);
const stored = (key: string) => localStorage.getItem(key) ?? '';

beforeEach(async () => {
  vi.restoreAllMocks();
  for (const each of await loadAccounts()) await removeAccount(each);
  localStorage.clear();
});

describe('tokens', () => {
  test('stay out of plain storage, whatever the id looks like', async () => {
    await putToken('a b:c', 'secret');
    expect(await getToken('a_b_c')).toBe('secret');
    await putToken(42, 'answer');
    expect(await getToken('42')).toBe('answer');
    expect(JSON.stringify(localStorage)).not.toMatch(/secret"|answer/);
    await dropToken('a b:c');
    expect(await getToken('a b:c')).toBe('');
  });

  test('that an old install left in plain storage are moved once', async () => {
    localStorage.setItem('morvex.tok.7', 'old');
    expect(await getToken('7')).toBe('old');
    expect(localStorage.getItem('morvex.tok.7')).toBeNull();
    expect(await getToken('7')).toBe('old');
  });

  test('are kept nowhere when the phone has no secure storage', async () => {
    vi.spyOn(secure, 'available').mockResolvedValue(false);
    await putToken('8', 'secret');
    expect(localStorage).toHaveLength(0);
    localStorage.setItem('morvex.tok.8', 'old');
    expect(await getToken('8')).toBe('old');
    expect(await getToken('8')).toBe('');
  });
});

describe('accounts', () => {
  test('are the last eight, newest first, each once', async () => {
    await Promise.all(['1', '2', '3', '4', '5', '6', '7', '8', '9'].map((id) => saveSession(account(id))));
    await saveSession(account('5', 'newer'));
    const accounts = await loadAccounts();
    expect(namesOf(accounts)).toEqual(['5', '9', '8', '7', '6', '4', '3', '2']);
    expect(accounts[0]).toEqual(account('5', 'newer'));
    expect(stored('morvex.accounts')).not.toMatch(/token-|newer/);
  });

  test('outlive a log-out until they are removed, even one that overtakes a save', async () => {
    void saveSession(account('1'));
    await clearSession(account('1'));
    expect(await loadSession()).toBeNull();
    expect(await loadAccounts()).toEqual([account('1')]);
    expect(await removeAccount(account('1'))).toEqual([]);
    expect(await getToken('1')).toBe('');
  });

  test('of old installs are taken over, and those without a token left out', async () => {
    const old = [account('1'), account('2', ''), null, { token: 'x' }];
    localStorage.setItem('morvex.accounts', JSON.stringify(old));
    localStorage.setItem('morvex.session', JSON.stringify(account('1')));
    expect(await loadSession()).toEqual(account('1'));
    expect(await loadAccounts()).toEqual([account('1')]);
    expect(JSON.parse(stored('morvex.session'))).toEqual(account('1', ''));
    expect(JSON.parse(stored('morvex.accounts'))).toEqual([account('1', '')]);
    expect(await getToken('1')).toBe('token-1');
  });

  test('that another tab has signed in to since stay when a session ends here', async () => {
    await saveSession(account('1', 'of the other tab'));
    await clearSession(account('1', 'ended'));
    expect(await removeAccount(account('1', 'ended'))).toEqual([account('1', 'of the other tab')]);
    await clearSession(account('2'));
    expect(await loadSession()).toEqual(account('1', 'of the other tab'));
    await clearSession(account('1', 'of the other tab'));
    expect(await loadSession()).toBeNull();
  });

  test('outlive a secure store that can’t be read for a while', async () => {
    await saveSession(account('1'));
    await saveSession(account('2'));
    const read = vi.spyOn(secure, 'get').mockRejectedValueOnce(new Error('busy'));
    expect(await loadSession()).toEqual(account('2'));
    read.mockRejectedValue(new Error('locked'));
    expect(await loadSession()).toBeNull();
    expect(await loadAccounts()).toEqual([]);
    expect(await addAccount(account('3'))).toEqual([account('3')]);
    read.mockRestore();
    expect(await loadSession()).toEqual(account('2'));
    expect(namesOf(await loadAccounts())).toEqual(['3', '2', '1']);

    const locked = vi.spyOn(secure, 'get').mockRejectedValue(new Error('locked'));
    expect(await takeAccounts()).toEqual([]);
    locked.mockRestore();
    expect([await loadAccounts(), await getToken('3')]).toEqual([[], '']);
  });

  test('are kept in a full store: what can be loaded again gives way', async () => {
    localStorage.setItem('tv.threadCache.v1', 'chats');
    const write = localStorage.setItem;
    vi.spyOn(localStorage, 'setItem').mockImplementation((key, value) => {
      if (localStorage.getItem('tv.threadCache.v1')) throw new DOMException('full', 'QuotaExceededError');
      write(key, value);
    });
    await saveSession(account('1'));
    expect([await loadSession(), ...(await loadAccounts())]).toEqual([account('1'), account('1')]);
  });

  test('in damaged storage count as none', async () => {
    localStorage.setItem('morvex.session', '{"token":');
    localStorage.setItem('morvex.accounts', '{"user":1}');
    expect(await loadSession()).toBeNull();
    expect(await loadAccounts()).toEqual([]);
    expect(await addAccount(account('1'))).toEqual([account('1')]);
  });
});
