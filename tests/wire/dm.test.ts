/*
 * Plays chats from end to end: made-up people get phones, which send, read, edit, block and report
 * through `social` with their own tokens against one shared `server` handle. What came of it is
 * checked in what each phone heard, in what the lists and opened chats return, and here and there
 * in the database itself. `heard()` hands out what has come since it was last called, so its place
 * among the steps matters, and a bare `await anna.heard()` only empties the queue before the next
 * check. Some states, such as damaged side data or hundreds of chats, are written straight to the
 * database.
 */
import { describe, expect, test } from 'vitest';
import type { DmDraft } from '#/api/dm';
import type { DmMessage } from '#/contract/chat';
import { uploadChatMedia } from '#/crypto/chatMedia';
import { social } from '#/social';
import { PASSWORD } from '../server';
import { friends, newPhone, secondPhone, type Phone } from './phone';
import { withServer } from './server';
import './xhr';

const server = withServer();
/**
 * `more` is spread last, so a draft can add a kind, a reply or a `client_id`. A refusal by the
 * server rejects the returned promise, which the tests of strangers and blocks rely on.
 */
const to = ({ token }: Phone, peer: Phone, text: string, more: DmDraft = {}) =>
  social.dmSend(token, { username: peer.name, text, ...more });
/**
 * Opening a chat counts as reading it, so this helper has a side effect: it clears the unread
 * count of the phone that asks and may send a read event to others. Check unread counts before
 * calling it.
 */
const texts = async ({ token }: Phone, peer: Phone) =>
  (await social.dmOpen(token, { username: peer.name })).messages.map(({ text }) => text);

test('a message reaches the other phone, is read once, and is listed on both sides', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const { thread_id, message } = await to(anna, ben, 'hello');
  expect(message).toMatchObject({ from: 'me', kind: 'text', text: 'hello', reply: null, unsent: false });
  // A sender's phone isn't told of its own message; the first thing Anna may hear is that it was
  // read.
  expect(await anna.heard()).toEqual([]);
  const [event] = await ben.heard();
  expect(event).toMatchObject({
    type: 'dm',
    thread_id,
    from: anna.id,
    kind: 'text',
    muted: false,
    ts: message.created_at,
    sender: { username: anna.name },
    message: { id: message.id, from: 'them', text: 'hello' },
  });
  expect((await social.dmList(ben.token)).chats).toMatchObject([
    { thread_id, unread: 1, preview: 'hello', last: { from: 'them' }, user: { username: anna.name } },
  ]);

  // Peeking doesn't count as reading, so Anna hears nothing of it. The 0 is Anna's own read time
  // as Ben sees it, since she hasn't opened the chat yet.
  expect(await social.dmPeek(ben.token, { username: anna.name })).toMatchObject({ peer_read_at: 0 });
  expect(await anna.heard()).toEqual([]);
  // Two openings and a `dmRead` come to one event for Anna, as only the first of them changes
  // anything. The exact comparison below would fail on a second one.
  await social.dmOpen(ben.token, { username: anna.name });
  await social.dmOpen(ben.token, { username: anna.name });
  await social.dmRead(ben.token, thread_id);
  const read = await anna.heard();
  expect(read).toEqual([{ type: 'dm', thread_id, from: ben.id, read_at: expect.any(Number) as number }]);
  const { peer_read_at } = await social.dmOpen(anna.token, { username: ben.name });
  expect(peer_read_at).toBeGreaterThan(message.created_at);
  expect((await social.dmList(ben.token)).chats[0]).toMatchObject({ unread: 0 });

  // Turning receipts off also withdraws the time that was already shown: `peer_read_at` was above
  // `created_at` a moment ago and is 0 for Anna afterwards, although Ben has opened the chat
  // again.
  await social.messageSettings(ben.token, { read_receipts: false });
  await to(anna, ben, 'again');
  await social.dmOpen(ben.token, { username: anna.name });
  expect(await anna.heard()).toEqual([]);
  expect(await social.dmOpen(anna.token, { username: ben.name })).toMatchObject({ peer_read_at: 0 });
});

test('odd side data of one message keeps no chat from being read', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const { message } = await to(anna, ben, 'gotcha');
  // Turning this object into a string throws a TypeError, because its `toString` is no function
  // and the inherited `valueOf` gives back an object. One careless `String(value)` while reading
  // `meta` would therefore fail the whole list or chat instead of one field.
  const odd = { toString: 1 };
  const meta = JSON.stringify({ nr: { k: odd, t: odd, by: [odd] }, mk: 'AA', mp: odd, mime: odd });
  // Goes past the API to store what a client couldn't be relied on to produce. On reading, each
  // odd field falls back alone: `k` to 'text', the others to an empty string, while the proper
  // `mk` keeps its 'AA'.
  server.app.db.run('UPDATE messages SET meta = ? WHERE id = ?', meta, message.id);
  expect((await social.dmList(ben.token)).chats).toMatchObject([{ preview: 'gotcha' }]);
  expect((await social.dmOpen(ben.token, { username: anna.name })).messages).toMatchObject([
    {
      text: 'gotcha',
      note_reply: { k: 'text', t: '', by: '' },
      media_secret: { mk: 'AA', mp: '', mime: '' },
    },
  ]);
});

