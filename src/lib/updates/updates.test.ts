import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';

const phone = vi.hoisted(() => ({
  kv: new Map<string, string>(),
  early: new Map<string, string>(),
  enabled: true,
  /** How long the update service takes, and what it finds. */
  check: { ms: 100, found: true },
  fetch: { ms: 100, isNew: true },
  checks: 0,
  reload: vi.fn(async () => undefined),
  activity: (_: 'active' | 'background'): void => undefined,
  isWriting: false,
  areWordsLeft: false,
}));
const after = async <T>(ms: number, value: T) => new Promise<T>((done) => setTimeout(() => done(value), ms));
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => phone.kv.get(key) ?? null,
  set: async (key: string, value: string) => void phone.kv.set(key, value),
  remove: async (key: string) => void phone.kv.delete(key),
}));
vi.mock('#/platform/marker', () => ({
  get: (key: string) => phone.early.get(key) ?? null,
  set: (key: string, value: string) => void phone.early.set(key, value),
  remove: (key: string) => void phone.early.delete(key),
}));
vi.mock('#/platform/textField', () => ({ isWriting: () => phone.isWriting }));
vi.mock('#/platform/tasks', () => ({ defineTask: () => undefined, repeatTask: async () => undefined }));
vi.mock('#/platform/appState', () => ({
  onActivity: (listener: typeof phone.activity) => (phone.activity = listener) && (() => undefined),
}));
vi.mock('#/platform/updates', () => ({
  get updatesEnabled() {
    return phone.enabled;
  },
  runsInstalledLogic: false,
  checkForUpdate: () => {
    phone.checks += 1;
    return after(phone.check.ms, phone.check.found);
  },
  fetchUpdate: () => after(phone.fetch.ms, phone.fetch.isNew),
  reloadApp: phone.reload,
  useUpdatePending: () => false,
}));

const MARKER = 'kivo.justUpdated';
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

async function load() {
  vi.resetModules();
  const updates = await import('./updates');
  const work = await import('../unsavedWork');
  work.watchDrafts(() => phone.areWordsLeft);
  const { createElement } = await import('react');
  const { renderToString } = await import('react-dom/server');
  const Phase = () => updates.useUpdatingAtStart();
  return { ...updates, ...work, phase: () => renderToString(createElement(Phase)) };
}
async function leaveFor(ms: number) {
  phone.activity('background');
  await wait(ms);
  phone.activity('active');
  await wait(10);
}

beforeEach(() => {
  vi.useFakeTimers();
  phone.kv.clear();
  phone.early.clear();
  phone.reload.mockReset().mockResolvedValue(undefined);
  Object.assign(phone, { enabled: true, checks: 0 });
  phone.check = { ms: 100, found: true };
  phone.fetch = { ms: 100, isNew: true };
});
afterEach(() => vi.useRealTimers());

