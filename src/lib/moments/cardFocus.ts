import { createStore, useStore } from '../store';

/** Ids of the cards of the Moments feed that have something to do with a video. */
interface CardFocus {
  /** The one that is in front. */
  focus: string | null;
  /** The same one, or none while nothing may play. */
  playing: string | null;
  /** Its video is loaded ahead. */
  next: string | null;
}

export const CARD = { focus: 1, playing: 2, next: 8 } as const;

const cards = createStore<CardFocus>({ focus: null, playing: null, next: null });

export function setFeedFocus(
  focus: string | null | undefined,
  playing: string | null | undefined,
  next?: string | null,
): void {
  const now = {
    focus: focus || null,
    playing: playing || null,
    next: next && next !== focus ? next : null,
  };
  cards.set((held) =>
    held.focus === now.focus && held.playing === now.playing && held.next === now.next ? held : now,
  );
}

/** The sum of the card's `CARD` values. Only cards whose own sum changes are drawn again. */
export function useCardFocus(id: string): number {
  return useStore(cards, ({ focus, playing, next }) => {
    const has = (holder: string | null, bit: number) => (holder === id ? bit : 0);
    return has(focus, CARD.focus) + has(playing, CARD.playing) + has(next, CARD.next);
  });
}
