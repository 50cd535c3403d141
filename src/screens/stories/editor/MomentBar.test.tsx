// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { MomentBar } from './MomentBar';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('of two names for one shape the pressed one is chosen', () => {
  const page = document.createElement('div');
  const root = createRoot(page);
  const nothing = () => undefined;
  act(() =>
    root.render(
      <MomentBar original={0.8} aspect={0.8} onAspect={nothing} onTurn={nothing} onReset={nothing} />,
    ),
  );
  const chosen = () => [...page.querySelectorAll('[aria-checked="true"]')].map((chip) => chip.textContent);
  expect(chosen()).toEqual(['Original']);
  const other = [...page.querySelectorAll<HTMLElement>('[role="radio"]')].find(
    (chip) => chip.textContent === '4:5',
  );
  act(() => other?.click());
  expect(chosen()).toEqual(['4:5']);
  act(() => root.unmount());
});
