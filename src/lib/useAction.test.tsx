// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useAction, type Action } from './useAction';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test.each([
  ['stays', true, 'Offline', []],
  ['leaves', false, '', ['Offline']],
])('a button runs once, and whoever %s hears why it failed', async (_, stays, shown, told) => {
  let action!: Action;
  function Page({ open }: { open: boolean }) {
    action = useAction(open);
    return null;
  }
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Page open />));
  const calls: (() => void)[] = [];
  const work = () => new Promise<void>((_done, fail) => calls.push(() => fail(new Error('Offline'))));
  const later = vi.fn();
  // Both presses come before the page is drawn again.
  const press = () => act(async () => void [action.run(work, { later }), action.run(work, { later })]);

  await press();
  expect([calls.length, action.busy]).toEqual([1, true]);
  await act(async () => root.render(<Page open={stays} />));
  await act(async () => calls[0]?.());
  expect([action.busy, action.error, later.mock.calls.flat()]).toEqual([false, shown, told]);
  await press();
  expect([calls.length, action.error]).toEqual([2, '']);
  await act(async () => root.unmount());
});
