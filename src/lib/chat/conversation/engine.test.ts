import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { DmMessage } from '#/contract/chat';
import type { Named } from '#/contract/user';
import { uploadChatMedia } from '#/crypto/chatMedia';
import { NoAnswer } from '#/lib/insist';
import { pause } from '#/lib/pause';
import { emitServerBack } from '#/lib/serverBack';
import { inherit } from '#/lib/sessionEnd';
import { social } from '#/social';
import { accountTag } from '../../accountTag';
import { RequestWaits } from '../../requestWait';
import { emitIncomingDm } from '../incomingBus';
import { chatList } from '../list/chatList';
import { warmChats } from '../list/warmUp';
import { getThreadCache, putThreadCache, threadKey } from '../threadCache';
import { warmChatNow } from '../warmChat';
import { areDraftsLeft } from '../../unsavedWork';
import type { AlbumRow } from '../albums';
import { seenAt } from './direct';
import {
  directChanged,
  directChat,
  directCleared,
  forgetChats,
  groupChat,
  hasUnsent,
  sendLeftovers,
} from './open';
import { waitingIn } from './outbox';
import type { DirectChat, GroupChat } from './types';

const phone = vi.hoisted(() => ({
  now: 'active',
  kept: new Map<string, string>(),
  /** After each write: all that the next start would find. */
  states: [] as string[],
  unreadable: false,
  /** Another account is in force. */
  isOvertaken: false,
  /** Settles when the other tabs are gone; null in a browser that can't say so. */
  othersGone: Promise.resolve() as Promise<void> | null,
  listeners: new Set<(now: string) => void>(),
  toast: vi.fn(),
}));
vi.mock('../../toastBus', () => ({ showToast: phone.toast }));
vi.mock('#/platform/appState', () => ({
  activity: () => phone.now,
  onActivity(listener: (now: string) => void) {
    phone.listeners.add(listener);
    return () => phone.listeners.delete(listener);
  },
}));
vi.mock('#/platform/textField', () => ({ KEYS_COME_LATE: true }));
vi.mock('#/platform/otherTabs', () => ({
  watchOtherTabs: () => () => true,
  stay: () => undefined,
  onceGone: async (_: string, act: () => Promise<void>) => phone.othersGone?.then(act),
}));
vi.mock('#/platform/kv', () => ({
  async get(key: string) {
    if (phone.unreadable) throw new Error('The disk is busy');
    return phone.kept.get(key) ?? null;
  },
  async set(key: string, value: string) {
    phone.kept.set(key, value);
    phone.states.push([...phone.kept.values()].join());
  },
  remove: async (key: string) => void phone.kept.delete(key),
}));
vi.mock('#/platform/files', () => ({
  // Large files take a moment.
  readFile: () => pause(500).then(() => new Uint8Array(1)),
  writeCacheFile: async () => 'blob:1',
  deleteDocument: async () => undefined,
  keepDocument: async () => null,
}));
vi.mock('#/crypto/state', async (original) => ({
  ...(await original<object>()),
  isOvertaken: () => phone.isOvertaken,
}));
vi.mock('#/crypto/chatMedia', () => ({ uploadChatMedia: vi.fn() }));
vi.mock('#/lib/pictures/pickImage', () => ({
  captureChatMedia: async () => ({ kind: 'image', asset: { uri: 'file:photo' } }),
}));
vi.mock('../../sendTiming', () => ({ reportTiming: () => undefined }));

const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
const shown = (chat: DirectChat | GroupChat) =>
  chat.get().rows.map(({ text, state }) => (state ? `${text} (${state})` : text));

/** The server's side of both kinds of chat. A text with "!" is refused, one with "?" never answered. */
let stored: DmMessage[];
let asked: string[];
function take(text: string, client_id?: string): Promise<DmMessage> {
  asked.push(text);
  if (text.includes('?')) return new Promise(() => undefined);
  if (text.includes('!')) return Promise.reject(new NoAnswer('No network'));
  const known = stored.find((each) => each.client_id === client_id);
  const made = { id: `s${stored.length}`, from: 'me', kind: 'text', text, created_at: Date.now() / 1000 };
  const message = known ?? ({ ...made, client_id } as DmMessage);
  if (!known) stored.push(message);
  return Promise.resolve({ ...message });
}

const BO = { user_id: 'u2', username: 'bo' };
let count = 0;
let me: { token: string; username: string };
beforeEach(() => {
  vi.useFakeTimers();
  vi.restoreAllMocks();
  phone.toast.mockClear();
  phone.now = 'active';
  phone.othersGone = Promise.resolve();
  stored = [];
  asked = [];
  me = { token: `token ${(count += 1)}`.padStart(12, '-'), username: 'anna' };
  const page = () => ({ messages: structuredClone(stored), rawOldest: 0, dropped: 0 });
  const about = {
    thread_id: 't1',
    user: { user_id: 'u2', username: 'bo' },
    accepted: true,
    waiting_accept: false,
  };
  const open = async () => ({ ...page(), ...about, block: null, peer_read_at: 0 }) as never;
  vi.spyOn(social, 'dmOpen').mockImplementation(open);
  vi.spyOn(social, 'dmPeek').mockImplementation(open);
  vi.spyOn(social, 'dmSend').mockImplementation(async (_, { text = '', client_id }) => {
    return { thread_id: 't1', waiting_accept: false, message: await take(text, client_id) } as never;
  });
  vi.spyOn(social, 'groupOpen').mockImplementation(
    async () => ({ ...page(), group: { name: 'Trip' }, members: [] }) as never,
  );
  vi.spyOn(social, 'groupSend').mockImplementation(async (_, __, text, { client_id } = {}) => {
    return { message: await take(text, client_id) };
  });
  for (const name of ['dmTyping', 'groupTyping', 'dmRead', 'dmUnsend'] as const) {
    vi.spyOn(social, name).mockResolvedValue({} as never);
  }
  vi.spyOn(social, 'dmList').mockResolvedValue({ chats: [], requests: [], recent: [] });
  vi.spyOn(social, 'groupList').mockResolvedValue({ groups: [] });
  vi.spyOn(social, 'groupCallState').mockRejectedValue(new Error('away'));
  return () => void vi.useRealTimers();
});

