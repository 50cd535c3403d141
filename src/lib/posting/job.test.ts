import { beforeEach, expect, test, vi } from 'vitest';
import type { StoryOverlay } from '#/contract/overlays';
import type { UploadProgress } from '#/media';
import type { UploadAsset } from '#/media/mime';
import { accountInForce, tokenInForce } from '../accountInForce';
import { NoAnswer } from '../insist';
import { emitServerBack } from '../serverBack';
import { isBusy } from '../unsavedWork';
import { forgetPosts } from './publication';
import { storyPosting, type StoryEditorResult } from './storyPosting';
import {
  clearVisualPost,
  discardVisualPost,
  getVisualPosting,
  retryVisualPost,
  startVisualPost,
} from './visualPosting';

interface Upload {
  uri: string;
  progress: (sent: number, total: number, rate?: number) => void;
  end: (error?: string) => Promise<void>;
}

const server = vi.hoisted(() => ({
  uploads: [] as Upload[],
  createVisualPost: vi.fn(),
  createStory: vi.fn(),
  takeBack: vi.fn(async () => ({})),
  postSent: vi.fn(),
}));
const dropTake = vi.hoisted(() => vi.fn());
vi.mock('#/platform/recorder', () => ({ dropTake }));
const settled = () => new Promise<void>((resolve) => setTimeout(resolve, 0));
vi.mock('#/social', () => ({ social: server }));
vi.mock('#/platform/kv', () => ({
  get: async () => null,
  set: async () => undefined,
  remove: async () => undefined,
}));
vi.mock('#/platform/random', () => ({
  randomBytes: (count: number) => crypto.getRandomValues(new Uint8Array(count)),
}));
vi.mock('#/media', () => ({
  uploadMediaExact: (
    _token: string,
    { uri, type }: UploadAsset,
    onProgress: (progress: UploadProgress) => void,
    isCancelled: () => boolean,
  ) =>
    new Promise((resolve, reject) => {
      server.uploads.push({
        uri,
        progress: (sent, total, rate) => onProgress({ sent, total, rate: rate ?? null }),
        end: (error) => {
          if (error ?? isCancelled()) reject(new Error(error ?? 'cancelled'));
          else resolve({ media_id: `id of ${uri}`, kind: type });
          return settled();
        },
      });
    }),
}));

const photo = { uri: 'photo', width: 1, height: 1, type: 'image' as const, fileSize: 50 };
const share = () =>
  startVisualPost({ token: 'ann', asset: photo, kind: 'image', caption: 'hi', tags: [], duration_s: 0 });
const upload = () => server.uploads.at(-1)!;
const sentIds = () => server.createVisualPost.mock.calls.map(([, { client_id }]) => client_id as string);

beforeEach(() => {
  vi.clearAllMocks();
  server.uploads.length = 0;
  accountInForce.set('ann');
  tokenInForce.set(null);
  clearVisualPost();
  storyPosting.clear();
});

test('a Moment goes up and is published; meanwhile nothing reloads the app', async () => {
  server.createVisualPost.mockResolvedValue({ id: 'm1', audience: 'followers' });
  share();
  expect(getVisualPosting()).toMatchObject({ stage: 'preparing_post', progress: 0, total: 50 });
  upload().progress(0, 100);
  expect(getVisualPosting()).toMatchObject({ stage: 'uploading_post', total: 100, etaSeconds: null });
  upload().progress(50, 100, 25);
  expect(getVisualPosting()).toMatchObject({ progress: 0.485, etaSeconds: 2.3 });
  expect(isBusy()).toBe(true);
  await upload().end();
  expect(getVisualPosting()).toMatchObject({
    progress: 1,
    done: true,
    post: { id: 'm1', audience: 'followers' },
  });
  expect(isBusy()).toBe(false);
});

test('after a lost answer the same Moment is published again under the same id, and nothing goes up twice', async () => {
  server.createVisualPost.mockRejectedValueOnce(new Error('No connection')).mockResolvedValue({ id: 'm1' });
  share();
  await upload().end();
  expect(getVisualPosting()).toMatchObject({ error: 'No connection', stage: 'sharing_post', progress: 0.97 });
  retryVisualPost();
  retryVisualPost();
  expect(getVisualPosting()).toMatchObject({ error: null, stage: 'sharing_post', progress: 0.97 });
  await settled();
  expect(getVisualPosting()?.done).toBe(true);
  expect(server.uploads).toHaveLength(1);
  expect(sentIds()).toEqual([sentIds()[0], sentIds()[0]]);
  expect(sentIds()[0]).toMatch(/^[0-9a-f]{24}$/);
});

