import { useContext, useEffect, useEffectEvent } from 'react';
import type { BackPlace } from '#/platform/backStack';
import { BackPlaceContext, belongsTo } from './backLayers';
import { LEVELS } from './levels';
import { createBus, createStore, useStore } from './store';

const held = createStore(0);
const leading = createBus<[staysOpen: StaysOpen]>();

/** Whether the chat of this key stays open, or is where the user is led to. */
type StaysOpen = (chat: string) => boolean;

/** Says that a sheet or dialog is up, until the returned function is called. The tab bar stays away meanwhile. */
export function retainOverlay(): () => void {
  let holds = true;
  held.set((count) => count + 1);
  return () => {
    if (!holds) return;
    holds = false;
    held.set((count) => count - 1);
  };
}

let leads = false;

/**
 * The user is led elsewhere: layers that are up close, as what opens there must not lie under them, and whatever is half
 * written is kept for its next opening.
 */
export function leadElsewhere(staysOpen: StaysOpen = () => false): void {
  leads = true;
  setTimeout(() => {
    leads = false;
  });
  leading.emit(staysOpen);
}

/**
 * Whether layers close right now because the user is led elsewhere. They fade where they are then: what they opened
 * from isn't in sight afterwards.
 */
export const isLedAway = () => leads;

/** Closes a layer when the user is led to another page. A call stays, with its questions. */
export function useCloseWithOthers(open: boolean, close: (staysOpen: StaysOpen) => void): void {
  const around = useContext(BackPlaceContext);
  const closed = useEffectEvent(close);
  useEffect(
    () => (open ? leading.on((staysOpen) => belongsTo(around, isCall) || closed(staysOpen)) : undefined),
    [open, around],
  );
}

export const isCall = ({ level }: BackPlace) => level === LEVELS.call;

export const isOverlayOpen = () => held.get() > 0;
export const onOverlays = held.subscribe;

export function useOverlayOpen(): boolean {
  return useStore(held, isOverlayOpen);
}
