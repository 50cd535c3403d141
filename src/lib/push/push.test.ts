import { beforeEach, describe, expect, test, vi } from 'vitest';
import type * as Push from './push';

type Record = { [field: string]: unknown };
const phone = vi.hoisted(() => ({
  isShown: (_: object, _inFront: boolean): boolean => false,
  arrive: (_: object): void => undefined,
  tap: (_: object): void => undefined,
  lastTap: null as object | null,
  permission: 'granted',
  kept: new Map<string, string>(),
}));
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => phone.kept.get(key) ?? null,
  set: async (key: string, value: string) => void phone.kept.set(key, value),
}));
vi.mock('#/platform/push', () => ({
  pushPlatform: 'android',
  setPushChannel: async () => undefined,
  pushPermission: async () => phone.permission,
  askForPush: async () => phone.permission,
  devicePushToken: async () => 'device',
  setPushRule: (rule: typeof phone.isShown) => (phone.isShown = rule),
  onPush: (listener: typeof phone.arrive) => (phone.arrive = listener) && (() => undefined),
  onPushTap: (listener: typeof phone.tap) => (phone.tap = listener) && (() => undefined),
  lastPushTap: async () => phone.lastTap,
}));
const server = vi.hoisted(() => ({ pushRegister: vi.fn(), pushUnregister: vi.fn() }));
vi.mock('#/social', () => ({ social: server }));

let push: typeof Push;
beforeEach(async () => {
  vi.resetModules();
  server.pushRegister.mockReset().mockResolvedValue({});
  server.pushUnregister.mockReset().mockResolvedValue({});
  phone.permission = 'granted';
  phone.lastTap = null;
  phone.kept.clear();
  push = await import('./push');
});

test('while the app is open the system speaks only for other accounts', () => {
  expect(phone.isShown({ to: 'u2' }, true)).toBe(false);
  push.setActivePushUser('u1');
  expect([{ to: 'u1' }, { to: 'u2' }, {}].map((data) => phone.isShown(data, true))).toEqual([
    false,
    true,
    false,
  ]);
});

test('the device serves every account until it is forgotten', async () => {
  await push.registerForPushAs('second');
  phone.permission = 'denied';
  expect(await push.registerForPush('first')).toBeUndefined();
  expect(server.pushRegister).not.toHaveBeenCalled();
  phone.permission = 'granted';
  server.pushRegister.mockRejectedValueOnce(new Error('busy'));
  expect(await push.registerForPush('first')).toBeUndefined();
  await push.registerForPushAs('second');
  expect(server.pushRegister).toHaveBeenLastCalledWith('second', 'device', 'android');
  await push.unregisterPush('first');
  await push.unregisterPush('first');
  expect(server.pushUnregister).toHaveBeenCalledTimes(1);
});

describe('taps and messages', () => {
  test('a tap that started the app is told once, also when it comes again', async () => {
    const told: Record[] = [];
    phone.lastTap = { id: 'n1', data: { type: 'like' } };
    push.onNotificationTap((tap) => told.push(tap as unknown as Record));
    await vi.waitFor(() => expect(told).toHaveLength(1), 15_000);
    phone.tap(phone.lastTap);
    phone.tap({ id: 'n2', data: {} });
    phone.tap({ id: 'n3', data: { type: 'follow' } });
    expect(told.map(({ type }) => type)).toEqual(['like', 'follow']);
  });

  test('a later start isn’t led to the same notification again', async () => {
    vi.useFakeTimers();
    phone.lastTap = { id: 'n1', data: { type: 'like' } };
    const starts = [];
    for (const after of [0, 10_000, 60_000]) {
      await vi.advanceTimersByTimeAsync(after);
      vi.resetModules();
      const told = vi.fn();
      (await import('./push')).onNotificationTap(told);
      await vi.advanceTimersByTimeAsync(0);
      starts.push(told.mock.calls.length);
    }
    vi.useRealTimers();
    expect(starts).toEqual([1, 1, 0]);
  });

  test('only whole direct messages are handed on', () => {
    const told: unknown[] = [];
    push.onMessagePush(({ message }) => told.push(message.id));
    const whole = { type: 'dm', from: 'u2', username: 'bodil', message: { id: 'm1' } };
    for (const record of [whole, { ...whole, username: '' }, { ...whole, type: 'group' }])
      phone.arrive(record);
    expect(told).toEqual(['m1']);
  });
});
