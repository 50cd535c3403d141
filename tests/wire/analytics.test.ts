import sharp from 'sharp';
import { beforeAll, expect, test } from 'vitest';
import type { SessionReply } from '#/contract/auth';
import type { FeedEvent } from '#/contract/voice';
import { uploadMedia } from '#/media';
import { social } from '#/social';
import { addWatch } from '../../server/posts/marks';
import { voicePostRow } from '../../server/posts/view';
import { withServer } from './server';
import './xhr';

const server = withServer();
let author: SessionReply;
let bodil: SessionReply;
let carl: SessionReply;

beforeAll(async () => {
  author = await server.newAccount('Author');
  [bodil, carl] = [await server.newAccount('Bodil'), await server.newAccount('Carl')];
  await social.follow(bodil.token, { username: 'author' }, true);
  await social.updateProfile(bodil.token, { gender: 'female' });
});

async function write(caption: string, age = 0): Promise<string> {
  const { id } = await social.createPost(author.token, { caption });
  // A recording of 20 seconds.
  server.app.db.run(
    'UPDATE voice_posts SET duration_s = 20, created_at = created_at - ? WHERE id = ?',
    age,
    id,
  );
  return id;
}
const event = (post_id: string, listen_fraction: number, more: Partial<FeedEvent> = {}): FeedEvent => ({
  post_id,
  listen_fraction,
  dwell_s: 20,
  replays: 0,
  actions: [],
  position: 0,
  ...more,
});

test('a post counts what others did with it, by the rules of the page', async () => {
  const [before, post] = [await write('Before'), await write('Count')];
  await social.feedEvents(bodil.token, [event(before, 1)], 'sid', null, 'home');
  await social.feedEvents(
    bodil.token,
    [event(post, 1, { replays: 1, actions: ['profile_tap'] })],
    'sid',
    null,
    'home',
  );
  await social.feedEvents(carl.token, [event(post, 0.5, { actions: ['follow'] })], 'sid', null, 'foryou');
  await social.feedEvents(carl.token, [event(post, 0.1)], 'sid', null, 'foryou');
  await social.feedEvents(author.token, [event(post, 1)], 'sid', null, 'home');
  for (const by of [author, bodil]) {
    await social.like(by.token, post, true);
    await social.postComment(by.token, post, 'Hm');
    await social.postShare(by.token, post);
  }

  const record = await social.postAnalytics(author.token, post);
  expect(record).toMatchObject({ kind: 'voice', media_kind: 'voice', caption: 'Count', duration_s: 20 });
  expect(record.overview).toMatchObject({
    views: 2,
    impressions: 3,
    swiped_away: 1,
    unique_viewers: 2,
    rewatches: 1,
    watch_time_s: 52,
    avg_view_s: 25,
    avg_pct_viewed: 1.25,
    likes: 1,
    comments: 1,
    shares: 1,
    saves: 0,
    follows: 1,
    profile_visits: 1,
    reposts: 0,
  });
  expect(record.timeline.hourly_first_48h.slice(0, 2)).toEqual([2, 0]);
  expect(record.timeline.watch_s).toEqual([52]);
  expect(record.realtime.hourly_48h).toHaveLength(48);
  // A new minute may have begun since.
  const [earlier = 0, latest = 0] = record.realtime.minutely_60m.slice(-2);
  expect(earlier + latest).toBe(2);
  expect(record.reach).toMatchObject({ shares_dm: 0, shares_external: 1 });
  expect(record.reach.sources).toEqual([
    { key: 'home', label: 'Home feed', pct: 0.5, views: 1, watch_s: 40 },
    { key: 'foryou', label: 'For You', pct: 0.5, views: 1, watch_s: 10 },
  ]);
  expect(record.engagement).toMatchObject({ finished_rate: 1 / 3, stayed_past_3s: 2 / 3, like_rate: 0.5 });
  expect(record.engagement.retention?.filter((_, at) => at % 5 === 0)).toEqual([
    1,
    2 / 3,
    2 / 3,
    1 / 3,
    1 / 3,
  ]);
  expect(record.audience).toMatchObject({
    followers: 1,
    non_followers: 1,
    watch_s_followers: 40,
    new: 1,
    returning: 1,
    gender: [{ label: 'Women', pct: 1 }],
  });
  expect(record.audience.active_utc.flat().reduce((sum, count) => sum + count)).toBeGreaterThanOrEqual(2);

  await expect(social.postAnalytics(bodil.token, post)).rejects.toThrow(
    'You can only see analytics of your own posts',
  );
});

