/*
 * Lists the signed-in user's highlights and opens each in the viewer, its menu or its editor. A
 * single `open` value decides which of the three shows, so two can't be open together. Watching
 * first fetches the detail; the menu and editor need just the highlight from the list. After a
 * removal, an edit or a deletion the list is loaded again, so that names and counts follow the
 * server.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Highlight, HighlightDetail } from '#/contract/stories';
import { showToast } from '#/lib/toastBus';
import { HighlightContextSheet } from '#/screens/stories/highlights/HighlightContextSheet';
import { HighlightEditorSheet } from '#/screens/stories/highlights/HighlightEditorSheet';
import { StoryViewer } from '#/screens/stories/StoryViewer';
import type { Session } from '#/sessionStore';
import { social } from '#/social';
import { Press } from '../Opens';
import type { GalleryPage } from '../types';
import { useSession } from '../useSession';

/**
 * Split from Row so that Row can count on a session and call its hooks without a condition.
 */
function MyHighlights() {
  const session = useSession();
  return session ? <Row session={session} /> : <Text style={styles.note}>Sign in first.</Text>;
}

/**
 * Only the viewer carries a detail, so checking `as` is what gives access to it.
 */
type Open = { highlight: Highlight } & (
  { as: 'menu' | 'editor' } | { as: 'viewer'; detail: HighlightDetail }
);

function Row({ session: { token, user } }: { session: Session }) {
  const [highlights, setHighlights] = useState<Highlight[]>([]);
  const [open, setOpen] = useState<Open | null>(null);
  const close = () => setOpen(null);
  // `void` makes this return undefined. That matters because it is also passed to useEffect, which
  // would take any returned value for a cleanup function.
  const load = () => void social.listHighlights(token).then((reply) => setHighlights(reply.highlights));
  useEffect(load, [token]);

  // The fetch is awaited before the state is set, so the viewer never opens without its items.
  async function watch(highlight: Highlight) {
    setOpen({ as: 'viewer', highlight, detail: await social.getHighlight(token, highlight.id) });
  }
  // If the removal deleted the highlight itself, the viewer closes. Otherwise the fields of the
  // reply are laid over the old detail and the rest of it is kept, so the viewer stays open with
  // fresh contents. The list is reloaded either way.
  async function remove({ highlight, detail }: Open & { as: 'viewer' }, item_id: string) {
    const rest = await social.removeHighlightItem(token, { highlight_id: highlight.id, item_id });
    if (rest.deleted) close();
    else setOpen({ as: 'viewer', highlight, detail: { ...detail, ...rest } });
    load();
  }
  // Null unless the viewer is open, which is why the viewer's props below have fallbacks: it stays
  // mounted while closed.
  const watched = open?.as === 'viewer' ? open : null;
  // The highlight behind whichever of the three is open. The viewer's edit button uses it to pass
  // the same highlight on to the editor.
  const shown = open?.highlight ?? null;
  return (
    <View>
      {highlights.map((highlight) => (
        <View key={highlight.id}>
          <Press label={`${highlight.name}: ${highlight.count}`} onPress={() => void watch(highlight)} />
          <Press label={`Menu of ${highlight.name}`} onPress={() => setOpen({ as: 'menu', highlight })} />
        </View>
      ))}
      <StoryViewer
        open={watched !== null}
        highlight
        highlightCoverMediaId={watched?.detail.cover_media_id}
        highlightCover={watched?.detail.cover}
        items={watched?.detail.items ?? []}
        author={watched?.detail.owner ?? null}
        mine={watched?.detail.is_mine ?? false}
        token={token}
        me={user.username}
        onClose={close}
        onEdit={() => shown && setOpen({ as: 'editor', highlight: shown })}
        onRemoveItem={(id) => watched && void remove(watched, id)}
      />
      <HighlightContextSheet
        open={open?.as === 'menu'}
        highlight={shown}
        token={token}
        onClose={close}
        onEdit={(highlight) => setOpen({ as: 'editor', highlight })}
        onDeleted={() => {
          showToast('Highlight deleted');
          load();
        }}
      />
      <HighlightEditorSheet
        open={open?.as === 'editor'}
        highlight={shown}
        token={token}
        onClose={close}
        onChanged={load}
      />
    </View>
  );
}

export const page: GalleryPage = {
  title: 'highlights',
  items: [{ name: 'highlights', draw: MyHighlights }],
};

const styles = StyleSheet.create({ note: { color: '#888888' } });
