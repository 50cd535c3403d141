import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { setAuthExpiredHandler } from '#/api/request';
import { tokenInForce } from '#/lib/accountInForce';
import type { GroupCall } from '#/lib/calls/call';
import { isRestricted, noteRestrictionError, resetRestriction, setRestriction } from '#/lib/restriction';
import { emitUnanswered, onServerBack } from '#/lib/serverBack';
import { noteServerTime } from '#/lib/serverTime';
import { shellSlots } from '#/lib/shellSlots';
import { social } from '#/social';
import { begin, createShellCore, patch, type ShellCore } from './core';
import { dispatchPollEvent } from './dispatcher';
import { runLongPoll } from './longPoll';

const phone = vi.hoisted(() => ({
  now: 'active',
  picking: false,
  tell: (_: string) => undefined as void,
}));
vi.mock('#/platform/appState', () => ({
  activity: () => phone.now,
  onActivity: (listener: (now: string) => void) => {
    phone.tell = listener;
    return () => undefined;
  },
}));
vi.mock('#/lib/pictures/pickerState', () => ({ pickerActive: () => phone.picking }));
vi.mock('#/lib/restriction', { spy: true });

/** A poll, held until the test answers it. */
interface Held {
  after: string | null;
  /** How long the server may hold it, in seconds. */
  wait: string | null;
  answer(status: number, body?: unknown): void;
  fail(): void;
}

let polls: Held[];
let told: string[];
/** What the server says of the signed-in account. */
let account: object;
let core: ShellCore;
let stop: () => void;
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
const poll = () => polls.at(-1)!;

beforeEach(async () => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  Object.assign(phone, { now: 'active', picking: false });
  polls = [];
  told = [];
  account = {};
  vi.stubGlobal('fetch', (address: string, { signal }: RequestInit) => {
    if (!address.includes('/poll?')) return Promise.resolve(new Response(JSON.stringify({ user: account })));
    return new Promise<Response>((resolve, reject) => {
      const fail = () => reject(new TypeError('network'));
      signal?.addEventListener('abort', fail);
      const query = new URL(address, 'http://server').searchParams;
      const answer = (status: number, body: unknown = {}) =>
        resolve(new Response(typeof body === 'string' ? body : JSON.stringify(body), { status }));
      polls.push({ after: query.get('after'), wait: query.get('wait'), answer, fail });
    });
  });
  vi.spyOn(social, 'presencePing').mockImplementation(async () => (told.push('here'), {}));
  vi.spyOn(social, 'presenceOffline').mockImplementation(async () => (told.push('away'), {}));
  vi.spyOn(social, 'notificationsUnreadCount').mockResolvedValue({ count: 4 });

  tokenInForce.set('token');
  resetRestriction();
  noteServerTime(Date.now() / 1000);
  shellSlots.heard = null;
  core = createShellCore({
    session: { token: 'token', user: { user_id: 'u1', username: 'anna' } },
    onSessionChange: () => undefined,
  } as never);
  const end = begin(core);
  stop = runLongPoll(core, async (event) => void told.push(event.type));
  await pass();
  return () => {
    stop();
    end();
    vi.unstubAllGlobals();
    vi.useRealTimers();
  };
});

test('events reach their owners in order, after the pages were told once to load again', async () => {
  expect(told).toEqual(['here']);
  expect(poll().after).toBe('-1');
  poll().answer(200, { cursor: 0 });
  await pass();
  expect(poll().after).toBe('0');

  const events = [{ type: 'dm', from: 'u1' }, { type: 'dm', from: 'u1' }, { type: 'notify' }];
  poll().answer(200, { events });
  await pass();
  expect(poll().after).toBe('0');
  expect(told).toEqual(['here', 'dm', 'dm', 'notify']);
  expect({ ...core.refresh.get(), ...core.counts.get() }).toMatchObject({
    threadRefreshKey: 1,
    messagesRefreshKey: 1,
    notifCount: 4,
  });
});

test('after a slow first answer the poll looks for what nobody was told meanwhile', async () => {
  await pass(9_000);
  account = { username: 'new.anna', name: 'Anna' };
  poll().answer(200, { cursor: 8 });
  await pass();
  expect(core.refresh.get()).toMatchObject({ threadRefreshKey: 1, messagesRefreshKey: 1 });
  expect(core.host.session.user.username).toBe('new.anna');
});

test.each([
  ['a session that has ended', () => poll().answer(401), 5000],
  ['a refusal without a reason', () => poll().answer(403, 'no JSON'), 5000],
  ['a server in trouble', () => poll().answer(502), 3000],
  ['an answer that can’t be read', () => poll().answer(200, '<html>'), 2000],
  ['no network', () => poll().fail(), 2000],
  ['silence for 40 seconds', () => void vi.advanceTimersByTime(40_000), 2000],
])('after %s the poll waits', async (what, happen, ms) => {
  const onExpired = vi.fn();
  setAuthExpiredHandler(onExpired);
  happen();
  await pass(ms - 1);
  expect(polls).toHaveLength(1);
  await pass(1);
  expect(polls).toHaveLength(2);
  expect(onExpired).toHaveBeenCalledTimes(what.startsWith('a session') ? 1 : 0);
  setAuthExpiredHandler(null);
});

