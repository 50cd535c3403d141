import { expect, test } from 'vitest';
import { facePreset } from './presets';

const numbered = Array.from({ length: 30 }, (_, index) =>
  facePreset(`v${String(index + 1).padStart(2, '0')}`),
);

test('thirty ids, thirty cats', () => expect(new Set(numbered).size).toBe(30));

test.each([
  ['v31', 1],
  ['v61', 1],
  ['v45', 15],
  ['a1b2', 12],
  ['face-7', 7],
  ['v00', 1],
  ['cat', 1],
  ['', 1],
  [null, 1],
])('the id %s draws face %i', (id, number) => expect(facePreset(id)).toBe(numbered[number - 1]));
