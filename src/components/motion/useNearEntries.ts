import { useEffect, useState } from 'react';
import type { NativeScrollEvent } from 'react-native';
import { useFrameSize } from '#/platform/window';

/** Entries from the first one in sight on. */
const NEAR = 30;
const APART_MS = 32;

/**
 * Of a long sideways row only the near entries are drawn: one after another, so that a swipe finds them there. `step`:
 * from one to the next. `follow` takes each scroll of the row.
 */
export function useNearEntries(count: number, step: number) {
  const { width } = useFrameSize();
  const screenful = Math.ceil(width / step);
  const [drawn, setDrawn] = useState(screenful);
  const [first, setFirst] = useState(0);
  const wanted = Math.min(count, first + NEAR);
  useEffect(() => {
    if (drawn >= wanted) return;
    const timer = setTimeout(() => setDrawn(drawn + 1), APART_MS);
    return () => clearTimeout(timer);
  }, [drawn, wanted]);
  return {
    drawn: Math.min(count, drawn),
    follow({ contentOffset }: NativeScrollEvent) {
      const passed = Math.floor(contentOffset.x / step / screenful) * screenful;
      setFirst((now) => Math.max(now, passed));
      setDrawn((now) => Math.max(now, passed + 2 * screenful));
    },
  };
}
