import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { createFollowList, withFirstPage } from './followList';

const server = vi.hoisted(() => ({ followList: vi.fn(), follow: vi.fn() }));
vi.mock('#/social', () => ({ social: server }));

const people = (names: string) =>
  names
    .split(' ')
    .map((username) => ({ user_id: username, username, name: '', is_following: false }) as never);
const page = (names: string, next_cursor: number | null = null) => ({ users: people(names), next_cursor });
const namesOf = (list: { username: string }[] | null) => list?.map(({ username }) => username).join(' ');

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('document', { addEventListener: vi.fn(), removeEventListener: vi.fn() });
  vi.stubGlobal('window', { addEventListener: vi.fn(), removeEventListener: vi.fn() });
});

test.each([
  ['somebody new stands on top', 'new ada ben', 'new ada ben cleo dan'],
  ['somebody has left', 'ada cleo', 'ada cleo dan'],
  ['nobody is left of those who stood there', 'x y', 'x y'],
])('a fresh first page over a paged list: %s', (_, fresh, shown) => {
  const held = { users: people('ada ben cleo dan'), cursor: 7, pages: 2 };
  expect(namesOf(withFirstPage(held, { users: people(fresh), cursor: 9 }).users)).toBe(shown);
});

test.each([
  ['in the middle', 'ben', 'ada cleo'],
  ['at the end of its page', 'cleo', 'ada ben'],
  ['on a further page', 'eve', 'ada ben cleo'],
  ['and followed again', 'ben', 'ben ada cleo'],
])('whoever is unfollowed in the own list keeps their place there: %s', async (_, whom, fresh) => {
  server.followList.mockResolvedValueOnce(page('ada ben cleo', 3)).mockResolvedValueOnce(page('dan eve'));
  server.followList.mockResolvedValue(page(fresh, 3));
  server.follow.mockResolvedValue({ following: false });
  const list = createFollowList('token', { user_id: 'u', username: 'uma' }, 'following');
  onTestFinished(list.open());
  await vi.advanceTimersByTimeAsync(0);
  await list.more();
  await list.setFollowing(
    list.get().users!.find(({ username }) => username === whom)!,
    false,
  );
  await vi.advanceTimersByTimeAsync(5_000);
  expect(namesOf(list.get().users)).toBe('ada ben cleo dan eve');
});

test('nobody leaves the list when others come in above somebody who was unfollowed right below the first page', async () => {
  server.followList.mockResolvedValueOnce(page('ada ben cleo', 3)).mockResolvedValueOnce(page('dan eve'));
  server.followList.mockResolvedValue(page('new ada ben', 2));
  server.follow.mockResolvedValue({ following: false });
  const list = createFollowList('token', { user_id: 'u', username: 'uma' }, 'following');
  onTestFinished(list.open());
  await vi.advanceTimersByTimeAsync(0);
  await list.more();
  await list.setFollowing(list.get().users![3]!, false);
  await vi.advanceTimersByTimeAsync(5_000);
  expect(namesOf(list.get().users)).toBe('new ada ben dan cleo eve');
});

test('whoever ends the first page and is followed again stays there, though no further page has come', async () => {
  server.followList.mockResolvedValue(page('ada ben cleo', 3));
  server.follow.mockResolvedValue({ following: true });
  const list = createFollowList('token', { user_id: 'u', username: 'uma' }, 'following');
  onTestFinished(list.open());
  await vi.advanceTimersByTimeAsync(0);
  await list.setFollowing(list.get().users![2]!, true);
  await vi.advanceTimersByTimeAsync(5_000);
  expect(namesOf(list.get().users)).toBe('ada ben cleo');
});

test('a search filters at once, asks soon, and drops what an older text has found', async () => {
  server.followList.mockResolvedValueOnce(page('ada ben adam', 5));
  const list = createFollowList('token', { user_id: 'u', username: 'uma' }, 'followers');
  list.open();
  await vi.advanceTimersByTimeAsync(0);
  list.search(' AD ');
  expect(namesOf(list.get().users)).toBe('ada adam');

  let late = (_: unknown): void => undefined;
  server.followList.mockReturnValueOnce(new Promise((resolve) => (late = resolve)));
  await vi.advanceTimersByTimeAsync(180);
  server.followList.mockResolvedValueOnce(page('benno ben'));
  list.search('ben');
  await vi.advanceTimersByTimeAsync(180);
  late(page('adele'));
  await vi.advanceTimersByTimeAsync(0);
  expect(namesOf(list.get().users)).toBe('benno ben');
  list.search('');
  expect(namesOf(list.get().users)).toBe('ada ben adam');
});

test('a search that failed is made again until it succeeds', async () => {
  server.followList.mockResolvedValueOnce(page('ada')).mockRejectedValueOnce(new Error('offline'));
  const list = createFollowList('token', { user_id: 'u', username: 'uma' }, 'followers');
  onTestFinished(list.open());
  await vi.advanceTimersByTimeAsync(0);
  list.search('ben');
  await vi.advanceTimersByTimeAsync(180);
  expect(list.get()).toMatchObject({ users: [], error: 'offline' });
  server.followList.mockClear().mockResolvedValue(page('ben'));
  await vi.advanceTimersByTimeAsync(5_000);
  expect(list.get()).toMatchObject({ users: [{ username: 'ben' }], error: '' });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(server.followList).toHaveBeenCalledTimes(1);
});

test('a refused follow puts back what the button said', async () => {
  server.followList.mockResolvedValue(page('ada'));
  const list = createFollowList('token', { user_id: 'u', username: 'uma' }, 'followers');
  list.open();
  await vi.advanceTimersByTimeAsync(0);
  server.follow.mockRejectedValue(new Error('offline'));
  const [ada] = list.get().users ?? [];
  const sent = ada && list.setFollowing({ ...ada, is_private: true }, true);
  expect(list.get().users).toMatchObject([{ requested: true, is_following: false }]);
  await sent;
  expect(list.get().users).toMatchObject([{ is_following: false }]);
  expect(list.get().users?.[0]?.requested).toBeFalsy();
});

test.each([
  ['both are refused', [false, false], false],
  ['only the first one is taken', [true, false], true],
])('two quick presses end at what the server has: %s', async (_, taken, stands) => {
  server.followList.mockResolvedValue(page('ada'));
  const list = createFollowList('token', { user_id: 'u', username: 'uma' }, 'followers');
  list.open();
  await vi.advanceTimersByTimeAsync(0);
  for (const isTaken of taken) {
    if (isTaken) server.follow.mockResolvedValueOnce({ following: true, requested: false });
    else server.follow.mockRejectedValueOnce(new Error('offline'));
  }
  const press = (on: boolean) => list.setFollowing(list.get().users![0]!, on);
  await Promise.all([press(true), press(false)]);
  expect(list.get().users).toMatchObject([{ is_following: stands }]);
});
