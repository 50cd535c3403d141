import { useEffect, useState } from 'react';

const PATIENCE_MS = 4_000;

/** Whether this has been waited for longer than people should have to. */
export function usePatience(id: string, isWaiting: boolean): boolean {
  const [late, setLate] = useState<string | null>(null);
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(() => setLate(id), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [id, isWaiting]);
  return isWaiting && late === id;
}
