import sharp from 'sharp';
import { expect, test } from 'vitest';
import { withServer } from './server';

const server = withServer();

interface Found {
  data: { images: Record<'fixed_width' | 'fixed_width_still', { url: string; width: string }> }[];
}
const search = async (path: string) =>
  (await (await fetch(`${server.address}/gifs/v1/${path}`)).json()) as Found;

test('GIFs and stickers are found by words, and their pictures open', async () => {
  expect((await search('gifs/trending?limit=24')).data).toHaveLength(12);
  expect((await search('gifs/search?q=nothing+like+this')).data).toEqual([]);
  const { data } = await search('stickers/search?q=Love&limit=1');
  expect(data).toHaveLength(1);

  const { fixed_width, fixed_width_still } = data[0]!.images;
  const open = async (url: string) =>
    sharp(Buffer.from(await (await fetch(url)).arrayBuffer()), { animated: true });
  const moving = await (await open(fixed_width.url)).metadata();
  expect([moving.format, moving.width]).toEqual(['webp', Number(fixed_width.width)]);
  expect(moving.pages).toBeGreaterThan(1);
  // Edges are smooth only where points may be half see-through.
  const { data: points } = await (
    await open(fixed_width_still.url)
  )
    .raw()
    .toBuffer({ resolveWithObject: true });
  expect(points.filter((value, at) => at % 4 === 3 && value > 0 && value < 255).length).toBeGreaterThan(100);
  expect((await fetch(fixed_width.url.replace('.webp', '.gif'))).status).toBe(200);
  expect((await (await open(fixed_width_still.url)).metadata()).pages ?? 1).toBe(1);
  expect((await fetch(fixed_width.url.replace('heart', 'nobody'))).status).toBe(404);
});
