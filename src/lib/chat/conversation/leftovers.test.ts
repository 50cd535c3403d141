// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { DmMessage } from '#/contract/chat';
import { uploadChatMedia } from '#/crypto/chatMedia';
import { NoAnswer } from '#/lib/insist';
import { pause } from '#/lib/pause';
import { isBusy } from '#/lib/unsavedWork';
import * as files from '#/platform/files';
import { social } from '#/social';
import { emitServerBack } from '../../serverBack';
import { accountTag } from '../../accountTag';
import { chatList } from '../list/chatList';
import { directChat, groupChat, sendLeftovers } from './open';
import { onOwnChanged, waitingIn } from './outbox';

const toast = vi.hoisted(() => vi.fn());
vi.mock('../../toastBus', () => ({ showToast: toast }));
vi.mock('../../sendTiming', () => ({ reportTiming: () => undefined }));
vi.mock('#/crypto/chatMedia', () => ({ uploadChatMedia: vi.fn() }));
vi.mock('#/platform/files', () => ({
  readFile: async () => new Uint8Array(1),
  writeCacheFile: async () => 'blob:1',
  deleteDocument: async () => undefined,
  keepDocument: async () => 'doc:1',
}));

const pass = (ms = 1_000) => vi.advanceTimersByTimeAsync(ms);
const BO = { user_id: 'u2', username: 'bo' };
const VOICE = { kind: 'voice', text: '', duration_s: 9, file: { kept: 'doc:1', mimeType: 'audio/mp4' } };

let count = 0;
let me: { token: string; username: string };
/** What the server has of the chat. */
let stored: DmMessage[];

const inGroup = () => groupChat(me, 'g1');
const withBo = () => directChat(me, { thread_id: 't1', user: BO });
const box = () => `kivo.unsent.v1.${accountTag(me.token)}`;
const record = () => ({
  seconds: 9,
  file: Promise.resolve({ uri: 'blob:take', mimeType: 'audio/mp4' }),
});

/** What the last run of the app was sending in a chat, "d|…" or "g|…". */
function leave(chat: string, ...messages: object[]): void {
  const key = chat.replace('|', `|${accountTag(me.token)}|`);
  const left = messages.map((message, at) => ({
    id: `tmp${at}`,
    client_id: `c${at}`,
    kind: 'text',
    reply: null,
    created_at: Date.now() / 1000,
    state: 'sending',
    ...message,
  }));
  localStorage.setItem(box(), JSON.stringify({ [key]: left }));
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.restoreAllMocks();
  toast.mockClear();
  localStorage.clear();
  stored = [];
  me = { token: `token ${(count += 1)}`.padStart(12, '-'), username: 'anna' };
  const page = () => ({ messages: structuredClone(stored), rawOldest: 0, dropped: 0 });
  const take = async (text: string, { client_id, kind = 'text' }: Partial<DmMessage>) => {
    const message = { id: `s${stored.length}`, from: 'me', kind, text, client_id };
    stored.push({ ...message, created_at: Date.now() / 1000 } as DmMessage);
    return { message: stored.at(-1)! };
  };
  vi.mocked(uploadChatMedia).mockResolvedValue({ media_id: 'm1' } as never);
  const withThread = async () => ({ ...page(), thread_id: 't1', user: BO, accepted: true, block: null });
  vi.spyOn(social, 'dmOpen').mockImplementation(withThread as never);
  vi.spyOn(social, 'dmPeek').mockImplementation(withThread as never);
  vi.spyOn(social, 'groupOpen').mockImplementation(
    async () => ({ ...page(), group: { name: 'Trip' }, members: [] }) as never,
  );
  vi.spyOn(social, 'groupSend').mockImplementation((_, __, text, more = {}) => take(text, more as never));
  vi.spyOn(social, 'dmList').mockResolvedValue({
    chats: [{ thread_id: 't1', user: BO, block: null, unread: 0, last: null }],
    requests: [],
    recent: [],
  } as never);
  vi.spyOn(social, 'groupList').mockResolvedValue({ groups: [] });
  vi.spyOn(social, 'groupCallState').mockRejectedValue(new Error('away'));
  vi.spyOn(social, 'groupTyping').mockResolvedValue({} as never);
  return () => void vi.useRealTimers();
});

test('a page that is left marks nothing as failed, and goes on if it comes back', async () => {
  let abort = (_: Error) => {};
  vi.mocked(social.groupSend).mockReturnValueOnce(new Promise((_, reject) => (abort = reject)));
  inGroup().sendVoice(record());
  await pass();
  window.dispatchEvent(new Event('pagehide'));
  abort(new NoAnswer('No network'));
  await pass();
  expect(localStorage.getItem(box())).toContain('"state":"sending"');
  expect(waitingIn(inGroup().key)).toBe(undefined);
  window.dispatchEvent(new Event('pageshow'));
  await pass();
  expect([stored.length, localStorage.getItem(box())]).toEqual([1, '{}']);
  expect(toast).not.toHaveBeenCalled();
});

