import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Profile } from '#/contract/people';
import type { UserSummary } from '#/contract/user';
import { askedNow } from '#/lib/asked';
import { followingNow, resetFollowing, setFollowingFor } from '#/lib/followStore';
import { tellNewLook } from '#/lib/newLooks';
import { notePosts } from '#/lib/posts/marks';
import { noteOpenOnPost } from '#/lib/posts/openOnPost';
import { notifyPostDeleted, onPostDeleted, onPostReturned } from '#/lib/posts/postEvents';
import { createPersonPage } from './personPage';
import { getProfileCache } from './profileCache';

const server = vi.hoisted(() => ({
  profile: vi.fn(),
  userPosts: vi.fn(),
  follow: vi.fn(),
  userReposts: vi.fn(),
  visualUser: vi.fn(),
}));
vi.mock('#/social', () => ({ social: server, toPostView: (post: unknown) => post }));

const TOKEN = 'token of the viewer';
let count = 0;
let close = (): void => undefined;

function person(more: Partial<Profile> = {}): Partial<Profile> {
  return { unavailable: false, ...them(), followers: 3, is_following: false, ...more };
}
const them = () => ({ user_id: `u${count}`, username: `ben${count}` });
/** Somebody new for each test: what was known of the last one is kept. */
function openPage(more?: Partial<Profile>, posts: object[] = []) {
  const profile = person(more);
  server.profile.mockResolvedValue(profile);
  server.userPosts.mockResolvedValue({ posts, private: profile.is_private && !profile.is_following });
  const page = createPersonPage(TOKEN, them());
  close = page.open();
  return page;
}
const settled = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('document', { addEventListener: vi.fn(), removeEventListener: vi.fn() });
  vi.stubGlobal('window', { addEventListener: vi.fn(), removeEventListener: vi.fn() });
  count += 1;
  resetFollowing();
  for (const call of Object.values(server)) call.mockReset();
});

afterEach(() => close());

test('a profile is tried three times, then again when the user asks', async () => {
  server.profile.mockRejectedValue(new Error('offline'));
  server.userPosts.mockRejectedValue(new Error('offline'));
  const page = createPersonPage(TOKEN, them());
  close = page.open();
  await vi.advanceTimersByTimeAsync(2_999);
  expect(page.get().failed).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(page.get().failed).toBe(true);
  expect(server.userPosts).toHaveBeenCalledTimes(3);
  server.profile.mockResolvedValue(person());
  page.tryAgain();
  await settled();
  expect(page.get()).toMatchObject({ failed: false, profile: { followers: 3 } });
});

test('what shows stays while the server is away, and is not forgotten', async () => {
  const page = openPage({}, [{ id: 'p1' }]);
  await settled();
  server.userPosts.mockRejectedValue(new Error('offline'));
  await page.load();
  server.profile.mockRejectedValue(new Error('offline'));
  await page.load();
  expect(page.get()).toMatchObject({ profile: { followers: 3 }, posts: [{ id: 'p1' }] });
  expect(getProfileCache(TOKEN, `u${count}`)?.posts).toEqual([{ id: 'p1' }]);
});

test('a profile that opens from memory opens without what was deleted since', async () => {
  openPage({}, [{ id: 'gone1' }, { id: 'p1' }]);
  await settled();
  close();
  notifyPostDeleted('gone1');
  expect(createPersonPage(TOKEN, them()).get().posts).toEqual([{ id: 'p1' }]);
});

test('posts that never came are fetched once the server is back, but a slow answer is waited for', async () => {
  server.userPosts.mockRejectedValueOnce(new Error('offline'));
  const page = openPage();
  await settled();
  expect(page.get().posts).toEqual([]);
  let answer = (_: unknown): void => undefined;
  server.userPosts.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  await vi.advanceTimersByTimeAsync(14_000);
  answer({ posts: [{ id: 'p1' }] });
  await settled();
  expect(page.get().posts).toEqual([{ id: 'p1' }]);
});

test('another voice, name or ring shows while the page is open', async () => {
  const page = openPage({ posts: 0 });
  await settled();
  server.profile.mockResolvedValue(person({ posts: 1 }));
  server.userPosts.mockResolvedValue({ posts: [{ id: 'p1' }] });
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get()).toMatchObject({ profile: { posts: 1 }, posts: [{ id: 'p1' }] });

  server.profile.mockResolvedValue(person({ posts: 1, name: 'Benjamin', ring: 'neon' }));
  server.userPosts.mockResolvedValue({ posts: [{ id: 'p1', ring: 'neon' }] });
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get()).toMatchObject({
    profile: { name: 'Benjamin', ring: 'neon' },
    posts: [{ id: 'p1', ring: 'neon' }],
  });
});

