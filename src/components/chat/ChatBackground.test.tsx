// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { chatTheme } from '#/lib/chatScenes/chatThemes';
import { ChatBackground } from './ChatBackground';

// Animations end at once when they are told that this is a test.
vi.hoisted(() => vi.stubEnv('NODE_ENV', 'development'));
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0 }) }));
vi.mock('expo-linear-gradient', () => ({ LinearGradient: () => null }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('a theme that an open chat gets to know fades in; one that was known is there at once', async () => {
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'Date', 'requestAnimationFrame', 'performance'],
  });
  const page = document.createElement('div');
  const open = () => {
    const root = createRoot(page);
    const draw = (id: string) =>
      act(() => root.render(<ChatBackground theme={chatTheme(id)} ready={false} hold={false} />));
    return { draw, close: () => act(() => root.unmount()) };
  };
  const opacity = () => Number((page.firstElementChild as HTMLElement).style.opacity);

  const stranger = open();
  stranger.draw('default');
  stranger.draw('rainbow_sunny');
  expect(opacity()).toBe(0);
  await act(() => vi.advanceTimersByTimeAsync(500));
  expect(opacity()).toBe(1);
  stranger.close();

  const known = open();
  known.draw('rainbow_sunny');
  expect(opacity()).toBe(1);
  known.close();
  vi.useRealTimers();
});

test('a scene that waits for its page to rest has its colours there already', () => {
  const page = document.createElement('div');
  const root = createRoot(page);
  act(() => root.render(<ChatBackground theme={chatTheme('snow_cabin')} ready={false} hold={false} />));
  expect([...page.querySelectorAll('img')].map(({ src }) => src.slice(0, 15))).toEqual(['data:image/webp']);
  act(() => root.unmount());
});