test.each([
  ['turns out to be public is shown as out', new NoAnswer('The connection is slow'), { id: 'm1' }, true],
  ['isn’t there stays failed', new NoAnswer('The connection is slow'), null, false],
  ['was refused stays so', new Error('That file is gone'), { id: 'm1' }, false],
])('once the server answers again, a Moment that %s', async (_, failure, sent, isOut) => {
  tokenInForce.set('ann');
  server.postSent.mockResolvedValue({ sent });
  server.createVisualPost.mockRejectedValueOnce(failure).mockResolvedValue({ id: 'm1' });
  share();
  await upload().end();
  emitServerBack();
  await settled();
  expect(getVisualPosting()).toMatchObject({ done: isOut, error: isOut ? null : failure.message });
  expect(server.uploads).toHaveLength(1);
  retryVisualPost();
  await settled();
  expect(getVisualPosting()?.done).toBe(true);
  expect(new Set(sentIds()).size).toBe(1);
});

test('a story that is out is done, even if the server’s answers to it keep getting lost', async () => {
  tokenInForce.set('ann');
  server.postSent
    .mockResolvedValueOnce({ sent: null })
    .mockResolvedValue({ sent: { kind: 'story', id: 's1' } });
  server.createStory.mockRejectedValue(new NoAnswer('The connection is slow'));
  const story = { kind: 'audio', background: 'sunset', refMediaId: 'ref', media_fit: null } as const;
  storyPosting.start({ token: 'ann', story: { ...story, overlays: [] } });
  await settled();
  for (const isOut of [false, true]) {
    emitServerBack();
    await settled();
    expect(storyPosting.get()).toMatchObject({ done: isOut, error: isOut ? null : 'The connection is slow' });
    expect(isBusy()).toBe(!isOut);
  }
});

test('what was discarded without an answer is taken back; what was only put away stays', async () => {
  tokenInForce.set('ann');
  for (const end of [discardVisualPost, clearVisualPost]) {
    server.createVisualPost.mockRejectedValue(new NoAnswer('The connection is slow'));
    share();
    await upload().end();
    end();
    await settled();
    expect([getVisualPosting(), isBusy()]).toEqual([null, false]);
  }
  expect(server.takeBack).toHaveBeenCalledExactlyOnceWith('ann', sentIds()[0]);
});

test('what was given up or replaced ends without a word and is never published', async () => {
  share();
  const first = upload();
  share();
  const second = upload();
  await first.end();
  clearVisualPost();
  await second.end('Upload failed (500)');
  expect(getVisualPosting()).toBeNull();
  expect(server.createVisualPost).not.toHaveBeenCalled();
  expect(isBusy()).toBe(false);
});

test('a job belongs to the account that started it', async () => {
  server.createVisualPost.mockResolvedValue({ id: 'm1' });
  share();
  const anns = upload();
  accountInForce.set('bo');
  expect(getVisualPosting()).toBeNull();
  share();
  await anns.end();
  expect(getVisualPosting()?.done).toBe(false);
  clearVisualPost();
  accountInForce.set('ann');
  expect(getVisualPosting()?.done).toBe(true);
});

test('after signing in again a post is tried with the new session, and logging out gives it up', async () => {
  server.createVisualPost.mockRejectedValue(new Error('Your session has expired'));
  share();
  await upload().end();
  tokenInForce.set('a newer session');
  retryVisualPost();
  await settled();
  expect(server.createVisualPost.mock.calls.map(([token]) => token as string)).toEqual([
    'ann',
    'a newer session',
  ]);
  expect(isBusy()).toBe(true);
  accountInForce.set('bo');
  forgetPosts('ann');
  expect(isBusy()).toBe(false);
  accountInForce.set('ann');
  expect(getVisualPosting()).toBeNull();
});

test.each<[string, (answer: Promise<object>) => Promise<object>, number]>([
  ['is under way is taken back', (answer) => answer, 1],
  ['may have arrived is taken back', () => Promise.reject(new NoAnswer('The connection is slow')), 1],
  ['was refused isn’t', () => Promise.reject(new Error('That file is gone')), 0],
  ['is out stays', () => Promise.resolve({ id: 'm1' }), 0],
])('at a log-out, a Moment that %s', async (_, reply, times) => {
  tokenInForce.set('ann');
  let end = (__: object) => {};
  server.createVisualPost.mockReturnValue(reply(new Promise((resolve) => (end = resolve))));
  share();
  await upload().end();
  forgetPosts('ann');
  end({ id: 'm1' });
  await settled();
  expect(server.takeBack.mock.calls).toEqual(times ? [['ann', sentIds()[0]]] : []);
});

