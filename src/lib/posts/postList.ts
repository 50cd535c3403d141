import type { Cursor } from '#/contract';
import { askedNow } from '../asked';
import { onNewLook } from '../newLooks';
import { pause } from '../pause';
import { onServerBack } from '../serverBack';
import { getSnap, putSnap, type SnapName, snapsLoaded } from '../snaps';
import type { Store } from '../store';
import { withNewLooks } from './authors';
import { askPosts, type MarkedPost, notePosts } from './marks';
import { onPostReturned } from './postEvents';

export interface ListState<Post> {
  /** null while the first page loads. */
  posts: Post[] | null;
  /** The server may have more. */
  more: boolean;
  /** No first page has come yet, and the last try has failed. */
  missed: boolean;
}

export const NO_POSTS: ListState<never> = { posts: null, more: true, missed: false };

/** The first page, the next one, or what lies ahead in a new order. */
export type PageKind = 'first' | 'more' | 'again';

export interface PageAsk {
  kind: PageKind;
  /** Ids that shouldn't come again; null for the first page. */
  exclude: string[] | null;
  /** What the last page gave as `next`. */
  before: Cursor | null;
}

export interface Page<Post> {
  posts: Post[];
  more: boolean;
  next?: Cursor | null;
}

/** A page, and when it was asked for. */
type Answer<Post> = Page<Post> & { asked: number };

interface Options<Post, State> {
  /** The owner may hold more in it; the list changes its own fields alone. */
  state: Store<State>;
  token: () => string | null | undefined;
  /** null: the list that everybody has. Only this one is kept for the next start. */
  feed?: () => string | null;
  ask: (page: PageAsk, token: string) => Promise<Page<Post>>;
  /** At most so many ids are excluded, the newest. */
  excludes?: number;
  /** A page with nothing new is the last one, whatever the server says. */
  endsOnRepeats?: boolean;
  /** Sends what was seen so far: the server ranks by it. */
  report?: (kind: PageKind) => Promise<unknown>;
  /** Called with a fresh first page, for which `anew` gives the rest of the owner's state. */
  onFirst?: (posts: Post[]) => void;
  anew?: () => Partial<State>;
  /** Posts from the top that stay when only what lies ahead is replaced. */
  keeps?: () => number;
  /** Settles when the list stands still: one that moves isn't changed. */
  still?: () => Promise<unknown>;
  /**
   * What a first page that has come takes the place of: of all posts on show, of those that the user hasn't reached, or of
   * nothing, unless `letIn` asks again. Absent: of all.
   */
  replaces?: () => 'all' | 'ahead' | 'nothing';
  snap?: {
    name: SnapName;
    lastsMs?: number;
    /** So many of each first page are kept; absent: the owner keeps what it likes. */
    length?: number;
  };
}

/**
 * Posts that come page by page. An answer counts only for the account and the feed that it was asked for. What couldn't
 * be loaded is asked for again once the server is back.
 */
export interface PostList<Post> {
  /** `resume`: what was kept at the last visit shows until the answer is there. Answers whether the page came. */
  load: (resume?: boolean) => Promise<boolean>;
  /** Asks `replaces` again if a first page has come and isn't shown yet. */
  letIn: () => void;
  loadMore: () => Promise<void>;
  /** `after`: something that the server should know of first. */
  rankAgain: (after?: Promise<unknown>) => Promise<void>;
  /** Takes a post out: no later page brings it back, unless `onPostReturned` tells of it. */
  remove: (id: string) => void;
  addFirst: (post: Post) => void;
  update: (id: string, changes: Partial<Post>) => void;
  dispose: () => void;
}

const REPORT_MS = 300;

