import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { hedged } from './hedge';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Copy = { after: number; answer: string } | { after: number; error: string };
const SLOW = 60_000;

/** What came of it, when, and when each copy set out. */
async function run(copies: Copy[]) {
  const begin = Date.now();
  const sent: number[] = [];
  const signals: AbortSignal[] = [];
  const send = (signal: AbortSignal) => {
    const copy = copies[sent.length];
    sent.push(Date.now() - begin);
    signals.push(signal);
    return new Promise<string>((resolve, reject) => {
      if (copy) {
        const end = () => ('answer' in copy ? resolve(copy.answer) : reject(new Error(copy.error)));
        setTimeout(end, copy.after);
      }
    });
  };
  const result = hedged(send, { hedgeMs: 1_200, limitMs: 20_000, slow: 'slow' })
    .catch((error: Error) => error.message)
    .then((outcome) => ({ outcome, at: Date.now() - begin }));
  await vi.advanceTimersByTimeAsync(SLOW);
  return { ...(await result), sent, aborted: signals.every((signal) => signal.aborted) };
}

test.each([
  ['a quick answer needs one copy', [{ after: 800, answer: 'a' }], 'a', 800, [0]],
  [
    'a slow one is overtaken',
    [
      { after: SLOW, answer: 'a' },
      { after: 100, answer: 'b' },
    ],
    'b',
    1_300,
    [0, 1_200],
  ],
  [
    'after a failure the second sets out at once',
    [
      { after: 300, error: 'x' },
      { after: 100, answer: 'b' },
    ],
    'b',
    400,
    [0, 300],
  ],
  [
    'the last failure is told',
    [
      { after: 2_000, error: 'x' },
      { after: 100, error: 'y' },
    ],
    'x',
    2_000,
    [0, 1_200],
  ],
  ['nothing at all is slow', [], 'slow', 20_000, [0, 1_200]],
])('%s', async (_, copies, outcome, at, sent) => {
  expect(await run(copies)).toEqual({ outcome, at, sent, aborted: true });
});