test('a refusal that names a time-out is handed on', async () => {
  const error = 'RESTRICTED|99999999999|Spam';
  poll().answer(403, { error });
  await pass();
  expect(noteRestrictionError).toHaveBeenCalledWith(error, 'token');
});

test('the poll asks at once when the user comes back to the app, and only that once', async () => {
  phone.tell('active');
  await pass();
  expect(polls).toHaveLength(2);
  expect({ ...core.refresh.get(), ...core.counts.get() }).toMatchObject({
    threadRefreshKey: 1,
    messagesRefreshKey: 1,
  });
  poll().fail();
  await pass(1000);
  expect(polls).toHaveLength(2);
  // Nothing is under way now, so the next failure waits as ever.
  phone.tell('active');
  await pass();
  expect(polls).toHaveLength(3);
  poll().fail();
  await pass(1999);
  expect(polls).toHaveLength(3);
});

test('an email that was changed on another phone is known when the app comes back', async () => {
  const onSessionChange = vi.fn();
  core.host = { ...core.host, onSessionChange };
  account = { user_id: 'u1', username: 'anna', email: 'new@example.com' };
  phone.tell('active');
  await pass();
  expect(core.host.session.user).toMatchObject({ username: 'anna', email: 'new@example.com' });
  phone.tell('active');
  await pass();
  expect(onSessionChange).toHaveBeenCalledTimes(1);
});

test.each([
  ['no network', () => poll().fail()],
  ['a gateway without its server', () => poll().answer(502, '<html>')],
])('what a start with %s has missed loads once the server is there', async (_, happen) => {
  const back = vi.fn();
  onTestFinished(onServerBack(back));
  happen();
  await pass(3000);
  poll().answer(200, { cursor: 1, events: [] });
  await pass();
  expect({ ...core.refresh.get(), ...core.counts.get() }).toMatchObject({
    threadRefreshKey: 1,
    notifCount: 4,
  });
  expect(back).toHaveBeenCalledTimes(1);
  poll().fail();
  await pass(2000);
  poll().answer(200);
  await pass();
  expect({ ...core.refresh.get(), ...core.counts.get() }).toMatchObject({
    threadRefreshKey: 1,
  });
});

test('a gap that only other calls have noticed is told once, and ever later while calls go on failing', async () => {
  const back = vi.fn();
  onTestFinished(onServerBack(back));
  poll().answer(200, { cursor: 1 });
  await pass();
  emitUnanswered();
  emitUnanswered();
  await pass(1000);
  expect(polls.map(({ wait }) => wait)).toEqual(['25', '25', '0']);
  poll().fail();
  emitUnanswered();
  await pass(2000);
  expect(back).not.toHaveBeenCalled();
  // The call without an answer may have asked about the account, such as at the start.
  account = { username: 'new.anna' };
  poll().answer(200);
  await pass();
  expect(back).toHaveBeenCalledTimes(1);
  expect(core.host.session.user.username).toBe('new.anna');
  expect(poll().wait).toBe('25');
  await pass(20_000);
  expect(polls).toHaveLength(5);

  const stopFailing = onServerBack(emitUnanswered);
  emitUnanswered();
  for (let second = 0; second < 60; second += 1) {
    await pass(1000);
    if (poll().wait === '0') poll().answer(200);
  }
  stopFailing();
  expect(back.mock.calls.length).toBeLessThan(8);
});

test('after a long silence everything loads again: the server may have forgotten some events', async () => {
  poll().answer(200, { cursor: 1, events: [] });
  await pass();
  expect({ ...core.refresh.get(), ...core.counts.get() }).toMatchObject({
    threadRefreshKey: 0,
    notifCount: 0,
  });
  for (let minute = 0; minute < 10; minute += 1) await pass(60_000);
  expect(poll().wait).toBe('0');
  const missed = vi.spyOn(social, 'missedEvents').mockResolvedValue({ events: [{ type: 'story_activity' }] });
  told = [];
  poll().answer(200, { events: [{ type: 'typing', from: 'u2' }] });
  await pass();
  expect(missed).toHaveBeenCalledOnce();
  expect(told.toSorted()).toEqual(['highlights', 'story_activity', 'story_activity', 'story_new', 'typing']);
  expect({ ...core.refresh.get(), ...core.counts.get() }).toMatchObject({
    threadRefreshKey: 1,
    messagesRefreshKey: 1,
    notifCount: 4,
  });
});

