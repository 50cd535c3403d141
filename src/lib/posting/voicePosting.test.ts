import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { VoicePostRecord } from '#/contract/voice';
import { NoAnswer } from '#/lib/insist';
import { notifyPostDeleted, onVoicePublished } from '#/lib/posts/postEvents';
import { emitServerBack } from '#/lib/serverBack';
import { social } from '#/social';
import { getPendingPost, setPendingPost } from './pendingPost';
import { followVoicePosts, voiceProcessing, voiceProcessingSeen, voicePublished } from './voicePosting';

const kept = vi.hoisted(() => new Map<string, string>());
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => kept.get(key) ?? null,
  set: async (key: string, value: string) => void kept.set(key, value),
  remove: async (key: string) => void kept.delete(key),
}));

const WORKING = { processing: { stage: 'transcribing' as const, progress: 0.5, elapsed_s: 7 } };

let stop = () => {};
const work = () => voiceProcessing.get();
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const start = () => (stop = followVoicePosts({ userId: 'u1', getToken: () => 'token' }));
const answer = (post: Partial<VoicePostRecord> | Error) =>
  vi.spyOn(social, 'postGet').mockImplementation(async () => {
    if (post instanceof Error) throw post;
    return post as VoicePostRecord;
  });

beforeEach(() => {
  vi.useFakeTimers();
  vi.restoreAllMocks();
  kept.clear();
  return () => {
    stop();
    vi.useRealTimers();
  };
});

describe('the post that the server works on', () => {
  test('shows the server’s progress and is done once it has its words', async () => {
    answer(WORKING);
    start();
    voicePublished('u1', 'p1');
    await pass(2);
    expect(work()).toMatchObject({ stage: 'transcribing', progress: 0.5, elapsedSeconds: 7, done: false });
    answer({ auto_caption: 'Hello' });
    await pass(2);
    expect(work()?.done).toBe(true);
    expect(await getPendingPost('u1')).toBeNull();
  });

  test('has no time left to tell while the server gets no further', async () => {
    start();
    voicePublished('u1', 'p1');
    const left = [];
    for (const progress of [0.4, 0.8, 0.8, null, 0.9]) {
      const processing = { stage: 'transcribing' as const, progress: progress ?? 0, elapsed_s: 7 };
      answer(progress === null ? {} : { processing });
      await pass(2);
      left.push(work()?.etaSeconds);
    }
    expect(left).toEqual([undefined, undefined, null, null, undefined]);
  });

  test.each([
    ['never speaks of its work', {}, 20, 22],
    ['says nothing but no', new Error('Post not found'), 900, 902],
  ])('is given up when the server %s', async (_, reply, notYet, over) => {
    answer(reply);
    start();
    voicePublished('u1', 'p1');
    await pass(notYet);
    expect(work()?.done).toBe(false);
    await pass(over - notYet);
    expect(work()?.done).toBe(true);
  });

  test('isn’t called done while there is no connection, however long that lasts', async () => {
    answer(new NoAnswer('No network'));
    start();
    voicePublished('u1', 'p1');
    await pass(1_000);
    expect(work()?.done).toBe(false);
    expect(await getPendingPost('u1')).toMatchObject({ id: 'p1' });
    answer({ auto_caption: 'Hello' });
    await pass(2);
    expect(work()?.done).toBe(true);
  });

  test('leaves when it is deleted, and isn’t asked for any more', async () => {
    const asked = answer(WORKING);
    start();
    voicePublished('u1', 'p1');
    notifyPostDeleted('p1');
    expect(work()).toBeNull();
    await pass(2);
    expect(asked).not.toHaveBeenCalled();
  });

  test('joins the lists once it is done or gives way to a newer one, through a lost connection, unless it is deleted', async () => {
    const joined: string[] = [];
    const stopListening = onVoicePublished(({ id }) => joined.push(id));
    const reply = (id: string) => ({ id, author: {}, ...WORKING }) as VoicePostRecord;
    const asked = vi.spyOn(social, 'postGet').mockImplementation(async (_, id) => reply(id));
    start();
    voicePublished('u1', 'p1');
    voicePublished('u1', 'p2');
    await pass(0);
    expect([joined, work()?.id]).toEqual([['p1'], 'p2']);

    asked.mockRejectedValueOnce(new NoAnswer('No network')).mockRejectedValueOnce(new NoAnswer('No network'));
    voicePublished('u1', 'p3');
    voicePublished('u1', 'p4');
    await pass(0);
    expect(joined).toEqual(['p1']);
    notifyPostDeleted('p3');
    emitServerBack();
    await pass(0);
    expect(joined).toEqual(['p1', 'p2']);

    voiceProcessingSeen('u1');
    await pass(0);
    expect(joined).toEqual(['p1', 'p2', 'p4']);
    stopListening();
  });

  test('isn’t taken up again when a newer one was published while the server was asked', async () => {
    await setPendingPost('u1', { id: 'p1', startedAt: Date.now() });
    answer({ auto_caption: 'Hello' });
    start();
    voicePublished('u1', 'p2');
    await pass(0);
    expect(work()?.id).toBe('p2');
    expect(await getPendingPost('u1')).toMatchObject({ id: 'p2' });
  });

  test.each([
    ['it has its words', { auto_caption: 'Hello' }],
    ['nobody has spoken of any work for long', {}],
  ])('is taken up again after a restart, unless %s by then', async (_, later) => {
    await setPendingPost('u1', { id: 'p1', startedAt: Date.now() });
    answer(WORKING);
    start();
    await pass(0);
    expect(work()).toMatchObject({ id: 'p1', stage: 'transcribing', elapsedSeconds: 7 });
    stop();
    expect(work()).toBeNull();
    answer(later);
    await pass(21);
    start();
    await pass(0);
    expect(work()).toBeNull();
    expect(await getPendingPost('u1')).toBeNull();
  });
});
