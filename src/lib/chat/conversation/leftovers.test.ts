// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { DmMessage } from '#/contract/chat';
import { uploadChatMedia } from '#/crypto/chatMedia';
import { NoAnswer } from '#/lib/insist';
import { social } from '#/social';
import { accountTag } from '../../accountTag';
import { groupChat } from './open';
import { waitingIn } from './outbox';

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
let count = 0;
let me: { token: string; username: string };
/** What the server has of the chat. */
let stored: DmMessage[];

const inGroup = () => groupChat(me, 'g1');
const box = () => `kivo.unsent.v1.${accountTag(me.token)}`;
const record = () => ({
  seconds: 9,
  file: Promise.resolve({ uri: 'blob:take', mimeType: 'audio/mp4' }),
});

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
  vi.spyOn(social, 'groupOpen').mockImplementation(
    async () => ({ ...page(), group: { name: 'Trip' }, members: [] }) as never,
  );
  vi.spyOn(social, 'groupSend').mockImplementation((_, __, text, more = {}) => take(text, more as never));
  vi.spyOn(social, 'dmList').mockResolvedValue({ chats: [], requests: [], recent: [] });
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
