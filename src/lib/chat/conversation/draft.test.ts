/*
 * Checks that typed words and changes of a message outlast the end of the app, and that they are
 * gone once sent or taken by the server. Storage, tab locks and visibility are replaced by the one
 * `phone` object, while `text` plays the server's copy of the message. Each `start` loads the
 * modules anew, so runs share nothing but these two, and an earlier run lives on like another tab.
 * Time is faked, so loads, storage and retries get on only while a test calls `pass`.
 */
import { beforeEach, expect, test, vi } from 'vitest';

/**
 * Has to be hoisted because vitest moves the `vi.mock` calls above the imports, and their
 * factories read it.
 */
const phone = vi.hoisted(() => ({
  kept: new Map<string, string>(),
  /** Whether this browser can say that a tab is gone. */
  hasLocks: true,
  othersGone: Promise.resolve(),
  now: 'active',
  listeners: new Set<(now: string) => void>(),
}));
vi.mock('../../toastBus', () => ({ showToast: () => undefined }));
vi.mock('#/platform/appState', () => ({
  activity: () => phone.now,
  onActivity(listener: (now: string) => void) {
    phone.listeners.add(listener);
    return () => phone.listeners.delete(listener);
  },
}));
vi.mock('#/platform/otherTabs', () => ({
  watchOtherTabs: () => () => true,
  stay: () => undefined,
  // With locks the act runs once `othersGone` resolves, which is at once unless a test replaces
  // that promise. Without locks it never runs.
  onceGone: async (_: string, act: () => Promise<void>) =>
    phone.hasLocks ? phone.othersGone.then(act) : undefined,
}));
// The map isn't part of a reset module, so what one run writes is there for the next.
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => phone.kept.get(key) ?? null,
  set: async (key: string, text: string) => void phone.kept.set(key, text),
  remove: async (key: string) => void phone.kept.delete(key),
}));

/**
 * The async variant also lets promises settle between timers, which the mocked storage and server
 * need.
 */
const pass = (ms = 1_000) => vi.advanceTimersByTimeAsync(ms);
/**
 * Never settles, like a request that is still on its way when the app ends.
 */
const hang = () => new Promise<never>(() => undefined);
const drafts = () => [...phone.kept.keys()].filter((key) => key.startsWith('kivo.drafts'));

/** What the server has. */
let text: string;
beforeEach(() => {
  vi.useFakeTimers();
  phone.kept.clear();
  phone.hasLocks = true;
  phone.othersGone = Promise.resolve();
  phone.now = 'active';
  phone.listeners.clear();
  text = 'Six';
  // Vitest runs a function returned from `beforeEach` after the test.
  return () => void vi.useRealTimers();
});

/** Another run of the app, or another tab, with the chat open. */
async function start({ isOnline = true, opens = true } = {}) {
  // Must come before the imports below: they then yield fresh modules, and the spies sit on the
  // same `social` that the new chat uses.
  vi.resetModules();
  const { social } = await import('#/social');
  const { NoAnswer } = await import('#/lib/insist');
  const { directChat } = await import('./open');
  const { getThreadCache, putThreadCache } = await import('../threadCache');
  const user = { user_id: 'u2', username: 'bo' };
  // The error class comes from this run's modules too, since an `instanceof` check fails against
  // the class of another run.
  const refuse = () => Promise.reject(new NoAnswer('No network'));
  // Reads `text` at each call, so a test that assigns it changes what runs already started will
  // load.
  const load = async () => {
    if (!isOnline) return refuse();
    const messages = [{ id: 's1', from: 'me', kind: 'text', text, created_at: 1 }];
    const about = { thread_id: 't1', user, accepted: true, block: null, peer_read_at: 0 };
    return { ...about, messages, rawOldest: 0, dropped: 0 } as never;
  };
  vi.spyOn(social, 'dmOpen').mockImplementation(load);
  vi.spyOn(social, 'dmPeek').mockImplementation(load);
  vi.spyOn(social, 'dmList').mockResolvedValue({ chats: [], requests: [], recent: [] });
  vi.spyOn(social, 'groupList').mockResolvedValue({ groups: [] });
  vi.spyOn(social, 'dmTyping').mockResolvedValue({} as never);
  // `sent` is spread last, so the answer carries the text and client id that were sent.
  vi.spyOn(social, 'dmSend').mockImplementation(async (_, sent) => {
    const message = { id: 's2', from: 'me', kind: 'text', created_at: 2, ...sent };
    return { thread_id: 't1', waiting_accept: false, message } as never;
  });
  // Accepts changes by default but leaves `text` alone; a test that wants the server to have the
  // new words sets it itself.
  const edits = vi.spyOn(social, 'dmEdit').mockResolvedValue({} as never);
  const chat = directChat({ token: 'token of Anna', username: 'anna' }, { thread_id: 't1', user });
  if (!isOnline) {
    // What the last run kept of the chat has the words that it was sending.
    const msgs = [{ id: 's1', from: 'me', kind: 'text', text: 'Seven', created_at: 1 }];
    // Has to be there before the chat opens, because offline no load brings any rows.
    putThreadCache(chat.key, { ...getThreadCache(chat.key), msgs } as never);
  }
  const close = opens ? chat.open() : () => undefined;
  // Gives the load and the reading of stored drafts time to finish.
  await pass();
  return { chat, close, edits, refuse };
}

