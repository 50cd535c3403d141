import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PostView } from '#/api/postView';
import type { PlaybackEvent, PlaybackOptions } from '#/lib/voice/audio';
import { createPagePlayback, type PagePlayback, type PageState } from './pagePlayback';

interface Start {
  from: number;
  rate: number;
  report: (event: PlaybackEvent) => void;
  loop: () => boolean;
  stop: () => Promise<void>;
  seekTo: (seconds: number) => void;
}

const audio = vi.hoisted(() => ({ starts: [] as Start[], warm: false, answer: {}, wait: 0 }));
vi.mock('#/lib/voice/audio', () => ({
  audioAvailable: () => true,
  isWarm: () => audio.warm,
  async playUri(_uri: string, report: Start['report'], { startAt = 0, rate = 1, loop }: PlaybackOptions) {
    const stop = vi.fn(async () => undefined);
    const seekTo = vi.fn();
    audio.starts.push({ from: startAt, rate, report, loop: loop!, stop, seekTo });
    const answer = audio.answer;
    if (audio.wait) await new Promise((resolve) => setTimeout(resolve, audio.wait));
    return { stop, seekTo, setRate: vi.fn(), ...answer };
  },
}));

const app = vi.hoisted(() => ({ activity: 'active' }));
vi.mock('#/platform/appState', () => ({ activity: () => app.activity }));

const post = { id: 'p1', mediaId: 'm1', durationSec: 10 } as PostView;
const heard: number[] = [];
let page: PageState;
let playback: PagePlayback;

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(audio, { starts: [], warm: false, answer: {}, wait: 0 });
  app.activity = 'active';
  heard.length = 0;
  page = { post, shouldPlay: false, commentsOpen: false, onListen: (fraction) => heard.push(fraction) };
  playback = createPagePlayback(page);
});
afterEach(() => vi.useRealTimers());

function update(change: Partial<PageState>): void {
  page = { ...page, ...change };
  playback.update(page);
}
async function onShow(): Promise<Start> {
  audio.warm = true;
  update({ shouldPlay: true });
  await vi.advanceTimersByTimeAsync(0);
  return last();
}
const last = () => audio.starts.at(-1)!;
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

test('a page that is only passed by starts nothing; a prepared voice starts at once', async () => {
  update({ shouldPlay: true });
  await pass(139);
  update({ shouldPlay: false });
  await pass(5_000);
  expect(audio.starts).toHaveLength(0);
  await onShow();
  expect(audio.starts).toHaveLength(1);
  expect(playback.playing.get()).toBe(true);
});

test('leaving while the voice still starts stops it as soon as it is there', async () => {
  audio.wait = 50;
  const start = await onShow();
  update({ shouldPlay: false });
  await pass(50);
  expect(start.stop).toHaveBeenCalled();
  start.report({ currentTime: 4, duration: 10 });
  expect(playback.time.get().cur).toBe(0);
  expect(heard).toEqual([]);
});

test('a voice repeats until it may hand over, which is asked at each end', async () => {
  const start = await onShow();
  expect(start.loop()).toBe(true);
  start.report({ currentTime: 5.04, duration: 10 });
  expect(playback.time.get()).toEqual({ progress: 121 / 240, remaining: 5, cur: 5 });
  start.report({ didLoop: true, currentTime: 10, duration: 10 });
  expect(playback.time.get()).toEqual({ progress: 0, remaining: 10, cur: 0 });

  const onFinished = vi.fn();
  update({ onFinished });
  expect(start.loop()).toBe(false);
  await pass(1_300);
  start.report({ didJustFinish: true });
  expect(onFinished).toHaveBeenCalledExactlyOnceWith('p1');
  expect(heard).toEqual([0.504, 1, 1]);
  // The next page is on its way; but the last voice of the list has nobody to hand over to.
  await pass(1_300);
  expect(audio.starts).toHaveLength(1);
  await pass(100);
  expect(audio.starts).toHaveLength(2);
});

