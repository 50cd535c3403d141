import { expect, test } from 'vitest';
import { cutOrNull, keptLength, keptSegments, type ClipSegment } from './segments';
import { keepInside } from './segmentsLoop';

const clip = (a: number, b: number, more: Partial<ClipSegment> = {}): ClipSegment => ({
  a,
  b,
  off: false,
  ...more,
});

test.each<[string, ClipSegment[] | null, ReturnType<typeof cutOrNull>]>([
  ['untouched', [clip(0.04, 10)], null],
  ['trimmed', [clip(0.06, 10)], [[0.06, 10]]],
  ['split and left so', [clip(0, 5), clip(5, 10)], null],
  [
    'half of it silent',
    [clip(0, 5), clip(5, 10, { vol: 0 })],
    [
      [0, 5],
      [5, 10, 0],
    ],
  ],
  ['fast', [clip(0, 10, { speed: 2 })], [[0, 10, 1, 2]]],
  ['rounded', [clip(1.23456, 9, { vol: 0.333, speed: 1.0004 })], [[1.235, 9, 0.33]]],
  ['nothing left', [clip(0, 10, { off: true })], null],
  ['no list', null, null],
])('a video of ten seconds is stored as it was cut: %s', (_, list, stored) => {
  expect(cutOrNull(list, 10)).toEqual(stored);
});

test('the length follows the speeds, and settings that make no sense count as none', () => {
  expect(
    keptLength([
      [0, 10, 1, 2],
      [10, 12, 1, 0],
      [12, 13],
    ]),
  ).toBe(8);
  expect(keptSegments([clip(0, 1, { vol: 'x' as never, speed: -1 })])).toEqual([[0, 1, 1, 1]]);
});

test('playing stays inside the pieces, with their volume and speed', () => {
  const player = { currentTime: -1, playing: true, volume: 1, playbackRate: 1 };
  const at = (time: number) => {
    player.currentTime = -1;
    keepInside(
      player,
      [
        [2, 4],
        [6, 8, 1.5, 2],
      ],
      time,
    );
    return player.currentTime;
  };
  expect([0, 3, 3.95, 5.96, 7.95].map(at)).toEqual([2, -1, 6, -1, 2]);
  expect(player).toMatchObject({ volume: 1, playbackRate: 2 });
  player.playing = false;
  expect(at(0)).toBe(-1);
});
