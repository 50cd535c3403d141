import { expect, test } from 'vitest';
import type { CaptionWord } from '#/contract/voice';
import { activeWordAt, blockOffset, breakLines, lineOf, wipeTimes } from './lyricLines';

/** One word a second. */
const spoken = (text: string): CaptionWord[] =>
  text.split(' ').map((word, index) => ({ word, start: index + 1, end: index + 1.5 }));

test.each([
  ['I am home. Then', ['I am home.', 'Then']],
  ['I am home Then', ['I am home Then']],
  ['मैं घर पर हूँ। फिर', ['मैं घर पर हूँ।', 'फिर']],
  ['a counterrevolutionaries b', ['a', 'counterrevolutionaries', 'b']],
  ['Oh. Then we left.', ['Oh. Then we', 'left.']],
])('%s', (text, lines) => {
  expect(breakLines(spoken(text)).map(({ words }) => words.map(({ word }) => word).join(' '))).toEqual(lines);
});

test('the word being spoken is the last that has begun, and its line the active one', () => {
  const words = spoken('I am home. Then we sleep');
  const lines = breakLines(words);
  const at = (seconds: number) => {
    const word = activeWordAt(words, seconds);
    return [word, lineOf(lines, word)];
  };
  expect([0.9, 1, 3.9, 4, 60].map(at)).toEqual([
    [-1, 0],
    [0, 0],
    [2, 0],
    [3, 1],
    [5, 1],
  ]);
  const unknown = [words[0]!, { word: 'am' } as CaptionWord, words[2]!];
  expect(activeWordAt(unknown, 60)).toBe(0);
  expect(breakLines([])).toEqual([]);
});

test('the active line stands a third down the stage, with guesses for lines not laid out yet', () => {
  expect(blockOffset(500, 0, {})).toBe(170 - 26);
  expect(blockOffset(500, 2, { 0: 51, 2: 88 })).toBe(170 - 51 - 52 - 44);
});

test.each([
  [{ word: 'a', start: 2 }, 2, 2.4],
  [{ word: 'a', start: 2, end: 2.05 }, 2, 2.12],
  [{ word: 'a', start: 2, end: 3 }, 2, 3],
])('a word lights up in its own time: %o', (word, from, to) => {
  expect(wipeTimes(word)).toEqual({ from, to });
});
