import type { SessionUser } from '#/contract/auth';
import type { Profile } from '#/contract/people';
import { onMomentCut, withCut } from '#/lib/moments/cuts';
import { onNewLook } from '#/lib/newLooks';
import { withAge } from '#/lib/posts/age';
import { createLoader, onServerBack } from '#/lib/serverBack';
import { createStore, type Readable } from '#/lib/store';
import { UNREACHED } from '#/lib/unreached';
import { withNews } from '#/lib/withNews';
import { social } from '#/social';
import { keepFresh } from './keepFresh';
import {
  createTabPages,
  fetchTab,
  withoutPost,
  withPerson,
  type ProfileTab,
  type TabLists,
} from './tabLists';

export interface OwnState extends TabLists {
  profile: Profile | null;
}

/** The signed-in user's own profile. */
export interface OwnPage extends Readable<OwnState> {
  /** Keeps the counts and freshly cut videos up to date until the returned function is called. */
  open(): () => void;
  load(): Promise<void>;
  /** Each time that a tab is chosen. */
  loadTab(tab: ProfileTab): Promise<void>;
  /** The end of a tab comes near. */
  more(tab: ProfileTab): void;
  show(profile: Profile): void;
  removePost(id: string): void;
}

export function createOwnPage(token: string, user: SessionUser): OwnPage {
  const state = createStore<OwnState>({ profile: null, posts: null, moments: null, reposts: null });
  let loads = 0;
  /** Loads on their way: a slow one isn't begun anew. */
  let pending = 0;
  /** The profile on show comes from the server. */
  let isLoaded = false;
  const set = (changes: Partial<OwnState>) => state.set((held) => withNews(held, changes));

  const pages = createTabPages({
    get: state.get,
    set,
    load: (tab, before) => fetchTab(token, user, tab, before),
  });

  async function load(): Promise<void> {
    const mine = ++loads;
    pending += 1;
    const replies = await Promise.all([social.profile(token), fetchTab(token, user, 'posts')]).catch(
      () => null,
    );
    pending -= 1;
    if (mine !== loads) return;
    const [profile, posts] = replies ?? [];
    if (profile && !profile.unavailable && posts) {
      isLoaded = true;
      set({ profile, ...pages.renewed('posts', posts) });
    } else if (!isLoaded) set({ profile: standIn(user), posts: UNREACHED });
  }

  async function refresh(): Promise<void> {
    const before = loads;
    const next = await social.profile(token).catch(() => null);
    if (!next || next.unavailable || before !== loads || pending > 0) return;
    const { followers, following, posts } = next;
    // Another number of posts means that a voice was published or taken back: the list has to load, too.
    const held = state.get();
    if (!isLoaded || held.posts === UNREACHED || posts !== held.profile?.posts) return load();
    set({ profile: withNews(held.profile ?? next, { followers, following }) });
  }

  const loaderOf = (tab: ProfileTab) =>
    createLoader(
      () => fetchTab(token, user, tab),
      (page) => set(pages.renewed(tab, page)),
      () => {
        if (!state.get()[tab]) set({ [tab]: UNREACHED });
      },
    );
  const tabs = { moments: loaderOf('moments'), reposts: loaderOf('reposts') };

  return {
    get: state.get,
    subscribe: state.subscribe,
    open() {
      const stopFresh = keepFresh(refresh);
      const stopBack = onServerBack(() => {
        if (!isLoaded && pending === 0) void load();
      });
      const stopCuts = onMomentCut((id, video) => {
        const { moments } = state.get();
        if (moments) set({ moments: withCut(moments, id, video) });
      });
      const stopLooks = onNewLook((person) => set(withPerson(state.get(), person)));
      return () => {
        stopFresh();
        stopLooks();
        stopBack();
        stopCuts();
        pages.stop();
        for (const tab of Object.values(tabs)) tab.stop();
      };
    },
    load,
    async loadTab(tab) {
      if (tab !== 'posts') return tabs[tab].load();
      const { posts } = state.get();
      if (posts && posts !== UNREACHED) set({ posts: posts.map(withAge) });
    },
    more: pages.more,
    show(profile) {
      loads += 1;
      isLoaded = true;
      set({ profile });
    },
    removePost: (id) => set(withoutPost(state.get(), id)),
  };
}

/** What the user's profile shows for as long as the server can't be reached. */
function standIn({ user_id, username, name }: SessionUser): Profile {
  return {
    unavailable: false,
    user_id,
    username: username || 'you',
    name: name || 'You',
    avatar_kind: null,
    avatar_ref: null,
    ring: null,
    bio: '',
    gender: null,
    intro_ref: null,
    intro_dur: 0,
    posts: 0,
    followers: 0,
    following: 0,
    is_me: true,
    is_private: false,
    is_following: false,
    requested: false,
    follows_me: false,
    can_message: false,
    is_blocked: false,
    nickname: null,
    muted_msgs: false,
    muted_calls: false,
  };
}
