/*
 * Tries the framing of an avatar and shows the outcome. One button frames a fixed photo, the other
 * picks one first, and both promises end in the same handler. That handler updates the preview, a
 * word on how it went and the crop as JSON.
 */
import { useState } from 'react';
import { Pressable, Text } from 'react-native';
import { AvatarCropHost } from '#/components/media/AvatarCropper';
import { CroppedImage } from '#/components/media/CroppedImage';
import { cropAvatar, type PickedAsset } from '#/lib/pictures/avatarCropper';
import { pickAvatarFromGallery } from '#/lib/pictures/pickImage';
import { PHOTO } from '../photo';
import type { GalleryPage } from '../types';

const PICKED: PickedAsset = { uri: PHOTO, width: 300, height: 400 };

function Framing() {
  // Holds the last framed picture for the preview. The first button still passes PICKED, so it
  // starts from the original photo and not from this result.
  const [asset, setAsset] = useState(PICKED);
  const [told, setTold] = useState('');
  // Null means cancelled: the word changes, but the earlier picture and its crop stay.
  const show = (framed: PickedAsset | null) => {
    setTold(framed ? 'framed' : 'cancelled');
    if (framed) setAsset(framed);
  };
  return (
    <>
      <AvatarCropHost />
      <CroppedImage asset={asset} size={120} />
      <Pressable accessibilityRole="button" onPress={() => void cropAvatar(PICKED).then(show)}>
        <Text style={{ color: '#4a90ff' }}>Frame the photo</Text>
      </Pressable>
      <Pressable accessibilityRole="button" onPress={() => void pickAvatarFromGallery().then(show)}>
        <Text style={{ color: '#4a90ff' }}>Pick a photo</Text>
      </Pressable>
      <Text style={{ color: '#888888' }}>{told}</Text>
      <Text testID="crop" style={{ color: '#888888' }}>
        {JSON.stringify(asset.crop ?? null)}
      </Text>
    </>
  );
}

export const page: GalleryPage = {
  title: 'cropper',
  items: [
    { name: 'framing', draw: Framing },
    {
      name: 'turned by 90',
      // As shares of the unturned 300 by 400 photo, the crop is 300 wide and 0.75 * 400 = 300
      // high, starting 0.125 * 400 = 50 from the top: a centred square.
      draw: () => (
        <CroppedImage asset={{ ...PICKED, crop: { x: 0, y: 0.125, w: 1, h: 0.75, rot: 90 } }} size={120} />
      ),
    },
  ],
};
