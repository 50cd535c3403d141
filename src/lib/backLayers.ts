import { useEffect, useEffectEvent } from 'react';
import { onBack } from '#/platform/back';

/** Lets the back button close something that has just opened; the answer takes it off the order again. */
export function registerBackLayer(close: () => void): () => void {
  return onBack(() => {
    close();
    return true;
  });
}

/** Takes the back button while `open`, from whatever opened earlier. A `press` that answers false passes it on. */
export function useBack(open: boolean, press: () => boolean | void): void {
  const pressed = useEffectEvent(() => press() !== false);
  useEffect(() => (open ? onBack(() => pressed()) : undefined), [open]);
}
