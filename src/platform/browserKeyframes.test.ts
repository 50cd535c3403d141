import { expect, test } from 'vitest';
import { browserKeyframes } from './browserKeyframes';

test('rows before 0 hold, rows beyond 1 are cut where they cross it', () => {
  const rows = browserKeyframes({ offsets: [0.2, 0.8, 1.2], x: [10, 20, 40], opacity: [0, 1, 0] });
  expect(rows).toEqual([
    { offset: 0, transform: 'translate(10px, 0px)', opacity: 0 },
    { offset: 0.2, transform: 'translate(10px, 0px)', opacity: 0 },
    { offset: 0.8, transform: 'translate(20px, 0px)', opacity: 1 },
    { offset: 1, transform: `translate(${20 + 20 * ((1 - 0.8) / (1.2 - 0.8))}px, 0px)`, opacity: 0.5 },
  ]);
});

test('every row names the same entries, and those that change nothing are left out', () => {
  const rows = browserKeyframes({ offsets: [0, 1], rotation: [0, 720], scale: 1, scaleY: [1, 0.9] });
  expect(rows.map((row) => row.transform)).toEqual([
    'translate(0px, 0px) rotate(0deg) scale(1, 1)',
    'translate(0px, 0px) rotate(720deg) scale(1, 0.9)',
  ]);
});