test.each([
  ['from a card', () => them()],
  ['by a name alone, as from a link', () => ({ username: `ben${count}` })],
])('a page that was opened %s stays with its person, whoever has their name by now', async (_, opened) => {
  server.profile.mockResolvedValue(person());
  server.userPosts.mockResolvedValue({ posts: [{ id: 'p1' }] });
  const page = createPersonPage(TOKEN, opened());
  close = page.open();
  await settled();
  const renamed = person({ username: 'benno', name: 'Benno' });
  server.profile.mockImplementation(async (_token, { user_id }) =>
    user_id === `u${count}` ? renamed : person({ user_id: 'the next one' }),
  );
  server.follow.mockResolvedValue({ following: true, requested: false, followers: 4 });
  await page.setFollowing(true);
  tellNewLook(renamed as UserSummary);
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get()).toMatchObject({ person: { username: 'benno' }, profile: { name: 'Benno' } });
  for (const call of [server.userPosts, server.follow]) {
    for (const [, whom] of call.mock.calls) expect(whom).toMatchObject({ user_id: `u${count}` });
  }
});

test('an account that is gone while its page is open closes, and opens when it is back', async () => {
  const page = openPage({}, [{ id: 'p1' }]);
  await settled();
  server.profile.mockResolvedValue({ unavailable: true });
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get()).toMatchObject({ profile: { unavailable: true }, posts: [] });
  server.profile.mockResolvedValue(person());
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get()).toMatchObject({ profile: { followers: 3 }, posts: [{ id: 'p1' }] });
});

test('a block that was made on another phone shows on an open page', async () => {
  const page = openPage({ is_blocked: false }, [{ id: 'p1' }]);
  await settled();
  server.profile.mockResolvedValue(person({ is_blocked: true }));
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get()).toMatchObject({ profile: { is_blocked: true }, posts: [] });
});

test('a tab loads again after the page did, and the posts go when their author removes the viewer as a follower', async () => {
  const page = openPage({ is_private: true, is_following: true }, [{ id: 'p1' }]);
  await settled();
  server.userReposts.mockResolvedValue({ posts: [{ id: 'r1' }] });
  await page.loadTab('reposts');
  await page.loadTab('reposts');
  expect(server.userReposts).toHaveBeenCalledTimes(1);
  server.userReposts.mockResolvedValue({ posts: [{ id: 'r2' }] });
  await page.load();
  await page.loadTab('reposts');
  expect(page.get().reposts).toEqual([{ id: 'r2' }]);

  server.profile.mockResolvedValue(person({ is_private: true }));
  server.userPosts.mockResolvedValue({ posts: [], private: true });
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get()).toMatchObject({ withheld: true, posts: [] });
});

test('the chosen tab fills again when somebody is no longer blocked', async () => {
  const page = openPage({ is_blocked: true });
  await settled();
  await page.loadTab('moments');
  expect(page.get().moments).toEqual([]);
  server.profile.mockResolvedValue(person());
  server.userPosts.mockRejectedValueOnce(new Error('offline'));
  await page.load();
  await page.load();
  // What is missing is asked for by the tab that shows it.
  expect(page.get()).toMatchObject({ moments: null, reposts: null });
  server.visualUser.mockResolvedValue({ posts: [{ id: 'm1' }] });
  await page.loadTab('moments');
  expect(page.get().moments).toEqual([{ id: 'm1' }]);
});

test('somebody private is asked, and shows their posts once they have accepted', async () => {
  const page = openPage({ is_private: true });
  await settled();
  server.follow.mockResolvedValue({ following: false, requested: true, followers: 3 });
  const asked = page.setFollowing(true);
  expect(page.get().profile).toMatchObject({ requested: true, is_following: false, followers: 3 });
  expect(followingNow(`u${count}`)).toBe(false);
  await asked;

  server.profile.mockResolvedValue(person({ is_private: true, is_following: true, followers: 4 }));
  server.userPosts.mockResolvedValue({ posts: [{ id: 'p1' }], private: false });
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get()).toMatchObject({ withheld: false, posts: [{ id: 'p1' }] });
  expect(followingNow(`u${count}`)).toBe(true);
});

test('an account that opens to all, or closes, does so on an open page', async () => {
  const page = openPage({ is_private: true });
  await settled();
  expect(page.get().withheld).toBe(true);
  server.profile.mockResolvedValue(person({ is_private: false }));
  server.userPosts.mockResolvedValue({ posts: [{ id: 'p1' }], private: false });
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get()).toMatchObject({ withheld: false, posts: [{ id: 'p1' }] });
  server.profile.mockResolvedValue(person({ is_private: true }));
  server.userPosts.mockResolvedValue({ posts: [], private: true });
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get()).toMatchObject({ withheld: true, posts: [], profile: { is_private: true } });
});

