import { useLayoutEffect, useRef, type RefObject } from 'react';

/** Whether the caller is still on show, for what comes back late. */
export function useShown(open: boolean): RefObject<boolean> {
  const shown = useRef(open);
  useLayoutEffect(() => {
    shown.current = open;
    return () => {
      shown.current = false;
    };
  }, [open]);
  return shown;
}
