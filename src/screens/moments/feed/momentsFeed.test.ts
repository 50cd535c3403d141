// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import type { MomentPost } from '#/contract/moments';
import { noteOpenOnPost } from '#/lib/posts/openOnPost';
import { createMomentsFeed } from './momentsFeed';

const answers = vi.hoisted(() => [] as ((ids: string) => void)[]);
vi.mock('#/social', () => ({
  social: {
    visualFeed: () =>
      new Promise((answer) =>
        answers.push((ids) => answer({ posts: Array.from(ids, (id) => ({ id })), has_more: true })),
      ),
  },
}));
vi.mock('#/lib/snaps', () => ({
  snapsLoaded: async () => undefined,
  getSnap: () => Array.from('abcdef', (id) => ({ id })),
  putSnap: () => undefined,
}));

function opened() {
  answers.length = 0;
  const feed = createMomentsFeed();
  onTestFinished(feed.dispose);
  void feed.start('token');
  const shown = () =>
    feed.state
      .get()
      .posts?.map(({ id }) => id)
      .join('');
  return { feed, shown };
}

test.each([
  ['who has scrolled on keeps what they watch', 1, 'abcdxyz'],
  ['else it comes alone', 0, 'xyz'],
])('the kept Moments show until the answer is there: %s', async (_, first, then) => {
  const { feed, shown } = opened();
  await vi.waitFor(() => expect(shown()).toBe('abcdef'));
  feed.reach(first, 1);
  await vi.waitFor(() => expect(answers.length).toBeGreaterThan(0));
  answers[0]?.('xyz');
  await vi.waitFor(() => expect(shown()).toBe(then));
});

test('new Moments wait while something is open on one that shows', async () => {
  const { feed, shown } = opened();
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  const close = noteOpenOnPost();
  answers[0]?.('xyz');
  const posted = feed.addPosted({ id: 'm' } as MomentPost);
  await new Promise((resolve) => setTimeout(resolve, 0));
  expect(shown()).toBe('abcdef');
  close();
  await posted;
  expect(shown()).toBe('mxyz');
});
