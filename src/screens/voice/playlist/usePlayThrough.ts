import { useEffect, useState } from 'react';
import { createStore, useStore, type Store } from '#/lib/store';

/** A card's sound: plays from the start, and stops. */
export interface PlayableCard {
  /** False where it stays silent, as under the cover of sensitive content. */
  play: () => boolean;
  pause: () => void;
}

export interface PlayThrough {
  readonly state: Store<{ running: boolean; replayed: string | null }>;
  /** The posts on show, in their order. With `autoPlay` the first list starts by itself. */
  setPosts(ids: readonly string[]): void;
  toggle(): void;
  stop(): void;
  /** The post's card has played to its end. */
  ended(id: string): void;
  playNext(id: string): void;
  /** Answers whether the post is now played again and again. */
  toggleReplay(id: string): boolean;
  /** A list draws and drops its cards as they come near. */
  setCard(id: string, card: PlayableCard | null): void;
}

interface Options {
  /** Starts with the first list. */
  autoPlay: boolean;
  /** Brings a post's card to the top of the list. */
  show: (index: number) => void;
}

/** Plays the posts of a list one after another, and from the last on with the first. Silent ones are passed over. */
export function createPlayThrough({ autoPlay, show }: Options): PlayThrough {
  const state = createStore<{ running: boolean; replayed: string | null }>({
    running: false,
    replayed: null,
  });
  const cards = new Map<string, PlayableCard>();
  let posts: readonly string[] | null = null;
  // By its id: pinning and removing move posts while they play.
  let playing: string | null = null;
  let next: string | null = null;
  /** The post that plays as soon as the list has drawn its card. */
  let awaited: string | null = null;
  /** So many in a row stayed silent. */
  let silent = 0;

  function playAt(place: number) {
    if (!posts?.length) return;
    const index = (place + posts.length) % posts.length;
    const id = posts[index]!;
    playing = id;
    state.set((now) => ({ ...now, running: true }));
    show(index);
    const card = cards.get(id);
    awaited = card ? null : id;
    if (card) start(card, index);
  }

  function start(card: PlayableCard, index: number) {
    silent = card.play() ? 0 : silent + 1;
    if (silent === 0) return;
    if (silent < (posts?.length ?? 0)) playAt(index + 1);
    else stop();
  }

  function stop() {
    silent = 0;
    playing = awaited = null;
    state.set((now) => ({ ...now, running: false }));
    for (const card of cards.values()) card.pause();
  }

  return {
    state,
    setPosts(ids) {
      const before = posts;
      posts = ids;
      if (!before) return autoPlay ? playAt(0) : undefined;
      if (!playing || ids.includes(playing)) return;
      // For a post that was taken out, the one in its place goes on.
      if (ids.length > 0) playAt(before.indexOf(playing));
      else stop();
    },
    toggle: () => (state.get().running ? stop() : playAt(0)),
    stop,
    ended(id) {
      if (!posts || id !== playing) return;
      const at = posts.indexOf(id);
      if (state.get().replayed === id) return playAt(at);
      const chosen = next === null ? -1 : posts.indexOf(next);
      next = null;
      playAt(chosen >= 0 ? chosen : at + 1);
    },
    playNext(id) {
      next = id;
    },
    toggleReplay(id) {
      const replayed = state.get().replayed === id ? null : id;
      state.set((now) => ({ ...now, replayed }));
      return replayed !== null;
    },
    setCard(id, card) {
      if (!card) {
        cards.delete(id);
        // The list has dropped a card that was scrolled far away, and its sound with it.
        if (id === playing && posts?.includes(id)) stop();
        return;
      }
      cards.set(id, card);
      if (awaited !== id) return;
      awaited = null;
      start(card, posts?.indexOf(id) ?? 0);
    },
  };
}

/** The play-through of one opening; `ids` is null while the posts load. */
export function usePlayThrough(ids: readonly string[] | null, options: Options) {
  const [through] = useState(() => createPlayThrough(options));
  const { running, replayed } = useStore(through.state);
  useEffect(() => {
    if (ids) through.setPosts(ids);
  }, [ids, through]);
  return { through, running, replayed };
}
