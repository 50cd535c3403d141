import { useEffect, useState, type ReactNode } from 'react';
import { onIntroDone } from '#/lib/startup';

const AFTER_INTRO_MS = 350;
const AT_LATEST_MS = 6000;

/** Keeps what nobody needs at once out of the start. */
export function LateMount({ children }: { children: ReactNode }) {
  const [shown, setShown] = useState(false);
  useEffect(() => {
    const timers = [setTimeout(show, AT_LATEST_MS)];
    const stop = onIntroDone(() => timers.push(setTimeout(show, AFTER_INTRO_MS)));
    function show() {
      end();
      setShown(true);
    }
    function end() {
      stop();
      timers.forEach(clearTimeout);
    }
    return end;
  }, []);
  return shown && children;
}
