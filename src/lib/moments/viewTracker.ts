import type { MomentFeedEvent, MomentPost } from '#/contract/moments';
import { onActivity } from '#/platform/appState';
import { social } from '#/social';
import { awakeTime } from '../awakeTime';
import { lastReports } from '../lastReports';
import { pause } from '../pause';

/** At least half of a card is in sight. */
export const VISUAL_VIEWABILITY = { itemVisiblePercentThreshold: 50, minimumViewTime: 0 };

type Source = NonNullable<MomentFeedEvent['source']>;

/** Tells the server which Moments somebody looked at, and how much of each video. One's own never count. */
export interface VisualFeedTracker {
  onViewableItemsChanged: (report: {
    changed: readonly { item?: MomentPost | null; isViewable: boolean }[];
  }) => void;
  /** Fraction, position and length in seconds. */
  progress: (id: string, fraction: number, time?: number | null, duration?: number | null) => void;
  done: (id: string) => void;
  setSource: (source: Source) => void;
  /** While the list is hidden or covered no visit begins, and those under way rest. */
  setShown: (shown: boolean) => void;
  act: (post: MomentPost | null | undefined, event: 'profile' | 'follow') => void;
  /** Sends what is there; nobody waits for it long. */
  send: () => Promise<void>;
  /** Ends all visits and begins anew, as for a list that is loaded afresh. */
  reset: () => Promise<void>;
  dispose: () => void;
}

/** Its times are those of the tracker's own clock. */
interface Visit {
  isVideo: boolean;
  /** null: it is off the screen. */
  since: number | null;
  dwell: number;
  watched: number;
  furthest: number;
  lastFraction: number;
  lastTime: number | null;
  done: boolean;
  /** When its last view was noted. */
  reportedAt: number | null;
}

const FLUSH_MS = 15_000;
const EARLY_FLUSH = 3;
const BATCH = 50;
const PATIENCE_MS = 1_500;
const AGAIN_AFTER_MS = 10_000;
const AGAIN_LASTS_MS = { video: 3_000, photo: 1_500 };
const LONGEST_STEP_S = 2.5;

