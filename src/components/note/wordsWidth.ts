/** Of a card as wide as most are: what lies between two figures that stand at its sides. */
const AISLE = 118;
const LINES = 4;
/** Of a letter in the widest face that notes have. */
const LETTER = 14;
/** Of one in most faces, with what lines lose at their ends. */
const PLACE = 11;

/**
 * How wide a note's lines may be, so that they stand between the figures and don't cross their eyes. No word is broken
 * for that, and a long text takes more room instead of more lines.
 */
export function wordsWidth(text: string): number {
  const longest = Math.max(...text.split(/\s+/).map((word) => word.length));
  return Math.max(AISLE, longest * LETTER, (text.length * PLACE) / LINES);
}
