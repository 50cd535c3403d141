import { expect, test } from 'vitest';
import type { DmChat, GroupChat } from '#/contract/chat';
import { chatLines, secondLine } from './chatRows';

const chat = (thread_id: string, more: Partial<DmChat> = {}) =>
  ({ thread_id, last_at: 0, unread: 0, muted_msgs: false, pinned: false, ...more }) as DmChat;
const group = (group_id: string, more: Partial<GroupChat> = {}) =>
  ({ group_id, last_at: 0, unread: 0, muted_msgs: false, preview: '', last: null, ...more }) as GroupChat;

test('pinned chats and groups come first, then whatever is newest', () => {
  const lines = chatLines(
    [chat('a', { last_at: 9 }), chat('b', { last_at: 1, pinned: true }), chat('c', { last_at: 5 })],
    [group('g', { last_at: 3 }), group('h', { last_at: 7 })],
    ['g'],
  );
  expect(lines.map(({ key }) => key)).toEqual(['g', 'b', 'a', 'h', 'c']);
});

test('the second line tells what waits for its author, else what is new, else what was said last', () => {
  const last = { kind: 'text', from: 'them', name: 'Bo' } as const;
  const cases: [DmChat | GroupChat, string][] = [
    [chat('t', { unread: 1 }), '1 new message'],
    [chat('t', { unread: 4 }), '4 new messages'],
    [chat('t', { unread: 5 }), '4+ new messages'],
    [chat('t', { unread: 5, muted_msgs: true, preview: 'Hello' }), 'Hello'],
    [chat('t'), 'Say hi 👋'],
    [group('g', { last: { ...last, text: 'Hello' } }), 'Bo: Hello'],
    [group('g', { last: { ...last, from: 'me', text: '[[giphy:abcd1234:1.00:g]]' } }), 'You: GIF'],
  ];
  for (const [row, text] of cases) expect(secondLine(row)).toBe(text);
  const unsent = { kind: 'text', text: 'At the door' } as const;
  expect(secondLine(chat('t', { unread: 2 }), unsent)).toBe('Not sent: At the door');
  expect(secondLine(chat('t'), { kind: 'voice', text: '' })).toBe('Not sent: Voice message');
});
