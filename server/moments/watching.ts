import * as check from '../check';
import type { Core } from '../core';
import { now } from '../ids';
import { addAct, addWatch } from '../posts/marks';
import { postStats } from '../posts/stats';
import { REPLAY } from '../posts/sums';
import { LESSONS } from '../posts/taste';
import { learnFrom } from './ranking';
import { momentRow, type MomentRow } from './view';

const SOURCES = ['foryou', 'custom', 'tag', 'dm'] as const;
const TYPES = ['view', 'replay', 'profile', 'follow'] as const;
/** Whoever stays for less has swiped it away. */
const PHOTO_SECONDS = 0.8;
const VIDEO_SECONDS = 1.2;
const VIDEO_FRACTION = 0.15;
/** A page may be left open for days. */
const LONGEST_MS = 86_400_000;
/** A replay is told before the visit that it belongs to has ended. */
const VISIT_SECONDS = 3600;

type Event = ReturnType<typeof readEvent>;

/** What people watch: it is counted, ranks what they get next, and feeds the authors' analytics. */
export function serveWatching(core: Core): void {
  const { route, db, people } = core;

  route('/visual/feed/events', ({ me, body }) => {
    for (const event of check.list(body.events, 'The events', readEvent, { most: 50 })) {
      const row = momentRow(core, event.post_id);
      if (!row || row.author_id === me.id || !people.canSee(me.id, row.author_id)) continue;
      if (event.event_type === 'view') addView(me.id, row, event);
      else if (event.event_type === 'replay') addReplay(me.id, row);
      else addAct(core, 'moment', row.id, event.event_type, me.id);
      if (event.event_type === 'follow') learnFrom(core, me.id, row.id, LESSONS.like, placeOf(event));
    }
  });

  function addView(me: string, row: MomentRow, event: Event): void {
    const { source, dwell_s, watch_s, fraction } = event;
    const isVideo = row.media_kind === 'video';
    const isView = isVideo
      ? dwell_s >= VIDEO_SECONDS || fraction >= VIDEO_FRACTION
      : dwell_s >= PHOTO_SECONDS;
    const replays = takeReplays(me, row.id);
    addWatch(core, {
      kind: 'moment',
      post_id: row.id,
      author_id: row.author_id,
      viewer_id: me,
      source,
      replays,
      is_view: isView,
      fraction,
      watch_s: isVideo ? watch_s : dwell_s,
    });
    if (isView) {
      db.run('UPDATE moments SET views = views + 1 WHERE id = ?', row.id);
      postStats(core, 'moment', row.id, { views: row.views + 1 });
    }
    const interest = isVideo ? Math.max(fraction, 0.3) + replays : 0.5;
    learnFrom(core, me, row.id, isView ? LESSONS.heard * interest : LESSONS.skipped, placeOf(event));
  }

  /** Notes a replay in a row of its own, until the end of the visit takes that over. */
  function addReplay(me: string, row: MomentRow): void {
    addWatch(core, {
      kind: 'moment',
      post_id: row.id,
      author_id: row.author_id,
      viewer_id: me,
      source: REPLAY,
      is_view: false,
      watch_s: 0,
      fraction: 1,
      replays: 1,
    });
  }

  function takeReplays(me: string, id: string): number {
    return db.run(
      `DELETE FROM post_watches
       WHERE viewer_id = ? AND kind = 'moment' AND post_id = ? AND source = '${REPLAY}' AND created_at > ?`,
      me,
      id,
      now() - VISIT_SECONDS,
    );
  }
}

const placeOf = ({ source }: Event) => (source === 'custom' ? 'custom' : 'elsewhere');

function readEvent(value: unknown) {
  const event = check.record(value, 'The event', { most: 2000 });
  const seconds = (ms: unknown) =>
    Math.min(LONGEST_MS, check.optionalNumber(ms, 'The time', { least: 0 }) ?? 0) / 1000;
  return {
    post_id: check.id(event.post_id, 'The Moment'),
    event_type: check.oneOf(event.event_type, TYPES, 'The event'),
    source: SOURCES.find((source) => source === event.source) ?? 'other',
    dwell_s: seconds(event.dwell_ms),
    watch_s: seconds(event.watch_ms),
    fraction: check.optionalNumber(event.watch_fraction, 'What was watched', { least: 0, most: 1 }) ?? 0,
  };
}
