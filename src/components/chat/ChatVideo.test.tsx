// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { holdMic } from '#/lib/voice/micLock';
import { ChatVideo } from './ChatVideo';

const player = vi.hoisted(() => ({
  playing: false,
  status: 'loading',
  play() {
    this.playing = this.status === 'readyToPlay';
  },
  pause() {
    this.playing = false;
  },
  release: () => undefined,
}));
vi.mock('#/platform/video', () => ({ createVideoPlayer: () => player, VideoSurface: () => null }));
vi.mock('#/platform/player', () => ({}));
vi.mock('#/platform/recorder', () => ({}));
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
