/*
 * Runs `dm` and `groups` against a mocked `post`, so the tests look at the body that would go out
 * and at what is made of the reply. A test sets the server's answer, calls a method and reads the
 * last body through `sent`. The mock is reset before each test, but the held pages live in a
 * module and outlast it. A test that opens a page under a name used earlier may therefore send
 * `held` as well.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { DmMessage } from '#/contract/chat';
import { onRequestWait } from '#/lib/requestWait';
import { dm } from './dm';
import { groups } from './groups';
import { post } from './request';

// Vitest lifts this above the imports, so the held pages and both clients get the mock too, while
// the encryption and text helpers stay real.
vi.mock('./request', () => ({ post: vi.fn() }));

const TOKEN = 'a-session-token';
const SECRET = { mk: 'k', mp: 'p', mime: '' };
/**
 * The cast loosens the types of `post`, so that a test can answer with just the fields it needs.
 */
const server = vi.mocked(post as (path: string, body: object) => Promise<unknown>);
const sent = () => server.mock.lastCall?.[1];

beforeEach(() => {
  // The reset also drops one-time answers that a failed test left unused. The empty reply is
  // enough for a send, which then finds no message to open; a direct chat's page needs a `user`.
  server.mockReset();
  server.mockResolvedValue({});
});

/**
 * The id doubles as text and time, so it has to be numeric: `message('7')` was created at 7.
 */
const message = (id: string, fields: object = {}) =>
  ({ id, from: 'them', kind: 'text', text: id, created_at: Number(id), reply: null, ...fields }) as DmMessage;
const user = { user_id: 'u1', username: 'bo' };

describe('what is sent', () => {
  // The emoji takes two units, which makes 81. The expected text has 79, so an emoji that would be
  // cut in half is left out whole.
  const note = { k: 'voice', t: `${'n'.repeat(79)}😀`, by: 'bo' };
  // The long text loses its leading space before it is cut, hence 2,000 letters. A call keeps its
  // spaces and gets no `meta` even with a secret, and the album goes along with a picture but not
  // with a video.
  test.each([
    ['a long text', { text: ` ${'x'.repeat(2_500)}` }, { text: 'x'.repeat(2_000), meta: null }],
    ['a call', { kind: 'call', text: ' 1:02 ', media_secret: SECRET }, { text: ' 1:02 ', meta: null }],
    [
      'a picture of an album',
      { kind: 'image', media_secret: SECRET, album: 'a:0:2' },
      { meta: { ...SECRET, alb: 'a:0:2' } },
    ],
    ['a video', { kind: 'video', media_secret: SECRET, album: 'a:0:2' }, { meta: SECRET }],
    ['an answer to a note', { text: 'hi', note_ctx: note }, { meta: { nr: { ...note, t: 'n'.repeat(79) } } }],
    ['an automatic reply', { text: 'hi', auto: true }, { meta: { auto: true } }],
  ] as const)('%s', async (_, draft, body) => {
    await dm.dmSend(TOKEN, { username: 'bo', ...draft });
    // `toMatchObject` overlooks extra fields, so the loop below checks that the draft's own names
    // don't go out beside `meta`.
    expect(sent()).toMatchObject({ token: TOKEN, username: 'bo', thread_id: null, ...body });
    for (const field of ['media_secret', 'note_ctx', 'album', 'auto'])
      expect(sent()).not.toHaveProperty(field);
  });

  test('to a group never tells of notes, nor of the album of a video', async () => {
    await groups.groupSend(TOKEN, 'g1', ' hi ', {
      kind: 'video',
      media_id: 'm',
      media_secret: SECRET,
      album: 'a:0:2',
    });
    // `toEqual` takes the whole body, so a leftover `album` or `media_secret` would fail here.
    expect(sent()).toEqual({
      token: TOKEN,
      group_id: 'g1',
      text: 'hi',
      kind: 'video',
      media_id: 'm',
      meta: SECRET,
    });
    await groups.groupSend(TOKEN, 'g1', 'hi');
    expect(sent()).toMatchObject({ meta: null });
  });

  test('comes back as it was typed, with what opens its media', async () => {
    // The server's copy has no text; the 'hi' that is expected comes from the trimmed draft.
    server.mockResolvedValue({ thread_id: 't1', message: message('1', { text: '' }) });
    const reply = await dm.dmSend(TOKEN, { thread_id: 't1', text: ' hi ', media_secret: SECRET });
    expect(reply).toMatchObject({
      message: { text: 'hi', media_secret: SECRET },
      _t: { post: expect.any(Number) as number },
    });
  });
});

test('a message that waits for the peer to accept is signalled for its chat', async () => {
  const told: unknown[] = [];
  const stop = onRequestWait((...chat) => told.push(chat));
  // The part before the bar is a code that `dmSend` strips. No thread is known yet, so the signal
  // carries null and the user's id.
  server.mockRejectedValueOnce(new Error('WAIT|They have to accept first'));
  await expect(dm.dmSend(TOKEN, { ...user, text: 'hi' })).rejects.toThrow(/^They have to accept first$/);
  // This reply names no thread, so the one in the draft stands in for it.
  server.mockResolvedValue({ waiting_accept: true });
  await dm.dmSend(TOKEN, { thread_id: 't1', text: 'hi' });
  // Another code passes through with its prefix and signals nothing, which is why `told` ends with
  // two entries.
  server.mockRejectedValueOnce(new Error('BLOCKED_ME|No'));
  await expect(dm.dmSend(TOKEN, { username: 'bo' })).rejects.toThrow('BLOCKED_ME|No');
  stop();
  expect(told).toEqual([
    [null, user.user_id],
    ['t1', null],
  ]);
});

