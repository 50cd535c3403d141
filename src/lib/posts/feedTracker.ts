import type { FeedAction, FeedEvent } from '#/contract/voice';
import { activity, onActivity } from '#/platform/appState';
import { social } from '#/social';
import { lastReports } from '../lastReports';

/** What somebody says of a post through its menu. */
export type FeedbackKind = 'interested' | 'not_interested' | 'report';

/** Watches one scrolling list of voice posts and reports how long each stood there and how much was heard. */
export interface FeedTracker {
  /** Where a row stands in the list's content. */
  setLayout: (id: string, y: number, h: number, index: number, mine: boolean) => void;
  onScroll: (event?: ScrollReport | null) => void;
  setViewport: (height: number) => void;
  /** While the list is hidden or covered nobody sees its posts. */
  setShown: (shown: boolean) => void;
  /** The playback position as a fraction of the length. */
  listen: (id: string, fraction: number) => void;
  act: (id: string, action: FeedAction) => void;
  /** Nothing is reported of the post's present stay. */
  skip: (id: string) => void;
  /** Sends what has left the screen; a final one also what still stands there. */
  flush: (final?: boolean) => Promise<void>;
  /** Starts over for a freshly loaded list. */
  reset: (keep: string[]) => void;
  dispose: () => void;
}

export interface ScrollReport {
  nativeEvent?: { contentOffset?: { y?: number }; layoutMeasurement?: { height?: number } };
}

interface Row {
  y: number;
  h: number;
  index: number;
  mine: boolean;
}

interface Stay {
  dwell: number;
  /** When the present stretch on screen began; null while it is off. */
  activeSince: number | null;
  listen: number;
  lastFraction: number | null;
  replays: number;
  actions: Set<FeedAction>;
  index: number;
  skip: boolean;
}

const ON_SCREEN = 0.5;
const MIN_DWELL_S = 0.4;
const FLUSH_MS = 15_000;
const EARLY_FLUSH = 3;
const MAX_EVENTS = 50;
const VIEW_S = 3;
const TICK_MS = 500;
const EVALUATE_MS = 60;
const SID_LASTS_MS = 45 * 60_000;
const HEARD = 0.9;
const REWIND = 0.3;

let sid = '';
let sidUsedAt = 0;

/** One listening id for all lists, renewed after 45 minutes without a report. */
export function currentSid(): string {
  const now = Date.now();
  if (!sid || now - sidUsedAt > SID_LASTS_MS) sid = Math.random().toString(36).slice(2) + now.toString(36);
  sidUsedAt = now;
  return sid;
}