test('a post nobody heard has every group that the page reads', async () => {
  const record = await social.postAnalytics(author.token, await write('Silence'));
  expect(record).toMatchObject({
    overview: { views: 0, avg_view_s: null },
    reach: { sources: [] },
    engagement: { retention: [], biggest_drop: null, like_rate: null },
    audience: { age: [], gender: [] },
  });
  expect(record.audience.active_utc.map((day) => day.length)).toEqual(new Array(7).fill(24));
});

async function showPicture(): Promise<string> {
  const picture = await sharp({ create: { width: 8, height: 8, channels: 3, background: 'teal' } })
    .png()
    .toBuffer();
  const uri = URL.createObjectURL(new Blob([new Uint8Array(picture)]));
  const { media_id } = await uploadMedia(author.token, { uri, type: 'image', mimeType: 'image/png' });
  return (await social.createVisualPost(author.token, { media_kind: 'image', media_ref: media_id })).id;
}

test('a photo counts by how long it was looked at', async () => {
  const id = await showPicture();
  const look = { post_id: id, event_type: 'view', source: 'tag' } as const;
  await social.visualFeedEvents(bodil.token, [{ ...look, dwell_ms: 4000, watch_ms: 4000 }]);
  await social.visualFeedEvents(carl.token, [
    { ...look, dwell_ms: 500, watch_ms: 500 },
    { post_id: id, event_type: 'profile' },
  ]);

  const { overview, ...record } = await social.visualAnalytics(author.token, id);
  expect(record).toMatchObject({
    kind: 'moment',
    media_kind: 'image',
    engagement: { retention: null, stayed_past_3s: 0.5 },
    reach: { sources: [{ label: 'Hashtags', views: 1, watch_s: 4 }] },
  });
  expect(overview).toMatchObject({
    views: 1,
    swiped_away: 1,
    avg_view_s: 4,
    avg_pct_viewed: null,
    profile_visits: 1,
  });
  expect(overview).not.toHaveProperty('reposts');
  const post = await social.visualGet(bodil.token, id);
  expect(post).toMatchObject({ views: 1 });
  await expect(social.visualAnalytics(bodil.token, id)).rejects.toThrow(/your own posts/);
});

test('who lets a Moment run again and again for hours is one of its viewers', async () => {
  const post_id = await showPicture();
  await social.visualFeedEvents(bodil.token, [{ post_id, event_type: 'replay', watch_fraction: 1 }]);
  server.app.db.run('UPDATE post_watches SET created_at = created_at - 7200 WHERE post_id = ?', post_id);
  await social.visualFeedEvents(bodil.token, [{ post_id, event_type: 'view', dwell_ms: 7_200_000 }]);
  const { overview } = await social.visualAnalytics(author.token, post_id);
  expect(overview).toMatchObject({ views: 1, unique_viewers: 1 });
});

test('who lets a voice run all night, or a Moment for days, is counted with all that was reported along', async () => {
  const [voice, other, moment] = [await write('Lullaby'), await write('Before it'), await showPicture()];
  await social.feedEvents(bodil.token, [event(other, 1), event(voice, 1, { replays: 5_000 })], 'sid');
  const dwell_ms = 3 * 86_400_000;
  await social.visualFeedEvents(bodil.token, [{ post_id: moment, event_type: 'view', dwell_ms }]);
  const records = [
    await social.postAnalytics(author.token, voice),
    await social.postAnalytics(author.token, other),
    await social.visualAnalytics(author.token, moment),
  ];
  expect(records.map(({ overview }) => overview.views)).toEqual([1, 1, 1]);
});

test('a post is compared in its first hours, once there are three', async () => {
  server.app.db.run('DELETE FROM voice_posts');
  const day = 86_400;
  const [best, middle] = [await write('Best', 3 * day), await write('Middle', 2 * day)];
  const hear = (post: string, times: number, hours: number) => {
    for (let time = 0; time < times; time += 1) {
      const row = voicePostRow(server.app, post)!;
      const watch = { kind: 'voice', post_id: post, author_id: row.author_id, source: 'home' } as const;
      const play = { is_view: true, watch_s: 20, fraction: 1, replays: 0 };
      addWatch(
        server.app,
        { ...watch, ...play, viewer_id: bodil.user.user_id },
        row.created_at + hours * 3600,
      );
    }
  };
  hear(best, 5, 1);
  hear(middle, 2, 1);
  hear(middle, 9, 30);
  expect((await social.postAnalytics(author.token, middle)).typical).toBeNull();
  await write('Worst', 2 * day);
  expect((await social.postAnalytics(author.token, middle)).typical).toEqual({
    rank: 2,
    out_of: 3,
    window_h: 24,
    views: 2,
    median_views: 2,
  });
});