test('what was taken back is told to no app that was away meanwhile', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const device = 'a-browser-that-sleeps';
  await social.pushRegister(ben.token, device, 'web');
  const { message } = await to(anna, ben, 'not for you');
  await to(anna, ben, 'but this is');
  // The message is taken back before Ben's phone or his browser has collected anything, so its
  // words must vanish from events and pushes that are already waiting.
  await social.dmUnsend(anna.token, message.id);
  const pushed = await (await fetch(`${server.address}/dev/push?device=${device}&wait=0`)).text();
  for (const told of [JSON.stringify(await ben.heard()), pushed]) {
    // Finding the second message first proves that something was delivered; an empty answer would
    // pass the check below without showing anything.
    expect(told).toContain('but this is');
    expect(told).not.toContain('not for you');
  }
});

test('who doesn’t know whether a message has arrived takes it back all the same, and nobody else’s', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const client_id = 'one-of-annas';
  // Nothing has been sent under this id yet. The call must neither fail nor keep the message that
  // is sent with the same id afterwards from arriving.
  await social.dmUnsendSent(anna.token, client_id);
  const { thread_id } = await to(anna, ben, 'oops', { client_id });
  // Clearing empties Anna's side alone. Her later take-back must still find the message by its
  // `client_id`, though she no longer sees it herself.
  await social.dmFlag(anna.token, thread_id, { clear: true });
  // The id belongs to Anna's message, so the same call from Ben does nothing, and does so without
  // an error.
  await social.dmUnsendSent(ben.token, client_id);
  expect(await texts(ben, anna)).toEqual(['oops']);
  await social.dmUnsendSent(anna.token, client_id);
  expect(await texts(ben, anna)).toEqual([]);
});

test('a missed call waits to be read, one that was answered does not', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const unread = async () => (await social.dmList(ben.token)).chats[0]?.unread;
  // The duration makes the difference: a call with 65 seconds counts as answered and leaves 0
  // unread, the same kind without `duration_s` counts as missed and leaves 1.
  await to(anna, ben, 'Voice call', { kind: 'call', duration_s: 65 });
  expect(await unread()).toBe(0);
  await to(anna, ben, 'Missed voice call', { kind: 'call' });
  expect(await unread()).toBe(1);
});

test('reading is told to the reader’s other phones, once', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const { group } = await social.groupCreate(anna.token, 'Two', [ben.id]);
  const { thread_id } = await to(anna, ben, 'hello');
  await social.groupSend(anna.token, group.group_id, 'hello');
  // The tablet joins Ben's account after both messages were sent, so what it hears below comes
  // from the reading alone.
  const tablet = await secondPhone(server, ben);
  for (let time = 0; time < 2; time += 1) {
    await social.dmOpen(ben.token, { username: anna.name });
    await social.groupOpen(ben.token, group.group_id);
  }
  // Each chat is opened twice but told of once. The `from` is Ben himself, since it is his own
  // reading that his other phone learns of; the group event carries no time.
  expect(await tablet.heard()).toEqual([
    { type: 'dm', thread_id, from: ben.id, read_at: expect.any(Number) as number },
    { type: 'group', group_id: group.group_id },
  ]);
});

