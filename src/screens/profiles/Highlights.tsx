import { useCallback, useEffect, useRef, useState } from 'react';
import { useCoveredWithin } from '#/components/page/openPages';
import { useShown } from '#/components/useShown';
import type { Highlight, HighlightDetail } from '#/contract/stories';
import { errorText } from '#/lib/errorText';
import type { Person } from '#/lib/person';
import type { StoryOriginRect } from '#/lib/stories/avatarTap';
import { onHighlightsEvent } from '#/lib/stories/storyBuses';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';
import { HighlightContextSheet } from '../stories/highlights/HighlightContextSheet';
import { HighlightEditorSheet } from '../stories/highlights/HighlightEditorSheet';
import { StoryViewer } from '../stories/StoryViewer';
import { HighlightsRow } from './HighlightsRow';
import type { useHighlights } from './useHighlights';

interface Props extends Omit<ReturnType<typeof useHighlights>, 'isKnown'> {
  /** The profile is in front. */
  visible: boolean;
  token: string;
  /** The viewer's username. */
  me: string;
  /** They can be edited and taken apart. */
  own?: boolean;
  onOpenUser?: (person: Person) => void;
}

interface Watched extends HighlightDetail {
  id: string;
  rect?: StoryOriginRect;
}

/** A profile's highlights, with all that opens from them. */
export function Highlights({ highlights, setHighlights, reload, visible, token, me, ...props }: Props) {
  const { own = false, onOpenUser } = props;
  const { watched, watch, setWatched } = useWatched(token, visible);
  const [edited, setEdited] = useState<Highlight | null>(null);
  const [held, setHeld] = useState<Highlight | null>(null);

  function edit() {
    setEdited(highlights.find(({ id }) => id === watched?.id) ?? null);
    setWatched(null);
  }
  async function remove(item_id: string) {
    if (!watched) return;
    const { id } = watched;
    try {
      const left = await social.removeHighlightItem(token, { highlight_id: id, item_id });
      const isStill = (now: Watched | null) => now?.id === id;
      if (left.deleted) {
        setWatched((now) => (isStill(now) ? null : now));
        setHighlights((row) => row.filter((entry) => entry.id !== id));
      } else {
        const { items, cover_media_id, cover } = left;
        setWatched((now) => (now && isStill(now) ? { ...now, items, cover_media_id, cover } : now));
        setHighlights((row) =>
          row.map((entry) =>
            entry.id === id ? { ...entry, count: items.length, cover_media_id, cover } : entry,
          ),
        );
      }
      void reload();
    } catch (error) {
      showToast(errorText(error, "Couldn't remove it — try again"));
    }
  }
  return (
    <>
      <HighlightsRow
        highlights={highlights}
        onOpen={(highlight, rect) => void watch(highlight, rect)}
        onLongPressItem={own ? setHeld : undefined}
      />
      <StoryViewer
        open={watched !== null}
        highlight
        items={watched?.items ?? NO_ITEMS}
        author={watched?.owner ?? null}
        mine={own && (watched?.is_mine ?? false)}
        highlightCoverMediaId={watched?.cover_media_id}
        highlightCover={watched?.cover}
        originRect={watched?.rect}
        token={token}
        me={me}
        onClose={() => setWatched(null)}
        onEdit={own ? edit : undefined}
        onRemoveItem={own ? (id) => void remove(id) : undefined}
        onOpenUser={
          onOpenUser &&
          ((person) => {
            setWatched(null);
            onOpenUser(person);
          })
        }
      />
      {own && (
        <>
          <HighlightContextSheet
            open={held !== null}
            token={token}
            highlight={held}
            onClose={() => setHeld(null)}
            onEdit={setEdited}
            onDeleted={() => void reload()}
          />
          <HighlightEditorSheet
            open={edited !== null}
            token={token}
            highlight={edited}
            onClose={() => setEdited(null)}
            onChanged={() => void reload()}
          />
        </>
      )}
    </>
  );
}

/** The same list at each drawing: a new one would begin the stories again. */
const NO_ITEMS: HighlightDetail['items'] = [];

/** The highlight that is being watched, as it changes. */
function useWatched(token: string, visible: boolean) {
  const [watched, setWatched] = useState<Watched | null>(null);
  const isCovered = useCoveredWithin();
  const shown = useShown(visible && !isCovered);
  const taps = useRef(0);
  const watch = useCallback(
    async (highlight: Highlight, rect?: StoryOriginRect) => {
      const mine = ++taps.current;
      const detail = await social.getHighlight(token, highlight.id).catch(() => null);
      // The user may have gone elsewhere meanwhile: then nothing opens.
      if (!detail || mine !== taps.current || !shown.current) return;
      setWatched({ ...detail, id: highlight.id, name: highlight.name, rect });
    },
    [token, shown],
  );
  const id = watched?.id;
  useEffect(() => {
    if (!id) return undefined;
    return onHighlightsEvent(async () => {
      const detail = await social.getHighlight(token, id).catch(() => null);
      setWatched((now) => (now?.id === id ? detail && again(now, detail) : now));
    });
  }, [token, id]);
  return { watched, watch, setWatched };
}

/** As long as the stories are the same, playback goes on where it is. */
function again(now: Watched, { name, cover_media_id, cover, items }: HighlightDetail): Watched {
  const isSame =
    items.length === now.items.length && items.every((item, at) => item.id === now.items[at]?.id);
  return { ...now, name, cover_media_id, cover, items: isSame ? now.items : items };
}
