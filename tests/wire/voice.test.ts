/*
 * Runs voice posts through their life against a test server: recording, captions, counts, lists,
 * privacy, blocking and deletion. A small script takes the place of the speech recogniser and is
 * steered by files beside it. The accounts Anna, Bodil and Carl are shared by the tests, so what
 * one test leaves behind can show in a later one. Tests of live events follow one order: open the
 * post, start listening, act, then compare all that was told since.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import type { Cursor } from '#/contract';
import type { SessionReply } from '#/contract/auth';
import type { PollEvent } from '#/contract/events';
import type { Profile } from '#/contract/people';
import type { VoiceListPage } from '#/contract/voice';
import { uploadMedia } from '#/media';
import { social } from '#/social';
import { deleteAccount, suspend, unsuspend } from '../../server/people/standing';
import { withServer } from './server';
import './xhr';

/** Stands in for a speech recogniser; one recording is beyond it. It listens for as long as a test wants. */
const RECOGNISER = `
  const { appendFileSync, existsSync, readFileSync } = require('node:fs');
  appendFileSync(process.argv[1] + '.log', 'asked ');
  while (existsSync(process.argv[1] + '.listens')) Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 20);
  if (readFileSync(process.argv[2], 'latin1').includes('noise')) process.exit(1);
  const words = [{ word: 'Guten', start: 0, end: 0.4 }, { word: 'Tag', start: 0.5 }, { word: 7 }];
  console.log(JSON.stringify({ lang: 'de', words, translated_words: [{ word: 'Hello', start: 0 }] }));
`;
/**
 * Holds the script and the two files that it works with: a log of its runs, and a flag that keeps
 * it waiting while it exists.
 */
const folder = mkdtempSync(join(tmpdir(), 'kivo-recogniser-'));
const script = join(folder, 'recogniser.cjs');
writeFileSync(script, RECOGNISER);
afterAll(() => rmSync(folder, { recursive: true }));

/**
 * The script takes the path of the recording from the argument after its own name.
 */
const server = withServer({ captions: `${process.execPath} ${script}`, processingPace: 10 });
let anna: SessionReply;
let bodil: SessionReply;
let carl: SessionReply;

beforeAll(async () => {
  anna = await server.newAccount('Anna');
  [bodil, carl] = [await server.newAccount('Bodil'), await server.newAccount('Carl')];
});

/**
 * The text becomes the content of the file, so a test decides with it what the recogniser does:
 * "noise" makes it fail.
 */
const record = async (by: SessionReply, sound = 'ID3 a voice') => {
  const uri = URL.createObjectURL(new Blob([sound]));
  return (await uploadMedia(by.token, { uri, type: 'audio', mimeType: 'audio/mp4' })).media_id;
};
/**
 * Without a recording there is nothing to process, so others can open such a post at once.
 */
const write = (by: SessionReply, caption: string) => social.createPost(by.token, { caption });

/** What somebody is told from now on. Of the counts only those of these posts: others of earlier tests may still come. */
async function listen({ token, user }: SessionReply, ...posts: string[]) {
  const poll = async (after: number) => {
    const query = `user_id=${user.user_id}&after=${after}&wait=3`;
    const reply = await fetch(`${server.address}/poll?${query}`, { headers: { 'X-Auth-Token': token } });
    return (await reply.json()) as { cursor: number; events: PollEvent[] };
  };
  // Only the cursor of this first poll is kept; its events are dropped. What happened before
  // listening began therefore doesn't count.
  const { cursor } = await poll(-1);
  // Other events pass whole, whichever post they concern. A post_stats event keeps only the items
  // of the given posts and vanishes if none is left.
  const ofThese = (event: PollEvent): PollEvent[] => {
    if (event.type !== 'post_stats') return [event];
    const items = event.items.filter(({ id }) => posts.includes(id));
    return items.length > 0 ? [{ ...event, items }] : [];
  };
  // The cursor never moves on, so each call returns everything since listening began, not just
  // what is new. Tests rely on this when they ask again until something has come.
  return async () => (await poll(cursor)).events.flatMap(ofThese);
}

