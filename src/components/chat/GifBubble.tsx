import type { Gif } from '#/shared/gifToken';
import { FastImage } from '../media/FastImage';
import { useTheme } from '../theme';

/** Height over width. Apps write no taller ones, but somebody else's message could fill the chat. */
const TALLEST = 3;

export function GifBubble({ gif: { ar, sticker, url }, mine }: { gif: Gif; mine: boolean }) {
  const { hairline } = useTheme();
  const width = sticker ? 150 : 200;
  return (
    <FastImage
      source={{ uri: url }}
      resizeMode="contain"
      accessibilityLabel={sticker ? 'Sticker' : 'GIF'}
      style={{
        width,
        height: Math.round(width * Math.min(ar, TALLEST)),
        borderRadius: sticker ? 0 : 16,
        backgroundColor: sticker ? 'transparent' : hairline,
        alignSelf: mine ? 'flex-end' : 'flex-start',
      }}
    />
  );
}
