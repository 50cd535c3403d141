import { expect, onTestFinished, test, vi } from 'vitest';
import type { VideoPlayer } from '#/platform/video';
import { driveClip } from './clipDrive';
import type { ClipPool } from './clipPool';

test.each([
  ['stalls after it was handed over is told to play again', false, true],
  ['the phone has paused for a call is left alone', true, false],
])('a player that %s', async (_, held, playsAgain) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const player = {
    currentTime: 3,
    playing: false,
    held: false,
    play: vi.fn(),
    pause: vi.fn(),
    on: () => vi.fn(),
  };
  const drive = driveClip({
    pool: { holds: () => true } as unknown as ClipPool,
    player: player as unknown as VideoPlayer,
    ready: true,
    address: 'a.mp4',
    paused: false,
    muted: false,
    onStart: vi.fn(),
    onTime: vi.fn(),
    onDone: vi.fn(),
  });
  expect(player.play).toHaveBeenCalledOnce();
  player.held = held;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(player.play.mock.calls.length > 1).toBe(playsAgain);
  drive.stop();
});
