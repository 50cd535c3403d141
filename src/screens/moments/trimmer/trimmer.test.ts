/*
 * Checks the trimmer's rules without a player, so only its stores move: splitting, removing,
 * dragging, undo, muting and the time format.
 */
import { expect, test } from 'vitest';
import { createTrimmer, tenths } from './trimmer';

/**
 * Leaves out the ids, which come from a counter shared by the tests.
 */
const ends = ({ state }: ReturnType<typeof createTrimmer>) => state.get().clips.map(({ a, b }) => [a, b]);

test('clips are split where both halves are long enough, and removed down to the last', () => {
  const trimmer = createTrimmer(10);
  trimmer.seek(0.4);
  trimmer.split();
  expect(ends(trimmer)).toEqual([[0, 10]]);
  trimmer.seek(4);
  trimmer.split();
  expect(ends(trimmer)).toEqual([
    [0, 4],
    [4, 10],
  ]);
  expect(trimmer.state.get().index).toBe(1);
  trimmer.remove();
  // Does nothing with one clip left, and saves no step either; otherwise the single undo below
  // would not bring both clips back.
  trimmer.remove();
  expect(ends(trimmer)).toEqual([[0, 4]]);
  trimmer.undo();
  expect(ends(trimmer)).toEqual([
    [0, 4],
    [4, 10],
  ]);
});

test('an end stops at the neighbour, at the video’s edge and where the clip would be too short', () => {
  const trimmer = createTrimmer(10, [
    { a: 1, b: 4, off: false },
    { a: 5, b: 9, off: false },
  ]);
  trimmer.seek(6);
  trimmer.pick();
  const drag = (end: 'a' | 'b', to: number) => {
    trimmer.drag(end, to);
    trimmer.drop();
    return trimmer.state.get().clips[1]![end];
  };
  // The calls build on each other: the second leaves 8.6 to 9, so the last one stops at 8.6 + 0.4
  // = 9.
  expect([drag('a', 2), drag('a', 20), drag('b', 20), drag('b', 0)]).toEqual([4, 8.6, 10, 9]);
});

test('thirty steps come back, also what was there before a reset', () => {
  const trimmer = createTrimmer(10);
  for (let step = 1; step <= 31; step += 1) {
    trimmer.remember();
    trimmer.setVolume(step / 20);
  }
  trimmer.reset();
  trimmer.undo();
  expect(trimmer.result()).toMatchObject([{ vol: 1.55 }]);
  // The reset's own step pushed out the volume 0.05, so the oldest one left is 2 / 20 = 0.1.
  for (let step = 0; step < 40; step += 1) trimmer.undo();
  expect(trimmer.result()).toMatchObject([{ vol: 0.1 }]);
});

test('a muted clip gets the volume that was last heard', () => {
  const trimmer = createTrimmer(10, [
    { a: 0, b: 4, off: false, vol: 0.6 },
    { a: 4, b: 10, off: false, vol: 0 },
  ]);
  trimmer.seek(6);
  trimmer.pick();
  trimmer.toggleMute();
  expect(trimmer.result()[1]).toMatchObject({ vol: 0.6, speed: 1, off: false });
});

test('lengths and times', () => {
  expect([0, 0.3, 60].map((seconds) => createTrimmer(seconds).length)).toEqual([1, 0.5, 60]);
  expect([7.5, 59.96, 119.96, -1].map(tenths)).toEqual(['0:07.5', '1:00.0', '2:00.0', '0:00.0']);
});
