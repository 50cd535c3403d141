// Settings of the build. Expo puts their values in place of these names when it bundles; the server reads them, too.
export const GIF_API = process.env.EXPO_PUBLIC_GIF_API_URL || 'https://api.giphy.com/v1';
export const GIF_MEDIA = process.env.EXPO_PUBLIC_GIF_MEDIA_URL || 'https://media.giphy.com';

const HOST = /^https?:\/\/([a-z\d.-]+(?::\d+)?)(?![^/?#])/i;
const hostOf = (url: string) => HOST.exec(url)?.[1]?.toLowerCase();
/** The service has many servers beneath its name. */
const HOSTS = ['giphy.com', hostOf(GIF_API), hostOf(GIF_MEDIA)];
/** A picture of the app's own server, which has another name on another phone. */
const OWN = /^(?:https?:\/\/[^/]+)?(\/gifs\/v1\/(?:gifs|stickers)\/files\/[\w-]+\.(?:gif|webp))$/;

/**
 * Where a GIF over a photo or video comes from: an address of the GIF service, or a path on the app's own server. Null
 * for anything else, as whoever looks at it would call an address that its author chose.
 */
export function gifSource(url: string): string | null {
  const host = hostOf(url);
  if (host && HOSTS.some((known) => known && (host === known || host.endsWith(`.${known}`)))) return url;
  return OWN.exec(url)?.[1] ?? null;
}
