import { beforeEach, expect, test, vi } from 'vitest';
import type { DmChat } from '#/contract/chat';
import { social } from '#/social';
import { runAutoReplies } from './autoReply';

const soon = () => Date.now() / 1000 + 5;
const chat = (thread_id: string, fields: Partial<DmChat> = {}) =>
  ({
    thread_id,
    user: { user_id: `peer of ${thread_id}` },
    last: { kind: 'text', from: 'them' },
    last_at: soon(),
    last_text: 'What are your PRICES?',
    ...fields,
  }) as DmChat;

let chats: DmChat[];
beforeEach(() => {
  vi.restoreAllMocks();
  vi.spyOn(social, 'pemmoAutoReplies').mockImplementation(async (token) => ({
    rules: token === 'anna' ? [{ trigger: 'price' }, { trigger: 'what' }] : [],
  }));
  vi.spyOn(social, 'dmList').mockImplementation(async () => ({ chats, requests: [chat('request')] }));
  vi.spyOn(social, 'pemmoAutoReplyFire').mockResolvedValue({ ok: true, reply: 'From 10.' });
  vi.spyOn(social, 'dmSend').mockResolvedValue({} as never);
});
const answered = () => vi.mocked(social.dmSend).mock.calls.map(([, draft]) => draft.thread_id);

test('a trigger in a new text is answered once, by the first rule, marked as automatic', async () => {
  chats = [
    chat('t1'),
    chat('old', { last_at: 5 }),
    chat('mine', { last: { kind: 'text', from: 'me' } as never }),
    chat('robot', { last_auto: true }),
    chat('photo', { last: { kind: 'image', from: 'them' } as never }),
    chat('other words', { last_text: 'Hello' }),
  ];
  await Promise.all([runAutoReplies('anna', 'u1'), runAutoReplies('anna', 'u1')]);
  await runAutoReplies('anna', 'u1');
  expect(answered()).toEqual(['t1']);
  expect(social.pemmoAutoReplyFire).toHaveBeenCalledWith('anna', 'price', 'peer of t1');
  expect(social.dmSend).toHaveBeenCalledWith(
    'anna',
    expect.objectContaining({ auto: true, text: 'From 10.' }),
  );
});

test('another account has rules of its own at once', async () => {
  chats = [chat('t2')];
  await runAutoReplies('bodil', 'u2');
  expect(answered()).toEqual([]);
});

test('an account whose server is slow holds up no other', async () => {
  chats = [chat('t3')];
  vi.mocked(social.pemmoAutoReplies).mockReturnValueOnce(new Promise(() => undefined));
  void runAutoReplies('carl', 'u3');
  await runAutoReplies('anna', 'u1');
  expect(answered()).toEqual(['t3']);
});
