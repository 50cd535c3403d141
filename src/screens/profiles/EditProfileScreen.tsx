import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Empty } from '#/components/page/Empty';
import { useComposerBottomSpace } from '#/components/page/keyboard';
import { Panel } from '#/components/page/Panel';
import { Avatar } from '#/components/person/Avatar';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { Gender } from '#/contract/people';
import type { Session } from '#/sessionStore';
import { RING_BY_ID } from '#/shared/rings';
import { AvatarPickerSheet } from './AvatarPickerSheet';
import { FieldBox } from './editor/FieldBox';
import { useEditor, type SavedProfile } from './editor/useEditor';
import { VoiceBio } from './editor/VoiceBio';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
  onOpenRings: () => void;
  /** A ring that was put on since the profile loaded. */
  ringOverride: string | null | undefined;
  onSaved: (saved: SavedProfile) => void;
}

const GENDERS: readonly [Gender, string][] = [
  ['male', 'Male'],
  ['female', 'Female'],
  ['non_binary', 'Non-binary'],
  ['prefer_not_to_say', 'Prefer not to say'],
];
const BIO_MOST = 300;

/** Changes what others see of the user. Each opening begins with what the server has. */
export function EditProfileScreen(props: Props) {
  const [begun, setBegun] = useState({ open: props.open, turn: 0 });
  if (begun.open !== props.open) {
    setBegun({ open: props.open, turn: begun.turn + Number(props.open) });
  }
  return <Editor key={`${props.session.token} ${begun.turn}`} {...props} />;
}

function Editor(props: Props) {
  const { open, onClose } = props;
  const theme = useTheme();
  const editor = useEditor(props);
  const { profile, saving, error } = editor;
  const saveButton = profile && (
    <Touchable
      reach={10}
      disabled={saving}
      onPress={() => void editor.save()}
      style={[styles.save, saving && styles.busy]}
    >
      <Text style={[styles.saveText, { color: theme.primary }]}>{saving ? 'Saving…' : 'Save'}</Text>
    </Touchable>
  );
  return (
    <Panel open={open} title="Edit profile" onBack={onClose} headerRight={saveButton}>
      {profile ? (
        <Form {...props} editor={editor} />
      ) : error ? (
        <Touchable onPress={editor.loadAgain}>
          <Empty>{`${error}\nTap to try again`}</Empty>
        </Touchable>
      ) : (
        <Empty loading />
      )}
    </Panel>
  );
}

type FormProps = Props & { editor: ReturnType<typeof useEditor> };

