import { useEffect } from 'react';
import { Animated, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { CroppedImage } from '#/components/media/CroppedImage';
import { BUILTIN_AVATARS } from '#/components/faces/builtinAvatars';
import { BuiltinAvatarFace } from '#/components/faces/BuiltinAvatarFace';
import { Icon } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { errorText } from '#/lib/errorText';
import { pickAvatarFromGallery, takeAvatarPhoto, type PickedAsset } from '#/lib/pickImage';
import { NATIVE } from '#/platform/motion';
import { ErrorText, Heading, LinkButton, PrimaryButton, Spacer, Sub } from '../kit';
import type { AvatarChoice, Register } from './useRegister';

const PREVIEW = 92;
const SOURCES = [
  { title: 'Take photo', icon: 'camera', pick: takeAvatarPhoto },
  { title: 'From gallery', icon: 'image', pick: pickAvatarFromGallery },
] as const;

export function avatarStep({ avatar, setAvatar, setError, error, busy, finishAvatar }: Register) {
  async function pickPhoto(pick: () => Promise<PickedAsset | null>) {
    setError('');
    try {
      const asset = await pick();
      if (asset) setAvatar({ kind: 'photo', asset });
    } catch (failure) {
      setError(errorText(failure, "Couldn't open that — try again"));
    }
  }
  return (
    <>
      <Heading>Add a profile photo</Heading>
      <Sub>Pick one of ours, or use your own. You can change this anytime later.</Sub>
      <Preview avatar={avatar} />
      <View style={styles.sources}>
        {SOURCES.map(({ title, icon, pick }) => (
          <SourceButton
            key={title}
            title={title}
            icon={icon}
            off={busy}
            onPress={() => void pickPhoto(pick)}
          />
        ))}
      </View>
      <ScrollView style={styles.faces} contentContainerStyle={styles.faceRows} nestedScrollEnabled>
        {BUILTIN_AVATARS.map(({ id }, index) => {
          const isChosen = avatar?.kind === 'builtin' && avatar.ref === id;
          return (
            <Pressable
              key={id}
              accessibilityRole="radio"
              accessibilityLabel={`Face ${index + 1}`}
              aria-checked={isChosen}
              disabled={busy}
              onPress={() => setAvatar({ kind: 'builtin', ref: id })}
              style={[styles.face, isChosen && styles.chosen]}
            >
              <BuiltinAvatarFace id={id} size={50} />
            </Pressable>
          );
        })}
      </ScrollView>
      <ErrorText>{error}</ErrorText>
      <Spacer />
      <PrimaryButton
        title={avatar ? 'Continue' : 'Continue without a photo'}
        onPress={() => void finishAvatar(false)}
        loading={busy}
      />
      {avatar && (
        <View style={styles.skip}>
          <LinkButton title="Skip for now" onPress={() => void finishAvatar(true)} />
        </View>
      )}
    </>
  );
}

function Preview({ avatar }: { avatar: AvatarChoice | null }) {
  const theme = useTheme();
  const scale = useAnimatedValue(1);
  const opacity = useAnimatedValue(1);
  const chosen = avatar?.kind === 'photo' ? avatar.asset : avatar?.ref;
  useEffect(() => {
    if (!chosen) return;
    scale.setValue(0.4);
    opacity.setValue(0.2);
    Animated.parallel([
      Animated.spring(scale, { toValue: 1, friction: 5.5, tension: 160, useNativeDriver: NATIVE }),
      Animated.timing(opacity, { toValue: 1, duration: 160, useNativeDriver: NATIVE }),
    ]).start();
  }, [chosen, opacity, scale]);
  const circle = [styles.circle, { backgroundColor: theme.fill }];
  return (
    <Animated.View style={[styles.preview, { opacity, transform: [{ scale }] }]}>
      {!avatar && <View style={[circle, { borderWidth: 1, borderColor: theme.hairline }]} />}
      {avatar?.kind === 'builtin' && <BuiltinAvatarFace id={avatar.ref} size={PREVIEW} />}
      {avatar?.kind === 'photo' && (
        <View style={circle}>
          <CroppedImage asset={avatar.asset} size={PREVIEW} />
        </View>
      )}
    </Animated.View>
  );
}

interface SourceProps {
  title: string;
  icon: 'camera' | 'image';
  off: boolean;
  onPress: () => void;
}

function SourceButton({ title, icon, off, onPress }: SourceProps) {
  const theme = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      disabled={off}
      onPress={onPress}
      style={[styles.source, { backgroundColor: theme.fill, borderColor: theme.hairline }]}
    >
      <Icon name={icon} size={18} color={theme.text} />
      <Text style={[styles.sourceText, { color: theme.text }]}>{title}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  preview: { alignSelf: 'center', marginTop: 6, marginBottom: 4 },
  circle: { width: PREVIEW, height: PREVIEW, borderRadius: PREVIEW / 2, overflow: 'hidden' },
  sources: { flexDirection: 'row', gap: 10, marginTop: 14, marginBottom: 16 },
  source: {
    flex: 1,
    height: 46,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderRadius: 12,
    borderWidth: 1,
  },
  sourceText: { fontSize: 14, fontWeight: '600' },
  // The fourth row is cut: there are more below.
  faces: { flexGrow: 0, flexShrink: 1, maxHeight: 232 },
  faceRows: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 12 },
  face: { width: 56, height: 56, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
  chosen: { borderWidth: 2.5, borderColor: '#ff7a4d' },
  skip: { alignItems: 'center', marginTop: 2 },
});
