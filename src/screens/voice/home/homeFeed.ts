import type { PostView } from '#/api/postView';
import type { StoryTrayEntry } from '#/components/person/StoryRow';
import type { StoryGroup } from '#/contract/stories';
import { askedNow } from '#/lib/asked';
import { pause } from '#/lib/pause';
import { notePosts } from '#/lib/posts/marks';
import { getSnap, putSnap, snapsLoaded } from '#/lib/snaps';
import { createStore, type Store } from '#/lib/store';
import { prefetchStoryGroups } from '#/lib/stories/storyPrefetch';
import { social, toPostView } from '#/social';
import { createFeedTracker, type FeedTracker } from '#/lib/posts/feedTracker';

export interface HomeFeedState {
  /** null until something is there to show. */
  posts: PostView[] | null;
  ended: boolean;
  groups: StoryGroup[];
  /** Counts the full loads. */
  refreshKey: number;
  /** The account's first page hasn't come yet, and the last try to load it has failed. */
  missed: boolean;
}

export interface HomeFeed {
  state: Store<HomeFeedState>;
  tracker: FeedTracker;
  load: (token: string | null | undefined) => Promise<void>;
  loadMore: () => Promise<void>;
  loadStories: () => Promise<void>;
  /** The stories have changed, or the server is back: then a list that couldn't be loaded is loaded, too. */
  refresh: () => Promise<void>;
  remove: (id: string) => void;
  dispose: () => void;
}

export type HomeRow =
  { key: string; kind: 'post'; post: PostView; index: number } | { key: 'suggested'; kind: 'suggested' };

const SNAP = 'home';
const SNAP_LENGTH = 15;
const EXCLUDE_MOST = 300;
const FLUSH_WAIT_MS = 300;
const SUGGESTED_AFTER = 3;

/** The home list with its pages and stories, outside the drawing. */
export function createHomeFeed(): HomeFeed {
  const state = createStore<HomeFeedState>({
    posts: null,
    ended: false,
    groups: [],
    refreshKey: 0,
    missed: false,
  });
  const change = (changes: Partial<HomeFeedState>) => state.set((held) => ({ ...held, ...changes }));
  let token: string | null | undefined;
  let more = true;
  let loadingMore = false;
  let hasFirstPage = false;
  /** Every post that came since the last full load, also those that were taken out again. */
  let loaded: string[] = [];
  const tracker = createFeedTracker(() => token, undefined, 'home');

  async function loadStories() {
    const mine = token;
    if (!mine) return;
    const groups = await social.storyTray(mine).then(
      (reply) => reply.groups ?? [],
      () => [],
    );
    if (mine !== token) return;
    change({ groups });
    prefetchStoryGroups(groups);
  }

  const feed: HomeFeed = {
    state,
    tracker,
    loadStories,
    refresh: () => (state.get().missed ? feed.load(token) : loadStories()),
    async load(next) {
      // What was heard goes out under the account that heard it.
      const flushed = tracker.flush(true);
      if (next !== token && token) {
        change({ posts: null, groups: [], ended: false, missed: false });
        more = true;
        loadingMore = false;
        hasFirstPage = false;
      }
      token = next;
      const mine = next;
      if (!mine) return;
      let answered = false;
      void snapsLoaded().then(() => {
        const last = getSnap<PostView[]>(mine, SNAP);
        if (answered || mine !== token || !last?.length || state.get().posts) return;
        loaded = last.map(({ id }) => id);
        change({ posts: last });
      });
      await Promise.race([flushed, pause(FLUSH_WAIT_MS)]);
      const asked = askedNow();
      try {
        const reply = await social.feed(mine, 'home', null, null, true);
        answered = true;
        if (mine !== token) return;
        hasFirstPage = true;
        const posts = reply.posts.map(toPostView);
        more = reply.more !== false;
        loaded = posts.map(({ id }) => id);
        notePosts(posts, asked);
        change({ posts, ended: !more && posts.length > 0, missed: false });
        putSnap(mine, SNAP, posts.slice(0, SNAP_LENGTH));
        tracker.reset(loaded);
      } catch {
        answered = true;
        if (mine !== token) return;
        const posts = state.get().posts ?? [];
        change({ posts, ended: !more && posts.length > 0, missed: !hasFirstPage });
      }
      void loadStories();
      state.set((held) => ({ ...held, refreshKey: held.refreshKey + 1 }));
    },
    async loadMore() {
      const mine = token;
      if (loadingMore || !more || !mine || !state.get().posts) return;
      loadingMore = true;
      try {
        await tracker.flush();
        const asked = askedNow();
        const reply = await social.feed(mine, 'home', null, loaded.slice(-EXCLUDE_MOST), true);
        if (mine !== token) return;
        more = reply.more !== false && reply.posts.length > 0;
        const held = new Set(loaded);
        const posts = reply.posts.map(toPostView).filter(({ id }) => !held.has(id));
        notePosts(posts, asked);
        loaded = [...loaded, ...posts.map(({ id }) => id)];
        change({ posts: [...(state.get().posts ?? []), ...posts], ended: !more });
      } catch {
        // Asked again by the next scroll near the end.
      } finally {
        if (mine === token) loadingMore = false;
      }
    },
    remove(id) {
      const { posts } = state.get();
      if (posts?.some((post) => post.id === id)) change({ posts: posts.filter((post) => post.id !== id) });
    },
    dispose() {
      tracker.dispose();
      token = null;
    },
  };
  return feed;
}

/** The posts with one row of people among them. */
export function homeRows(posts: PostView[] | null): HomeRow[] {
  const rows: HomeRow[] = (posts ?? []).map((post, index) => ({
    key: post.id,
    kind: 'post',
    post,
    index,
  }));
  if (rows.length > 0)
    rows.splice(Math.min(SUGGESTED_AFTER, rows.length), 0, { key: 'suggested', kind: 'suggested' });
  return rows;
}

interface Me {
  name: string;
  username: string;
}

/** The own place first, then everybody else with a story. */
export function trayOf(
  groups: StoryGroup[],
  { name, username }: Me,
  face: Pick<StoryTrayEntry, 'avatarKind' | 'avatarRef'>,
) {
  const own = groups.find(({ author }) => author.username === username) ?? null;
  const others = groups.filter(({ author }) => author.username !== username);
  const entries: StoryTrayEntry[] = [
    { name: name || 'You', mine: true, seen: false, ...face },
    ...others.map(({ author, seen }) => ({
      name: author.name || author.username || '?',
      mine: false,
      seen,
      avatarKind: author.avatar_kind,
      avatarRef: author.avatar_ref,
    })),
  ];
  return { own: own?.items.length ? own : null, others, entries };
}
