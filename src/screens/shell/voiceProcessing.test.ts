import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { VoicePostRecord } from '#/contract/voice';
import { notifyPostDeleted } from '#/lib/posts/postEvents';
import { social } from '#/social';
import { patch, createShellCore, type ShellCore } from './core';
import { getPendingPost, setPendingPost } from './pendingPost';
import { followVoiceProcessing, restorePendingPost } from './voiceProcessing';

const kept = vi.hoisted(() => new Map<string, string>());
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => kept.get(key) ?? null,
  set: async (key: string, value: string) => void kept.set(key, value),
  remove: async (key: string) => void kept.delete(key),
}));

const WORKING = { processing: { stage: 'transcribing' as const, progress: 0.5, elapsed_s: 7 } };

let core: ShellCore;
const work = () => core.uploads.get().voiceProcessing;
const answer = (post: Partial<VoicePostRecord> | Error) =>
  vi.spyOn(social, 'postGet').mockImplementation(async () => {
    if (post instanceof Error) throw post;
    return post as VoicePostRecord;
  });

beforeEach(async () => {
  vi.useFakeTimers();
  vi.restoreAllMocks();
  kept.clear();
  core = createShellCore({ session: { token: 'token', user: { user_id: 'u1' } } } as never);
  await setPendingPost('u1', { id: 'p1', startedAt: Date.now() });
  return () => vi.useRealTimers();
});

function follow() {
  const post = {
    id: 'p1',
    startedAt: Date.now(),
    stage: 'queued',
    progress: 0,
    elapsedSeconds: 0,
    done: false,
  };
  patch(core.uploads, { voiceProcessing: post });
  return followVoiceProcessing(core, post);
}

describe('the post that the server works on', () => {
  test('shows the server’s progress and is done once it has its words', async () => {
    answer(WORKING);
    follow();
    await vi.advanceTimersByTimeAsync(2000);
    expect(work()).toMatchObject({ stage: 'transcribing', progress: 0.5, elapsedSeconds: 7, done: false });
    answer({ auto_caption: 'Hello' });
    await vi.advanceTimersByTimeAsync(2000);
    expect(work()?.done).toBe(true);
    expect(await getPendingPost('u1')).toBeNull();
  });

  test.each([
    ['never speaks of its work', {}, 20, 22],
    ['can’t be asked', new Error('no network'), 900, 902],
  ])('is given up when the server %s', async (_, reply, notYet, over) => {
    answer(reply);
    follow();
    await vi.advanceTimersByTimeAsync(notYet * 1000);
    expect(work()?.done).toBe(false);
    await vi.advanceTimersByTimeAsync((over - notYet) * 1000);
    expect(work()?.done).toBe(true);
  });

  test('leaves when it is deleted; a newer post isn’t touched by the old one', async () => {
    answer(WORKING);
    const stop = follow();
    notifyPostDeleted('p1');
    expect(work()).toBeNull();
    stop();
    follow();
    patch(core.uploads, { voiceProcessing: { ...work()!, id: 'p2', progress: 0 } });
    await vi.advanceTimersByTimeAsync(2000);
    expect(work()).toMatchObject({ id: 'p2', progress: 0 });
  });

  test('isn’t taken up again when a newer one was published while the server was asked', async () => {
    answer({ auto_caption: 'Hello' });
    restorePendingPost(core);
    const newer = { id: 'p2', startedAt: Date.now(), stage: 'queued', progress: 0, elapsedSeconds: 0 };
    patch(core.uploads, { voiceProcessing: { ...newer, done: false } });
    await setPendingPost('u1', newer);
    await vi.runAllTimersAsync();
    expect(work()?.id).toBe('p2');
    expect(await getPendingPost('u1')).toMatchObject({ id: 'p2' });
  });

  test('is taken up again after a restart, unless it has its words by then', async () => {
    answer(WORKING);
    restorePendingPost(core);
    await vi.runAllTimersAsync();
    expect(work()).toMatchObject({ id: 'p1', stage: 'transcribing', elapsedSeconds: 7 });
    patch(core.uploads, { voiceProcessing: null });
    answer({ auto_caption: 'Hello' });
    restorePendingPost(core);
    await vi.runAllTimersAsync();
    expect(work()).toBeNull();
    expect(await getPendingPost('u1')).toBeNull();
  });
});
