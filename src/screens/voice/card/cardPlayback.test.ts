import { beforeEach, expect, test, vi } from 'vitest';
import type { PostView } from '#/api/postView';
import type { PlaybackEvent, PlaybackOptions } from '#/lib/voice/audio';
import { createCardPlayback } from './cardPlayback';

interface Start extends PlaybackOptions {
  tell: (event: PlaybackEvent) => void;
  stop: ReturnType<typeof vi.fn>;
  seekTo: ReturnType<typeof vi.fn>;
  setRate: ReturnType<typeof vi.fn>;
}

/** One playback at a time, like the app's engine: a start interrupts what played before. */
const engine = vi.hoisted(() => ({ starts: [] as Start[], refuses: false }));
vi.mock('#/media', () => ({ mediaUrl: (id: string) => id }));
vi.mock('#/lib/voice/audio', () => ({
  playUri: async (_uri: string, tell: Start['tell'], options: PlaybackOptions) => {
    engine.starts.at(-1)?.tell({ interrupted: true });
    const handle = { stop: vi.fn(async () => {}), seekTo: vi.fn(), setRate: vi.fn() };
    if (engine.refuses) return { ...handle, inert: true };
    engine.starts.push({ ...options, ...handle, tell });
    return handle;
  },
}));

const settled = () => new Promise((resolve) => setTimeout(resolve));
const last = () => engine.starts.at(-1)!;

function card(durationSec = 20) {
  const playback = createCardPlayback({ mediaId: 'voice', durationSec } as PostView);
  const heard: (number | 'end')[] = [];
  const detach = playback.attach({
    onListen: (fraction) => heard.push(fraction),
    onFinish: () => heard.push('end'),
  });
  return { playback, heard, detach, state: () => playback.state.get() };
}

beforeEach(() => {
  Object.assign(engine, { starts: [], refuses: false });
  vi.useRealTimers();
});

test('plays, pauses where it is, and begins again from the start', async () => {
  const { playback, heard, state } = card();
  playback.start();
  expect(state()).toEqual({ playing: true, position: 0, played: 0, left: 20 });
  await settled();
  last().tell({ currentTime: 5, duration: 20 });
  playback.pause();
  expect(last().stop).toHaveBeenCalled();
  expect(state()).toMatchObject({ playing: false, played: 0.25 });
  playback.start();
  await settled();
  expect(last().startAt).toBe(0);
  last().tell({ didJustFinish: true });
  expect(state()).toMatchObject({ playing: false, played: 0, left: 20 });
  expect(heard).toEqual([0.25, 1, 'end']);
});

test('another card’s sound puts a card to rest before its end, a new start of its own doesn’t', async () => {
  const { playback, heard, state } = card();
  playback.start();
  await settled();
  playback.start(4);
  await settled();
  expect(state()).toMatchObject({ playing: true, played: 0.2 });
  card().playback.start();
  await settled();
  expect(state()).toMatchObject({ playing: false, played: 0, left: 20 });
  expect(heard).toEqual([]);
});

test('a pause before the sound has begun still stops it, and so does the end of the card', async () => {
  const { playback, state, detach } = card();
  playback.start();
  playback.pause();
  await settled();
  expect(last().stop).toHaveBeenCalled();
  expect(state().playing).toBe(false);
  playback.start();
  await settled();
  detach();
  expect(last().stop).toHaveBeenCalled();
});

test('a start that comes to nothing leaves the card at rest', async () => {
  const { playback, state } = card();
  engine.refuses = true;
  playback.start();
  await settled();
  expect(state().playing).toBe(false);
});

test('old positions right after a seek do not move the wave', async () => {
  const { playback, state } = card();
  vi.useFakeTimers();
  playback.seek(0.5);
  await vi.advanceTimersByTimeAsync(0);
  expect(last().startAt).toBe(10);
  last().tell({ currentTime: 0.1, duration: 20 });
  expect(state()).toMatchObject({ playing: true, played: 0.5, left: 10 });
  last().tell({ currentTime: 10.2, duration: 20 });
  expect(state().played).toBeCloseTo(0.51);

  playback.seek(0.9);
  expect(last().seekTo).toHaveBeenCalledWith(18);
  last().tell({ currentTime: 10.3, duration: 20 });
  expect(state().played).toBe(0.9);
  vi.advanceTimersByTime(800);
  last().tell({ currentTime: 10.4, duration: 20 });
  expect(state().played).toBeCloseTo(0.52);
});

test('the speed reaches the sound that plays and every later one', async () => {
  const { playback } = card();
  playback.start();
  await settled();
  playback.setRate(1.5);
  expect(last().setRate).toHaveBeenCalledWith(1.5);
  playback.start();
  await settled();
  expect(last().rate).toBe(1.5);
});
