import { beforeEach, expect, test, vi } from 'vitest';
import type { DmMessage } from '#/contract/chat';
import { initE2EE, lockE2EE } from '#/crypto/state';
import { onIncomingDm } from '#/lib/chat/incomingBus';
import { endSession } from '#/lib/sessionEnd';
import { forgetSnaps, getSnap } from '#/lib/snaps';
import { social } from '#/social';
import { forgetChats } from '../conversation/open';
import { getThreadCache, threadKey } from '../threadCache';
import { chatList } from './chatList';
import { warmChats } from './warmUp';

vi.mock('#/platform/kv', () => {
  const nothing = async () => null;
  return { get: nothing, set: nothing, remove: nothing };
});
vi.mock('#/platform/appState', () => ({ onActivity: vi.fn() }));
vi.mock('#/crypto/keysApi', () => ({ api: async () => ({}) }));

const BO = { user_id: 'u2', username: 'bo' };
const message = (at: number, from = 'them') =>
  ({ id: `m${at}`, from, kind: 'text', text: `text ${at}`, created_at: at }) as DmMessage;
const chat = (thread_id: string, fields: object = {}) =>
  ({ thread_id, user: BO, unread: 1, last_at: 10, preview: 'hi', muted_msgs: false, ...fields }) as never;
const reply = (chats: never[], messages: DmMessage[] = []) => ({
  chats,
  requests: [],
  recent: messages.length > 0 ? [{ thread_id: 't1', user: BO as never, messages }] : [],
});
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

let count = 0;
let token: string;
beforeEach(() => {
  vi.useFakeTimers();
  vi.restoreAllMocks();
  token = `session ${(count += 1)}`.padStart(12, '-');
  vi.spyOn(social, 'dmList').mockResolvedValue(reply([chat('t1'), chat('t2', { muted_msgs: true })]));
  vi.spyOn(social, 'groupList').mockResolvedValue({ groups: [{ group_id: 'g1', unread: 2 } as never] });
  return () => void vi.useRealTimers();
});

test('five messages within a second cost two loads of each list', async () => {
  const list = chatList(token);
  for (let news = 0; news < 5; news += 1) {
    // The badge, the page and the assistant each ask.
    for (let asker = 0; asker < 3; asker += 1) void list.loadSoon();
    await pass(200);
  }
  await pass(5_000);
  expect(social.dmList).toHaveBeenCalledTimes(2);
  expect(social.groupList).toHaveBeenCalledTimes(2);
  expect(list.get().unread).toBe(2);

  void list.loadSoon();
  await pass();
  await list.load();
  expect(social.dmList).toHaveBeenCalledTimes(4);
});

test('the badge and the page, which hear of the same message, share one load', async () => {
  const list = chatList(token);
  for (const people of [false, true]) void list.loadSoon(people);
  await pass(5_000);
  expect(social.dmList).toHaveBeenCalledTimes(1);
});

test('nobody being online is known once the friends were asked for', async () => {
  const presence = vi.spyOn(social, 'presence').mockRejectedValueOnce(new Error('away'));
  presence.mockResolvedValue({ friends: [] });
  vi.spyOn(social, 'notesFeed').mockResolvedValue({ mine: null, friends: [] });
  const list = chatList(token);
  const known: boolean[] = [];
  for (const people of [false, true, true, false]) {
    await list.load(people);
    known.push(list.get().friendsReady);
  }
  expect(known).toEqual([false, false, true, true]);
});

test('a question asked while a load runs gets the answer of the next one', async () => {
  const list = chatList(token);
  let answer = (_: ReturnType<typeof reply>) => undefined as void;
  const slow = new Promise<ReturnType<typeof reply>>((resolve) => (answer = resolve));
  vi.mocked(social.dmList).mockReturnValueOnce(slow);
  void list.load();
  let done = false;
  const pulled = list.load().then(() => (done = true));
  answer(reply([]));
  await pass();
  await pulled;
  expect([done, list.get().chats.length]).toEqual([true, 2]);
});

test('a full list is emptied by the second empty reply only, and a failed load empties nothing', async () => {
  const list = chatList(token);
  await list.load();
  vi.mocked(social.groupList).mockResolvedValue({ groups: [] });
  await list.load();
  const shown: number[][] = [];
  for (const chats of [[], null, [chat('t1')], [], []]) {
    if (chats) vi.mocked(social.dmList).mockResolvedValueOnce(reply(chats));
    else vi.mocked(social.dmList).mockRejectedValueOnce(new Error('away'));
    await list.load();
    shown.push([list.get().chats.length, list.get().unread]);
  }
  // What is shown for one reply longer isn't counted.
  expect(shown).toEqual([
    [2, 0],
    [2, 0],
    [1, 1],
    [1, 0],
    [0, 0],
  ]);
});

