import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { DmMessage } from '#/contract/chat';
import type * as Tables from '#/crypto/tables';
import type * as SessionEnd from '../sessionEnd';
import type * as Cache from './threadCache';

const KEY = 'tv.threadCache.v1';
const SECRET = { mk: 'the-file-key', mp: 'the-prefix', mime: 'image/jpeg' };

const phone = {
  plain: new Map<string, string>(),
  secret: new Map<string, string>(),
  /** Reading waits for it. */
  disk: Promise.resolve(),
  leave: () => undefined as void,
  otherTabs: false,
};
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => {
    await phone.disk;
    return phone.plain.get(key) ?? null;
  },
  set: async (key: string, value: string) => void phone.plain.set(key, value),
}));
vi.mock('#/tokenStore', () => ({
  getSecret: async (name: string) => phone.secret.get(name) ?? '',
  putSecret: async (name: string, value: string) => void phone.secret.set(name, value),
}));
vi.mock('#/platform/appState', () => ({
  onActivity: (listener: (now: string) => void) => {
    phone.leave = () => listener('background');
  },
}));

vi.mock('#/platform/otherTabs', () => ({ watchOtherTabs: () => () => phone.otherTabs }));

let cache: typeof Cache;
let endSession: typeof SessionEnd.endSession;
let known: typeof Tables.knownMessages;

beforeEach(() => {
  phone.plain.clear();
  phone.secret.clear();
  phone.disk = Promise.resolve();
  phone.otherTabs = false;
  return restart();
});

async function restart() {
  vi.resetModules();
  cache = await import('./threadCache');
  endSession = (await import('../sessionEnd')).endSession;
  known = (await import('#/crypto/tables')).knownMessages;
}

const loaded = () => new Promise<void>((resolve) => void cache.onThreadCacheLoaded(resolve));
const idsOf = (key: string | null) => cache.getThreadCache(key)?.msgs?.map((row) => row.id);
const message = (id: string, fields: Partial<DmMessage> = {}) =>
  ({ id, from: 'them', kind: 'text', text: id, created_at: Number(id) || 0, ...fields }) as DmMessage;
const messages = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => message(String(from + index)));

test('45 threads of 40 messages are kept, whoever reads them', () => {
  for (let number = 0; number < 45; number += 1)
    cache.putThreadCache(`t${number}`, { msgs: messages(0, 60) });
  cache.putThreadCache('t1', { theme: 'sea' });
  cache.getThreadCache('t0');
  cache.putThreadCache('t45', {});
  expect(cache.getThreadCache('t0')).toBeNull();
  expect(cache.getThreadCache('t1')).toMatchObject({ theme: 'sea' });
  expect(idsOf('t1')).toEqual(messages(20, 60).map(({ id }) => id));
});

describe('after a restart', () => {
  test('threads are there again with what opens their media, which plain storage never holds', async () => {
    const photo = message('1', {
      kind: 'image',
      media_secret: SECRET,
      pmeta: { ...SECRET, alb: 'a:0:2' },
      enc_n: 'n',
    });
    cache.putThreadCache('t', { msgs: [photo], theme: 'sea' });
    await cache.flushThreadCache();
    expect(phone.plain.get(KEY)).not.toMatch(/the-file-key|the-prefix/);
    expect(photo.pmeta).toMatchObject(SECRET);

    await restart();
    await loaded();
    const [row] = cache.getThreadCache('t')?.msgs ?? [];
    expect(row).toMatchObject({ media_secret: SECRET, pmeta: { alb: 'a:0:2' } });
    expect(known.has('1')).toBe(true);
  });

  test('media whose secret is lost has to come from the server again', async () => {
    cache.putThreadCache('t', {
      msgs: [message('1', { kind: 'voice', media_secret: SECRET, enc_n: 'n' }), message('2', { enc_n: 'n' })],
    });
    await cache.flushThreadCache();
    phone.secret.clear();
    await restart();
    await loaded();
    expect(idsOf('t')).toEqual(['1', '2']);
    expect([...known.keys()]).toEqual(['2']);
    cache.putThreadCache('t', { msgs: [...(cache.getThreadCache('t')?.msgs ?? []), message('3')] });
    expect([...known.keys()]).toEqual(['2']);
  });

  test('a damaged store is an empty one', async () => {
    phone.plain.set(KEY, '{"t":');
    await loaded();
    expect(cache.threadCacheLoaded()).toBe(true);
    expect(cache.getThreadCache('t')).toBeNull();
  });
});

test('saving before the store is read writes nothing over it', async () => {
  const stored = {
    old: { at: 1, msgs: [message('1')] },
    both: { at: 1, font: 'hand', theme: 'sea' },
    gone: { at: 1 },
  };
  phone.plain.set(KEY, JSON.stringify(stored));
  let read = () => undefined as void;
  phone.disk = new Promise((resolve) => (read = () => resolve()));

  cache.putThreadCache('both', { theme: 'moon' });
  cache.dropThreadCache('gone');
  phone.leave();
  const saved = cache.flushThreadCache();
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(phone.plain.get(KEY)).toBe(JSON.stringify(stored));
  read();
  await saved;
  expect(JSON.parse(phone.plain.get(KEY) ?? '')).toEqual({
    old: stored.old,
    both: { at: expect.any(Number) as number, font: 'hand', theme: 'moon' },
  });
});

