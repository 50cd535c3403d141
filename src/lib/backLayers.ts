import { createContext, useContext, useEffectEvent, useLayoutEffect, useState } from 'react';
import { onBack } from '#/platform/back';
import { closeBackPlace, createBackPlace, openBackPlace, type BackPlace } from '#/platform/backStack';
import { LEVELS } from './levels';

/** The page or layer around a component. The back button asks what is inside before the page or layer itself. */
export const BackPlaceContext = createContext<BackPlace | null>(null);

/**
 * Takes the back button while `open`; a `press` that answers false passes it on. Without a `level` it lies inside
 * the caller's page, above what opened there earlier. Answers the place for `BackPlaceContext`.
 */
export function useBack(
  open: boolean,
  press: () => boolean | void,
  level: number = LEVELS.ground,
): BackPlace {
  const place = useBackPlace(open, level);
  usePresses(open, press, place);
  return place;
}

/** Like `useBack`, for what is drawn over the whole app, whichever page has opened it. */
export function useLayerBack(open: boolean, press: () => void, level: number = LEVELS.layer): BackPlace {
  const from = useContext(BackPlaceContext);
  const [place] = useState(() => createBackPlace(null, from));
  useOpenPlace(place, open, level);
  // What lies beneath is never asked, whatever the layer does with the press.
  usePresses(open, () => void press(), place);
  return place;
}

/** For a part of the app that only holds things that use the button: none is asked while it is closed. */
export function useBackPlace(open: boolean, level: number): BackPlace {
  const inside = useContext(BackPlaceContext);
  const [place] = useState(() => createBackPlace(inside));
  useOpenPlace(place, open, level);
  return place;
}

/** Whether this is true of the place, or of anything that it lies in or was opened from. */
export function belongsTo(place: BackPlace | null, what: (around: BackPlace) => boolean): boolean {
  return place !== null && (what(place) || belongsTo(place.from, what));
}

/** Lets back close a layer over the whole app that has just opened, until the returned function is called. */
export function registerBackLayer(close: () => void): () => void {
  const place = createBackPlace();
  openBackPlace(place, LEVELS.layer);
  return onBack(() => {
    close();
    return true;
  }, place);
}

// Both hooks run before the page is painted: back, pressed as soon as it is seen, closes it and not what is beneath.
function useOpenPlace(place: BackPlace, open: boolean, level: number): void {
  useLayoutEffect(() => {
    if (!open) return undefined;
    openBackPlace(place, level);
    return () => closeBackPlace(place);
  }, [place, open, level]);
}

function usePresses(open: boolean, press: () => boolean | void, place: BackPlace): void {
  const pressed = useEffectEvent(() => press() !== false);
  useLayoutEffect(() => (open ? onBack(() => pressed(), place) : undefined), [open, place]);
}
