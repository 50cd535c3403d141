import { useEffect, useState } from 'react';

/** Turns true so long after the first drawing: what takes long to draw waits for it. */
export function useAfter(ms: number): boolean {
  const [over, setOver] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setOver(true), ms);
    return () => clearTimeout(timer);
  }, [ms]);
  return over;
}
