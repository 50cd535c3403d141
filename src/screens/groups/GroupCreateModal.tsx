import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { PhotoSourceSheet } from '#/components/media/PhotoSourceSheet';
import { Panel } from '#/components/page/Panel';
import { useOpening } from '#/components/page/useOpening';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { ChatGroup } from '#/contract/chat';
import { LEVELS } from '#/lib/levels';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { showToast } from '#/lib/toastBus';
import { useAction } from '#/lib/useAction';
import { useWriting } from '#/lib/useWriting';
import { hideKeyboard } from '#/platform/keyboard';
import type { Session } from '#/sessionStore';
import { written } from '#/shared/written';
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

interface Wanted {
  name: string;
  picked: Picked;
  photo: PickedAsset | null;
}

const NOT_MADE = "Couldn't make the group";
const NO_PHOTO = "Couldn't upload the group photo — set it in the group's info";
const NO_PHOTO_MS = 4000;

const EMPTY: Wanted = { name: '', picked: {}, photo: null };

/** The page that makes a group. Each opening begins with an empty form. */
export function GroupCreateModal(props: Props) {
  return <Form key={useOpening(props.open)} {...props} />;
}

function Form({ open, onClose, token, session, onCreated }: Props) {
  const theme = useTheme();
  const [form, setForm, writing] = useWriting(open, `group ${token}`, EMPTY);
  /** What stands here, or stood here when the page was closed. */
  const last = useRef(form);
  useEffect(() => void (last.current = form), [form]);
  const { busy, error, run } = useAction(open);
  const [choosing, setChoosing] = useState(false);
  const fill = (changes: Partial<Wanted>) => setForm((held) => ({ ...held, ...changes }));
  const { picked, photo } = form;
  const ids = Object.keys(picked);
  const name = written(form.name);
  const wanted = [name, ...ids].join(' ');
  const complete = name !== '' && ids.length > 0;

  async function create(isStillHere: () => boolean) {
    const { group } = await writing.send(
      wanted,
      (clientId) => social.groupCreate(token, name, ids, clientId),
      (made) => changeGroup(token, made.group, name, [session.user.user_id, ...ids]),
    );
    // What was changed here meanwhile is no other group; what was written after the page had opened again is one.
    if (writing.get() === last.current) writing.drop();
    // When only its picture fails, the group stays.
    if (photo)
      await setGroupPicture(token, group.group_id, photo).catch(() => showToast(NO_PHOTO, NO_PHOTO_MS));
    // Whoever has left the page meanwhile isn't led into the chat.
    if (isStillHere()) onCreated(group.group_id);
  }
  function press() {
    hideKeyboard();
    void run(create, { failed: NOT_MADE, later: () => showToast(NOT_MADE) });
  }

  return (
    <>
      <Panel
        open={open}
        title="New group"
        onBack={onClose}
        zIndex={LEVELS.newGroup}
        headerRight={
          // A closed page still draws its header, then without the button.
          !open ? null : busy ? (
            <ActivityIndicator color={theme.primary} accessibilityLabel="Creating" style={styles.create} />
          ) : (
            <Touchable
              disabled={!complete}
              aria-disabled={!complete}
              onPress={press}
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
                value={form.name}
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
        open={choosing}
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

/** An earlier try has made the group: it gets the name and the members that are wanted now. */
async function changeGroup(
  token: string,
  { group_id, name: before }: Pick<ChatGroup, 'group_id' | 'name'>,
  name: string,
  wanted: string[],
): Promise<void> {
  if (name !== before) await social.groupUpdate(token, group_id, { name });
  const { members } = await social.groupOpen(token, group_id, 0, 1, true);
  const there = members.map(({ user_id }) => user_id);
  const missing = wanted.filter((id) => !there.includes(id));
  if (missing.length > 0) await social.groupAdd(token, group_id, missing);
  for (const id of there) if (!wanted.includes(id)) await social.groupRemove(token, group_id, id);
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
