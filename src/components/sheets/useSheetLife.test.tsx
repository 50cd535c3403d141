// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { isOverlayOpen } from '#/lib/overlayCount';
import { useSheetLife } from './useSheetLife';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test.each([
  { uncoversBar: false, tells: 'after a sheet has closed' },
  { uncoversBar: true, tells: 'while a story still closes' },
])('the tab bar comes back $tells', ({ uncoversBar }) => {
  let gone = () => {};
  // The hook uses the answer as its effect's cleanup, so it has to be a function.
  const enter = () => () => undefined;
  function Sheet({ open }: { open: boolean }) {
    // Keeps `end` in place of animating, so the sheet goon closing until the test calls `gone`.
    const leave = (end: () => void) => {
      gone = end;
      return () => undefined;
    };
    return useSheetLife({ open, enter, leave, uncoversBar }).drawn ? 'drawn' : null;
  }
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() => root.render(<Sheet open />));
  expect(isOverlayOpen()).toBe(true);
  act(() => root.render(<Sheet open={false} />));
  expect(page.textContent).toBe('drawn');
  // The sheet is still drawn in both cases; `uncoversBar` alone decides whether it goes on holding
  // the overlay until its animation has ended.
  expect(isOverlayOpen()).toBe(!uncoversBar);
  act(() => gone());
  expect(page.textContent).toBe('');
  expect(isOverlayOpen()).toBe(false);
  act(() => root.unmount());
});
