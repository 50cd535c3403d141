import { type PostView, toPostView } from '#/api/postView';
import type { VoicePage } from '#/contract/voice';
import { preloadUri, stopActivePlayback } from '#/lib/voice/audio';
import { askedNow } from '#/lib/asked';
import { pause } from '#/lib/pause';
import { notePosts } from '#/lib/posts/marks';
import { getSnap, putSnap, snapsLoaded } from '#/lib/snaps';
import { createStore, type Store } from '#/lib/store';
import { mediaUrl } from '#/media';
import { social } from '#/social';
import { createFeedTracker, type FeedbackKind, type FeedTracker } from '#/lib/posts/feedTracker';

export const FOR_YOU = 'foryou';

export interface ReelState {
  /** `FOR_YOU`, or the id of one of the user's own feeds. */
  feed: string;
  /** null while the first page loads. */
  posts: PostView[] | null;
  /** The page on show. */
  page: number;
  /** Where scrolling last came to rest. */
  settled: number;
  /** The server may have more. */
  more: boolean;
  /** Another one builds the list anew, from its top. */
  listKey: number;
  /** How many pages the one on show has moved up since posts before it have left the list. */
  movedUp: number;
  refreshing: boolean;
}

/** What the reel plays: the server ranks what lies ahead again after every swipe. */
export interface ReelQueue {
  state: Store<ReelState>;
  tracker: FeedTracker;
  getToken: () => string;
  /** Of a session, new at each sign-in. */
  start: (token: string) => Promise<void>;
  /** The first page. `resume`: what was kept at the last visit shows until it is there. */
  load: (resume?: boolean) => Promise<void>;
  refresh: () => Promise<void>;
  /** The feed that is on already starts again from its top. */
  choose: (feed: string) => Promise<void>;
  showPage: (page: number) => void;
  settle: () => void;
  /** While the list moves, what lies ahead isn't changed. */
  noteScroll: (dragging: boolean) => void;
  remove: (postId: string) => void;
  feedback: (postId: string, kind: FeedbackKind, sent: Promise<unknown>) => void;
  /** Asks the server once more after it had nothing left. */
  again: () => void;
  /** The user is back at the reel. */
  enter: () => void;
  warmAhead: () => void;
  dispose: () => void;
}

const SNAP = 'voice-queue';
const SNAP_POSTS = 7;
const SNAP_LASTS_MS = 3 * 3_600_000;
const FIRST_PAGE = 5;
const NEXT_PAGE = 4;
const MAX_EXCLUDED = 300;
const REQUEUE_MS = 250;
const REPORT_MS = 300;
const STALE_MS = 45_000;
const NEAR_END = 3;
const MORE_MS = 1_500;
const WARM_MS = [0, 80, 600];
const MOVING_MS = 220;
const HOLD_MS = 120;
const HOLDS = 12;

