import type { PostView } from '#/api/postView';
import type { StoryTrayEntry } from '#/components/person/StoryRow';
import type { StoryGroup } from '#/contract/stories';
import type { UserSummary } from '#/contract/user';
import { withAge } from '#/lib/posts/age';
import { createFeedTracker, type FeedTracker } from '#/lib/posts/feedTracker';
import { createLoader } from '#/lib/serverBack';
import { onNewLook } from '#/lib/newLooks';
import { isOverlayOpen, onOverlays } from '#/lib/overlayCount';
import { isOpenOnPost, onOpenOnPost } from '#/lib/posts/openOnPost';
import { onVoicePublished } from '#/lib/posts/postEvents';
import { createPostList, type ListState, NO_POSTS } from '#/lib/posts/postList';
import { createStore, type Store } from '#/lib/store';
import { areStoriesShown, onStoriesGone, whenStoriesAreGone } from '#/lib/stories/onShow';
import { prefetchStoryGroups } from '#/lib/stories/storyPrefetch';
import { isSounding, onSilence } from '#/lib/voice/audio';
import { social, toPostView } from '#/social';

export interface HomeFeedState extends ListState<PostView> {
  groups: StoryGroup[];
  /** How many first pages have been loaded. */
  refreshKey: number;
}

export interface HomeFeed {
  state: Store<HomeFeedState>;
  tracker: FeedTracker;
  /** `asked`: the user wants the new list, and sees it also while a voice plays. */
  load: (token: string | null | undefined, asked?: boolean) => Promise<void>;
  loadMore: () => Promise<void>;
  loadStories: () => Promise<void>;
  setShown: (shown: boolean) => void;
  /** The list is shown again: its posts have grown older meanwhile. */
  renewAges: () => void;
  /** Whether the list is at its top. */
  noteTop: (atTop: boolean) => void;
  remove: (id: string) => void;
  dispose: () => void;
}

export type HomeRow =
  { key: string; kind: 'post'; post: PostView; index: number } | { key: 'suggested'; kind: 'suggested' };

const KEPT = 15;
const CALM_MS = 500;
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
    // The card of an open sheet would go, or that of the voice that plays, or what somebody reads further down.
    replaces: () => (isCovered() || (!isAsked && (!isAtTop || isHeard())) ? 'nothing' : 'all'),
    onFirst(posts) {
      tracker.reset(posts.map(({ id }) => id));
      published = published.filter(({ id }) => !posts.some((post) => post.id === id));
      state.set((held) => ({ ...held, refreshKey: held.refreshKey + 1 }));
      takeIn();
      feed.renewAges();
    },
    snap: { name: 'home', length: KEPT },
  });

  /** New voices of one's own. They wait while one reads further down or has something open: nothing moves then. */
  let published: PostView[] = [];
  let isAtTop = true;
  const stopPublished = onVoicePublished((post) => {
    published.push(post);
    takeIn();
  });
  const isCovered = () => isOverlayOpen() || isOpenOnPost() || areStoriesShown();
  function takeIn() {
    if (!isAtTop || isCovered() || !state.get().posts) return;
    const coming = published;
    published = [];
    coming.forEach(list.addFirst);
  }

  let isShown = true;
  let isAsked = false;
  // What plays while another page is on show isn't of this list.
  const isHeard = () => isShown && isSounding();
  let calm: ReturnType<typeof setTimeout> | undefined;
  const stops = [onOverlays(look), onOpenOnPost(look), onStoriesGone(look), onSilence(look)];
  function look() {
    takeIn();
    clearTimeout(calm);
    // One sheet or voice may only give way to the next.
    calm = setTimeout(() => isAtTop && list.letIn(), CALM_MS);
  }

  const stories = createLoader(
    async () => {
      const { groups } = await social.storyTray(token ?? '');
      // People whose stories were watched move back in the row, but only once the viewer has closed.
      await whenStoriesAreGone();
      return groups ?? [];
    },
    (groups) => {
      change({ groups });
      prefetchStoryGroups(groups);
    },
  );
  const loadStories = async () => {
    if (token) await stories.load();
  };

  const stopLooks = onNewLook((author) => {
    const isTheirs = (group: StoryGroup) => group.author.user_id === author.user_id;
    const { groups } = state.get();
    if (groups.some(isTheirs))
      change({ groups: groups.map((group) => (isTheirs(group) ? { ...group, author } : group)) });
  });

  const feed: HomeFeed = {
    state,
    tracker,
    loadStories,
    async load(next, asked = false) {
      isAsked = asked;
      if (next !== token && token) {
        // What was heard goes out under the account that heard it.
        void tracker.flush(true);
        stories.stop();
        change({ ...NO_POSTS, groups: [] });
      }
      token = next;
      if (!next) return;
      await list.load(true);
      if (next !== token) return;
      void loadStories();
    },
    loadMore: list.loadMore,
    setShown(shown) {
      isShown = shown;
      tracker.setShown(shown);
      look();
    },
    renewAges() {
      const { posts } = state.get();
      const next = posts?.map(withAge);
      if (next?.some((post, at) => post !== posts?.[at])) change({ posts: next });
    },
    noteTop(atTop) {
      isAtTop = atTop;
      look();
    },
    remove(id) {
      published = published.filter((post) => post.id !== id);
      list.remove(id);
    },
    dispose() {
      stopPublished();
      stops.forEach((stop) => stop());
      clearTimeout(calm);
      tracker.dispose();
      list.dispose();
      stories.stop();
      stopLooks();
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

type Me = Pick<UserSummary, 'user_id' | 'username' | 'name'>;

/** The user's own place first, then everybody else with a story. */
export function trayOf(
  groups: StoryGroup[],
  { user_id, name, username }: Me,
  face: Pick<StoryTrayEntry, 'avatarKind' | 'avatarRef'>,
) {
  const own = groups.find(({ author }) => author.user_id === user_id) ?? null;
  const others = groups.filter(({ author }) => author.user_id !== user_id);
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
