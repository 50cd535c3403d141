import { useEffect, useState } from 'react';
import { onIntroDone } from '#/lib/startup';

const AFTER_INTRO_MS = 1_200;

/** Whether a closed page is drawn: not while the app starts, but before anybody opens it. */
export function useDrawnAhead(open: boolean): boolean {
  const [drawn, setDrawn] = useState(open);
  if (open && !drawn) setDrawn(true);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const stop = onIntroDone(() => (timer = setTimeout(() => setDrawn(true), AFTER_INTRO_MS)));
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, []);
  return drawn;
}
