/*
 * Drives the life of an account's keys, from loading and publishing to log-out, with the server,
 * the token store and the key-value store mocked. Timers are fake, so the pauses between
 * publishing attempts pass at once. The state module keeps its account between tests, so each one
 * ends by locking it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { deviceKeys } from './directory';
import { api } from './keysApi';
import { newIdentity, toB64 } from './primitives';
import { dropSecret, putSecret, readSecret } from '#/tokenStore';
import * as curve from '#/platform/curve';
import { initE2EE, lockE2EE, whenReady } from './state';

/**
 * Mock factories are lifted above the imports, so what they use has to be hoisted with them.
 */
const plain = vi.hoisted(() => new Map<string, string>());
vi.mock('./keysApi', () => ({ api: vi.fn() }));
vi.mock('#/tokenStore', () => ({
  readSecret: vi.fn(async () => ''),
  putSecret: vi.fn(),
  dropSecret: vi.fn(),
}));
vi.mock('#/platform/kv', () => ({ get: async (key: string) => plain.get(key) ?? null, set: vi.fn() }));

const server = vi.mocked(api as (path: string, body: object) => Promise<unknown>);

beforeEach(() => {
  vi.useFakeTimers();
  server.mockReset();
});
afterEach(() => {
  lockE2EE();
  vi.useRealTimers();
});

test('publishing a key is tried seven times, and no more once the account has left', async () => {
  server.mockRejectedValue(new Error('offline'));
  await initE2EE('token-1', 'u1');
  // The pauses grow by 1.5 s each: 1.5, 3, 4.5, 6, 7.5 and 9 s add up to 31.5 s, so the seventh
  // attempt is still 100 ms away.
  await vi.advanceTimersByTimeAsync(31_400);
  expect(server).toHaveBeenCalledTimes(6);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(server).toHaveBeenCalledTimes(7);

  await initE2EE('token-2', 'u1');
  lockE2EE();
  await vi.advanceTimersByTimeAsync(60_000);
  // The eighth call is the first attempt for token-2; after its pause the loop finds the account
  // gone and stops.
  expect(server).toHaveBeenCalledTimes(8);
});

test('whoever waits for the keys of an account gets those of the account in force', async () => {
  server.mockResolvedValue({});
  const first = initE2EE('token-1', 'u1');
  const second = initE2EE('token-2', 'u2');
  // The first start finds its account replaced and waits for the second, so both get the very same
  // object.
  expect(await first).toBe(await second);
  expect(await whenReady()).toMatchObject({ uid: 'u2', token: 'token-2' });

  const left = initE2EE('token-3', 'u3');
  lockE2EE();
  await expect(left).rejects.toThrow('Private messaging is not ready yet');
});

test('keys that can’t be read now are not replaced; the next use tries again', async () => {
  server.mockResolvedValue({});
  vi.mocked(putSecret).mockClear();
  vi.mocked(readSecret).mockRejectedValueOnce(new Error('locked'));
  await expect(initE2EE('token-1', 'u1')).rejects.toThrow('locked');
  expect(putSecret).not.toHaveBeenCalled();
  // The failed start cleared its promise but left the account, which lets whenReady begin anew.
  expect(await whenReady()).toMatchObject({ uid: 'u1' });
});

test('the public key is worked out once only, and never outlives its secret', async () => {
  server.mockResolvedValue({});
  const kept = new Map<string, string>();
  vi.mocked(readSecret).mockImplementation(async (name) => kept.get(name) ?? '');
  vi.mocked(putSecret).mockImplementation(async (name, value) => void kept.set(name, value));
  vi.mocked(dropSecret).mockImplementation(async (name) => void kept.delete(name));
  const first = await initE2EE('token-1', 'u1');
  lockE2EE();
  // As an older version left it.
  kept.delete('e2ee.pk.u1');
  // Set up after the first sign-in, whose new pair would otherwise count too.
  const worked = vi.spyOn(curve, 'publicKeyOf');
  expect((await initE2EE('token-1', 'u1')).id).toEqual(first.id);
  lockE2EE();
  expect((await initE2EE('token-1', 'u1')).id).toEqual(first.id);
  expect(worked).toHaveBeenCalledTimes(1);
  lockE2EE();
  // With the device id missing, the rest of the old pair is dropped and a new one made; the last
  // sign-in shows that the stored public key changed with it.
  kept.delete('e2ee.dev.u1');
  const { id } = await initE2EE('token-1', 'u1');
  lockE2EE();
  expect((await initE2EE('token-1', 'u1')).id).toEqual(id);
  expect(id).not.toEqual(first.id);
  worked.mockRestore();
});

test("messages needn't wait for the network when a key of their sender was ever seen", async () => {
  const { pk } = newIdentity();
  // "u22" begins with "u2" as well, and its device must not turn up among those of "u2".
  plain.set('morvex.e2ee.pins', JSON.stringify({ 'u2:phone': toB64(pk), 'u22:phone': 'x' }));
  // Never settles, so anything that waited for the server would hang the test.
  server.mockImplementation(() => new Promise(() => undefined));
  await initE2EE('token-1', 'u1');
  const keys = await deviceKeys(['u2', 'u1', 'u2', ''], 300_000, true);
  expect([...keys.keys()]).toEqual(['u2', 'u1']);
  expect(keys.get('u2')).toEqual([{ id: 'u2:phone', pk }]);
  expect(keys.get('u1')).toHaveLength(1);
  expect(server).toHaveBeenLastCalledWith('/keys/get', { token: 'token-1', user_ids: ['u2', 'u1'] });
});
