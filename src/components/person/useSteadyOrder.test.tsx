// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { notifyStoryClosed } from '#/lib/stories/storyBuses';
import { useSteadyOrder } from './useSteadyOrder';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

function Row({ ids }: { ids: string }) {
  const { order, hold } = useSteadyOrder(ids.split(''));
  return <button onClick={hold}>{order.map((index) => ids[index]).join('')}</button>;
}

test('people keep their places in the row from when a story opens until its picture has jumped', () => {
  vi.useFakeTimers();
  const page = document.createElement('div');
  const root = createRoot(page);
  const draw = (ids: string) => {
    act(() => root.render(<Row ids={ids} />));
    return page.textContent;
  };
  expect(draw('abc')).toBe('abc');
  expect(draw('bca')).toBe('bca');
  act(() => page.querySelector('button')?.click());
  // The seen one goes to the end, another one is new, and one is gone.
  expect(draw('ndab')).toBe('band');
  act(notifyStoryClosed);
  expect(draw('nadb')).toBe('band');
  // The next story opens before that.
  act(() => page.querySelector('button')?.click());
  act(() => vi.runAllTimers());
  expect(page.textContent).toBe('band');
  act(notifyStoryClosed);
  act(() => vi.runAllTimers());
  expect(page.textContent).toBe('nadb');
  act(() => root.unmount());
  vi.useRealTimers();
});
