import sharp from 'sharp';
import { beforeAll, beforeEach, describe, expect, test } from 'vitest';
import type { SessionReply } from '#/contract/auth';
import { uploadMedia } from '#/media';
import { social } from '#/social';
import { suspend, unsuspend } from '../../server/people/standing';
import { withServer } from './server';
import './xhr';

const server = withServer();
let author: SessionReply;
let bodil: SessionReply;
let carl: SessionReply;
let post: string;

beforeAll(async () => {
  author = await server.newAccount('Author');
  [bodil, carl] = [await server.newAccount('Bodil'), await server.newAccount('Carl')];
});
beforeEach(async () => {
  post = (await social.createPost(author.token, { caption: 'Say something' })).id;
});

const say = (by: SessionReply, text: string, parent: string | null = null) =>
  social.postComment(by.token, post, text, parent);
async function publishMoment({ token }: SessionReply) {
  const picture = await sharp({ create: { width: 8, height: 8, channels: 3, background: 'teal' } })
    .png()
    .toBuffer();
  const uri = URL.createObjectURL(new Blob([new Uint8Array(picture)]));
  const { media_id: media_ref } = await uploadMedia(token, { uri, type: 'image', mimeType: 'image/png' });
  return social.createVisualPost(token, { media_kind: 'image', media_ref });
}
const noticesOf = async ({ token }: SessionReply) =>
  (await social.notifications(token)).notifications
    .filter((notice) => notice.post_id === post)
    .map(({ kind, actor, comment_text }) => `${actor.username} ${kind}: ${comment_text}`);

test('of very many comments the newest 5000 come, with what they answer, and fewer when they are long', async () => {
  const { db } = server.app;
  const old = await say(bodil, 'first');
  await say(bodil, 'second');
  db.run(
    `WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 4999)
     INSERT INTO comments (id, kind, post_id, author_id, text, duration_s, created_at)
     SELECT 'many' || i, 'voice', ?, ?, 'more', 0, unixepoch() - 3600 FROM n`,
    post,
    carl.user.user_id,
  );
  db.run('UPDATE comments SET created_at = created_at - 7200 WHERE author_id = ?', bodil.user.user_id);
  const answer = await say(carl, 'to the first', old.id);
  const { comments } = await social.postComments(author.token, post);
  expect(comments).toHaveLength(5001);
  expect(comments[0]).toMatchObject({ id: old.id });
  expect(comments.find(({ id }) => id === answer.id)).toMatchObject({ parent_id: old.id });
  db.run("UPDATE comments SET text = hex(zeroblob(1000)) WHERE id LIKE 'many%'");
  expect((await social.postComments(author.token, post)).comments).toHaveLength(1001);
  db.run("DELETE FROM comments WHERE id LIKE 'many%'");
});

test('comments come flat and in order, answers under the top-level one, and tell who is concerned', async () => {
  const first = await say(bodil, ' Lovely ');
  expect(first).toMatchObject({ text: 'Lovely', parent_id: null, likes: 0, mine: true, can_delete: true });
  const answer = await say(carl, 'Agreed', first.id);
  const deeper = await say(author, 'Thanks', answer.id);
  expect(deeper.parent_id).toBe(first.id);

  const { comments } = await social.postComments(carl.token, post);
  expect(comments.map(({ text, can_delete }) => [text, can_delete])).toEqual([
    ['Lovely', false],
    ['Agreed', true],
    ['Thanks', false],
  ]);
  expect((await social.postGet(carl.token, post)).comments).toBe(3);
  expect((await noticesOf(author)).sort()).toEqual(['bodil comment: Lovely', 'carl comment: Agreed']);
  expect(await noticesOf(bodil)).toEqual(['carl reply: Agreed']);
  expect(await noticesOf(carl)).toEqual(['author reply: Thanks']);
});

test('somebody is told of each comment and answer, and deleting one leaves the notice of the others', async () => {
  const mine = [await say(author, 'One'), await say(author, 'Two')];
  const answers = [await say(carl, 'To one', mine[0]!.id), await say(carl, 'To two', mine[1]!.id)];
  const more = [await say(carl, 'Lovely'), await say(carl, 'Really')];
  const all = ['carl comment: Lovely', 'carl comment: Really', 'carl reply: To one', 'carl reply: To two'];
  expect((await noticesOf(author)).sort()).toEqual(all);
  for (const { id } of [answers[1]!, more[1]!]) await social.postCommentDelete(carl.token, id);
  expect((await noticesOf(author)).sort()).toEqual([all[0], all[2]]);
});

test('under a Moment they are kept apart from those of voice posts', async () => {
  const { id } = await publishMoment(author);
  const first = await social.visualComment(bodil.token, id, 'What a view');
  await social.visualComment(carl.token, id, 'Yes', first.id);
  const { comments } = await social.visualComments(carl.token, id);
  expect(comments.map(({ text, parent_id }) => [text, parent_id])).toEqual([
    ['What a view', null],
    ['Yes', first.id],
  ]);
  expect((await social.visualGet(carl.token, id)).comments).toBe(2);
  expect((await social.notifications(author.token)).notifications[0]).toMatchObject({
    kind: 'visual_comment',
    target: 'moment',
    post_id: id,
  });
  await expect(social.postComments(carl.token, id)).rejects.toThrow(/any more/);
  await expect(social.postCommentDelete(bodil.token, first.id)).resolves.toEqual({});
  expect((await social.visualComments(carl.token, id)).comments).toHaveLength(2);
});

