import { useEffect, useEffectEvent, useRef } from 'react';
import { goesByTouch } from '#/platform/focus';

/** By then a menu whose row was pressed is closed, and has given back the focus. */
export const MENU_GONE_MS = 120;

/**
 * When the user begins or gives up an answer, or ends a recording, by keys or a mouse, the field gets the focus. A touch
 * leaves the keyboard down.
 */
export function useFieldNext(changed: unknown, focus: () => void): void {
  const go = useEffectEvent(focus);
  const before = useRef(changed);
  useEffect(() => {
    if (before.current === changed) return undefined;
    before.current = changed;
    if (goesByTouch()) return undefined;
    const timer = setTimeout(() => go(), MENU_GONE_MS);
    return () => clearTimeout(timer);
  }, [changed]);
}