describe('a new recording', () => {
  test('goes through its stages and is then shown to others with its words', async () => {
    // While this file exists the recogniser waits, which holds the post in its processing stage
    // long enough to look at it.
    writeFileSync(`${script}.listens`, '');
    const created = await social.createPost(anna.token, {
      caption: ' Hello ',
      topic: 'chai',
      duration_s: 20,
      audio_ref: await record(anna),
    });
    expect(created).toMatchObject({ caption: 'Hello', topic: 'chai', mine: true, auto_caption: '' });
    // The author can open the unfinished post and sees how long it has taken; for others it
    // doesn't exist yet.
    expect((await social.postGet(anna.token, created.id)).processing).toMatchObject({
      elapsed_s: expect.any(Number),
    });
    await expect(social.postGet(bodil.token, created.id)).rejects.toThrow(/any more/);
    rmSync(`${script}.listens`);

    // Opening the post throws until processing is over, so this tries again until it succeeds or
    // 15 seconds have passed.
    const seen = await vi.waitFor(() => social.postGet(bodil.token, created.id), 15_000);
    // The recogniser also returns a third word whose text is the number 7. Arrays must match in
    // length here, so this shows that it was left out.
    expect(seen).toMatchObject({
      id: created.id,
      mine: false,
      auto_caption: 'Guten Tag',
      auto_caption_lang: 'de',
      auto_caption_words: [
        { word: 'Guten', start: 0, end: 0.4 },
        { word: 'Tag', start: 0.5 },
      ],
      auto_caption_translated: 'Hello',
    });
    expect(seen).not.toHaveProperty('processing');
  });

  test('that nobody understands is shown without words', async () => {
    const audio_ref = await record(anna, 'ID3 noise');
    // The server runs in this process, so its complaint about the failed recogniser lands on this
    // console. It must come exactly once.
    const told = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const { id } = await social.createPost(anna.token, { caption: 'Hm', audio_ref });
    const seen = await vi.waitFor(() => social.postGet(bodil.token, id), 15_000);
    expect(seen.auto_caption).toBe('');
    expect(told).toHaveBeenCalledOnce();
    told.mockRestore();
  });

  test('must be the own upload, and something must be there', async () => {
    const audio_ref = await record(anna);
    // Knowing the reference of an upload isn't enough: it must belong to whoever posts it.
    await expect(social.createPost(bodil.token, { caption: 'Mine', audio_ref })).rejects.toThrow(/upload/);
    // A caption of blanks counts as none, and there is no recording either.
    await expect(write(anna, '  ')).rejects.toThrow('Record something first');
  });
});

test('a recording that several ask about is listened to once', async () => {
  const post = await write(anna, 'Say it');
  const voice = { audio_ref: await record(anna), duration_s: 2 };
  const { id } = await social.postComment(anna.token, post.id, '', null, voice);
  // Each run adds "asked " to the log, so splitting gives one more than the runs: two runs give 3.
  // Only the difference is compared, so that doesn't matter. The log must already exist, as
  // reading a missing file throws.
  const runs = () => readFileSync(`${script}.log`, 'utf8').split(' ').length;
  const before = runs();
  // All three ask before any answer is in, so they have to share a single run.
  const heard = await Promise.all(
    [anna, bodil, carl].map(({ token }) => social.postCommentTranscribe(token, id)),
  );
  expect(heard.map(({ auto_caption }) => auto_caption)).toEqual(Array(3).fill('Guten Tag'));
  expect(runs()).toBe(before + 1);
});

