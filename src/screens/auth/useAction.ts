import { errorText } from '#/lib/errorText';
import { useEffect, useRef, useState } from 'react';

/** The server calls of one page: whether one runs, and the text of the last failure. */
export interface Action {
  busy: boolean;
  error: string;
  setError: (text: string) => void;
  /** A main action: a second tap while it runs does nothing. `fallback` is for failures without a text. */
  run: (work: () => Promise<void>, fallback?: string) => Promise<void>;
  /** For links that stay active while another call runs. */
  runBeside: (work: () => Promise<void>, fallback?: string) => Promise<void>;
  /** False once the page has gone: a reply that comes then changes nothing. */
  isHere: () => boolean;
}

export function useAction(): Action {
  const [running, setRunning] = useState(0);
  const [error, setError] = useState('');
  const mainRuns = useRef(false);
  const here = useRef(true);
  useEffect(() => {
    here.current = true;
    return () => {
      here.current = false;
    };
  }, []);

  async function runBeside(work: () => Promise<void>, fallback = 'Something went wrong') {
    setError('');
    setRunning((count) => count + 1);
    try {
      await work();
    } catch (failure) {
      setError(errorText(failure, fallback));
    } finally {
      setRunning((count) => count - 1);
    }
  }

  return {
    busy: running > 0,
    error,
    setError,
    runBeside,
    async run(work, fallback) {
      if (mainRuns.current) return;
      mainRuns.current = true;
      await runBeside(work, fallback);
      mainRuns.current = false;
    },
    isHere: () => here.current,
  };
}
