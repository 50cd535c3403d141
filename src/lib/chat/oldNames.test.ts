import { expect, test, vi } from 'vitest';
import { accountTag } from '#/lib/accountTag';
import { CACHE_KEYS } from '#/lib/cacheKeys';
import { social } from '#/social';
import { chatPhotoKey, getChatPhoto } from './chatPhotos';
import { givenUpChats } from './conversation/aside';
import { ownMessages, unsentChats } from './conversation/outbox';
import { chatList } from './list/chatList';
import { getThreadCache, threadKey } from './threadCache';

const TOKEN = 'the-session-of-maya';
const TAG = accountTag(TOKEN);
const NOOR = threadKey(TOKEN, 'u2');

/** What an older version of the app has left, two days ago. By now somebody else is called "noor". */
const phone = vi.hoisted(() => {
  const photos = JSON.stringify({ 'dm:noor': { uri: 'doc:1' }, 'dm:olga': { uri: 'doc:2' } });
  return { kept: new Map([['kivo.chatPhotoThemes.v1', photos]]) };
});
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => phone.kept.get(key) ?? null,
  set: async (key: string, value: string) => void phone.kept.set(key, value),
  remove: async (key: string) => void phone.kept.delete(key),
}));
vi.mock('#/platform/appState', () => ({ activity: () => 'active', onActivity: () => () => undefined }));

test('what was kept under a name goes to whoever bore it then; what isn’t known stays, and goes to nobody', async () => {
  const keep = (key: string, value: object) => phone.kept.set(key, JSON.stringify(value));
  const at = Date.now() - 2 * 86_400_000;
  const text = (id: string, more: object = {}) => {
    return { id, client_id: id, kind: 'text', text: id, created_at: at / 1000, state: 'failed', ...more };
  };
  const listed = (thread_id: string, user_id: string, username: string) => {
    return { thread_id, user: { user_id, username }, unread: 0, last: null, last_at: 0 };
  };
  keep(CACHE_KEYS.snaps, {
    [`${TAG}|chats`]: { at, form: 1, v: { chats: [listed('t1', 'u2', 'noor')], requests: [] } },
  });
  keep(`kivo.unsent.v1.${TAG}`, {
    [`${TAG}|noor`]: [text('by name'), text('to Olga', { chat_id: 't9' })],
    [`${TAG}|sam`]: [text('by chat', { chat_id: 't1' }), text('to nobody known')],
  });
  keep(`kivo.aside.v1.${TAG}`, { [`${TAG}|noor`]: [{ client_id: 'c1', fate: 'unsend', at }] });
  keep(CACHE_KEYS.threads, { [`${TAG}|noor`]: { at, msgs: [{ id: 'm1', kind: 'text', text: 'Hi' }] } });

  const now = [listed('t1', 'u2', 'n2'), listed('t2', 'u3', 'noor'), listed('t3', 'u4', 'sam')];
  vi.spyOn(social, 'groupList').mockResolvedValue({ groups: [] });
  vi.spyOn(social, 'dmList').mockResolvedValue({ chats: now, requests: [], recent: [] } as never);
  for (let load = 0; load < 2; load += 1) await chatList(TOKEN).load();
  await vi.waitFor(async () => expect(await givenUpChats(TOKEN)).toEqual([NOOR]));

  const textsOf = (userId: string) => ownMessages(threadKey(TOKEN, userId)).map((own) => own.text);
  expect([textsOf('u2'), textsOf('u3'), textsOf('u4')]).toEqual([['by name', 'by chat'], [], []]);
  expect(getThreadCache(NOOR)?.msgs).toHaveLength(1);
  expect(getChatPhoto(chatPhotoKey.dm('u2'))).toEqual({ uri: 'doc:1' });
  expect([getChatPhoto(chatPhotoKey.dm('u3')), getThreadCache(threadKey(TOKEN, 'u3'))]).toEqual([null, null]);

  expect(await unsentChats(TOKEN)).toEqual(expect.arrayContaining([NOOR, `${TAG}|noor`, `${TAG}|sam`]));
  await vi.waitFor(() => {
    const stored = JSON.parse(phone.kept.get(`kivo.unsent.v1.${TAG}`) ?? '') as Record<string, object[]>;
    expect(Object.values(stored).map((texts) => texts.length)).toEqual([1, 1, 2]);
  });
  expect(phone.kept.get('kivo.chatPhotoThemes.v1')).toContain('dm:olga');

  // Olga has written again since.
  vi.mocked(social.dmList).mockResolvedValue({
    chats: [...now, listed('t9', 'u9', 'noora')],
    requests: [],
    recent: [],
  } as never);
  await chatList(TOKEN).load();
  await vi.waitFor(() => expect(textsOf('u9')).toEqual(['to Olga']));
});
