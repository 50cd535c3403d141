import type { Cursor } from '#/contract';
import type { MomentPost } from '#/contract/moments';
import { askedNow } from '#/lib/asked';
import { onNewLook } from '#/lib/newLooks';
import { withLooksSince, withNewLooks } from '#/lib/posts/authors';
import { notePosts } from '#/lib/posts/marks';
import { loadSurely } from '#/lib/serverBack';
import { createStore, type Store } from '#/lib/store';
import { UNREACHED } from '#/lib/unreached';
import { social } from '#/social';

export interface TagView {
  tag: string;
  /** null while the first page loads, `UNREACHED` when that failed. */
  posts: MomentPost[] | null;
  /** Of all Moments with the tag. */
  count: number | null;
  nextBefore: Cursor | null;
  loading: boolean;
}

/** The Moments of one hashtag; null while none is open. */
export interface TagPage {
  state: Store<TagView | null>;
  open: (tag: string) => void;
  more: () => Promise<void>;
  close: () => void;
  remove: (id: string) => void;
}

export function createTagPage(getToken: () => string): TagPage {
  const state = createStore<TagView | null>(null);
  /** Counts openings: what was asked for in an earlier one finds nobody. */
  let opening = 0;
  let stopLoading = () => {};
  let stopLooks = () => {};

  async function ask(tag: string, before: Cursor | null) {
    const asked = askedNow();
    const page = await social.visualTag(getToken(), tag, before);
    const posts = withLooksSince(page.posts ?? [], asked);
    notePosts(posts, asked);
    return { ...page, posts };
  }

  return {
    state,
    open(tag) {
      opening += 1;
      const none: TagView = { tag, posts: null, count: null, nextBefore: null, loading: false };
      state.set(none);
      stopLooks();
      stopLooks = onNewLook((person) =>
        state.set((held) => held && { ...held, posts: held.posts && withNewLooks(held.posts, person) }),
      );
      stopLoading();
      stopLoading = loadSurely(
        () => ask(tag, null),
        ({ posts = [], count = 0, next_before: nextBefore = null, ...page }) =>
          state.set({ tag: page.tag || tag, posts, count, nextBefore, loading: false }),
        () => state.set({ ...none, posts: UNREACHED }),
      );
    },
    async more() {
      const mine = opening;
      const view = state.get();
      if (!view?.posts || view.loading || !view.nextBefore) return;
      state.set({ ...view, loading: true });
      const page = await ask(view.tag, view.nextBefore).catch(() => null);
      if (mine !== opening) return;
      state.set((held) => {
        if (!held?.posts) return held;
        if (!page) return { ...held, loading: false };
        const known = new Set(held.posts.map(({ id }) => id));
        const added = (page.posts ?? []).filter(({ id }) => !known.has(id));
        return {
          ...held,
          posts: [...held.posts, ...added],
          nextBefore: page.next_before ?? null,
          loading: false,
        };
      });
    },
    close() {
      opening += 1;
      stopLooks();
      stopLoading();
      state.set(null);
    },
    remove(id) {
      state.set((held) =>
        held?.posts?.some((post) => post.id === id)
          ? { ...held, posts: held.posts.filter((post) => post.id !== id) }
          : held,
      );
    },
  };
}
