import { expect, onTestFinished, test, vi } from 'vitest';
import { saveSession } from '#/sessionStore';
import { createActions } from './actions';
import { begin, createShellCore, giveHost } from './core';

vi.mock('#/sessionStore', () => ({ saveSession: vi.fn(async () => undefined) }));
vi.mock('#/platform/keyboard', () => ({ hideKeyboard: () => undefined }));

test('pages change the account on top of one another, and none brings back an account that was left', () => {
  const user = { user_id: 'u1', username: 'anna', name: 'Anna', totp_enabled: true };
  const session = { token: 'token', user } as never;
  const onSessionChange = vi.fn();
  const core = createShellCore({ session, onSessionChange } as never);
  const act = createActions(core);
  const end = begin(core);

  act.profileSaved({ name: 'Anna B.' });
  act.securityChanged({ token: 'token', user: { ...user, totp_enabled: false } } as never);
  const expected = {
    token: 'token',
    user: expect.objectContaining({ name: 'Anna B.', totp_enabled: false }),
  };
  expect(onSessionChange).toHaveBeenLastCalledWith(expected);
  expect(saveSession).toHaveBeenLastCalledWith(expected);

  end();
  act.userChanged({ email: 'late@example.com' });
  expect(saveSession).toHaveBeenCalledTimes(2);
});

test('a username that another phone changes while this one saves its own is taken over', async () => {
  const user = { user_id: 'u1', username: 'anna', name: 'Anna' };
  const core = createShellCore({ session: { token: 'token', user }, onSessionChange: vi.fn() } as never);
  onTestFinished(begin(core));
  onTestFinished(() => void vi.unstubAllGlobals());
  vi.stubGlobal('fetch', async () => Response.json({ user: { ...user, username: 'theirs' } }));
  createActions(core).profileSaved({ name: 'Anna', username: 'mine' });
  // As the root does once it has drawn again.
  giveHost(core, { ...core.host, session: structuredClone(core.host.session) });
  await vi.waitFor(() => expect(core.host.session.user.username).toBe('theirs'));
});

test.each([
  ['openMessages', 'messages'],
  ['openNotifications', 'notifications'],
  ['openSettings', 'settings'],
  ['editProfileFromProfile', 'settings'],
] as const)('of two taps that a busy phone takes in one go the second wins: %s', (open, nav) => {
  vi.useFakeTimers();
  const core = createShellCore({ session: { token: 'token', user: { user_id: 'u1' } } } as never);
  const act = createActions(core);
  act.changeTab('profile');
  act[open]();
  vi.runAllTimers();
  expect(core.state.get()).toMatchObject({ tab: 'profile', nav });
  vi.useRealTimers();
});
