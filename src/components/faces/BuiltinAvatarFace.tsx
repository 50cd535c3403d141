import type { StyleProp, ViewStyle } from 'react-native';
import { memo } from '#/lib/memo';
import { SvgPicture } from '#/platform/picture';
import { BOBBLE, Cat, FACE_HEIGHT } from './cat';
import { facePreset, type FacePreset } from './presets';

interface Props {
  /** "v01" to "v30". */
  id?: string | null;
  size?: number;
  style?: StyleProp<ViewStyle>;
}

/** Every face is written once; the same text is then decoded once too. */
const drawn = new Map<FacePreset, string>();

export const BuiltinAvatarFace = memo(function BuiltinAvatarFace({ id, size = 44, style }: Props) {
  const above = (size * BOBBLE) / FACE_HEIGHT;
  return (
    <SvgPicture
      xml={picture(facePreset(id))}
      width={size}
      height={size + above}
      style={[{ marginTop: -above }, style]}
    />
  );
});

function picture(face: FacePreset): string {
  const kept = drawn.get(face);
  if (kept) return kept;
  const xml = Cat(face);
  drawn.set(face, xml);
  return xml;
}
