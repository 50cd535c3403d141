const WORDS = 15;
const EMOJI = 3;

/** What is wrong with a nickname as it is typed; "" when nothing is. */
export function nicknameHint(text: string): string {
  const words = text.trim().split(/\s+/).filter(Boolean).length;
  const emoji = countEmoji(text);
  const hints = [
    words > WORDS && `Keep it to ${WORDS} words (you have ${words}).`,
    emoji > EMOJI && `Up to ${EMOJI} emoji (you have ${emoji}).`,
  ];
  return hints.filter(Boolean).join(' ');
}

/** Finds each emoji, also within a joined one. Made at run time: an engine may not know the class. */
const PICTURE = (() => {
  try {
    return new RegExp('\\p{Extended_Pictographic}', 'gu');
  } catch {
    return /[\u203C-\u3299]|[\uD83C-\uD83E][\uDC00-\uDFFF]/g;
  }
})();

function countEmoji(text: string): number {
  return text.match(PICTURE)?.length ?? 0;
}