export function createPostList<Post extends MarkedPost, State extends ListState<Post>>({
  state,
  token,
  feed = () => null,
  excludes = 300,
  snap,
  ...owner
}: Options<Post, State>): PostList<Post> {
  const change = (changes: Partial<ListState<Post>>, others?: Partial<State>) =>
    state.set((held) => ({ ...held, ...others, ...changes }));
  const source = () => (disposed ? null : `${token() ?? ''} ${feed() ?? ''}`);
  const gone = new Set<string>();
  /** Every post since the last first page, also those that were taken out. */
  let loaded: string[] = [];
  /** When posts were added here: a page asked for before that may lack them. */
  const added = new Map<string, number>();
  let cursor: Cursor | null = null;
  /** A new ranking is dropped when another load has begun after it. */
  let generation = 0;
  /** The account and feed whose first page has failed, while no other is on its way. */
  let missedFor: string | null = null;
  let loadingMore: string | null = null;
  let missedMore: string | null = null;
  /** Counts the first pages: what was to follow an earlier one doesn't follow the next. */
  let firstPages = 0;
  /** Of the loads whose first page has come, the last one: no page from before it is shown any more. */
  let newest = 0;
  /** Its page, until that is shown. */
  let waiting: (Answer<Post> & { source: string }) | null = null;
  let arrivedFor: string | null = null;
  let disposed = false;
  const stopReturns = onPostReturned((id) => {
    if (gone.delete(id)) loaded = loaded.filter((other) => other !== id);
  });

  const stopLooks = onNewLook((person) => {
    const { posts } = state.get();
    const next = posts && withNewLooks(posts, person);
    if (next !== posts) change({ posts: next });
  });

  async function ask(kind: PageKind, shown: string[] | null): Promise<Answer<Post>> {
    const others = [...gone].filter((id) => !shown?.includes(id));
    const exclude = shown && [...others, ...shown].slice(-excludes);
    const before = kind === 'more' ? cursor : null;
    return askPosts(() => owner.ask({ kind, exclude, before }, token() ?? ''));
  }

  /** The posts of a page that are neither on show nor taken out. */
  function unseen(posts: Post[], shown: Iterable<string>): Post[] {
    const known = new Set([...gone, ...shown]);
    return posts.filter(({ id }) => !known.has(id));
  }

  /** What was added after the page was asked for, and isn't in it. */
  function addedSince({ posts, asked }: Answer<Post>): Post[] {
    const known = new Set(idsOf(posts));
    return (state.get().posts ?? []).filter(({ id }) => (added.get(id) ?? 0) > asked && !known.has(id));
  }

  /** Takes a post out of the kept list, so that the next start doesn't show it either. */
  function dropKept(id: string): void {
    if (!snap) return;
    const kept = getSnap<Post[]>(token(), snap.name, snap.lastsMs);
    if (!kept?.some((post) => post.id === id)) return;
    putSnap(
      token(),
      snap.name,
      kept.filter((post) => post.id !== id),
    );
  }

  /** For the next start. */
  function keep(posts: Post[]): void {
    if (snap?.length && feed() === null) putSnap(token(), snap.name, posts.slice(0, snap.length));
  }

  const head = () => (state.get().posts ?? []).slice(0, owner.keeps?.());

  const stopBack = onServerBack(() => {
    if (state.get().missed && missedFor === source()) void load();
    else if (missedMore !== null && missedMore === source()) void list.loadMore();
  });

  async function load(resume = false): Promise<boolean> {
    const mine = source();
    if (mine === null) return false;
    const run = ++generation;
    missedFor = null;
    let answered = false;
    if (resume && snap && feed() === null) {
      void snapsLoaded().then(() => {
        if (answered || source() !== mine || state.get().posts) return;
        const posts = getSnap<Post[]>(token(), snap.name, snap.lastsMs);
        if (!posts?.length) return;
        loaded = idsOf(posts);
        change({ posts } as Partial<ListState<Post>>);
      });
    }
    await Promise.race([owner.report?.('first'), pause(REPORT_MS)]);
    const page = await ask('first', null).catch(() => null);
    answered = true;
    if (source() !== mine) return false;
    if (!page) {
      missedFor = mine;
      // The first page had come once, but another feed was on show since.
      if (!state.get().posts) arrivedFor = null;
      change({ posts: state.get().posts ?? [], missed: arrivedFor !== mine });
      return false;
    }
    if (run < newest) return true;
    newest = run;
    waiting = { ...page, source: mine };
    showFirst(false);
    // Whoever goes on reading may end the app before it is shown.
    if (waiting) keep(unseen(page.posts, []));
    return true;
  }

  /** Shows the first page that waits, if it may take the place of anything. */
  function showFirst(hasWaited: boolean): void {
    if (waiting?.source !== source()) return;
    const replaced = state.get().posts?.length ? (owner.replaces?.() ?? 'all') : 'all';
    if (replaced === 'nothing') return;
    // What was seen meanwhile would be forgotten with the old list.
    if (hasWaited) void owner.report?.('first');
    // Its authors may look different by now.
    const page = { ...waiting, posts: notePosts(waiting.posts, waiting.asked) };
    waiting = null;
    const stays = replaced === 'ahead' ? head() : addedSince(page);
    const posts = [...stays, ...unseen(page.posts, idsOf(stays))];
    arrivedFor = source();
    loaded = idsOf(posts);
    firstPages += 1;
    cursor = page.next ?? null;
    change({ posts, more: page.more, missed: false }, replaced === 'all' ? owner.anew?.() : undefined);
    keep(posts);
    owner.onFirst?.(posts);
  }

  const list: PostList<Post> = {
    load,
    letIn: () => showFirst(true),
    async loadMore() {
      const mine = source();
      const { more: hasMore, posts: shown, missed } = state.get();
      if (mine === null || loadingMore === mine || !hasMore || !shown) return;
      // The first page comes first, once the server is back.
      if (missed && shown.length === 0) return;
      loadingMore = mine;
      missedMore = null;
      try {
        await owner.report?.('more');
        const follows = firstPages;
        const page = await ask('more', loaded);
        const { posts } = state.get();
        if (source() !== mine || follows !== firstPages || !posts) return;
        const added = unseen(page.posts, loaded);
        const more = page.more && (owner.endsOnRepeats ? added : page.posts).length > 0;
        cursor = page.next ?? null;
        loaded = [...loaded, ...idsOf(added)];
        change(added.length > 0 ? { more, posts: [...posts, ...added] } : { more });
      } catch {
        // Asked for again while the end is near, and once the server is back.
        missedMore = mine;
      } finally {
        if (loadingMore === mine) loadingMore = null;
      }
    },
    async rankAgain(after) {
      // Another feed may have been chosen meanwhile: its first page comes first.
      if (!state.get().posts) return;
      const mine = source();
      const run = ++generation;
      const isCurrent = () => run === generation && mine !== null && source() === mine;
      await Promise.all([owner.report?.('again'), after?.catch(() => undefined)]);
      if (!isCurrent()) return;
      const page = await ask('again', idsOf(head())).catch(() => null);
      if (!isCurrent() || !page?.posts.length) return;
      await owner.still?.();
      if (!isCurrent()) return;
      const posts = [...head(), ...unseen(page.posts, idsOf(head()))];
      loaded = idsOf(posts);
      change({ posts, more: page.more });
    },
    remove(id) {
      gone.add(id);
      const { posts } = state.get();
      if (posts?.some((post) => post.id === id)) change({ posts: posts.filter((post) => post.id !== id) });
      dropKept(id);
    },
    addFirst(post) {
      added.set(post.id, askedNow());
      loaded = [post.id, ...loaded];
      change({ posts: [post, ...(state.get().posts ?? []).filter(({ id }) => id !== post.id)] });
    },
    update(id, changes) {
      const { posts } = state.get();
      if (posts) change({ posts: posts.map((post) => (post.id === id ? { ...post, ...changes } : post)) });
    },
    dispose() {
      disposed = true;
      stopReturns();
      stopLooks();
      stopBack();
    },
  };
  return list;
}

const idsOf = (posts: readonly { id: string }[]) => posts.map(({ id }) => id);
