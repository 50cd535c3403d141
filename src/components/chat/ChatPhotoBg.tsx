import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import type { ChatPhoto } from '#/lib/chat/chatPhotos';
import { memo } from '#/lib/memo';
import { useFileAddress } from '#/platform/files';
import { useFrameSize } from '#/platform/window';
import { FastImage } from '../media/FastImage';

interface Props {
  photo: ChatPhoto | null;
  /** The window, unless it stands in something smaller. */
  box?: { w: number; h: number };
  style?: StyleProp<ViewStyle>;
}

export const ChatPhotoBg = memo(function ChatPhotoBg({ photo, box, style }: Props) {
  const frame = useFrameSize();
  const address = useFileAddress(photo?.uri ?? null);
  if (!photo) return null;
  const { w, h } = box ?? { w: frame.width, h: frame.height };
  const transform = [
    { translateX: photo.tx * w },
    { translateY: photo.ty * h },
    { rotate: `${photo.r}deg` },
    { scale: photo.s },
  ];
  return (
    <View style={[styles.box, style]}>
      <View style={[covering(photo, { w, h }), { transform }]}>
        <FastImage source={{ uri: address }} style={StyleSheet.absoluteFill} />
      </View>
      <View style={[StyleSheet.absoluteFill, styles.scrim]} />
    </View>
  );
});

/** Where a photo lies that covers its box, before it is placed. */
export function covering(photo: Pick<ChatPhoto, 'w' | 'h'>, { w, h }: { w: number; h: number }) {
  const cover = Math.max(w / photo.w, h / photo.h);
  const [width, height] = [photo.w * cover, photo.h * cover];
  return { position: 'absolute', width, height, left: (w - width) / 2, top: (h - height) / 2 } as const;
}

const styles = StyleSheet.create({
  box: {
    ...StyleSheet.absoluteFill,
    overflow: 'hidden',
    backgroundColor: '#000000',
    pointerEvents: 'none',
  },
  scrim: { backgroundColor: 'rgba(0,0,0,0.22)' },
});
