import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { wallpaperXml } from '#/art/wallpapers';
import { memo } from '#/lib/memo';
import { SvgPicture } from '#/platform/picture';

interface Props {
  id: string;
  /** The colour of the paper, which shows alone where the id names no wallpaper. */
  paper: string;
  style?: StyleProp<ViewStyle>;
}

/** A printed paper behind a chat. */
export const ChatWallpaper = memo(function ChatWallpaper({ id, paper, style }: Props) {
  const xml = wallpaperXml(id);
  return (
    <View style={[styles.paper, { backgroundColor: paper }, style]}>{xml && <SvgPicture xml={xml} />}</View>
  );
});

const styles = StyleSheet.create({
  paper: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
});
