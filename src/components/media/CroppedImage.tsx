/*
 * Enlarges and shifts the whole photo behind a square that hides the overflow, so that just the
 * cropped part shows.
 */
import { View } from 'react-native';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { PHOTO_GROUND } from '#/shared/photoGround';
import { FastImage } from './FastImage';

interface Props {
  asset: PickedAsset;
  size: number;
}

/** A picked photo as its crop frames it, before the server has cut it. */
export function CroppedImage({ asset: { uri, crop }, size }: Props) {
  const square = { width: size, height: size, overflow: 'hidden', backgroundColor: PHOTO_GROUND } as const;
  // Also catches a crop with a zero side, by which the sizes below would be divided.
  if (!crop?.w || !crop.h) {
    return (
      <View style={square}>
        <FastImage source={{ uri }} style={{ width: size, height: size }} />
      </View>
    );
  }
  // The crop counts in fractions of the photo. For size 100, w 0.5 and x 0.25 the photo is 200
  // wide, its crop's centre lies at 0.5, and left is 50 - 100 = -50.
  const [width, height] = [size / crop.w, size / crop.h];
  const centre = { x: crop.x + crop.w / 2, y: crop.y + crop.h / 2 };
  const place = {
    position: 'absolute',
    width,
    height,
    left: size / 2 - centre.x * width,
    top: size / 2 - centre.y * height,
  } as const;
  // Turns about the crop's centre, which lies in the middle of the square and so stays there.
  const turned = crop.rot && {
    transform: [{ rotate: `${crop.rot}deg` }],
    transformOrigin: [centre.x * width, centre.y * height, 0],
  };
  return (
    <View style={square}>
      <FastImage source={{ uri }} resizeMode="stretch" style={[place, turned || null]} />
    </View>
  );
}
