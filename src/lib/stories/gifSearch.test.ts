/*
 * Runs both searches against a stubbed fetch, then checks the addresses asked for and the items
 * made from the reply.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { searchGifs, searchStickers } from './gifSearch';

vi.mock('#/config', () => ({ serverAddress: (path: string) => `http://server${path}` }));
afterEach(() => vi.unstubAllGlobals());

function answer(status: number, body: object) {
  const asked = vi.fn(async (_address: string) => new Response(JSON.stringify(body), { status }));
  vi.stubGlobal('fetch', asked);
  return asked;
}

test('words are searched for without their blanks, and blanks alone bring what is trending', async () => {
  const asked = answer(200, {});
  // The reply has no `data`, which counts as an empty list.
  expect(await searchGifs(' big wave ')).toEqual([]);
  await searchStickers('  ');
  expect(asked.mock.calls.map(([address]) => address)).toEqual([
    'http://server/gifs/v1/gifs/search?api_key=&q=big+wave&limit=24&rating=pg-13&lang=en',
    'http://server/gifs/v1/stickers/trending?api_key=&limit=24&rating=pg-13',
  ]);
});

test('a result needs a picture, not its size', async () => {
  // Item a has no rendition, so it gets no address and is filtered out. For b the width '0' and
  // the absent height both turn falsy as numbers, and each becomes 200.
  answer(200, {
    data: [{ id: 'a' }, { id: 'b', images: { downsized: { url: 'b.gif', width: '0' } } }],
  });
  expect(await searchGifs('')).toEqual([{ id: 'b', preview: 'b.gif', url: 'b.gif', w: 200, h: 200 }]);
  answer(429, {});
  await expect(searchGifs('')).rejects.toThrow('GIPHY 429');
});
