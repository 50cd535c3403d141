// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FrozenTheme, ThemeProvider, useTheme, useThemeMode, type ThemeMode } from './theme';

let phoneScheme: 'light' | 'dark' = 'dark';
vi.mock('react-native', async (original) => ({
  ...(await original<object>()),
  useColorScheme: () => phoneScheme,
}));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

let root: Root;
let page: HTMLElement;

beforeEach(() => {
  localStorage.clear();
  phoneScheme = 'dark';
  page = document.createElement('div');
  root = createRoot(page);
});
afterEach(() => act(() => root.unmount()));

function Background() {
  return <i>{useTheme().bg}</i>;
}
function Control() {
  const { mode, setMode } = useThemeMode();
  return ['light', 'system', 'sepia'].map((each) => (
    <button key={each} onClick={() => setMode(each as ThemeMode)}>
      {mode}
    </button>
  ));
}
const shown = () => Array.from(page.querySelectorAll('button:first-child, i')).map((it) => it.textContent);
const choose = (place: number) => act(() => page.querySelectorAll('button')[place]?.click());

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
  act(() => root.render(app()));
  expect(shown()).toEqual([]);
  await act(async () => undefined);
  expect(shown()).toEqual(['light', '#ffffff', '#ffffff']);
});

test('changes mode at once, follows the phone, and leaves frozen parts until they thaw', async () => {
  await act(async () => root.render(app()));
  await act(async () => root.render(app(true)));
  choose(0);
  expect(shown()).toEqual(['light', '#ffffff', '#1a1a1c']);
  await act(async () => root.render(app(false)));
  expect(shown()).toEqual(['light', '#ffffff', '#ffffff']);

  choose(1);
  expect(shown()).toEqual(['system', '#1a1a1c', '#1a1a1c']);
  phoneScheme = 'light';
  await act(async () => root.render(app()));
  expect(shown()).toEqual(['system', '#ffffff', '#ffffff']);

  choose(2);
  expect(shown()).toEqual(['dark', '#1a1a1c', '#1a1a1c']);
  expect(localStorage.getItem('kivo.themeMode')).toBe('dark');
});
