import { NoAnswer } from './insist';

interface Limits {
  /** When a second copy sets out. */
  hedgeMs: number;
  /** When both are given up. */
  limitMs: number;
  /** The error's text then. */
  slow: string;
}

/**
 * Sends a request twice when the first copy is slow or fails. The first answer wins and the other copy is aborted.
 * `send` settles when the whole answer is there.
 */
export function hedged<T>(
  send: (signal: AbortSignal) => Promise<T>,
  { hedgeMs, limitMs, slow }: Limits,
): Promise<T> {
  return new Promise((resolve, reject) => {
    const copies: AbortController[] = [];
    let failures = 0;
    let settled = false;
    const hedge = setTimeout(start, hedgeMs);
    const deadline = setTimeout(() => settle(() => reject(new NoAnswer(slow))), limitMs);

    function settle(answer: () => void) {
      if (settled) return;
      settled = true;
      clearTimeout(hedge);
      clearTimeout(deadline);
      answer();
      for (const copy of copies) copy.abort();
    }
    function start() {
      if (settled || copies.length === 2) return;
      const copy = new AbortController();
      copies.push(copy);
      send(copy.signal).then(
        (answer) => settle(() => resolve(answer)),
        (error: unknown) => {
          failures += 1;
          if (failures === 2) settle(() => reject(error));
          else start();
        },
      );
    }
    start();
  });
}