describe('a text in a chat of two', () => {
  const open = async () => {
    const chat = directChat(me, { thread_id: null, user: BO });
    const close = chat.open();
    await pass();
    return { chat, close };
  };

  test('flies, lands, and keeps its key when the server names it', async () => {
    const { chat } = await open();
    chat.send(' hello ', true);
    const [flying] = chat.flying.get();
    expect([flying?.text, shown(chat)]).toEqual(['hello', []]);
    await pass(200);
    expect(shown(chat)).toEqual([]);
    await pass(60);
    expect([chat.flying.get(), shown(chat)]).toEqual([[], ['hello']]);
    expect(chat.get().rows[0]).toMatchObject({ id: 's0', _key: flying?._key });
  });

  test.each([' \n', '\u200b', '\u3164', '\u2800', '\ufe0f'])(
    'without anything to see stays: %j',
    async (text) => {
      const { chat } = await open();
      chat.send(text);
      await pass();
      expect([shown(chat), asked]).toEqual([[], []]);
    },
  );

  test('that takes too long lets the next one go, and still counts when its answer comes', async () => {
    const { chat } = await open();
    let answer = (_: object) => undefined as void;
    vi.mocked(social.dmSend)
      .mockReturnValueOnce(new Promise((resolve) => (answer = resolve as never)))
      .mockReturnValueOnce(new Promise(() => undefined));
    chat.send('slow');
    chat.send('next');
    await pass(11_000);
    expect(shown(chat)).toEqual(['slow (sending)', 'next (sending)']);
    await pass(2_000);
    expect(shown(chat)).toEqual(['slow (failed)', 'next (sending)']);
    await pass(3_000);
    expect(shown(chat)).toEqual(['next', 'slow (failed)']);
    await pass(6_000);
    expect(social.dmSend).toHaveBeenCalledTimes(3);
    answer({ thread_id: 't1', message: await take('slow') });
    await pass();
    expect(shown(chat)).toEqual(['next', 'slow']);
  });

  test('whose connection hangs goes again before those that were written after it', async () => {
    const { chat } = await open();
    vi.mocked(social.dmSend).mockReturnValueOnce(new Promise(() => undefined));
    for (const text of ['one', 'two', 'three']) {
      chat.send(text);
      await pass(100);
    }
    await pass(60_000);
    expect(stored.map(({ text }) => text)).toEqual(['one', 'two', 'three']);
  });

  test('that failed goes before the next one although the clock was set back between them', async () => {
    const tag = accountTag(me.token);
    const failed = { kind: 'text', reply: null, state: 'failed' };
    const all = ['one', 'two'].map((text, index) => {
      return { ...failed, id: text, client_id: text, text, created_at: Date.now() / 1000 - 180 * index };
    });
    phone.kept.set(`kivo.unsent.v1.${tag}`, JSON.stringify({ [`d|${tag}|u2`]: all }));
    await open();
    await pass(10_000);
    expect(stored.map(({ text }) => text)).toEqual(['one', 'two']);
  });

  test.each([
    ['changed', () => Object.assign(stored[0]!, { text: 'new', likes: { count: 1, mine: false } }), 'new'],
    ['taken back', () => stored.pop(), undefined],
  ])('that was %s on another phone stays so when a first try is answered late', async (_, act, text) => {
    const { chat } = await open();
    let answer = (__: object) => undefined as void;
    vi.mocked(social.dmSend).mockReturnValueOnce(new Promise((resolve) => (answer = resolve as never)));
    chat.send('old');
    await pass(15_000);
    const late = { thread_id: 't1', waiting_accept: true, message: { ...stored[0] } };
    act();
    // What the phone has just sent may be missing from a page for a while.
    await pass(75_000);
    const before = chat.get();
    expect(before.rows.map((row) => row.text)).toEqual(text ? [text] : []);
    answer(late);
    await pass();
    expect([chat.get().rows, chat.get().head]).toEqual([before.rows, before.head]);
  });

  test('that failed goes again by itself, one at a time, also when the chat is closed', async () => {
    const { chat, close } = await open();
    for (const text of ['one!', 'two!', 'three']) chat.send(text);
    await pass();
    expect(shown(chat)).toEqual(['three', 'one! (failed)', 'two! (failed)']);
    close();
    await pass(9_100);
    expect(asked).toEqual(['one!', 'two!', 'three', 'one!', 'one!', 'one!']);
    const [first, , , again] = vi.mocked(social.dmSend).mock.calls;
    expect(again?.[1]).toEqual(first?.[1]);
    // What the server refuses holds nothing else up.
    vi.mocked(social.dmSend).mockRejectedValueOnce(new Error('Too rude'));
    await pass(6_000);
    expect(asked.slice(6)).toEqual(['two!']);
  });

  test('waits for a stranger’s answer without asking again and again', async () => {
    const { chat } = await open();
    vi.mocked(social.dmSend).mockRejectedValue(new RequestWaits('They have to accept first'));
    vi.mocked(social.dmOpen).mockRejectedValue(new Error('away'));
    chat.send('hello');
    await pass(20_000);
    expect(social.dmSend).toHaveBeenCalledTimes(1);
    expect(chat.get().head.waiting).toBe(true);
    // Nor is another one looked for again and again that was given up and never got there.
    chat.send('oops');
    await pass(100);
    vi.mocked(social.dmOpen).mockClear();
    chat.unsend(chat.get().rows.at(-1)!);
    await pass(60_000);
    expect(vi.mocked(social.dmOpen).mock.calls.length).toBeLessThan(10);
    vi.mocked(social.dmSend).mockRejectedValueOnce(new Error('BLOCKED_THEM|No'));
    chat.patchHead({ waiting: false });
    await pass(3_000);
    expect([chat.get().head.block, shown(chat)]).toEqual(['them', []]);
  });

  test('goes when the other account is gone: somebody else may take their name', async () => {
    const { chat } = await open();
    vi.mocked(social.dmSend).mockRejectedValue(new Error("That conversation isn't there any more"));
    vi.mocked(social.dmOpen).mockRejectedValue(new Error('User not found'));
    chat.send('hello');
    await pass(20_000);
    expect(social.dmSend).toHaveBeenCalledTimes(1);
    expect([chat.get().head.block, shown(chat)]).toEqual(['them', []]);
  });

  /** By user: what they are called by now. Others than Bo have written "I am Bo". */
  function rename(names: Record<string, string>) {
    const pageOf = async (_: string, whom: Named | string) => {
      const { username: asked, user_id: id } = typeof whom === 'string' ? { username: whom } : whom;
      const user_id = id ?? Object.keys(names).find((each) => names[each] === asked) ?? '';
      const username = names[user_id];
      if (!username) throw new Error('User not found');
      const other = { id: 's1', from: 'them', kind: 'text', text: 'I am Bo', created_at: 1 };
      const messages = user_id === 'u2' ? structuredClone(stored) : [other];
      const thread_id = user_id === 'u2' ? 't1' : 't2';
      return {
        thread_id,
        user: { user_id, username },
        block: null,
        messages,
        rawOldest: 1,
        dropped: 0,
      } as never;
    };
    vi.mocked(social.dmOpen).mockImplementation(pageOf);
    vi.spyOn(social, 'dmOlder').mockImplementation(pageOf);
  }

  test('follows whoever takes another name, also when somebody else has the old one, and is closed when their account is gone', async () => {
    const { chat } = await open();
    rename({ u2: 'bodil' });
    await chat.refresh();
    expect(chat.get().head).toMatchObject({ peer: { user_id: 'u2', username: 'bodil' }, block: null });
    rename({ u2: 'bobo', u3: 'bodil', u4: 'bo' });
    await chat.refresh();
    expect(chat.get().head).toMatchObject({ threadId: 't1', peer: { user_id: 'u2', username: 'bobo' } });
    rename({ u4: 'bo' });
    await chat.refresh();
    expect(chat.get().head.block).toBe('them');
  });

  test('shows nothing to whoever has taken the other one’s name since', async () => {
    const with_ = (user_id: string) =>
      directChat(me, { thread_id: null, user: { username: 'bo', user_id } as never });
    const chat = with_('u2');
    const close = chat.open();
    await pass();
    chat.send('just for you');
    await pass(300);
    close();
    expect(shown(with_('u2'))).toEqual(['just for you']);
    vi.mocked(social.dmOpen).mockReturnValue(new Promise(() => undefined));
    const next = with_('u3');
    next.open();
    await pass(1000);
    expect(shown(next)).toEqual([]);
  });

  test('has nothing older from whoever has taken the other one’s name since', async () => {
    const hello = { id: 's9', from: 'them', kind: 'text', text: 'hello', created_at: Date.now() / 1000 };
    stored.push(hello as DmMessage);
    const { chat } = await open();
    rename({ u2: 'bodil', u3: 'bo' });
    await chat.loadOlder();
    expect(shown(chat)).toEqual(['hello']);
  });

  test('that never left doesn’t go to whoever has taken the other one’s name since', async () => {
    const { chat } = await open();
    chat.send('just for you!');
    await pass();
    rename({ u2: 'bodil', u3: 'bo' });
    await chat.refresh();
    vi.mocked(social.dmSend).mockClear();
    await pass(10_000);
    const whom = vi
      .mocked(social.dmSend)
      .mock.calls.map(([, { thread_id, user_id }]) => [thread_id, user_id]);
    expect(whom.length).toBeGreaterThan(0);
    expect(whom.filter(([thread, user]) => thread !== 't1' || user !== 'u2')).toEqual([]);
    rename({ u3: 'bo' });
    vi.mocked(social.dmSend).mockRejectedValue(new Error("That conversation isn't there any more"));
    await pass(4_000);
    expect([chat.get().head.block, shown(chat)]).toEqual(['them', []]);
  });

  test('that is taken back before the server has it is taken back there, too', async () => {
    const { chat } = await open();
    let answer = (_: object) => undefined as void;
    vi.mocked(social.dmSend).mockReturnValueOnce(new Promise((resolve) => (answer = resolve as never)));
    chat.send('oops');
    await pass();
    chat.unsend(chat.get().rows[0]!);
    answer({ thread_id: 't1', message: await take('oops') });
    await pass(3_000);
    expect(social.dmUnsend).toHaveBeenCalledWith(me.token, 's0');
    expect(shown(chat)).toEqual([]);
  });

  test('can be answered and taken back by the menu that was opened before the server had it', async () => {
    const { chat } = await open();
    chat.send('hello');
    const [held] = chat.get().rows;
    await pass();
    chat.reply(held!);
    expect(chat.get().replyTo).toMatchObject({ id: 's0', preview: 'hello' });
    chat.unsend(held!);
    await pass(500);
    expect(social.dmUnsend).toHaveBeenCalledWith(me.token, 's0');
    expect(shown(chat)).toEqual([]);
  });

  test('keeps its new words when a load that began before has the old ones', async () => {
    const { chat } = await open();
    chat.send('old');
    await pass(500);
    const stale = await social.dmOpen('', { username: '' }, null, 0);
    vi.mocked(social.dmOpen).mockImplementationOnce(() => pause(300).then(() => stale));
    const loading = chat.refresh();
    vi.spyOn(social, 'dmEdit').mockImplementation(() => pause(100) as never);
    const [row] = chat.get().rows;
    if (row) chat.edit(row);
    chat.send('new');
    await pass(1_000);
    await loading;
    expect(shown(chat)).toEqual(['new']);
  });

  test('that is changed twice ends with the last words, however slow the first change is', async () => {
    const { chat } = await open();
    chat.send('one');
    await pass(500);
    const delays = [5_000, 100];
    vi.spyOn(social, 'dmEdit').mockImplementation(async (_, __, text) => {
      await pause(delays.shift() ?? 0);
      stored[0]!.text = text;
      return {} as never;
    });
    for (const text of ['two', 'three']) {
      chat.edit(chat.get().rows[0]!);
      chat.send(text);
      await pass(200);
    }
    expect(shown(chat)).toEqual(['three']);
    await pass(20_000);
    expect([stored[0]?.text, shown(chat)]).toEqual(['three', ['three']]);
  });

  test('that could not be changed leaves its new words in the field, unless something is written there', async () => {
    const { chat } = await open();
    chat.send('short');
    await pass(500);
    vi.spyOn(social, 'dmEdit').mockRejectedValue(new NoAnswer('No network'));
    const changeTo = (text: string) => {
      chat.edit(chat.get().rows[0]!);
      chat.send(text);
    };
    changeTo('long and careful');
    chat.type('Next');
    await pass(10_000);
    expect([chat.get().editing, chat.typed()]).toEqual([null, 'Next']);
    chat.edit(chat.get().rows[0]!);
    expect(chat.typed()).toBe('long and careful');
    chat.dropTarget();
    chat.edit(chat.get().rows[0]!);
    expect(chat.typed()).toBe('short');
    chat.dropTarget();
    chat.type('');
    changeTo('long and careful');
    await pass(10_000);
    expect(shown(chat)).toEqual(['short']);
    expect([chat.get().editing?.id, chat.get().field.text]).toEqual(['s0', 'long and careful']);
    vi.mocked(social.dmEdit).mockResolvedValue({} as never);
    chat.send('long and careful');
    await pass(500);
    expect([shown(chat), chat.typed()]).toEqual([['long and careful'], '']);

    vi.mocked(social.dmEdit).mockRejectedValue(new Error("That message isn't there any more"));
    changeTo('longer still');
    await pass(500);
    expect([chat.get().editing, chat.typed()]).toEqual([null, 'longer still']);
    chat.type('');
  });

  test('that could not be changed after its chat was left begins the next opening, before what was typed', async () => {
    const { chat, close } = await open();
    for (const text of ['short', 'oops']) chat.send(text);
    await pass(500);
    vi.spyOn(social, 'dmEdit').mockRejectedValue(new NoAnswer('No network'));
    for (const [at, words] of ['long and careful', 'never mind'].entries()) {
      chat.edit(chat.get().rows[at]!);
      chat.send(words);
    }
    chat.type('Next');
    close();
    phone.now = 'background';
    await pass(10_000);
    expect(phone.toast).not.toHaveBeenCalled();
    phone.now = 'active';
    for (const tell of phone.listeners) tell('active');
    const told = phone.toast.mock.calls.map(([text]) => text as string);
    expect(told).toEqual(['short', 'oops'].map((text) => `Couldn't change “${text}” in your chat with bo`));
    chat.unsend(chat.get().rows[1]!);

    const closeAgain = chat.open();
    expect([chat.get().editing?.id, chat.get().field.text]).toEqual(['s0', 'long and careful']);
    chat.dropTarget();
    expect([chat.get().editing, chat.typed()]).toEqual([null, 'Next']);
    closeAgain();
    chat.open();
    expect([chat.get().editing, chat.typed()]).toEqual([null, 'Next']);
  });

  test('whose change was emptied isn’t replaced by the next message', async () => {
    const { chat, close } = await open();
    chat.send('Six');
    await pass(500);
    chat.type('Next');
    chat.edit(chat.get().rows[0]!);
    chat.type('');
    close();
    chat.open();
    expect([chat.get().editing, chat.typed()]).toEqual([null, 'Next']);
  });

  test('whose change is refused says so in words, and one that is taken back meanwhile leaves none in the field', async () => {
    const { chat } = await open();
    chat.send('short');
    await pass(500);
    const edits = vi.spyOn(social, 'dmEdit');
    edits.mockRejectedValue(new Error("BLOCKED_THEM|You can't message this account."));
    const change = () => {
      chat.edit(chat.get().rows[0]!);
      chat.send('changed');
    };
    change();
    await pass(500);
    expect(phone.toast.mock.lastCall?.[0]).toBe("You can't message this account.");
    chat.type('');
    edits.mockRejectedValue(new NoAnswer('No network'));
    change();
    chat.unsend(chat.get().rows[0]!);
    await pass(15_000);
    expect([shown(chat), chat.get().editing, chat.typed()]).toEqual([[], null, '']);
    expect(phone.toast).toHaveBeenCalledOnce();
  });

  test('that was given up stays away when only the answer to its taking back was lost', async () => {
    const { chat } = await open();
    let answer = (_: object) => undefined as void;
    vi.mocked(social.dmSend).mockReturnValueOnce(new Promise((resolve) => (answer = resolve as never)));
    chat.send('oops');
    await pass();
    vi.mocked(social.dmUnsend).mockImplementationOnce(async () => {
      stored = [];
      throw new NoAnswer('No network');
    });
    chat.unsend(chat.get().rows[0]!);
    answer({ thread_id: 't1', message: await take('oops') });
    await pass(100);
    await chat.refresh();
    expect(shown(chat)).toEqual([]);
  });

  test('comes back when the server refuses to take it back', async () => {
    const { chat } = await open();
    chat.send('stays');
    await pass();
    vi.mocked(social.dmUnsend).mockRejectedValueOnce(new Error('No network'));
    const [row] = chat.get().rows;
    chat.unsend(row!);
    expect(chat.get().rows[0]?.vanishing).toBe(true);
    await pass(1_000);
    expect(chat.get().rows).toEqual([row]);
    vi.mocked(social.dmList).mockClear();
    chat.unsend(row!);
    await pass(441);
    expect(shown(chat)).toEqual([]);
    // Its row in the list of chats may still say it.
    expect(social.dmList).toHaveBeenCalledOnce();
    await chat.refresh();
    expect(shown(chat)).toEqual([]);
  });

  test('is taken back although the first try got lost', async () => {
    const { chat } = await open();
    chat.send('oops');
    await pass(100);
    vi.mocked(social.dmUnsend).mockRejectedValueOnce(new NoAnswer('No network'));
    chat.unsend(chat.get().rows[0]!);
    await pass(1_000);
    expect(shown(chat)).toEqual([]);
    expect(vi.mocked(social.dmUnsend).mock.calls).toEqual([
      [me.token, 's0'],
      [me.token, 's0'],
    ]);
  });

  test('is gone when only the answer to its taking back was lost', async () => {
    const { chat } = await open();
    chat.send('oops');
    await pass(100);
    vi.mocked(social.dmUnsend).mockImplementationOnce(async () => {
      stored = [];
      throw new NoAnswer('No network');
    });
    chat.unsend(chat.get().rows[0]!);
    await pass(1_000);
    expect(shown(chat)).toEqual([]);
  });
});

