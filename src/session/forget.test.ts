import { expect, test, vi } from 'vitest';
import { putAside } from '#/lib/chat/conversation/aside';
import { putOwn } from '#/lib/chat/conversation/outbox';
import { directChat } from '#/lib/chat/conversation/open';
import { threadKey } from '#/lib/chat/threadCache';
import { takeBackGivenUp } from '#/lib/posting/publication';
import { inherit } from '#/lib/sessionEnd';
import type { SessionUser } from '#/contract/auth';
import { unpostedComments } from '#/lib/comments/unposted';
import { social } from '#/social';
import { forgetCurrent } from './forget';

const deletePicked = vi.hoisted(() => vi.fn(async () => undefined));
vi.mock('#/platform/appState', () => ({ activity: () => 'active', onActivity: () => () => undefined }));
vi.mock('#/platform/otherTabs', () => ({
  watchOtherTabs: () => () => true,
  stay: () => undefined,
  onceGone: (_: string, act: () => Promise<void>) => act(),
}));
const kept = vi.hoisted(() => new Map<string, string>());
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => kept.get(key) ?? null,
  set: async (key: string, text: string) => void kept.set(key, text),
  remove: async (key: string) => void kept.delete(key),
}));
vi.mock('#/platform/files', () => ({
  keepDocument: async (_: string, name: string) => (name.startsWith('comment_') ? name : null),
  deleteDocument: async () => undefined,
  readFile: async (name: string) => name,
  writeCacheFile: async (name: string) => name,
  listCacheFiles: async () => [],
  deletePicked,
}));
vi.mock('#/crypto/chatMedia', () => ({
  uploadChatMedia: async () => ({ media_id: 'm1', media_secret: 'x' }),
  clearChatMediaCache: async () => undefined,
}));

test('a voice that another account has sent plays from the server once a log-out has deleted its file', async () => {
  const message = { id: 's0', from: 'me', kind: 'voice', text: '', created_at: 1, media_id: 'm1' };
  vi.spyOn(social, 'dmSend').mockResolvedValue({ thread_id: 't1', message } as never);
  vi.spyOn(social, 'dmList').mockResolvedValue({ chats: [], requests: [], recent: [] });
  vi.spyOn(social, 'groupList').mockResolvedValue({ groups: [] });
  const user = { user_id: 'u2', username: 'bo' };
  const chat = directChat({ token: 'token of Anna', username: 'anna' }, { thread_id: 't1', user });
  chat.sendVoice({ seconds: 9, file: Promise.resolve({ uri: 'file:take', mimeType: 'audio/mp4' }) });
  await vi.waitFor(() => expect(chat.get().rows).toMatchObject([{ id: 's0', localUri: 'file:take' }]));
  await forgetCurrent({ token: 'token of Ben', user: { user_id: 'u3' } as SessionUser });
  expect(deletePicked).toHaveBeenCalled();
  expect(chat.get().rows).toMatchObject([{ id: 's0', media_id: 'm1' }]);
  expect(chat.get().rows[0]).not.toHaveProperty('localUri');
});

test('a recording that waits in its chat goes with the log-out of its own account alone', async () => {
  deletePicked.mockClear();
  const open = (token: string) =>
    directChat({ token, username: 'me' }, { thread_id: 't1', user: { user_id: 'u2', username: 'bo' } });
  const take = { seconds: 9, shape: [], file: Promise.resolve({ uri: 'file:take', mimeType: 'audio/mp4' }) };
  const [anna, ben] = [open('token of Anna'), open('token of Ben')];
  for (const chat of [anna, ben]) chat.keepTake(take);
  await forgetCurrent({ token: 'token of Ben', user: { user_id: 'u3' } as SessionUser });
  expect(deletePicked).not.toHaveBeenCalled();
  expect([anna.keptTake(), ben.keptTake()]).toEqual([take, null]);
  anna.keepTake(take);
  await forgetCurrent({ token: 'token of Anna', user: { user_id: 'u1' } as SessionUser });
  expect(deletePicked).toHaveBeenCalled();
});

test.each([
  [
    'voice comment',
    async () => {
      const voice = {
        seconds: 9,
        shape: null,
        file: Promise.resolve({ uri: 'take', mimeType: 'audio/mp4' }),
      };
      unpostedComments('token of Anna', 'post').keep({ key: 'spoken', text: '', answered: null, voice });
      await vi.waitFor(() => expect([...kept.values()].join()).toContain('comment_spoken'));
    },
  ],
  [
    'photo',
    async () => {
      const file = { uri: 'file:photo', mimeType: 'image/jpeg' };
      const photo = {
        id: 'photo',
        from: 'me',
        kind: 'image',
        text: '',
        created_at: 1,
        state: 'failed',
        file,
      };
      putOwn(threadKey('token of Anna', 'u2'), photo as never);
    },
  ],
])('a %s whose author’s session ended elsewhere outlasts the log-out of somebody else', async (_, leave) => {
  await leave();
  const anna = { token: 'token of Anna', user: { user_id: 'u1' } as SessionUser };
  await forgetCurrent(anna, true);
  deletePicked.mockClear();
  const logOut = () => forgetCurrent({ token: 'token of Ben', user: { user_id: 'u3' } as SessionUser });
  await logOut();
  expect(deletePicked).not.toHaveBeenCalled();

  inherit('token of Anna', 'u1');
  await forgetCurrent(anna);
  await logOut();
  expect(deletePicked).toHaveBeenCalled();
});

test('a log-out leaves no word of a comment that wasn’t posted, and all that others wrote', async () => {
  for (const name of ['Anna', 'Ben'])
    unpostedComments(`token of ${name}`, 'post').keep({ key: name, text: `By ${name}`, answered: null });
  const isKept = (text: string) => [...kept.values()].some((each) => each.includes(text));
  await vi.waitFor(() => expect(['By Anna', 'By Ben'].map(isKept)).toEqual([true, true]));
  await forgetCurrent({ token: 'token of Ben', user: { user_id: 'u3' } as SessionUser });
  await vi.waitFor(() => expect(['By Anna', 'By Ben'].map(isKept)).toEqual([true, false]));
});

test('a message that was taken back without a network goes with the log-out', async () => {
  const chat = threadKey('token of Ben', 'u4');
  putAside(chat, { client_id: 'unsent', fate: 'unsend' });
  putAside(chat, { client_id: 'hidden', fate: 'hide' });
  await forgetCurrent({ token: 'token of Ben', user: { user_id: 'u3' } as SessionUser });
  const takeBack = vi.fn(async () => ({}));
  await takeBackGivenUp('u3', 'token of Ben', takeBack);
  expect(takeBack.mock.calls).toEqual([['token of Ben', 'unsent']]);
});
