// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useLists } from './useLists';

const list = vi.hoisted(() => ({ load: vi.fn(), loadSoon: vi.fn() }));
vi.mock('#/lib/chat/list/chatList', () => ({ chatList: () => list }));
vi.mock('#/lib/chat/list/useChatList', () => ({ useChatList: () => [] }));
vi.mock('#/lib/chat/list/warmUp', () => ({ warmChats: vi.fn() }));
vi.mock('#/lib/chatScenes', () => ({ warmScene: vi.fn() }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('the lists come every five seconds while somebody can see them, friends and notes not with each message', async () => {
  vi.useFakeTimers();
  const root = createRoot(document.createElement('div'));
  const page = { open: true, paused: false, refreshKey: 1 };
  function Page() {
    useLists('token', page);
    return null;
  }
  /** What is asked for in the next twelve seconds: by "now" or "soon", and whether people are wanted, too. */
  async function asked(changes: Partial<typeof page>, visibilityState = 'visible') {
    list.load.mockClear();
    list.loadSoon.mockClear();
    Object.assign(page, changes);
    await act(async () => root.render(<Page />));
    Object.defineProperty(document, 'visibilityState', { value: visibilityState, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
    await act(() => vi.advanceTimersByTimeAsync(12_000));
    return { now: list.load.mock.calls.flat(), soon: list.loadSoon.mock.calls.map(([people]) => !!people) };
  }
  expect(await asked({})).toEqual({ now: [true], soon: [true, true] });
  expect(await asked({ refreshKey: 2 })).toEqual({ now: [], soon: [false, true, true] });
  expect(await asked({ paused: true, refreshKey: 3 })).toEqual({ now: [], soon: [] });
  expect(await asked({ paused: false })).toEqual({ now: [true], soon: [true, true] });
  expect(await asked({}, 'hidden')).toEqual({ now: [], soon: [] });
  expect(await asked({})).toEqual({ now: [], soon: [true, true, true] });
  expect(await asked({ open: false, refreshKey: 4 })).toEqual({ now: [], soon: [] });
  await act(async () => root.unmount());
  vi.useRealTimers();
});
