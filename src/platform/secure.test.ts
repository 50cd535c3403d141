import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { inStore } from './database';
import type * as Secure from './secure.web';

let secure: typeof Secure;

beforeEach(async () => {
  vi.resetModules();
  secure = await import('./secure.web');
});
afterEach(() => vi.unstubAllGlobals());

test('a secret is read back after a restart, and lies sealed in the database', async () => {
  await secure.set('morvex.tok.7', 'the token');

  vi.resetModules();
  const restarted = await import('./secure.web');
  expect(await restarted.get('morvex.tok.7')).toBe('the token');

  const stored = await inStore<{ data: ArrayBuffer }>('secrets', 'readonly', (store) =>
    store.get('morvex.tok.7'),
  );
  expect(Buffer.from(stored.data).toString('latin1')).not.toContain('the token');
  const key = await inStore<CryptoKey>('keys', 'readonly', (store) => store.get('master'));
  expect(key.extractable).toBe(false);

  await restarted.remove('morvex.tok.7');
  expect(await restarted.get('morvex.tok.7')).toBeNull();
});

test('a sealed value that was moved to another key does not open', async () => {
  await secure.set('mine', 'the token');
  const sealed = await inStore<unknown>('secrets', 'readonly', (store) => store.get('mine'));
  await inStore('secrets', 'readwrite', (store) => store.put(sealed, 'yours'));
  expect(await secure.get('yours')).toBeNull();
});

test('two tabs that start together seal with the same key', async () => {
  await inStore('keys', 'readwrite', (store) => store.clear());
  vi.resetModules();
  const other = await import('./secure.web');
  await Promise.all([secure.set('one', '1'), other.set('two', '2')]);
  expect([await other.get('one'), await secure.get('two')]).toEqual(['1', '2']);
});

test('a key of other characters is refused, and an unsafe page has no secure storage', async () => {
  await expect(secure.set('a key', 'value')).rejects.toThrow('Not a key');

  vi.stubGlobal('crypto', { getRandomValues: crypto.getRandomValues.bind(crypto) });
  vi.resetModules();
  const unsafe = await import('./secure.web');
  expect(await unsafe.available()).toBe(false);
  await expect(unsafe.set('key', 'value')).rejects.toThrow();
});

test('a database that can’t be opened just now still holds its secrets, and one that never opens has none', async () => {
  const plain = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => plain.get(key) ?? null,
    setItem: (key: string, value: string) => plain.set(key, value),
  });
  const opening = vi.spyOn(indexedDB, 'open');
  const fail = () => {
    const request = { error: new Error('busy') } as unknown as IDBOpenDBRequest;
    queueMicrotask(() => request.onerror?.(new Event('error')));
    return request;
  };
  opening.mockImplementationOnce(fail);
  expect(await secure.available()).toBe(false);
  await secure.set('morvex.tok.7', 'the token');

  vi.resetModules();
  const restarted = await import('./secure.web');
  opening.mockImplementationOnce(fail);
  await expect(restarted.available()).rejects.toThrow('busy');
  expect(await restarted.available()).toBe(true);
});
