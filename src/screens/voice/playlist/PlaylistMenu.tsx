import { Pressable, StyleSheet, Text, TextInput, View } from 'react-native';
import { LinearGradient } from 'expo-linear-gradient';
import { Confirm } from '#/components/overlay/Confirm';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { useShown } from '#/components/useShown';
import { BRAND_LINE } from '#/lib/brand';
import { useStore } from '#/lib/store';
import { useWriting } from '#/lib/useWriting';
import { PhotoSourceSheet } from '#/components/media/PhotoSourceSheet';
import { written } from '#/shared/written';
import type { PlaylistPage } from './playlistPage';

const MAX_NAME = 30;

export type PlaylistSheet = 'menu' | 'rename' | 'cover' | 'delete' | null;

interface Props {
  page: PlaylistPage;
  name: string;
  sheet: PlaylistSheet;
  onSheet: (sheet: PlaylistSheet) => void;
  onDelete: () => void;
}

/** What can be done with the playlist itself. */
export function PlaylistMenu({ page, name, sheet, onSheet, onDelete }: Props) {
  const { cover, pinned, error } = useStore(page.state);
  const close = () => {
    page.clearError();
    onSheet(null);
  };
  return (
    <>
      <Sheet open={sheet === 'menu'} onClose={close} title={name}>
        <SheetGroup>
          <SheetRow
            icon="pin"
            filled={pinned}
            title={pinned ? 'Unpin playlist' : 'Pin playlist to the top'}
            onPress={() => {
              close();
              void page.togglePinned();
            }}
          />
          <SheetRow icon="text" title="Rename" onPress={() => onSheet('rename')} />
          <SheetRow
            icon="image"
            title="Change cover photo"
            onPress={() => {
              page.clearError();
              onSheet('cover');
            }}
          />
        </SheetGroup>
        <SheetGroup>
          <SheetRow
            icon="trash"
            title="Delete playlist"
            danger
            onPress={() => {
              page.clearError();
              onSheet('delete');
            }}
          />
        </SheetGroup>
        <ErrorText text={error} />
      </Sheet>
      <Sheet open={sheet === 'rename'} onClose={close} title="Rename playlist" bottom>
        <RenameForm page={page} onDone={() => onSheet(null)} />
      </Sheet>
      <PhotoSourceSheet
        open={sheet === 'cover'}
        onClose={() => onSheet(null)}
        title="Playlist cover"
        circle
        onPicked={(photo) => void page.pickCover(photo)}
        onRemove={cover ? () => void page.removeCover() : undefined}
      />
      <Confirm
        open={sheet === 'delete'}
        title="Delete this playlist?"
        message="The posts inside stay on the app — only the playlist itself goes away."
        confirmLabel="Delete"
        destructive
        onCancel={() => onSheet(null)}
        onConfirm={() => {
          onSheet(null);
          onDelete();
        }}
      />
    </>
  );
}

function RenameForm({ page, onDone }: { page: PlaylistPage; onDone: () => void }) {
  const theme = useTheme();
  const { name, busy, error } = useStore(page.state);
  const [typed, setTyped, writing] = useWriting(true, `playlist ${page.id}`, name);
  const disabled = busy || !written(typed);
  const isShown = useShown(true);
  const save = async () => {
    const isSaved = await writing.save(() => page.rename(typed));
    if (isSaved && isShown.current) onDone();
  };
  return (
    <View style={styles.form}>
      <TextInput
        accessibilityLabel="Playlist name"
        autoFocus
        maxLength={MAX_NAME}
        value={typed}
        onChangeText={setTyped}
        onSubmitEditing={() => void save()}
        placeholder="Playlist name"
        placeholderTextColor={theme.text3}
        style={[styles.field, { color: theme.text, backgroundColor: theme.group }]}
      />
      <Pressable accessibilityRole="button" disabled={disabled} onPress={() => void save()}>
        <LinearGradient
          colors={BRAND_LINE}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 0 }}
          style={[styles.save, disabled && styles.off]}
        >
          <Text style={styles.saveText}>{busy ? 'Saving…' : 'Save'}</Text>
        </LinearGradient>
      </Pressable>
      <ErrorText text={error} />
    </View>
  );
}

function ErrorText({ text }: { text: string }) {
  const theme = useTheme();
  return text ? <Text style={[styles.error, { color: theme.notify }]}>{text}</Text> : null;
}

const styles = StyleSheet.create({
  form: { gap: 12 },
  field: { height: 50, borderRadius: 14, paddingHorizontal: 16, fontSize: 16 },
  save: { height: 50, borderRadius: 25, alignItems: 'center', justifyContent: 'center' },
  off: { opacity: 0.45 },
  saveText: { color: '#ffffff', fontSize: 16, fontWeight: '700' },
  error: { fontSize: 13.5, textAlign: 'center', paddingVertical: 6 },
});
