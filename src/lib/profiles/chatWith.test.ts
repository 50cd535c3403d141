// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { onChatLook } from '#/lib/chat/chatLookBus';
import { putThreadCache, threadKey } from '#/lib/chat/threadCache';
import { pause } from '#/lib/pause';
import { createChatWith } from './chatWith';

const server = vi.hoisted(() => ({
  dmPeek: vi.fn(),
  dmOpen: vi.fn(),
  dmSetTheme: vi.fn(),
  dmSetFont: vi.fn(),
  dmFlag: vi.fn(),
}));
vi.mock('#/social', () => ({ social: server }));
vi.mock('#/lib/chat/list/chatList', () => ({
  chatList: () => ({ change: (_: string, __: object, send: () => Promise<unknown>) => send() }),
}));

beforeEach(() => Object.values(server).forEach((call) => call.mockReset()));

test('what can’t be set without a connection gives the chat its own look back', async () => {
  const worn: unknown[] = [];
  const stop = onChatLook((...look) => worn.push(look));
  putThreadCache(threadKey('token', 'u3'), { theme: 'ocean', font: 'serif' });
  server.dmPeek.mockRejectedValue(new Error('offline'));
  const chat = createChatWith('token', { user_id: 'u3', username: 'carl' });
  await expect(chat.dress({ theme: 'dusk', font: null })).rejects.toThrow('offline');
  expect(worn).toEqual([
    ['u3', 'dusk', null],
    ['u3', 'ocean', null],
  ]);
  expect(chat.get()).toEqual({ theme: 'ocean', font: 'serif' });
  stop();
});

test('a theme that was saved stays when the font is refused', async () => {
  const worn: unknown[] = [];
  onChatLook((...look) => worn.push(look));
  server.dmPeek.mockResolvedValue({ thread_id: 't1', theme: 'ocean', font: 'serif' });
  const chat = createChatWith('token', { user_id: 'u2', username: 'ben' });
  await chat.look();
  expect(chat.get()).toEqual({ theme: 'ocean', font: 'serif' });
  server.dmSetFont.mockRejectedValue(new Error('no'));
  await expect(chat.dress({ theme: 'dusk', font: 'comic' })).rejects.toThrow('no');
  expect(chat.get()).toEqual({ theme: 'dusk', font: 'serif' });
  expect(worn).toEqual([
    ['u2', 'dusk', 'comic'],
    ['u2', 'dusk', 'serif'],
  ]);
  expect(server.dmOpen).not.toHaveBeenCalled();
});

test('of two choices the last one stays, however slow the request for the first is', async () => {
  const arrived: unknown[] = [];
  const after = (ms: number, value: unknown) => pause(ms).then(() => void arrived.push(value));
  server.dmPeek.mockResolvedValue({ thread_id: 't1', theme: 'ocean', font: 'serif' });
  server.dmSetTheme.mockImplementation((_, __, theme) => after(theme === 'dusk' ? 20 : 0, theme));
  server.dmFlag.mockImplementation((_, __, { muted_msgs }) => after(muted_msgs ? 20 : 0, muted_msgs));
  const chat = createChatWith('token', { user_id: 'u4', username: 'dora' });
  const first = chat.dress({ theme: 'dusk', font: null });
  const second = chat.dress({ theme: 'forest', font: null });
  await first;
  expect(chat.get().theme).toBe('forest');
  await second;
  await Promise.all([chat.mute({ muted_msgs: true }), chat.mute({ muted_msgs: false })]);
  expect(arrived).toEqual(['dusk', 'forest', true, false]);
});