test('leaving somebody private hides their posts, and a refusal brings them back', async () => {
  const page = openPage({ is_private: true, is_following: true }, [{ id: 'p1' }]);
  await settled();
  server.follow.mockRejectedValue(new Error('offline'));
  const sent = page.setFollowing(false);
  expect(page.get()).toMatchObject({ withheld: true, posts: [], profile: { followers: 2 } });
  expect(getProfileCache(TOKEN, `u${count}`)?.posts).toEqual([]);
  expect(await sent).toBe(false);
  expect(page.get()).toMatchObject({ withheld: false, posts: [{ id: 'p1' }], profile: { followers: 3 } });
  expect(followingNow(`u${count}`)).toBe(true);
});

test.each([
  { was: false, isPrivate: false, taken: false, stands: { is_following: false, followers: 3 }, posts: 1 },
  { was: false, isPrivate: false, taken: true, stands: { is_following: true, followers: 4 }, posts: 1 },
  { was: true, isPrivate: true, taken: false, stands: { is_following: true, followers: 3 }, posts: 1 },
  { was: true, isPrivate: true, taken: true, stands: { is_following: false, followers: 2 }, posts: 0 },
])(
  'two quick presses, the last one refused, end with what the server has: %o',
  async ({ was, isPrivate, taken, stands, posts }) => {
    const page = openPage({ is_following: was, requested: false, is_private: isPrivate }, [{ id: 'p1' }]);
    await settled();
    server.follow.mockRejectedValue(new Error('refused'));
    if (taken) {
      server.follow.mockResolvedValueOnce({ following: !was, requested: false, followers: was ? 2 : 4 });
    }
    await Promise.all([page.setFollowing(!was), page.setFollowing(was)]);
    expect(page.get().profile).toMatchObject({ ...stands, requested: false });
    expect(page.get().posts).toHaveLength(posts);
    expect(page.get().withheld).toBe(posts === 0);
  },
);

test('the posts of somebody private leave all lists with the viewer, and may come back later', async () => {
  const told = vi.fn();
  const stops = [onPostDeleted((id) => told('gone', id)), onPostReturned((id) => told('back', id))];
  const page = openPage({ is_private: true, is_following: true });
  await settled();
  notePosts([{ id: 'at home', authorId: `u${count}` } as never], askedNow());
  server.profile.mockResolvedValue(person({ is_private: true }));
  server.userPosts.mockResolvedValue({ posts: [], private: true });
  server.follow.mockResolvedValue({ following: false, requested: false, followers: 2 });
  await page.setFollowing(false);
  expect(told.mock.calls).toEqual([['gone', 'at home']]);
  server.profile.mockResolvedValue(person({ is_private: true, is_following: true }));
  server.userPosts.mockResolvedValue({ posts: [], private: false });
  await vi.advanceTimersByTimeAsync(5_000);
  expect(told).toHaveBeenLastCalledWith('back', 'at home');
  for (const stop of stops) stop();
});

test('what is open on a post isn’t cut short when its author deletes it or blocks the viewer', async () => {
  const page = openPage({ posts: 1 }, [{ id: 'p1' }]);
  await settled();
  const close = noteOpenOnPost();
  server.userPosts.mockResolvedValue({ posts: [], private: false });
  for (const now of [person({ posts: 0 }), { unavailable: true }]) {
    server.profile.mockResolvedValue(now);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(page.get()).toMatchObject({ profile: { unavailable: false }, posts: [{ id: 'p1' }] });
  }
  close();
  await vi.advanceTimersByTimeAsync(5_000);
  expect(page.get()).toMatchObject({ profile: { unavailable: true }, posts: [] });
});

test('an answer from before a press leaves the button alone', async () => {
  const page = openPage();
  await settled();
  let answer = (_: unknown): void => undefined;
  server.profile.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  await vi.advanceTimersByTimeAsync(5_000);
  server.follow.mockReturnValue(new Promise(() => undefined));
  void page.setFollowing(true);
  answer(person({ following: 9 }));
  await settled();
  expect(page.get().profile).toMatchObject({ following: 9, is_following: true, followers: 4 });
});

test('an answer to a press says nothing to the next account', async () => {
  const page = openPage();
  await settled();
  let answer = (_: unknown): void => undefined;
  server.follow.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const sent = page.setFollowing(true);
  server.profile.mockResolvedValue(person({ is_following: true }));
  close();
  resetFollowing();
  answer({ following: true, requested: false, followers: 4 });
  await sent;
  expect(followingNow(`u${count}`)).toBe(false);
});

test('a press on a card shows on the profile at once', async () => {
  const page = openPage();
  await settled();
  setFollowingFor(`u${count}`, true);
  expect(page.get().profile).toMatchObject({ is_following: true, followers: 4 });
  close();
  server.profile.mockClear();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(server.profile).not.toHaveBeenCalled();
});