test('a long chat that is opened again keeps what is read, and has no hole where an older page came late', async () => {
  const long = Array.from({ length: 500 }, (_, at) => {
    return { id: `m${at}`, from: 'them', kind: 'text', text: `${at}`, created_at: at + 1 } as DmMessage;
  });
  const page = (messages: DmMessage[]) => {
    const user = { user_id: 'u2', username: 'bo' };
    return { thread_id: 't1', user, messages, dropped: 0, rawOldest: messages[0]?.created_at ?? 0 } as never;
  };
  vi.mocked(social.dmOpen).mockImplementation(async (_, __, ___, limit) => page(long.slice(-(limit || 150))));
  const answers: (() => void)[] = [];
  vi.spyOn(social, 'dmOlder').mockImplementation((_, __, before) => {
    const older = long.filter((each) => each.created_at < before).slice(-60);
    return new Promise((resolve) => answers.push(() => resolve(page(older))));
  });
  const chat = directChat(me, { thread_id: 't1', user: { user_id: 'u2', username: 'bo' } });
  const close = chat.open();
  await pass(3_000);
  const older = async (answer: number) => {
    void chat.loadOlder();
    answers[answer]?.();
    await pass();
  };
  for (const answer of [0, 1, 2]) await older(answer);
  expect(chat.get().rows).toHaveLength(330);
  void chat.loadOlder();
  close();
  chat.open();
  // The first page of an opening is a short one.
  await pass(500);
  expect(chat.get().rows).toHaveLength(150);
  void chat.loadOlder();
  answers[3]?.();
  await pass();
  answers[4]?.();
  await pass();
  expect(shown(chat)).toEqual(long.slice(-210).map(({ text }) => text));
});

test('whoever waits at the upper end of a chat without a connection gets its older messages with the next one', async () => {
  const text = (at: number) => ({ id: `m${at}`, text: `${at}`, created_at: at }) as DmMessage;
  stored = [text(2)];
  const chat = directChat(me, { thread_id: 't1', user: BO });
  chat.open();
  await pass(500);
  const page = { messages: [text(1)], dropped: 0, rawOldest: 1 };
  vi.spyOn(social, 'dmOlder')
    .mockResolvedValue(page as never)
    .mockRejectedValueOnce(new NoAnswer('No network'));
  await chat.loadOlder();
  expect(shown(chat)).toEqual(['2']);
  emitServerBack();
  await pass();
  expect(shown(chat)).toEqual(['1', '2']);
});

test('a chat that was opened without a connection loads with the next one, and goes on where its reader waits', async () => {
  const text = (at: number) => ({ id: `m${at}`, text: `${at}`, created_at: at }) as DmMessage;
  putThreadCache(threadKey(me.token, BO.user_id), { msgs: [text(2)] });
  stored = [text(2), text(3)];
  const page = { messages: [text(1)], dropped: 0, rawOldest: 1 };
  vi.spyOn(social, 'dmOlder').mockResolvedValue(page as never);
  const answer = vi.mocked(social.dmOpen).getMockImplementation()!;
  vi.mocked(social.dmOpen).mockRejectedValue(new NoAnswer('No network'));
  const chat = directChat(me, { thread_id: 't1', user: BO });
  chat.open();
  await chat.loadOlder();
  await pass(21_000);
  expect(shown(chat)).toEqual(['2']);
  vi.mocked(social.dmOpen).mockImplementation(answer);
  emitServerBack();
  await pass();
  expect(shown(chat)).toEqual(['1', '2', '3']);
});

test('whoever reaches the upper end of a chat before it has loaded gets its older messages right after', async () => {
  const text = (at: number) => ({ id: `m${at}`, text: `${at}`, created_at: at }) as DmMessage;
  putThreadCache(threadKey(me.token, BO.user_id), { msgs: [text(2)] });
  stored = [text(2)];
  const page = { messages: [text(1)], dropped: 0, rawOldest: 1 };
  vi.spyOn(social, 'dmOlder').mockResolvedValue(page as never);
  const chat = directChat(me, { thread_id: 't1', user: BO });
  chat.open();
  await chat.loadOlder();
  expect(shown(chat)).toEqual(['2']);
  await pass(500);
  expect(shown(chat)).toEqual(['1', '2']);
});

test.each([
  ['of two', () => directChat(me, { thread_id: 't1', user: BO })],
  ['of many', () => groupChat(me, 'g1')],
])('after a busy stretch no message is missing in the middle of a chat %s', async (_, chatOf) => {
  const long = Array.from({ length: 1_080 }, (__, at) => {
    return { id: `m${at}`, from: 'them', kind: 'text', text: `${at}`, created_at: at + 1 } as DmMessage;
  });
  let count = 300;
  let isAway = false;
  const page = async (most: number, before?: number | null) => {
    if (isAway) throw new NoAnswer('No network');
    const end = before ? before - 1 : count;
    const messages = long.slice(Math.max(0, end - most), end);
    const about = { thread_id: 't1', user: BO, group: {}, members: [] };
    return { ...about, messages, dropped: 0, rawOldest: messages[0]?.created_at ?? 0 } as never;
  };
  vi.mocked(social.dmOpen).mockImplementation((__, ___, ____, limit) => page(limit || 150));
  vi.spyOn(social, 'dmOlder').mockImplementation((__, ___, before) => page(60, before));
  vi.mocked(social.groupOpen).mockImplementation((__, ___, ____, limit, _____, before) =>
    page(limit || 200, before),
  );
  const chat = chatOf();
  const texts = (from: number) => long.slice(from, count).map(({ text }) => text);
  const expectWhole = () => expect(shown(chat)).toEqual(texts(count - chat.get().rows.length));
  const readAll = async () => {
    while (chat.get().older !== 'all') await chat.loadOlder();
    expect(shown(chat)).toEqual(texts(0));
  };

  const close = chat.open();
  await pass(4_000);
  await readAll();
  close();
  count += 260;
  chat.open();
  for (let load = 0; load < 5; load += 1) {
    await pass(800);
    expectWhole();
  }

  for (const readTo of [chat.loadOlder, readAll]) {
    await readTo();
    isAway = true;
    count += 260;
    await pass(20_000);
    isAway = false;
    // In a chat of two the newest ones come by themselves.
    for (const message of long.slice(count - 170, count)) {
      emitIncomingDm({ message, from: 'u2', thread_id: 't1' } as never);
    }
    await pass();
    // An older page is on its way meanwhile.
    await Promise.all([chat.refresh(), chat.loadOlder()]);
    expectWhole();
    await readAll();
  }
});

test('a chat that is opened again at once gives the field that still stands its text', () => {
  const chat = directChat(me, { thread_id: 't1', user: BO });
  const close = chat.open();
  const { change } = chat.get().field;
  chat.type('a draft');
  close();
  chat.open();
  expect(chat.get().field.text).toBe(chat.typed());
  expect(chat.get().field.change).not.toBe(change);
});

test.each([
  ['of two', () => directChat(me, { thread_id: 't1', user: BO })],
  ['of many', () => groupChat(me, 'g1')],
])(
  'a chat %s keeps half a message when its user is led elsewhere or closes it, and a choice without words only for the former',
  async (_, find) => {
    stored.push({ id: 's9', from: 'them', kind: 'text', text: 'Tea?', created_at: 1 } as DmMessage);
    const chat = find();
    const close = chat.open();
    await pass(1_000);
    chat.reply(chat.get().rows[0]!);
    chat.type('Yes, at');
    chat.leadAway();
    // The next page may take its time.
    await pass(10_000);
    close();
    const closeAgain = chat.open();
    const held = () => [chat.get().field.text, chat.get().replyTo?.id];
    expect(held()).toEqual(['Yes, at', 's9']);
    closeAgain();
    const closeLast = chat.open();
    expect(held()).toEqual(['Yes, at', 's9']);
    chat.type('');
    chat.leadAway();
    closeLast();
    const closeBare = chat.open();
    expect(held()).toEqual(['', 's9']);
    closeBare();
    chat.open();
    expect(held()).toEqual(['', undefined]);
  },
);

