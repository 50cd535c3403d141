import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SessionUser } from '#/contract/auth';

const app = vi.hoisted(() => ({ key: '', next: '', reports: vi.fn(), encryption: vi.fn() }));
vi.mock('#/crypto/state', () => ({
  initE2EE: async (...account: string[]) => app.encryption(...account) as void,
}));
vi.mock('#/lib/sendTiming', () => ({ reportTiming: app.reports }));
vi.mock('#/media', () => ({
  currentMediaKey: () => app.key,
  refreshMediaKey: async (token?: string) => (app.key = token ? app.next : ''),
}));

const session = (token: string) => ({ token, user: { user_id: 'u1' } as SessionUser });

async function load() {
  vi.resetModules();
  const [work, state, startup] = await Promise.all([
    import('./followToken'),
    import('./state'),
    import('#/lib/startup'),
  ]);
  return { ...work, ...state, ...startup, epoch: () => state.accountsState.get().mediaKeyEpoch };
}

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(app, { key: '', next: 'u1.a' });
  app.reports.mockReset();
  app.encryption.mockReset();
});
afterEach(() => vi.useRealTimers());

test('every token starts encryption; only another media key rebuilds the app', async () => {
  const { followToken, putInForce, epoch } = await load();
  await followToken(null);
  for (const [token, key, expected] of [
    ['first', 'u1.a', 1],
    ['same key', 'u1.a', 1],
    ['other key', 'u1.b', 2],
  ] as const) {
    app.next = key;
    putInForce(session(token));
    await followToken(session(token));
    expect(epoch()).toBe(expected);
    expect(app.encryption).toHaveBeenLastCalledWith(token, 'u1');
  }
  app.next = 'u1.c';
  const late = followToken(session('other key'));
  putInForce(null);
  await late;
  expect(epoch()).toBe(2);
  await followToken(null);
  expect(app.key).toBe('');
});

test('a first key that could not be had is asked for again, until somebody else signs in', async () => {
  const { followToken, putInForce, epoch } = await load();
  app.next = '';
  putInForce(session('first'));
  void followToken(session('first'));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(epoch()).toBe(0);
  app.next = 'u1.a';
  await vi.advanceTimersByTimeAsync(3000);
  expect(epoch()).toBe(1);

  Object.assign(app, { key: '', next: '' });
  const late = followToken(session('first'));
  await vi.advanceTimersByTimeAsync(1000);
  putInForce(null);
  app.next = 'u1.b';
  await vi.advanceTimersByTimeAsync(3000);
  await late;
  expect(app.key).toBe('');
});

test('a recording or call that runs is not thrown away by a new media key', async () => {
  const { followToken, putInForce, epoch } = await load();
  const { holdUpdates } = await import('#/lib/unsavedWork');
  putInForce(session('first'));
  const letGo = holdUpdates();
  const followed = followToken(session('first'));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(epoch()).toBe(0);
  letGo();
  await followed;
  expect(epoch()).toBe(1);
});

test('one start is reported once, whoever is signed in by then', async () => {
  const { reportStart, markIntroDone, markAt, markAppReady } = await load();
  markAppReady();
  markAt('left');
  const end = reportStart('one');
  await vi.advanceTimersByTimeAsync(5000);
  expect(app.reports).not.toHaveBeenCalled();
  markIntroDone();
  await vi.advanceTimersByTimeAsync(1500);
  end?.();
  const next = reportStart('two');
  await vi.advanceTimersByTimeAsync(2000);
  next?.();
  reportStart('three');
  await vi.advanceTimersByTimeAsync(5000);
  expect(app.reports.mock.calls).toEqual([
    ['two', 'startup', { ready: expect.any(Number), left: expect.any(Number) }],
  ]);
});