describe('at launch', () => {
  test('an update that arrives in time is started by the intro, and the next launch looks for none', async () => {
    const updates = await load();
    void updates.applyUpdateAtStart();
    await wait(150);
    expect(updates.phase()).toBe('downloading');
    await wait(100);
    expect(updates.phase()).toBe('arrive');
    void updates.applyPendingUpdate();
    await wait(10);
    expect(phone.reload).toHaveBeenCalledOnce();

    const next = await load();
    expect(next.STARTED_AFTER_UPDATE).toBe(true);
    void next.applyUpdateAtStart();
    await wait(10);
    expect(next.phase()).toBe('ready');
    expect(phone.checks).toBe(1);
    expect(await next.consumeJustUpdated()).toBe(true);
    expect(phone.kv.size + phone.early.size).toBe(0);
  });

  test.each([
    ['finds nothing', { check: { ms: 100, found: false } }, 100, false],
    ['answers late', { check: { ms: 1500, found: true } }, 1000, true],
    ['downloads slowly', { fetch: { ms: 9000, isNew: true } }, 6100, true],
    ['brings nothing new', { fetch: { ms: 100, isNew: false } }, 200, false],
  ])('a look that %s holds nobody up', async (_, service, readyAfter, comesLater) => {
    Object.assign(phone, service);
    const updates = await load();
    void updates.applyUpdateAtStart();
    await wait(readyAfter - 50);
    expect(updates.phase()).not.toBe('ready');
    await wait(100);
    expect(updates.phase()).toBe('ready');
    updates.watchQuietly();
    await wait(10_000);
    phone.check.found = false;
    await leaveFor(60_000);
    expect(phone.reload).toHaveBeenCalledTimes(comesLater ? 1 : 0);
  });

  test('a start anew that fails leaves no mark behind, and an old mark counts for nothing', async () => {
    phone.kv.set(MARKER, String(Date.now() - 180_000));
    const updates = await load();
    expect(await updates.consumeJustUpdated()).toBe(false);
    expect(phone.kv.size).toBe(0);
    void updates.applyUpdateAtStart();
    await wait(300);
    phone.reload.mockRejectedValue(new Error('no'));
    const done = updates.applyPendingUpdate();
    await wait(3900);
    expect(phone.kv.has(MARKER)).toBe(true);
    await wait(200);
    await done;
    expect(phone.reload).toHaveBeenCalledTimes(2);
    expect(phone.kv.has(MARKER)).toBe(false);
  });

  test('without a safe update service nothing is asked or started', async () => {
    phone.enabled = false;
    const updates = await load();
    expect(updates.phase()).toBe('ready');
    void updates.applyUpdateAtStart();
    updates.watchQuietly();
    await wait(100_000);
    expect(phone.checks).toBe(0);
  });
});

describe('while the app runs', () => {
  async function withWaitingUpdate() {
    const updates = await load();
    updates.watchQuietly();
    await wait(300);
    return updates;
  }

  test('an update waits until the user has been away for a minute', async () => {
    await withWaitingUpdate();
    await leaveFor(59_900);
    expect(phone.reload).not.toHaveBeenCalled();
    await leaveFor(60_000);
    expect(phone.reload).toHaveBeenCalledOnce();
  });

  test.each([
    ['were writing and looked something up', 'isWriting'],
    ['left words on a page that a banner led away from', 'areWordsLeft'],
  ] as const)('and leaves users alone who %s', async (_, what) => {
    await withWaitingUpdate();
    phone[what] = true;
    await leaveFor(90_000);
    expect(phone.reload).not.toHaveBeenCalled();
    phone[what] = false;
    await leaveFor(60_000);
    expect(phone.reload).toHaveBeenCalledOnce();
  });

  test('and while a call runs or work would be lost, whoever lets go first', async () => {
    const updates = await withWaitingUpdate();
    updates.setUpdateCallHold(true);
    const releases = [updates.holdUpdates(), updates.holdUpdates()];
    await leaveFor(60_000);
    updates.setUpdateCallHold(false);
    releases[0]?.();
    releases[0]?.();
    await leaveFor(60_000);
    expect(phone.reload).not.toHaveBeenCalled();
    releases[1]?.();
    await leaveFor(60_000);
    expect(phone.reload).toHaveBeenCalledOnce();
  });

  test('one that could not be started is tried again', async () => {
    await withWaitingUpdate();
    phone.reload.mockRejectedValueOnce(new Error('no')).mockRejectedValueOnce(new Error('no'));
    await leaveFor(60_000);
    await leaveFor(60_000);
    expect(phone.reload).toHaveBeenCalledTimes(3);
  });

  test('looks are at least half a minute apart', async () => {
    phone.check.found = false;
    await withWaitingUpdate();
    await leaveFor(1000);
    await leaveFor(1000);
    expect(phone.checks).toBe(1);
    await wait(30_000);
    expect(phone.checks).toBe(2);
  });
});
