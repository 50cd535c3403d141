import { expect, test, vi } from 'vitest';
import { clampAspect, fitFor, knownAspect } from './momentAspect';

vi.mock('#/media', () => ({ mediaUrl: () => null }));
vi.mock('#/platform/picture', () => ({}));

test('boxes keep within their bounds, and media fills one that is nearly its shape', () => {
  expect([3, 0.3, 1].map(clampAspect)).toEqual([2, 0.5625, 1]);
  expect([1.2, 1.25, 1.3].map((media) => fitFor(1, media))).toEqual(['cover', 'cover', 'contain']);
  expect(fitFor(0.8, null)).toBe('contain');
  expect(knownAspect({ id: 'a', aspect: 0.5 })).toBe(0.5);
  expect(knownAspect(null)).toBeNull();
});
