import { expect, test } from 'vitest';
import { uploadType } from './mime';
import { averageRate, nextPieceSize } from './pace';

test.each([
  [262_144, 0.5, 393_216],
  [131_072, 2, 131_072],
  [131_072, 100, 131_072],
  [4_194_304, 0.01, 4_194_304],
])('after %i bytes in %f s the next piece has %i', (bytes, seconds, next) => {
  expect(nextPieceSize({ bytes, seconds })).toBe(next);
});

test('a speed is told once there is something to measure', () => {
  expect(averageRate([{ bytes: 1000, seconds: 0.04 }])).toBeNull();
  expect(
    averageRate([
      { bytes: 1000, seconds: 0.5 },
      { bytes: 3000, seconds: 1.5 },
    ]),
  ).toBe(2000);
});

test.each([
  [{ uri: 'file:///a/IMG.0001.MOV' }, 'video/quicktime'],
  [{ uri: 'file:///a/take.mov', mimeType: 'video/mp4' }, 'video/mp4'],
  [{ uri: 'blob:http://localhost:8787/5f', type: 'video' }, 'video/mp4'],
  [{ uri: 'content://media/12', type: 'audio' }, 'audio/mp4'],
  [{ uri: 'file:///a/x.constructor' }, 'image/jpeg'],
] as const)('%o goes up as %s', (asset, type) => {
  expect(uploadType(asset)).toBe(type);
});