test('the chat list shows short previews and hands on its newest messages', async () => {
  const row = (thread_id: string, text: string, recent: DmMessage[] = []) => ({
    thread_id,
    user,
    last: { kind: 'text', text, from: 'them', auto: false },
    recent,
  });
  // An `enc` of any kind makes a message sealed, so this one has to be missing from `recent`.
  const sealed = message('2', { enc: {} as never });
  server.mockResolvedValue({
    chats: [
      row('t1', '[[giphy:aB3d:1.00:s]]', [message('1'), sealed, message('3', { pmeta: SECRET })]),
      { ...row('t2', ''), last: null },
    ],
    requests: [row('t3', `${'x'.repeat(69)} and more`)],
  });
  const { chats, requests, recent } = await dm.dmList(TOKEN);
  expect(chats[0]).toMatchObject({
    preview: 'Sticker',
    last_text: '[[giphy:aB3d:1.00:s]]',
    last_auto: false,
  });
  expect(chats[0]).not.toHaveProperty('recent');
  // 69 letters and the ellipsis make up the 70 units of a preview.
  expect(requests[0]?.preview).toBe(`${'x'.repeat(69)}…`);
  // A chat without any isn't one whose newest message is known.
  expect(recent).toMatchObject([
    { thread_id: 't1', messages: [{ id: '1' }, { id: '3', media_secret: SECRET }] },
  ]);
});

test('what a page leaves out is what the phone had when it asked, whatever came meanwhile', async () => {
  const texts = async (page: Promise<{ messages: DmMessage[] }>) => (await page).messages.map(({ id }) => id);
  const answer = (...ids: string[]) => ({ thread_id: 't1', user, messages: ids.map((id) => message(id)) });
  // The name 'held' is used by no other test. With 'bo', the copy kept here would add a `held`
  // field to the bodies that are compared further down.
  const open = () => texts(dm.dmPeek(TOKEN, { username: 'held' }));
  server.mockResolvedValue(answer('1'));
  await open();
  let leaveOut = (_: object) => undefined as void;
  // The second request stays open until `leaveOut` is called, so that a third can overtake it.
  server.mockReturnValueOnce(new Promise((resolve) => (leaveOut = resolve)));
  const late = open();
  // This has to be read before the next `open`, which would replace the last call. The body is
  // there already, because `dmPeek` reaches `post` without waiting for anything first.
  const { held } = sent() as { held?: object };
  server.mockResolvedValue(answer('1', '2'));
  expect(await open()).toEqual(['1', '2']);
  // Without `messages` the late reply means the copy known when it was asked for, which is ['1'],
  // although ['1', '2'] has replaced it since.
  leaveOut({ thread_id: 't1', user });
  expect([await late, held]).toEqual([['1'], { messages: expect.any(String) as string }]);
});

describe('a page', () => {
  // The time 0 counts as none and the order doesn't matter: of 7 and 5, `rawOldest` is 5.
  const page = { thread_id: 't1', user, messages: [message('0'), message('7'), message('5')] };

  test('is asked for in the three ways that the server tells apart', async () => {
    server.mockResolvedValue(page);
    // A listener that throws mustn't cost the caller the page; `openPage` catches the error and
    // logs it.
    const raw = vi.fn(() => {
      throw new Error('a screen that has gone');
    });
    vi.spyOn(console, 'warn').mockReturnValueOnce();
    expect(await dm.dmOpen(TOKEN, { username: 'bo' }, raw)).toMatchObject({
      rawOldest: 5,
      dropped: 0,
      thread_id: 't1',
    });
    expect(raw).toHaveBeenCalledWith(page);
    await dm.dmPeek(TOKEN, { username: 'bo' }, 3);
    await dm.dmOlder(TOKEN, { username: 'bo' }, 5);
    // Going through JSON drops undefined fields, as the way to the server would. The limit is part
    // of a held page's name, so the peek of 3 sends no `held` after the first opening.
    const wire = server.mock.calls.map(([, body]) => JSON.parse(JSON.stringify(body)) as object);
    const common = { token: TOKEN, username: 'bo' };
    expect(wire).toEqual([common, { ...common, peek: true, limit: 3 }, { ...common, peek: true, before: 5 }]);
  });

  test('of a group is only looked at when it is an older one', async () => {
    server.mockResolvedValue({ group: {}, members: [], messages: page.messages });
    expect(await groups.groupOpen(TOKEN, 'g1')).toMatchObject({ rawOldest: 5 });
    expect(sent()).toEqual({ token: TOKEN, group_id: 'g1', after: 0, limit: 200, peek: false });
    // `peek` is passed as false but goes out as true, because a page with `before` is an older
    // one.
    await groups.groupOpen(TOKEN, 'g1', 0, 40, false, 5);
    expect(sent()).toEqual({ token: TOKEN, group_id: 'g1', after: 0, limit: 40, peek: true, before: 5 });
  });
});
