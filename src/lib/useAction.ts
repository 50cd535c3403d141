import { useRef, useState } from 'react';
import { errorText } from './errorText';
import { usePlace } from './usePlace';

/** `work` is told whether what it began on is still on show. Answers whether it has worked. */
type Run = (work: (isStillHere: () => boolean) => Promise<unknown>, told?: Told) => Promise<boolean>;

interface Told {
  /** On the page, of a failure that has no words of its own. */
  failed?: string;
  /**
   * Tells it elsewhere if the user has left by then. Whatever they would believe to have worked needs it: without it
   * nobody hears of the failure.
   */
  later?: (text: string) => void;
}

/** What a page asks of the server: whether any of it runs, and why the last try failed. */
export interface Action {
  busy: boolean;
  error: string;
  setError: (text: string) => void;
  /** For buttons: a second press does nothing while the first one's work runs. */
  run: Run;
  /** For what stays active meanwhile, as links do. */
  runBeside: Run;
}

/** `place` is what is on show, as for `usePlace`; false while that is closed. */
export function useAction(place: string | boolean = true): Action {
  const [running, setRunning] = useState(0);
  const [error, setError] = useState('');
  const isRunning = useRef(false);
  const startHere = usePlace(place);

  const runBeside: Run = async (work, { failed = 'Something went wrong', later } = {}) => {
    const isStillHere = startHere();
    setError('');
    setRunning((count) => count + 1);
    try {
      await work(isStillHere);
      return true;
    } catch (failure) {
      const tell = later && !isStillHere() ? later : setError;
      tell(errorText(failure, failed));
      return false;
    } finally {
      setRunning((count) => count - 1);
    }
  };
  return {
    busy: running > 0,
    error,
    setError,
    runBeside,
    async run(work, told) {
      if (isRunning.current) return false;
      isRunning.current = true;
      const hasWorked = await runBeside(work, told);
      isRunning.current = false;
      return hasWorked;
    },
  };
}
