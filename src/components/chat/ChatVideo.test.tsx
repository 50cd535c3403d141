// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { holdMic } from '#/lib/voice/micLock';
import { ChatVideo } from './ChatVideo';
import { ChatCoveredContext } from './covered';

const player = vi.hoisted(() => ({
  playing: false,
  loop: false,
  status: 'loading',
  play() {
    this.playing = this.status === 'readyToPlay';
  },
  pause() {
    this.playing = false;
  },
  tell: (_: { isPlaying: boolean }) => {},
  on(_: string, listener: (event: { isPlaying: boolean }) => void) {
    this.tell = listener;
    return () => undefined;
  },
  release: () => undefined,
}));
vi.mock('#/platform/video', () => ({ createVideoPlayer: () => player, VideoSurface: () => null }));
const voice = vi.hoisted(() => ({ stop: vi.fn(), begins: () => {} }));
vi.mock('#/lib/voice/audio', () => ({
  stopActivePlayback: voice.stop,
  onSound: (listener: () => void) => {
    voice.begins = listener;
    return () => undefined;
  },
}));
const layer = vi.hoisted(() => ({ covers: false }));
vi.mock('../overlay/OverlayHost', () => ({ useCovered: () => layer.covers }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('a call silences a video, and only what played or was about to goes on after it', () => {
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<ChatVideo uri="film" plays />));
  const call = (meanwhile = () => {}) => {
    let end = () => {};
    act(() => void (end = holdMic(() => undefined)));
    expect(player.playing).toBe(false);
    meanwhile();
    act(() => end());
    return player.playing;
  };
  expect(call(() => (player.status = 'readyToPlay'))).toBe(true);
  expect(call()).toBe(true);
  player.pause();
  expect(call()).toBe(false);
  act(() => root.unmount());
});

test('a video rests beneath another page and beneath its own large view, and goes on after them', () => {
  const root = createRoot(document.createElement('div'));
  const playsBeneath = (what?: 'page' | 'view') => {
    layer.covers = what === 'view';
    act(() =>
      root.render(
        <ChatCoveredContext value={what === 'page'}>
          <ChatVideo uri="film" />
        </ChatCoveredContext>,
      ),
    );
    return player.playing;
  };
  Object.assign(player, { playing: true, status: 'readyToPlay' });
  const played = [playsBeneath('page'), playsBeneath(), playsBeneath('view'), playsBeneath()];
  expect(played).toEqual([false, true, false, true]);
  act(() => root.unmount());
});

test('a video and a voice are never heard together: the one that is started silences the other', () => {
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<ChatVideo uri="film" />));
  player.playing = true;
  voice.stop.mockClear();
  player.tell({ isPlaying: true });
  expect([voice.stop.mock.calls.length, player.playing]).toEqual([1, true]);
  voice.begins();
  expect(player.playing).toBe(false);
  act(() => root.unmount());
});

test('a video of the large view isn’t repeated in a browser’s tab that was left', () => {
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<ChatVideo uri="film" plays />));
  const repeats = ['hidden', 'visible'].map((value) => {
    Object.defineProperty(document, 'visibilityState', { value, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
    return player.loop;
  });
  expect(repeats).toEqual([false, true]);
  act(() => root.unmount());
});
