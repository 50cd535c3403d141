import { useEffect, useRef } from 'react';

/** Runs when the switch changes, never for the state it is first drawn in. */
export function useOnSwitch(on: boolean, run: () => void | (() => void)): void {
  const last = useRef(on);
  const latest = useRef(run);
  useEffect(() => {
    latest.current = run;
  });
  useEffect(() => {
    if (last.current === on) return;
    last.current = on;
    return latest.current();
  }, [on]);
}
