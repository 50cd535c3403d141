import { useEffect, useRef } from 'react';

/**
 * For calls whose reply moves the page on. `start()` notes what is on show and answers whether that still is,
 * so that a late reply can't throw people out of where they have gone since.
 */
export function usePlace(place: string | boolean): () => () => boolean {
  const current = useRef<typeof place | null>(place);
  useEffect(() => {
    current.current = place;
    return () => {
      current.current = null;
    };
  }, [place]);
  return () => {
    const from = current.current;
    return () => current.current === from;
  };
}
