import { useState } from 'react';
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { Highlight } from '#/contract/stories';
import { errorText } from '#/lib/errorText';
import { pickAvatarFromGallery, takeAvatarPhoto } from '#/lib/pictures/pickImage';
import { showToast } from '#/lib/toastBus';
import { useAction } from '#/lib/useAction';
import { useWriting } from '#/lib/useWriting';
import { uploadMedia } from '#/media/upload';
import { hideKeyboard } from '#/platform/keyboard';
import { mayStaySilent } from '#/platform/picker';
import { cutText } from '#/shared/cutText';
import { social } from '#/social';
import { HighlightCover } from './HighlightCover';
import { changesOf, NAME_MOST } from './names';

interface Props {
  open: boolean;
  onClose: () => void;
  token: string;
  /** One of the user's own. */
  highlight: Highlight | null;
  onChanged?: () => void;
}

/** Gives a highlight another name or cover. */
export function HighlightEditorSheet(props: Props) {
  const { open, highlight } = props;
  const [sources, setSources] = useState(false);
  // Each opening and each highlight begins afresh: an upload that ends later finds its editor gone.
  const [begun, setBegun] = useState({ id: highlight?.id, open, turn: 0 });
  if (begun.open !== open || (open && begun.id !== highlight?.id)) {
    setBegun({ id: highlight?.id, open, turn: begun.turn + Number(open) });
    if (open) setSources(false);
  }
  const leave = () => {
    if (sources) return setSources(false);
    hideKeyboard();
    props.onClose();
  };
  return (
    <Sheet open={open} onClose={leave} title="Edit highlight" tall>
      <Editor key={begun.turn} {...props} sources={sources} onSources={setSources} />
    </Sheet>
  );
}

interface EditorProps extends Props {
  /** The user is being asked where a new cover comes from. */
  sources: boolean;
  onSources: (shown: boolean) => void;
}

function Editor({ open, token, highlight, onClose, onChanged, sources, onSources }: EditorProps) {
  const theme = useTheme();
  const about = `highlight ${token} ${highlight?.id}`;
  const [typed, setTyped, writing] = useWriting(open, about, highlight?.name ?? '');
  const [cover, setCover] = useState<string | null>(null);
  const [uploading, setUploading] = useState(false);
  const { busy: saving, error, setError, run } = useAction(highlight?.id ?? '');
  const changes = changesOf(highlight, typed, cover);
  const canSave = changes !== null && !saving && !uploading;

  async function choose(pick: typeof takeAvatarPhoto) {
    onSources(false);
    setError('');
    // A file dialog that is left without a choice may never say so.
    if (!mayStaySilent) setUploading(true);
    try {
      const photo = await pick();
      if (photo) {
        setUploading(true);
        setCover((await uploadMedia(token, photo)).media_id);
      }
    } catch (failure) {
      setError(errorText(failure, 'Could not upload that photo — try again'));
    }
    setUploading(false);
  }

  async function save() {
    if (!canSave || !highlight) return;
    await run(
      async (isStillHere) => {
        await writing.save(() => social.editHighlight(token, { highlight_id: highlight.id, ...changes }));
        onChanged?.();
        if (isStillHere()) {
          hideKeyboard();
          onClose();
        }
      },
      { failed: 'Could not save — try again', later: () => showToast('Could not save your highlight') },
    );
  }

  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      style={styles.scroll}
      contentContainerStyle={styles.content}
    >
      <Touchable disabled={saving || uploading} onPress={() => onSources(true)} style={styles.cover}>
        <HighlightCover highlight={cover ? { cover_media_id: cover } : highlight} size={88} outlined />
        <Text style={[styles.link, { color: theme.primary }]}>{uploading ? 'Uploading…' : 'Edit cover'}</Text>
      </Touchable>
      <View style={[styles.nameRow, { backgroundColor: theme.group }]}>
        <TextInput
          accessibilityLabel="Name of the highlight"
          placeholder="Highlights"
          placeholderTextColor={theme.text3}
          value={typed}
          onChangeText={(text) => setTyped(cutText(text, NAME_MOST))}
          onSubmitEditing={() => void save()}
          returnKeyType="done"
          style={[styles.field, { color: theme.text }]}
        />
        <Touchable
          reach={10}
          disabled={!canSave}
          onPress={() => void save()}
          style={!canSave && styles.dimmed}
        >
          <Text style={[styles.save, { color: theme.primary }]}>{saving ? 'Saving…' : 'Save'}</Text>
        </Touchable>
      </View>
      {sources && (
        <SheetGroup>
          <SheetRow icon="camera" title="Take photo" onPress={() => void choose(takeAvatarPhoto)} />
          <SheetRow
            icon="image"
            title="Choose from gallery"
            onPress={() => void choose(pickAvatarFromGallery)}
          />
        </SheetGroup>
      )}
      {error !== '' && (
        <Text role="alert" style={[styles.error, { color: theme.notify }]}>
          {error}
        </Text>
      )}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  scroll: { flexGrow: 0, flexShrink: 1 },
  content: { paddingHorizontal: 4, paddingBottom: 18 },
  cover: { alignSelf: 'center', alignItems: 'center', gap: 10, paddingTop: 4, paddingBottom: 16 },
  link: { fontSize: 14, fontWeight: '600' },
  nameRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderRadius: 16,
    paddingHorizontal: 16,
    marginBottom: 10,
  },
  field: { flex: 1, minWidth: 0, fontSize: 15.5, paddingVertical: 14 },
  save: { fontSize: 15, fontWeight: '700' },
  dimmed: { opacity: 0.4 },
  error: { fontSize: 12.5, fontWeight: '600', textAlign: 'center', marginTop: 4 },
});
