import {
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
  type ReactNode,
  type RefObject,
} from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { nudgeKeys } from '#/components/nudgeKeys';
import { Reach } from '#/components/Reach';
import type { Store } from '#/lib/store';
import type { MovableLayer } from '#/lib/stories/layerEditor';
import { layerFactor, OVERLAY_REF_WIDTH, placeOf, type Box } from '#/lib/stories/records';
import { answering } from '#/platform/keys';
import { OWN_TOUCHES } from '#/platform/ownTouches';
import { createLivePlace, movedBy, shapedBy, type Place } from './livePlace';
import { useHands, type Hands } from './useHands';

interface Props {
  /** The layer's place is read once: afterwards the fingers decide on it. */
  layer: MovableLayer;
  box: Box;
  label: string;
  selected: boolean;
  /** Its text is being written elsewhere. */
  hidden?: boolean;
  /** Where the text was written: from there the layer comes back. */
  writtenAt: RefObject<Place | null>;
  /** Around the picture, where it can be touched as well. */
  room: number;
  /** What a wheel turns while this layer is the selected one. */
  inHand: Store<Hands['nudge'] | null>;
  onCommit: (id: string, place: Place) => void;
  onSelect: (id: string) => void;
  /** A tap while it is selected. */
  onRequestEdit: (layer: MovableLayer) => void;
  onDelete: (layer: MovableLayer) => void;
  children: ReactNode;
}

/** The frame is so near that the button at its corner stays on the canvas beside the widest text. */
const FRAME = 5;

/** A layer under the user's fingers. It stands inside a `Canvas`, just as `Placed` shows it later. */
export function Draggable(props: Props) {
  const { layer, box, label, selected, hidden = false, writtenAt, room, inHand, children } = props;
  const { onCommit, onSelect, onRequestEdit, onDelete } = props;
  const [live] = useState(() => createLivePlace(placeOf(layer)));
  const wasHidden = useRef(hidden);
  useLayoutEffect(() => {
    if (wasHidden.current && !hidden && writtenAt.current) live.arrive(writtenAt.current);
    wasHidden.current = hidden;
  }, [hidden, writtenAt, live]);
  const select = () => {
    if (!selected) onSelect(layer.id);
  };
  const tap = () => (selected ? onRequestEdit(layer) : select());
  const { touches, nudge } = useHands(live, {
    box,
    within,
    slop: 3,
    tapMs: 300,
    onTap: tap,
    onGrab: select,
    onDrop: (place) => onCommit(layer.id, place),
  });
  const turn = useEffectEvent(nudge);
  useEffect(() => {
    if (!selected) return undefined;
    const follow: Hands['nudge'] = (by) => turn(by);
    inHand.set(() => follow);
    return () => inHand.set(null);
  }, [selected, inHand]);

  const remove = () => onDelete(layer);
  const keys = answering({
    Enter: tap,
    Delete: remove,
    Backspace: remove,
    ...nudgeKeys(nudge),
  });
  return (
    <Animated.View
      style={[
        styles.placed,
        { transform: movedBy(live, OVERLAY_REF_WIDTH, box.h / layerFactor(box), 0.5) },
        hidden && styles.hidden,
      ]}
    >
      <Animated.View style={[styles.open, { transform: shapedBy(live) }]}>
        <View
          accessible
          accessibilityRole="button"
          accessibilityLabel={label}
          aria-selected={selected}
          hitSlop={room + FRAME}
          style={OWN_TOUCHES}
          {...keys}
          {...touches}
        >
          <Reach around={room + FRAME} />
          <View style={styles.picture}>{children}</View>
        </View>
        {selected && (
          <>
            <View style={[styles.frame, { borderWidth: 1 / layerFactor(box) }]} />
            <IconButton
              label="Remove"
              icon="close"
              size={26}
              iconSize={14}
              strokeWidth={2.6}
              color="#fff"
              ground="#ff2d4b"
              reach={12}
              onPress={remove}
              style={[styles.remove, { transform: [{ scale: 1 / layerFactor(box) }] }]}
            />
          </>
        )}
      </Animated.View>
    </Animated.View>
  );
}

function within({ x, y, scale, rotate }: Place): Place {
  return { x: between(-0.15, x, 1.15), y: between(-0.05, y, 1.05), scale: between(0.25, scale, 7), rotate };
}

const between = (least: number, value: number, most: number) => Math.min(most, Math.max(least, value));

const styles = StyleSheet.create({
  placed: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  open: { pointerEvents: 'box-none' },
  hidden: { opacity: 0 },
  picture: { pointerEvents: 'none' },
  frame: {
    position: 'absolute',
    left: -FRAME,
    right: -FRAME,
    top: -FRAME,
    bottom: -FRAME,
    borderStyle: 'dashed',
    borderColor: 'rgba(255,255,255,0.9)',
    borderRadius: 6,
    pointerEvents: 'none',
  },
  remove: { position: 'absolute', left: -FRAME - 14, top: -FRAME - 14 },
});