test('a story sends its voices, then its picture; a retry only what is missing', async () => {
  server.createStory.mockResolvedValue({});
  const voice = { type: 'voice', uri: 'note', durationMs: 1500 } satisfies StoryOverlay;
  const text = { type: 'text', text: 'hi' } as StoryOverlay;
  const story: StoryEditorResult = {
    uri: 'photo',
    kind: 'image',
    background: null,
    refMediaId: null,
    media_fit: { scale: 2, x: 0, y: 0, rotate: 0 },
    overlays: [text, voice],
  };
  storyPosting.start({ token: 'ann', story });
  await upload().end();
  expect(storyPosting.get()?.progress).toBe(0.5);
  upload().progress(1, 2);
  expect(storyPosting.get()?.progress).toBe(0.75);
  await upload().end('No connection');
  expect(storyPosting.get()?.error).toBe('No connection');
  expect(dropTake).not.toHaveBeenCalled();
  storyPosting.retry();
  await settled();
  await upload().end();
  expect(dropTake).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ uri: 'note' }));
  expect(server.uploads.map(({ uri }) => uri)).toEqual(['note', 'photo', 'photo']);
  expect(server.createStory).toHaveBeenCalledExactlyOnceWith('ann', {
    media_id: 'id of photo',
    kind: 'image',
    background: null,
    overlays: [
      { type: 'crop', ...story.media_fit },
      text,
      { type: 'voice', media_id: 'id of note', duration_s: 2 },
    ],
    client_id: expect.any(String),
  });

  storyPosting.start({ token: 'ann', story: { ...story, overlays: [{ ...voice, uri: 'given up' }] } });
  storyPosting.clear();
  expect(dropTake).toHaveBeenLastCalledWith(expect.objectContaining({ uri: 'given up' }));
});

test('a story doesn’t keep the one before it from being posted, and one that failed meanwhile is told afterwards', async () => {
  server.createStory.mockResolvedValue({});
  const photoStory = { kind: 'image', background: null, refMediaId: null, media_fit: null, overlays: null };
  for (const uri of ['one', 'two', 'three'])
    storyPosting.start({ token: 'ann', story: { ...photoStory, uri } as StoryEditorResult });
  const [one, two, three] = server.uploads;
  await one!.end();
  expect(server.createStory).toHaveBeenCalledOnce();
  await two!.end('No connection');
  expect(storyPosting.get()).toMatchObject({ done: false, error: null });
  await three!.end();
  expect(storyPosting.get()?.done).toBe(true);
  storyPosting.clear();
  expect(storyPosting.get()?.error).toBe('No connection');
  storyPosting.retry();
  await upload().end();
  expect(storyPosting.get()?.done).toBe(true);
  storyPosting.clear();
  expect([storyPosting.get(), isBusy()]).toEqual([null, false]);
});

test('a story that was believed to have failed is told to be out also when a newer one is on its way', async () => {
  tokenInForce.set('ann');
  server.createStory.mockRejectedValueOnce(new NoAnswer('slow')).mockReturnValueOnce(new Promise(() => {}));
  server.postSent.mockResolvedValue({ sent: { kind: 'story', id: 's1' } });
  const sound = { kind: 'audio', background: null, refMediaId: 'ref', media_fit: null } as const;
  const start = () => storyPosting.start({ token: 'ann', story: { ...sound, overlays: null } });
  start();
  await settled();
  expect(storyPosting.get()?.error).toBe('slow');
  start();
  emitServerBack();
  await settled();
  expect(storyPosting.get()?.done).toBe(false);
  storyPosting.clear();
  expect(storyPosting.get()).toMatchObject({ done: true, hasFailed: true });
});

test.each([
  ['its first voice', [{ type: 'voice', media_id: 'v1' }], null, 'v1'],
  ['a shared post', [], 'ref', 'ref'],
  ['nothing', [], null, null],
] as const)('a story without a picture plays %s', async (_, overlays, refMediaId, media) => {
  server.createStory.mockResolvedValue({});
  const story = { kind: 'audio', background: 'sunset', refMediaId, media_fit: null } as const;
  storyPosting.start({ token: 'ann', story: { ...story, overlays: [...overlays] } });
  await settled();
  if (media) expect(server.createStory.mock.calls[0]![1]).toMatchObject({ media_id: media, kind: 'audio' });
  else expect(storyPosting.get()?.error).toBe('Record a voice note first');
});
