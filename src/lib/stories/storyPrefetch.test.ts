/*
 * Records which addresses the prefetch asks for while the key and the failing picture are switched
 * between calls. The set of fetched addresses lives on in the module, so each step builds on those
 * before it.
 */
import { expect, test, vi } from 'vitest';
import type { StoryGroup } from '#/contract/stories';
import { prefetchStoryGroups } from './storyPrefetch';

/**
 * Hoisted because the mock factories are lifted above the imports and use it.
 */
const pictures = vi.hoisted(() => ({ key: 'k1', asked: [] as string[], broken: '' }));
vi.mock('#/media', () => ({ mediaUrl: (id?: string) => (id ? `/media/${id}?k=${pictures.key}` : '') }));
vi.mock('#/platform/picture', () => ({
  prefetchPicture: async ({ uri, cacheKey }: { uri: string; cacheKey: string }) => {
    expect(uri.startsWith(`${cacheKey}?`)).toBe(true);
    pictures.asked.push(uri);
    if (uri.includes(pictures.broken)) throw new Error('offline');
  },
}));

const group = (...items: object[]) => ({ items }) as StoryGroup;

async function fetchedFor(groups: StoryGroup[] | null): Promise<string[]> {
  pictures.asked = [];
  prefetchStoryGroups(groups);
  // Gives a rejected fetch its turn to take the address off the fetched ones before the next call.
  await Promise.resolve();
  return pictures.asked;
}

test('the first photos of each author are fetched once, and again after a failure or under a new key', async () => {
  const groups = [
    group(
      { media_id: 'a' },
      { media_id: 'b', kind: 'video' },
      { kind: 'image' },
      { media_id: 'c' },
      { media_id: 'd' },
    ),
    group({ media_id: 'e', kind: 'image' }),
  ];
  pictures.broken = '/c';
  // Only the first four items count, which leaves out d; b is a video, and the third item has no
  // medium.
  expect(await fetchedFor(groups)).toEqual(['/media/a?k=k1', '/media/c?k=k1', '/media/e?k=k1']);
  pictures.broken = 'none';
  expect(await fetchedFor(groups)).toEqual(['/media/c?k=k1']);
  pictures.key = 'k2';
  expect(await fetchedFor(groups)).toHaveLength(3);
  expect(await fetchedFor(null)).toEqual([]);
  // The group without items throws, which ends the whole run quietly before f is reached.
  expect(await fetchedFor([{} as StoryGroup, group({ media_id: 'f' })])).toEqual([]);
});
