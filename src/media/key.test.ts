/*
 * Checks which media key is in force after sign-ins, sign-outs, account switches and failed loads,
 * with `fetch` replaced by a stub that answers by token. A test sets up `replies`, lets the key
 * functions run, and reads `asked` to see which tokens were sent. The key lives in module state
 * that outlasts a test, so `beforeEach` signs out first.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '../../tests/wire/setup';
import { setServerUrl } from '#/config';
import {
  currentMediaKey,
  loadCachedMediaKey,
  mediaUrl,
  onMediaKey,
  primeMediaKey,
  readyMediaKeyFor,
  refreshMediaKey,
  reloadMediaKey,
} from './key';

/** What the server says to each token, and how long it takes. */
const replies = new Map<string, { key?: string; after?: Promise<void> }>();
let asked: string[] = [];

beforeEach(async () => {
  vi.stubGlobal('fetch', async (_address: string, { body }: { body: string }) => {
    const { token } = JSON.parse(body) as { token: string };
    asked.push(token);
    const { key, after } = replies.get(token) ?? {};
    await after;
    // A token without an entry gets a reply that counts as no key.
    return Response.json(key ? { key } : { error: 'No such session' });
  });
  await setServerUrl('https://kivo.test/');
  await refreshMediaKey();
  replies.clear();
  asked = [];
});

function later() {
  let arrive = () => {};
  const after = new Promise<void>((resolve) => (arrive = resolve));
  return { after, arrive: () => arrive() };
}

test('addresses carry the key in force, written safely', async () => {
  expect([mediaUrl(''), mediaUrl(null)]).toEqual([null, null]);
  expect(mediaUrl('m1')).toBe('https://kivo.test/media/m1');
  replies.set('a', { key: '1.x y&z' });
  await refreshMediaKey('a', '1');
  expect(mediaUrl('m1')).toBe('https://kivo.test/media/m1?k=1.x%20y%26z');
});

test('the late reply of the account before changes nothing on show but is remembered for it', async () => {
  const told = vi.fn();
  const stop = onMediaKey(told);
  const { after, arrive } = later();
  replies.set('a', { key: '1.late', after });
  replies.set('b', { key: '2.now' });
  // Not awaited, so that `b` is asked while `a` still hangs. That raises `turn`: `1.late` is
  // neither held nor announced, yet still filed under user 1.
  const slow = refreshMediaKey('a', '1');
  expect(await refreshMediaKey('b', '2')).toBe('2.now');
  arrive();
  await slow;
  stop();
  expect(currentMediaKey()).toBe('2.now');
  expect(told.mock.calls).toEqual([['2.now']]);

  asked = [];
  expect(await readyMediaKeyFor('a', '1')).toBe(true);
  expect(currentMediaKey()).toBe('1.late');
  expect(asked).toEqual([]);
});

test('a reply that arrives after the sign-out is not taken', async () => {
  const { after, arrive } = later();
  replies.set('a', { key: '1.late', after });
  const slow = refreshMediaKey('a');
  await refreshMediaKey();
  arrive();
  await slow;
  expect(currentMediaKey()).toBe('');
  // Nothing is held now, so this reads the store: the late key wasn't written there either.
  expect(await loadCachedMediaKey('1')).toBe('');
});

test('a switch to an account that has no key yet waits only so long', async () => {
  const { after, arrive } = later();
  replies.set('c', { key: '3.slow', after });
  // The wait ends after 20 ms but the request runs on, and its key is taken later because no other
  // token was asked for since.
  expect(await readyMediaKeyFor('c', '3', 20)).toBe(false);
  expect(currentMediaKey()).toBe('');
  arrive();
  await vi.waitFor(() => expect(currentMediaKey()).toBe('3.slow'), 15_000);
});

test('a key in plain storage is moved, and only its owner gets it', async () => {
  localStorage.setItem('morvex.mediakey', '1.old');
  // This read moves the value out of plain storage although user 2 can't have it: `1.old` doesn't
  // begin with `2.`.
  expect(await loadCachedMediaKey('2')).toBe('');
  expect(localStorage.getItem('morvex.mediakey')).toBeNull();
  expect(await loadCachedMediaKey('1')).toBe('1.old');

  localStorage.setItem('morvex.mediakeys', '{"9":"9.old","8":"9.old"}');
  await refreshMediaKey();
  expect(await primeMediaKey('8')).toBe(false);
});

test('a picture that failed asks again with the newest token, and a failing server leaves the key', async () => {
  replies.set('a', { key: '1.first' });
  await refreshMediaKey('a', '1');
  replies.set('a', { key: '1.second' });
  expect(await reloadMediaKey()).toBe('1.second');
  // From here `a` gets no key, and an empty answer leaves the held one alone.
  replies.delete('a');
  expect(await reloadMediaKey()).toBe('1.second');
});
