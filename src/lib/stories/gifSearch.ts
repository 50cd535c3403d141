import { serverAddress } from '#/config';
import { GIF_API } from '#/shared/gifService';

export interface GifItem {
  id: string;
  /** A still picture of it. */
  preview: string;
  url: string;
  w: number;
  h: number;
}

type Rendition = { url?: string; width?: string; height?: string } | undefined;

interface Found {
  id: string;
  images?: Record<string, Rendition>;
}

// A setting of the build. Expo puts its value in place of the name when it bundles.
const KEY = process.env.EXPO_PUBLIC_GIF_API_KEY || '';

const COUNT = 24;
const RATING = 'pg-13';

/** Without words: what is liked most now. */
export const searchGifs = (query: string) => find('gifs', query);
export const searchStickers = (query: string) => find('stickers', query);

async function find(kind: 'gifs' | 'stickers', query: string): Promise<GifItem[]> {
  const q = query.trim();
  const [list, words] = q ? ['search', { q }] : ['trending', {}];
  const fields = new URLSearchParams({
    api_key: KEY,
    ...words,
    limit: String(COUNT),
    rating: RATING,
    ...(q && { lang: 'en' }),
  });
  // Without a key the app's own server has a few.
  const service = KEY ? GIF_API : serverAddress('/gifs/v1');
  const reply = await fetch(`${service}/${kind}/${list}?${fields.toString()}`);
  if (!reply.ok) throw new Error(`GIPHY ${reply.status}`);
  const { data = [] } = (await reply.json()) as { data?: Found[] };
  return data.map(toItem).filter(({ url }) => url);
}

function toItem({ id, images = {} }: Found): GifItem {
  const moving = images.fixed_width ?? images.downsized ?? images.original;
  const still = images.fixed_width_still ?? images.fixed_height_still;
  const url = moving?.url ?? '';
  return {
    id,
    preview: still?.url || url,
    url,
    w: Number(moving?.width) || 200,
    h: Number(moving?.height) || 200,
  };
}