test('a change of a message that its user was led away from is saved later, however old the message is', async () => {
  vi.spyOn(social, 'dmEdit').mockResolvedValue({} as never);
  await take('teh');
  const chat = directChat(me, { thread_id: 't1', user: BO });
  const close = chat.open();
  await pass();
  chat.edit(chat.get().rows[0]!);
  chat.type('th');
  chat.leadAway();
  close();
  stored = [];
  await pass(60_000);
  chat.open();
  await pass(3_000);
  expect([chat.get().editing?.id, chat.typed()]).toEqual(['s0', 'th']);
  chat.send('the');
  expect(vi.mocked(social.dmEdit).mock.calls).toEqual([[me.token, 's0', 'the']]);
});

test('an update waits for half a message until it is stored', async () => {
  const chat = directChat(me, { thread_id: 't1', user: BO });
  const close = chat.open();
  await pass();
  chat.type('a draft');
  expect(areDraftsLeft()).toBe(true);
  await pass(1_000);
  expect(areDraftsLeft()).toBe(false);
  phone.unreadable = true;
  chat.type('a draft and more');
  close();
  await pass(1_000);
  expect(areDraftsLeft()).toBe(true);
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 25 * 3_600_000);
  expect(areDraftsLeft(), 'perhaps nobody opens the chat again').toBe(false);
  clock.mockRestore();
  phone.unreadable = false;
  chat.open();
  chat.type(' \u200b\n');
  expect(areDraftsLeft(), 'nobody would see it').toBe(false);
});

test('a clock that was set back hides no message, and a chat still loads and tells of typing', async () => {
  const chat = directChat(me, { thread_id: 't1', user: BO });
  const close = chat.open();
  await pass();
  chat.send('hello', true);
  chat.fieldFocused();
  chat.type('more');
  await pass(2_000);
  close();
  vi.setSystemTime(Date.now() - 3 * 3_600_000);
  await take('from another phone');
  vi.mocked(social.dmTyping).mockClear();
  chat.open();
  chat.type('more and more');
  await pass(2_000);
  expect(shown(chat).toSorted()).toEqual(['from another phone', 'hello']);
  expect(social.dmTyping).toHaveBeenCalled();
});

test('a chat opens with what the list of chats has learnt of the other one since', async () => {
  const seenIn = async (online: boolean) => {
    const user = { ...BO, name: 'Bo', online };
    const row = { thread_id: 't1', user, unread: 0, last: null };
    vi.mocked(social.dmList).mockResolvedValue({ chats: [row], requests: [], recent: [] } as never);
    await chatList(me.token).load();
  };
  await take('Hi');
  const chat = directChat(me, { thread_id: 't1', user: BO });
  const peer = () => chat.get().head.peer;
  await seenIn(true);
  const close = chat.open();
  expect(peer()).toMatchObject({ name: 'Bo', online: true });
  await pass();
  chat.patchHead({ peer: { ...BO, online: false, last_seen: Date.now() / 1000 } });
  close();
  // That one knows better than the list, which hasn't been loaded since.
  chat.open()();
  expect(peer()).toMatchObject({ online: false });
  await seenIn(false);
  chat.open()();
  await seenIn(true);
  chat.open()();
  expect(peer()).toMatchObject({ online: true, last_seen: null });
});

test.each([
  ['is reported once there is one', 'Hi', 1, 0],
  ['stays new when more has come since', 'And more', 0, 1],
])('what was read without a connection %s', async (_, newest, reports, unread) => {
  const message = (text: string, created_at: number) =>
    stored.push({ id: text, from: 'them', kind: 'text', text, created_at } as DmMessage);
  message('Hi', 10);
  const row = { thread_id: 't1', user: BO, unread: 1, last: null };
  const lists = () => ({ chats: [{ ...row }], requests: [], recent: [] }) as never;
  vi.mocked(social.dmList).mockImplementation(async () => lists());
  const load = vi.mocked(social.dmOpen).getMockImplementation()!;
  let told = 0;
  vi.mocked(social.dmOpen).mockImplementation(async (...call) => {
    if (call[0] === me.token) {
      row.unread = 0;
      told += 1;
    }
    return load(...call);
  });
  const list = chatList(me.token);
  await list.load();
  putThreadCache(threadKey(me.token, 'u2'), { msgs: structuredClone(stored) });

  const online = vi.mocked(social.dmOpen).getMockImplementation()!;
  vi.mocked(social.dmOpen).mockRejectedValue(new NoAnswer('No network'));
  const close = directChat(me, { thread_id: 't1', user: BO }).open();
  await pass(1_000);
  close();
  expect(list.get().unread).toBe(0);

  vi.mocked(social.dmOpen).mockReset().mockImplementation(online);
  if (newest !== 'Hi') message(newest, 20);
  emitServerBack();
  await pass(3_000);
  await list.load();
  expect([told, list.get().unread]).toEqual([reports, unread]);
});

test('a load that fails after a later one was answered hides nothing new', async () => {
  const row = { thread_id: 't1', user: BO, unread: 0, last: null };
  vi.mocked(social.dmList).mockImplementation(
    async () => ({ chats: [{ ...row }], requests: [], recent: [] }) as never,
  );
  const list = chatList(me.token);
  await list.load();
  stored.push({ id: 'Hi', from: 'them', kind: 'text', text: 'Hi', created_at: 10 } as DmMessage);
  const fail = vi.fn();
  vi.mocked(social.dmOpen).mockImplementationOnce(
    () => new Promise((_, reject) => fail.mockImplementation(reject)),
  );
  const chat = directChat(me, { thread_id: 't1', user: BO });
  const close = chat.open();
  await pass(30_000);
  expect(shown(chat)).toEqual(['Hi']);
  close();
  row.unread = 1;
  await list.load();
  fail(new NoAnswer('The connection is slow'));
  await pass();
  expect(list.get().unread).toBe(1);
});

test('a like or edit of the other one costs an open chat one load, not two', async () => {
  const chat = directChat(me, { thread_id: 't1', user: { user_id: 'u2', username: 'bo' } });
  chat.open();
  await pass(3_000);
  vi.mocked(social.dmOpen).mockClear();
  expect(directChanged(me.token, 't1')).toBe(true);
  await pass(600);
  await chat.refresh(700);
  expect(social.dmOpen).toHaveBeenCalledOnce();
  await chat.refresh(500);
  expect(social.dmOpen).toHaveBeenCalledTimes(2);
});

test('a slow connection tells of typing as it is by then, not of all that was typed meanwhile', async () => {
  const chat = directChat(me, { thread_id: 't1', user: { user_id: 'u2', username: 'bo' } });
  chat.open();
  await pass();
  let answer = () => undefined as void;
  vi.mocked(social.dmTyping).mockReturnValueOnce(new Promise((resolve) => (answer = resolve as never)));
  for (let word = 0; word < 20; word += 1) {
    chat.type(`word ${word}`);
    await pass(3_000);
  }
  answer();
  await pass();
  expect(vi.mocked(social.dmTyping).mock.calls.map(([, , stops]) => stops)).toEqual([false, true]);
});

test('messages that were cleared away don’t come back with a late answer', async () => {
  await take('old');
  const bo = { user_id: 'u2', username: 'bo' };
  const late = () => {
    const answers: (() => void)[] = [];
    const wait = <Reply>(reply: Promise<Reply>) => new Promise<Reply>((go) => answers.push(() => go(reply)));
    return { answers, wait };
  };
  const { answers, wait } = late();
  const page = social.dmOpen(me.token, { username: 'bo' });
  vi.mocked(social.dmOpen).mockReturnValueOnce(wait(page));
  vi.mocked(social.dmPeek).mockReturnValueOnce(wait(page)).mockReturnValueOnce(wait(page));
  const row = { thread_id: 't1', user: bo, unread: 1, last: { created_at: 1 } };
  vi.mocked(social.dmList).mockReturnValueOnce(
    wait(
      page.then(({ messages }) => ({ chats: [row], requests: [], recent: [{ ...row, messages }] }) as never),
    ),
  );
  const chat = directChat(me, { thread_id: 't1', user: bo });
  const close = chat.open();
  void warmChatNow(me.token, 'dm', bo);
  warmChats(me.token, { chats: [row as never], groups: [] });
  void chatList(me.token).load();
  await pass(100);
  close();
  stored = [];
  directCleared(me.token, 'u2');
  expect(answers).toHaveLength(4);
  for (const answer of answers) answer();
  await pass(100);
  expect([shown(chat), getThreadCache(chat.key)?.msgs ?? []]).toEqual([[], []]);
});

test('messages that were cleared away on another phone go at once, also those just sent', async () => {
  const chat = directChat(me, { thread_id: 't1', user: BO });
  chat.open();
  await pass(1);
  chat.send('hello');
  await pass(1);
  expect(shown(chat)).toEqual(['hello']);
  const cleared_to = Date.now() / 1000;
  const page = await social.dmOpen(me.token, BO);
  vi.mocked(social.dmOpen).mockResolvedValue({ ...page, messages: [], cleared_to });
  await pass(1);
  chat.send('and again');
  await chat.refresh();
  expect(shown(chat)).toEqual(['and again']);
});

test('a text that is taken back although its answer was lost is also found among cleared messages', async () => {
  vi.spyOn(social, 'dmUnsendSent').mockRejectedValueOnce(new NoAnswer('No network')).mockResolvedValue({});
  vi.mocked(social.dmSend).mockRejectedValue(new NoAnswer('No network'));
  const chat = directChat(me, { thread_id: 't1', user: BO });
  chat.open();
  await pass(1);
  chat.send('oops');
  await pass(1);
  const page = await social.dmOpen(me.token, BO);
  vi.mocked(social.dmOpen).mockResolvedValue({ ...page, cleared_to: Date.now() / 1000 });
  chat.unsend(chat.get().rows[0]!);
  await pass(30_000);
  const { client_id } = vi.mocked(social.dmSend).mock.calls[0]![1];
  expect(vi.mocked(social.dmUnsendSent).mock.calls).toEqual(Array(2).fill([me.token, client_id]));
});