export function createVisualFeedTracker(
  getToken: () => string | null | undefined,
  source: Source = 'foryou',
): VisualFeedTracker {
  const visits = new Map<string, Visit>();
  const inSight = new Map<string, MomentPost>();
  let queue: MomentFeedEvent[] = [];
  let sending = false;
  let sent = Promise.resolve();
  let disposed = false;
  /** Since when the list is hidden; null while it is on show. */
  let hiddenAt: number | null = null;

  let lastLook = Date.now();
  let awake = 0;
  /** In ms. Stands still while the phone or the computer sleeps, and is never set back. */
  function clock(): number {
    const look = Date.now();
    awake += awakeTime(lastLook, look, FLUSH_MS);
    lastLook = look;
    return awake;
  }

  const flushing = setInterval(() => {
    clock();
    void flush();
  }, FLUSH_MS);
  const stopWatching = onActivity((now) => {
    if (now === 'active') {
      inSight.forEach(open);
      return;
    }
    report();
  });
  const stopLast = lastReports.on(report);

  function report(): void {
    [...visits.keys()].forEach(close);
    void flush();
  }

  function open({ id, mine, media_kind }: MomentPost): void {
    if (mine || hiddenAt !== null) return;
    const visit = visits.get(id) ?? newVisit(media_kind === 'video');
    visits.set(id, visit);
    visit.since ??= clock();
  }

  function close(id: string): void {
    const visit = visits.get(id);
    if (!visit || visit.since === null) return;
    const now = hiddenAt ?? clock();
    const { isVideo, reportedAt } = visit;
    const dwell = visit.dwell + now - visit.since;
    const isWorthMore = dwell >= AGAIN_LASTS_MS[isVideo ? 'video' : 'photo'];
    const isNews = reportedAt === null || (isWorthMore && now - reportedAt >= AGAIN_AFTER_MS);
    if (isNews) {
      const watched = isVideo
        ? { watch_fraction: watchedPart(visit), watch_ms: Math.round(visit.watched) }
        : { watch_ms: Math.round(dwell) };
      queue.push({ post_id: id, event_type: 'view', source, dwell_ms: Math.round(dwell), ...watched });
    }
    visits.set(id, { ...newVisit(isVideo), reportedAt: isNews ? now : reportedAt });
    if (queue.length >= EARLY_FLUSH) void flush();
  }

  function flush(): Promise<void> {
    const token = getToken();
    if (!sending && queue.length > 0 && token) {
      sending = true;
      sent = deliver(token);
    }
    return sent;
  }

  async function deliver(token: string): Promise<void> {
    while (queue.length > 0) {
      const events = queue.slice(0, BATCH);
      queue = queue.slice(BATCH);
      // A lost report isn't worth another try.
      await social.visualFeedEvents(token, events).catch(() => undefined);
    }
    sending = false;
  }

  const send = () => Promise.race([flush(), pause(PATIENCE_MS)]).then(() => undefined);

  return {
    onViewableItemsChanged({ changed }) {
      if (disposed) return;
      for (const { item, isViewable } of changed) {
        if (!item) continue;
        if (isViewable) {
          inSight.set(item.id, item);
          open(item);
        } else {
          inSight.delete(item.id);
          close(item.id);
        }
      }
    },
    progress(id, fraction, time, duration) {
      const visit = visits.get(id);
      if (!visit || visit.since === null) return;
      if (time !== null && time !== undefined) {
        visit.watched += 1000 * stepOf(visit.lastTime, time, duration ?? 0);
        visit.lastTime = time;
      }
      const wasThrough = visit.done || visit.lastFraction >= 0.9;
      if (wasThrough && fraction < 0.3 && visit.lastFraction - fraction > 0.5) {
        queue.push({ post_id: id, event_type: 'replay', watch_fraction: 1 });
        visit.done = true;
      }
      visit.lastFraction = fraction;
      visit.furthest = Math.max(visit.furthest, fraction);
    },
    done(id) {
      const visit = visits.get(id);
      if (!visit || visit.since === null) return;
      visit.done = true;
      visit.lastFraction = 1;
    },
    setSource(next) {
      source = next;
    },
    setShown(shown) {
      if (!shown) {
        hiddenAt ??= clock();
        return;
      }
      if (hiddenAt === null) return;
      const away = clock() - hiddenAt;
      hiddenAt = null;
      for (const visit of visits.values()) if (visit.since !== null) visit.since += away;
      inSight.forEach(open);
    },
    act(post, event_type) {
      if (!post || post.mine) return;
      const visit = visits.get(post.id);
      const hasPlayed = visit?.isVideo && visit.since !== null && watchedPart(visit) > 0;
      queue.push({
        post_id: post.id,
        event_type,
        source,
        ...(hasPlayed && { watch_fraction: watchedPart(visit) }),
      });
      void flush();
    },
    send,
    reset() {
      [...visits.keys()].forEach(close);
      const over = send();
      visits.clear();
      inSight.forEach(open);
      return over;
    },
    dispose() {
      report();
      disposed = true;
      clearInterval(flushing);
      stopWatching();
      stopLast();
    },
  };
}

function newVisit(isVideo: boolean): Visit {
  return {
    isVideo,
    since: null,
    dwell: 0,
    watched: 0,
    furthest: 0,
    lastFraction: 0,
    lastTime: null,
    done: false,
    reportedAt: null,
  };
}

const watchedPart = ({ done, furthest }: Visit) => (done ? 1 : Math.round(furthest * 100) / 100);

/** Seconds played since the last report. A jump is none, the way from the end to the start is one. */
function stepOf(last: number | null, time: number, duration: number): number {
  if (last === null) return 0;
  const isLoop = time < last && last > 0.8 * duration && time < 0.3 * duration;
  const step = isLoop ? duration - last + time : time - last;
  return step > 0 && step < LONGEST_STEP_S ? step : 0;
}
