import type { PostView } from '#/api/postView';
import type { Profile, UnavailableProfile } from '#/contract/people';
import { askedNow } from '#/lib/asked';
import type { Peer } from '#/lib/chat/convo';
import { isPeer } from '#/lib/chat/findPeer';
import { followingNow, noteFollowing, onTies, withTie } from '#/lib/followStore';
import { onNewLook } from '#/lib/newLooks';
import type { Person } from '#/lib/person';
import { allowPostsOf, dropPostsOf } from '#/lib/posts/marks';
import { isOpenOnPost } from '#/lib/posts/openOnPost';
import { onServerBack } from '#/lib/serverBack';
import { createStore, type Readable } from '#/lib/store';
import { UNREACHED } from '#/lib/unreached';
import { withNews } from '#/lib/withNews';
import { social } from '#/social';
import { followPerson } from './follow';
import { keepFresh } from './keepFresh';
import { getProfileCache, putProfileCache } from './profileCache';
import {
  createTabPages,
  fetchTab,
  missedTabs,
  stillThere,
  withoutPost,
  withPerson,
  type ProfileTab,
  type TabLists,
  type TabPage,
} from './tabLists';

export interface PersonState extends TabLists {
  /** As known by now; whoever was opened by a name alone has no user id until the profile has come. */
  person: Person;
  profile: Profile | UnavailableProfile | null;
  /** The person's posts are withheld from the viewer. */
  withheld: boolean;
  /** Loading was given up, with nothing to show. */
  failed: boolean;
}

/**
 * Another person's profile, from its opening to its closing. The next person shown gets a new page, which late replies
 * to this one can't reach.
 */
export interface PersonPage extends Readable<PersonState> {
  /** Keeps the page up to date until the returned function is called. */
  open(): () => void;
  load(): Promise<void>;
  /** Loads again after loading was given up. */
  tryAgain(): void;
  /** Whenever a tab shows: it loads once after each load of the page. */
  loadTab(tab: ProfileTab): Promise<void>;
  /** The end of a tab comes near. */
  more(tab: ProfileTab): void;
  /** Shows a press on the follow button at once; false when the server didn't take it. */
  setFollowing(on: boolean): Promise<boolean>;
  patch(changes: Partial<Profile>): void;
  removePost(id: string): void;
}

const LOOKS = ['name', 'avatar_kind', 'avatar_ref', 'ring'] as const;
const NOTHING: TabPage<PostView> = { rows: [], next: null, withheld: false };
const RETRIES = 2;
const RETRY_MS = 1_500;

