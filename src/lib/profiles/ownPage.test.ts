import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { notifyPostDeleted } from '#/lib/posts/postEvents';
import { UNREACHED } from '#/lib/unreached';
import { createOwnPage } from './ownPage';

const server = vi.hoisted(() => ({ profile: vi.fn(), userPosts: vi.fn(), visualUser: vi.fn() }));
vi.mock('#/social', () => ({ social: server, toPostView: (post: unknown) => post }));

let close = (): void => undefined;
beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('document', { addEventListener: vi.fn(), removeEventListener: vi.fn() });
  vi.stubGlobal('window', { addEventListener: vi.fn(), removeEventListener: vi.fn() });
});
afterEach(() => close());

const answer = (...ids: string[]) => {
  server.profile.mockResolvedValue({ username: 'ada', posts: ids.length });
  server.userPosts.mockResolvedValue({ posts: ids.map((id) => ({ id })) });
};

test('a new voice shows without a pull, and a slow first load comes through', async () => {
  const page = createOwnPage('token', { user_id: 'a', username: 'ada', name: 'Ada' } as never);
  answer('p1');
  let late = (_: unknown): void => undefined;
  server.userPosts.mockReturnValueOnce(new Promise((resolve) => (late = resolve)));
  close = page.open();
  void page.load();
  await vi.advanceTimersByTimeAsync(11_000);
  expect(server.userPosts).toHaveBeenCalledTimes(1);
  late({ posts: [{ id: 'p1' }] });
  await vi.advanceTimersByTimeAsync(0);
  expect(page.get().posts).toEqual([{ id: 'p1' }]);
  answer('p2', 'p1');
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get()).toMatchObject({ profile: { posts: 2 }, posts: [{ id: 'p2' }, { id: 'p1' }] });
});

test('a picture that is saved before the voices could be loaded doesn’t keep them away', async () => {
  const page = createOwnPage('token', { user_id: 'a', username: 'ada', name: 'Ada' } as never);
  server.profile.mockRejectedValue(new Error('offline'));
  close = page.open();
  await page.load();
  expect(page.get().posts).toBe(UNREACHED);
  answer('p1');
  page.show({ username: 'ada', posts: 1 } as never);
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get().posts).toEqual([{ id: 'p1' }]);
});

test('Moments are still found after a change of username', async () => {
  const page = createOwnPage('token', { user_id: 'a', username: 'ada', name: 'Ada' } as never);
  answer();
  server.profile.mockResolvedValue({ username: 'ada.ash', posts: 0 });
  server.visualUser.mockImplementation(async (_, { user_id }) => {
    if (user_id !== 'a') throw new Error('User not found');
    return { posts: [{ id: 'm1' }] };
  });
  await page.load();
  await page.loadTab('moments');
  expect(page.get().moments).toEqual([{ id: 'm1' }]);
});

test('Moments stay as new as they are when an older list of them comes', async () => {
  const page = createOwnPage('token', { user_id: 'a', username: 'ada', name: 'Ada' } as never);
  let late = (_: unknown): void => undefined;
  server.visualUser.mockReturnValueOnce(new Promise((resolve) => (late = resolve)));
  server.visualUser.mockResolvedValue({ posts: [{ id: 'm2' }, { id: 'm1' }] });
  const before = page.loadTab('moments');
  await page.loadTab('moments');
  late({ posts: [{ id: 'm1' }] });
  await before;
  expect(page.get().moments).toEqual([{ id: 'm2' }, { id: 'm1' }]);
});

test('a deleted Moment leaves at once, also out of a list that was asked for before', async () => {
  const page = createOwnPage('token', { user_id: 'a', username: 'ada', name: 'Ada' } as never);
  server.visualUser.mockResolvedValue({ posts: [{ id: 'm1' }, { id: 'm2' }] });
  await page.loadTab('moments');
  const late = page.loadTab('moments');
  page.removePost('m1');
  notifyPostDeleted('m1');
  expect(page.get().moments).toEqual([{ id: 'm2' }]);
  await late;
  expect(page.get().moments).toEqual([{ id: 'm2' }]);
});