export function createFeedTracker(
  getToken: () => string | null | undefined,
  getFeedId?: () => string | null | undefined,
  source?: string,
): FeedTracker {
  const rows = new Map<string, Row>();
  const stays = new Map<string, Stay>();
  /** Reported, or not to be: they stay out until the list is loaded afresh. */
  const done = new Set<string>();
  const views = new Map<string, { since: number; fired: boolean }>();
  let offset = 0;
  let viewport = 0;
  let shown = true;
  let pending: ReturnType<typeof setTimeout> | undefined;
  let disposed = false;
  let sending = false;

  /** A browser also opens a tab behind the one in front. */
  const isSeen = () => shown && activity() === 'active';

  const ticking = setInterval(() => {
    evaluate();
    countViews();
  }, TICK_MS);
  const flushing = setInterval(() => void flush(), FLUSH_MS);
  const stopWatching = onActivity((now) => {
    if (now !== 'active') void flush(true);
  });
  const stopLast = lastReports.on(() => void flush(true));

  return {
    setLayout(id, y, h, index, mine) {
      rows.set(id, { y, h, index, mine });
      schedule();
    },
    onScroll(event) {
      const report = event?.nativeEvent;
      if (!report) return;
      offset = report.contentOffset?.y ?? 0;
      viewport = report.layoutMeasurement?.height ?? viewport;
      schedule();
    },
    setViewport(height) {
      viewport = height;
      schedule();
    },
    setShown(next) {
      shown = next;
      schedule();
    },
    listen(id, fraction) {
      const stay = stays.get(id);
      if (!stay) return;
      if (stay.lastFraction !== null && stay.listen >= HEARD && fraction < stay.lastFraction - REWIND) {
        stay.replays += 1;
        reportView(id);
      }
      stay.lastFraction = fraction;
      stay.listen = Math.max(stay.listen, Math.min(1, fraction));
    },
    act(id, action) {
      const row = rows.get(id);
      if (!stays.has(id) && !done.has(id) && row && !row.mine) stays.set(id, newStay(row.index));
      stays.get(id)?.actions.add(action);
    },
    skip(id) {
      const stay = stays.get(id);
      if (stay) stay.skip = true;
      else done.add(id);
    },
    flush,
    reset(keep) {
      const kept = new Set(keep);
      for (const table of [rows, views]) for (const id of table.keys()) if (!kept.has(id)) table.delete(id);
      stays.clear();
      done.clear();
      schedule();
    },
    dispose() {
      // The last report goes out before anything is switched off.
      void flush(true);
      disposed = true;
      clearInterval(ticking);
      clearInterval(flushing);
      clearTimeout(pending);
      stopWatching();
      stopLast();
    },
  };

  function shareOf({ y, h }: Row): number {
    if (!isSeen()) return 0;
    return (Math.min(offset + viewport, y + h) - Math.max(offset, y)) / Math.min(h, viewport);
  }

  function evaluate(): void {
    if (disposed || viewport <= 0) return;
    const now = seconds();
    for (const [id, row] of rows) {
      if (row.mine || done.has(id) || row.h <= 0) continue;
      const stay = stays.get(id);
      if (shareOf(row) >= ON_SCREEN) {
        const present = stay ?? newStay(row.index);
        if (!stay) stays.set(id, present);
        present.index = row.index;
        present.activeSince ??= now;
      } else if (stay) close(stay, now);
    }
  }

  function countViews(): void {
    if (disposed || viewport <= 0) return;
    const now = seconds();
    for (const [id, row] of rows) {
      if (row.h <= 0) continue;
      if (shareOf(row) < ON_SCREEN) {
        // Whoever comes back to a list hasn't viewed the same post again.
        if (isSeen() || !views.get(id)?.fired) views.delete(id);
        continue;
      }
      const view = views.get(id) ?? { since: now, fired: false };
      views.set(id, view);
      if (view.fired || now - view.since < VIEW_S) continue;
      view.fired = true;
      reportView(id);
    }
  }

  /** All changes within the window share one look. */
  function schedule(): void {
    if (pending !== undefined || disposed) return;
    pending = setTimeout(() => {
      pending = undefined;
      evaluate();
      if (sending) return;
      const finished = [...stays.values()].filter(
        (stay) => stay.activeSince === null && !stay.skip && isWorthIt(stay),
      );
      if (finished.length >= EARLY_FLUSH) void flush();
    }, EVALUATE_MS);
  }

  function takeFinished(final: boolean): FeedEvent[] {
    const now = seconds();
    const events: FeedEvent[] = [];
    for (const [id, stay] of stays) {
      if (stay.activeSince !== null && !final) continue;
      close(stay, now);
      stays.delete(id);
      done.add(id);
      if (!stay.skip && isWorthIt(stay)) events.push(toEvent(id, stay));
    }
    return events.slice(0, MAX_EVENTS);
  }

  async function flush(final = false): Promise<void> {
    // What stands in a hidden list is on screen again when the list is: its stay goes on.
    if ((disposed || !shown) && !final) return;
    evaluate();
    const events = takeFinished(final);
    const token = getToken();
    if (events.length === 0 || !token) return;
    sending = true;
    try {
      await social.feedEvents(token, events, currentSid(), getFeedId?.() || null, source);
    } catch {
      // A lost report isn't worth another try.
    } finally {
      sending = false;
    }
  }

  function reportView(id: string): void {
    const token = getToken();
    if (token) social.postView(token, id).catch(() => undefined);
  }
}

function newStay(index: number): Stay {
  return {
    dwell: 0,
    activeSince: null,
    listen: 0,
    lastFraction: null,
    replays: 0,
    actions: new Set(),
    index,
    skip: false,
  };
}

function close(stay: Stay, now: number): void {
  if (stay.activeSince === null) return;
  stay.dwell += now - stay.activeSince;
  stay.activeSince = null;
}

function isWorthIt({ dwell, listen, actions }: Stay): boolean {
  return dwell >= MIN_DWELL_S || listen > 0 || actions.size > 0;
}

function toEvent(post_id: string, { dwell, listen, replays, actions, index }: Stay): FeedEvent {
  return {
    post_id,
    dwell_s: Math.round(dwell * 10) / 10,
    listen_fraction: Math.round(Math.min(1, listen) * 100) / 100,
    replays,
    actions: [...actions],
    position: index,
  };
}

function seconds(): number {
  return Date.now() / 1000;
}