export function createPersonPage(token: string, opened: Person): PersonPage {
  const known = getProfileCache(token, opened.user_id);
  const state = createStore<PersonState>({
    person: opened,
    profile: known?.profile ?? null,
    posts: known?.posts ? stillThere(known.posts, 0) : null,
    reposts: null,
    moments: null,
    withheld: known?.priv ?? false,
    failed: false,
  });
  let isOpen = false;
  let loads = 0;
  /** Loads on their way: a slow one isn't begun anew. */
  let pending = 0;
  /** The load after which each tab came. */
  const tabLoads = { moments: 0, reposts: 0 };
  /** The profile came without its posts. */
  let missesPosts = false;
  /** The tabs are empty for a blocked person. */
  let emptied = false;
  let retries = 0;
  let retrying: ReturnType<typeof setTimeout> | undefined;
  /** What the page showed of somebody private until the viewer left them: it is back if the server refuses. */
  let left: PersonState | null = null;

  const set = (changes: Partial<PersonState>) => state.set((held) => withNews(held, changes));
  const shown = () => {
    const { profile } = state.get();
    return profile && !profile.unavailable ? profile : null;
  };
  const pages = createTabPages({
    get: state.get,
    set,
    load(tab, before) {
      const { person } = state.get();
      return isPeer(person) ? fetchTab(token, person, tab, before) : Promise.resolve(NOTHING);
    },
  });
  function know({ user_id, username }: Peer): void {
    const { person } = state.get();
    if (user_id !== person.user_id || username !== person.username) set({ person: { user_id, username } });
  }
  function patch(changes: Partial<Profile>): void {
    const profile = shown();
    if (profile) set({ profile: withNews(profile, changes) });
  }

  /** A profile that has just arrived; the follow button may have been pressed since it was asked for. */
  function newest(next: Profile, asked: number): Profile {
    noteFollowing([[next.user_id, next.is_following, next.requested]], asked);
    return withPress(next);
  }

  async function load(): Promise<void> {
    pending += 1;
    await fetchPage();
    pending -= 1;
  }

  async function fetchPage(): Promise<void> {
    clearTimeout(retrying);
    const mine = ++loads;
    const asked = askedNow();
    const { person: asWas } = state.get();
    const postsOf = (person: Peer) => fetchTab(token, person, 'posts').catch(() => null);
    const early = isPeer(asWas) ? postsOf(asWas) : null;
    const profile = await social.profile(token, asWas).catch(() => null);
    if (mine !== loads) return;
    if (!profile) return giveUpOrRetry();
    retries = 0;
    if (!profile.unavailable) know(profile);
    set({ profile: profile.unavailable ? profile : newest(profile, asked), failed: false });
    if (state.get().posts === null && isShut(shown())) set({ withheld: true });

    const { person } = state.get();
    const page = await (early ?? (isPeer(person) ? postsOf(person) : null));
    if (mine !== loads) return;
    const isEmpty = profile.unavailable || profile.is_blocked;
    // Nobody has that name.
    if (!isPeer(person)) return set({ posts: [], reposts: [], moments: [] });
    if (!page && !isEmpty) {
      putProfileCache(token, person.user_id, { profile });
      missesPosts ||= state.get().posts === null;
      if (missesPosts) set({ posts: UNREACHED });
      return;
    }
    const first = (!isEmpty && page) || NOTHING;
    const { withheld } = first;
    // Their posts in other lists come and go along with the page.
    if (withheld) dropPostsOf(person.user_id, asked);
    else if (state.get().withheld && !isEmpty) allowPostsOf(person.user_id, asked);
    missesPosts = false;
    putProfileCache(token, person.user_id, { profile, posts: first.rows, priv: withheld });
    set({ ...pages.renewed('posts', first), withheld });
    if (isEmpty) {
      tabLoads.moments = tabLoads.reposts = loads;
      set({ reposts: [], moments: [] });
    } else if (emptied) set({ reposts: null, moments: null });
    emptied = isEmpty;
  }

  function giveUpOrRetry(): void {
    if (!isOpen) return;
    if (retries < RETRIES) {
      retries += 1;
      retrying = setTimeout(() => void load(), RETRY_MS);
      return;
    }
    retries = 0;
    if (!state.get().profile) set({ failed: true });
  }

  async function refresh(): Promise<void> {
    const asked = askedNow();
    const next = await social.profile(token, state.get().person).catch(() => null);
    // What is written there would go with the post's card. The next refresh finds the same.
    if (isOpenOnPost()) return;
    const before = shown();
    // The account may be there again, or no longer behind a block.
    const isBack = state.get().profile && !before && !next?.unavailable;
    if (next && pending === 0 && (state.get().failed || missesPosts || isBack)) return load();
    if (!next || !before) return;
    // The account was deleted, or closed to the viewer, while its page is open.
    if (next.unavailable) return pending === 0 ? load() : undefined;
    const current = newest(next, asked);
    const { followers, following, posts, is_following, requested, can_message, is_private } = current;
    patch({ followers, following, posts, is_following, requested, can_message, is_private });
    // The posts on show are old: the viewer was let in or sent away, there are others, or their author looks different.
    const looksNew = LOOKS.some((field) => current[field] !== before[field]);
    const isParted = current.is_blocked !== before.is_blocked;
    const isLate = isShut(current) !== state.get().withheld || posts !== before.posts || looksNew || isParted;
    if (pending === 0 && isLate) await load();
  }

  async function setFollowing(on: boolean): Promise<boolean> {
    const profile = shown();
    if (!profile) return false;
    const { user_id } = profile;
    const show = ({ posts, reposts, moments, withheld }: PersonState) => {
      set({ posts, reposts, moments, withheld });
      if (posts) putProfileCache(token, user_id, { posts, priv: withheld });
    };
    // A failure is told at once, and whoever pressed tries again.
    const sent = followPerson(token, profile, on, 1);
    if (!on && profile.is_private && profile.is_following) {
      loads += 1;
      left = state.get();
      show({ ...left, posts: [], reposts: null, moments: null, withheld: true });
    }
    const isTaken = await sent;
    if (!followingNow(user_id)) return isTaken;
    if (left) show(left);
    left = null;
    if (isTaken && isOpen) await load();
    return isTaken;
  }

  async function loadTab(tab: ProfileTab): Promise<void> {
    const held = state.get();
    if (tab === 'posts' || !isPeer(held.person) || held.withheld || (held[tab] && tabLoads[tab] === loads))
      return;
    const since = loads;
    const page = await fetchTab(token, held.person, tab).catch(() => null);
    if (state.get().withheld || (tabLoads[tab] ?? 0) > since) return;
    if (page) {
      tabLoads[tab] = since;
      set(pages.renewed(tab, page));
    } else if (!state.get()[tab]) set({ [tab]: UNREACHED });
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    open() {
      isOpen = true;
      void load();
      const stopRefreshing = keepFresh(refresh);
      const stopBack = onServerBack(() => {
        if (pending === 0 && (state.get().failed || missesPosts)) void load();
        for (const tab of missedTabs(state.get())) void loadTab(tab);
      });
      const stopTies = onTies(() => {
        const profile = shown();
        if (profile) set({ profile: withPress(profile) });
      });
      const stopLooks = onNewLook((person) => {
        set(withPerson(state.get(), person));
        if (person.user_id !== state.get().person.user_id) return;
        know(person);
        patch(person);
      });
      return () => {
        isOpen = false;
        pages.stop();
        stopLooks();
        clearTimeout(retrying);
        stopRefreshing();
        stopBack();
        stopTies();
      };
    },
    load,
    tryAgain() {
      retries = 0;
      set({ failed: false });
      void load();
    },
    loadTab,
    more: pages.more,
    setFollowing,
    patch,
    removePost: (id) => set(withoutPost(state.get(), id)),
  };
}

/** The profile with the newest state of its follow button, wherever that was pressed. */
function withPress(profile: Profile): Profile {
  const next = withTie(profile);
  const more = Number(next.is_following) - Number(profile.is_following);
  return withNews(next, { followers: next.followers + more });
}

/** Whether the viewer can't see the posts, as these are for followers alone. */
function isShut(profile: Profile | null): boolean {
  return Boolean(profile?.is_private && !profile.is_following && !profile.is_me && !profile.is_blocked);
}
