import { useState } from 'react';
import type { MediaCrop, MomentEdit } from '#/contract/overlays';
import { filling, fillScale, quarterTurn, snapFraming } from '#/lib/stories/framing';
import { storedFraming, UNFRAMED, type Box } from '#/lib/stories/records';
import { covering } from '#/lib/stories/storyPage';
import type { EditorAsset, MomentCanvas } from './editorAsset';
import { createLivePlace, type Place } from './livePlace';
import { useHands } from './useHands';

interface Inputs {
  asset: EditorAsset;
  moment: MomentCanvas | null;
  /** Of a Moment's card. */
  aspect: number;
  box: Box;
  onTap: () => void;
}

/** How the media sits in its box: under the fingers, and by the buttons of a Moment. */
export function useFraming({ asset, moment, aspect, box, onTap }: Inputs) {
  const [live] = useState(() => createLivePlace(startOf(moment?.initial ?? asset.made)));
  const shape = asset.width && asset.height ? asset.width / asset.height : null;
  const own = shape ?? (moment?.aspect || 1);
  /** Before it is moved. A Moment's fits into its card, a story's covers the page. */
  const media = moment ? box : covering(box, shape && 1 / shape);
  const moves = asset.kind !== 'audio';

  function drop(place: Place) {
    if (!moment) return;
    const snapped = snapFraming(place, fillScale(aspect, own));
    const changed = (['x', 'y', 'scale', 'rotate'] as const).some((part) => snapped[part] !== place[part]);
    if (changed) live.glide(snapped);
  }

  const hands = useHands(live, {
    box,
    within: (place) => (moves ? { ...place, scale: Math.max(0.05, place.scale) } : live.get()),
    slop: 1,
    tapMs: 250,
    onTap,
    onDrop: drop,
  });
  return {
    live,
    media,
    ...hands,
    /** Null when nothing was moved. */
    stored: (): MediaCrop | null => storedFraming(live.get()),
    fill: (card: number) => live.glide(filling(card, own), true),
    turn: () => live.glide(quarterTurn(live.get()), true),
    reset: () => live.glide({ ...UNFRAMED }, true),
  };
}

function startOf(look: MomentEdit | undefined): MediaCrop {
  const { scale, x, y, rotate } = look?.crop ?? UNFRAMED;
  return { scale: scale || 1, x: x || 0, y: y || 0, rotate: rotate || 0 };
}
