/*
 * Checks the photo cache against a mocked `preloadPicture`, so the number and form of its calls
 * show what was asked for. The cached photos live at module level and are not emptied between
 * tests, which is why each test uses ids of its own. Only the mock starts afresh each time.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { preloadPicture } from '#/platform/picture';
import { keptPhoto, loadPhoto } from './photoCache';

vi.mock('#/platform/picture', () => ({ preloadPicture: vi.fn() }));

const preload = vi.mocked(preloadPicture);
const photo = (id: string, key = 'k1') => `https://kivo.example/media/${id}?k=${key}`;

beforeEach(() => {
  preload.mockReset();
  // Each call makes a new object, so the later `toBe(first)` proves that the very same photo was
  // kept.
  preload.mockImplementation(async () => ({ width: 10, height: 10 }));
});

test('a photo is loaded once, whatever key its address carries', async () => {
  const [first, second] = await Promise.all([loadPhoto(photo('a')), loadPhoto(photo('a', 'k2'))]);
  expect(preload).toHaveBeenCalledExactlyOnceWith({
    uri: photo('a'),
    cacheKey: 'https://kivo.example/media/a',
  });
  expect(second).toBeNull();
  expect(keptPhoto(photo('a', 'k3'))).toBe(first);
});

test('one that could not be loaded is tried again by the next avatar', async () => {
  preload.mockRejectedValueOnce(new Error('gone'));
  expect(await loadPhoto(photo('b'))).toBeNull();
  expect(await loadPhoto(photo('b'))).not.toBeNull();
});

test('files of this device are left to the picture view', async () => {
  expect(await loadPhoto('file:///cache/me.jpg')).toBeNull();
  expect(preload).not.toHaveBeenCalled();
});

test('the photo that was loaded first makes room, however lately it was shown', async () => {
  // Filling all 200 places pushes out whatever earlier tests left, so `p0` is now the oldest;
  // reading it doesn't renew its place.
  for (let id = 0; id < 200; id += 1) await loadPhoto(photo(`p${id}`));
  expect(keptPhoto(photo('p0'))).not.toBeNull();
  await loadPhoto(photo('one more'));
  expect(keptPhoto(photo('p0'))).toBeNull();
  expect(keptPhoto(photo('p1'))).not.toBeNull();
});
