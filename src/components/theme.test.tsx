// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FrozenTheme, ThemeProvider, useTheme, useThemeMode, type ThemeMode } from './theme';

// Animations end at once when they are told that this is a test.
vi.hoisted(() => vi.stubEnv('NODE_ENV', 'development'));
/**
 * The mocks read these two when they are called, not when the module is set up, so a test can
 * change them on the way.
 */
let phoneScheme: 'light' | 'dark' = 'dark';
let isStill = true;
vi.mock('react-native', async (original) => ({
  ...(await original<object>()),
  useColorScheme: () => phoneScheme,
  AccessibilityInfo: { isReduceMotionEnabled: () => Promise.resolve(isStill) },
}));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

let root: Root;
let page: HTMLElement;

// A chosen mode is kept in `localStorage` and would otherwise reach the next test.
beforeEach(() => {
  localStorage.clear();
  phoneScheme = 'dark';
  isStill = true;
  page = document.createElement('div');
  root = createRoot(page);
});
afterEach(() => {
  // Unmounted before the real timers return, so that whatever is cleaned up still meets the clock
  // it was started with.
  act(() => root.unmount());
  vi.useRealTimers();
});

function Background() {
  return <i>{useTheme().bg}</i>;
}
function Control() {
  const { mode, setMode } = useThemeMode();
  // "sepia" is no mode and needs the cast; it stands for a value that the provider doesn't know.
  return ['light', 'system', 'sepia'].map((each) => (
    <button key={each} onClick={() => setMode(each as ThemeMode)}>
      {mode}
    </button>
  ));
}
/**
 * In this order: the mode, the app's background and the background within `FrozenTheme`. Empty
 * while nothing is drawn.
 */
const shown = () => Array.from(page.querySelectorAll('button:first-child, i')).map((it) => it.textContent);
const choose = (place: number) => act(async () => page.querySelectorAll('button')[place]?.click());

const app = (frozen = false) => (
  <ThemeProvider>
    <Control />
    <Background />
    <FrozenTheme frozen={frozen}>
      <Background />
    </FrozenTheme>
  </ThemeProvider>
);

test('draws nothing of the app until the stored mode is read', async () => {
  localStorage.setItem('kivo.themeMode', 'light');
  // This `act` doesn't wait for promises, so the stored mode isn't read yet; the awaited one below
  // lets that happen.
  act(() => root.render(app()));
  expect(shown()).toEqual([]);
  await act(async () => undefined);
  expect(shown()).toEqual(['light', '#ffffff', '#ffffff']);
});

test('without motion it changes colours at once, follows the phone, and leaves frozen parts until they thaw', async () => {
  await act(async () => root.render(app()));
  // Frozen after a first draw in dark, whose colours it then keeps.
  await act(async () => root.render(app(true)));
  await choose(0);
  expect(shown()).toEqual(['light', '#ffffff', '#1a1a1c']);
  await act(async () => root.render(app(false)));
  expect(shown()).toEqual(['light', '#ffffff', '#ffffff']);

  await choose(1);
  expect(shown()).toEqual(['system', '#1a1a1c', '#1a1a1c']);
  phoneScheme = 'light';
  // The mocked hook announces no change, so the new scheme takes another render to be seen.
  await act(async () => root.render(app()));
  expect(shown()).toEqual(['system', '#ffffff', '#ffffff']);

  await choose(2);
  // The phone is light by now, so the dark colours come from the unknown mode and not from the
  // phone.
  expect(shown()).toEqual(['dark', '#1a1a1c', '#1a1a1c']);
  expect(localStorage.getItem('kivo.themeMode')).toBe('dark');
});

test('the colours change beneath a sheet that lets touches through', async () => {
  isStill = false;
  await act(async () => root.render(app()));
  // The first draw has settled on real timers; from here the listed clocks move through `pass`.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date', 'requestAnimationFrame'] });
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  // The app in this test draws no `div` of its own, so the first one is the sheet that covers the
  // change.
  const sheet = () => page.querySelector<HTMLElement>('div');
  const hides = () => Number(sheet()?.style.opacity);
  await choose(0);
  expect(hides()).toBe(0);
  await pass(40);
  // The mode changes at once, the colours while the sheet hides them.
  expect(shown()).toEqual(['light', '#1a1a1c', '#1a1a1c']);
  expect(hides()).toBeGreaterThan(0);
  expect(hides()).toBeLessThan(1);
  expect(sheet()?.className).toContain('r-pointerEvents');
  // Goes in steps of 8 ms, 13 at most, to catch the sheet just after the colours have changed,
  // when it must be nearly opaque.
  for (let ms = 0; ms < 100 && shown()[1] !== '#ffffff'; ms += 8) await pass(8);
  expect(shown()).toEqual(['light', '#ffffff', '#ffffff']);
  expect(hides()).toBeGreaterThan(0.9);
  await pass(200);
  expect(sheet()).toBeNull();
});
