/*
 * Checks how stored layers become something that can be drawn: defaults for places and framings,
 * the path of a stroke, and which GIF addresses are accepted.
 */
import { expect, test, vi } from 'vitest';
import type { StoryOverlay } from '#/contract/overlays';
import { framingOf, framingTransform, gifAddress, placeOf, storedGif, strokePath } from './records';

vi.mock('#/config', () => ({
  serverAddress: (path: string) => `https://there.example${path}`,
}));

test('only absent places and framings take their defaults', () => {
  expect(placeOf({})).toEqual({ x: 0.5, y: 0.5, scale: 1, rotate: 0 });
  expect(placeOf({ x: 0, y: 0 })).toMatchObject({ x: 0, y: 0 });
  // A framing's scale of 0 counts as absent and becomes 1. The shifts are fractions of the box:
  // 0.1 of 400 is 40, and -0.5 of 600 is -300. The turn of 450 is not reduced.
  const layers = [{ type: 'crop', scale: 0, x: 0.1, y: -0.5, rotate: 450 }] as StoryOverlay[];
  expect(framingTransform(framingOf(layers), { w: 400, h: 600 })).toEqual([
    { translateX: 40 },
    { translateY: -300 },
    { scale: 1 },
    { rotate: '450deg' },
  ]);
});

test('a stroke needs two points, and has them in its box', () => {
  expect(strokePath([[0.1, 0.25]], { w: 120, h: 162 })).toBe('');
  const path = strokePath(
    [
      [0.1, 0.25],
      [1, 0],
    ],
    { w: 120, h: 162 },
  );
  // Points are fractions of the box as well: 0.1 of 120 is 12.0 and 0.25 of 162 is 40.5.
  expect(path).toBe('M12.0 40.5 L120.0 0.0');
});

test("a GIF of the app's server is found from a phone that knows it by another name", () => {
  // The host is dropped when the address is stored, and the mocked `serverAddress` puts its own in
  // front.
  const kept = storedGif('https://here.example/gifs/v1/gifs/files/wave.gif');
  expect(gifAddress(kept)).toBe('https://there.example/gifs/v1/gifs/files/wave.gif');
});

// What counts is the host itself: the service's name in front of another domain, at the end of a
// longer one or before an @ is not enough.
test.each([
  ['https://media3.giphy.com/media/v1.Y2lk/aB3d/200w.gif?cid=1&rid=200w.gif', true],
  ['https://i.giphy.com/aB3d.gif', true],
  ['https://tracker.example/a.gif', false],
  ['https://giphy.com.tracker.example/a.gif', false],
  ['https://notgiphy.com/a.gif', false],
  ['https://media.giphy.com@tracker.example/a.gif', false],
  ['https://tracker.example\\media.giphy.com/a.gif', false],
  ['https://tracker.example/gifs/v1/gifs/files/../a.gif', false],
  ['//tracker.example/a.gif', false],
  ['/media/secret', false],
])('a layer with the GIF %s is drawn: %s', (url, isDrawn) => {
  expect(gifAddress(storedGif(url))).toBe(isDrawn ? url : null);
});

test('a build with another GIF service draws the GIFs of that one, too', async () => {
  vi.stubEnv('EXPO_PUBLIC_GIF_API_URL', 'https://gifs.example/v1');
  vi.stubEnv('EXPO_PUBLIC_GIF_MEDIA_URL', 'http://pictures.example:8080');
  // Makes the import below evaluate the module anew under the stubbed settings, instead of handing
  // back an instance that was loaded earlier.
  vi.resetModules();
  const { gifSource } = await import('#/shared/gifService');
  vi.unstubAllEnvs();
  const told = [
    'https://eu.gifs.example/a.gif',
    'http://pictures.example:8080/a.gif',
    'https://a.example/a.gif',
  ];
  expect(told.map((url) => gifSource(url) !== null)).toEqual([true, true, false]);
});
