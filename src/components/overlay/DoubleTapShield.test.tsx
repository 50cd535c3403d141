// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { touchProps } from '#/lib/touchAnchor';
import { DoubleTapShield } from './DoubleTapShield';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

vi.mock('#/components/measure', () => ({ measureInFrame: async () => ({ x: 0, y: 100, w: 390, h: 744 }) }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('what came up can soon be tapped beside the place that was tapped, and there a little later', async () => {
  const at = { nativeEvent: { pageX: 200, pageY: 300 } } as never;
  touchProps.onPointerDown(at);
  touchProps.onPointerUp();
  const page = document.createElement('div');
  act(() => createRoot(page).render(<DoubleTapShield />));
  const shield = () => page.firstElementChild as HTMLElement | null;
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

  await pass(240);
  expect(shield()!.style.width).toBe('');
  await pass(20);
  expect(shield()!.style).toMatchObject({ left: '150px', top: '150px', width: '100px', height: '100px' });
  await pass(150);
  expect(shield()).toBeNull();
});
