import { spawnSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import type { SessionReply } from '#/contract/auth';
import type { MomentPost } from '#/contract/moments';
import type { MomentEdit, StoredPiece } from '#/contract/overlays';
import { mediaUrl, refreshMediaKey, uploadMedia } from '#/media';
import { social } from '#/social';
import { hasFfmpeg, runFfmpeg } from '../../server/media/video';
import { createCutting } from '../../server/moments/cutting';
import { withServer } from './server';
import './xhr';

vi.mock('../../server/media/video', { spy: true });
const server = withServer();

async function people(name: string) {
  const [anna, bodil] = await Promise.all(['Anna', 'Bodil'].map((who) => server.newAccount(who + name)));
  return { anna, bodil } as Record<'anna' | 'bodil', SessionReply>;
}

async function upload(
  { token }: SessionReply,
  bytes: Buffer,
  type: 'image' | 'video' | 'audio',
): Promise<string> {
  const uri = URL.createObjectURL(new Blob([new Uint8Array(bytes)]));
  return (await uploadMedia(token, { uri, type })).media_id;
}

async function uploadPhoto(by: SessionReply): Promise<string> {
  const photo = sharp({ create: { width: 80, height: 100, channels: 3, background: '#a42' } });
  return upload(by, await photo.jpeg().toBuffer(), 'image');
}

async function share(by: SessionReply, caption = '', tags: string[] = []): Promise<MomentPost> {
  const media_ref = await uploadPhoto(by);
  return social.createVisualPost(by.token, { media_kind: 'image', media_ref, caption, tags });
}

const idsOf = ({ posts }: { posts: MomentPost[] }) => posts.map(({ id }) => id);

describe('sharing a photo', () => {
  test('keeps its tags, shape and edit, and once only when the reply got lost', async () => {
    const { anna, bodil } = await people('Photo');
    const media_ref = await uploadPhoto(anna);
    const edit: MomentEdit = { crop: null, overlays: [{ type: 'sticker', emoji: '🌊', x: 0 }] };
    const moment = {
      media_kind: 'image',
      media_ref,
      caption: 'The #Sea',
      tags: ['sea', 'Waves'],
      edit,
    } as const;
    const first = await social.createVisualPost(anna.token, { ...moment, tags: [...moment.tags] });
    const again = await social.createVisualPost(anna.token, { ...moment, tags: [...moment.tags] });

    expect(again.id).toBe(first.id);
    expect(first).toMatchObject({
      tags: ['sea', 'waves'],
      aspect: 0.8,
      edit,
      duration_s: 0,
      mine: true,
      audience: 'everyone',
    });
    expect(await social.visualGet(bodil.token, first.id)).toMatchObject({ mine: false, edit, likes: 0 });
  });

  test("refuses somebody else's upload, a long caption and a file of another kind", async () => {
    const { anna, bodil } = await people('Wrong');
    const mine = await share(anna);
    const create = (by: SessionReply, more: object) =>
      social.createVisualPost(by.token, { media_kind: 'image', media_ref: mine.media_id, ...more });
    await expect(create(bodil, {})).rejects.toThrow(/isn't there any more/);
    await expect(create(anna, { media_ref: 'x', caption: 'x'.repeat(401) })).rejects.toThrow();
    await expect(create(anna, { media_kind: 'video', media_ref: 'nothing' })).rejects.toThrow();
  });

  test('refuses an edit that would break the page of whoever sees it', async () => {
    const { anna } = await people('Odd');
    const media_ref = await uploadPhoto(anna);
    const odd = [
      { overlays: 'none' },
      { overlays: [null] },
      { overlays: [{ type: 'gif', url: 5 }] },
      // Every viewer's phone would call it.
      { overlays: [{ type: 'gif', url: 'http://tracker.example/a.gif' }] },
      { overlays: [{ type: 'text', text: { a: 1 } }] },
      { overlays: [{ type: 'sticker', emoji: '🌊', scale: 'large' }] },
      { overlays: [{ type: 'draw', strokes: [{ pts: [[1], 2] }] }] },
      { crop: { scale: 1, x: 0, y: 0, rotate: 'a bit' } },
    ] as unknown as MomentEdit[];
    for (const edit of odd) {
      const moment = { media_kind: 'image', media_ref, edit } as const;
      await expect(social.createVisualPost(anna.token, moment)).rejects.toThrow(/^The edit/);
    }
  });

  test('of a private account reaches followers only, in every list', async () => {
    const { anna, bodil } = await people('Quiet');
    await social.setPrivacy(anna.token, true);
    const moment = await share(anna, 'Only #forfriends');
    expect(moment).toMatchObject({ audience: 'followers' });
    await expect(social.visualGet(bodil.token, moment.id)).rejects.toThrow(/isn't there/);
    await expect(social.likeVisualPost(bodil.token, moment.id, true)).rejects.toThrow(/isn't there/);
    expect(idsOf(await social.visualUser(bodil.token, { username: 'annaquiet' }))).toEqual([]);
    expect(await social.visualTag(bodil.token, 'ForFriends')).toMatchObject({ tag: 'forfriends', count: 0 });
    expect(idsOf(await social.visualFeed(bodil.token, null, 50))).not.toContain(moment.id);

    await social.follow(bodil.token, { username: 'annaquiet' }, true);
    await social.followRespond(anna.token, { username: 'bodilquiet' }, true);
    expect(await social.visualTag(bodil.token, 'forfriends')).toMatchObject({ count: 1 });
    expect(idsOf(await social.visualUser(bodil.token, { username: 'annaquiet' }))).toEqual([moment.id]);
  });
});

describe('a cut video', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kivo-clip-'));
  afterAll(() => rmSync(folder, { recursive: true, force: true }));
  let clip: Buffer;
  beforeAll(() => {
    if (!hasFfmpeg()) return;
    const file = join(folder, 'clip.mp4');
    const sources = ['-f', 'lavfi', '-i', 'testsrc=s=160x90:r=25:d=4', '-f', 'lavfi', '-i', 'sine=d=4'];
    spawnSync('ffmpeg', [...sources, '-pix_fmt', 'yuv420p', file]);
    clip = readFileSync(file);
  });

  const look = (id: string) => {
    const { stderr } = spawnSync('ffmpeg', ['-i', server.app.media.path({ id })], { encoding: 'utf8' });
    const seconds = Number(/Duration: 00:00:([\d.]+)/.exec(stderr)?.[1]);
    return { seconds, hasSound: /Audio:/.test(stderr) };
  };

  test.each<[string, NonNullable<MomentEdit['video']>, number, boolean]>([
    [
      'plays its pieces in order, at their speed',
      {
        segments: [
          [2, 3],
          [0, 2, 0.5, 2],
        ],
      },
      2,
      true,
    ],
    ['loses its sound and keeps its length', { segments: [[0, 3600]], mute: true }, 4, false],
    ['may end after the video does', { segments: [[1, 9, 1, 0.5]] }, 6, true],
  ])('%s', async (name, video, length, hasSound) => {
    if (!hasFfmpeg()) return void console.warn('Not tested without ffmpeg: a cut video', name);
    const by = await server.newAccount(`Cutter${length}`);
    await refreshMediaKey(by.token, by.user.user_id);
    const media_ref = await upload(by, clip, 'video');
    // Slowed down, a video may last longer than any may that is shared whole.
    const moment = { media_kind: 'video', media_ref, duration_s: 1300, edit: { video } } as const;
    const create = () => social.createVisualPost(by.token, moment);
    let post = await create();
    // A busy machine answers before the video is cut; who asks again waits on.
    while (post.media_id === media_ref) post = await create();

    expect(post).toMatchObject({ duration_s: length, play_id: post.media_id, edit: { video } });
    expect(post.aspect).toBeCloseTo(16 / 9, 1);
    expect((await fetch(mediaUrl(post.poster_id!))).headers.get('content-type')).toBe('image/jpeg');
    const made = look(post.media_id);
    expect(made.hasSound).toBe(hasSound);
    expect(Math.abs(made.seconds - length)).toBeLessThan(0.15);
    expect(readdirSync(join(server.app.settings.data, 'uploads'))).toEqual([]);

    await social.deleteVisualPost(by.token, post.id);
    for (const id of [media_ref, post.media_id, post.poster_id!])
      expect(server.app.media.byId(id)).toBeUndefined();
  });

  test('that is taken back while the server cuts it leaves nothing', async () => {
    if (!hasFfmpeg()) return void console.warn('Not tested without ffmpeg: a cut that is taken back');
    const by = await server.newAccount('Regret');
    const media_ref = await upload(by, clip, 'video');
    const edit = { video: { segments: [[0, 1]] as StoredPiece[] } };
    const sent = social.createVisualPost(by.token, { media_kind: 'video', media_ref, edit, client_id: 'c1' });
    const isOver = Promise.allSettled([sent]);
    await vi.waitFor(async () => expect((await social.postSent(by.token, 'c1')).sent).not.toBeNull(), 15_000);
    await social.takeBack(by.token, 'c1');
    await isOver;
    const left = 'SELECT count(*) AS count FROM media WHERE owner_id = ?';
    await vi.waitFor(() => expect(server.app.db.get(left, by.user.user_id)).toEqual({ count: 0 }), 15_000);
    expect((await social.visualUser(by.token, { username: 'regret' })).posts).toEqual([]);
  });

  test('that holds nothing is not posted, and can be tried again', async () => {
    if (!hasFfmpeg()) return void console.warn('Not tested without ffmpeg: an empty cut');
    const by = await server.newAccount('Empty');
    const media_ref = await upload(by, clip, 'video');
    const create = (...segments: StoredPiece[]) =>
      social.createVisualPost(by.token, { media_kind: 'video', media_ref, edit: { video: { segments } } });
    await expect(create([10, 20])).rejects.toThrow(/couldn't be cut/);
    // Hundreds of steps back would take the memory of everybody else.
    await expect(create(...Array<StoredPiece>(12).fill([1, 2]))).rejects.toThrow(/can't be read/);
    expect(idsOf(await social.visualUser(by.token, { username: 'empty' }))).toEqual([]);
    expect(await create([3, 20])).toMatchObject({ duration_s: 1 });
  });

  test('that fills the disk at the next start gives way, its author is told, and the server goes on', async () => {
    const by = await server.newAccount('Brim');
    const { id } = await share(by);
    const { db, settings } = server.app;
    const edit = JSON.stringify({ video: { segments: [[0, 1]] } });
    db.run('UPDATE moments SET ready_at = NULL, edit = ? WHERE id = ?', edit, id);
    vi.mocked(runFfmpeg).mockImplementation(async (args) => {
      const to = args.at(-1)!;
      if (to === '-') return '';
      writeFileSync(to, 'half a video');
      throw new Error('No space left on device');
    });
    const { write } = db;
    const full = vi.spyOn(db, 'write').mockImplementation((work) => {
      if (readdirSync(join(settings.data, 'uploads')).length > 0) throw new Error('database or disk is full');
      return write(work);
    });
    const told = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    createCutting(server.app);
    const notices = "SELECT text FROM notifications WHERE account_id = ? AND kind = 'removed'";
    await vi.waitFor(() => expect(db.all(notices, by.user.user_id)).toHaveLength(1), 15_000);
    expect(idsOf(await social.visualUser(by.token, { username: 'brim' }))).toEqual([]);
    [vi.mocked(runFfmpeg), full, told].forEach((mock) => mock.mockRestore());
  });

  test('is refused by a server without ffmpeg, which takes it whole', async () => {
    vi.mocked(hasFfmpeg).mockReturnValue(false);
    const by = await server.newAccount('Whole');
    const film = readFileSync('server/demo/pictures/sea.mp4');
    const media_ref = await upload(by, film, 'video');
    const create = (edit?: MomentEdit) =>
      social.createVisualPost(by.token, { media_kind: 'video', media_ref, duration_s: 4, edit });
    await expect(create({ video: { segments: [[1, 2]] } })).rejects.toThrow(
      "This server can't cut videos. Share it whole.",
    );
    expect(await create()).toMatchObject({ play_id: media_ref });
    vi.mocked(hasFfmpeg).mockRestore();
  });
});

describe('feeds', () => {
  test('go on behind what the phone has, and show watched Moments last but always', async () => {
    const { anna, bodil } = await people('Feed');
    const old = await share(anna, 'one');
    const fresh = await share(anna, 'two');
    const unwanted = await share(anna, 'three');
    const mine = [old.id, fresh.id, unwanted.id];
    const all = async () =>
      idsOf(await social.visualFeed(bodil.token, null, 50)).filter((id) => mine.includes(id));
    expect(await all()).toEqual([unwanted.id, fresh.id, old.id]);

    const event = {
      post_id: fresh.id,
      event_type: 'view',
      source: 'foryou',
      dwell_ms: 4000,
      watch_ms: 4000,
    } as const;
    await social.visualFeedEvents(bodil.token, [event]);
    await social.visualFeedEvents(anna.token, [event]);
    await social.visualFeedback(bodil.token, unwanted.id, false);
    expect(await all()).toEqual([old.id, fresh.id]);
    expect((await social.visualGet(bodil.token, fresh.id)).views).toBe(1);

    const first = await social.visualFeed(bodil.token, null, 1);
    expect(first).toMatchObject({ has_more: true, next_before: null });
    const rest = await social.visualFeed(bodil.token, null, 50, idsOf(first));
    expect(rest.has_more).toBe(false);
    expect(idsOf(rest)).not.toContain(first.posts[0]!.id);
  });

  test('of topics hold what fits them, ten at most', async () => {
    const { anna, bodil } = await people('Topics');
    const cricket = await share(anna, 'A last over of #cricket');
    await share(anna, 'Mango season', ['food']);
    const feed = await social.createVisualFeed(bodil.token, 'Games', ['sports']);
    expect(idsOf(await social.visualFeedPosts(bodil.token, feed.id))).toEqual([cricket.id]);
    expect(await social.updateVisualFeed(bodil.token, feed.id, { name: 'Play' })).toEqual({
      ...feed,
      name: 'Play',
    });
    await expect(social.visualFeedPosts(anna.token, feed.id)).rejects.toThrow(/isn't there/);
    await expect(social.createVisualFeed(bodil.token, 'x'.repeat(25), ['sports'])).rejects.toThrow(
      /too long/,
    );
    for (let more = 1; more < 10; more++)
      await social.createVisualFeed(bodil.token, `Feed ${more}`, ['food']);
    await expect(social.createVisualFeed(bodil.token, 'One more', ['food'])).rejects.toThrow(/up to 10/);
    await social.deleteVisualFeed(bodil.token, feed.id);
    expect((await social.visualFeeds(bodil.token)).feeds).toHaveLength(9);
  });

  test('of topics learn from what is watched there, and the feed of everything from the rest', async () => {
    const { anna, bodil } = await people('Taste');
    const { id: post_id } = await share(anna, 'Another #cricket over');
    const { id } = await social.createVisualFeed(bodil.token, 'Games', ['sports']);
    const learned = () => {
      const sql =
        "SELECT feed_id FROM moment_tastes WHERE account_id = ? AND topic = 'sports' ORDER BY feed_id";
      return server.app.db.all<{ feed_id: string }>(sql, bodil.user.user_id).map((row) => row.feed_id);
    };
    const view = { post_id, event_type: 'view', dwell_ms: 4000, watch_ms: 4000 } as const;
    await social.visualFeedEvents(bodil.token, [{ ...view, source: 'custom' }]);
    expect(learned()).toEqual([id]);
    await social.visualFeedEvents(bodil.token, [{ ...view, source: 'foryou' }]);
    expect(learned()).toEqual(['', id]);
  });

  test('of a hashtag come in pages without a gap', async () => {
    const { anna, bodil } = await people('Tagged');
    const shared: string[] = [];
    for (let each = 0; each < 14; each++) shared.unshift((await share(anna, '#pagingtest')).id);
    const first = await social.visualTag(bodil.token, '#PagingTest');
    const second = await social.visualTag(bodil.token, 'pagingtest', first.next_before);
    expect([first.count, second.next_before]).toEqual([14, null]);
    expect([...idsOf(first), ...idsOf(second)]).toEqual(shared);
  });
});

test('a deleted Moment takes the recordings that lay over it along, unless something else plays them', async () => {
  const { anna, bodil } = await people('Voices');
  const record = (by: SessionReply) => upload(by, Buffer.from('ID3 a recording'), 'audio');
  const [spoken, intro, posted, elsewhere] = [
    await record(anna),
    await record(anna),
    await record(anna),
    await record(bodil),
  ];
  const lay = async (...voices: string[]) =>
    social.createVisualPost(anna.token, {
      media_kind: 'image',
      media_ref: await uploadPhoto(anna),
      edit: { overlays: voices.map((media_id) => ({ type: 'voice', media_id, duration_s: 1 })) },
    });
  const first = await lay(spoken, intro, posted, elsewhere);
  const second = await lay(spoken);
  await social.updateProfile(anna.token, { intro_ref: intro, intro_dur: 1 });
  await social.createPost(anna.token, { caption: 'Hear this', audio_ref: posted, duration_s: 1 });
  const left = () => [spoken, intro, posted, elsewhere].map((id) => server.app.media.byId(id) !== undefined);

  await social.deleteVisualPost(anna.token, first.id);
  expect(left()).toEqual([true, true, true, true]);
  await social.deleteVisualPost(anna.token, second.id);
  expect(left()).toEqual([false, true, true, true]);
});

test('Moments with long drawings come fewer at a time, all of them whole', async () => {
  const { anna, bodil } = await people('Draws');
  const drawn = (points: number): MomentEdit => ({
    overlays: [
      {
        type: 'draw',
        strokes: [
          { pts: Array<[number, number]>(points).fill([0.25, 0.125]), color: '#fff', width: 6, brush: 'pen' },
        ],
      },
    ],
  });
  const tag = 'longdrawings';
  const media_ref = await uploadPhoto(anna);
  const post = { media_kind: 'image', media_ref, caption: `#${tag}` } as const;
  const tooLong = social.createVisualPost(anna.token, { ...post, edit: drawn(40_000) });
  await expect(tooLong).rejects.toThrow('The edit is too long');
  const ids = [(await social.createVisualPost(anna.token, { ...post, edit: drawn(25_000) })).id];
  while (ids.length < 5) ids.unshift((await share(anna, `#${tag}`)).id);
  // As they could be before.
  const old = JSON.stringify(drawn(70_000));
  server.app.db.run('UPDATE moments SET edit = ? WHERE id IN (?, ?)', old, ids[0]!, ids[1]!);

  const shown: MomentPost[] = [];
  for (let before: string | null = null; shown.length < ids.length;) {
    const page: { posts: MomentPost[]; next_before: string | null } = await social.visualTag(
      bodil.token,
      tag,
      before,
    );
    expect(JSON.stringify(page).length).toBeLessThan(1_500_000);
    shown.push(...page.posts);
    before = page.next_before;
    expect(before === null).toBe(shown.length === ids.length);
  }
  expect(shown.map(({ id }) => id)).toEqual(ids);
  expect(shown[1]!.edit).toEqual(JSON.parse(old));

  const first = await social.visualFeed(bodil.token, null, 50, []);
  const rest = await social.visualFeed(bodil.token, null, 50, idsOf(first));
  expect(first.has_more).toBe(true);
  // A profile's tiles have to fill the screen.
  const tiles = await social.visualUser(bodil.token, anna.user);
  expect([idsOf(tiles), tiles.next_before]).toEqual([ids, null]);
  expect([...idsOf(first), ...idsOf(rest)]).toEqual(expect.arrayContaining(ids));
});

test('a phone that was away hears how what it shows stands now, and nothing of who blocked its user', async () => {
  const { anna, bodil } = await people('Away');
  const carl = await server.newAccount('CarlAway');
  const [kept, deleted, hidden] = [await share(anna), await share(anna), await share(carl)];
  await social.likeVisualPost(bodil.token, kept.id, true);
  await social.deleteVisualPost(anna.token, deleted.id);
  await social.blockUser(carl.token, bodil.user, true);
  const shown = {
    posts: [kept.id, deleted.id, hidden.id],
    people: [anna.user.user_id, carl.user.user_id],
  };
  const { events } = await social.missedEvents(bodil.token, shown);
  expect(events).toMatchObject([
    { type: 'post_removed', id: deleted.id },
    { type: 'post_removed', id: hidden.id },
    { type: 'post_mark', id: kept.id, liked: true, saved: false },
    { type: 'post_stats', items: [{ id: kept.id, likes: 1, comments: 0 }] },
    { type: 'person', user: { user_id: anna.user.user_id } },
    { type: 'tie', user_id: anna.user.user_id, following: false },
  ]);
});

test('a like and a save are set, not flipped, told once, and gone with the Moment', async () => {
  const { anna, bodil } = await people('Like');
  const { id, media_id } = await share(anna);
  await social.likeVisualPost(bodil.token, id, true);
  expect(await social.likeVisualPost(bodil.token, id, true)).toEqual({ liked: true, likes: 1 });
  expect(await social.saveVisualPost(bodil.token, id, true)).toEqual({ saved: true });
  await social.visualShare(bodil.token, id);
  expect(await social.visualGet(bodil.token, id)).toMatchObject({ liked: true, saved: true, shares: 1 });
  expect(idsOf(await social.savedVisualPosts(bodil.token))).toEqual([id]);
  expect((await social.notifications(anna.token)).notifications).toMatchObject([
    { kind: 'visual_like', target: 'moment', post_id: id },
  ]);

  await expect(social.deleteVisualPost(bodil.token, id)).rejects.toThrow(/your own/);
  await social.deleteVisualPost(anna.token, id);
  await social.deleteVisualPost(anna.token, id);
  expect(idsOf(await social.savedVisualPosts(bodil.token))).toEqual([]);
  expect((await social.notifications(anna.token)).notifications).toEqual([]);
  expect(server.app.media.byId(media_id)).toBeUndefined();
});
