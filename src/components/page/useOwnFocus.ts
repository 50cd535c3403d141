import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import type { View } from 'react-native';
import { focusWithin, keepFocus } from '#/platform/focus';

/** For a page over others: the keyboard's focus goes into it, and back to what opened it. Its view has `tabIndex` -1. */
export function useOwnFocus(open: boolean): RefObject<View | null> {
  const page = useRef<View>(null);
  useLayoutEffect(() => (open ? keepFocus() : undefined), [open]);
  useEffect(() => {
    if (open) focusWithin(page.current);
  }, [open]);
  return page;
}
