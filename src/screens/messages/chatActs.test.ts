import { expect, test, vi } from 'vitest';
import type { DmChat } from '#/contract/chat';
import { pause } from '#/lib/pause';
import { social } from '#/social';
import { setMuted } from './chatActs';

vi.mock('#/lib/toastBus', () => ({ showToast: () => undefined }));
vi.mock('#/lib/chat/conversation/open', () => ({}));
vi.mock('#/lib/chat/list/chatList', () => ({
  chatList: () => ({ change: (_: string, __: object, send: () => Promise<unknown>) => send() }),
}));

test('a chat that is muted and let speak again ends as it was pressed last, however slow the first request is', async () => {
  const arrived: unknown[] = [];
  vi.spyOn(social, 'dmFlag').mockImplementation(async (_, __, { muted_msgs }) => {
    if (muted_msgs) await pause(20);
    arrived.push(muted_msgs);
    return {};
  });
  const chat = { thread_id: 't1' } as DmChat;
  await Promise.all([setMuted('token', chat, true), setMuted('token', chat, false)]);
  expect(arrived).toEqual([true, false]);
});
