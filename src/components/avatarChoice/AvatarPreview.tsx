import { useEffect, type ReactNode } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { mediaUrl } from '#/media';
import { NATIVE } from '#/platform/motion';
import { BuiltinAvatarFace } from '../faces/BuiltinAvatarFace';
import { CroppedImage } from '../media/CroppedImage';
import { FastImage } from '../media/FastImage';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useTheme } from '../theme';

/** A face of ours, a photo of this phone, or one that the server has. */
export type AvatarSelection =
  | { kind: 'builtin'; ref: string }
  | { kind: 'photo'; asset: PickedAsset; ref?: undefined }
  | { kind: 'photo'; ref: string; asset?: undefined };

interface Props {
  avatar: AvatarSelection | null;
  size: number;
  /** In place of a picture. */
  children?: ReactNode;
}

/** The picture that is being chosen; each new one pops up. */
export function AvatarPreview({ avatar, size, children }: Props) {
  const theme = useTheme();
  const scale = useAnimatedValue(1);
  const opacity = useAnimatedValue(1);
  const chosen = avatar && (avatar.ref ?? avatar.asset);
  useEffect(() => {
    if (!chosen) return;
    scale.setValue(0.4);
    opacity.setValue(0.2);
    Animated.parallel([
      Animated.spring(scale, { toValue: 1, friction: 5.5, tension: 160, useNativeDriver: NATIVE }),
      Animated.timing(opacity, { toValue: 1, duration: 160, useNativeDriver: NATIVE }),
    ]).start();
  }, [chosen, opacity, scale]);
  const circle = { width: size, height: size, borderRadius: size / 2, backgroundColor: theme.fill };
  return (
    <Animated.View style={{ opacity, transform: [{ scale }] }}>
      {!avatar && children}
      {avatar?.kind === 'builtin' && <BuiltinAvatarFace id={avatar.ref} size={size} />}
      {avatar?.kind === 'photo' && (
        <View style={[styles.photo, circle]}>
          {avatar.asset ? (
            <CroppedImage asset={avatar.asset} size={size} />
          ) : (
            <FastImage source={{ uri: mediaUrl(avatar.ref) }} style={StyleSheet.absoluteFill} />
          )}
        </View>
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({ photo: { overflow: 'hidden' } });
