import { insist } from './insist';

interface Wish<Reply> {
  /** What the server has so far. */
  before: boolean;
  /** What the user wants by now; undefined once it no longer matters. */
  wanted: () => boolean | undefined;
  send: (on: boolean) => Promise<Reply>;
  /** The answer to what is still wanted. */
  taken?: (reply: Reply) => void;
  /** What is still wanted can't be had: `stands` is the server's last word. */
  refused: (stands: boolean, error: unknown) => void;
}

/**
 * Sends what the user switches on and off. One request is under way; whatever was pressed meanwhile goes out after it,
 * so that the server ends up with the last press.
 */
export async function sendLastWish<Reply>(wish: Wish<Reply>): Promise<void> {
  const { wanted } = wish;
  let agreed = wish.before;
  /** null after a failure, for only the answer may have been lost. */
  let there: boolean | null = agreed;
  for (let now = wanted(); now !== undefined && now !== there; now = wanted()) {
    const on: boolean = now;
    try {
      const reply = await insist(
        () => wish.send(on),
        () => wanted() === on,
      );
      agreed = there = on;
      if (wanted() === on) wish.taken?.(reply);
    } catch (error) {
      there = null;
      if (wanted() !== on) continue;
      if (agreed !== on) wish.refused(agreed, error);
      return;
    }
  }
}
