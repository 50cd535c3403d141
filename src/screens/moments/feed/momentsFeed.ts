import type { MomentPost } from '#/contract/moments';
import { insist } from '#/lib/insist';
import { onMomentCut } from '#/lib/moments/cuts';
import { createVisualFeedTracker, type VisualFeedTracker } from '#/lib/moments/viewTracker';
import { FOR_YOU } from '#/lib/posts/customFeeds';
import { isOpenOnPost, onOpenOnPost, whenNothingIsOpen } from '#/lib/posts/openOnPost';
import { createPostList, type ListState, NO_POSTS } from '#/lib/posts/postList';
import { createStore, type Store } from '#/lib/store';
import { social } from '#/social';

export interface MomentsState extends ListState<MomentPost> {
  /** `FOR_YOU`, or the id of one of the user's own feeds. */
  feed: string;
}

/**
 * The Moments of one feed at a time. What lies below the furthest card that was seen is ranked again after each step.
 * Nothing moves beneath what is open on one of them: new ones wait until that has closed.
 */
export interface MomentsFeed {
  state: Store<MomentsState>;
  tracker: VisualFeedTracker;
  getToken: () => string;
  /** Begins with the token of a session, which is new at each sign-in. */
  start: (token: string) => Promise<unknown>;
  /** Settles when the answer shows. */
  load: () => Promise<void>;
  loadMore: () => Promise<void>;
  choose: (feed: string) => Promise<unknown>;
  /** The cards in sight, from the first to the last. */
  reach: (first: number, last: number) => void;
  remove: (id: string) => void;
  feedback: (post: MomentPost, interested: boolean) => void;
  reported: (id: string) => void;
  /** Settles when it shows. */
  addPosted: (post: MomentPost) => Promise<void>;
  dispose: () => void;
}

const SNAP = { name: 'moments', lastsMs: 6 * 3_600_000, length: 10 } as const;
const EXCLUDES = 400;
const RANKED = 6;
const RANK_MS = 300;
/** How many cards after the furthest one that was seen keep their places. */
const KEPT_AHEAD = 2;

export function createMomentsFeed(): MomentsFeed {
  let token = '';
  const getToken = () => token;
  const state = createStore<MomentsState>({ ...NO_POSTS, feed: FOR_YOU });
  const change = (next: Partial<MomentsState>) => state.set((held) => ({ ...held, ...next }));
  const feedId = () => (state.get().feed === FOR_YOU ? null : state.get().feed);
  const tracker = createVisualFeedTracker(getToken);
  let hasAnswered = false;
  let first = 0;
  let furthest = 0;
  let ranking: ReturnType<typeof setTimeout> | undefined;

  const list = createPostList<MomentPost, MomentsState>({
    state,
    token: getToken,
    feed: feedId,
    async ask({ kind, exclude }, mine) {
      const feed = feedId();
      const limit = kind === 'again' ? RANKED : undefined;
      const { posts, has_more, next_before } = await (feed === null
        ? social.visualFeed(mine, null, limit, exclude)
        : social.visualFeedPosts(mine, feed, exclude, limit));
      // A new ranking says nothing about the end of the feed.
      return { posts: posts ?? [], more: kind === 'again' || (has_more ?? Boolean(next_before)) };
    },
    async report(kind) {
      if (kind === 'first') await tracker.reset();
      if (kind === 'again') await tracker.send();
    },
    excludes: EXCLUDES,
    endsOnRepeats: true,
    keeps: () => furthest + 1 + KEPT_AHEAD,
    replaces() {
      if (isOpenOnPost()) return 'nothing';
      // Whoever has scrolled on in the list of the last visit keeps what they watch.
      return hasAnswered || first === 0 ? 'all' : 'ahead';
    },
    onFirst: () => void (hasAnswered = true),
    snap: SNAP,
  });
  const stops = [onMomentCut(list.update), onOpenOnPost(list.letIn)];

  function load(resume = false) {
    clearTimeout(ranking);
    furthest = 0;
    return list.load(resume);
  }

  function rankAgain(after?: Promise<unknown>): void {
    clearTimeout(ranking);
    void list.rankAgain(after);
  }

  return {
    state,
    tracker,
    getToken,
    start(next) {
      token = next;
      hasAnswered = false;
      return load(true);
    },
    async load() {
      await load();
      await whenNothingIsOpen();
    },
    loadMore: list.loadMore,
    choose(feed) {
      if (feed !== state.get().feed) change({ ...NO_POSTS, feed });
      return load();
    },
    reach(top, last) {
      first = top;
      if (last <= furthest) return;
      furthest = last;
      clearTimeout(ranking);
      ranking = setTimeout(() => rankAgain(), RANK_MS);
    },
    remove: list.remove,
    feedback(post, interested) {
      if (!interested) list.remove(post.id);
      const mine = token;
      rankAgain(insist(() => social.visualFeedback(mine, post.id, interested)));
    },
    reported(id) {
      list.remove(id);
      rankAgain();
    },
    async addPosted(post) {
      await whenNothingIsOpen();
      if (feedId() === null) list.addFirst(post);
    },
    dispose() {
      clearTimeout(ranking);
      stops.forEach((stop) => stop());
      list.dispose();
      tracker.dispose();
    },
  };
}
