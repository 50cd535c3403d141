import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { PhotoSourceSheet } from '#/components/media/PhotoSourceSheet';
import { Panel } from '#/components/page/Panel';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { newClientId } from '#/lib/clientId';
import { errorText } from '#/lib/errorText';
import { LEVELS } from '#/lib/levels';
import type { PickedAsset } from '#/lib/pickImage';
import { showToast } from '#/lib/toastBus';
import { hideKeyboard } from '#/platform/keyboard';
import type { Session } from '#/sessionStore';
import { social } from '#/social';
import { GroupNameField } from './GroupNameField';
import { GroupPicture } from './GroupPicture';
import { PeoplePicker, toggled, type Picked } from './PeoplePicker';
import { setGroupPicture } from './setGroupPicture';

interface Props {
  open: boolean;
  onClose: () => void;
  token: string;
  session: Session;
  onCreated: (groupId: string) => void;
}

interface Form {
  name: string;
  picked: Picked;
  photo: PickedAsset | null;
  busy: boolean;
  error: string;
}

const NOT_MADE = "Couldn't make the group";
const NO_PHOTO = "Couldn't upload the group photo — set it in the group's info";
const NO_PHOTO_MS = 4000;

const EMPTY: Form = { name: '', picked: {}, photo: null, busy: false, error: '' };

/** The page that makes a group. Each opening begins with an empty form. */
export function GroupCreateModal({ open, onClose, token, session, onCreated }: Props) {
  const theme = useTheme();
  const [form, setForm] = useState(EMPTY);
  const [choosing, setChoosing] = useState(false);
  const [wasOpen, setWasOpen] = useState(open);
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) setForm(EMPTY);
    else setChoosing(false);
  }
  const opening = useRef(0);
  useEffect(() => void (opening.current += 1), [open]);
  const fill = (changes: Partial<Form>) => setForm((held) => ({ ...held, ...changes }));
  const { name, picked, photo, busy, error } = form;
  const ids = Object.keys(picked);
  // Whoever tries again after a lost answer gets the group that there is; a changed form makes another one.
  const wanted = [name.trim(), ...ids].join(' ');
  const tried = useRef({ wanted: '', client_id: '' });
  const complete = name.trim() !== '' && ids.length > 0;

  async function create() {
    const begunIn = opening.current;
    hideKeyboard();
    fill({ busy: true, error: '' });
    if (tried.current.wanted !== wanted) tried.current = { wanted, client_id: newClientId() };
    try {
      const { group } = await social.groupCreate(token, name.trim(), ids, tried.current.client_id);
      tried.current.wanted = '';
      // Without a picture it is a group all the same.
      if (photo)
        await setGroupPicture(token, group.group_id, photo).catch(() => showToast(NO_PHOTO, NO_PHOTO_MS));
      // Whoever has left the page meanwhile isn't led into the chat.
      if (begunIn === opening.current) onCreated(group.group_id);
    } catch (failure) {
      if (begunIn === opening.current) fill({ busy: false, error: errorText(failure, NOT_MADE) });
      else showToast(NOT_MADE);
    }
  }

  return (
    <>
      <Panel
        open={open}
        title="New group"
        onBack={onClose}
        zIndex={LEVELS.newGroup}
        headerRight={
          // The header of a closed page stays.
          !open ? null : busy ? (
            <ActivityIndicator color={theme.primary} accessibilityLabel="Creating" style={styles.create} />
          ) : (
            <Touchable
              disabled={!complete}
              aria-disabled={!complete}
              onPress={() => void create()}
              style={[styles.create, !complete && styles.off]}
            >
              <Text style={[styles.createText, { color: theme.primary }]}>Create</Text>
            </Touchable>
          )
        }
      >
        <PeoplePicker
          token={token}
          me={session.user}
          selected={picked}
          onToggle={(person) => setForm((held) => ({ ...held, picked: toggled(held.picked, person) }))}
          header={
            <View style={styles.form}>
              <GroupPicture size={84} badge={28} picked={photo} onPress={() => setChoosing(true)} />
              <GroupNameField
                value={name}
                placeholder="Group name"
                onChange={(text) => fill({ name: text })}
                style={styles.name}
              />
              {error !== '' && <Text style={[styles.error, { color: theme.notify }]}>{error}</Text>}
              <Text style={[styles.section, { color: theme.text3 }]}>
                {ids.length > 0 ? `Add people · ${ids.length} picked` : 'Add people'}
              </Text>
            </View>
          }
        />
      </Panel>
      <PhotoSourceSheet
        open={open && choosing}
        onClose={() => setChoosing(false)}
        title="Group photo"
        circle
        onPicked={(asset) => fill({ photo: asset })}
        onRemove={photo ? () => fill({ photo: null }) : undefined}
        removeTitle="Remove photo"
      />
    </>
  );
}

const styles = StyleSheet.create({
  create: { minWidth: 64, height: 36, alignItems: 'center', justifyContent: 'center' },
  createText: { fontSize: 16, fontWeight: '700' },
  off: { opacity: 0.35 },
  form: { alignItems: 'center', gap: 14, paddingTop: 16 },
  name: { fontSize: 18, fontWeight: '700' },
  error: { fontSize: 12.5, fontWeight: '600', textAlign: 'center', paddingHorizontal: 24 },
  section: {
    alignSelf: 'flex-start',
    marginLeft: 16,
    marginTop: 6,
    fontSize: 12,
    fontWeight: '700',
    letterSpacing: 0.6,
    textTransform: 'uppercase',
  },
});