test('what is changed in a group’s field although its answer was lost is also found among cleared messages', async () => {
  const find = vi.spyOn(social, 'groupUnsendSent').mockResolvedValue({});
  vi.mocked(social.groupSend).mockRejectedValue(new NoAnswer('No network'));
  const chat = groupChat(me, 'g1');
  chat.open();
  await pass(1);
  chat.send('teh');
  await pass(1);
  const page = await social.groupOpen(me.token, 'g1');
  vi.mocked(social.groupOpen).mockResolvedValue({ ...page, cleared_to: Date.now() / 1000 });
  chat.type('the');
  await pass(30_000);
  const [, , , sent] = vi.mocked(social.groupSend).mock.calls[0]!;
  expect(find.mock.calls).toEqual([[me.token, 'g1', sent?.client_id]]);
});

test('the last tap on the heart counts, however slow an earlier one is', async () => {
  const answers: (() => void)[] = [];
  vi.spyOn(social, 'dmLike').mockImplementation(
    (_, __, mine) =>
      new Promise((resolve) =>
        answers.push(() =>
          resolve({ likes: { count: Number(mine), mine, users: [], emojis: [], mine_emoji: null } } as never),
        ),
      ),
  );
  await take('Hi');
  const chat = directChat(me, { thread_id: null, user: BO });
  const close = chat.open();
  await pass();
  const tap = () => chat.get().rows.slice(0, 1).forEach(chat.toggleLike);
  const isLiked = () => chat.get().rows[0]?.likes?.mine;
  tap();
  expect(isLiked()).toBe(true);
  await pass();
  tap();
  expect(isLiked()).toBe(false);
  await pass(6_000);
  expect(answers).toHaveLength(1);
  answers[0]?.();
  await pass();
  expect(isLiked()).toBe(false);
  answers[1]?.();
  await pass();
  expect(vi.mocked(social.dmLike).mock.calls.map(([, , on]) => on)).toEqual([true, false]);
  expect(isLiked()).toBe(false);
  close();
});

test('photos of one pick are seen once the last one is', () => {
  const photo = { from: 'me', kind: 'image' };
  const items = [1, 2].map((created_at) => ({ ...photo, created_at }));
  const album = { ...photo, created_at: 1, album: { items } } as unknown as AlbumRow;
  expect([1, 2].map((peerReadAt) => seenAt(album, { peerReadAt }))).toEqual([0, 2]);
});

describe('a group', () => {
  const open = async () => {
    const chat = groupChat(me, 'g1');
    const close = chat.open();
    await pass();
    return { chat, close };
  };

  test('gives failed texts back to the field, above what was typed since, and knows them again', async () => {
    const { chat, close } = await open();
    chat.send('one!');
    chat.send('two!');
    chat.type('and then');
    await pass();
    expect(shown(chat)).toEqual([]);
    expect([chat.typed(), chat.get().status]).toEqual(['one!\ntwo!\nand then', 'No network']);
    close();
    expect(chat.typed()).toBe('one!\ntwo!\nand then');

    // The server had the first one after all.
    const [[, , , sent]] = vi.mocked(social.groupSend).mock.calls as never as [
      [0, 0, 0, { client_id: string }],
    ];
    stored.push({ id: 's9', from: 'me', kind: 'text', text: 'one!', created_at: 1, ...sent } as DmMessage);
    await chat.refresh();
    expect([chat.get().field.text, chat.typed()]).toEqual(['two!\nand then', 'two!\nand then']);
    chat.type('two!');
    chat.send('two!');
    await pass();
    const clientIds = vi.mocked(social.groupSend).mock.calls.map(([, , , options]) => options?.client_id);
    expect(clientIds[2]).toBe(clientIds[1]);
    expect(clientIds[0]).not.toBe(clientIds[1]);
  });

  test('keeps failed texts that come back while a key is on its way, but not deleted ones', async () => {
    const { chat } = await open();
    chat.send('one!');
    chat.send('two!');
    await pass(1);
    // What a phone's field tells: it has neither of them yet, then the first, then both.
    for (const [told, is] of [
      ['o', 'one!\ntwo!\no'],
      ['on', 'one!\ntwo!\non'],
      ['o', 'one!\ntwo!\no'],
      ['one!\ntwo!\noh', 'one!\ntwo!\noh'],
      ['one!\noh', 'one!\noh'],
      ['oh', 'oh'],
    ] as const) {
      chat.type(told);
      expect([chat.typed(), told]).toEqual([is, told]);
    }
  });

  test('takes a text that came back and is changed at once for a new one, and leaves the others', async () => {
    const { chat } = await open();
    chat.send('one!');
    chat.send('two!');
    await pass(1);
    for (const told of ['one!\ntwo!?', 'one!\ntwo!', 'one!\ntwo']) {
      chat.type(told);
      expect(chat.typed()).toBe(told);
    }
  });

  test('a text that the server had after all goes from the field for good while its author types', async () => {
    const { chat } = await open();
    chat.send('one!');
    chat.type('an');
    await pass(1);
    expect(chat.typed()).toBe('one!\nan');
    chat.type('one!\nand');
    const [, , , sent] = vi.mocked(social.groupSend).mock.calls[0]!;
    stored.push({ id: 's9', from: 'me', kind: 'text', text: 'one!', created_at: 1, ...sent } as DmMessage);
    await chat.refresh();
    expect(chat.typed()).toBe('and');
    chat.type('one!\nand t');
    expect([chat.typed(), chat.get().field.text]).toEqual(['and t', 'and t']);
  });

  test('keeps the look that was just chosen until the server has it, and drops a refused one', async () => {
    const page = await social.groupOpen(me.token, 'g1');
    const group = { ...page.group, theme: 'old' };
    vi.mocked(social.groupOpen).mockResolvedValue({ ...page, group });
    const { chat } = await open();
    let end = (_: boolean) => {};
    const saved = () =>
      new Promise<void>((done, fail) => (end = (well) => (well ? done() : fail(new Error()))));
    for (const well of [true, false]) {
      chat.setLook({ theme: 'other' }, saved());
      await chat.refresh();
      expect(chat.get().theme).toBe('other');
      end(well);
      await pass(1);
      await chat.refresh();
      // This server knows of no change.
      expect(chat.get().theme).toBe('old');
    }
  });

  test('sends two texts that came back together as two messages, for one of them had arrived', async () => {
    const { chat } = await open();
    vi.mocked(social.groupSend).mockImplementationOnce(async (_, __, text, { client_id } = {}) => {
      await take(text, client_id);
      throw new NoAnswer('No network');
    });
    const load = vi.mocked(social.groupOpen).getMockImplementation()!;
    vi.mocked(social.groupOpen).mockRejectedValue(new NoAnswer('No network'));
    chat.send('one');
    vi.mocked(social.groupSend).mockRejectedValueOnce(new NoAnswer('No network'));
    chat.send('two');
    await pass();
    expect(chat.typed()).toBe('one\ntwo');
    chat.type('one\ntwo\nand three');
    chat.send(chat.typed());
    vi.mocked(social.groupOpen).mockImplementation(load);
    await pass(3_000);
    expect(shown(chat)).toEqual(['one', 'two', 'and three']);
  });

  test('answers with what was written below a text that came back', async () => {
    const { chat } = await open();
    chat.send('Tea');
    await pass();
    chat.send('late!');
    await pass();
    chat.reply(chat.get().rows[0]!);
    chat.type('late!\nYes');
    chat.send(chat.typed());
    await pass();
    const sent = vi.mocked(social.groupSend).mock.calls.slice(-2);
    expect(sent.map(([, , text, more]) => [text, more?.reply_to])).toEqual([
      ['late!', undefined],
      ['Yes', 's0'],
    ]);
  });

  test.each([
    ['corrected', 'the', 'the'],
    ['continued', 'teh end', 'teh end'],
    ['given up', '', undefined],
  ])('takes back what had arrived without an answer when it is %s', async (_, typed, left) => {
    const { chat } = await open();
    vi.spyOn(social, 'groupUnsend').mockImplementation(async (_token, _group, id) => {
      stored = stored.filter((each) => each.id !== id);
      return {};
    });
    vi.mocked(social.groupSend).mockImplementationOnce(async (_token, _group, text, { client_id } = {}) => {
      await take(text, client_id);
      throw new NoAnswer('No network');
    });
    const load = vi.mocked(social.groupOpen).getMockImplementation()!;
    vi.mocked(social.groupOpen).mockRejectedValue(new NoAnswer('No network'));
    chat.send('teh');
    await pass();
    expect(chat.typed()).toBe('teh');
    chat.type(typed);
    chat.send(typed);
    await pass();
    vi.mocked(social.groupOpen).mockImplementation(load);
    await pass(3_000);
    expect([stored.map(({ text }) => text), shown(chat)]).toEqual([
      [left].filter(Boolean),
      [left].filter(Boolean),
    ]);
  });

  test('says how much of a text is too much for one message, without those that came back', async () => {
    const { chat } = await open();
    chat.send(`${'a'.repeat(999)}!`);
    await pass(100);
    const back = chat.typed();
    chat.type(`${back}\n${'b'.repeat(1_000)}\n`);
    expect(chat.excess()).toBe(0);
    chat.type(`${back}\n${'b'.repeat(1_003)}`);
    expect(chat.excess()).toBe(3);
    chat.type(`${back}, or so`);
    expect(chat.excess()).toBe(7);
  });

  test('has a text that came back stored at any moment, until it is sent', async () => {
    const { chat } = await open();
    phone.states = [];
    chat.send('hello!');
    await pass(100);
    chat.send('hello!');
    await pass(100);
    expect(chat.typed()).toBe('hello!');
    expect(phone.states.length).toBeGreaterThan(2);
    expect(phone.states.filter((state) => !state.includes('hello!'))).toEqual([]);
  });

  test('tells whoever has left it that a text did not go out, in their own account', async () => {
    const { chat, close } = await open();
    vi.mocked(social.groupSend).mockRejectedValueOnce(new NoAnswer('No network'));
    chat.send('late!');
    close();
    await pass(100);
    expect(phone.toast).toHaveBeenCalledExactlyOnceWith("Couldn't send that to Trip", 3_000);
    phone.isOvertaken = true;
    chat.send('later!');
    await pass(100);
    phone.isOvertaken = false;
    expect(phone.toast).toHaveBeenCalledOnce();
    sendLeftovers(me)();
    expect(phone.toast).toHaveBeenCalledTimes(2);
  });

  test('is told by its name from the list where it could not be opened yet, in its own account', async () => {
    vi.mocked(social.groupOpen).mockRejectedValue(new NoAnswer('No network'));
    const groups = [{ group_id: 'g1', name: 'Trip' }];
    vi.mocked(social.groupList).mockImplementation(() => pause(1_500).then(() => ({ groups }) as never));
    groupChat(me, 'g1').send('late!');
    await pass(1_000);
    phone.isOvertaken = true;
    await pass(2_000);
    expect(phone.toast).not.toHaveBeenCalled();
    phone.isOvertaken = false;
    sendLeftovers(me)();
    await pass(2_000);
    expect(phone.toast.mock.calls).toEqual([["Couldn't send that to Trip", 3_000]]);
  });

  const recording = { seconds: 9, file: Promise.resolve({ uri: 'file:take', mimeType: 'audio/mp4' }) };
  test.each([
    ['recording', 'voice', (chat: GroupChat) => chat.sendVoice(recording)],
    ['new photo', 'image', (chat: GroupChat) => void chat.attach('photo')],
  ])('keeps a %s that could not be sent until it is sent', async (_, kind, send) => {
    const { chat, close } = await open();
    vi.mocked(uploadChatMedia).mockRejectedValueOnce(new Error('No network'));
    send(chat);
    await pass();
    const [row] = chat.get().rows;
    expect(row).toMatchObject({ kind, state: 'failed' });
    expect(chat.get().status).toBe('No network');
    expect(phone.toast).not.toHaveBeenCalled();
    // The chat is left before the next try has ended.
    vi.mocked(uploadChatMedia).mockRejectedValueOnce(new Error('No network'));
    chat.retry(row!);
    close();
    await pass();
    expect(phone.toast).toHaveBeenCalledExactlyOnceWith("Couldn't send that to Trip", 3_000);
    vi.mocked(uploadChatMedia).mockResolvedValueOnce({ media_id: 'm1', media_secret: 'x' } as never);
    vi.mocked(social.groupSend).mockResolvedValueOnce({
      message: { id: 's1', from: 'me', kind, text: '', created_at: 1 },
    } as never);
    chat.retry(row!);
    await pass();
    expect(chat.get().rows.map(({ id, state }) => [id, state])).toEqual([['s1', undefined]]);
    expect(chat.get().status).toBe('');
  });

  test('counts as read only while somebody looks, and says when it is no more', async () => {
    const { chat } = await open();
    const peeks = () => vi.mocked(social.groupOpen).mock.lastCall?.[4];
    expect(peeks()).toBe(false);
    chat.setCovered(true);
    await pass(5_000);
    expect(peeks()).toBe(true);
    phone.now = 'background';
    chat.setCovered(false);
    await pass();
    expect(peeks()).toBe(true);
    vi.mocked(social.groupOpen).mockRejectedValue(new Error('Group not found'));
    await chat.refresh();
    await chat.refresh();
    expect(chat.get().phase).toBe('gone');
    expect(phone.toast.mock.calls).toEqual([["You're no longer in this group"]]);
  });
});

