import { memo } from '#/lib/memo';
import { PictureView, type PictureAddress, type PictureViewProps } from '#/platform/picture';

interface Props extends Omit<PictureViewProps, 'source' | 'contentFit' | 'recyclingKey'> {
  /** An address of the server or of this device, or one of the app's own pictures. */
  source: { uri?: string | null; cacheKey?: string } | number | null;
  resizeMode?: keyof typeof FITS;
}

const FITS = {
  cover: 'cover',
  contain: 'contain',
  stretch: 'fill',
  center: 'none',
  repeat: 'cover',
} as const;

/** A picture shown without a fade and kept in memory and on disk. */
export const FastImage = memo(function FastImage({ source, resizeMode = 'cover', ...rest }: Props) {
  const picture = typeof source === 'object' ? addressed(source?.uri, source?.cacheKey) : source;
  return (
    <PictureView
      {...rest}
      source={picture}
      contentFit={FITS[resizeMode]}
      recyclingKey={typeof picture === 'object' && picture ? pictureKey(picture.uri) : undefined}
    />
  );
});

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
