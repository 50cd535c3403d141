import { beforeEach, expect, test, vi } from 'vitest';
import { shieldedTaps } from '#/lib/nextTap';
import { hideProfileShell, isProfileShellUp } from '#/lib/profileShell';
import { tellSeen } from '#/lib/stories/seen';
import { pressBack } from '#/platform/backStack';
import { social } from '#/social';
import { begin, createShellCore, type ShellCore } from './core';
import { openMessages } from './navigate';
import { closeUser, openUser } from './people';
import { openStoryOrProfile, storyViewerClosedByUser } from './stories';
import { dropWaits } from './waits';

vi.mock('#/platform/back', async () => {
  const { addBackListener } = await import('#/platform/backStack');
  return { onBack: addBackListener };
});
vi.mock('#/platform/keyboard', () => ({ hideKeyboard: () => undefined }));
vi.mock('#/lib/stories/storyRingCache', () => ({
  getRing: (_: string, id: string) => ({ has_story: id !== 'none' }),
}));

let core: ShellCore;
const state = () => core.state.get();
const person = (name: string) => ({ user_id: name === 'ann' ? 'u1' : name, username: name });
const tap = (name: string) => openStoryOrProfile(core, person(name), undefined, null);
/** The server has one live story of everybody, and answers after this time. */
function storiesComeAfter(ms: number, items: object[] = [{ id: 's1' }]) {
  vi.spyOn(social, 'storyOfUser').mockImplementation(async (_, author) => {
    await new Promise((resolve) => setTimeout(resolve, ms));
    return { group: { items, author } } as never;
  });
}

beforeEach(() => {
  vi.useFakeTimers();
  core = createShellCore({ session: { token: 'token', user: { user_id: 'u1', username: 'ann' } } } as never);
  begin(core);
  return () => {
    hideProfileShell();
    vi.useRealTimers();
  };
});

test.each([
  ['stories that come at once open', 100, [{ id: 's1' }], 'carl', { author: { username: 'carl' } }, null],
  ['one’s own are told apart', 100, [{ id: 's1' }], 'ann', { mine: true }, null],
  ['slow ones lose to the profile', 500, [{ id: 's1' }], 'carl', null, 'carl'],
  ['stories that have ended lead to the profile', 100, [], 'carl', null, 'carl'],
  ['nobody waits for those who have none', 100, [{ id: 's1' }], 'none', null, 'none'],
])('a tap on an avatar: %s', async (_, delay, items, name, viewer, profile) => {
  storiesComeAfter(delay, items);
  tap(name);
  await vi.advanceTimersByTimeAsync(1000);
  expect(state().profileUser?.username ?? null).toBe(profile);
  if (viewer) expect(state().storyViewer).toMatchObject({ mine: false, ...viewer });
  else expect(state().storyViewer).toBeNull();
});

test('taps in a row open one thing, the last', async () => {
  storiesComeAfter(200);
  tap('carl');
  await vi.advanceTimersByTimeAsync(150);
  tap('carl');
  await vi.advanceTimersByTimeAsync(1000);
  expect(state()).toMatchObject({ storyViewer: { author: { username: 'carl' } }, profileUser: null });

  core.state.set((held) => ({ ...held, storyViewer: null }));
  tap('carl');
  await vi.advanceTimersByTimeAsync(100);
  tap('none');
  await vi.advanceTimersByTimeAsync(1000);
  expect(state()).toMatchObject({ storyViewer: null, profileUser: { username: 'none' } });
});

test.each([
  ['back', () => expect(pressBack()).toBe(true)],
  ['another page', () => openMessages(core)],
])('%s calls off what a tapped avatar was about to open', async (_, leave) => {
  storiesComeAfter(200);
  tap('carl');
  await vi.advanceTimersByTimeAsync(100);
  leave();
  await vi.advanceTimersByTimeAsync(1000);
  expect(state()).toMatchObject({ storyViewer: null, profileUser: null });
  expect(pressBack()).toBe(false);
});

test('who still has new stories is asked only when the server knows of the last one that was seen', async () => {
  vi.spyOn(social, 'storyView').mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 1000));
    return {};
  });
  tellSeen('token', 's1');
  void storyViewerClosedByUser(core);
  await vi.advanceTimersByTimeAsync(999);
  expect(core.refresh.get().storyRefreshKey).toBe(0);
  await vi.advanceTimersByTimeAsync(1);
  expect(core.refresh.get().storyRefreshKey).toBe(1);
});

test('a second person within the delay is the only one to open; closing in time opens nobody', async () => {
  openUser(core, person('carl'));
  await vi.advanceTimersByTimeAsync(200);
  openUser(core, person('dora'));
  await vi.advanceTimersByTimeAsync(200);
  expect(state().profileUser).toBeNull();
  await vi.advanceTimersByTimeAsync(50);
  expect(state().profileUser).toEqual(person('dora'));
  closeUser(core);

  openUser(core, person('carl'));
  closeUser(core);
  await vi.runAllTimersAsync();
  expect([state().profileUser, isProfileShellUp()]).toEqual([null, false]);
});

test('a double tap that leads from one profile to the next presses nothing there', async () => {
  openUser(core, person('carl'));
  await vi.runAllTimersAsync();
  const before = shieldedTaps.get();
  openUser(core, person('dora'));
  expect(shieldedTaps.get()).toBe(before + 1);
});

test('the page with the name goes with its shell', () => {
  openUser(core, person('carl'));
  dropWaits(core);
  expect(isProfileShellUp()).toBe(false);
});