test('in a browser’s tab that was left a voice ends, and begins again each time that its listener is back', async () => {
  await onShow();
  for (let returns = 1; returns <= 6; returns += 1) {
    app.activity = 'background';
    expect(last().loop()).toBe(false);
    last().report({ didJustFinish: true });
    await pass(60_000);
    expect(audio.starts).toHaveLength(returns);
    app.activity = 'active';
    await pass(1_400);
    expect(audio.starts).toHaveLength(returns + 1);
  }
});

test('an interrupted voice comes back four times, never while the comments are open', async () => {
  const start = await onShow();
  update({ commentsOpen: true });
  expect(start.stop).not.toHaveBeenCalled();
  start.report({ interrupted: true });
  expect(playback.time.get().progress).toBe(0);
  await pass(10_000);
  expect(audio.starts).toHaveLength(1);
  update({ commentsOpen: false });
  await pass(0);
  expect(audio.starts).toHaveLength(2);

  audio.answer = { inert: true, blocked: true };
  last().report({ interrupted: true });
  await pass(20_000);
  expect(audio.starts).toHaveLength(6);
  expect(playback.playing.get()).toBe(false);
});

test('a held voice is silent; let go, it goes on from there, unless the page has left meanwhile', async () => {
  const start = await onShow();
  start.report({ currentTime: 5, duration: 10 });
  playback.hold();
  expect(start.stop).toHaveBeenCalled();
  await pass(5_000);
  expect(audio.starts).toHaveLength(1);
  playback.release();
  expect(last().from).toBe(5);
  playback.release();
  expect(audio.starts).toHaveLength(2);

  playback.hold();
  update({ shouldPlay: false });
  playback.release();
  await pass(5_000);
  expect(audio.starts).toHaveLength(2);
});

test('a key holds the voice until its next press, which goes on from a seek made meanwhile, or until the page is left', async () => {
  const start = await onShow();
  start.report({ currentTime: 5, duration: 10 });
  playback.toggleHold();
  playback.seek(0.8);
  update({ commentsOpen: true });
  update({ commentsOpen: false });
  await pass(5_000);
  expect(audio.starts).toHaveLength(1);
  playback.toggleHold();
  expect(last().from).toBe(8);

  playback.toggleHold();
  update({ shouldPlay: false });
  expect(playback.holding.get()).toBeNull();
  update({ shouldPlay: true });
  await pass(0);
  expect(audio.starts).toHaveLength(3);
});

test('a voice that the phone has paused for a call waits for a tap, or for the phone to let it go on', async () => {
  const start = await onShow();
  start.report({ currentTime: 5, duration: 10, held: true });
  start.report({ currentTime: 5, duration: 10 });
  expect([playback.playing.get(), playback.holding.get()]).toEqual([true, null]);

  start.report({ currentTime: 5, duration: 10, held: true });
  update({ commentsOpen: true });
  update({ commentsOpen: false });
  await pass(20_000);
  expect([playback.playing.get(), playback.holding.get()]).toEqual([false, 'phone']);
  expect(audio.starts).toHaveLength(1);
  playback.release();
  expect(last().from).toBe(5);
  last().report({ currentTime: 6, duration: 10, held: true });
  playback.seek(0.8);
  expect(last().from).toBe(8);
  expect(playback.holding.get()).toBeNull();
});

test('a seek moves what plays and starts what does not', async () => {
  const start = await onShow();
  playback.seek(0.3);
  expect(start.seekTo).toHaveBeenCalledWith(3);
  expect(playback.time.get()).toEqual({ progress: 0.3, remaining: 7, cur: 3 });
  playback.setRate(2);
  playback.stop();
  playback.seek(2);
  expect(last()).toMatchObject({ from: 10, rate: 2 });
});

test('a post without a voice never starts', async () => {
  update({ post: { ...post, mediaId: '' }, shouldPlay: true });
  playback.seek(0.5);
  playback.hold();
  playback.release();
  await pass(10_000);
  expect(audio.starts).toHaveLength(0);
});