/**
 * Leaves storage as a run does that ends during a change from 'Six' to 'Seven', with 'And then'
 * typed before. Without an answer given, the server can't be reached.
 */
async function change(answer?: () => Promise<never>) {
  const { chat, close, edits, refuse } = await start();
  edits.mockImplementation(answer ?? refuse);
  chat.type('And then');
  // Starting the change sets these words aside; the tests expect them back when it is over.
  chat.edit(chat.get().rows[0]!);
  chat.type('Seven');
  chat.send('Seven');
  close();
  await pass(10_000);
}

test.each([
  ['their answer hangs', hang],
  ['they wait for the next opening', undefined],
])('the new words of a message outlast an app that ends while %s', async (_, answer) => {
  await change(answer);
  // The cached row already says 'Seven'. The test wants these words in the field and 'Six', the
  // words from before the change, back in the row.
  const { chat, edits } = await start({ isOnline: false });
  const { editing, rows } = chat.get();
  expect([chat.typed(), editing, rows[0]?.text]).toEqual(['Seven', { id: 's1', text: 'Six' }, 'Six']);
  chat.send(chat.typed());
  await pass();
  // This spy belongs to the second run, so one call means that the change went out only when the
  // user sent it, not also by itself.
  expect(edits.mock.calls.map(([, , words]) => words)).toEqual(['Seven']);
  expect(chat.typed()).toBe('And then');
  // Emptying the field has to remove the stored key itself, not leave an empty entry.
  chat.type('');
  await pass();
  expect(drafts()).toEqual([]);
});

// The last column is what the list tells while the first run's modules are still loaded: nothing
// during sending, the new words after a failure.
test.each([
  ['is on its way', hang, undefined],
  ['has failed', undefined, 'Seven'],
])(
  'a change that %s when the app ends is told in the list and before logging out',
  async (_, answer, now) => {
    const { accountTag } = await import('../../accountTag');
    // Imports at each call, to ask the modules of the latest run.
    const told = async () => {
      const { unsavedChangeIn } = await import('./storedDrafts');
      const { hasUnsent } = await import('./open');
      return [unsavedChangeIn(`d|${accountTag('token of Anna')}|u2`), hasUnsent('token of Anna', true)];
    };
    await change(answer);
    expect(await told()).toEqual([now, true]);

    // The chat stays closed, so the answer can only come from what was stored.
    const { chat } = await start({ opens: false });
    expect(await told()).toEqual(['Seven', true]);
    const close = chat.open();
    await pass();
    // Opening and leaving without sending must not count as settling the change.
    close();
    await pass();
    expect([chat.typed(), ...(await told())]).toEqual(['Seven', 'Seven', true]);

    const again = (await start()).chat;
    expect(await told()).toEqual(['Seven', true]);
    again.send(again.typed());
    await pass();
    expect(await told()).toEqual([undefined, false]);
  },
);

test('an emptied change of a message is over once the app ends', async () => {
  const { chat } = await start();
  chat.type('And then');
  chat.edit(chat.get().rows[0]!);
  // Emptied while changing, so the next run should drop the change and bring back the words set
  // aside.
  chat.type('');
  await pass();
  const next = (await start()).chat;
  expect([next.get().editing, next.typed()]).toEqual([null, 'And then']);
});

test('new words that the server took although the app ended stand in no field', async () => {
  await change(hang);
  // The server now has the very words of the kept change, which shows that it arrived although no
  // answer did.
  text = 'Seven';
  const { chat } = await start();
  expect([chat.typed(), chat.get().editing, chat.get().rows[0]?.text]).toEqual(['And then', null, 'Seven']);
});

test.each([
  ['before the next start', true],
  ['after it', false],
])('a change that the server took %s is told nowhere, also before its chat opens', async (_, isThere) => {
  await change(hang);
  if (isThere) text = 'Seven';
  const { chat } = await start({ opens: false });
  const { unsavedChangeIn } = await import('./storedDrafts');
  const { directChanged, hasUnsent, sendLeftovers } = await import('./open');
  const { chatList } = await import('../list/chatList');
  // Works for chats that aren't open, and runs until `stop` is called.
  const stop = sendLeftovers({ token: 'token of Anna', username: 'anna' });
  void chatList('token of Anna').loadSoon();
  await pass();
  // Here the server still has 'Six' at the start, so the change must be told until `directChanged`
  // causes another look.
  if (!isThere) {
    expect(unsavedChangeIn(chat.key)).toBe('Seven');
    text = 'Seven';
    directChanged('token of Anna', 't1');
    await pass();
  }
  expect([unsavedChangeIn(chat.key), hasUnsent('token of Anna', true)]).toEqual([undefined, false]);
  // Opened only after the checks above, so opening can't be what settled the change.
  chat.open();
  await pass();
  expect([chat.typed(), chat.get().editing]).toEqual(['And then', null]);
  stop();
});

