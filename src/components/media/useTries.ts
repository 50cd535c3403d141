import { useEffect, useState } from 'react';
import { tryLater } from '#/lib/serverBack';

/** For a picture that may not come: `tries` grows each time that it is worth asking for again. */
export function useTries() {
  const [tries, setTries] = useState(0);
  const [missed, setMissed] = useState(false);
  useEffect(() => {
    if (!missed) return undefined;
    return tryLater(tries, () => {
      setMissed(false);
      setTries(tries + 1);
    });
  }, [missed, tries]);
  return { tries, setMissed };
}
