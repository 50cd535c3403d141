// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useAim } from './aim';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function List({ names }: { names: string }) {
  return useAim(names.split(' ').map((user_id) => ({ user_id }))) ? 'waits' : 'takes taps';
}

test.each([
  ['somebody new stands above', 'cleo ada ben', 'waits'],
  ['somebody above has left', 'ben', 'waits'],
  ['more stand below', 'ada ben cleo', 'takes taps'],
  ['nobody stands below any more', 'ada', 'takes taps'],
])('a list whose rows have moved presses nothing for a moment: %s', async (_, names, then) => {
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() => root.render(<List names="ada ben" />));
  expect(page.textContent).toBe('takes taps');
  act(() => root.render(<List names={names} />));
  expect(page.textContent).toBe(then);
  await act(() => vi.advanceTimersByTimeAsync(500));
  expect(page.textContent).toBe('takes taps');
});
