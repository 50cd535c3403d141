/*
 * Checks the rings' data together with the fades and pictures made from it. The expected numbers
 * depend on the art, so a changed pulse, flicker or `core` mark can call for new ones here.
 */
import { expect, test } from 'vitest';
import { RING_ART } from './art';
import { fadeOf } from './motion';
import { shownLayers, stillPicture } from './pictures';

/**
 * Layers count from 1 here, so fire's layer 1 is index 0. An unknown ring or number throws, which
 * names the culprit.
 */
function layer(ring: string, number: number) {
  const found = RING_ART.get(ring)?.layers[number - 1];
  if (!found) throw new Error(`${ring} has no layer ${number}`);
  return found;
}

test.each([
  ['neon', 1, 0.725],
  ['orbital', 3, 0.9816],
  ['fire', 1, 0.9522],
])('where nothing moves, %s shows layer %i at %f', (ring, number, opacity) =>
  expect(fadeOf(layer(ring, number))?.outputRange[0]).toBeCloseTo(opacity, 4),
);

test('a flicker runs through its levels and ends where it began', () => {
  const levels = fadeOf(layer('fire', 1))?.outputRange ?? [];
  // 3 × 11 levels and one more point that repeats the first.
  expect(levels).toHaveLength(34);
  expect(levels.at(-1)).toBe(levels[0]);
  expect(Math.min(...levels)).toBeGreaterThanOrEqual(0.5);
});

test('small avatars wear the core of their ring', () => {
  const neon = RING_ART.get('neon') ?? { layers: [] };
  expect(shownLayers(neon, 33)).toHaveLength(2);
  expect(shownLayers(neon, 34)).toHaveLength(3);
});

test('in one picture, the layers of a ring keep their own gradients', () => {
  for (const [ring, { layers }] of RING_ART) {
    const xml = stillPicture(layers);
    const ids = Array.from(xml.matchAll(/ id="(\w+)"/g), ([, id]) => id);
    const used = new Set(Array.from(xml.matchAll(/url\(#(\w+)\)/g), ([, id]) => id));
    // No id occurs twice, and below, each definition is used and each reference has one.
    expect(new Set(ids).size, ring).toBe(ids.length);
    expect(new Set(ids), ring).toEqual(used);
  }
});
