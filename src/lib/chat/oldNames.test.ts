/*
 * Starts the app on storage keyed by usernames and checks whose chat each kept text, photo, page
 * and given-up message ends up in. The fake storage outlives a start while the modules are loaded
 * afresh, so a test can start the app twice on the same phone. The server's list is mocked with
 * each start, and names in it may have changed hands since the stored lists were written. The
 * moves run unawaited behind loading and opening, so most results are polled for.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { accountTag } from '#/lib/accountTag';
import { CACHE_KEYS } from '#/lib/cacheKeys';
import { threadKey } from './threadCache';
// Each test loads the app anew: what takes long the first time happens here.
import './conversation/open';

const TOKEN = 'the-session-of-maya';
const MAYA = { token: TOKEN, username: 'maya' };
const TAG = accountTag(TOKEN);
/**
 * Noor's key by user id, where her things must end up; the keys stored below end in a username
 * instead.
 */
const NOOR = threadKey(TOKEN, 'u2');

/** What an older version of the app has left, two days ago. */
const phone = vi.hoisted(() => ({ kept: new Map<string, string>() }));
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => phone.kept.get(key) ?? null,
  set: async (key: string, value: string) => void phone.kept.set(key, value),
  remove: async (key: string) => void phone.kept.delete(key),
}));
vi.mock('#/platform/appState', () => ({ activity: () => 'active', onActivity: () => () => undefined }));

const keep = (key: string, value: object) => phone.kept.set(key, JSON.stringify(value));
/**
 * In ms, as the stored lists and pages have it; `created_at` of a message is in seconds, hence the
 * division by 1000.
 */
const at = Date.now() - 2 * 86_400_000;
/**
 * The id, client id and text are the same word, so an expectation can name a message by any of
 * them.
 */
const text = (id: string, more: object = {}) => {
  return { id, client_id: id, kind: 'text', text: id, created_at: at / 1000, state: 'failed', ...more };
};
const listed = (thread_id: string, user_id: string, username: string) => {
  return { thread_id, user: { user_id, username }, unread: 0, last: null, last_at: 0 };
};

/** The first start of this version; `now` is what the server lists. */
async function start(now: object[]) {
  // Empties module state such as `namesThen` and `moved`, as a restart would. The spies must then
  // go on the newly imported `social`, since the modules loaded below get that one.
  vi.resetModules();
  const { social } = await import('#/social');
  vi.spyOn(social, 'groupList').mockResolvedValue({ groups: [] });
  vi.spyOn(social, 'dmList').mockResolvedValue({ chats: now, requests: [], recent: [] } as never);
  return {
    social,
    ...(await import('./chatPhotos')),
    ...(await import('./conversation/aside')),
    ...(await import('./conversation/open')),
    ...(await import('./conversation/outbox')),
    ...(await import('./list/chatList')),
    ...(await import('./threadCache')),
  };
}

beforeEach(() => {
  phone.kept.clear();
  const friends = [{ user_id: 'u7', username: 'kai', online: false }];
  const v = { chats: [listed('t1', 'u2', 'noor')], requests: [], friends };
  // These lists tell who had which name: noor was u2 in thread t1, kai was u7. They don't know
  // olga, so what is kept under her name has no owner yet.
  keep(CACHE_KEYS.snaps, { [`${TAG}|chats`]: { at, form: 1, v } });
  keep('kivo.chatPhotoThemes.v1', { 'dm:noor': { uri: 'doc:1' }, 'dm:olga': { uri: 'doc:2' } });
});
afterEach(() => vi.useRealTimers());

