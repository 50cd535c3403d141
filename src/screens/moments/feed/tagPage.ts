import type { Cursor } from '#/contract';
import type { MomentPost } from '#/contract/moments';
import { onMomentCut, withCut } from '#/lib/moments/cuts';
import { onNewLook } from '#/lib/newLooks';
import { withNewLooks } from '#/lib/posts/authors';
import { askPosts } from '#/lib/posts/marks';
import { loadSurely } from '#/lib/serverBack';
import { createStore, type Store } from '#/lib/store';
import { UNREACHED } from '#/lib/unreached';
import { social } from '#/social';

export interface TagView {
  tag: string;
  /** null while the first page loads, `UNREACHED` when that failed. */
  posts: MomentPost[] | null;
  /** How many Moments have the tag. */
  count: number | null;
  nextBefore: Cursor | null;
  loading: boolean;
}

/** The Moments of one hashtag; null while none is open. */
export interface TagPage {
  state: Store<TagView | null>;
  open: (tag: string) => void;
  more: () => void;
  close: () => void;
  remove: (id: string) => void;
}

export function createTagPage(getToken: () => string): TagPage {
  const state = createStore<TagView | null>(null);
  /** Ends the loading of an earlier opening, so that its late replies change nothing. */
  let stopLoading = () => {};
  let stopNews = () => {};

  const ask = (tag: string, before: Cursor | null) =>
    askPosts(() => social.visualTag(getToken(), tag, before));

  return {
    state,
    open(tag) {
      const none: TagView = { tag, posts: null, count: null, nextBefore: null, loading: false };
      state.set(none);
      stopNews();
      const update = (change: (posts: MomentPost[]) => MomentPost[]) =>
        state.set((held) => held && { ...held, posts: held.posts && change(held.posts) });
      const ends = [
        onNewLook((person) => update((posts) => withNewLooks(posts, person))),
        onMomentCut((id, video) => update((posts) => withCut(posts, id, video))),
      ];
      stopNews = () => ends.forEach((end) => end());
      stopLoading();
      stopLoading = loadSurely(
        () => ask(tag, null),
        ({ posts = [], count = 0, next_before: nextBefore = null, ...page }) =>
          state.set({ tag: page.tag || tag, posts, count, nextBefore, loading: false }),
        () => state.set({ ...none, posts: UNREACHED }),
      );
    },
    more() {
      const view = state.get();
      if (!view?.posts || view.loading || !view.nextBefore) return;
      const { tag, nextBefore } = view;
      const end = (changes: Partial<TagView>) =>
        state.set((held) => held && { ...held, loading: false, ...changes });
      state.set({ ...view, loading: true });
      stopLoading();
      stopLoading = loadSurely(
        () => ask(tag, nextBefore),
        (page) => {
          const shown = state.get()?.posts ?? [];
          const known = new Set(shown.map(({ id }) => id));
          const added = page.posts.filter(({ id }) => !known.has(id));
          end({ posts: [...shown, ...added], nextBefore: page.next_before ?? null });
        },
        () => end({}),
      );
    },
    close() {
      stopNews();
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
