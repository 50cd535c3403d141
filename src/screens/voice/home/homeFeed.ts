import type { PostView } from '#/api/postView';
import type { StoryTrayEntry } from '#/components/person/StoryRow';
import type { StoryGroup } from '#/contract/stories';
import { createFeedTracker, type FeedTracker } from '#/lib/posts/feedTracker';
import { createPostList, type ListState, NO_POSTS } from '#/lib/posts/postList';
import { createStore, type Store } from '#/lib/store';
import { prefetchStoryGroups } from '#/lib/stories/storyPrefetch';
import { social, toPostView } from '#/social';

export interface HomeFeedState extends ListState<PostView> {
  groups: StoryGroup[];
  /** Counts the full loads. */
  refreshKey: number;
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

const KEPT = 15;
const SUGGESTED_AFTER = 3;

/** The home list with its pages and stories, outside the drawing. */
export function createHomeFeed(): HomeFeed {
  const state = createStore<HomeFeedState>({ ...NO_POSTS, groups: [], refreshKey: 0 });
  const change = (changes: Partial<HomeFeedState>) => state.set((held) => ({ ...held, ...changes }));
  let token: string | null | undefined;
  const tracker = createFeedTracker(() => token, undefined, 'home');
  const list = createPostList<PostView, HomeFeedState>({
    state,
    token: () => token,
    async ask({ exclude }, mine) {
      const { posts, more } = await social.feed(mine, 'home', null, exclude, true);
      return { posts: posts.map(toPostView), more: more !== false };
    },
    report: (kind) => tracker.flush(kind === 'first'),
    onFirst: (posts) => tracker.reset(posts.map(({ id }) => id)),
    snap: { name: 'home', length: KEPT },
  });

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
      if (next !== token && token) {
        // What was heard goes out under the account that heard it.
        void tracker.flush(true);
        change({ ...NO_POSTS, groups: [] });
      }
      token = next;
      if (!next) return;
      await list.load(true);
      if (next !== token) return;
      void loadStories();
      state.set((held) => ({ ...held, refreshKey: held.refreshKey + 1 }));
    },
    loadMore: list.loadMore,
    remove: list.remove,
    dispose() {
      tracker.dispose();
      list.dispose();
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
    { username, name: name || 'You', mine: true, seen: false, ...face },
    ...others.map(({ author, seen }) => ({
      username: author.username,
      name: author.name || author.username || '?',
      mine: false,
      seen,
      avatarKind: author.avatar_kind,
      avatarRef: author.avatar_ref,
    })),
  ];
  return { own: own?.items.length ? own : null, others, entries };
}
