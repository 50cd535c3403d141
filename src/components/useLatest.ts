import { useCallback, useEffect, useRef } from 'react';

/** The same function for ever, which runs what was given last. */
export function useLatest(run: () => void): () => void {
  const latest = useRef(run);
  useEffect(() => {
    latest.current = run;
  });
  return useCallback(() => latest.current(), []);
}