test('a browser asks before it closes on a recording that failed and isn’t on the disk yet', async () => {
  vi.mocked(uploadChatMedia).mockRejectedValue(new Error('Full'));
  let keep = (_: string) => {};
  vi.spyOn(files, 'keepDocument').mockReturnValue(new Promise((resolve) => (keep = resolve)));
  inGroup().sendVoice(record());
  await pass(3_000);
  expect([waitingIn(inGroup().key)?.state, isBusy()]).toEqual(['failed', true]);
  keep('doc:1');
  await pass();
  expect(localStorage.getItem(box())).toContain('doc:1');
  expect(isBusy()).toBe(false);
});

test.each([
  ['a recording', VOICE],
  ['a text', { text: 'At the door' }],
])('%s that is refused while nobody looks waits for its author, who is told', async (_, message) => {
  vi.spyOn(social, 'dmSend').mockRejectedValue(new Error('BLOCKED_THEM|No'));
  vi.mocked(social.dmOpen).mockRejectedValue(new Error('BLOCKED_THEM|No'));
  vi.mocked(social.dmPeek).mockRejectedValue(new Error('BLOCKED_THEM|No'));
  leave('d|u2', message);
  await chatList(me.token).load();
  const stop = sendLeftovers(me);
  await pass(10_000);
  expect(social.dmSend).toHaveBeenCalledOnce();
  expect(withBo().get().rows).toMatchObject([{ text: message.text, state: 'failed' }]);
  expect(toast.mock.calls).toEqual([["Couldn't send that to bo", 3_000]]);
  stop();
});

test('after a restart all that was not sent stands in the order in which it was made', async () => {
  const made = (at: number) => ({ state: 'failed', created_at: Date.now() / 1000 - 60 + at });
  leave(
    'd|u2',
    { text: 'Look', ...made(1) },
    { ...VOICE, page: 'before', ...made(2) },
    { text: 'So?', ...made(3) },
  );
  withBo();
  await pass();
  expect(
    withBo()
      .get()
      .rows.map(({ kind, text }) => text || kind),
  ).toEqual(['Look', 'voice', 'So?']);
});

test('a text that came back and is finished on its line is one new text', async () => {
  vi.mocked(social.groupSend).mockRejectedValueOnce(new NoAnswer('No network'));
  const chat = inGroup();
  chat.open();
  chat.send('Bring 1');
  await pass();
  chat.type('Bring 10 eggs');
  await pass();
  const draft = localStorage.getItem(`kivo.drafts.v1.${accountTag(me.token)}`);
  expect([draft, localStorage.getItem(box())]).toEqual([expect.stringContaining('"Bring 10 eggs"'), '{}']);
  chat.send('Bring 10 eggs');
  await pass();
  expect(stored.map(({ text }) => text)).toEqual(['Bring 10 eggs']);
});

describe('a recording of two hours ago whose answer was lost', () => {
  const sentAt = () => Date.now() / 1000 - 7_200;
  beforeEach(() => {
    leave('g|g1', { ...VOICE, created_at: sentAt() });
    stored = [{ id: 's0', from: 'me', kind: 'voice', client_id: 'c0', created_at: sentAt() } as DmMessage];
  });

  test('is never said to be unsent', async () => {
    const claims: unknown[] = [];
    const stopListening = onOwnChanged(() => claims.push(waitingIn(inGroup().key)));
    const stop = sendLeftovers(me);
    await pass();
    expect(new Set(claims)).toEqual(new Set([undefined]));
    expect([localStorage.getItem(box()), toast.mock.calls]).toEqual(['{}', []]);
    stopListening();
    stop();
  });

  test('is known with the first connection', async () => {
    const page = vi.mocked(social.groupOpen).getMockImplementation()!;
    vi.mocked(social.groupOpen).mockRejectedValue(new NoAnswer('No network'));
    const stop = sendLeftovers(me);
    await pass();
    expect(waitingIn(inGroup().key)).toMatchObject({ kind: 'voice' });
    vi.mocked(social.groupOpen).mockImplementation(page);
    emitServerBack();
    await pass();
    expect(waitingIn(inGroup().key)).toBe(undefined);
    stop();
  });
});

test('what was on its way to a group goes in the order of its sending, before what is written now', async () => {
  const photo = { kind: 'image', text: '', file: { kept: 'doc:1', mimeType: 'image/jpeg' } };
  leave('g|g1', photo, { text: 'That was Rome' }, photo, { text: 'And Naples' });
  vi.mocked(uploadChatMedia).mockImplementation(() => pause(500).then(() => ({ media_id: 'm1' }) as never));
  const stop = sendLeftovers(me);
  await pass(100);
  inGroup().send('Home again');
  await pass(2_000);
  const sent = stored.map(({ kind, text }) => text || kind);
  expect(sent).toEqual(['image', 'That was Rome', 'image', 'And Naples', 'Home again']);
  stop();
});
