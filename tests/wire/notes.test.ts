import { expect, test } from 'vitest';
import { social } from '#/social';
import { uploadMedia } from '#/media';
import { noteLikes } from '#/screens/notes/noteLikes';
import { friends, newPhone } from './phone';
import { withServer } from './server';
import './xhr';

const server = withServer();

test('a note is shown to followers, liked, and replaced without its likes', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const carl = await newPhone(server, 'Carl');
  await social.noteSet(ben.token, { text: 'free tonight', bg: 'mint' });
  const noteFor = async ({ token }: typeof anna) => (await social.notesFeed(token)).friends;
  expect(await noteFor(anna)).toMatchObject([
    {
      kind: 'text',
      text: 'free tonight',
      bg: 'mint',
      font: null,
      liked: false,
      author: { username: ben.name },
    },
  ]);
  expect(await noteFor(carl)).toEqual([]);

  await social.noteLike(anna.token, { username: ben.name });
  await social.noteLike(anna.token, { username: ben.name });
  expect(await ben.heard()).toMatchObject([
    { type: 'notify', kind: 'note_like', actor: { username: anna.name } },
  ]);
  expect(await noteFor(anna)).toMatchObject([{ liked: true }]);
  await social.noteSet(ben.token, { text: 'busy after all' });
  expect(await noteFor(anna)).toMatchObject([{ text: 'busy after all', liked: false }]);
  expect((await social.notesFeed(ben.token)).mine).toMatchObject({ text: 'busy after all' });

  await social.blockUser(ben.token, { username: anna.name }, true);
  expect(await noteFor(anna)).toEqual([]);
  await expect(social.noteLike(anna.token, { username: ben.name })).rejects.toThrow('User not found');
  await social.noteClear(ben.token);
  expect((await social.notesFeed(ben.token)).mine).toBeNull();
});

test('a like for a note that has given way to another one leaves that alone', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const shown = async () => (await social.notesFeed(anna.token)).friends;
  await social.noteSet(ben.token, { text: 'I passed!' });
  const [read] = await shown();
  await social.noteSet(ben.token, { text: 'My dog died' });
  const likes = noteLikes(anna.token);
  await likes.set(read!, true);
  expect(await shown()).toMatchObject([{ text: 'My dog died', liked: false }]);
  const [next] = await shown();
  await likes.set(next!, true);
  expect(await shown()).toMatchObject([{ liked: true }]);
});

test('a request to delete a note that arrives late leaves a newer one alone', async () => {
  const anna = await newPhone(server, 'Anna');
  const mine = async () => (await social.notesFeed(anna.token)).mine;
  await social.noteSet(anna.token, { text: 'old' });
  const old = await mine();
  await social.noteSet(anna.token, { text: 'new' });
  await social.noteClear(anna.token, old);
  expect(await mine()).toMatchObject({ text: 'new' });
  await social.noteClear(anna.token, await mine());
  expect(await mine()).toBeNull();
  // The phone has shared another one since it loaded the note that it shows.
  await social.noteSet(anna.token, { text: 'newest', client_id: 'newest' });
  await social.noteClear(anna.token, old, 'newest');
  expect(await mine()).toBeNull();
});

test('a note that is set again is the same, and none that was replaced, cleared or taken back comes late', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  const set = (client_id: string) => social.noteSet(ben.token, { text: client_id, client_id });
  const shown = async () =>
    (await social.notesFeed(anna.token)).friends.map(({ text, liked }) => [text, liked]);
  await set('one');
  await social.noteLike(anna.token, { username: ben.name });
  await set('one');
  expect(await shown()).toEqual([['one', true]]);
  await set('two');
  await expect(set('one')).rejects.toThrow('You took that back');
  expect(await shown()).toEqual([['two', false]]);
  await social.takeBack(ben.token, 'two');
  await expect(set('two')).rejects.toThrow('You took that back');
  await set('three');
  await social.noteClear(ben.token);
  await expect(set('three')).rejects.toThrow('You took that back');
  expect(await shown()).toEqual([]);
  await social.noteSet(ben.token, { text: 'five', client_id: 'five', earlier: ['four'] });
  await expect(set('four')).rejects.toThrow('You took that back');
  expect(await shown()).toEqual([['five', false]]);
});

test('a voice note needs a recording of one to sixty seconds, a text one some words', async () => {
  const anna = await newPhone(server, 'Anna');
  const set = (note: object) => social.noteSet(anna.token, note);
  await expect(set({ text: ' ' })).rejects.toThrow(/missing/);
  await expect(set({ text: 'x'.repeat(81) })).rejects.toThrow(/too long/);
  await expect(set({ kind: 'voice', media_id: 'nosuchfile', duration_s: 3 })).rejects.toThrow(/upload/);

  const uri = URL.createObjectURL(new Blob(['ID3 a voice']));
  const { media_id } = await uploadMedia(anna.token, { uri, type: 'audio', mimeType: 'audio/mp4' });
  await expect(set({ kind: 'voice', media_id, duration_s: 61 })).rejects.toThrow(/too large/);
  await set({ kind: 'voice', media_id, duration_s: 3 });
  await set({ kind: 'voice', media_id, duration_s: 3, bg: 'mint' });
  expect((await social.notesFeed(anna.token)).mine).toMatchObject({ media_id, duration_s: 3, bg: 'mint' });
  await set({ text: 'never mind' });
  expect(server.app.media.byId(media_id)).toBeUndefined();
});

test('an administrator takes a note down by the name of its author or its own', async () => {
  const [anna, ben] = await friends(server, 'Anna', 'Ben');
  server.app.db.run('UPDATE accounts SET is_admin = 1 WHERE id = ?', anna.id);
  for (const idOf of [() => ben.id, (note: string) => note]) {
    await social.noteSet(ben.token, { text: 'rude words' });
    const [note] = (await social.notesFeed(anna.token)).friends;
    await social.adminTakedown(anna.token, 'note', idOf(note?.id ?? ''));
    expect((await social.notesFeed(ben.token)).mine).toBeNull();
  }
  expect(await ben.heard()).toMatchObject([{ kind: 'removed' }, { kind: 'removed' }]);
});

test('who has a note comes first among friends, then who is here', async () => {
  const [anna, away, here, noted] = await friends(server, 'Anna', 'Away', 'Here', 'Noted');
  await social.presencePing(here.token);
  await social.noteSet(noted.token, { text: 'hi' });
  const { friends: shown } = await social.presence(anna.token);
  expect(shown.map(({ username, online }) => [username, online])).toEqual([
    [noted.name, false],
    [here.name, true],
    [away.name, false],
  ]);
});
