import { memo } from '#/lib/memo';
import { addressed, pictureKey } from '#/lib/pictures/pictureKey';
import { PictureView, type PictureViewProps } from '#/platform/picture';
import { useTries } from './useTries';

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

/** A picture shown without a fade and kept in memory and on disk. One that didn't come is asked for again. */
export const FastImage = memo(function FastImage({ source, resizeMode = 'cover', ...rest }: Props) {
  const picture = typeof source === 'object' ? addressed(source?.uri, source?.cacheKey) : source;
  const { tries, setMissed } = useTries();
  return (
    <PictureView
      key={tries}
      {...rest}
      source={picture}
      contentFit={FITS[resizeMode]}
      recyclingKey={typeof picture === 'object' && picture ? pictureKey(picture.uri) : undefined}
      onLoad={(size) => {
        setMissed(false);
        rest.onLoad?.(size);
      }}
      onError={(message) => {
        setMissed(true);
        rest.onError?.(message);
      }}
    />
  );
});
