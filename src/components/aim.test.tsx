// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sendsAway, useAim } from './aim';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

let page: HTMLElement;
let root: Root;
beforeEach(() => {
  vi.useFakeTimers();
  page = document.createElement('div');
  root = createRoot(page);
});
afterEach(() => void vi.useRealTimers());

function List({ names, query }: { names: string; query?: string }) {
  const people = names.split(' ').map((user_id) => ({ user_id }));
  return useAim(people, query) ? 'waits' : 'takes taps';
}

function draw(names: string, query?: string) {
  act(() => root.render(<List names={names} query={query} />));
  return page.textContent;
}

test.each([
  ['somebody new stands above', 'cleo ada ben', 'waits'],
  ['somebody above has left', 'ben', 'waits'],
  ['more stand below', 'ada ben cleo', 'takes taps'],
  ['nobody stands below any more', 'ada', 'takes taps'],
  ['the user looks for somebody', 'ben', 'takes taps', 'be'],
])('a list whose rows have moved presses nothing for a moment: %s', async (_, names, then, query?) => {
  expect(draw('ada ben')).toBe('takes taps');
  expect(draw(names, query)).toBe(then);
  await act(() => vi.advanceTimersByTimeAsync(500));
  expect(page.textContent).toBe('takes taps');
});

test('whoever leaves by the user’s own press moves nobody by surprise, unless that takes long', async () => {
  draw('ada ben cleo dan');
  sendsAway({ user_id: 'ada' });
  expect(draw('ben cleo dan')).toBe('takes taps');
  sendsAway({ user_id: 'ben' });
  await act(() => vi.advanceTimersByTimeAsync(400));
  expect(draw('cleo dan')).toBe('waits');
});
