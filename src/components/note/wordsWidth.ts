/** Between two figures that stand at the sides of a scene, in its own units. */
const AISLE = 118;
const MOST_LINES = 4;
/** How wide a letter is in the widest typeface of notes: no word is broken, whichever it is written in. */
const WIDEST_LETTER = 14;
/** How much room a text takes for each letter in most typefaces, with what its lines leave free at their ends. */
const ROOM_PER_LETTER = 11;

/**
 * How wide a note's lines may be, so that they stand between the figures and don't cross their eyes. No word is broken
 * for that, and a long text takes more room instead of more lines. `scale` is that of the scene on its card.
 */
export function wordsWidth(text: string, scale: number): number {
  const longest = Math.max(...text.split(/\s+/).map((word) => word.length));
  return Math.max(AISLE * scale, longest * WIDEST_LETTER, (text.length * ROOM_PER_LETTER) / MOST_LINES);
}
