import { useCallback, useEffect, useState } from 'react';

/** Stays true for `ms` after `on` has turned false. */
export function useLag(on: boolean, ms: number): boolean {
  const [lags, setLags] = useState(on);
  if (on && !lags) setLags(true);
  const end = useCallback(() => setLags(false), []);
  useEffect(() => {
    if (on) return;
    const timer = setTimeout(end, ms);
    return () => clearTimeout(timer);
  }, [on, ms, end]);
  return lags;
}
