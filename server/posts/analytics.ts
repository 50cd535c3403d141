import type {
  AnalyticsComparison,
  AnalyticsEngagement,
  AnalyticsOverview,
  AnalyticsReach,
  PostAnalytics,
} from '#/contract/analytics';
import * as check from '../check';
import type { Core, Family } from '../core';
import { now } from '../ids';
import { momentRecord } from '../moments/view';
import { refuse } from '../refusal';
import { audienceOf } from './audience';
import { biggestDrop, gathered, median, retentionOf } from './series';
import type { PostKind } from './stats';
import { STEPS, SUM_STEPS, sumsOf, type Sums } from './sums';
import { voicePostRecord } from './view';

/** What the record says of the post itself. */
type Post = Pick<
  PostAnalytics,
  'kind' | 'media_kind' | 'media_id' | 'poster_id' | 'caption' | 'created_at' | 'duration_s'
>;

/** By name, such as "like": how often others did it on each day since publishing. */
type Doings = Map<string, Map<number, number>>;

const SOURCES = new Map([
  ['home', 'Home feed'],
  ['foryou', 'For You'],
  ['custom', 'Custom feeds'],
  ['profile', 'Profiles'],
  ['tag', 'Hashtags'],
  ['dm', 'Chats'],
]);
const HOUR = 3600;
const DAY = 86_400;
const RECENT_POSTS = 10;
const COMPARED_LEAST = 3;
const COMPARED_HOURS = 24;

/** How a post is doing, for its author alone. What was watched is added up as it happens, see `sums.ts`. */
export const analytics: Family = {
  steps: SUM_STEPS,
  routes(core) {
    core.route('/posts/analytics', ({ me, body }) => recordFor(core, me.id, 'voice', body.post_id));
    core.route('/visual/analytics', ({ me, body }) => recordFor(core, me.id, 'moment', body.post_id));
  },
};

function recordFor(core: Core, me: string, kind: PostKind, value: unknown): PostAnalytics {
  const id = check.id(value, 'The post');
  const found = core.content.of(kind)?.find(id);
  if (found && found.author_id !== me) refuse(403, 'You can only see analytics of your own posts');
  const post = found && postOf(core, me, kind, id);
  return post ? analyticsOf(core, me, id, post) : refuse(404, "That post isn't there any more");
}

function analyticsOf(core: Core, author: string, id: string, post: Post): PostAnalytics {
  const { kind, created_at: published } = post;
  const time = now();
  const sums = sumsOf(core.db, kind, id);
  const doings = doingsWith(core, author, id, post);
  const overview = overviewOf(post, sums, doings);
  const age = Math.max(0, time - published);
  const hours = Math.floor(age / HOUR) + 1;
  const days = Math.floor(age / DAY) + 1;
  const daily = (...names: string[]) =>
    Array.from({ length: days }, (_, day) =>
      names.reduce((sum, name) => sum + (doings.get(name)?.get(day) ?? 0), 0),
    );
  return {
    ...post,
    generated_at: time,
    overview,
    typical: comparisonOf(core, author, id, post, time),
    timeline: {
      hourly_first_48h: sums.series('hour', 0, 48),
      views: gathered(sums.series('hour', 0, hours), 24),
      watch_s: gathered(sums.series('hour', 0, hours, 'watch_s'), 24),
      likes: daily('like'),
      comments: daily('comment'),
      shares: daily('share_dm', 'share_external'),
      saves: daily('save'),
      follows: daily('follow'),
    },
    realtime: {
      // The last hour and the last minute are the running ones.
      hourly_48h: sums.series('hour', hours - 48, 48),
      minutely_60m: sums.series('minute', Math.floor(time / 60) - 59, 60),
    },
    reach: reachOf(sums, doings, overview),
    engagement: engagementOf(post, sums, overview),
    audience: audienceOf(core.db, kind, id, sums),
  };
}

function postOf(core: Core, author: string, kind: PostKind, id: string): Post | null {
  if (kind === 'voice') {
    const record = voicePostRecord(core, author, id);
    if (!record) return null;
    const { media_id, caption, created_at, duration_s } = record;
    return { kind, media_kind: 'voice', media_id, caption, created_at, duration_s };
  }
  const record = momentRecord(core, author, id);
  if (!record) return null;
  const { media_kind, media_id, poster_id, caption, created_at, duration_s } = record;
  return { kind, media_kind, media_id, poster_id, caption, created_at, duration_s };
}

/** What others did with the post besides watching it; its author's own doings are left out. */
function doingsWith({ db }: Core, author: string, id: string, { kind, created_at: published }: Post): Doings {
  const day = `max(0, CAST((created_at - :published) / ${DAY} AS INTEGER))`;
  const rows = db.all<{ name: string; day: number; count: number }>(
    `SELECT mark AS name, ${day} AS day, count(*) AS count FROM post_marks
       WHERE kind = :kind AND post_id = :id AND account_id <> :author GROUP BY 1, 2
     UNION ALL SELECT act, ${day}, count(*) FROM post_acts
       WHERE kind = :kind AND post_id = :id AND account_id IS NOT :author GROUP BY 1, 2
     UNION ALL SELECT 'comment', ${day}, count(*) FROM comments
       WHERE kind = :kind AND post_id = :id AND author_id <> :author GROUP BY 1, 2`,
    { kind, id, author, published },
  );
  const doings: Doings = new Map();
  for (const row of rows) {
    const days = doings.get(row.name) ?? new Map<number, number>();
    doings.set(row.name, days.set(row.day, row.count));
  }
  return doings;
}