test('a post counts as many comments as its viewer finds, without those of the blocked and suspended', async () => {
  const first = await say(bodil, 'Unwanted');
  await say(carl, 'An answer to it', first.id);
  await say(carl, 'Lovely');
  const counts = async () => {
    const viewers = [author, carl].map(({ token }) => social.postGet(token, post));
    return (await Promise.all(viewers)).map(({ comments }) => comments);
  };
  expect(await counts()).toEqual([3, 3]);
  await social.blockUser(author.token, { username: 'bodil' }, true);
  expect(await counts()).toEqual([1, 3]);
  await social.blockUser(author.token, { username: 'bodil' }, false);
  suspend(server.app, bodil.user.user_id, 'Insults');
  expect(await counts()).toEqual([1, 1]);
  unsuspend(server.app, bodil.user.user_id);
  expect(await counts()).toEqual([3, 3]);
});

test('nobody has to scroll past empty lines in what others write on a page', async () => {
  const long = `Look${'\n\u200b'.repeat(140)}\nNothing`;
  const { text } = await say(bodil, long);
  const { caption } = await social.createPost(bodil.token, { caption: long });
  const { bio } = await social.updateProfile(bodil.token, { bio: long });
  expect([text, caption, bio]).toEqual(Array(3).fill('Look\n\nNothing'));
});

test('a like is set, not toggled', async () => {
  const { id } = await say(bodil, 'Like me');
  await social.postCommentLike(carl.token, id, true);
  await social.postCommentLike(carl.token, id, true);
  const [seen] = (await social.postComments(carl.token, post)).comments;
  expect(seen).toMatchObject({ likes: 1, liked: true });
  await social.postCommentLike(carl.token, id, false);
  expect((await social.postComments(carl.token, post)).comments[0]).toMatchObject({ likes: 0, liked: false });
});

test('its writer and the author of the post delete a comment, and its answers go with it', async () => {
  const first = await say(bodil, 'First');
  await say(carl, 'Answer', first.id);
  await say(carl, 'Another');
  await expect(social.postCommentDelete(carl.token, first.id)).rejects.toThrow(
    "You can't delete that comment",
  );
  await social.postCommentDelete(author.token, first.id);
  await social.postCommentDelete(author.token, first.id);
  const left = await social.postComments(bodil.token, post);
  expect(left.comments.map(({ text }) => text)).toEqual(['Another']);
  expect(await noticesOf(author)).toEqual(['carl comment: Another']);
  expect(await noticesOf(bodil)).toEqual([]);
});

describe('refused', () => {
  test('are empty, endless and misplaced comments', async () => {
    const elsewhere = await say(bodil, 'Here');
    post = (await social.createPost(author.token, { caption: 'Another post' })).id;
    await expect(say(bodil, ' \u200b')).rejects.toThrow('Write something first');
    await expect(say(bodil, 'x'.repeat(2001))).rejects.toThrow('That comment is too long');
    await expect(say(bodil, 'There', elsewhere.id)).rejects.toThrow(/any more/);
  });

  test('is everything between people who blocked each other', async () => {
    const dora = await server.newAccount('Dora');
    const { id } = await say(dora, 'Hello');
    await social.blockUser(bodil.token, { username: 'dora' }, true);
    expect((await social.postComments(bodil.token, post)).comments).toEqual([]);
    await expect(social.postCommentLike(bodil.token, id, true)).rejects.toThrow(/any more/);
    await expect(say(bodil, 'To nobody', id)).rejects.toThrow(/any more/);
    await social.blockUser(author.token, { username: 'dora' }, true);
    await expect(say(dora, 'Again')).rejects.toThrow(/any more/);
  });
});

test('a spoken comment is the own recording; without a recogniser nobody pretends to have heard it', async () => {
  const uri = URL.createObjectURL(new Blob(['ID3 a voice']));
  const { media_id: audio_ref } = await uploadMedia(bodil.token, {
    uri,
    type: 'audio',
    mimeType: 'audio/mp4',
  });
  const voice = { audio_ref, duration_s: 4 };
  await expect(social.postComment(carl.token, post, '', null, voice)).rejects.toThrow(/upload/);
  const spoken = await social.postComment(bodil.token, post, '', null, voice);
  expect(spoken).toMatchObject({ text: '', media_id: audio_ref, duration_s: 4 });
  expect(spoken).not.toHaveProperty('auto_caption');
  await expect(social.postCommentTranscribe(carl.token, spoken.id)).rejects.toThrow(
    "Transcripts need a speech service, which this server doesn't have.",
  );
});
