import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Empty } from '#/components/page/Empty';
import { NewNameField } from '#/components/sheets/NewNameField';
import { Sheet } from '#/components/sheets/Sheet';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { Highlight } from '#/contract/stories';
import { onServerBack } from '#/lib/serverBack';
import { showToast } from '#/lib/toastBus';
import { UNREACHED } from '#/lib/unreached';
import { useAction } from '#/lib/useAction';
import { useWriting } from '#/lib/useWriting';
import { hideKeyboard } from '#/platform/keyboard';
import { social } from '#/social';
import { HighlightCover } from './highlights/HighlightCover';
import { highlightName, NAME_MOST } from './highlights/names';

interface Props {
  open: boolean;
  token: string;
  storyId: string | null;
  onClose: () => void;
  /** The story is in a highlight; the sheet may have been closed meanwhile. */
  onDone?: () => void;
}

/** Keeps a story on its author's profile. */
export function AddToHighlightSheet(props: Props) {
  const { open, token, onClose } = props;
  const [rows, setRows] = useState<Highlight[] | null>(null);
  useEffect(() => {
    if (!open) return undefined;
    let shown = true;
    const load = () =>
      void social.listHighlights(token).then(
        ({ highlights = [] }) => shown && setRows(highlights),
        // The highlights that are known stay.
        () => shown && setRows((held) => held ?? UNREACHED),
      );
    load();
    const stop = onServerBack(load);
    return () => {
      shown = false;
      stop();
    };
  }, [open, token]);
  return (
    <Sheet open={open} onClose={onClose} title="Add to highlight" tall>
      <Choice {...props} rows={rows} />
    </Sheet>
  );
}

function Choice({ token, storyId, onClose, onDone, rows }: Props & { rows: Highlight[] | null }) {
  const theme = useTheme();
  const [typed, setTyped, writing] = useWriting(true, `new highlight ${token} ${storyId}`, '');
  const { error, run } = useAction(storyId ?? '');

  async function add(call: (story_id: string) => Promise<unknown>) {
    if (!storyId) return;
    hideKeyboard();
    await run(
      async (isStillHere) => {
        await call(storyId);
        onDone?.();
        if (isStillHere()) onClose();
      },
      { later: () => showToast('Could not add your story to the highlight') },
    );
  }
  function create() {
    const name = typed.trim();
    void add((story_id) =>
      writing.send(
        name,
        (client_id) => social.createHighlight(token, { name, story_id, client_id }),
        ({ highlight_id }) => social.editHighlight(token, { highlight_id, name }),
      ),
    );
  }
  return (
    <View style={styles.content}>
      <NewNameField
        placeholder="New highlight name"
        value={typed}
        longest={NAME_MOST}
        onChange={setTyped}
        onCreate={create}
      />
      <ScrollView keyboardShouldPersistTaps="handled" style={styles.list}>
        {!rows && <Empty loading />}
        {rows?.length === 0 && (
          <Empty>
            {rows === UNREACHED
              ? "Your highlights couldn't be loaded."
              : 'No highlights yet — type a name above to make your first.'}
          </Empty>
        )}
        {rows?.map((row) => (
          <Touchable
            key={row.id}
            onPress={() =>
              void add((story_id) => social.addToHighlight(token, { highlight_id: row.id, story_id }))
            }
            style={styles.row}
          >
            <HighlightCover highlight={row} size={44} />
            <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
              {highlightName(row)}
            </Text>
            <Text style={[styles.count, { color: theme.text2 }]}>{row.count}</Text>
          </Touchable>
        ))}
      </ScrollView>
      {error !== '' && (
        <Text role="alert" style={[styles.error, { color: theme.notify }]}>
          {error}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  // Gives way to the keyboard: the list gets shorter.
  content: { flexShrink: 1, paddingHorizontal: 4, paddingBottom: 18 },
  list: { minHeight: 150, maxHeight: 300 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 8, paddingHorizontal: 10 },
  name: { flex: 1, fontSize: 15, fontWeight: '600' },
  count: { fontSize: 14 },
  error: { fontSize: 12.5, fontWeight: '600', textAlign: 'center', marginTop: 10 },
});