test('chats kept under a name go to the person who had it then; those of unknown names stay, and go to nobody', async () => {
  // A thread outweighs the name. "by chat" lies under sam but goes to u2, who has t1. "to Olga"
  // lies under noor but stays, because t9 is in no list and u2 already has another thread.
  keep(`kivo.unsent.v1.${TAG}`, {
    [`${TAG}|noor`]: [text('by name'), text('to Olga', { chat_id: 't9' })],
    [`${TAG}|sam`]: [text('by chat', { chat_id: 't1' }), text('to nobody known')],
    [`${TAG}|kai`]: [text('to a friend')],
    [`${TAG}|ida`]: [text('to somebody looked at')],
  });
  keep(`kivo.aside.v1.${TAG}`, { [`${TAG}|noor`]: [{ client_id: 'c1', fate: 'unsend', at }] });
  const msgs = [{ id: 'm1', kind: 'text', text: 'Hi' }];
  // Only this stored page ties ida to u8; she is in neither the chats nor the friends.
  const peer = { user_id: 'u8', username: 'ida' };
  keep(CACHE_KEYS.threads, {
    [`${TAG}|noor`]: { at, msgs },
    [`${TAG}|ida`]: { at, msgs, peer },
    [`${TAG}|sam`]: { at, msgs },
  });

  // By today's names, noor would be u3 and sam u4; u2 is now called n2.
  const now = [listed('t1', 'u2', 'n2'), listed('t2', 'u3', 'noor'), listed('t3', 'u4', 'sam')];
  const app = await start(now);
  const { social, chatList, givenUpChats, ownMessages, unsentChats } = app;
  const { getThreadCache, getChatPhoto, chatPhotoKey } = app;
  // Texts are matched by thread with each list, so a second load has to leave everything where it
  // is.
  for (let load = 0; load < 2; load += 1) await chatList(TOKEN).load();
  await vi.waitFor(async () => expect(await givenUpChats(TOKEN)).toEqual([NOOR]));

  const textsOf = (userId: string) => ownMessages(threadKey(TOKEN, userId)).map((own) => own.text);
  expect([textsOf('u2'), textsOf('u3'), textsOf('u4')]).toEqual([['by name', 'by chat'], [], []]);
  expect([textsOf('u7'), textsOf('u8')]).toEqual([['to a friend'], ['to somebody looked at']]);
  expect(getThreadCache(NOOR)?.msgs).toHaveLength(1);
  expect(getChatPhoto(chatPhotoKey.dm('u2'))).toEqual({ uri: 'doc:1' });
  expect(getChatPhoto(chatPhotoKey.dm('u3'))).toBeNull();
  expect(['u3', 'u4'].map((userId) => getThreadCache(threadKey(TOKEN, userId)))).toEqual([null, null]);

  expect(await unsentChats(TOKEN)).toEqual(expect.arrayContaining([NOOR, `${TAG}|noor`, `${TAG}|sam`]));
  await vi.waitFor(() => {
    const stored = JSON.parse(phone.kept.get(`kivo.unsent.v1.${TAG}`) ?? '') as Record<string, object[]>;
    // Two under noor, two under sam, one each under kai and ida: moved or not, none is lost or
    // doubled.
    expect(Object.values(stored).flat()).toHaveLength(6);
  });
  expect(phone.kept.get('kivo.chatPhotoThemes.v1')).toContain('dm:olga');

  // Olga has written again since.
  vi.mocked(social.dmList).mockResolvedValue({
    chats: [...now, listed('t9', 'u9', 'noora')],
    requests: [],
    recent: [],
  } as never);
  // t9 now leads to u9, which is enough for the text under noor, though u9 is called noora.
  await chatList(TOKEN).load();
  await vi.waitFor(() => expect(textsOf('u9')).toEqual(['to Olga']));
});

test('what was taken back just before the update is taken back on the server, too', async () => {
  keep(`kivo.aside.v1.${TAG}`, { [`${TAG}|noor`]: [{ client_id: 'c1', fate: 'unsend', at: Date.now() }] });
  const { social, chatList, sendLeftovers } = await start([listed('t1', 'u2', 'noor')]);
  // The kept entry knows only c1, while `dmUnsend` is expected to get m1. This message is where
  // the two ids meet.
  const messages = [
    { id: 'm1', client_id: 'c1', kind: 'text', text: 'Oops', from: 'me', created_at: at / 1000 },
  ];
  const page = { thread_id: 't1', user: { user_id: 'u2', username: 'noor' }, messages, block: null };
  vi.spyOn(social, 'dmPeek').mockResolvedValue({ ...page, rawOldest: 0, dropped: 0 } as never);
  const unsend = vi.spyOn(social, 'dmUnsend').mockResolvedValue({} as never);
  const stop = sendLeftovers(MAYA);
  await chatList(TOKEN).load();
  await vi.waitFor(() => expect(unsend).toHaveBeenCalledWith(TOKEN, 'm1'));
  stop();
});

