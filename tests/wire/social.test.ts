/*
 * Checks what the client's social calls send and how they read what comes back, against a server
 * whose answer each test can set through wild.answer. The table compares the requests recorded in
 * wild.seen, one test turns a sparse record into a view, and the last group follows a streamed
 * answer through its callbacks. The plain answer is put back before each test, so that a broken
 * stream or a 401 does not reach the next one.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import type { VoicePostRecord } from '#/contract/voice';
import { MSG_META } from '#/crypto/tables';
import { setAuthExpiredHandler, social, toPostView } from '#/social';
import { wildServer } from './wild';
import './xhr';

const wild = wildServer();
beforeEach(() => {
  wild.answer = ({ json }) => json(200, {});
});

// The direct message report below sends this text as its snapshot; the group report with the same
// id must send none.
MSG_META.set('m1', 'what was shown');

// The rows pass few arguments so that the filled-in values show: a post with only a caption goes
// out with topic '', duration_s 0 and audio_ref null. The token is left out of the rows because
// the check adds it.
test.each<[what: string, call: () => Promise<unknown>, path: string, body: object]>([
  [
    'a feed without its options',
    () => social.feed('t', 'home', null, null, false, 0, false),
    '/feed',
    { scope: 'home', before: null, exclude: null, paged: false },
  ],
  [
    'a new voice post',
    () => social.createPost('t', { caption: 'Hi' }),
    '/posts/create',
    { caption: 'Hi', topic: '', duration_s: 0, audio_ref: null },
  ],
  [
    'a new story',
    () => social.createStory('t', { media_id: 'm', kind: 'image' }),
    '/stories/create',
    { media_id: 'm', kind: 'image', caption: '', overlays: null, background: null },
  ],
  [
    'a highlight that is only renamed',
    () => social.editHighlight('t', { highlight_id: 'h', name: 'Sea' }),
    '/highlights/edit',
    { highlight_id: 'h', name: 'Sea' },
  ],
  ['Moments from the top', () => social.visualFeed('t', null, 0, []), '/visual/feed', { before: null }],
  ['suggested accounts', () => social.suggestedAccounts('t', ['bo']), '/people/suggested', { limit: 20 }],
  [
    'followers',
    () => social.followList('t', { username: 'bo' }, 'followers'),
    '/follow/list',
    { username: 'bo', kind: 'followers', q: '', cursor: 0 },
  ],
  ['a ring taken off', () => social.equipRing('t', ''), '/rings/equip', { ring: null }],
  ['message settings, only read', () => social.messageSettings('t'), '/account/message_settings', {}],
  [
    'a voice call',
    () => social.callInvite('t', { to_username: 'bo' }),
    '/call/invite',
    { to_username: 'bo', video: false },
  ],
  [
    'a call signal to whoever is there',
    () => social.rtcSignal('t', 'r', 'ice', { candidate: 'c' }),
    '/signal',
    { room: 'r', kind: 'ice', payload: { candidate: 'c' } },
  ],
  [
    'a reported direct message',
    () => social.reportMessage('t', 'dm', 'm1', 'self_harm'),
    '/message/report',
    {
      kind: 'dm',
      message_id: 'm1',
      reason: 'self_harm',
      detail: '',
      shots: [],
      snapshot: 'what was shown',
    },
  ],
  [
    'a reported group message',
    () => social.reportMessage('t', 'group', 'm1', 'self_harm'),
    '/message/report',
    { kind: 'group', message_id: 'm1', reason: 'self_harm', detail: '', shots: [] },
  ],
  [
    'a lifted time-out',
    () => social.adminLiftRestriction('t', { username: 'bo' }),
    '/admin/restrict',
    { target: 'bo', lift: true },
  ],
])('%s sends what is meant and no more', async (_what, call, path, body) => {
  await call();
  // Comparing the whole list also fails on a second request or an extra key in the body.
  expect(wild.seen.map((it) => [it.path, JSON.parse(String(it.body))])).toEqual([
    [path, { ...body, token: 't' }],
  ]);
});

test('a voice post is drawn whole from a record with gaps', () => {
  const author = { user_id: '1', username: 'bo', name: 'Bo', avatar_kind: null, avatar_ref: '', ring: null };
  // The cast hides that all other fields are missing. created_at counts seconds, while Date.now()
  // counts milliseconds.
  const record = (secondsAgo: number) =>
    ({ id: 'p', author, created_at: Date.now() / 1000 - secondsAgo }) as unknown as VoicePostRecord;
  // 89.6 seconds are 1.49 minutes, which gives 1 whether rounded or cut, and leaves 0.4 seconds
  // for the test to run before 1.5.
  expect(toPostView(record(89.6))).toMatchObject({
    handle: 'bo',
    people: ['Bo'],
    authorAvatarRef: null,
    minutesAgo: 1,
    comments: 0,
    saved: false,
    autoCaption: '',
    autoCaptionWords: [],
  });
  // A record 500 seconds ahead of this clock counts as new, not as a negative age.
  expect(toPostView(record(-500)).minutesAgo).toBe(0);
});

describe("the assistant's answer", () => {
  const event = (value: object) => `data: ${JSON.stringify(value)}\n\n`;
  // Collects the callbacks in the order they come. ended resolves on done or on an error, but not
  // after stop(), so a test that stops the stream must not wait for it.
  const ask = () => {
    const told: unknown[] = [];
    let stop = () => {};
    const ended = new Promise<void>((resolve) => {
      stop = social.pemmoChatStream('t', 'Hello?', null, {
        onChunk: (text) => void told.push(text),
        onDone: () => resolve(void told.push('done')),
        onError: (message) => resolve(void told.push(message)),
      });
    });
    return { told, ended, stop: () => stop() };
  };

  test('arrives as it is written, in pieces cut anywhere', async () => {
    // The broken JSON and the line starting with a colon must be passed over, with neither a chunk
    // nor an error.
    const text =
      event({ type: 'chunk', text: 'Hé ' }) + 'data: {broken\n\n: rest\n\n' + event({ type: 'done' });
    const bytes = Buffer.from(text);
    wild.answer = async ({ reply }) => {
      reply.writeHead(200, { 'Content-Type': 'text/event-stream' });
      // Pieces of 13 bytes do not match the events: the first event is 38 bytes long, so the third
      // piece already holds the first letter of the next.
      for (let at = 0; at < bytes.length; at += 13) {
        reply.write(bytes.subarray(at, at + 13));
        await new Promise((resolve) => setTimeout(resolve, 2));
      }
      reply.end();
    };
    const { told, ended } = ask();
    await ended;
    expect(told).toEqual(['Hé ', 'done']);
    expect(JSON.parse(String(wild.seen[0]?.body))).toEqual({
      token: 't',
      text: 'Hello?',
      reply_to: null,
      shared: null,
    });
  });

  test('that ends early, is refused or never comes says so', async () => {
    const messageAfter = async (answer: typeof wild.answer) => {
      wild.answer = answer;
      const { told, ended } = ask();
      await ended;
      return told;
    };
    // A stream that closes without its done event keeps the text already told and adds an error
    // after it.
    const cut = await messageAfter(({ reply }) => void reply.end(event({ type: 'chunk', text: 'Hé' })));
    expect(cut).toEqual(['Hé', "Pemmo's reply got cut off — try again?"]);
    expect(await messageAfter(({ reply }) => void reply.destroy())).toEqual([
      "Couldn't reach Pemmo — try again?",
    ]);

    let expired = 0;
    setAuthExpiredHandler(() => (expired += 1));
    // A refused stream calls the expiry handler as well as onError. The empty body gives no
    // reason, so the message names the status.
    expect(await messageAfter(({ json }) => json(401, {}))).toEqual(['Something went wrong (401)']);
    setAuthExpiredHandler(null);
    expect(expired).toBe(1);
  });

  test('that nobody wants any more is silent', async () => {
    // The reply is never ended, so stop() meets a stream that is still open.
    wild.answer = ({ reply }) => void reply.write(event({ type: 'chunk', text: 'Hé' }));
    const { told, stop } = ask();
    await expect.poll(() => told).toEqual(['Hé']);
    stop();
    // Leaves time for a late callback to show itself.
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(told).toEqual(['Hé']);
  });
});