describe('a stranger', () => {
  test('sends one message and waits; an answer or a tap lets them go on', async () => {
    // Phones made without `friends` are strangers to each other, which is what puts the first
    // message among the requests.
    const [anna, ben] = await Promise.all([newPhone(server, 'Anna'), newPhone(server, 'Ben')]);
    const { thread_id, waiting_accept } = await to(anna, ben, 'do I know you?');
    expect(waiting_accept).toBe(true);
    await expect(to(anna, ben, 'hello?')).rejects.toThrow(/^You can send more messages after/);
    // Typing while the request waits is accepted without an error but not passed on, so Ben's
    // queue holds the message and nothing else.
    await social.dmTyping(anna.token, thread_id);
    expect((await ben.heard()).map(({ type }) => type)).toEqual(['dm']);
    // Waiting is a matter of the sender's side: Ben sees a chat he hasn't accepted, while Anna's
    // view below is accepted but waiting. Her `peer_read_at` stays 0 although Ben has just looked.
    expect(await social.dmOpen(ben.token, { username: anna.name })).toMatchObject({
      accepted: false,
      waiting_accept: false,
    });
    // Looking at a request tells nobody.
    expect(await anna.heard()).toEqual([]);
    expect(await social.dmOpen(anna.token, { username: ben.name })).toMatchObject({
      accepted: true,
      waiting_accept: true,
      peer_read_at: 0,
    });
    const { chats, requests } = await social.dmList(ben.token);
    expect([chats.length, requests.length]).toEqual([0, 1]);

    await social.dmFlag(ben.token, thread_id, { accepted: true });
    // Accepting sends an event without a `message`: it says that the chat has changed, not that
    // something was written.
    expect(await anna.heard()).toEqual([
      { type: 'dm', thread_id, from: ben.id, sender: { username: ben.name } },
    ]);
    expect((await to(anna, ben, 'good')).waiting_accept).toBe(false);
    await social.dmTyping(anna.token, thread_id);
    await social.dmTyping(anna.token, thread_id, true);
    expect((await ben.heard()).map(({ type }) => type)).toEqual(['dm', 'typing', 'typing_stop']);

    // Carl's request is taken up without a tap: Ben's answer alone accepts it, so Carl's second
    // message goes through and waits for nothing.
    const carl = await newPhone(server, 'Carl');
    await to(carl, ben, 'and me?');
    expect((await to(ben, carl, 'hi')).waiting_accept).toBe(false);
    expect((await to(carl, ben, 'hi!')).waiting_accept).toBe(false);
  });

  test('who has called once can still send that message, and not call on and on', async () => {
    const [anna, ben] = await Promise.all([newPhone(server, 'Anna'), newPhone(server, 'Ben')]);
    const call = () => to(anna, ben, 'Missed voice call', { kind: 'call' });
    // A missed call and a written message are counted apart. The call goes through without setting
    // `waiting_accept`, a second call is refused, and the one message is still free afterwards;
    // only then is a further text refused too.
    expect((await call()).waiting_accept).toBe(false);
    await expect(call()).rejects.toThrow(/^You can send more messages after/);
    expect(await social.dmOpen(ben.token, { username: anna.name })).toMatchObject({ accepted: false });
    expect((await to(anna, ben, 'it is Anna')).waiting_accept).toBe(true);
    await expect(to(anna, ben, 'hello?')).rejects.toThrow(/^You can send more messages after/);
  });

  test('whose request waits or was turned down can do nothing that the other phone hears', async () => {
    const [anna, ben] = await Promise.all([newPhone(server, 'Anna'), newPhone(server, 'Ben')]);
    const { thread_id, message } = await to(anna, ben, 'buy this');
    expect(await ben.heard()).toHaveLength(1);
    // Each of these calls must succeed, as a rejection would end the test here. The sender is thus
    // not told that nothing gets through, and the returned list shows what Ben heard of it.
    const pester = async () => {
      await social.dmEdit(anna.token, message.id, 'buy it now');
      await social.dmReact(anna.token, message.id, '🔥');
      await social.dmLike(anna.token, message.id, true);
      await social.dmSetTheme(anna.token, thread_id, 'sunset');
      return ben.heard();
    };
    expect(await pester()).toEqual([]);
    // Nor does the sender learn what is done with it.
    await social.dmReact(ben.token, message.id, '👎');
    expect(await anna.heard()).toEqual([]);
    // Anna sees her own edit and her own heart, which replaced her 🔥, but not Ben's 👎. The list
    // must have exactly one entry, so her theme change has left no line in the chat either.
    const { messages } = await social.dmOpen(anna.token, { username: ben.name });
    expect(messages).toMatchObject([{ text: 'buy it now', likes: { count: 1, emojis: ['❤️'] } }]);

    const ring = () => social.callInvite(anna.token, { to_username: ben.name });
    const { room } = await ring();
    // A request that merely waits doesn't stop a call from ringing; the rejection below does.
    expect(await ben.heard()).toMatchObject([{ type: 'call_invite', room }]);
    await social.callHangup(anna.token, room);
    await social.dmReject(ben.token, thread_id);
    // Empties the queue, so that the next check covers the second `ring` together with the
    // pestering: neither may reach Ben once he has turned the request down.
    await ben.heard();
    await ring();
    expect(await pester()).toEqual([]);
    // Taking a message back does reach Ben even after the rejection, but the second attempt adds
    // no further event.
    for (let time = 0; time < 2; time += 1) await social.dmUnsend(anna.token, message.id);
    expect(await ben.heard()).toHaveLength(1);
  });

  test('who was turned down keeps waiting and learns nothing of it', async () => {
    const [anna, ben] = await Promise.all([newPhone(server, 'Anna'), newPhone(server, 'Ben')]);
    const { thread_id } = await to(anna, ben, 'buy this');
    await social.dmReject(ben.token, thread_id);
    expect(await anna.heard()).toEqual([]);
    expect(await social.dmList(ben.token)).toMatchObject({ chats: [], requests: [] });
    // The refusal begins with the same sentence as for a request that still waits, so Anna can't
    // tell the two apart.
    await expect(to(anna, ben, 'buy!')).rejects.toThrow(/^You can send more/);
    // Turned down by mistake: whoever opens the chat again can still take it up.
    await social.dmFlag(ben.token, thread_id, { accepted: true });
    expect((await social.dmList(ben.token)).chats).toMatchObject([{ thread_id }]);
  });

  test('is kept out by settings and blocks, and a nickname is no way around them', async () => {
    const [anna, ben] = await Promise.all([newPhone(server, 'Anna'), newPhone(server, 'Ben')]);
    await social.messageSettings(ben.token, { msg_requests: 'none' });
    await expect(to(anna, ben, 'hello')).rejects.toThrow(/doesn't take message requests/);
    // Setting a nickname normally adds a line to the chat and tells the other side. Here the call
    // succeeds, yet Ben hears nothing and finds no line, so the text can't serve as a message.
    await social.setNickname(anna.token, { username: ben.name }, 'answer me');
    expect(await ben.heard()).toEqual([]);
    expect((await social.dmOpen(ben.token, { username: anna.name })).messages).toEqual([]);

    // Following Anna opens the way for her message, though Ben's setting still refuses requests.
    await social.follow(ben.token, { username: anna.name }, true);
    const { message } = await to(anna, ben, 'hello');
    await social.blockUser(ben.token, { username: anna.name }, true);
    // BLOCKED_THEM goes to Anna, who was blocked, and BLOCKED_ME to Ben, who did it. The `block`
    // fields below follow the same sense: 'them' in Anna's view, 'me' in Ben's.
    await expect(to(anna, ben, 'why?')).rejects.toThrow("BLOCKED_THEM|You can't message this account.");
    await expect(to(ben, anna, 'bye')).rejects.toThrow('BLOCKED_ME|You blocked this account.');
    await expect(social.dmEdit(anna.token, message.id, 'why?')).rejects.toThrow(/^BLOCKED_THEM/);
    expect(await social.dmOpen(anna.token, { username: ben.name })).toMatchObject({
      block: 'them',
      user: { online: false },
    });
    expect((await social.dmList(ben.token)).chats).toMatchObject([{ block: 'me' }]);
  });

  test('learns nothing of a block by somebody without a chat', async () => {
    const [anna, ben] = await Promise.all([newPhone(server, 'Anna'), newPhone(server, 'Ben')]);
    // There is no chat between the two yet, so the block is answered exactly like a name that
    // doesn't exist. In the test above a chat existed, and the sender got BLOCKED_THEM instead.
    await social.blockUser(ben.token, { username: anna.name }, true);
    await expect(social.setNickname(anna.token, { username: ben.name }, 'Benny')).rejects.toThrow(
      'User not found',
    );
    await expect(social.dmOpen(anna.token, { username: ben.name })).rejects.toThrow('User not found');
    await expect(to(anna, ben, 'hello')).rejects.toThrow('User not found');
    await expect(social.callInvite(anna.token, { to_username: ben.name })).rejects.toThrow('User not found');
  });
});

describe('one message', () => {
  test('is edited, hidden and taken back, and only by whom it concerns', async () => {
    const [anna, ben] = await friends(server, 'Anna', 'Ben');
    const carl = await newPhone(server, 'Carl');
    const { message: first } = await to(anna, ben, 'teh first');
    const { message: answer } = await to(ben, anna, 'what?', { reply_to: first.id });
    // The quote is told from the view of whoever asks: Ben wrote the answer, so the quoted message
    // is from 'them'.
    expect(answer.reply).toEqual({
      id: first.id,
      from: 'them',
      name: expect.stringMatching(/^Anna/) as string,
      kind: 'text',
      preview: 'teh first',
    });
    await ben.heard();

    expect((await social.dmEdit(anna.token, first.id, 'the first')).message).toMatchObject({
      text: 'the first',
    });
    expect(await ben.heard()).toMatchObject([{ type: 'dm', sender: { username: anna.name } }]);
    const { thread_id } = await social.dmOpen(anna.token, { username: ben.name });
    // The six calls run at once, and `allSettled` below collects their outcomes without stopping
    // at the first rejection.
    const refused = [
      social.dmEdit(ben.token, first.id, 'x'),
      social.dmUnsend(ben.token, first.id),
      social.dmHide(carl.token, first.id),
      social.dmLike(carl.token, first.id, true),
      social.dmRead(carl.token, thread_id ?? ''),
      to(carl, ben, 'see', { reply_to: first.id }),
    ];
    const answers = await Promise.allSettled(refused);
    // A call that goes through becomes 'done', which the pattern below doesn't match. The filtered
    // list therefore stays empty only if each call was refused, and for one of the two expected
    // reasons.
    const sentences = answers.map((each) => (each.status === 'rejected' ? String(each.reason) : 'done'));
    expect(sentences.filter((sentence) => !/your own|isn't there/.test(sentence))).toEqual([]);

    const tablet = await secondPhone(server, ben);
    await anna.heard();
    // Hiding concerns Ben's account alone: his tablet hears of it once in spite of the second
    // call, Anna hears nothing and keeps both messages.
    await social.dmHide(ben.token, first.id);
    await social.dmHide(ben.token, first.id);
    expect(await tablet.heard()).toMatchObject([{ type: 'dm', thread_id, from: ben.id }]);
    expect(await anna.heard()).toEqual([]);
    expect([await texts(anna, ben), await texts(ben, anna)]).toEqual([['the first', 'what?'], ['what?']]);
    await social.dmUnsend(anna.token, first.id);
    const [left] = (await social.dmOpen(anna.token, { username: ben.name })).messages;
    // The answer survives, but its quote must not keep the words of a message that was taken back.
    expect(left).toMatchObject({
      text: 'what?',
      reply: { gone: true, kind: 'text', preview: 'Message unsent' },
    });
    // Searches whole rows, so a copy left behind in any column of the table would be found, not
    // only the text of the message itself.
    expect(JSON.stringify(server.app.db.all('SELECT * FROM messages'))).not.toContain('the first');
  });

  test('carries one heart or emoji of each person', async () => {
    const [anna, ben] = await friends(server, 'Anna', 'Ben');
    const { message } = await to(anna, ben, 'we won');
    expect((await social.dmLike(ben.token, message.id, true)).likes).toMatchObject({
      count: 1,
      mine: true,
      mine_emoji: '❤️',
      emojis: ['❤️'],
      users: [{ username: ben.name }],
    });
    expect(await anna.heard()).toMatchObject([{ type: 'dm', from: ben.id }]);
    await social.dmReact(anna.token, message.id, '🎉');
    // Ben's 😂 takes the place of his ❤️, so together with Anna's 🎉 the count is 2 and not 3.
    const { likes } = await social.dmReact(ben.token, message.id, '😂');
    expect(likes).toMatchObject({ count: 2, emojis: ['🎉', '😂'], mine_emoji: '😂' });
    expect((await social.dmReact(ben.token, message.id, null)).likes).toMatchObject({
      count: 1,
      mine: false,
    });
    // Taking the like away removes Anna's 🎉 too: a heart and an emoji share one place per person.
    expect((await social.dmLike(anna.token, message.id, false)).likes).toMatchObject({ count: 0, users: [] });
  });

  test('keeps its side data, answers a note and names what it shares', async () => {
    const [anna, ben] = await friends(server, 'Anna', 'Ben');
    await social.noteSet(ben.token, { text: 'free tonight' });
    const note_ctx = { k: 'text', t: 'free tonight', by: ben.name };
    const { message } = await to(anna, ben, 'me too', { note_reply: true, note_ctx });
    // The note's context comes back under `nr`, the same key whose damaged form is tested further
    // up.
    expect(message.pmeta).toEqual({ nr: note_ctx });
    expect(await ben.heard()).toMatchObject([
      { type: 'dm' },
      { type: 'notify', kind: 'note_reply', target: 'chat' },
    ]);

    const { id } = await social.createPost(ben.token, {
      caption: 'a song',
      topic: '',
      duration_s: 0,
      audio_ref: null,
    });
    await expect(to(anna, ben, '', { kind: 'post', post_id: 'nosuchpost' })).rejects.toThrow(/isn't there/);
    // Theme lines come from `dmSetTheme` and can't be sent as messages. The cast gets the kind
    // past the type check, so that the server's own refusal is tested.
    await expect(to(anna, ben, '', { kind: 'theme' } as object)).rejects.toThrow(/kind of message/);
    await expect(to(anna, ben, '', { kind: 'image', media_id: 'nosuchfile' })).rejects.toThrow(/upload/);
    const shared = await to(anna, ben, 'listen', { kind: 'post', post_id: id });
    expect(shared.message).toMatchObject({ post_id: id, post: { id, caption: 'a song' } });
    expect((await social.dmList(ben.token)).chats[0]).toMatchObject({ preview: 'Voice post' });
    expect(await social.postGet(ben.token, id)).toMatchObject({ shares: 1 });
    await social.deletePost(ben.token, id);
    const last = (await social.dmOpen(ben.token, { username: anna.name })).messages.at(-1);
    // Deleting the post leaves the message in place with its `post_id`; only the post's contents
    // are gone, so whoever shows such a message must cope with an undefined `post`.
    expect([last?.post_id, last?.post]).toEqual([id, undefined]);
  });
});

test('a sealed photo goes with its message, which can only be reported by who got it', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const carl = await newPhone(server, 'Carl');
  const uri = URL.createObjectURL(new Blob(['a photo']));
  const { media_id, media_secret } = await uploadChatMedia(anna.token, { uri, mimeType: 'image/png' });
  // Ben names a file that Anna uploaded and gets the same kind of refusal as for a file that
  // doesn't exist.
  await expect(to(ben, anna, '', { kind: 'image', media_id })).rejects.toThrow(/upload/);
  const { message } = await to(anna, ben, 'look', { kind: 'image', media_id, media_secret, album: 'a:0:2' });
  // The keys of the file and the album tag travel in the side data, the album under the shorter
  // key `alb`.
  expect(message).toMatchObject({ media_id, pmeta: { ...media_secret, alb: 'a:0:2' } });
  expect((await social.dmList(ben.token)).chats).toMatchObject([{ preview: 'Photo' }]);

  const report = ({ token }: Phone) => social.reportMessage(token, 'dm', message.id, 'child_safety');
  await expect(report(carl)).rejects.toThrow(/isn't there/);
  await report(ben);
  // The report keeps its own copy of the words, so it doesn't depend on the message staying there.
  const [kept] = server.app.db.all('SELECT kind, snapshot, target FROM reports');
  expect(kept).toEqual({ kind: 'chat', snapshot: 'look', target: anna.name });

  await social.dmUnsend(anna.token, message.id);
  expect(server.app.media.byId(media_id)).toBeUndefined();
  // Somebody who was hurt by it may be about to write the report.
  await expect(report(ben)).resolves.toEqual({});
});

test('older pages lose and repeat no message, however fast they were written', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  // Sent all at once, the messages may arrive in any order, so the checks below compare sets and
  // times and not the numbers in the texts.
  await Promise.all(Array.from({ length: 170 }, (_, index) => to(anna, ben, `number ${index}`)));
  const newest = await social.dmOpen(ben.token, { username: anna.name }, null, 40);
  expect(newest.messages).toHaveLength(40);
  expect((await social.dmOpen(ben.token, { username: anna.name })).messages).toHaveLength(150);
  const all: DmMessage[] = [...newest.messages];
  // Starts with the 40 newest and asks for what lies before `rawOldest` until a page comes back
  // empty. Older pages are put in front, which keeps `all` running from oldest to newest.
  for (let page = newest; page.messages.length > 0;) {
    page = await social.dmOlder(ben.token, { username: anna.name }, page.rawOldest);
    all.unshift(...page.messages);
  }
  // The set would be smaller than 170 if a message were lost; the plain length would be larger if
  // one were repeated.
  expect(new Set(all.map(({ text }) => text)).size).toBe(170);
  expect(all).toHaveLength(170);
  const times = all.map(({ created_at }) => created_at);
  // The set drops equal times, so this holds only if the times rise strictly: two messages with
  // the same time would already make the right side shorter.
  expect(times).toEqual([...new Set(times)].sort((one, other) => one - other));
});

test('a long list has the last message of every chat, and more of the newest chats only', async () => {
  const { token, id: me } = await newPhone(server, 'Anna');
  const { db } = server.app;
  db.write(() => {
    for (let n = 1; n <= 50; n += 1) {
      const peer = `listed${n}`;
      db.run(
        `INSERT INTO accounts (id, username, name, password, birth_date, gender, created_at, invite_code)
         VALUES (:peer, :peer, '', '', '1990-05-05', 'female', 1, :peer)`,
        { peer },
      );
      db.insert('threads', { id: peer, created_at: n });
      db.insert('thread_sides', { thread_id: peer, user_id: me, peer_id: peer, accepted: 1 });
      for (const [place, kind] of ['text', 'text', 'theme'].entries()) {
        const row = { id: `${peer}-${place}`, chat_id: peer, sender_id: peer, kind, text: `${n} ${place}` };
        // Chat 50 gets its lines at 50, 50.1 and 50.2, all before a chat 51 would begin, so the
        // chats don't overlap in time and their order is certain.
        db.insert('messages', { ...row, duration_s: 0, created_at: n + place / 10 });
      }
    }
  });
  const { chats, recent } = await social.dmList(token);
  // The theme line is the newest of each chat but doesn't count as its last message, hence '50 1'
  // and not '50 2' at the top.
  const newestFirst = Array.from({ length: 50 }, (_, index) => `${50 - index} 1`);
  expect(chats.map(({ last_text }) => last_text)).toEqual(newestFirst);
  // Of 50 chats the newest 45 come with their messages, so the last of these is number 6. There
  // the theme line is included, as '6 2'.
  expect(recent).toHaveLength(45);
  expect(recent.at(-1)).toMatchObject({ thread_id: 'listed6', messages: [{}, {}, { text: '6 2' }] });
});

test('a chat that is emptied or taken off the list late keeps what came meanwhile', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const { thread_id, message } = await to(anna, ben, 'old news');
  const until = message.created_at;
  await to(anna, ben, 'breaking news');
  // `until` is the time of the newest line the phone knew of. That line is cleared as well, while
  // the later one stays, and for the same reason the hiding below leaves the chat on the list.
  await social.dmFlag(ben.token, thread_id, { clear: true, until });
  await social.dmFlag(ben.token, thread_id, { hidden: true, until });
  const listed = async () => (await social.dmList(ben.token)).chats;
  expect(await listed()).toMatchObject([{ preview: 'breaking news', unread: 1 }]);
  expect(await texts(ben, anna)).toEqual(['breaking news']);
  const { last_at } = (await listed())[0]!;
  // Now that `until` reaches the last line, the chat does leave the list.
  await social.dmFlag(ben.token, thread_id, { hidden: true, until: last_at });
  expect(await listed()).toEqual([]);

  const { group } = await social.groupCreate(anna.token, 'Two', [ben.id]);
  const first = await social.groupSend(anna.token, group.group_id, 'old news');
  await social.groupSend(anna.token, group.group_id, 'breaking news');
  await social.groupClear(ben.token, group.group_id, first.message.created_at);
  const { messages } = await social.groupOpen(ben.token, group.group_id);
  expect(messages.map(({ text }) => text)).toEqual(['breaking news']);
});

test('clearing takes lines along that no list tells of', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const { thread_id } = await to(anna, ben, 'old news');
  await social.dmSetTheme(anna.token, thread_id, 'ocean');
  const [row] = (await social.dmList(ben.token)).chats;
  // The list's `last_at` must be enough to clear the theme line too, although it came after the
  // last written message; otherwise 'ocean' would stay behind in an emptied chat.
  await social.dmFlag(ben.token, thread_id, { clear: true, until: row!.last_at });
  expect(await texts(ben, anna)).toEqual([]);

  const { group } = await social.groupCreate(anna.token, 'Two', [ben.id]);
  await social.groupSend(anna.token, group.group_id, 'old news');
  const second = await social.groupSend(anna.token, group.group_id, 'taken back');
  await social.groupUnsend(anna.token, group.group_id, second.message.id);
  await social.groupLook(anna.token, group.group_id, 'ocean', 'serif');
  const [listed] = (await social.groupList(ben.token)).groups;
  // The same for groups, with two lines after 'old news' to take along: the message that was taken
  // back and the change of look.
  await social.groupClear(ben.token, group.group_id, listed!.last_at);
  expect((await social.groupOpen(ben.token, group.group_id)).messages).toEqual([]);
});

test('each side pins, mutes, hides and clears the chat for itself', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const { thread_id } = await to(anna, ben, 'old news');
  await anna.heard();
  // The flags are set one call at a time, so the check below also shows that a call leaves alone
  // the flags it doesn't name.
  for (const flags of [{ pinned: true }, { muted_msgs: true }, { muted_calls: true }]) {
    await social.dmFlag(ben.token, thread_id, flags);
  }
  const listed = async ({ token }: Phone) => (await social.dmList(token)).chats;
  expect(await listed(ben)).toMatchObject([{ pinned: true, muted_msgs: true, muted_calls: true }]);
  expect(await listed(anna)).toMatchObject([{ pinned: false, muted_msgs: false, muted_calls: false }]);

  await social.dmFlag(ben.token, thread_id, { clear: true });
  // A cleared chat stays on the list without a last message, but still has a `last_at`.
  expect(await listed(ben)).toMatchObject([{ last: null, unread: 0, last_at: expect.any(Number) as number }]);
  expect([await texts(ben, anna), await texts(anna, ben)]).toEqual([[], ['old news']]);
  await social.dmFlag(ben.token, thread_id, { hidden: true });
  expect(await listed(ben)).toEqual([]);
  expect(await anna.heard()).toEqual([]);

  await ben.heard();
  // A new message brings the hidden chat back, but not the lines cleared before it. Muting doesn't
  // hold the event back either; it only marks it.
  await to(anna, ben, 'breaking news');
  expect(await ben.heard()).toMatchObject([{ type: 'dm', muted: true }]);
  expect(await listed(ben)).toMatchObject([{ preview: 'breaking news', unread: 1 }]);
  expect(await texts(ben, anna)).toEqual(['breaking news']);
  await social.noteSet(ben.token, { text: 'free tonight' });
  await to(anna, ben, 'me too', { note_reply: true });
  // In a chat that isn't muted, an answer to a note also brings a `notify` event; muting leaves
  // only the marked `dm`.
  expect(await ben.heard()).toMatchObject([{ type: 'dm', muted: true }]);
});

