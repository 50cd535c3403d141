// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { markIntroDone } from '#/lib/startup';
import { EB } from './EB';
import { LateMount } from './LateMount';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

let page: HTMLElement;
let root: Root;
const draw = (node: ReactNode) => act(() => root.render(node));
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

/** Fails as often as it is told to. */
let failures = 0;
function Screen({ name = 'anna' }) {
  if (failures > 0) throw new Error(`no ${name} ${'x'.repeat(300)}`);
  return name;
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  page = document.createElement('div');
  document.body.append(page);
  root = createRoot(page, { onCaughtError: () => undefined });
  failures = 0;
});
afterEach(() => {
  act(() => root.unmount());
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('a screen that fails is tried once more, then left until it shows something else', async () => {
  failures = 1;
  draw(
    <EB resetKey="anna">
      <Screen />
    </EB>,
  );
  expect(page.textContent).toContain('Something went wrong');
  expect(page.textContent).toContain(`no anna ${'x'.repeat(152)}`);
  expect(page.textContent).not.toContain('x'.repeat(153));
  expect(page.querySelector('[role=button]')).toBeNull();
  await wait(60);
  expect(page.textContent).toContain('Something went wrong');
  failures = 0;
  await wait(10_000);
  expect(page.textContent).toContain('Something went wrong');
  draw(
    <EB resetKey="ben">
      <Screen name="ben" />
    </EB>,
  );
  expect(page.textContent).toBe('ben');
  failures = 1;
  draw(
    <EB resetKey="ben">
      <Screen name="ben again" />
    </EB>,
  );
  failures = 0;
  await wait(60);
  expect(page.textContent).toBe('ben again');
});

test('going back closes the area', () => {
  failures = 1;
  const close = vi.fn(() => (failures = 0));
  draw(
    <EB onRecover={close}>
      <Screen />
    </EB>,
  );
  const button = page.querySelector<HTMLElement>('[role=button]');
  act(() => button?.click());
  expect(close).toHaveBeenCalledOnce();
  expect(page.textContent).toBe('anna');
});

test('late screens come after the intro, or after six seconds without one', async () => {
  draw(<LateMount>late</LateMount>);
  await wait(5990);
  expect(page.textContent).toBe('');
  await wait(20);
  expect(page.textContent).toBe('late');

  draw(<LateMount key="next">late</LateMount>);
  await wait(1000);
  markIntroDone();
  await wait(340);
  expect(page.textContent).toBe('');
  await wait(20);
  expect(page.textContent).toBe('late');
});