export function createReelQueue(): ReelQueue {
  let token = '';
  const getToken = () => token;
  const state = createStore<ReelState>({
    feed: FOR_YOU,
    posts: null,
    page: 0,
    settled: 0,
    more: true,
    listKey: 0,
    movedUp: 0,
    refreshing: false,
  });
  const feedId = () => (state.get().feed === FOR_YOU ? null : state.get().feed);
  const tracker = createFeedTracker(getToken, feedId, 'foryou');
  /** What the user sent away doesn't come back. */
  const gone = new Set<string>();
  /** The list comes from the last visit, and the server hasn't answered yet. */
  let resumed = false;
  /** A new ranking is dropped when another load has begun after it. */
  let generation = 0;
  let wanted = FOR_YOU;
  /** A refresh that another feed has taken the place of ends nothing. */
  let refreshes = 0;
  let loadingMore = false;
  let dragging = false;
  let scrolledAt = 0;
  let loadedAt = 0;
  let disposed = false;
  let requeueing: ReturnType<typeof setTimeout> | undefined;
  let nearEnd: ReturnType<typeof setInterval> | undefined;
  let warming: ReturnType<typeof setTimeout>[] = [];

  return {
    state,
    tracker,
    getToken,
    start(next) {
      token = next;
      return load(true);
    },
    load,
    refresh,
    async choose(feed) {
      if (disposed) return;
      wanted = feed;
      if (feed === state.get().feed) return refresh();
      stopActivePlayback();
      await atMost(REPORT_MS, tracker.flush(true));
      if (wanted !== feed || disposed) return;
      resumed = false;
      refreshes += 1;
      change({ feed, posts: null, more: true, refreshing: false, ...top() });
      await load();
    },
    showPage(page) {
      const { posts, page: before } = state.get();
      if (page === before || !posts || posts.length === 0) return;
      change({ page });
      scheduleRequeue();
    },
    settle: () => change({ settled: state.get().page }),
    noteScroll(drags) {
      dragging = drags;
      scrolledAt = Date.now();
    },
    remove,
    feedback(postId, kind, sent) {
      if (kind !== 'interested') remove(postId);
      clearTimeout(requeueing);
      void requeue(sent);
    },
    again() {
      change({ more: true });
      void refresh();
    },
    enter() {
      if (loadedAt > 0 && Date.now() - loadedAt > STALE_MS) void refresh();
    },
    warmAhead,
    dispose() {
      disposed = true;
      tracker.dispose();
      clearTimeout(requeueing);
      clearInterval(nearEnd);
      warming.forEach(clearTimeout);
    },
  };

  function change(next: Partial<ReelState>): void {
    const before = state.get();
    const after = { ...before, ...next };
    state.set(after);
    if (after.posts === before.posts && after.page === before.page) return;
    const { feed, posts, page } = after;
    if (feed === FOR_YOU && posts && posts.length > 0) {
      putSnap(getToken(), SNAP, posts.slice(page + 1, page + 1 + SNAP_POSTS));
    }
    warmAhead();
    watchEnd();
  }

  function top(): Pick<ReelState, 'page' | 'settled' | 'listKey' | 'movedUp'> {
    return { page: 0, settled: 0, listKey: state.get().listKey + 1, movedUp: 0 };
  }

  async function load(resume = false): Promise<void> {
    generation += 1;
    const { feed } = state.get();
    let answered = false;
    if (resume && feed === FOR_YOU) {
      void snapsLoaded().then(() => {
        if (answered || disposed || state.get().feed !== feed || state.get().posts) return;
        const kept = getSnap<PostView[]>(getToken(), SNAP, SNAP_LASTS_MS);
        if (!kept || kept.length === 0) return;
        resumed = true;
        change({ posts: kept });
      });
    }
    await atMost(REPORT_MS, tracker.flush(true));
    const reply = await ask(feed, null, FIRST_PAGE).catch(() => null);
    answered = true;
    if (disposed || state.get().feed !== feed) return;
    if (!reply) {
      if (!state.get().posts) change({ posts: [] });
      return;
    }
    const more = reply.more !== false;
    if (resumed) change({ posts: [...head(), ...unseen(reply, head())], more });
    else change({ posts: unseen(reply, []), more, ...top() });
    resumed = false;
    loadedAt = Date.now();
    tracker.reset(idsOf(state.get().posts ?? []));
  }

  async function refresh(): Promise<void> {
    if (state.get().refreshing) return;
    const { listKey, page } = state.get();
    const mine = ++refreshes;
    change({ refreshing: true });
    resumed = false;
    await load();
    if (mine !== refreshes) return;
    // A list that couldn't be renewed starts again from its top as well.
    change({ refreshing: false, ...(state.get().listKey === listKey && top()) });
    if (page !== 0) scheduleRequeue();
  }

  function scheduleRequeue(): void {
    clearTimeout(requeueing);
    requeueing = setTimeout(() => void requeue(), REQUEUE_MS);
  }

  async function requeue(after?: Promise<unknown>): Promise<void> {
    // Another feed may have been chosen right after a swipe: its first page comes first.
    if (!state.get().posts) return;
    generation += 1;
    const mine = generation;
    const { feed } = state.get();
    const current = () => !disposed && mine === generation && state.get().feed === feed;
    await Promise.all([tracker.flush(), after?.catch(() => undefined)]);
    if (!current()) return;
    const reply = await ask(feed, idsOf(head()), NEXT_PAGE, true).catch(() => null);
    if (!current() || !reply || reply.posts.length === 0) return;
    for (let holds = 0; holds < HOLDS && isMoving(); holds += 1) await pause(HOLD_MS);
    if (current()) change({ posts: [...head(), ...unseen(reply, head())], more: reply.more !== false });
  }

  /** What stays as it is: everything up to the page after the one on show. */
  function head(): PostView[] {
    const { posts, page } = state.get();
    return (posts ?? []).slice(0, page + 2);
  }

  function watchEnd(): void {
    clearInterval(nearEnd);
    const { posts, page } = state.get();
    if (!posts || page < posts.length - NEAR_END) return;
    void loadMore();
    nearEnd = setInterval(() => void loadMore(), MORE_MS);
  }

  async function loadMore(): Promise<void> {
    if (loadingMore || !state.get().more) return;
    loadingMore = true;
    const { feed } = state.get();
    try {
      await tracker.flush();
      const reply = await ask(feed, idsOf(state.get().posts ?? []), NEXT_PAGE);
      const { posts } = state.get();
      if (disposed || !posts || state.get().feed !== feed) return;
      const added = unseen(reply, posts);
      const more = reply.more !== false && reply.posts.length > 0;
      change(added.length > 0 ? { more, posts: [...posts, ...added] } : { more });
    } catch {
      // Tried again for as long as the end is near.
    } finally {
      loadingMore = false;
    }
  }

  async function ask(
    feed: string,
    shown: string[] | null,
    limit: number,
    ranksAgain = false,
  ): Promise<VoicePage> {
    const exclude = shown && [...gone, ...shown].slice(-MAX_EXCLUDED);
    const asked = askedNow();
    const reply = await (feed === FOR_YOU
      ? social.feed(getToken(), FOR_YOU, null, exclude, true, limit, ranksAgain)
      : social.feedPosts(getToken(), feed, exclude, limit));
    notePosts(reply.posts, asked);
    return reply;
  }

  function unseen(reply: VoicePage, shown: PostView[]): PostView[] {
    const known = new Set([...gone, ...idsOf(shown)]);
    return reply.posts.filter(({ id }) => !known.has(id)).map(toPostView);
  }

  /** The page on show stays the same post, also when one before it leaves. */
  function remove(postId: string): void {
    gone.add(postId);
    const { posts, page, settled, movedUp } = state.get();
    const at = posts?.findIndex(({ id }) => id === postId) ?? -1;
    if (!posts || at < 0) return;
    const rest = posts.filter(({ id }) => id !== postId);
    const after = (place: number) => Math.max(0, Math.min(at < place ? place - 1 : place, rest.length - 1));
    change({
      posts: rest,
      page: after(page),
      settled: after(settled),
      movedUp: movedUp + page - after(page),
    });
  }

  function warmAhead(): void {
    warming.forEach(clearTimeout);
    const { posts, page } = state.get();
    warming = WARM_MS.flatMap((delay, ahead) => {
      const mediaId = posts?.[page + ahead]?.mediaId;
      if (!mediaId) return [];
      const warm = () => preloadUri(mediaUrl(mediaId));
      if (delay > 0) return [setTimeout(warm, delay)];
      warm();
      return [];
    });
  }

  function isMoving(): boolean {
    return dragging || Date.now() - scrolledAt < MOVING_MS;
  }
}

const idsOf = (posts: PostView[]) => posts.map(({ id }) => id);
const atMost = (ms: number, work: Promise<unknown>) => Promise.race([work, pause(ms)]);
