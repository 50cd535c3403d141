// @vitest-environment happy-dom
import { act, useLayoutEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useStaged } from './useStaged';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('another thing begins with none of its parts, and they only ever get more', () => {
  vi.useFakeTimers();
  const drawn: number[] = [];
  function Parts({ of }: { of: string[] }) {
    const count = useStaged(of.length, true, of);
    // Without a dependency list this records the count of every commit; a render that React throws
    // away to start over leaves no trace.
    useLayoutEffect(() => void drawn.push(count));
    return null;
  }
  const root = createRoot(document.createElement('div'));
  const show = (parts: string[]) => {
    drawn.length = 0;
    act(() => root.render(<Parts of={parts} />));
    for (let wait = 0; wait < 10; wait += 1) act(() => void vi.advanceTimersByTime(60));
    return drawn;
  };
  const first = Array.from({ length: 10 }, String);
  // Batches fall due at 60, 100 and 140 ms, so each of the first three steps of 60 ms catches one.
  // The last is cut from 12 to 10.
  expect(show(first)).toEqual([0, 4, 8, 10]);
  // The same array keeps its progress.
  expect(show(first)).toEqual([10]);
  expect(show([...first, 'more', 'and more'])).toEqual([0, 4, 8, 12]);
  act(() => root.unmount());
  vi.useRealTimers();
});
