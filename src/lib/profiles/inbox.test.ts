import { beforeEach, expect, test, vi } from 'vitest';
import type { UserSummary } from '#/contract/user';
import { UNREACHED } from '#/lib/unreached';
import { createInbox } from './inbox';

const server = vi.hoisted(() => ({
  notifications: vi.fn(),
  followRequests: vi.fn(),
  notificationsRead: vi.fn(),
  notificationDelete: vi.fn(),
  followRespond: vi.fn(),
}));
const showToast = vi.hoisted(() => vi.fn());
vi.mock('#/social', () => ({ social: server }));
vi.mock('#/lib/toastBus', () => ({ showToast }));

const person = (username: string) => ({ user_id: username, username }) as UserSummary;
const [ada, ben] = [person('ada'), person('ben')];

beforeEach(() => {
  for (const call of Object.values(server)) call.mockReset().mockResolvedValue({});
  showToast.mockClear();
});
const listed = (...notifications: object[]) => server.notifications.mockResolvedValueOnce({ notifications });

test('what was new when the panel opened stays new until it opens again', async () => {
  const inbox = createInbox('token');
  inbox.begin();
  listed({ id: 'a', read: false }, { id: 'b', read: true });
  expect(await inbox.read()).toBe(true);
  listed({ id: 'c', read: false }, { id: 'a', read: true }, { id: 'b', read: true });
  await inbox.read();
  expect([...inbox.get().fresh]).toEqual(['a', 'c']);
  inbox.begin();
  expect(inbox.get().fresh.size).toBe(0);
});

test('what came after the list, but before all was marked as read, is new all the same', async () => {
  const inbox = createInbox('token');
  inbox.begin();
  listed({ id: 'a', read: true, created_at: 1 });
  await inbox.read();
  listed({ id: 'b', read: true, created_at: 2 }, { id: 'a', read: true, created_at: 1 });
  await inbox.read();
  expect([...inbox.get().fresh]).toEqual(['b']);
  // Read on another phone while this one was closed.
  inbox.begin();
  listed({ id: 'c', read: true, created_at: 3 });
  await inbox.read();
  expect(inbox.get().fresh.size).toBe(0);
});

test('nothing counts as read when its list never came', async () => {
  const inbox = createInbox('token');
  server.notifications.mockRejectedValueOnce(new Error('offline'));
  expect(await inbox.read()).toBe(false);
  expect(inbox.get().items).toBe(UNREACHED);
  expect(server.notificationsRead).not.toHaveBeenCalled();
});

test('a refused answer brings the request back, and a deleted row stays away from a list under way', async () => {
  const inbox = createInbox('token');
  server.followRequests.mockResolvedValue({ requests: [ada] });
  listed({ id: 'a', read: true });
  await inbox.load();
  void inbox.remove('a');
  listed({ id: 'a', read: true });
  server.followRespond.mockRejectedValue(new Error('no'));
  const sent = inbox.respond(ada, true);
  expect(inbox.get().requests).toEqual([]);
  await sent;
  expect(inbox.get()).toMatchObject({ requests: [ada], items: [] });
});

test('an answered request takes its notice along, also out of a list under way', async () => {
  const inbox = createInbox('token');
  const notice = { id: 'a', kind: 'follow_request', actor: ada, read: true };
  const other = { id: 'b', kind: 'like', actor: ada, read: true };
  server.followRequests.mockResolvedValue({ requests: [ada] });
  listed(notice, other);
  await inbox.load();
  let late = (_: unknown): void => undefined;
  server.notifications.mockReturnValueOnce(new Promise((resolve) => (late = resolve)));
  const loading = inbox.load();
  await inbox.respond(ada, true);
  expect(inbox.get()).toMatchObject({ requests: [], items: [{ id: 'b' }] });
  late({ notifications: [notice, other] });
  await loading;
  expect(inbox.get()).toMatchObject({ requests: [], items: [{ id: 'b' }] });
  // Another request of the same person later on.
  listed(notice);
  await inbox.load();
  expect(inbox.get()).toMatchObject({ requests: [ada], items: [{ id: 'a' }] });
});

test('without a connection a deleted row and an answered request come back to their places, and both are told', async () => {
  const inbox = createInbox('token');
  const notice = { id: 'b', kind: 'follow_request', actor: ada, created_at: 2 };
  const requests = [ada, ben];
  server.followRequests.mockResolvedValueOnce({ requests });
  listed({ id: 'c', created_at: 3 }, { id: 'd', created_at: 3 }, notice, { id: 'a', created_at: 1 });
  await inbox.load();
  const before = inbox.get();
  for (const call of Object.values(server)) call.mockRejectedValue(new Error('offline'));
  const deleted = inbox.remove('c');
  expect(inbox.get().items).toMatchObject([{ id: 'd' }, { id: 'b' }, { id: 'a' }]);
  await deleted;
  expect(inbox.get()).toEqual(before);
  await inbox.respond(ada, true);
  expect(inbox.get()).toEqual(before);
  expect(showToast.mock.calls).toEqual([['offline'], ['offline']]);
});
