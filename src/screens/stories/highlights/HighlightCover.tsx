import { StyleSheet, View } from 'react-native';
import { FastImage } from '#/components/media/FastImage';
import { useTheme } from '#/components/theme';
import { mediaUrl } from '#/media/key';

interface Props {
  mediaId: string | null | undefined;
  size: number;
  /** Without a picture the cover is only an outline. */
  outlined?: boolean;
}

export function HighlightCover({ mediaId, size, outlined = false }: Props) {
  const { fill, hairline } = useTheme();
  const disc = { width: size, height: size, borderRadius: size / 2 };
  if (mediaId) return <FastImage source={{ uri: mediaUrl(mediaId) }} style={[disc, styles.picture]} />;
  const look = outlined
    ? { borderWidth: StyleSheet.hairlineWidth, borderColor: hairline }
    : { backgroundColor: fill };
  return <View style={[disc, look]} />;
}

const styles = StyleSheet.create({ picture: { overflow: 'hidden' } });
