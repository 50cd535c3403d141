import type {
  AnalyticsComparison,
  AnalyticsEngagement,
  AnalyticsOverview,
  AnalyticsReach,
  PostAnalytics,
} from '#/contract/analytics';
import type { Core } from '../core';
import { now } from '../ids';
import { momentRecord } from '../moments/view';
import { audienceOf } from './audience';
import type { Act, Mark } from './marks';
import { biggestDrop, daily, hourly, median, retentionOf, series, type Moment } from './series';
import type { PostKind } from './stats';
import { voicePostRecord } from './view';

/** What the record says of the post itself. */
type Post = Pick<
  PostAnalytics,
  'kind' | 'media_kind' | 'media_id' | 'poster_id' | 'caption' | 'created_at' | 'duration_s'
>;

interface WatchRow {
  viewer_id: string;
  source: string;
  is_view: number;
  watch_s: number;
  fraction: number;
  replays: number;
  created_at: number;
}

/** Everything that others did with the post; its author's own doings are left out. */
interface Doings {
  watches: WatchRow[];
  views: WatchRow[];
  marks: Record<'like' | 'save' | 'repost', Moment[]>;
  acts: Record<Act, Moment[]>;
  comments: Moment[];
}

const SOURCES = new Map([
  ['home', 'Home feed'],
  ['foryou', 'For You'],
  ['custom', 'Custom feeds'],
  ['profile', 'Profiles'],
  ['tag', 'Hashtags'],
  ['dm', 'Chats'],
]);
const RECENT_POSTS = 10;
const COMPARED_LEAST = 3;
const COMPARED_HOURS = 24;
const STAY_SECONDS = 3;
/** The last report of a play that ran to its end can lie a little before it. */
const FINISHED = 0.98;

