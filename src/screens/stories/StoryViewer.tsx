import { useEffect, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { WindowLayer } from '#/components/overlay/AppModal';
import type { HighlightPicture, StoryItem } from '#/contract/stories';
import type { UserSummary } from '#/contract/user';
import { createStore } from '#/lib/store';
import type { StoryOriginRect } from '#/lib/stories/avatarTap';
import { touchProps } from '#/lib/touchAnchor';
import { stopActivePlayback } from '#/lib/voice/audio';
import { StoryPlayer, type StoryCallbacks } from './viewer/StoryPlayer';
import { createLikeChanges } from './viewer/useLikes';
import { useZoom } from './viewer/useZoom';

interface Shown {
  items: StoryItem[];
  /** Of a highlight, its owner. */
  author: UserSummary | null;
  /** The viewer's own stories. */
  mine: boolean;
  /** The avatar that the viewer grows from. */
  originRect?: StoryOriginRect | null;
  /** Kept stories: nobody likes them, comments on them or is counted, and their age doesn't matter. */
  highlight?: boolean;
  highlightCoverMediaId?: string | null;
  /** The story that is drawn in its place. */
  highlightCover?: HighlightPicture['cover'];
}

interface Props extends Shown, StoryCallbacks {
  open: boolean;
  token: string;
  /** The viewer's username. */
  me: string;
}

/** One person's stories, or one highlight, from the first to the last. */
export function StoryViewer(props: Props) {
  const { open, onClose } = props;
  const { turn, ...shown } = useShown(props);
  const zoom = useZoom({ open, onClose, origin: shown.originRect });
  const [revealed] = useState(() => createStore<ReadonlySet<string>>(new Set()));
  const [likeChanges] = useState(createLikeChanges);
  useEffect(() => (open ? stopActivePlayback() : undefined), [open]);
  if (!zoom.drawn) return null;
  return (
    <WindowLayer label={nameOf(shown)} place={zoom.place} open={open} hides solid>
      <Animated.View
        {...touchProps}
        testID="stories"
        onLayout={zoom.onLayout}
        style={[styles.viewer, zoom.style]}
      >
        <StoryPlayer
          {...props}
          {...shown}
          key={turn}
          arrived={zoom.arrived}
          revealed={revealed}
          likeChanges={likeChanges}
        />
      </Animated.View>
    </WindowLayer>
  );
}

function nameOf({ author, mine, highlight }: Shown): string {
  if (highlight) return 'Highlight';
  return mine || !author ? 'Your story' : `${author.username}’s story`;
}

/** While it closes, the viewer goes on showing what it showed. Each opening and each new list is a `turn`. */
function useShown({ open, ...props }: Props): Shown & { turn: number } {
  const { items, author, mine, originRect, highlight, highlightCoverMediaId, highlightCover } = props;
  const now: Shown = { items, author, mine, originRect, highlight, highlightCoverMediaId, highlightCover };
  const [held, setHeld] = useState({ shown: now, open, turn: 0 });
  const isNews =
    open && (!held.open || (Object.keys(now) as (keyof Shown)[]).some((key) => now[key] !== held.shown[key]));
  if (isNews || open !== held.open) {
    const isAnother = isNews && (!held.open || items !== held.shown.items);
    setHeld({ shown: isNews ? now : held.shown, open, turn: held.turn + Number(isAnother) });
  }
  return { ...held.shown, turn: held.turn };
}

const styles = StyleSheet.create({
  viewer: { ...StyleSheet.absoluteFill, overflow: 'hidden', backgroundColor: '#000' },
});
