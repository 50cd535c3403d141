import { useState } from 'react';

/** Whether it is so or ever was, as for a layer that is made for its first movement. */
export function useEver(now: boolean): boolean {
  const [ever, setEver] = useState(now);
  if (now && !ever) setEver(true);
  return ever || now;
}