test.each(['unsent', 'aside'])(
  'what can’t be read among the %s messages keeps nothing else back',
  async (store) => {
    const tag = accountTag(me.token);
    const left = { id: 'o1', client_id: 'c1', kind: 'text', text: 'Left', created_at: Date.now() / 1000 };
    const odd = { [`d|${tag}|u7`]: 5, [`d|${tag}|u8`]: null, [`d|${tag}|u9`]: [null, 7] };
    const unsent = { [`d|${tag}|u2`]: [{ ...left, reply: null, chat_id: 't1', state: 'sending' }] };
    phone.kept.set(`kivo.unsent.v1.${tag}`, JSON.stringify(unsent));
    phone.kept.set(
      `kivo.${store}.v1.${tag}`,
      JSON.stringify(store === 'unsent' ? { ...odd, ...unsent } : odd),
    );
    const bo = { thread_id: 't1', user: BO, block: null, unread: 0, last: null };
    vi.mocked(social.dmList).mockResolvedValue({ chats: [bo], requests: [], recent: [] } as never);
    await chatList(me.token).load();
    const stop = sendLeftovers(me);
    await pass(10_000);
    expect(asked).toEqual(['Left']);
    stop();
  },
);

test('what the last run could not send goes out once its chat is listed, without a look into it', async () => {
  const tag = accountTag(me.token);
  const left = {
    id: 'o1',
    client_id: 'c1',
    kind: 'text',
    text: 'Left',
    created_at: Date.now() / 1000,
    reply: null,
    chat_id: 't1',
  };
  phone.kept.set(`kivo.unsent.v1.${tag}`, JSON.stringify({ [`${tag}|bo`]: [{ ...left, state: 'sending' }] }));
  const stop = sendLeftovers(me);
  await pass(5000);
  expect(asked).toEqual([]);
  // By now he has another name.
  const user = { user_id: 'u2', username: 'bodil' };
  const bo = { thread_id: 't1', user, block: null, unread: 0, last: null };
  vi.mocked(social.dmList).mockResolvedValue({ chats: [bo], requests: [], recent: [] } as never);
  void chatList(me.token).load();
  await pass(10_000);
  expect(asked).toEqual(['Left']);

  // Another tab is closed, and this one comes to the front. The phone had lost the time when it was written.
  const later = { ...left, id: 'o2', client_id: 'c2', text: 'Left there', created_at: 86_400 };
  phone.kept.set(`kivo.unsent.v1.${tag}`, JSON.stringify({ [`d|${tag}|u2`]: [later] }));
  for (const tell of phone.listeners) tell('active');
  await pass(10_000);
  expect(asked).toEqual(['Left', 'Left there']);
  stop();
});

test.each([
  ['is still on its way', 0],
  ['has gone out by itself since', 10_000],
])(
  'a post that is shared again after a failure arrives once, also when the first one %s',
  async (_, later) => {
    const chat = directChat(me, { thread_id: 't1', user: BO });
    const post = { kind: 'post', post_id: 'p1', text: 'Hear this' } as const;
    vi.mocked(social.dmSend).mockRejectedValueOnce(new NoAnswer('No network'));
    await expect(chat.share(post)).rejects.toThrow('No network');
    await pass(later);
    await chat.share(post);
    await pass(10_000);
    expect([stored.length, shown(chat)]).toEqual([1, ['Hear this']]);
    // Another one, which is given up, keeps none from going out after it.
    vi.mocked(social.dmSend).mockRejectedValueOnce(new NoAnswer('No network'));
    await expect(chat.share(post)).rejects.toThrow('No network');
    chat.unsend(chat.get().rows.at(-1)!);
    await chat.share(post);
    expect(stored).toHaveLength(2);
  },
);

describe('an answer to a note', () => {
  const note_reply = { k: 'text', t: 'Soup?', by: 'bo' } as const;
  const answer = { kind: 'text', text: 'With bread', note_reply } as const;

  test.each([
    ['where its author still looks', true, []],
    ['in the chat once its author has left', false, ['With bread (failed)']],
  ])('that is refused is told of once, %s', async (_, isWatched, left) => {
    const chat = directChat(me, { thread_id: 't1', user: BO });
    vi.mocked(social.dmSend).mockRejectedValue(new Error('Not today'));
    await expect(chat.share({ ...answer, isWatched: () => isWatched })).rejects.toThrow('Not today');
    await pass(60_000);
    expect([shown(chat), vi.mocked(social.dmSend).mock.calls.length]).toEqual([left, 1]);
    const told = left.map(() => expect.stringMatching(/your reply to bo. Not today$/) as string);
    expect(phone.toast.mock.calls.map(([text]) => text as string)).toEqual(told);
  });

  test('that failed goes out by itself, and only once it has arrived the same words are a new one', async () => {
    const chat = directChat(me, { thread_id: 't1', user: BO });
    const works = vi.mocked(social.dmSend).getMockImplementation()!;
    vi.mocked(social.dmSend).mockRejectedValue(new NoAnswer('No network'));
    await expect(chat.share(answer)).rejects.toThrow(NoAnswer);
    await expect(chat.share(answer)).rejects.toThrow(NoAnswer);
    vi.mocked(social.dmSend).mockImplementation(works);
    expect(chat.get().rows).toMatchObject([{ text: 'With bread', note_reply }]);
    await pass(10_000);
    const about = { note_reply: true, note_ctx: note_reply };
    expect(social.dmSend).toHaveBeenLastCalledWith(me.token, expect.objectContaining(about));
    await chat.share(answer);
    expect(stored.map(({ text }) => text)).toEqual(['With bread', 'With bread']);
  });
});

test('a recording whose answer was lost after its chat was left is not told of as failed', async () => {
  const chat = directChat(me, { thread_id: 't1', user: BO });
  const close = chat.open();
  await pass();
  vi.mocked(uploadChatMedia).mockResolvedValueOnce({ media_id: 'm1', media_secret: 'x' } as never);
  vi.mocked(social.dmSend).mockImplementationOnce(async (_, { client_id }) => {
    await take('', client_id);
    throw new NoAnswer('No network');
  });
  chat.sendVoice({ seconds: 9, file: Promise.resolve({ uri: 'file:take', mimeType: 'audio/mp4' }) });
  close();
  await pass();
  expect(phone.toast).not.toHaveBeenCalled();
  expect(chat.get().rows.map(({ id, state }) => [id, state])).toEqual([['s0', undefined]]);
});

test('a message whose answer was lost is taken back although its chat was left', async () => {
  const chat = directChat(me, { thread_id: 't1', user: BO });
  const close = chat.open();
  await pass();
  const sendUnanswered = async (text: string) => {
    vi.mocked(social.dmSend).mockImplementationOnce(async (_, { client_id }) => {
      await take(text, client_id);
      throw new NoAnswer('No network');
    });
    chat.send(text);
    await pass();
  };
  await sendUnanswered('oops');
  await sendUnanswered('oh no');
  const [first, second] = chat.get().rows;
  chat.unsend(first!);
  close();
  await pass();
  expect(vi.mocked(social.dmUnsend).mock.calls).toEqual([[me.token, 's0']]);
  // The server is out of reach for a while.
  vi.mocked(social.dmPeek).mockRejectedValueOnce(new NoAnswer('No network'));
  chat.unsend(second!);
  await pass(60_000);
  emitServerBack();
  await pass();
  expect(vi.mocked(social.dmUnsend).mock.calls.slice(1)).toEqual([[me.token, 's1']]);
  // Another account was in force when the server was back.
  await sendUnanswered('not this');
  vi.mocked(social.dmPeek).mockRejectedValueOnce(new NoAnswer('No network'));
  chat.unsend(chat.get().rows.at(-1)!);
  await pass(100);
  expect(social.dmUnsend).toHaveBeenCalledTimes(2);
  const stop = sendLeftovers(me);
  void chatList(me.token).load();
  await pass(1_000);
  expect(vi.mocked(social.dmUnsend).mock.calls.slice(2)).toEqual([[me.token, 's2']]);
  stop();
});

