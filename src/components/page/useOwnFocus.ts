import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import type { View } from 'react-native';
import { focusWithin, keepFocus } from '#/platform/focus';

/**
 * For a page over others: the keyboard's focus goes into it, and back to what opened it. Its view has `tabIndex` -1.
 * `coming`: it is open, or something stands in for it until it is.
 */
export function useOwnFocus(open: boolean, coming = open): RefObject<View | null> {
  const page = useRef<View>(null);
  useLayoutEffect(() => (coming ? keepFocus() : undefined), [coming]);
  useEffect(() => {
    if (open) focusWithin(page.current);
  }, [open]);
  return page;
}
