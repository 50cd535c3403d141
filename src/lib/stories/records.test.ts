import { expect, test, vi } from 'vitest';
import type { StoryOverlay } from '#/contract/overlays';
import { framingOf, framingTransform, gifAddress, placeOf, storedGif, strokePath } from './records';

vi.mock('#/config', () => ({
  SERVER_URL: 'https://here.example/',
  serverAddress: (path: string) => `https://there.example${path}`,
}));

test('only absent places and framings take their defaults', () => {
  expect(placeOf({})).toEqual({ x: 0.5, y: 0.5, scale: 1, rotate: 0 });
  expect(placeOf({ x: 0, y: 0 })).toMatchObject({ x: 0, y: 0 });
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
  expect(path).toBe('M12.0 40.5 L120.0 0.0');
});

test("a GIF of the app's server is found from a phone that knows it by another name", () => {
  const kept = storedGif('https://here.example/gifs/v1/gifs/files/wave.gif');
  expect(gifAddress(kept)).toBe('https://there.example/gifs/v1/gifs/files/wave.gif');
  const foreign = 'https://here.example.org/a.gif';
  expect(gifAddress(storedGif(foreign))).toBe(foreign);
});
