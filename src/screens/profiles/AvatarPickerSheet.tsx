import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { AvatarPreview, type AvatarSelection } from '#/components/avatarChoice/AvatarPreview';
import { FaceGrid } from '#/components/avatarChoice/FaceGrid';
import { PhotoButtons } from '#/components/avatarChoice/PhotoButtons';
import { useCloseLayer } from '#/components/page/openPages';
import { Avatar } from '#/components/person/Avatar';
import { Sheet } from '#/components/sheets/Sheet';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { useShown } from '#/components/useShown';
import type { AvatarChange, Profile } from '#/contract/people';
import { errorText } from '#/lib/errorText';
import { showToast } from '#/lib/toastBus';
import { mediaUrl } from '#/media';
import { uploadMedia } from '#/media/upload';
import { prefetchPicture } from '#/platform/picture';
import { social } from '#/social';

interface Shared {
  token: string;
  /** The picture in use. */
  current: Pick<Profile, 'avatar_kind' | 'avatar_ref'>;
  name?: string;
  onClose: () => void;
}
type Saving =
  | { deferCommit?: false; onSaved?: (saved: Profile) => void }
  /** The caller saves the change, with others. */
  | { deferCommit: true; onSaved: (change: AvatarChange) => void };

type Props = Shared & Saving & { open: boolean; title?: string };

const PREVIEW = 96;

/** A new profile picture: a photo, one of our faces, or none. */
export function AvatarPickerSheet({ open, title = 'Profile photo', ...props }: Props) {
  const [saving, setSaving] = useState(false);
  // Each opening begins with the picture in use.
  const [begun, setBegun] = useState({ open, turn: 0 });
  if (begun.open !== open) setBegun({ open, turn: begun.turn + Number(open) });
  // Closes when the user is led elsewhere, also while a picture is being saved.
  useCloseLayer(open, props.onClose);
  return (
    <Sheet open={open} onClose={() => !saving && props.onClose()} title={title} tall>
      <Picker key={begun.turn} {...props} saving={saving} onSaving={setSaving} />
    </Sheet>
  );
}

type PickerProps = Shared & Saving & { saving: boolean; onSaving: (saving: boolean) => void };

function Picker(props: PickerProps) {
  const { token, current, name = 'You', saving, onSaving, onClose } = props;
  const theme = useTheme();
  const [avatar, setAvatar] = useState(() => selectionOf(current));
  const [changed, setChanged] = useState(false);
  const [error, setError] = useState('');
  const isShown = useShown(true);

  function choose(next: AvatarSelection | null) {
    setAvatar(next);
    setChanged(true);
    setError('');
  }
  async function save() {
    onSaving(true);
    setError('');
    try {
      const change = await changeOf(token, avatar);
      if (props.deferCommit) props.onSaved(change);
      else props.onSaved?.(await social.updateProfile(token, change));
      if (isShown.current) onClose();
    } catch (failure) {
      if (isShown.current) setError(errorText(failure, "Couldn't save that — try again"));
      else showToast("Couldn't save your profile photo");
    }
    onSaving(false);
  }
  return (
    <ScrollView keyboardShouldPersistTaps="handled">
      <View style={styles.preview}>
        <AvatarPreview avatar={avatar} size={PREVIEW}>
          <Avatar size={PREVIEW} name={name} />
        </AvatarPreview>
        <Text style={[styles.caption, { color: theme.text2 }]}>
          {changed ? 'Preview — not saved yet' : 'Your current photo'}
        </Text>
      </View>
      <PhotoButtons
        disabled={saving}
        onPicked={(asset) => choose({ kind: 'photo', asset })}
        onError={setError}
      />
      <Text style={[styles.label, { color: theme.text3 }]}>Or pick one of ours</Text>
      <FaceGrid
        chosen={avatar?.kind === 'builtin' ? avatar.ref : null}
        disabled={saving}
        onChoose={(ref) => choose({ kind: 'builtin', ref })}
      />
      {avatar && (
        <Touchable disabled={saving} onPress={() => choose(null)} style={styles.remove}>
          <Text style={[styles.removeText, { color: theme.notify }]}>Remove photo</Text>
        </Touchable>
      )}
      {!!error && <Text style={[styles.error, { color: theme.notify }]}>{error}</Text>}
      <Touchable
        disabled={!changed || saving}
        onPress={() => void save()}
        style={[
          styles.save,
          { backgroundColor: changed ? theme.primary : theme.fill },
          saving && styles.saving,
        ]}
      >
        <Text style={[styles.saveText, { color: changed ? '#ffffff' : theme.text2 }]}>
          {saving ? 'Saving…' : 'Save'}
        </Text>
      </Touchable>
    </ScrollView>
  );
}

function selectionOf({ avatar_kind: kind, avatar_ref: ref }: Shared['current']): AvatarSelection | null {
  return kind && ref ? { kind, ref } : null;
}

/** A new photo goes up first: the change names it by its media id. */
async function changeOf(token: string, avatar: AvatarSelection | null): Promise<AvatarChange> {
  if (!avatar) return { remove_avatar: true };
  if (avatar.kind === 'builtin') return { avatar_kind: 'builtin', avatar_ref: avatar.ref };
  const ref = avatar.ref ?? (await uploadMedia(token, avatar.asset)).media_id;
  const uri = mediaUrl(ref);
  prefetchPicture({ uri, cacheKey: uri.split('?', 1)[0] }).catch(() => undefined);
  return { avatar_kind: 'photo', avatar_ref: ref };
}

const styles = StyleSheet.create({
  preview: { alignItems: 'center', gap: 8 },
  caption: { fontSize: 13 },
  label: {
    fontSize: 12,
    fontWeight: '700',
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    marginBottom: 8,
  },
  remove: { alignItems: 'center', justifyContent: 'center', minHeight: 44, marginTop: 6 },
  removeText: { fontSize: 14.5, fontWeight: '600' },
  error: { fontSize: 13.5, textAlign: 'center', marginTop: 6 },
  save: { height: 48, borderRadius: 14, alignItems: 'center', justifyContent: 'center', marginTop: 10 },
  saving: { opacity: 0.6 },
  saveText: { fontSize: 15.5, fontWeight: '700' },
});
