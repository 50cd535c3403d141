import { StyleSheet, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { FastImage } from '#/components/media/FastImage';
import { useTheme } from '#/components/theme';
import { mediaUrl } from '#/media';

export function PlaylistCover({ mediaId, size }: { mediaId: string | null | undefined; size: number }) {
  const theme = useTheme();
  return (
    <View
      style={[
        styles.disc,
        { width: size, height: size, borderRadius: size / 2, backgroundColor: theme.fill },
      ]}
    >
      {mediaId ? (
        <FastImage source={{ uri: mediaUrl(mediaId) }} style={StyleSheet.absoluteFill} />
      ) : (
        <Icon name="box" size={Math.round(0.42 * size)} color={theme.text2} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  disc: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
});