test.each([
  ['a listed chat', [{ thread_id: 't1', user: BO, unread: 0, last: null }], undefined],
  ['a new chat', [], { thread_id: null, user: BO, block: null }],
])(
  'what was written in %s before its thread was known goes out when the server is back',
  async (_, chats, peek) => {
    const calls = [social.dmOpen, social.dmPeek, social.dmSend].map((each) =>
      vi.mocked(each as typeof social.dmOpen),
    );
    const answers = calls.map((each) => each.getMockImplementation()!);
    for (const each of calls) each.mockRejectedValue(new NoAnswer('No network'));
    const stop = sendLeftovers(me);
    await pass(100);
    const chat = directChat(me, { thread_id: null, user: BO });
    const close = chat.open();
    chat.send('hello');
    await pass(100);
    close();
    await pass(60_000);
    expect(stored).toEqual([]);
    calls.forEach((each, place) => each.mockImplementation(answers[place]!));
    vi.mocked(social.dmList).mockResolvedValue({ chats, requests: [], recent: [] } as never);
    if (peek) vi.mocked(social.dmPeek).mockResolvedValueOnce(peek as never);
    emitServerBack();
    void chatList(me.token).load();
    await pass(5_000);
    expect(stored.map(({ text }) => text)).toEqual(['hello']);
    stop();
  },
);

test.each([
  ['taken back', (chat: DirectChat) => chat.unsend(chat.get().rows[0]!), 1_000],
  ['there for an hour', () => undefined, 3_600_000],
])('a post whose first share went out late and is %s is sent anew', async (_, act, later) => {
  const chat = directChat(me, { thread_id: 't1', user: BO });
  const post = { kind: 'post', post_id: 'p1', text: 'Hear this' } as const;
  vi.mocked(social.dmSend).mockRejectedValueOnce(new NoAnswer('No network'));
  await expect(chat.share(post)).rejects.toThrow('No network');
  await pass(10_000);
  act(chat);
  await pass(later);
  await chat.share(post);
  expect(stored).toHaveLength(2);
});

describe('after a restart', () => {
  /** The same phone: what it kept of the account is that of another one, which this run doesn't know yet. */
  async function restart() {
    await pass(100);
    const before = accountTag(me.token);
    me = { ...me, token: `later ${(count += 1)}`.padStart(12, '-') };
    const anew = (text: string) => text.replaceAll(before, accountTag(me.token));
    for (const [name, text] of phone.kept) phone.kept.set(anew(name), anew(text));
  }

  test('a text that came back to a group’s field stands there again, and is known when it is sent', async () => {
    const before = groupChat(me, 'g1');
    before.open();
    before.send('one!');
    before.send('two!');
    await pass();
    before.type('one!\ntwo!');
    await restart();
    const chat = groupChat(me, 'g1');
    const close = chat.open();
    await pass();
    expect(chat.get().field.text).toBe('one!\ntwo!');
    chat.type('');
    close();
    await restart();
    const last = groupChat(me, 'g1');
    last.open();
    await pass();
    expect(last.typed()).toBe('');
  });

  test('half a message stands in its field again, between a text that came back and what was typed since', async () => {
    stored.push({ id: 's9', from: 'them', kind: 'text', text: 'Tea?', created_at: 1 } as DmMessage);
    const before = groupChat(me, 'g1');
    before.open();
    await pass(1_000);
    before.send('one!');
    await pass();
    before.reply(before.get().rows[0]!);
    before.type('one!\nYes, at');
    await pass(500);
    await restart();
    const chat = groupChat(me, 'g1');
    const close = chat.open();
    chat.type('five');
    await pass(1_000);
    expect([chat.typed(), chat.get().replyTo?.id]).toEqual(['one!\nYes, at\nfive', 's9']);
    close();
    // What was sent or emptied doesn't come again.
    chat.type('one!');
    await pass(1_000);
    await restart();
    const last = groupChat(me, 'g1');
    last.open();
    await pass(1_000);
    expect([last.typed(), last.get().replyTo]).toEqual(['one!', null]);
  });

  test.each([
    ['once that tab is gone', true],
    ['at once where nobody knows if it is gone, and once', false],
  ])('half a message of another tab comes %s', async (_, isKnown) => {
    let close = () => {};
    phone.othersGone = isKnown ? new Promise((resolve) => (close = resolve)) : null;
    const chat = groupChat(me, 'g1');
    const closeEmpty = chat.open();
    await pass(500);
    closeEmpty();
    const draft = {
      text: 'Yes, at',
      replyTo: null,
      editing: null,
      before: null,
      at: Date.now(),
      page: 'other',
    };
    const keep = () =>
      phone.kept.set(`kivo.drafts.v1.${accountTag(me.token)}`, JSON.stringify({ [chat.key]: [draft] }));
    keep();
    const closeAgain = chat.open();
    await pass(500);
    expect(chat.typed()).toBe(isKnown ? '' : 'Yes, at');
    close();
    await pass(500);
    closeAgain();
    // That tab goes on writing.
    if (!isKnown) keep();
    chat.open();
    await pass(500);
    expect(chat.typed()).toBe('Yes, at');
  });

  test('a change of a message goes on with it, and gives back what "Edit" had put aside', async () => {
    const edits = vi.spyOn(social, 'dmEdit').mockResolvedValue({} as never);
    await take('teh');
    const find = () => directChat(me, { thread_id: 't1', user: BO });
    find().open();
    await pass(1_000);
    find().type('And then');
    find().edit(find().get().rows[0]!);
    find().type('the');
    await pass(500);
    await restart();
    find().open();
    await pass(1_000);
    expect([find().typed(), find().get().editing?.id]).toEqual(['the', 's0']);
    find().send('the');
    expect([find().typed(), find().get().editing]).toEqual(['And then', null]);
    await pass(1_000);
    expect(edits.mock.calls).toEqual([[me.token, 's0', 'the']]);
    expect(stored).toHaveLength(1);
  });

  test('of two changes that were on their way, the one that didn’t arrive stands in the field', async () => {
    for (const text of ['one', 'two']) await take(text, text);
    const find = () => directChat(me, { thread_id: 't1', user: BO });
    find().open();
    await pass(1_000);
    vi.spyOn(social, 'dmEdit').mockReturnValue(new Promise(() => undefined));
    for (const row of find().get().rows) {
      find().edit(row);
      find().send(`${row.text} more`);
    }
    await pass(500);
    stored[0]!.text = 'one more';
    await restart();
    const load = vi.mocked(social.dmOpen).getMockImplementation()!;
    vi.mocked(social.dmOpen).mockImplementation((...which) => pause(200).then(() => load(...which)));
    find().open();
    await pass(1_000);
    expect([find().typed(), find().get().editing?.id]).toEqual(['two more', 's1']);
  });

  test('words that were sent right before the end of the app don’t stand in the field, too', async () => {
    const before = groupChat(me, 'g1');
    before.open();
    await pass();
    before.type('hello?');
    await pass(1_000);
    const drafts = `kivo.drafts.v1.${accountTag(me.token)}`;
    const typed = phone.kept.get(drafts)!;
    expect(typed).toContain('hello?');
    before.send('hello?');
    await pass(500);
    expect(phone.kept.get(drafts) ?? '').not.toContain('hello?');
    phone.kept.set(drafts, typed);
    await restart();
    const chat = groupChat(me, 'g1');
    chat.open();
    await pass(1_000);
    expect([chat.typed(), shown(chat)]).toEqual(['', ['hello? (sending)']]);
  });

  test('what had arrived in a group is taken back although the app ended while it was being changed', async () => {
    vi.mocked(social.groupSend).mockImplementationOnce(async (_token, _group, text, { client_id } = {}) => {
      await take(text, client_id);
      throw new NoAnswer('No network');
    });
    vi.mocked(social.groupOpen).mockRejectedValueOnce(new NoAnswer('No network'));
    const unsend = vi.spyOn(social, 'groupUnsend').mockResolvedValue({});
    const before = groupChat(me, 'g1');
    before.send('teh');
    await pass();
    vi.mocked(social.groupOpen).mockRejectedValueOnce(new NoAnswer('No network'));
    before.type('the');
    await restart();
    const stop = sendLeftovers(me);
    await pass(1_000);
    expect(unsend.mock.calls).toEqual([[me.token, 'g1', 's0']]);
    stop();
  });

  test('a message is taken back whose taking back the end of the app cut short', async () => {
    const bo = { thread_id: 't1', user: BO, block: null };
    const before = directChat(me, bo);
    const close = before.open();
    await pass();
    before.send('oops');
    await pass(100);
    vi.mocked(social.dmUnsend).mockReturnValueOnce(new Promise(() => undefined));
    before.unsend(before.get().rows[0]!);
    close();
    await restart();
    vi.mocked(social.dmUnsend).mockClear();
    const stop = sendLeftovers(me);
    void chatList(me.token).load();
    await pass(1_000);
    expect(vi.mocked(social.dmUnsend).mock.calls).toEqual([[me.token, 's0']]);
    stop();
    await restart();
    // That is done now.
    vi.mocked(social.dmUnsend).mockClear();
    sendLeftovers(me);
    void chatList(me.token).load();
    await pass(1_000);
    expect(social.dmUnsend).not.toHaveBeenCalled();
  });

  test('a message that was given up without an answer is taken back, also by a tab that would send it', async () => {
    const bo = { thread_id: 't1', user: { user_id: 'u2', username: 'bo' }, block: null };
    vi.mocked(social.dmSend).mockImplementationOnce(async (_, { text = '', client_id }) => {
      await take(text, client_id);
      throw new NoAnswer('No network');
    });
    const before = directChat(me, bo);
    before.open()();
    before.send('oops');
    before.send('never left!');
    await pass();
    const unsent = `kivo.unsent.v1.${accountTag(me.token)}`;
    const read = phone.kept.get(unsent)!;
    for (const row of before.get().rows) {
      vi.mocked(social.dmPeek).mockRejectedValueOnce(new NoAnswer('No network'));
      before.unsend(row);
    }
    await pass(100);
    // Another tab had read them by then, and the clock is set back.
    phone.kept.set(unsent, read);
    vi.setSystemTime(Date.now() - 3_600_000);
    await restart();
    asked = [];
    vi.mocked(social.dmList).mockResolvedValue({
      chats: [{ ...bo, unread: 0, last: null }],
      requests: [],
      recent: [],
    } as never);
    const stop = sendLeftovers(me);
    void chatList(me.token).load();
    await pass(10_000);
    expect(vi.mocked(social.dmUnsend).mock.calls).toContainEqual([me.token, 's0']);
    expect([asked, shown(directChat(me, bo))]).toEqual([[], []]);
    stop();
  });
});