test('a new look and a nickname stand in the chat, but an empty chat stays off the list', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const { thread_id } = await social.dmOpen(anna.token, { username: ben.name });
  await social.dmSetTheme(anna.token, thread_id ?? '', 'ocean');
  await social.dmSetFont(anna.token, thread_id ?? '', 'serif');
  expect(await social.setNickname(anna.token, { username: ben.name }, ' Benny ')).toEqual({
    nickname: 'Benny',
  });
  expect(await ben.heard()).toMatchObject([
    { type: 'dm' },
    { type: 'dm' },
    { type: 'dm', sender: { username: anna.name } },
  ]);
  const page = await social.dmOpen(ben.token, { username: anna.name });
  // The nickname is Anna's name for Ben, so it isn't set on the user Ben sees here, who is Anna.
  // The spaces around it were cut off.
  expect(page).toMatchObject({ theme: 'ocean', font: 'serif', user: { nickname: null } });
  expect(page.messages).toMatchObject([
    { kind: 'theme', text: 'ocean', sender: { username: anna.name } },
    { kind: 'theme', text: 'font:serif' },
    { kind: 'nickname', text: 'Benny', sender: { username: anna.name } },
  ]);
  expect(await social.dmList(ben.token)).toMatchObject({ chats: [], requests: [] });
  expect(await social.dmOpen(anna.token, { username: ben.name })).toMatchObject({
    user: { nickname: 'Benny' },
  });
  expect(await social.setNickname(anna.token, { username: ben.name }, '')).toEqual({ nickname: null });
  await expect(social.dmOpen(anna.token, { username: 'nobody.at.all' })).rejects.toThrow('User not found');
});

