import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Core } from '../core';
import { now } from '../ids';
import { caption, processingOf } from './processing';
import type { VoicePostRow } from './view';

const core = { settings: { processingPace: 1 } } as Core;
beforeAll(() => void vi.useFakeTimers({ toFake: ['Date', 'setTimeout'] }));
afterAll(() => void vi.useRealTimers());

/** A recording of 20 seconds is worked on for seven. */
test.each([
  [0.5, 6.5, 'queued', 0.07],
  [3, 4, 'transcribing', 0.43],
  [6, 1, 'finishing', 0.86],
  [60, null, 'transcribing', 0.98],
  [8, -1, undefined, undefined],
])('%s s after it was sent, with %s s to go, it is %s', (ago, left, stage, progress) => {
  const row = { created_at: now() - ago, ready_at: left === null ? null : now() + left, duration_s: 20 };
  const state = processingOf(core, row as VoicePostRow);
  expect(state?.stage).toBe(stage);
  if (progress !== undefined) expect(state?.progress).toBeCloseTo(progress, 1);
});

test('a post whose words find no room on the disk ends no server, and comes out once there is some', async () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const write = vi.fn().mockImplementationOnce(() => {
    throw new Error('database or disk is full');
  });
  const db = { get: () => ({ ready_at: null }), write };
  const post = { id: 'p1', media_id: null } as VoicePostRow;
  const work = caption({ ...core, db } as unknown as Core, post, new AbortController().signal);
  await vi.advanceTimersByTimeAsync(60_000);
  await work;
  expect([write, told].map(({ mock }) => mock.calls.length)).toEqual([2, 1]);
  told.mockRestore();
});