function Form({ open, session, onOpenRings, ringOverride, editor }: FormProps) {
  const theme = useTheme();
  const paddingBottom = useComposerBottomSpace(90);
  const [layer, setLayer] = useState<'picture' | 'gender' | null>(null);
  const { profile, fields, edit, username, engine, picture, saving, error } = editor;
  const ring = ringOverride === undefined ? (profile?.ring ?? null) : ringOverride;
  const worn = RING_BY_ID.get(ring ?? '');
  const gender = GENDERS.find(([value]) => value === fields.gender)?.[1];
  const close = () => setLayer(null);
  const form = useRef<ScrollView>(null);
  // The error stands below the last field, where a user who has just pressed "Save" doesn't look.
  useEffect(() => {
    if (error) form.current?.scrollToEnd();
  }, [error]);
  const input = [styles.input, { color: theme.text }];
  return (
    <ScrollView
      ref={form}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={[styles.form, { paddingBottom }]}
    >
      <Touchable
        disabled={saving}
        onPress={() => setLayer('picture')}
        style={[styles.picture, ring !== null && styles.ringed]}
      >
        <View>
          <Avatar
            size={100}
            name={fields.name}
            avatarKind={picture.avatar_kind}
            avatarRef={picture.avatar_ref}
            ring={ring}
          />
          <View style={[styles.badge, { backgroundColor: theme.primary, borderColor: theme.bg }]}>
            <Icon name="camera" size={14} color="#ffffff" strokeWidth={2} />
          </View>
        </View>
        <Text style={[styles.link, { color: theme.primary }, ring !== null && styles.below]}>
          Edit picture or avatar
        </Text>
      </Touchable>
      <FieldBox label="Profile kivo" chevron onPress={onOpenRings}>
        <Text style={input}>{worn ? `Wearing ${worn.name}` : 'Earn kivos by inviting friends'}</Text>
      </FieldBox>
      <FieldBox label="Name">
        <TextInput
          accessibilityLabel="Name"
          editable={!saving}
          value={fields.name}
          onChangeText={(name) => edit({ name })}
          maxLength={40}
          placeholder="Your name"
          placeholderTextColor={theme.text3}
          style={input}
        />
      </FieldBox>
      <View style={styles.withHint}>
        <FieldBox label="Username" disabled={username.locked}>
          <TextInput
            accessibilityLabel="Username"
            value={username.text}
            onChangeText={username.type}
            editable={!username.locked && !saving}
            maxLength={30}
            autoCapitalize="none"
            autoCorrect={false}
            placeholder="username"
            placeholderTextColor={theme.text3}
            style={input}
          />
        </FieldBox>
        {!!username.hint && (
          <Text style={[styles.hint, { color: username.isFree ? theme.friend : theme.text2 }]}>
            {username.hint}
          </Text>
        )}
      </View>
      <View style={styles.withHint}>
        <FieldBox label="Bio">
          <TextInput
            accessibilityLabel="Bio"
            editable={!saving}
            value={fields.bio}
            onChangeText={(bio) => edit({ bio })}
            multiline
            maxLength={BIO_MOST}
            placeholder="Tell people a bit about you"
            placeholderTextColor={theme.text3}
            style={[input, styles.bio]}
          />
        </FieldBox>
        <Text style={[styles.hint, styles.right, { color: theme.text3 }]}>
          {fields.bio.length}/{BIO_MOST}
        </Text>
      </View>
      <VoiceBio
        engine={engine}
        saved={{ ref: profile?.intro_ref ?? null, seconds: profile?.intro_dur ?? 0 }}
        disabled={saving}
        onRemove={() => void editor.removeIntro()}
      />
      <FieldBox label="Gender" chevron disabled={saving} onPress={() => setLayer('gender')}>
        <Text style={[input, !gender && { color: theme.text3 }]}>{gender ?? 'Add gender'}</Text>
      </FieldBox>
      {!!error && <Text style={[styles.error, { color: theme.notify }]}>{error}</Text>}
      <AvatarPickerSheet
        open={open && layer === 'picture'}
        deferCommit
        token={session.token}
        current={picture}
        name={fields.name}
        onClose={close}
        onSaved={editor.setAvatar}
      />
      <Sheet open={open && layer === 'gender'} onClose={close} title="Gender">
        <SheetGroup>
          {GENDERS.map(([value, title]) => (
            <SheetRow
              key={value}
              title={title}
              right={value === fields.gender && <Icon name="check" size={18} color={theme.primary} />}
              onPress={() => {
                edit({ gender: value });
                close();
              }}
            />
          ))}
        </SheetGroup>
      </Sheet>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  save: { paddingHorizontal: 6 },
  saveText: { fontSize: 15.5, fontWeight: '700' },
  busy: { opacity: 0.5 },
  form: { gap: 12, paddingHorizontal: 16 },
  picture: { alignItems: 'center', alignSelf: 'center', gap: 10, paddingVertical: 8 },
  ringed: { paddingTop: 28 },
  below: { marginTop: 18 },
  badge: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    width: 30,
    height: 30,
    borderRadius: 15,
    borderWidth: 3,
    alignItems: 'center',
    justifyContent: 'center',
  },
  link: { fontSize: 14, fontWeight: '600' },
  input: { fontSize: 15.5, padding: 0 },
  bio: { minHeight: 60, textAlignVertical: 'top' },
  withHint: { gap: 5 },
  hint: { fontSize: 12.5, paddingHorizontal: 4 },
  right: { textAlign: 'right' },
  error: { fontSize: 14, lineHeight: 20 },
});
