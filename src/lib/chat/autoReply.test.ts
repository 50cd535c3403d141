import { beforeEach, expect, test, vi } from 'vitest';
import type { DmChat } from '#/contract/chat';
import { social } from '#/social';
import { answerMessages } from './autoReply';

vi.mock('./list/chatList', () => ({
  chatList: () => ({ loadSoon: async () => {}, get: () => ({ chats }) }),
}));

/** By the server's clock, which may be days from this phone's. */
const FIRST = 1_000;
const chat = (thread_id: string, fields: Partial<DmChat> = {}) =>
  ({
    thread_id,
    user: { user_id: `peer of ${thread_id}` },
    last: { kind: 'text', from: 'them', created_at: FIRST },
    last_text: 'What are your PRICES?',
    ...fields,
  }) as DmChat;

let chats: DmChat[];
beforeEach(() => {
  vi.restoreAllMocks();
  vi.spyOn(social, 'pemmoAutoReplies').mockImplementation(async (token) => ({
    rules: token === 'anna' ? [{ trigger: 'price' }, { trigger: 'what' }] : [],
  }));
  vi.spyOn(social, 'dmList').mockImplementation(async () => ({
    chats,
    requests: [chat('request')],
    recent: [],
  }));
  vi.spyOn(social, 'pemmoAutoReplyFire').mockResolvedValue({ ok: true, reply: 'From 10.' });
  vi.spyOn(social, 'dmSend').mockResolvedValue({} as never);
});
const answered = () => vi.mocked(social.dmSend).mock.calls.map(([, draft]) => draft.thread_id);

test('a trigger in a new text is answered once, by the first rule, marked as automatic', async () => {
  chats = [
    chat('t1'),
    chat('old', { last: { kind: 'text', from: 'them', created_at: FIRST - 1 } as never }),
    chat('mine', { last: { kind: 'text', from: 'me', created_at: FIRST } as never }),
    chat('robot', { last_auto: true }),
    chat('photo', { last: { kind: 'image', from: 'them', created_at: FIRST } as never }),
    chat('other words', { last_text: 'Hello' }),
  ];
  await Promise.all([answerMessages('anna', 'u1', FIRST), answerMessages('anna', 'u1', FIRST + 1)]);
  await answerMessages('anna', 'u1', FIRST + 1);
  expect(answered()).toEqual(['t1']);
  expect(social.pemmoAutoReplyFire).toHaveBeenCalledWith('anna', 'price', 'peer of t1', FIRST);
  expect(social.dmSend).toHaveBeenCalledWith(
    'anna',
    expect.objectContaining({ auto: true, text: 'From 10.' }),
  );
});

test('another account has rules of its own at once', async () => {
  chats = [chat('t2')];
  await answerMessages('bodil', 'u2', FIRST);
  expect(answered()).toEqual([]);
});

test('an account whose server is slow holds up no other', async () => {
  chats = [chat('t3')];
  vi.mocked(social.pemmoAutoReplies).mockReturnValueOnce(new Promise(() => undefined));
  void answerMessages('carl', 'u3', FIRST);
  await answerMessages('anna', 'u1', FIRST);
  expect(answered()).toEqual(['t3']);
});