test.each([
  ['that ended on the server goes out in the next one', 'u1', ['there', 'later'], ['old (failed)']],
  ['that its user has ended goes with it', undefined, [], []],
])('what was unsent in a session %s', async (_, heir, left, waits) => {
  const bo = { thread_id: 't1', user: BO };
  const before = directChat(me, bo);
  before.open();
  vi.mocked(social.dmSend).mockRejectedValueOnce(new NoAnswer('No network'));
  before.send('later');
  await pass();
  // Another tab was closed, and had some from long ago.
  const name = `kivo.unsent.v1.${accountTag(me.token)}`;
  const all = JSON.parse(phone.kept.get(name)!) as Record<string, object[]>;
  const [[key, [own]]] = Object.entries(all) as [[string, [object]]];
  const there = { ...own, id: 'o1', client_id: 'c1', text: 'there' };
  const old = { ...own, id: 'o2', client_id: 'c2', text: 'old', created_at: Date.UTC(2021) / 1000 };
  phone.kept.set(name, JSON.stringify({ [key]: [own, there, old] }));
  await forgetChats(me.token, heir);
  await pass(100);
  expect(phone.kept.get(name)).toBe('{}');
  const next = { ...me, token: `next ${(count += 1)}`.padStart(12, '-') };
  inherit(next.token, 'u1');
  asked = [];
  const chat = directChat(next, bo);
  chat.open();
  await pass(7_000);
  // After so long it goes only when its author wants it.
  expect([asked, shown(chat)]).toEqual([left, [...left, ...waits]]);
});

test('what stands in a group’s field waits for its user’s next session, and for nobody else', async () => {
  const before = groupChat(me, 'g1');
  before.open();
  before.send('hello!');
  await pass();
  before.type('hello!\nand');
  await pass(1_000);
  // Whoever chooses the account again is told once more that its session is over.
  for (let time = 0; time < 2; time += 1) await forgetChats(me.token, 'u1');
  const mine = [...phone.kept].filter(([name]) => name.endsWith(accountTag(me.token)));
  expect(JSON.stringify(mine)).not.toContain('hello!');
  const field = async (userId: string) => {
    const next = { ...me, token: `next ${(count += 1)}`.padStart(12, '-') };
    inherit(next.token, userId);
    const chat = groupChat(next, 'g1');
    chat.open();
    await pass();
    return chat.typed();
  };
  expect([await field('u2'), await field('u1')]).toEqual(['', 'hello!\nand']);
});

test('a store that can’t be read for a moment loses none of the unsent messages in it', async () => {
  const tag = accountTag(me.token);
  const name = `kivo.unsent.v1.${tag}`;
  const left = { id: 'o1', client_id: 'c1', kind: 'text', text: 'Left', created_at: Date.now() / 1000 };
  phone.kept.set(name, JSON.stringify({ [`g|${tag}|g2`]: [{ ...left, state: 'sending' }] }));
  phone.unreadable = true;
  vi.spyOn(console, 'warn').mockReturnValue();
  const chat = groupChat(me, 'g1');
  chat.open();
  chat.send('one?');
  await pass(100);
  phone.unreadable = false;
  chat.send('two?');
  await pass(100);
  expect(Object.values(JSON.parse(phone.kept.get(name)!) as object).flat()).toHaveLength(3);
  // It is there again without a restart.
  for (const tell of phone.listeners) tell('active');
  await pass();
  expect(shown(groupChat(me, 'g2'))).toEqual(['Left (sending)']);
});

test('a photo of the last run that is given up while its file is read stays away', async () => {
  const tag = accountTag(me.token);
  const file = { kept: 'doc:1', mimeType: 'image/jpeg' };
  const left = { id: 'tmp1', client_id: 'c1', kind: 'image', text: '', created_at: Date.now() / 1000, file };
  phone.kept.set(`kivo.unsent.v1.${tag}`, JSON.stringify({ [`d|${tag}|u2`]: [{ ...left, reply: null }] }));
  const chat = directChat(me, { thread_id: 't1', user: BO });
  chat.open();
  await pass();
  const [row] = chat.get().rows;
  expect(row?.state).toBe('failed');
  chat.retry(row!);
  await pass(100);
  chat.unsend(row!);
  await pass(1_000);
  expect(shown(chat)).toEqual([]);
});

test('a photo of the last run waits for its user’s next session', async () => {
  const tag = accountTag(me.token);
  const file = { kept: 'doc:1', mimeType: 'image/jpeg' };
  const left = { id: 'tmp1', client_id: 'c1', kind: 'image', text: '', created_at: Date.now() / 1000, file };
  phone.kept.set(`kivo.unsent.v1.${tag}`, JSON.stringify({ [`d|${tag}|u2`]: [{ ...left, reply: null }] }));
  const bo = { thread_id: 't1', user: BO };
  directChat(me, bo).open();
  await pass();
  void forgetChats(me.token, 'u1');
  await pass(1_000);
  const next = { ...me, token: `next ${(count += 1)}`.padStart(12, '-') };
  inherit(next.token, 'u1');
  const chat = directChat(next, bo);
  chat.open();
  await pass();
  expect(chat.get().rows.map(({ kind, state }) => [kind, state])).toEqual([['image', 'failed']]);
});

describe('what was on its way when the app ended', () => {
  const MINUTE = 60_000;
  /** As the last run has stored it; `page` is absent in what older versions did. */
  function leave(chat: string, message: object, page?: string) {
    const left = { id: 'tmp1', client_id: 'c1', kind: 'text', text: 'At the door', reply: null, page };
    const at = { created_at: Date.now() / 1000, state: 'sending' };
    const key = chat.replace('|', `|${accountTag(me.token)}|`);
    phone.kept.set(
      `kivo.unsent.v1.${accountTag(me.token)}`,
      JSON.stringify({ [key]: [{ ...left, ...at, ...message }] }),
    );
  }
  const file = { kind: 'voice', text: '', duration_s: 9, file: { kept: 'doc:1', mimeType: 'audio/mp4' } };
  const listed = async () => {
    const bo = { thread_id: 't1', user: BO, block: null, unread: 0, last: null };
    vi.mocked(social.dmList).mockResolvedValue({ chats: [bo], requests: [], recent: [] } as never);
    await chatList(me.token).load();
  };
  const inGroup = () => groupChat(me, 'g1');
  const withBo = () => directChat(me, { thread_id: 't1', user: BO });
  beforeEach(
    () =>
      void vi
        .mocked(uploadChatMedia)
        .mockReset()
        .mockResolvedValue({ media_id: 'm1' } as never),
  );

  test.each([
    ['a text to a group', 'g|g1', {}, inGroup],
    ['a recording for a group', 'g|g1', file, inGroup],
    ['a recording for one person', 'd|u2', file, withBo],
  ])('%s goes at the start or with the next connection, unopened', async (_, key, message, find) => {
    leave(key, message);
    await listed();
    const send = vi.mocked(find === inGroup ? social.groupSend : (social.dmSend as typeof social.groupSend));
    send.mockRejectedValueOnce(new NoAnswer('No network'));
    const stop = sendLeftovers(me);
    await pass(1_000);
    expect(send).toHaveBeenCalledOnce();
    const { rows } = find().get();
    expect([rows.map(({ state }) => state), find().typed()]).toEqual([['sending'], '']);
    expect(waitingIn(find().key)).toBe(undefined);
    emitServerBack();
    await pass(1_000);
    expect([stored.map(({ client_id }) => client_id), phone.toast.mock.calls]).toEqual([['c1'], []]);
    stop();
  });

  test.each([
    ['was refused', 0, 'sending', 1],
    ['is an hour old', 61 * MINUTE, 'sending', 0],
    ['had failed before', 0, 'failed', 0],
  ])('waits for its author if it %s', async (_, age, state, tries) => {
    const at = { created_at: (Date.now() - age) / 1000, state };
    vi.mocked(social.groupSend).mockRejectedValue(new Error('You are muted'));
    leave('g|g1', at);
    let stop = sendLeftovers(me);
    await pass(1_000);
    const close = inGroup().open();
    await pass(1_000);
    expect([inGroup().typed(), shown(inGroup())]).toEqual(['At the door', []]);
    expect(social.groupSend).toHaveBeenCalledTimes(tries);
    expect(waitingIn(inGroup().key)).toMatchObject({ text: 'At the door' });
    expect([hasUnsent(me.token), hasUnsent(me.token, true)]).toEqual([false, true]);
    close();
    stop();

    me = { ...me, token: `again ${(count += 1)}`.padStart(12, '-') };
    vi.mocked(uploadChatMedia).mockRejectedValue(new Error('Too large'));
    leave('g|g1', { ...file, ...at });
    stop = sendLeftovers(me);
    await pass(1_000);
    inGroup().open();
    emitServerBack();
    await pass(1_000);
    expect(inGroup().get().rows).toMatchObject([{ kind: 'voice', state: 'failed' }]);
    expect(waitingIn(inGroup().key)).toMatchObject({ kind: 'voice' });
    expect(uploadChatMedia).toHaveBeenCalledTimes(tries);
    stop();
  });

  test('gives its words to the field after an hour without a connection', async () => {
    vi.mocked(social.groupSend).mockRejectedValue(new NoAnswer('No network'));
    leave('g|g1', {});
    const stop = sendLeftovers(me);
    await pass(59 * MINUTE);
    expect(inGroup().typed()).toBe('');
    await pass(2 * MINUTE);
    expect(inGroup().typed()).toBe('At the door');
    expect(phone.toast).toHaveBeenCalledOnce();
    stop();
  });

  test('comes over from another tab once that one is gone', async () => {
    let close = () => {};
    phone.othersGone = new Promise((resolve) => (close = resolve));
    leave('g|g1', { state: 'returned' }, 'another');
    const chat = inGroup();
    chat.open();
    await pass(1_000);
    expect(chat.typed()).toBe('');
    close();
    await pass(1_000);
    expect(chat.typed()).toBe('At the door');
    expect(phone.kept.get(`kivo.unsent.v1.${accountTag(me.token)}`)).not.toContain('another');
  });

  test.each(['returned', 'sending'])(
    'comes at once where nobody knows if that tab is gone, and is left to it: %s',
    async (state) => {
      phone.othersGone = null;
      leave('g|g1', { state }, 'another');
      const unsend = vi.spyOn(social, 'groupUnsend').mockResolvedValue({});
      const stop = sendLeftovers(me);
      const chat = inGroup();
      chat.open();
      await pass(1_000);
      emitServerBack();
      await pass(1_000);
      expect([chat.typed(), asked]).toEqual(['At the door', []]);
      // The other tab sends it.
      await take('At the door', 'c1');
      chat.type('');
      await pass(5_000);
      expect([unsend.mock.calls, shown(chat)]).toEqual([[], ['At the door']]);
      stop();
    },
  );
});