test('the last chat and the last group that are taken out stay out', async () => {
  const list = chatList(token);
  vi.mocked(social.dmList).mockResolvedValueOnce(reply([chat('t1')]));
  await list.load();
  vi.mocked(social.dmList).mockResolvedValue(reply([]));
  vi.mocked(social.groupList).mockResolvedValue({ groups: [] });
  const lengths: number[] = [];
  list.subscribe(() => lengths.push(list.get().chats.length + list.get().groups.length));
  await list.change('t1', null, async () => undefined);
  list.takeOut('g1');
  await list.load();
  expect(lengths).toEqual([1, 0]);
});

test('a change shows at once, outlives older replies, and goes when the server refuses it', async () => {
  const list = chatList(token);
  await list.load();
  const [, second] = list.get().chats;
  const muted = () => list.get().chats[0]?.muted_msgs;
  let finish = () => undefined as void;
  const sent = list.change('t1', { muted_msgs: true }, () => new Promise<void>((done) => (finish = done)));
  expect([muted(), list.get().unread]).toEqual([true, 1]);
  await list.load();
  expect(muted()).toBe(true);
  finish();
  await sent;
  expect(muted()).toBe(true);
  await list.load();
  expect(muted()).toBe(false);
  expect(list.get().chats[1]).toBe(second);

  const refused = list.change('t1', null, () => Promise.reject(new Error('no')));
  expect(list.get().chats).toHaveLength(1);
  await expect(refused).rejects.toThrow('no');
  expect(list.get().chats).toHaveLength(2);

  list.markRead('t1');
  expect(list.get().unread).toBe(1);
});

test('a text shows in its row before any list has it; one that was taken back goes with the next list', async () => {
  const list = chatList(token);
  await list.load();
  const shown = () => list.get().chats[0]?.preview;
  list.setPreview('t1', { preview: 'on its way', at: 20, sending: true });
  await list.load();
  expect(shown()).toBe('on its way');
  list.setPreview('t1', { preview: 'sent', at: 21, sending: false });
  expect(shown()).toBe('sent');
  await list.load();
  expect(shown()).toBe('hi');
});

test('only messages that no list has brought before are told, and only to their own account', async () => {
  const told: string[] = [];
  const stop = onIncomingDm(({ message: { id } }) => told.push(id));
  const load = async (...messages: DmMessage[]) => {
    vi.mocked(social.dmList).mockResolvedValueOnce(reply([chat('t1')], messages));
    await chatList(token).load();
  };
  await load(message(1), message(2));
  expect(told).toEqual([]);
  expect(getThreadCache(threadKey(token, 'u2'))?.msgs).toHaveLength(2);
  await load(message(2), message(3, 'me'), message(4));
  await load(message(2), message(3, 'me'), message(4));
  expect(told).toEqual(['m4']);

  await initE2EE('the-next-session', 'u9');
  await load(message(5));
  lockE2EE();
  stop();
  expect(told).toEqual(['m4']);
});

test('a phone whose clock is late fetches a chat ahead when there is something new, and else once', async () => {
  const now = Date.now() / 1000 + 3_600;
  const warm = async (at: number, id: string) => {
    const page = { theme: '', font: '', messages: [{ ...message(at), id }] };
    vi.mocked(social.dmPeek).mockResolvedValue(page as never);
    warmChats(token, { chats: [chat('t1', { unread: 0, last: { created_at: at } })], groups: [] });
    await pass(1_000);
    return vi.mocked(social.dmPeek).mock.calls.length;
  };
  vi.spyOn(social, 'dmPeek');
  expect([await warm(now, 'm1'), await warm(now, 'm1'), await warm(now + 1, 'm2')]).toEqual([1, 1, 2]);
});

test('an answer that comes after the account has left the phone leaves nothing there', async () => {
  const kept = () => [getSnap(token, 'chats'), getThreadCache(threadKey(token, 'u2'))];
  vi.mocked(social.dmList).mockResolvedValue(reply([chat('t1')], [message(1)]));
  await chatList(token).load();
  expect(kept()).toEqual([expect.anything(), expect.anything()]);
  const late = chatList(token).load();
  endSession(token);
  forgetSnaps(token);
  forgetChats(token);
  await late;
  // The app stands for a moment longer, and asks again.
  await chatList(token).load();
  expect(kept()).toEqual([null, null]);
});
