// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { Animated } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useFadeIn } from './useFadeIn';

// Animations end at once when they are told that this is a test.
vi.hoisted(() => vi.stubEnv('NODE_ENV', 'development'));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

beforeEach(() => {
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'Date', 'requestAnimationFrame', 'cancelAnimationFrame'],
  });
});
afterEach(() => void vi.useRealTimers());

function List({ tab, rows }: { tab: string; rows: string[] }) {
  const opacity = useFadeIn(tab);
  return (rows.length > 0 ? rows : ['Loading']).map((row) => (
    <Animated.View key={row} testID={row} style={{ opacity }} />
  ));
}

test('a list that arrives while the place it takes comes up is shown whole', async () => {
  const page = document.createElement('div');
  const root = createRoot(page);
  const draw = (tab: string, rows: string[]) => act(() => root.render(<List tab={tab} rows={rows} />));
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  const seen = (row: string) =>
    Number(page.querySelector<HTMLElement>(`[data-testid=${row}]`)?.style.opacity);
  draw('posts', ['first']);
  draw('reposts', []);
  await pass(50);
  expect(seen('Loading')).toBeGreaterThan(0);
  expect(seen('Loading')).toBeLessThan(1);
  draw('reposts', ['second', 'third']);
  await pass(500);
  expect([seen('second'), seen('third')]).toEqual([1, 1]);
  act(() => root.unmount());
});
