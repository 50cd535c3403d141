import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { memo } from '#/lib/memo';
import { useFrameSize } from '#/platform/window';
import { FastImage } from '../media/FastImage';

/** A photo of this phone behind a chat, and how it was placed there. */
export interface ChatPhoto {
  uri: string;
  /** Of the picture, in pixels. */
  w: number;
  h: number;
  /** Its shift, in parts of the box. */
  tx: number;
  ty: number;
  /** 1 covers the box. */
  s: number;
  /** Degrees. */
  r: number;
}

interface Props {
  photo: ChatPhoto | null;
  /** The window, unless it stands in something smaller. */
  box?: { w: number; h: number };
  style?: StyleProp<ViewStyle>;
}

export const ChatPhotoBg = memo(function ChatPhotoBg({ photo, box, style }: Props) {
  const frame = useFrameSize();
  if (!photo) return null;
  const { w, h } = box ?? { w: frame.width, h: frame.height };
  const cover = Math.max(w / photo.w, h / photo.h);
  const [width, height] = [photo.w * cover, photo.h * cover];
  const place = {
    position: 'absolute',
    width,
    height,
    left: (w - width) / 2,
    top: (h - height) / 2,
  } as const;
  const transform = [
    { translateX: photo.tx * w },
    { translateY: photo.ty * h },
    { rotate: `${photo.r}deg` },
    { scale: photo.s },
  ];
  return (
    <View style={[styles.box, style]}>
      <View style={[place, { transform }]}>
        <FastImage source={{ uri: photo.uri }} style={StyleSheet.absoluteFill} />
      </View>
      <View style={[StyleSheet.absoluteFill, styles.scrim]} />
    </View>
  );
});

const styles = StyleSheet.create({
  box: {
    ...StyleSheet.absoluteFill,
    overflow: 'hidden',
    backgroundColor: '#000000',
    pointerEvents: 'none',
  },
  scrim: { backgroundColor: 'rgba(0,0,0,0.22)' },
});