const countOf = (doings: Doings, name: string) =>
  [...(doings.get(name)?.values() ?? [])].reduce((sum, count) => sum + count, 0);

function overviewOf(post: Post, sums: Sums, doings: Doings): AnalyticsOverview {
  const total = (name: string) => sums.of('total', name);
  const views = total('views');
  const average = views.count > 0 ? views.watch_s / views.count : null;
  return {
    views: views.count,
    watch_time_s: total('watches').watch_s,
    avg_view_s: average,
    avg_pct_viewed: average !== null && post.duration_s ? average / post.duration_s : null,
    unique_viewers: total('viewers').count,
    likes: countOf(doings, 'like'),
    comments: countOf(doings, 'comment'),
    shares: countOf(doings, 'share_dm') + countOf(doings, 'share_external'),
    saves: countOf(doings, 'save'),
    follows: countOf(doings, 'follow'),
    profile_visits: countOf(doings, 'profile'),
    ...(post.kind === 'voice' && { reposts: countOf(doings, 'repost') }),
    rewatches: total('replays').count,
    impressions: total('watches').count,
    swiped_away: total('watches').count - views.count,
  };
}

function reachOf(sums: Sums, doings: Doings, { views, unique_viewers }: AnalyticsOverview): AnalyticsReach {
  const bySource = new Map<string, { views: number; watch_s: number }>();
  for (const [source, { count, watch_s }] of sums.group('source')) {
    const key = SOURCES.has(source) ? source : 'other';
    const known = bySource.get(key) ?? { views: 0, watch_s: 0 };
    bySource.set(key, { views: known.views + count, watch_s: known.watch_s + watch_s });
  }
  return {
    unique_viewers,
    sources: [...bySource]
      .map(([key, theirs]) => ({
        key,
        label: SOURCES.get(key) ?? 'Elsewhere',
        pct: theirs.views / views,
        ...theirs,
      }))
      .sort((one, other) => other.views - one.views || other.watch_s - one.watch_s),
    shares_dm: countOf(doings, 'share_dm'),
    shares_external: countOf(doings, 'share_external'),
  };
}

function engagementOf(post: Post, sums: Sums, overview: AnalyticsOverview): AnalyticsEngagement {
  const plays = sums.of('total', 'plays').count;
  const share = (name: string) => (plays > 0 ? sums.of('total', name).count / plays : null);
  const rate = (count: number) => (overview.views > 0 ? count / overview.views : null);
  const isPlayed = post.media_kind !== 'image';
  const retention = isPlayed ? retentionOf(sums.series('reached', 0, STEPS + 1)) : [];
  return {
    retention: isPlayed ? retention : null,
    stayed_past_3s: share('stayed'),
    finished_rate: isPlayed ? share('finished') : null,
    biggest_drop: biggestDrop(retention, post.duration_s ?? 0),
    like_rate: rate(overview.likes),
    comment_rate: rate(overview.comments),
    share_rate: rate(overview.shares),
    save_rate: rate(overview.saves),
    follow_rate: rate(overview.follows),
  };
}

/** Sets the post beside its author's newest ones, by their views in the same time after publishing. */
function comparisonOf(
  core: Core,
  author: string,
  id: string,
  { kind, created_at }: Post,
  time: number,
): AnalyticsComparison | null {
  const window = Math.min(time - created_at, COMPARED_HOURS * HOUR);
  if (window < 60) return null;
  const newest = core.content.of(kind)?.ofAuthor(author, RECENT_POSTS) ?? [];
  const others = newest
    .filter((other) => other.id !== id)
    .map((other) => ({ id: other.id, created_at: postOf(core, author, kind, other.id)?.created_at ?? time }))
    .filter((other) => time - other.created_at >= window);
  if (others.length + 1 < COMPARED_LEAST) return null;

  const views = viewsWithin(core, kind, id, created_at, window);
  const theirs = others.map((other) => viewsWithin(core, kind, other.id, other.created_at, window));
  return {
    rank: 1 + theirs.filter((count) => count > views).length,
    out_of: others.length + 1,
    window_h: window / HOUR,
    views,
    median_views: Math.round(median([views, ...theirs])),
  };
}

/** Whole hours come from the sums; only what is left is counted. */
function viewsWithin({ db }: Core, kind: PostKind, id: string, published: number, window: number): number {
  const hours = Math.floor(window / HOUR);
  const row = db.get<{ n: number }>(
    `SELECT (SELECT total(count) FROM post_sums
        WHERE kind = :kind AND post_id = :id AND what = 'hour' AND key < :hours)
      + (SELECT count(*) FROM post_watches WHERE kind = :kind AND post_id = :id AND is_view = 1
          AND created_at >= :from AND created_at < :until) AS n`,
    { kind, id, hours, from: published + hours * HOUR, until: published + window },
  );
  return row?.n ?? 0;
}