test('a call from before a long silence is over, and one that was placed since goes on', async () => {
  stop();
  stop = runLongPoll(core, (event) => dispatchPollEvent(core, event));
  const peer = { user_id: 'u2', username: 'bodil', name: 'Bodil' };
  const directCall = { room: 'old', peer, video: false, role: 'callee', phase: 'incoming' } as const;
  const groupCall: GroupCall = { group_id: 'g1', name: 'Trip', video: false, phase: 'active', peers: [] };
  await pass();
  poll().answer(200, { cursor: 1, events: [] });
  await pass();
  patch(core.calls, { directCall, groupCall });
  for (let minute = 0; minute < 10; minute += 1) await pass(60_000);
  vi.spyOn(social, 'missedEvents').mockResolvedValue({ events: [] });
  patch(core.calls, { directCall: { ...directCall, room: 'new' } });
  poll().answer(200, { events: [] });
  await pass();
  expect(core.calls.get()).toMatchObject({ directCall: { room: 'new' }, groupCall: null });
  for (let minute = 0; minute < 10; minute += 1) await pass(60_000);
  poll().answer(200, { events: [] });
  await pass();
  expect(core.calls.get().directCall).toBeNull();
});

test('a shell that is built anew misses nothing that happens meanwhile; after a while the screens load anyway', async () => {
  poll().answer(200, { cursor: 7, events: [] });
  await pass();
  const rebuild = async (ms: number) => {
    stop();
    await pass(ms);
    stop = runLongPoll(core, async () => undefined);
    await pass();
    return poll().after;
  };
  expect([await rebuild(100), await rebuild(60_000)]).toEqual(['7', '-1']);
});

test.each([-8_000, 600_000])('a call goes on when the clock is set by %i ms meanwhile', async (ms) => {
  stop();
  stop = runLongPoll(core, (event) => dispatchPollEvent(core, event));
  const peer = { user_id: 'u2', username: 'bodil', name: 'Bodil' };
  const directCall = { room: 'r1', peer, video: false, role: 'callee', phase: 'connected' } as const;
  await pass();
  poll().answer(200, { cursor: 1, events: [], now: Date.now() / 1000 });
  await pass();
  patch(core.calls, { directCall });
  await pass(5_000);
  const now = Date.now() / 1000;
  vi.setSystemTime(Date.now() + ms);
  for (const later of [0, 1]) {
    poll().answer(200, { events: [], now: now + later });
    await pass();
  }
  expect(core.calls.get()).toMatchObject({ directCall });
  expect(poll().wait).toBe('25');
});

test('a call that has ended while the computer slept ends here, too, and the server hears of it', async () => {
  const hangUp = vi.spyOn(social, 'callHangup').mockResolvedValue({});
  const peer = { user_id: 'u2', username: 'bodil', name: 'Bodil' };
  const now = Date.now() / 1000;
  poll().answer(200, { cursor: 1, events: [], now });
  await pass();
  patch(core.calls, { directCall: { room: 'r1', peer, video: false, role: 'callee', phase: 'connected' } });
  vi.setSystemTime(Date.now() + 3_600_000);
  // It was written before.
  poll().answer(200, { events: [], now: now + 25 });
  await pass();
  expect(poll().wait).toBe('0');
  poll().answer(200, { events: [], now: now + 3_600 });
  await pass();
  expect(core.calls.get().directCall).toBeNull();
  expect(hangUp).toHaveBeenCalledWith('token', 'r1', 'hangup');
});

test.each([-5, 5])('a time-out ends by the server’s clock when that is %i hours off', async (hours) => {
  const now = Date.now() / 1000 + hours * 3_600;
  poll().answer(200, { cursor: 1, events: [], now });
  await pass();
  setRestriction({ until: now + 60 });
  expect(isRestricted()).toBe(true);
  // The network sets it right.
  vi.setSystemTime(now * 1000);
  setRestriction({ until: now + 60 });
  expect(isRestricted()).toBe(true);
  setRestriction({ until: now - 60 });
  expect(isRestricted()).toBe(false);
});

test('the user is away when the app is, but not while choosing a picture', async () => {
  phone.now = 'background';
  phone.picking = true;
  phone.tell('background');
  await pass(10_000);
  expect(told).toEqual(['here', 'here', 'here']);
  phone.picking = false;
  phone.tell('background');
  await pass(30_000);
  expect(told).toEqual(['here', 'here', 'here', 'away']);
});

test('what arrives after the account was left reaches nobody', async () => {
  poll().answer(200, { cursor: 5, events: [{ type: 'dm', from: 'u2' }] });
  stop();
  await pass(60_000);
  expect(told).toEqual(['here', 'away']);
  expect(core.refresh.get().threadRefreshKey).toBe(0);
  expect(polls).toHaveLength(1);
});
