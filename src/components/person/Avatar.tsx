import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { memo } from '#/lib/memo';
import { addressed, pictureKey } from '#/lib/pictures/pictureKey';
import { mediaUrl } from '#/media';
import { PictureView } from '#/platform/picture';
import { BuiltinAvatarFace } from '../faces/BuiltinAvatarFace';
import { useLoadedPhoto } from '../media/photoCache';
import { useTries } from '../media/useTries';
import { RingKivo } from '../rings/RingKivo';
import { DefaultAvatar } from './DefaultAvatar';

/** How a person chose to be shown. */
export interface PersonLook {
  avatarKind?: 'photo' | 'builtin' | null;
  /** Of a photo its media id, of a built-in face its id. */
  avatarRef?: string | null;
  /** The profile ring that the person wears. */
  ring?: string | null;
}

export interface AvatarProps extends PersonLook {
  size?: number;
  /** A picture to show instead of the person's photo. */
  uri?: string | null;
  /** Of the person. Nothing of it is drawn. */
  name?: string | null;
  style?: StyleProp<ViewStyle>;
}

/** A person: their photo, a built-in face or a silhouette, in the profile ring they wear. */
export const Avatar = memo(function Avatar({ ring, size = 44, style, ...face }: AvatarProps) {
  if (!ring) return <Face {...face} size={size} style={style} />;
  return (
    <View style={[circle(size), style]}>
      <RingKivo ring={ring} size={size} />
      <Face {...face} size={size} />
    </View>
  );
});

function Face({ avatarKind, avatarRef, uri, size, style }: AvatarProps & { size: number }) {
  if (avatarKind === 'builtin' && avatarRef) {
    return (
      <View style={[styles.center, { width: size, height: size }, style]}>
        <BuiltinAvatarFace id={avatarRef} size={size} />
      </View>
    );
  }
  const address = uri || (avatarKind === 'photo' && avatarRef ? mediaUrl(avatarRef) : null);
  return (
    <View style={[styles.center, styles.clip, circle(size), style]}>
      {address ? <Photo address={address} /> : <DefaultAvatar size={size} />}
    </View>
  );
}

/**
 * The decoded photo takes the place of the same one from the cache, in the same view: nothing flashes. One that didn't
 * come is asked for again.
 */
function Photo({ address }: { address: string }) {
  const { tries, setMissed } = useTries();
  const source = useLoadedPhoto(address, tries) ?? addressed(address);
  return (
    <PictureView
      key={tries}
      source={source}
      recyclingKey={pictureKey(address)}
      onLoad={() => setMissed(false)}
      onError={() => setMissed(true)}
      style={styles.fill}
    />
  );
}

function circle(size: number) {
  return { width: size, height: size, borderRadius: size / 2 };
}

const styles = StyleSheet.create({
  center: { alignItems: 'center', justifyContent: 'center' },
  clip: { overflow: 'hidden' },
  fill: { width: '100%', height: '100%' },
});
