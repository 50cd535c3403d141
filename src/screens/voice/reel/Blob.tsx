import { Image, type ViewStyle } from 'react-native';
import blob from '../../../../assets/aurora-blob.png';

/** The style of the view around all blobs of a page. */
export const blobLayer: ViewStyle = {};

/** The soft blob in one colour. */
export function Blob({ color, size }: { color: string; size: number }) {
  return (
    <Image
      source={blob}
      fadeDuration={0}
      resizeMethod="resize"
      tintColor={color}
      style={{ width: size, height: size }}
    />
  );
}
