import type { PictureAddress } from '#/platform/picture';

/** What a picture is kept under: its address without the query, which carries a key that changes. */
export function pictureKey(uri: string): string {
  return uri.split('?', 1)[0] ?? uri;
}

/** Only addresses of our media lose their query; elsewhere it may say which picture is meant. */
export function addressed(uri: string | null | undefined, cacheKey?: string): PictureAddress | null {
  if (!uri) return null;
  if (cacheKey) return { uri, cacheKey };
  return uri.includes('/media/') && uri.includes('?') ? { uri, cacheKey: pictureKey(uri) } : { uri };
}
