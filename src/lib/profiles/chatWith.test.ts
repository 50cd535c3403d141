// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { onChatLook } from '#/lib/chat/chatLookBus';
import { putThreadCache, threadKey } from '#/lib/chat/threadCache';
import { createChatWith } from './chatWith';

const server = vi.hoisted(() => ({
  dmPeek: vi.fn(),
  dmOpen: vi.fn(),
  dmSetTheme: vi.fn(),
  dmSetFont: vi.fn(),
}));
vi.mock('#/social', () => ({ social: server }));
vi.mock('#/lib/chat/list/chatList', () => ({ chatList: vi.fn() }));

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