export function analyticsOf(core: Core, author: string, kind: PostKind, id: string): PostAnalytics | null {
  const post = postOf(core, author, kind, id);
  if (!post) return null;
  const time = now();
  const doings = doingsWith(core, author, kind, id);
  const overview = overviewOf(post, doings);
  const viewed = doings.views.map((view): Moment => [view.created_at]);
  const { marks, acts, comments, views } = doings;
  const days = (happened: Moment[]) => daily(happened, post.created_at, time);
  return {
    ...post,
    generated_at: time,
    overview,
    typical: comparisonOf(core, author, kind, id, post, time),
    timeline: {
      hourly_first_48h: hourly(viewed, post.created_at, 48),
      views: days(viewed),
      watch_s: days(doings.watches.map((watch) => [watch.created_at, watch.watch_s])),
      likes: days(marks.like),
      comments: days(comments),
      shares: days([...acts.share_dm, ...acts.share_external]),
      saves: days(marks.save),
      follows: days(acts.follow),
    },
    realtime: {
      hourly_48h: hourly(viewed, time - 48 * 3600, 48),
      minutely_60m: series(viewed, time - 3600, 60, 60),
    },
    reach: reachOf(doings, overview),
    engagement: engagementOf(post, doings, overview),
    audience: audienceOf(core, author, id, views),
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

function doingsWith({ db }: Core, author: string, kind: PostKind, id: string): Doings {
  const watches = db.all<WatchRow>(
    `SELECT viewer_id, source, is_view, watch_s, fraction, replays, created_at
     FROM post_watches WHERE kind = ? AND post_id = ?`,
    kind,
    id,
  );
  const marks = db.all<{ mark: Mark; created_at: number }>(
    'SELECT mark, created_at FROM post_marks WHERE kind = ? AND post_id = ? AND account_id <> ?',
    kind,
    id,
    author,
  );
  const acts = db.all<{ act: Act; created_at: number }>(
    'SELECT act, created_at FROM post_acts WHERE kind = ? AND post_id = ? AND account_id IS NOT ?',
    kind,
    id,
    author,
  );
  const comments = db.all<{ created_at: number }>(
    'SELECT created_at FROM comments WHERE kind = ? AND post_id = ? AND author_id <> ?',
    kind,
    id,
    author,
  );
  const marked = (name: Mark) => marks.filter(({ mark }) => mark === name).map(toMoment);
  const acted = (name: Act) => acts.filter(({ act }) => act === name).map(toMoment);
  return {
    watches,
    views: watches.filter(({ is_view }) => is_view === 1),
    marks: { like: marked('like'), save: marked('save'), repost: marked('repost') },
    acts: {
      share_dm: acted('share_dm'),
      share_external: acted('share_external'),
      follow: acted('follow'),
      profile: acted('profile'),
    },
    comments: comments.map(toMoment),
  };
}

const toMoment = ({ created_at }: { created_at: number }): Moment => [created_at];
const total = (watches: WatchRow[], field: 'watch_s' | 'replays') =>
  watches.reduce((sum, watch) => sum + watch[field], 0);

function overviewOf(post: Post, { watches, views, marks, acts, comments }: Doings): AnalyticsOverview {
  const average = views.length > 0 ? total(views, 'watch_s') / views.length : null;
  return {
    views: views.length,
    watch_time_s: total(watches, 'watch_s'),
    avg_view_s: average,
    avg_pct_viewed: average !== null && post.duration_s ? average / post.duration_s : null,
    unique_viewers: new Set(views.map((view) => view.viewer_id)).size,
    likes: marks.like.length,
    comments: comments.length,
    shares: acts.share_dm.length + acts.share_external.length,
    saves: marks.save.length,
    follows: acts.follow.length,
    profile_visits: acts.profile.length,
    ...(post.kind === 'voice' && { reposts: marks.repost.length }),
    rewatches: total(watches, 'replays'),
    impressions: watches.length,
    swiped_away: watches.length - views.length,
  };
}

function reachOf({ views, acts }: Doings, { unique_viewers }: AnalyticsOverview): AnalyticsReach {
  const bySource = new Map<string, WatchRow[]>();
  for (const view of views) {
    const key = SOURCES.has(view.source) ? view.source : 'other';
    bySource.set(key, [...(bySource.get(key) ?? []), view]);
  }
  return {
    unique_viewers,
    sources: [...bySource]
      .map(([key, theirs]) => ({
        key,
        label: SOURCES.get(key) ?? 'Elsewhere',
        pct: theirs.length / views.length,
        views: theirs.length,
        watch_s: total(theirs, 'watch_s'),
      }))
      .sort((one, other) => other.views - one.views),
    shares_dm: acts.share_dm.length,
    shares_external: acts.share_external.length,
  };
}

function engagementOf(post: Post, { watches }: Doings, overview: AnalyticsOverview): AnalyticsEngagement {
  const plays = watches.filter((watch) => watch.watch_s > 0);
  const share = (chosen: WatchRow[]) => (plays.length > 0 ? chosen.length / plays.length : null);
  const rate = (count: number) => (overview.views > 0 ? count / overview.views : null);
  const isPlayed = post.media_kind !== 'image';
  const retention = isPlayed ? retentionOf(plays.map((play) => play.fraction)) : [];
  return {
    retention: isPlayed ? retention : null,
    stayed_past_3s: share(plays.filter((play) => play.watch_s >= STAY_SECONDS)),
    finished_rate: isPlayed ? share(plays.filter((play) => play.fraction >= FINISHED)) : null,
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
  kind: PostKind,
  id: string,
  post: Post,
  time: number,
): AnalyticsComparison | null {
  const window = Math.min(time - post.created_at, COMPARED_HOURS * 3600);
  if (window < 60) return null;
  const newest = core.content.of(kind)?.ofAuthor(author, RECENT_POSTS) ?? [];
  const others = newest
    .filter((other) => other.id !== id)
    .map((other) => ({ id: other.id, created_at: postOf(core, author, kind, other.id)?.created_at ?? time }))
    .filter((other) => time - other.created_at >= window);
  if (others.length + 1 < COMPARED_LEAST) return null;

  const viewsOf = (post_id: string, created_at: number) =>
    core.db.get<{ n: number }>(
      `SELECT count(*) AS n FROM post_watches
       WHERE kind = ? AND post_id = ? AND created_at < ? AND is_view = 1`,
      kind,
      post_id,
      created_at + window,
    )?.n ?? 0;
  const views = viewsOf(id, post.created_at);
  const theirs = others.map((other) => viewsOf(other.id, other.created_at));
  return {
    rank: 1 + theirs.filter((count) => count > views).length,
    out_of: others.length + 1,
    window_h: window / 3600,
    views,
    median_views: Math.round(median([views, ...theirs])),
  };
}