test('a deleted account takes its conversations along, and its groups go on', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  await to(anna, ben, 'my secret');
  const { group } = await social.groupCreate(anna.token, 'The two', [ben.id]);
  await social.groupSend(anna.token, group.group_id, 'another secret');
  await social.deleteAccount(anna.token, { password: PASSWORD });
  // Ben collects his events only now, so those of the two secret messages were still waiting when
  // the account was deleted. They too must have lost their words.
  const heard = await ben.heard();
  expect(heard.map(({ type }) => type)).toEqual(expect.arrayContaining(['dm', 'group']));
  expect(JSON.stringify(heard)).not.toContain('secret');
  expect(await social.dmList(ben.token)).toMatchObject({ chats: [] });
  expect(JSON.stringify(server.app.db.all('SELECT * FROM messages'))).not.toContain('secret');
  const page = await social.groupOpen(ben.token, group.group_id);
  // Ben is left as the only member and has become admin, so the group doesn't end up without one.
  expect(page).toMatchObject({ group: { is_admin: true }, members: [{ username: ben.name }] });
});

test('the assistant answers each message once, however many apps of the account ask', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  server.app.db.insert('reply_rules', { account_id: anna.id, trigger: 'price', reply: 'From 10.' });
  // The time of the message says which one is being answered, which is how two apps asking about
  // the same message can be recognised.
  const ask = ({ created_at }: DmMessage) =>
    social.pemmoAutoReplyFire(anna.token, 'price', ben.id, created_at);
  const { message: first } = await to(ben, anna, 'your prices?');
  const answers = await Promise.all([ask(first), ask(first)]);
  // Of two simultaneous requests exactly one wins. Which one is open, so the results are sorted;
  // as strings, 'false' comes before 'true'.
  expect(answers.map(({ ok }) => ok).sort()).toEqual([false, true]);
  const { message: second } = await to(ben, anna, 'which price?');
  expect(await ask(second)).toEqual({ ok: true, reply: 'From 10.' });
});

test('a request stands in the list also beneath hundreds whose words were taken back', async () => {
  const [anna, ben] = [await newPhone(server, 'Anna'), await newPhone(server, 'Ben')];
  await to(anna, ben, 'May I ask something?');
  const { db } = server.app;
  db.write(() => {
    for (let n = 0; n < 200; n += 1) {
      const id = `stranger${n}`;
      db.run(
        `INSERT INTO accounts (id, username, name, password, birth_date, created_at, invite_code)
         VALUES (:id, :id, '', '', '1990-01-01', 0, :id)`,
        { id },
      );
      db.insert('threads', { id, created_at: 0 });
      db.insert('thread_sides', { thread_id: id, user_id: ben.id, peer_id: id });
      // Dated a minute ahead, these 200 emptied requests are all newer than Anna's. A list that
      // first took a limited number of the newest and then dropped the unsent ones could lose
      // hers.
      const words = { kind: 'text', text: '', duration_s: 0, unsent: 1, created_at: Date.now() / 1000 + 60 };
      db.insert('messages', { id, chat_id: id, sender_id: id, ...words });
    }
  });
  const { requests } = await social.dmList(ben.token);
  expect(requests.map(({ user }) => user.user_id)).toEqual([anna.id]);
});
