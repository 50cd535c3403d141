import { type PostView, toPostView } from '#/api/postView';
import { preloadUri, stopActivePlayback } from '#/lib/voice/audio';
import { isWithin } from '#/lib/isWithin';
import { pause } from '#/lib/pause';
import { isOpenOnPost } from '#/lib/posts/openOnPost';
import { onVoicePublished } from '#/lib/posts/postEvents';
import { createPostList, type ListState, NO_POSTS } from '#/lib/posts/postList';
import { putSnap } from '#/lib/snaps';
import { createStore, type Store } from '#/lib/store';
import { mediaUrl } from '#/media';
import { social } from '#/social';
import { FOR_YOU } from '#/lib/posts/customFeeds';
import { createFeedTracker, type FeedbackKind, type FeedTracker } from '#/lib/posts/feedTracker';

export interface ReelState extends ListState<PostView> {
  /** `FOR_YOU`, or the id of one of the user's own feeds. */
  feed: string;
  /** The page on show. */
  page: number;
  /** Where scrolling last came to rest. */
  settled: number;
  /** A new key builds the list anew, from its top. */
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
  /** Begins with the token of a session, which is new at each sign-in. */
  start: (token: string) => Promise<unknown>;
  /** The first page again. */
  load: () => Promise<unknown>;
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
    ...NO_POSTS,
    feed: FOR_YOU,
    page: 0,
    settled: 0,
    listKey: 0,
    movedUp: 0,
    refreshing: false,
  });
  const change = (next: Partial<ReelState>) => state.set((held) => ({ ...held, ...next }));
  const feedId = () => (state.get().feed === FOR_YOU ? null : state.get().feed);
  const tracker = createFeedTracker(getToken, feedId, 'foryou');
  const list = createPostList<PostView, ReelState>({
    state,
    token: getToken,
    feed: feedId,
    async ask({ kind, exclude }, mine) {
      const feed = feedId();
      const limit = kind === 'first' ? FIRST_PAGE : NEXT_PAGE;
      const { posts, more } = await (feed === null
        ? social.feed(mine, FOR_YOU, null, exclude, true, limit, kind === 'again')
        : social.feedPosts(mine, feed, exclude, limit));
      return { posts: posts.map(toPostView), more: more !== false };
    },
    report: (kind) => tracker.flush(kind === 'first'),
    replaces() {
      // Until the server has answered once, the list of the last visit is on show.
      if (!renewal) return loadedAt === 0 ? 'ahead' : 'all';
      const goesOn = renewal.why === 'back' && state.get().page !== renewal.from;
      // What lies ahead is ranked anew after each swipe, also without this page.
      return goesOn || isOpenOnPost() ? 'nothing' : 'all';
    },
    onFirst(posts) {
      loadedAt = Date.now();
      tracker.reset(posts.map(({ id }) => id));
    },
    anew: top,
    // Up to the page after the one on show.
    keeps: () => state.get().page + 2,
    async still() {
      for (let holds = 0; holds < HOLDS && isMoving(); holds += 1) await pause(HOLD_MS);
    },
    snap: { name: SNAP, lastsMs: SNAP_LASTS_MS },
  });
  const stopPublished = onVoicePublished(() => void list.rankAgain());
  let wanted = FOR_YOU;
  /** A new list is on its way: the user has asked for it, or is only back at the old one and may go on `from` there. */
  let renewal: { why: 'asked' | 'back'; from: number } | null = null;
  let dragging = false;
  let scrolledAt = 0;
  let loadedAt = 0;
  let disposed = false;
  let requeueing: ReturnType<typeof setTimeout> | undefined;
  let nearEnd: ReturnType<typeof setInterval> | undefined;
  let warming: ReturnType<typeof setTimeout>[] = [];
  let { posts: followed, page: followedPage } = state.get();
  state.subscribe(follow);

  return {
    state,
    tracker,
    getToken,
    start(next) {
      token = next;
      return list.load(true);
    },
    load: () => list.load(),
    refresh: () => renew('asked'),
    async choose(feed) {
      if (disposed) return;
      wanted = feed;
      if (feed === state.get().feed) return renew('asked');
      stopActivePlayback();
      await Promise.race([tracker.flush(true), pause(REPORT_MS)]);
      if (wanted !== feed || disposed) return;
      renewal = null;
      change({ ...NO_POSTS, feed, refreshing: false, ...top() });
      await list.load();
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
      void list.rankAgain(sent);
    },
    again() {
      change({ more: true });
      void renew('asked');
    },
    enter() {
      if (loadedAt > 0 && !isWithin(STALE_MS, loadedAt)) void renew('back');
    },
    warmAhead,
    dispose() {
      disposed = true;
      stopPublished();
      list.dispose();
      tracker.dispose();
      clearTimeout(requeueing);
      clearInterval(nearEnd);
      warming.forEach(clearTimeout);
    },
  };

  /** Other posts, or another page on show: other voices lie ahead. */
  function follow(): void {
    const { feed, posts, page } = state.get();
    if (posts === followed && page === followedPage) return;
    followed = posts;
    followedPage = page;
    if (feed === FOR_YOU && posts && posts.length > 0) {
      putSnap(getToken(), SNAP, posts.slice(page + 1, page + 1 + SNAP_POSTS));
    }
    warmAhead();
    watchEnd();
  }

  function top(): Pick<ReelState, 'page' | 'settled' | 'listKey' | 'movedUp'> {
    return { page: 0, settled: 0, listKey: state.get().listKey + 1, movedUp: 0 };
  }

  async function renew(why: 'asked' | 'back'): Promise<void> {
    if (renewal) {
      if (why === 'asked') renewal.why = why;
      return;
    }
    const { page, listKey } = state.get();
    const mine = { why, from: page };
    renewal = mine;
    change({ refreshing: true });
    await list.load();
    if (renewal !== mine) return;
    renewal = null;
    // For those who asked, a list that couldn't be renewed starts again from its top as well.
    const startsAgain = mine.why === 'asked' && !isOpenOnPost() && state.get().listKey === listKey;
    change({ refreshing: false, ...(startsAgain && top()) });
    if (page !== 0) scheduleRequeue();
  }

  function scheduleRequeue(): void {
    clearTimeout(requeueing);
    requeueing = setTimeout(() => void list.rankAgain(), REQUEUE_MS);
  }

  function watchEnd(): void {
    clearInterval(nearEnd);
    const { posts, page } = state.get();
    if (disposed || !posts || page < posts.length - NEAR_END) return;
    void list.loadMore();
    nearEnd = setInterval(() => void list.loadMore(), MORE_MS);
  }

  /** The page on show stays the same post, also when one before it leaves. */
  function remove(postId: string): void {
    const { posts, page, settled, movedUp } = state.get();
    const at = posts?.findIndex(({ id }) => id === postId) ?? -1;
    if (posts && at >= 0) {
      const rest = posts.filter(({ id }) => id !== postId);
      const after = (place: number) => Math.max(0, Math.min(at < place ? place - 1 : place, rest.length - 1));
      change({
        posts: rest,
        page: after(page),
        settled: after(settled),
        movedUp: movedUp + page - after(page),
      });
    }
    list.remove(postId);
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
    return dragging || isWithin(MOVING_MS, scrolledAt);
  }
}
