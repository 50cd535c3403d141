import { expect, onTestFinished, test, vi } from 'vitest';
import type * as Video from './video';

/** A phone whose package pauses a video as the app is left, and lets none go on. */
const phone = vi.hoisted(() => ({ tell: (_now: 'active' | 'background') => {} }));
vi.mock('./appState', () => ({
  onActivity(listener: typeof phone.tell) {
    phone.tell = listener;
    return () => undefined;
  },
}));
vi.mock('./headphones', () => ({ onHeadphonesGone: () => () => undefined }));
vi.mock('expo-video', () => ({
  createVideoPlayer() {
    let tell = (_event: { isPlaying: boolean }) => {};
    const turn = (isPlaying: boolean) => {
      player.playing = isPlaying;
      tell({ isPlaying });
    };
    const player = {
      playing: false,
      status: 'readyToPlay',
      addListener: (_name: string, listener: typeof tell) => void (tell = listener),
      play: () => turn(true),
      pause: () => turn(false),
    };
    return player;
  },
}));

const { createVideoPlayer } = await vi.importActual<typeof Video>('./video.tsx');

test.each([
  ['that played until the app was left goes on when it is back', 'phone', 0, true],
  ['that a call had paused before the app was left stays silent', 'phone', 3_000, false],
  ['that its page pauses when the app is left stays so', 'page', 0, false],
])('a video %s', (_, pausedBy, earlierMs, goesOn) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const player = createVideoPlayer('a.mp4');
  vi.advanceTimersByTime(10_000);
  player.play();
  vi.advanceTimersByTime(10_000);
  if (pausedBy === 'phone') (player as unknown as { native: { pause(): void } }).native.pause();
  else player.pause();
  vi.advanceTimersByTime(earlierMs);
  phone.tell('background');
  vi.advanceTimersByTime(60_000);
  phone.tell('active');
  expect(player.playing).toBe(goesOn);
});