test('likes, saves and reposts are set, not toggled, and told once', async () => {
  const { id } = await write(anna, 'Count me');
  await social.postGet(bodil.token, id);
  const heard = await listen(bodil, id);
  // The second round repeats the same requests. A toggle would take everything back, and a plain
  // counter would reach 2.
  for (let time = 0; time < 2; time += 1) {
    await social.like(bodil.token, id, true);
    await social.postSave(bodil.token, id, true);
    expect(await social.repost(bodil.token, id, true)).toEqual({ reposts: 1 });
  }
  // Authors don't count among those who have seen it.
  for (const { token } of [anna, bodil]) await social.postView(token, id);
  await social.postShare(bodil.token, id);

  const counts = { likes: 1, reposts: 1, views: 1, shares: 1 };
  // What changes within a second is told together: on a busy machine it may take longer.
  const told = async () =>
    (await heard()).flatMap((event) => (event.type === 'post_stats' ? event.items : []));
  // The counts may come in several events, such as likes in one and views in the next. Merging
  // their items gives the latest value of each; while one is missing, the comparison fails and is
  // tried again.
  await vi.waitFor(
    async () => expect(Object.assign({}, ...(await told()))).toEqual({ id, ...counts }),
    15_000,
  );
  expect(await social.postGet(bodil.token, id)).toMatchObject({
    ...counts,
    liked: true,
    saved: true,
    reposted: true,
  });
  // Both lists must hold this post alone, so no earlier test may leave a post saved or reposted by
  // Bodil.
  expect((await social.savedPosts(bodil.token)).posts.map((post) => post.id)).toEqual([id]);
  expect((await social.userReposts(carl.token, { username: 'bodil' })).posts.map((post) => post.id)).toEqual([
    id,
  ]);

  const noticed = async () =>
    (await social.notifications(anna.token)).notifications.filter((notice) => notice.post_id === id);
  // The list must have exactly one entry: the second like adds no notice, and neither do the save,
  // the repost and the share.
  expect(await noticed()).toMatchObject([{ kind: 'like', target: 'voice', actor: { username: 'bodil' } }]);
  // Taking the like back also withdraws its notice.
  await social.like(bodil.token, id, false);
  expect(await noticed()).toEqual([]);
});

test('a post leaves the screen of whoever is no longer let in', async () => {
  const enna = await server.newAccount('Enna');
  const { id } = await social.createPost(enna.token, { caption: 'Friends', audio_ref: await record(enna) });
  await vi.waitFor(() => social.postGet(bodil.token, id), 15_000);
  await social.follow(bodil.token, { username: 'enna' }, true);
  const heard = await listen(bodil, id);
  // Enna's account is still public, so losing the follower changes nothing for Bodil and must not
  // be told.
  await social.removeFollower(enna.token, { username: 'bodil' });
  await social.follow(bodil.token, { username: 'enna' }, true);
  // Bodil follows again by now and keeps the post when the account turns private. Only the removal
  // after that takes it away, hence the single event below.
  await social.setPrivacy(enna.token, true);
  await social.postGet(bodil.token, id);
  await social.removeFollower(enna.token, { username: 'bodil' });
  expect(await heard()).toEqual([{ type: 'post_removed', id }]);
  await expect(social.postGet(bodil.token, id)).rejects.toThrow();

  await social.setPrivacy(enna.token, false);
  await social.postGet(bodil.token, id);
  // Bodil's other phones have it on show, too.
  await social.follow(bodil.token, { username: 'enna' }, true);
  await social.setPrivacy(enna.token, true);
  // Nobody shuts Bodil out here: leaving a private account of one's own accord has the same
  // effect.
  await social.follow(bodil.token, { username: 'enna' }, false);
  await social.setPrivacy(enna.token, false);
  const [gone, back] = [
    { type: 'post_removed', id },
    { type: 'post_returned', id },
  ];
  // Still counted from the first listening: gone with the removal as a follower, back when the
  // account opened, gone with the unfollowing, back when it opened again.
  expect(await heard()).toEqual([gone, back, gone, back]);
  await social.postGet(bodil.token, id);
  const next = await listen(bodil, id);
  // Blocking takes the post away and unblocking returns it. The second unblocking changes nothing
  // and must stay silent.
  for (const on of [true, false, false]) await social.blockUser(enna.token, { username: 'bodil' }, on);
  expect(await next()).toEqual([gone, back]);
});

test('a post that becomes private leaves the screens of strangers, who hear no more of its counts', async () => {
  const finn = await server.newAccount('Finn');
  const { id } = await write(finn, 'For friends from now on');
  for (const { token } of [bodil, carl]) await vi.waitFor(() => social.postGet(token, id), 15_000);
  await social.follow(bodil.token, { username: 'finn' }, true);
  const [friend, stranger] = [await listen(bodil, id), await listen(carl, id)];
  // Picks out events that mention the post anywhere, so that unrelated ones don't disturb the
  // counting.
  const about = (events: PollEvent[]) => events.filter((event) => JSON.stringify(event).includes(id));
  await social.setPrivacy(finn.token, true);
  // Makes a count change after the account has become private, which the follower must hear of and
  // the stranger must not.
  await social.like(finn.token, id, true);
  await vi.waitFor(async () => expect(about(await friend())).toHaveLength(1), 15_000);
  expect(about(await friend())[0]).toMatchObject({ type: 'post_stats' });
  // Asked only after the friend has received the new count, so a count that went to strangers too
  // would have had its chance to show.
  expect(about(await stranger())).toEqual([{ type: 'post_removed', id }]);
  await social.setPrivacy(finn.token, false);
  // The earlier removal is still in this list, as listening starts from the same place each time;
  // so this looks for one event among several.
  expect(about(await stranger())).toContainEqual({ type: 'post_returned', id });
});

