// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PlaybackEvent } from '#/lib/voice/audio';
import { useStoryVoice } from './useStoryVoice';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
const engine = vi.hoisted(() => ({
  started: [] as number[],
  tell: (_event: PlaybackEvent) => {},
  stopped: 0,
}));
vi.mock('#/media', () => ({ mediaUrl: (id: string) => id }));
vi.mock('#/lib/voice/audio', () => ({
  async playUri(_uri: string, tell: typeof engine.tell, { startAt }: { startAt: number }) {
    engine.started.push(startAt);
    engine.tell = tell;
    return { stop: async () => void (engine.stopped += 1), setRate() {}, seekTo() {} };
  },
}));

let root: Root;
const drawn: ReturnType<typeof useStoryVoice>[] = [];
const voice = () => drawn.at(-1)!;
function Voice(props: { paused: boolean; autoPlay: boolean }) {
  drawn.push(useStoryVoice({ uri: 'voice', seconds: 20, ...props }));
  return null;
}
const show = (paused: boolean, autoPlay = true) =>
  act(async () => root.render(<Voice paused={paused} autoPlay={autoPlay} />));

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(engine, { started: [], stopped: 0 });
  root = createRoot(document.createElement('div'));
});
afterEach(() => vi.useRealTimers());

test('a held story holds its voice, which goes on from there and else begins anew', async () => {
  await show(false);
  await act(async () => engine.tell({ currentTime: 7 }));
  await show(true);
  expect([voice().playing, engine.stopped]).toEqual([false, 1]);
  await show(false);
  expect(engine.started).toEqual([0, 7]);

  await act(async () => voice().toggle());
  expect([voice().playing, voice().played]).toEqual([false, 0]);
  // What was stopped stays silent, however often the story is held.
  await show(true);
  await show(false);
  expect(engine.started).toHaveLength(2);
  await act(async () => voice().toggle());
  await act(async () => engine.tell({ didJustFinish: true }));
  expect([engine.started.at(-1), voice().playing]).toEqual([0, false]);
  await act(async () => voice().seek(0.5));
  expect(engine.started.at(-1)).toBe(10);

  await act(async () => root.unmount());
  await vi.runAllTimersAsync();
  expect(engine.stopped).toBe(3);
});

test('a voice that begins by itself waits until the story is let go', async () => {
  await show(true);
  expect(engine.started).toEqual([]);
  await show(false);
  expect(engine.started).toEqual([0]);
});
