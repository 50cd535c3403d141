import { beforeEach, expect, test, vi } from 'vitest';
import { NoAnswer } from '#/lib/insist';
import { social } from '#/social';
import { accountTag } from '../../accountTag';
import { getThreadCache, putThreadCache } from '../threadCache';
import { directChat } from './open';

const kept = vi.hoisted(() => new Map<string, string>());
vi.mock('../../toastBus', () => ({ showToast: () => undefined }));
vi.mock('#/platform/appState', () => ({ activity: () => 'active', onActivity: () => () => undefined }));
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => kept.get(key) ?? null,
  set: async (key: string, text: string) => void kept.set(key, text),
  remove: async (key: string) => void kept.delete(key),
}));

const pass = (ms = 1_000) => vi.advanceTimersByTimeAsync(ms);
const hang = () => new Promise<never>(() => undefined);
const noAnswer = () => Promise.reject(new NoAnswer('No network'));

let count = 0;
let token: string;
/** What the server has. */
let text: string;
beforeEach(() => {
  vi.useFakeTimers();
  vi.restoreAllMocks();
  kept.clear();
  token = `token ${(count += 1)}`.padStart(12, '-');
  text = 'Six';
  vi.spyOn(social, 'dmOpen').mockImplementation(async () => {
    const message = { id: 's1', from: 'me', kind: 'text', text, created_at: 1 };
    const about = { thread_id: 't1', user: { user_id: 'u2', username: 'bo' }, accepted: true, block: null };
    return { ...about, messages: [message], rawOldest: 0, dropped: 0, peer_read_at: 0 } as never;
  });
  vi.spyOn(social, 'dmPeek').mockImplementation(social.dmOpen as never);
  vi.spyOn(social, 'dmList').mockResolvedValue({ chats: [], requests: [], recent: [] });
  vi.spyOn(social, 'groupList').mockResolvedValue({ groups: [] });
  vi.spyOn(social, 'dmTyping').mockResolvedValue({} as never);
  return () => void vi.useRealTimers();
});

async function open() {
  const user = { user_id: 'u2', username: 'bo' };
  const chat = directChat({ token, username: 'anna' }, { thread_id: 't1', user });
  const close = chat.open();
  await pass();
  return { chat, close };
}

/** The next run finds what was stored under the tag of another account, which it doesn't know yet. */
function restart(key: string): void {
  const before = accountTag(token);
  token = `later ${(count += 1)}`.padStart(12, '-');
  const anew = (each: string) => each.replaceAll(before, accountTag(token));
  const stored = [...kept];
  kept.clear();
  for (const [name, each] of stored) kept.set(anew(name), anew(each));
  putThreadCache(anew(key), getThreadCache(key)!);
}

const change = async () => {
  const { chat, close } = await open();
  chat.type('And then');
  chat.edit(chat.get().rows[0]!);
  chat.type('Seven');
  chat.send('Seven');
  await pass();
  return { chat, close };
};

test.each([
  ['its answer hangs', hang, 0],
  ['it could not be sent', noAnswer, 10_000],
])('the new words of a message outlast the app that ends while %s', async (_, answer, waits) => {
  const edits = vi.spyOn(social, 'dmEdit').mockImplementation(answer);
  const { chat, close } = await change();
  close();
  await pass(waits);
  // What is kept of the chat has the words already.
  const cached = getThreadCache(chat.key)!;
  putThreadCache(chat.key, { ...cached, msgs: cached.msgs!.map((each) => ({ ...each, text: 'Seven' })) });
  restart(chat.key);
  vi.mocked(social.dmOpen).mockImplementation(noAnswer);
  const next = (await open()).chat;
  const { editing, rows } = next.get();
  expect([next.typed(), editing, rows[0]?.text]).toEqual(['Seven', { id: 's1', text: 'Six' }, 'Six']);
  edits.mockReset().mockResolvedValue({} as never);
  next.send(next.typed());
  await pass();
  expect(edits.mock.calls.map(([, , words]) => words)).toEqual(['Seven']);
  expect(next.typed()).toBe('And then');
  next.type('');
  await pass();
  expect([...kept.keys()].filter((key) => key.startsWith('kivo.drafts'))).toEqual([]);
});

test('new words that the server took although the app ended stand in no field', async () => {
  vi.spyOn(social, 'dmEdit').mockImplementation(hang);
  const { chat } = await change();
  restart(chat.key);
  text = 'Seven';
  const next = (await open()).chat;
  expect([next.typed(), next.get().editing, next.get().rows[0]?.text]).toEqual(['And then', null, 'Seven']);
});
