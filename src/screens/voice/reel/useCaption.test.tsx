// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PostView } from '#/api/postView';
import type { VoicePostRecord } from '#/contract/voice';
import { useCaption } from './useCaption';

// React warns about updates under act unless this flag is set.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
/**
 * The factory of vi.mock is lifted above the constants, so the mock it uses must be lifted as
 * well.
 */
const postGet = vi.hoisted(() => vi.fn());
vi.mock('#/social', () => ({ social: { postGet } }));

const record = { id: 'p1', author: {}, auto_caption: '' } as VoicePostRecord;
const mine = { id: 'p1', mine: true, mediaId: 'm1', autoCaption: '' } as PostView;
let root: Root;
let page: HTMLElement;
beforeEach(() => {
  vi.useFakeTimers();
  // The reset also drops answers queued by an earlier test; the default record has no words, so
  // the hook goes on asking.
  postGet.mockReset().mockResolvedValue(record);
  page = document.createElement('div');
  root = createRoot(page);
});
afterEach(() => {
  act(() => root.unmount());
  vi.useRealTimers();
});

function Caption({ post }: { post: PostView }) {
  return useCaption(post, 'token').autoCaption;
}
const draw = (post: PostView) => act(() => root.render(<Caption post={post} />));
/**
 * The async form lets promises settle between timers: each new wait is only set after an answer.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

test('the words of a new post of one’s own show once the server has them', async () => {
  // Asks fall at 5, 10 and 15 seconds: a failure, an empty record, then the words.
  postGet.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce(record);
  postGet.mockResolvedValueOnce({ ...record, auto_caption: 'Hello' });
  draw(mine);
  await pass(10_000);
  expect(page.textContent).toBe('');
  await pass(5_000);
  expect(page.textContent).toBe('Hello');
  await pass(60_000);
  expect(postGet).toHaveBeenCalledTimes(3);
});

test('the server is asked for the words no more than 24 times, and never for others’ posts', async () => {
  draw({ ...mine, mine: false });
  await pass(60_000);
  expect(postGet).not.toHaveBeenCalled();
  draw(mine);
  // 24 asks at 5 seconds each end after 120 seconds, well within this time.
  await pass(300_000);
  expect(postGet).toHaveBeenCalledTimes(24);
});