// No new `start` follows, so these imports are the modules of the run in which the change failed.
test('a change that failed but arrives late is no longer told as unsaved', async () => {
  await change();
  const { unsavedChangeIn } = await import('./storedDrafts');
  const { directChanged, hasUnsent } = await import('./open');
  const { accountTag } = await import('../../accountTag');
  const told = () => unsavedChangeIn(`d|${accountTag('token of Anna')}|u2`);
  expect(told()).toBe('Seven');
  text = 'Seven';
  directChanged('token of Anna', 't1');
  await pass();
  expect([told(), hasUnsent('token of Anna', true)]).toEqual([undefined, false]);
});

test.each(['the tab they were typed in', 'another tab'])(
  'without locks, words that were sent from %s come to no field again',
  async (from) => {
    // No run can learn that another has ended, so a second one shows the same words while the
    // first still lives. Sending from either has to clear them for the third.
    phone.hasLocks = false;
    const first = await start();
    first.chat.type('Tea?');
    await pass();
    const second = await start();
    expect(second.chat.typed()).toBe('Tea?');
    second.close();
    await pass();
    (from === 'another tab' ? second : first).chat.send('Tea?');
    await pass();
    expect((await start()).chat.typed()).toBe('');
  },
);

test('typed words stay with a tab that loads anew while another one is hidden', async () => {
  let leave = () => {};
  const first = await start();
  first.chat.type('Tea?');
  await pass();
  // The executor runs at once, so `leave` is set before it is needed. Until it is called, the run
  // started next believes the first tab to be there.
  phone.othersGone = new Promise((resolve) => (leave = resolve));
  const hidden = await start();
  phone.now = 'background';
  leave();
  // Even a full minute after the first tab went, the hidden one must not claim the words.
  await pass(60_000);
  expect(hidden.chat.typed()).toBe('');
  phone.now = 'active';
  const again = await start();
  expect(again.chat.typed()).toBe('Tea?');
  // The set holds the listeners of all runs, so the hidden tab hears this as well and must find
  // the words already taken by `again`.
  for (const tell of phone.listeners) tell('active');
  await pass();
  expect([again.chat.typed(), hidden.chat.typed()]).toEqual(['Tea?', '']);
});

test('a hidden tab takes over what is typed in one that was closed as soon as it is looked at', async () => {
  const first = await start();
  first.chat.type('Tea?');
  await pass();
  // Hidden from its start, with the other tab's lock already free: only visibility keeps it from
  // taking the words.
  phone.now = 'background';
  const hidden = await start();
  expect(hidden.chat.typed()).toBe('');
  phone.now = 'active';
  for (const tell of phone.listeners) tell('active');
  await pass();
  expect(hidden.chat.typed()).toBe('Tea?');
});

test('a message that is being changed back when its first change fails says what the server has', async () => {
  const warn = vi.spyOn(console, 'warn');
  const { chat, edits, refuse } = await start({ isOnline: false });
  edits.mockImplementation(refuse);
  chat.edit(chat.get().rows[0]!);
  chat.send('Eight');
  // No time has passed since 'Eight' was sent, so its failure comes during this second change. The
  // row must then return to 'Seven', not to 'Eight'.
  chat.edit(chat.get().rows[0]!);
  chat.type('Seven');
  await pass(10_000);
  expect([chat.typed(), chat.get().rows[0]?.text]).toEqual(['Seven', 'Seven']);
  expect(warn).not.toHaveBeenCalled();
});

test('words that were sent right before the app ended, and arrive before their chat opens, stand in no field', async () => {
  const { accountTag } = await import('../../accountTag');
  const tag = accountTag('token of Anna');
  const key = `d|${tag}|u2`;
  // Drafts hold this time in milliseconds, while `created_at` of a row is in seconds, hence the
  // division below.
  const at = Date.now();
  const own = { id: 'tmp1', client_id: 'c1', kind: 'text', text: 'Hi', reply: null, state: 'sending' };
  const draft = { text: 'Hi', replyTo: null, editing: null, before: null, at, page: 'gone' };
  // Written by hand before the start: a message still being sent and a draft with the same words,
  // as if the app had ended between sending and clearing the field.
  phone.kept.set(`kivo.unsent.v1.${tag}`, JSON.stringify({ [key]: [{ ...own, created_at: at / 1000 }] }));
  phone.kept.set(`kivo.drafts.v1.${tag}`, JSON.stringify({ [key]: [draft] }));
  const { chat } = await start({ opens: false });
  const { sendLeftovers } = await import('./open');
  const stop = sendLeftovers({ token: 'token of Anna', username: 'anna' });
  await pass(10_000);
  // The empty object shows that the message left the queue before the chat was opened.
  expect(phone.kept.get(`kivo.unsent.v1.${tag}`)).toBe('{}');
  chat.open();
  await pass();
  expect(chat.typed()).toBe('');
  stop();
});
