/*
 * Checks where a framing settles after a gesture and how quarter turns add up.
 */
import { expect, test } from 'vitest';
import { fillScale, quarterTurn, snapFraming } from './framing';
import { UNFRAMED } from './records';

/**
 * Works out to 1 / 0.75, about 1.333, with a snapping range of 0.08 of that, about 0.107: 1.4
 * falls inside it, 1.2 does not.
 */
const portrait = fillScale(1, 0.75);

test.each([
  ['a pinch near 1', { scale: 1.1 }, 1, { scale: 1 }],
  ['a drag near the middle', { x: 0.05, y: -0.06 }, 1, { x: 0, y: 0 }],
  ['the same drag while enlarged', { scale: 1.5, x: 0.05 }, 1, { scale: 1.5, x: 0.05 }],
  ['a pinch near the fill', { scale: 1.4 }, portrait, { scale: portrait }],
  ['a pinch short of it', { scale: 1.2 }, portrait, { scale: 1.2 }],
  ['near 1 and near the fill', { scale: 1.1 }, 1.12, { scale: 1 }],
  ['a twist to 87', { rotate: 87 }, 1, { rotate: 90 }],
  ['a twist to 80', { rotate: 80 }, 1, { rotate: 80 }],
])('%s', (_name, given, fill, expected) => {
  expect(snapFraming({ ...UNFRAMED, ...given }, fill)).toEqual({ ...UNFRAMED, ...given, ...expected });
});

test('quarter turns go on past a full one', () => {
  // The slight tilt of 4 is rounded away by the first press, which gives 90 and not 94.
  let crop = { ...UNFRAMED, rotate: 4 };
  for (let press = 0; press < 4; press += 1) crop = quarterTurn(crop);
  expect(crop.rotate).toBe(360);
});
