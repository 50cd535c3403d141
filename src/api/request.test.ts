import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { NoAnswer } from '#/lib/insist';
import { onUnanswered } from '#/lib/serverBack';
import { isReadPath } from './readPaths';
import { post } from './request';

/** Times at which requests set out, in ms since the test began. */
let sentAt: number[] = [];
let answer: () => Promise<Response>;

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  sentAt = [];
  vi.stubGlobal('fetch', (_address: string, { signal }: RequestInit) => {
    sentAt.push(Date.now());
    const aborted = new Promise<never>((_resolve, reject) =>
      signal?.addEventListener('abort', () => reject(new Error('aborted'))),
    );
    return Promise.race([answer(), aborted]);
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function outcome(call: Promise<unknown>): Promise<[message: string, ms: number]> {
  const settled = call.then(
    () => ['answered', Date.now()] as [string, number],
    (error: Error) => [error.message, Date.now()] as [string, number],
  );
  await vi.runAllTimersAsync();
  return settled;
}

const silence = () => new Promise<Response>(() => undefined);

test.each([
  ['a write waits once', '/presence/ping', [0], 25_000],
  ['a read tries a second time, for longer', '/feeds/list', [0, 9_150], 34_150],
  ['a chat read has one deadline for both copies', '/groups/list', [0, 1_200], 25_000],
] as const)('without any answer %s', async (_what, path, times, ends) => {
  answer = silence;
  const asked = post(path, { token: 't' });
  expect(await outcome(asked)).toEqual(['The connection is slow', ends]);
  await expect(asked).rejects.toBeInstanceOf(NoAnswer);
  expect(sentAt).toEqual(times);
});

test('a server that stays busy is asked five times, ever later', async () => {
  answer = async () => new Response('{}', { status: 429 });
  expect(await outcome(post('/presence/ping', { token: 't' }))).toEqual(['Please try again', 5_000]);
  expect(sentAt).toEqual([0, 500, 1_500, 3_000, 5_000]);
});

test.each([
  ['no network', '/feeds/list', () => Promise.reject(new TypeError('Failed to fetch')), 1],
  ['a chat read without a network', '/dm/list', () => Promise.reject(new TypeError('Failed to fetch')), 1],
  ['silence', '/dm/list', silence, 1],
  ['a refusal', '/feeds/list', async () => new Response('{}', { status: 500 }), 0],
  ['a gateway without its server', '/feeds/list', async () => new Response('<html>', { status: 502 }), 1],
  [
    'a refusal in words',
    '/feeds/list',
    async () => new Response('{"error":"Try again"}', { status: 500 }),
    0,
  ],
  [
    'a server that restarts',
    '/presence/ping',
    async () => new Response('{"error":"Service Unavailable"}', { status: 503 }),
    1,
  ],
  [
    'a second copy that is no longer needed',
    '/dm/list',
    () =>
      sentAt.length === 1
        ? new Promise<Response>((go) => setTimeout(() => go(new Response('{}')), 2_000))
        : silence(),
    0,
  ],
] as const)('whether the server was out of reach: %s', async (_what, path, happen, times) => {
  const told = vi.fn();
  onTestFinished(onUnanswered(told));
  answer = happen;
  await outcome(post(path, { token: 't' }));
  expect(told).toHaveBeenCalledTimes(times);
});

test('only calls that may run twice are repeated', () => {
  const reads = ['/feed', '/profile', '/highlights/get', '/stories/comments_toggle', '/account/suggestions'];
  const writes = [
    '/feed/events',
    '/visual/feed/events',
    '/profile/update',
    '/presence/ping',
    '/rings/equip',
    '/highlights/create',
    '/highlights/get/x',
    '/dm/send',
    '/visual/tag',
  ];
  expect(reads.filter((path) => !isReadPath(path))).toEqual([]);
  expect(writes.filter(isReadPath)).toEqual([]);
});
