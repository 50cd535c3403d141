import { beforeEach, expect, test, vi } from 'vitest';
import '../../tests/wire/setup';
import type * as Snaps from './snaps';

const tabs = vi.hoisted(() => ({ others: false }));
vi.mock('#/platform/otherTabs', () => ({ watchOtherTabs: () => () => tabs.others }));

const HOUR = 3_600_000;
const KEY = 'tv.snap.v1';
let snaps: typeof Snaps;

/** As after a start of the app. */
async function restart() {
  vi.resetModules();
  snaps = await import('./snaps');
}
const stored = () => JSON.parse(localStorage.getItem(KEY) ?? '{}') as Record<string, { v: unknown }>;

beforeEach(async () => {
  vi.useFakeTimers({ now: 1_000 * HOUR });
  localStorage.clear();
  tabs.others = false;
  await restart();
});

test('a list is there after a restart, for its account and for so long', async () => {
  snaps.putSnap('0123456789abcdef', 'home', ['post']);
  snaps.putSnap('', 'home', ['nobody']);
  await vi.advanceTimersByTimeAsync(1_200);
  await restart();
  await snaps.snapsLoaded();
  expect(snaps.getSnap('0123456789abcdef', 'home')).toEqual(['post']);
  expect(snaps.getSnap('another account', 'home')).toBeNull();
  expect(snaps.getSnap('', 'home')).toBeNull();

  vi.setSystemTime(1_007 * HOUR);
  expect(snaps.getSnap('0123456789abcdef', 'home')).toBeNull();
  expect(snaps.getSnap('0123456789abcdef', 'home', 24 * HOUR)).toEqual(['post']);
  expect(snaps.getSnap('0123456789abcdef', 'home', 0)).toEqual(['post']);
});

test('what is put or taken out while the stored lists are read wins over them', async () => {
  const old = { at: Date.now(), v: 'old' };
  localStorage.setItem(KEY, JSON.stringify({ 't|home': old, 't|chats': old, 't|moments': old }));
  snaps.putSnap('t', 'home', 'new');
  snaps.putSnap('t', 'chats', null);
  await vi.advanceTimersByTimeAsync(1_200);
  expect([snaps.getSnap('t', 'home'), snaps.getSnap('t', 'chats')]).toEqual(['new', null]);
  expect(Object.keys(stored()).sort()).toEqual(['t|home', 't|moments']);
});

test('only the newest 24 are stored, and none with what opens encrypted media', async () => {
  const message = { id: 'm', media_secret: { mk: 'k' }, pmeta: { mk: 'k', mp: 'p', alb: 'a:0:2' } };
  for (let i = 0; i < 25; i += 1) {
    snaps.putSnap(`t${i}`, 'chats', { recent: [message] });
    await vi.advanceTimersByTimeAsync(1);
  }
  await vi.advanceTimersByTimeAsync(1_200);
  expect(Object.keys(stored())).toHaveLength(24);
  expect(stored()['t0|chats']).toBeUndefined();
  expect(stored()['t24|chats']?.v).toEqual({ recent: [{ id: 'm', pmeta: { alb: 'a:0:2' } }] });
  expect(snaps.getSnap('t0', 'chats')).toEqual({ recent: [message] });
});

test('a list of another form counts as absent', async () => {
  snaps.putSnap('t', 'home', ['post']);
  await vi.advanceTimersByTimeAsync(1_200);
  const entry = stored()['t|home'];
  const older = { ...entry, form: 0 };
  const oldest = { ...entry, form: undefined };
  localStorage.setItem(KEY, JSON.stringify({ 't|home': entry, 'a|home': older, 'b|home': oldest }));
  await restart();
  await snaps.snapsLoaded();
  expect(['t', 'a', 'b'].map((token) => snaps.getSnap(token, 'home'))).toEqual([['post'], null, null]);
});

test('two tabs keep what either has put, and bring back no account that was logged out in the other one', async () => {
  snaps.putSnap('an account that leaves', 'home', ['private']);
  snaps.putSnap('one that stays', 'home', ['old']);
  await vi.advanceTimersByTimeAsync(1_200);
  const first = snaps;
  await restart();
  await snaps.snapsLoaded();
  tabs.others = true;
  first.forgetSnaps('an account that leaves');
  first.putSnap('one that stays', 'home', ['new']);
  await vi.advanceTimersByTimeAsync(1_200);
  snaps.putSnap('one that stays', 'chats', ['chat']);
  await vi.advanceTimersByTimeAsync(1_200);
  expect(Object.values(stored()).map(({ v }) => v)).toEqual([['chat'], ['new']]);
  expect(snaps.getSnap('one that stays', 'home')).toEqual(['new']);
});