test('the threads of an account that has left the phone are gone, also those that were not read yet', async () => {
  const [gone, stays] = ['session-one-', 'session-two-'];
  const keys = [cache.threadKey(gone, 'bo'), cache.groupThreadKey(gone, 'g1'), cache.threadKey(stays, 'bo')];
  phone.plain.set(KEY, JSON.stringify(Object.fromEntries(keys.map((key) => [key, { at: 1 }]))));
  endSession(gone);
  cache.forgetThreads();
  await loaded();
  cache.putThreadCache(cache.threadKey(gone, 'cy'), { msgs: [message('1')] });
  await cache.flushThreadCache();
  expect(Object.keys(JSON.parse(phone.plain.get(KEY) ?? '') as object)).toEqual([keys[2]]);
});

test('a change is saved some seconds later, or when the app is left', async () => {
  await loaded();
  vi.useFakeTimers();
  cache.putThreadCache('a', {});
  await vi.advanceTimersByTimeAsync(7_900);
  expect(phone.plain.has(KEY)).toBe(false);
  await vi.advanceTimersByTimeAsync(200);
  expect(phone.plain.get(KEY)).toContain('"a"');
  cache.putThreadCache('b', {});
  phone.leave();
  await vi.advanceTimersByTimeAsync(0);
  expect(phone.plain.get(KEY)).toContain('"b"');

  // What was cleared away, or belongs to an account that has left, isn't kept by whatever comes next.
  cache.dropThreadCache('b');
  cache.putThreadCache('c', {});
  await vi.advanceTimersByTimeAsync(400);
  expect(phone.plain.get(KEY)).not.toContain('"b"');

  // An open list of chats brings the same messages again and again.
  const recent = [{ user: { user_id: 'bo' }, messages: [message('1')] }];
  for (let load = 0; load < 3; load += 1) {
    await cache.addRecentToCache('a-long-session-token', recent);
    await vi.advanceTimersByTimeAsync(5_000);
  }
  expect(phone.plain.get(KEY)).toContain('|bo"');
  vi.useRealTimers();
});

describe('messages that arrive', () => {
  const key = () => cache.threadKey('a-long-session-token', 'bo');

  test('are added once, also when a row was first shown under an id of its own', async () => {
    cache.putThreadCache(key(), { msgs: [{ ...message('local'), server_id: '7' }] });
    const event = (id: string) => ({ from: 'bo', message: message(id) });
    const decrypt = async (raw: DmMessage) => (raw.id === '9' ? null : { ...raw, justArrived: true });
    for (const id of ['7', '8', '8', '9'])
      await cache.cacheIncomingDm('a-long-session-token', event(id), decrypt);
    expect(idsOf(key())).toEqual(['local', '8']);
    expect(cache.getThreadCache(key())?.msgs?.[1]).not.toHaveProperty('justArrived');
  });

  test('by the chat list take their place by time, and push no chat out', async () => {
    for (let number = 0; number < 43; number += 1) cache.putThreadCache(`other ${number}`, {});
    cache.putThreadCache(key(), { msgs: messages(5, 8) });
    const at = (name: string) => cache.getThreadCache(cache.threadKey('a-long-session-token', name))?.at;
    const seenAt = at('bo');
    const chats = ['newest', 'bo', 'no room'].map((user_id) => ({
      user: { user_id },
      messages: messages(3, 6),
    }));
    for (let load = 0; load < 2; load += 1) await cache.addRecentToCache('a-long-session-token', chats);
    expect(idsOf(key())).toEqual(['3', '4', '5', '6', '7']);
    expect([at('newest'), at('bo'), at('no room')]).toEqual([0, seenAt, undefined]);
    cache.putThreadCache('one more', {});
    expect([at('newest'), cache.getThreadCache('other 0')]).toEqual([undefined, expect.anything()]);
  });
});

test('two tabs keep what either has put, and bring back no account that was logged out in the other one', async () => {
  const photo = message('3', { kind: 'image', media_secret: SECRET });
  const keys = [cache.threadKey('that leaves', 'a'), cache.threadKey('that stays', 'a'), 'another'] as const;
  const [gone, chat, other] = keys;
  cache.putThreadCache(gone, { msgs: [message('1')] });
  cache.putThreadCache(chat, { msgs: [message('2')] });
  await cache.flushThreadCache();
  const first = { ...cache, endSession };
  await restart();
  await loaded();
  phone.otherTabs = true;
  first.endSession('that leaves');
  first.forgetThreads();
  first.putThreadCache(chat, { msgs: [message('2'), photo] });
  await first.flushThreadCache();
  cache.putThreadCache(other, { msgs: [message('4')] });
  await cache.flushThreadCache();
  expect(keys.map(idsOf)).toEqual([undefined, ['2', '3'], ['4']]);
  expect(cache.getThreadCache(chat)?.msgs?.[1]).toMatchObject({ media_secret: SECRET });
  expect(Object.keys(JSON.parse(phone.plain.get(KEY) ?? '{}') as object)).toEqual([chat, other]);
});
