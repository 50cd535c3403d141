import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { CustomFeed } from '#/contract/feeds';
import { createCustomFeeds, type CustomFeeds, VOICE_FEEDS } from './customFeeds';

const server = vi.hoisted(() => ({
  myFeeds: vi.fn(),
  feedGenres: vi.fn(),
  createFeed: vi.fn(),
  updateFeed: vi.fn(),
  deleteFeed: vi.fn(),
}));
const showToast = vi.hoisted(() => vi.fn());
vi.mock('#/social', () => ({ social: server }));
vi.mock('../toastBus', () => ({ showToast }));

const jazz: CustomFeed = { id: 'f1', name: 'Jazz', genres: ['music'] };
const tea: CustomFeed = { id: 'f2', name: 'Tea', genres: ['food'] };
const owner = {
  calls: VOICE_FEEDS,
  getToken: () => 'token',
  onMade: vi.fn(),
  onChanged: vi.fn(),
  onRemoved: vi.fn(),
};
let feeds: CustomFeeds;

beforeEach(async () => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  server.myFeeds.mockResolvedValue({ feeds: [jazz] });
  server.feedGenres.mockResolvedValue({ genres: [{ id: 'food', label: 'Food' }], max: 0 });
  feeds = createCustomFeeds(owner);
  feeds.load();
  await pass(0);
});
afterEach(() => vi.useRealTimers());
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const state = () => feeds.state.get();

test('a new feed is listed once and chosen', async () => {
  expect(state()).toMatchObject({ feeds: [jazz], maxTopics: 5 });
  server.createFeed.mockResolvedValue(tea);
  feeds.openEditor(null);
  await feeds.save(tea);
  expect(state()).toMatchObject({ feeds: [jazz, tea], editing: null, busy: false });
  expect(owner.onMade).toHaveBeenCalledExactlyOnceWith(tea);
});

test('a list that was asked for before a feed was made or deleted is asked for anew', async () => {
  let answer = (_: { feeds: CustomFeed[] }) => {};
  server.createFeed.mockResolvedValue(tea);
  server.deleteFeed.mockResolvedValue({});
  server.myFeeds
    .mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
    .mockResolvedValue({ feeds: [tea] });
  feeds.load();
  feeds.openEditor(null);
  await feeds.save(tea);
  feeds.askToDelete(jazz);
  await feeds.remove();
  answer({ feeds: [jazz] });
  await pass(0);
  expect(state().feeds).toEqual([tea]);
});

test('a feed that is made late leaves the editor alone that is open by then', async () => {
  let answer = (_: CustomFeed) => {};
  server.createFeed.mockReturnValue(new Promise<CustomFeed>((resolve) => (answer = resolve)));
  feeds.openEditor(null);
  const saving = feeds.save(tea);
  feeds.closeEditor();
  feeds.openEditor(jazz);
  answer(tea);
  await saving;
  expect(state()).toMatchObject({ feeds: [jazz, tea], editing: { feed: jazz } });
  // Whoever closed it listens to something else by now.
  expect(owner.onMade).not.toHaveBeenCalled();
});

test('a feed that fails late is told of over the editor that is open by then, not in it', async () => {
  let fail = (_: Error) => {};
  server.createFeed.mockReturnValue(new Promise((_, reject) => (fail = reject)));
  feeds.openEditor(null);
  const saving = feeds.save(tea);
  feeds.closeEditor();
  feeds.openEditor(jazz);
  fail(new Error('Too many feeds'));
  await saving;
  expect([showToast.mock.lastCall?.[0], state().error]).toEqual(['Too many feeds', '']);
});

test('a feed that takes long to be made is found in the list', async () => {
  server.createFeed.mockReturnValue(new Promise(() => {}));
  server.myFeeds.mockRejectedValueOnce(new Error('offline'));
  server.myFeeds.mockResolvedValueOnce({ feeds: [jazz, { ...tea, name: 'Other' }] });
  server.myFeeds.mockResolvedValueOnce({ feeds: [jazz, tea] });
  feeds.openEditor(null);
  void feeds.save(tea);
  await pass(12_000 + 2_500);
  expect(owner.onMade).not.toHaveBeenCalled();
  expect(state().busy).toBe(true);
  await pass(2_500);
  expect(owner.onMade).toHaveBeenCalledWith(tea);
});

test('what fails is told in the editor, which stays open', async () => {
  server.createFeed.mockReturnValue(new Promise(() => {}));
  feeds.openEditor(null);
  void feeds.save(tea);
  await pass(12_000 + 4 * 2_500);
  expect(state()).toMatchObject({
    error: 'Still working on it. Check your feeds in a moment.',
    busy: false,
    editing: { feed: null },
  });
  server.updateFeed.mockRejectedValue(new Error(''));
  feeds.openMenu(jazz);
  expect(state().error).toBe('');
  await feeds.rename('Blues');
  expect(state()).toMatchObject({ error: 'Could not rename. Try again.', menuOf: jazz });
});

test('a renamed feed keeps its topics; a changed one is loaded anew', async () => {
  const blues = { ...jazz, name: 'Blues' };
  server.updateFeed.mockResolvedValue(blues);
  feeds.openMenu(jazz);
  await feeds.rename('Blues');
  expect(server.updateFeed).toHaveBeenCalledWith('token', 'f1', { name: 'Blues' });
  expect(state()).toMatchObject({ feeds: [blues], menuOf: null });
  feeds.openEditor(blues);
  await feeds.save({ name: 'Blues', genres: ['food'] });
  expect(owner.onChanged).toHaveBeenCalledWith(blues);
});

test('a feed that could not be deleted stays, with the reason', async () => {
  server.deleteFeed.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({});
  feeds.askToDelete(jazz);
  await feeds.remove();
  expect(state()).toMatchObject({ feeds: [jazz], deleting: null });
  expect(showToast).toHaveBeenCalledExactlyOnceWith('offline');
  feeds.askToDelete(jazz);
  await feeds.remove();
  expect(state().feeds).toEqual([]);
  expect(owner.onRemoved).toHaveBeenCalledExactlyOnceWith(jazz);
});