test('only its author and administrators delete a post; it leaves every screen and list', async () => {
  const { id } = await social.createPost(anna.token, { caption: 'Soon gone', audio_ref: await record(anna) });
  await vi.waitFor(() => social.postGet(bodil.token, id), 15_000);
  await social.postSave(bodil.token, id, true);
  const heard = await listen(bodil, id);
  await expect(social.deletePost(bodil.token, id)).rejects.toThrow(/your own/);
  await social.deletePost(anna.token, id);
  // Deleting again is no error, and the single event below shows that it isn't told a second time.
  await social.deletePost(anna.token, id);
  expect(await heard()).toEqual([{ type: 'post_removed', id }]);
  expect((await social.savedPosts(bodil.token)).posts.map((post) => post.id)).not.toContain(id);
});

test('long lists come in pages, which go on although the last post of a page is gone', async () => {
  const [erna, fay] = [await server.newAccount('Erna'), await server.newAccount('Fay')];
  const ids: string[] = [];
  for (const caption of ['One', 'Two', 'Three', 'Four', 'Five']) {
    const { id } = await write(erna, caption);
    // Newest first, as the lists return them: Five, Four, Three, Two, One. Saving and reposting in
    // the order of writing gives all three lists the same sequence.
    ids.unshift(id);
    await social.postSave(fay.token, id, true);
    await social.repost(fay.token, id, true);
  }
  const whom = { username: 'erna' };
  // Each list takes a cursor and gives pages of two, so five posts come as 2, 2 and 1. The reposts
  // are asked for without naming anyone, which means Fay's own.
  const lists = [
    (before: Cursor | null) => social.savedPosts(fay.token, before, 2),
    (before: Cursor | null) => social.userReposts(fay.token, null, before, 2),
    (before: Cursor | null) => social.userPosts(fay.token, whom, before, 2),
  ];
  const idsOf = ({ posts }: VoiceListPage) => posts.map(({ id }) => id);
  for (const list of lists) {
    const first = await list(null);
    const second = await list(first.next_before!);
    const third = await list(second.next_before!);
    expect([first, second, third].flatMap(idsOf)).toEqual(ids);
    // A null cursor is the sign that nothing follows.
    expect(third.next_before).toBeNull();
  }
  // Other apps name the last post that they have read, and get all that follows.
  expect(idsOf(await social.userPosts(fay.token, whom, ids[1]))).toEqual(ids.slice(2));
  // The first page ends with ids[1]. That post is then deleted, yet the cursor must still lead to
  // ids[2] and ids[3], without a gap or a repeat.
  const { next_before: place } = await lists[2]!(null);
  await social.deletePost(erna.token, ids[1]!);
  expect(idsOf(await lists[2]!(place!))).toEqual(ids.slice(2, 4));
});

test('a private account shows its posts to followers alone, wherever they stand', async () => {
  const dora = await server.newAccount('Dora');
  const { id } = await write(dora, 'For friends');
  // Has to come before the account turns private, as Bodil doesn't follow Dora and couldn't reach
  // the post afterwards.
  await social.repost(bodil.token, id, true);
  await social.setPrivacy(dora.token, true);

  expect(await social.userPosts(carl.token, { username: 'dora' })).toEqual({ posts: [], private: true });
  // Carl may see Bodil's reposts, but a repost must not open a private post to somebody its author
  // hasn't let in.
  expect(
    (await social.userReposts(carl.token, { username: 'bodil' })).posts.map((post) => post.id),
  ).not.toContain(id);
  // These give the same answer as a post that is still being processed, so it doesn't reveal that
  // the post exists.
  for (const call of [social.postGet, social.postView, social.postShare]) {
    await expect(call(carl.token, id)).rejects.toThrow(/any more/);
  }
  await expect(social.like(carl.token, id, true)).rejects.toThrow(/any more/);

  await social.follow(carl.token, { username: 'dora' }, true);
  // Following a private account is only a request until its owner accepts it.
  await social.followRespond(dora.token, { username: 'carl' }, true);
  expect(await social.userPosts(carl.token, { username: 'dora' })).toMatchObject({
    posts: [{ id }],
    private: false,
  });
});

