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

/** Finds each emoji, also within a joined one. */
const PICTURE = /\p{Extended_Pictographic}/gu;

function countEmoji(text: string): number {
  return text.match(PICTURE)?.length ?? 0;
}
