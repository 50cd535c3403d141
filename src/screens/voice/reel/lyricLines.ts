import type { CaptionWord } from '#/contract/voice';

/** Words that stand on one line of the lyrics: the places of its first and last word, both included. */
export interface LyricSpan {
  start: number;
  end: number;
  words: CaptionWord[];
}

/** Characters that a line takes, with a blank after each word. */
export const LYRIC_LINE_CHARS = 17;
/** Where the middle of the line being spoken stands, as a part of the stage's height. */
export const LYRIC_ACTIVE_AT = 0.34;
/** By the distance from the line being spoken. */
export const LYRIC_LINE_FADE = [1, 0.36, 0.22, 0.14] as const;
/** Of the words. */
export const LYRIC_LINE_HEIGHT = 37;
/** For a line that isn't laid out yet. */
export const LYRIC_LINE_GUESS = 52;

/** From here on the end of a sentence also ends the line. */
const SENTENCE_CHARS = 9;
const SENTENCE_END = /[.?!।]$/;
const LINES_ABOVE = 2;
const LINES_BELOW = 7;

export function breakLines(words: readonly CaptionWord[]): LyricSpan[] {
  const lines: LyricSpan[] = [];
  let start = 0;
  let length = 0;
  const close = (end: number) => lines.push({ start, end, words: words.slice(start, end + 1) });
  words.forEach((word, index) => {
    const text = textOf(word);
    const endsSentence = length >= SENTENCE_CHARS && SENTENCE_END.test(textOf(words[index - 1]));
    if (index > start && (length + text.length + 1 > LYRIC_LINE_CHARS || endsSentence)) {
      close(index - 1);
      start = index;
      length = 0;
    }
    length += text.length + 1;
  });
  if (words.length > 0) close(words.length - 1);
  return lines;
}

/** The word being spoken; -1 before the first. */
export function activeWordAt(words: readonly CaptionWord[], seconds: number): number {
  const next = words.findIndex((word) => !(word.start <= seconds));
  return (next < 0 ? words.length : next) - 1;
}

export function lineOf(lines: readonly LyricSpan[], word: number): number {
  return Math.max(
    0,
    lines.findIndex(({ start, end }) => word >= start && word <= end),
  );
}

/** The lines that are drawn, both included. */
export function linesAround(active: number, count: number): { first: number; last: number } {
  return { first: Math.max(0, active - LINES_ABOVE), last: Math.min(count - 1, active + LINES_BELOW) };
}

type Heights = Readonly<Record<number, number>>;

/** How much room the lines before `line` take. */
export function topOf(line: number, heights: Heights): number {
  let top = 0;
  for (let index = 0; index < line; index += 1) top += heights[index] ?? LYRIC_LINE_GUESS;
  return top;
}

/** Where the block of lines hangs so that the active one stands at its place. */
export function blockOffset(stageHeight: number, active: number, heights: Heights): number {
  const middle = topOf(active, heights) + (heights[active] ?? LYRIC_LINE_GUESS) / 2;
  return stageHeight * LYRIC_ACTIVE_AT - middle;
}

/** From when to when a word lights up, in seconds. */
export function wipeTimes({ start, end }: CaptionWord): { from: number; to: number } {
  const from = Number(start) || 0;
  return { from, to: Math.max(from + 0.12, Number(end) || from + 0.4) };
}

export function textOf(word: CaptionWord | undefined): string {
  return (word?.word ?? '').trim();
}