test('a post is covered for whoever wants less than it shows', async () => {
  const { id } = await write(anna, 'Not for everyone');
  // Written straight into the database, as these tests have no recording that would be rated so.
  // Carl's setting at the start covers a post of 80; a setting of 100 lets it through.
  server.app.db.run('UPDATE voice_posts SET sensitivity = 80 WHERE id = ?', id);
  const isCovered = async (by: SessionReply) => (await social.postGet(by.token, id)).blurred;
  expect([await isCovered(anna), await isCovered(carl)]).toEqual([false, true]);
  await social.setSensitivity(carl.token, 100);
  expect(await isCovered(carl)).toBe(false);
});

test('what a blocked, suspended or deleted account shows leaves every screen, and returns with who is let in again', async () => {
  const rude = await server.newAccount('Rude');
  await social.follow(rude.token, { username: 'carl' }, true);
  const [theirs, other] = [await write(rude, 'Insults'), await write(carl, 'Calm')];
  for (const { id } of [theirs, other]) await social.postGet(bodil.token, id);
  // Both numbers as Bodil sees them: the comments on Carl's post and Carl's followers. Rude
  // supplies one of each.
  const countsOf = async () => [
    (await social.postGet(bodil.token, other.id)).comments,
    ((await social.profile(bodil.token, { username: 'carl' })) as Profile).followers,
  ];
  /** What bodil hears. The counts follow a second later. */
  const after = async (happens: () => unknown) => {
    // Listens afresh for each step, so the result holds only what this step caused. The counts
    // come last, so once they are there the final poll returns the full list.
    const heard = await listen(bodil, theirs.id, other.id);
    await happens();
    const isCounted = async () => (await heard()).some(({ type }) => type === 'post_stats');
    await vi.waitFor(async () => expect(await isCounted()).toBe(true), 15_000);
    return heard();
  };
  const counted = (counts: object) => ({ type: 'post_stats', items: [{ id: other.id, ...counts }] });

  // Each act waits until its count has been told. Otherwise a late count could slip into the
  // events of a later step.
  for (const act of [
    () => social.postComment(rude.token, other.id, 'More insults'),
    () => social.like(rude.token, other.id, true),
    () => social.postShare(rude.token, other.id),
  ]) {
    await after(act);
  }
  expect(await countsOf()).toEqual([1, 1]);
  // Bodil's block changes the count for Bodil alone: 0 while it lasts, then 1 again. Carl, the
  // author, is told 1 both times.
  for (const [isBlocked, comments] of [
    [true, 0],
    [false, 1],
  ] as const) {
    const author = await listen(carl, other.id);
    const heard = await after(() => social.blockUser(bodil.token, { username: 'rude' }, isBlocked));
    expect(heard).toEqual([counted({ comments })]);
    expect(await author()).toEqual([counted({ comments: 1 })]);
  }
  // Suspension hides the post and the comment from everyone, and the follower too. Likes and
  // shares aren't in the event, so they stay as they were.
  expect(await after(() => suspend(server.app, rude.user.user_id, 'Insults'))).toEqual([
    { type: 'post_removed', id: theirs.id },
    counted({ comments: 0 }),
  ]);
  expect(await countsOf()).toEqual([0, 0]);
  expect(await after(() => unsuspend(server.app, rude.user.user_id))).toEqual([
    { type: 'post_returned', id: theirs.id },
    counted({ comments: 1 }),
  ]);
  expect(await countsOf()).toEqual([1, 1]);
  // Deletion goes further than suspension: the like and the share are taken out of the counts as
  // well.
  expect(await after(() => deleteAccount(server.app, rude.user.user_id))).toEqual([
    { type: 'post_removed', id: theirs.id },
    counted({ likes: 0, shares: 0, comments: 0 }),
  ]);
});