test('whoever takes a name after the update gets nothing that was kept under it, also at a later start', async () => {
  keep(`kivo.unsent.v1.${TAG}`, { [`${TAG}|olga`]: [text('to Olga')] });
  // Noor has taken the name of Olga, whom no list holds.
  const now = [listed('t1', 'u2', 'olga')];
  const first = await start(now);
  await first.chatList(TOKEN).load();
  // Without this wait, the second start could find the older lists again, and would not show that
  // the names from then were stored.
  await vi.waitFor(() => expect(phone.kept.get(CACHE_KEYS.snaps)).toContain('byId'), { timeout: 15_000 });
  const { social, chatList, directChat, ownMessages, getChatPhoto, chatPhotoKey } = await start(now);
  // With the server out of reach, the chat has only what the phone holds.
  vi.spyOn(social, 'dmOpen').mockRejectedValue(new Error('away'));
  await chatList(TOKEN).load();
  const close = directChat(MAYA, now[0] as never).open();
  // Nothing arrives that could be polled for, so one timer turn lets pending promise steps run
  // before the check for absence.
  await new Promise((resolve) => setTimeout(resolve));
  // u2 was noor in the stored lists, so `mayHaveBorne` refuses olga's things, and the photo stays
  // Noor's own doc:1.
  expect([ownMessages(NOOR), getChatPhoto(chatPhotoKey.dm('u2'))]).toEqual([[], { uri: 'doc:1' }]);
  close();
});

test('a chat that no list knew opens with what was kept for it; a message kept under a name alone goes out by a tap', async () => {
  vi.useFakeTimers();
  keep(`kivo.unsent.v1.${TAG}`, {
    [`${TAG}|olga`]: [text('first words'), text('more', { chat_id: 't9' })],
    [`${TAG}|noor`]: [text('to Noor')],
  });
  const { social, chatList, directChat, getChatPhoto, chatPhotoKey } = await start([]);
  const page = { messages: [], rawOldest: 0, dropped: 0, accepted: true, waiting_accept: false };
  const open = async (_: string, user: object) => ({ ...page, thread_id: 't9', user, block: null });
  vi.spyOn(social, 'dmOpen').mockImplementation(open as never);
  const send = vi.spyOn(social, 'dmSend').mockRejectedValue(new Error('Try again'));
  // A send that fails may be tried again with the same client id; the set counts it once.
  const sent = () => new Set(send.mock.calls.map(([, { client_id }]) => client_id));
  await chatList(TOKEN).load();

  // Without a thread, a chat can claim only texts that have none, by name. "more" can follow once
  // `dmOpen` has answered with t9.
  const convo = (user_id: string, username: string) => ({ thread_id: null, user: { user_id, username } });
  const olga = directChat(MAYA, convo('u9', 'olga') as never);
  // Noor has given her name to somebody else, and took another one.
  const other = directChat(MAYA, convo('u3', 'noor') as never);
  const close = [olga.open(), other.open()];
  await vi.advanceTimersByTimeAsync(20_000);
  expect(olga.get().rows.map((row) => row.text)).toEqual(['first words', 'more']);
  // "to Noor" went to u2 by the stored lists, so nothing is left under the name for u3.
  expect(other.get().rows).toEqual([]);
  expect(getChatPhoto(chatPhotoKey.dm('u9'))).toEqual({ uri: 'doc:2' });
  // "more" is tied to the chat by its thread and goes out by itself; "first words" has only a name
  // to go by and waits for the tap.
  expect(sent()).toEqual(new Set(['more']));

  olga.retry(olga.get().rows[0]!);
  // Runs the promise steps that the tap started without moving the clock on, so the send comes
  // from the tap and not from a later timer.
  await vi.advanceTimersByTimeAsync(0);
  expect(sent()).toEqual(new Set(['more', 'first words']));
  for (const each of close) each();
});
