import { StyleSheet, View } from 'react-native';
import { AvatarPreview } from '#/components/avatarChoice/AvatarPreview';
import { FaceGrid } from '#/components/avatarChoice/FaceGrid';
import { PhotoButtons } from '#/components/avatarChoice/PhotoButtons';
import { ErrorText, Heading, LinkButton, PrimaryButton, Spacer, Sub } from '#/components/form';
import { useTheme } from '#/components/theme';
import type { Register } from './useRegister';

const PREVIEW = 92;

export function avatarStep({ avatar, setAvatar, setError, error, busy, finishAvatar }: Register) {
  return (
    <>
      <Heading>Add a profile photo</Heading>
      <Sub>Pick one of ours, or use your own. You can change this anytime later.</Sub>
      <View style={styles.preview}>
        <AvatarPreview avatar={avatar} size={PREVIEW}>
          <Nothing />
        </AvatarPreview>
      </View>
      <PhotoButtons
        disabled={busy}
        onPicked={(asset) => setAvatar({ kind: 'photo', asset })}
        onError={setError}
      />
      <FaceGrid
        chosen={avatar?.kind === 'builtin' ? avatar.ref : null}
        disabled={busy}
        onChoose={(ref) => setAvatar({ kind: 'builtin', ref })}
      />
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

function Nothing() {
  const { fill, hairline } = useTheme();
  return <View style={[styles.nothing, { backgroundColor: fill, borderColor: hairline }]} />;
}

const styles = StyleSheet.create({
  preview: { alignSelf: 'center', marginTop: 6, marginBottom: 4 },
  nothing: { width: PREVIEW, height: PREVIEW, borderRadius: PREVIEW / 2, borderWidth: 1 },
  skip: { alignItems: 'center', marginTop: 2 },
});
