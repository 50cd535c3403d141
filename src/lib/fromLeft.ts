/**
 * A sentence of the app's own that begins with a name. Its first letter says from which side a line is read: without
 * this one, an Arabic name turns the words after it round.
 */
export function fromLeft(sentence: string): string {
  return /^\P{L}*[\p{Script=Arabic}\p{Script=Hebrew}]/u.test(sentence) ? `\u200e${sentence}` : sentence;
}

/** Words of somebody within a line that begins with a name: they run the way their own language does. */
export function ownWay(words: string): string {
  return /[\p{Script=Arabic}\p{Script=Hebrew}]/u.test(words) ? `\u2068${words}\u2069` : words;
}
