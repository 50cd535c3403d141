import { StyleSheet, View } from 'react-native';
import { StoryPicture } from '#/components/canvas/StoryPicture';
import { FastImage } from '#/components/media/FastImage';
import { useTheme } from '#/components/theme';
import type { HighlightPicture } from '#/contract/stories';
import { mediaUrl } from '#/media/key';

interface Props {
  highlight: HighlightPicture | null;
  size: number;
  /** Without a picture the cover is only an outline. */
  outlined?: boolean;
}

export function HighlightCover({ highlight, size, outlined = false }: Props) {
  const { fill, hairline } = useTheme();
  const { cover, cover_media_id } = highlight ?? {};
  const disc = { width: size, height: size, borderRadius: size / 2 };
  if (cover)
    return (
      <View style={[disc, styles.picture]}>
        <StoryPicture story={cover} size={size} />
      </View>
    );
  if (cover_media_id)
    return <FastImage source={{ uri: mediaUrl(cover_media_id) }} style={[disc, styles.picture]} />;
  const look = outlined
    ? { borderWidth: StyleSheet.hairlineWidth, borderColor: hairline }
    : { backgroundColor: fill };
  return <View style={[disc, look]} />;
}

const styles = StyleSheet.create({ picture: { overflow: 'hidden' } });
