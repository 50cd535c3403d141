// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { isUnmeant } from '#/lib/secondTap';
import { touchProps } from '#/lib/touchAnchor';
import { pressBack } from '#/platform/backStack';
import { social } from '#/social';
import { createActions } from './actions';
import { begin, change, createShellCore, patch, type ShellCore } from './core';
import { openUser } from './people';
import { SettingsPages } from './SettingsPages';
import {
  AfterCall,
  ChatPage,
  CallPage,
  HighlightSheet,
  MomentComposer,
  NotificationsPage,
  ProfilePage,
  ProfilePlaceholder,
  StoryComposer,
} from './ShellPages';
import { shareToStory } from './create';

vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ bottom: 0 }) }));
vi.mock('#/platform/keyboard', () => ({ hideKeyboard: () => undefined }));
// These tests ask only which page lies over which; the pages have tests of their own.
vi.mock('../calls/CallScreen', () => ({ CallScreen: () => null }));
vi.mock('../calls/GroupCallScreen', () => ({ GroupCallScreen: () => null }));
vi.mock('../dm/ThreadScreen', () => ({ ThreadScreen: () => null }));
vi.mock('../messages/MessagesScreen', () => ({ MessagesScreen: () => null }));
vi.mock('../moments/NewVisualPostScreen', () => ({ NewVisualPostScreen: () => null }));
vi.mock('../profiles/NotificationsScreen', () => ({ NotificationsScreen: () => null }));
vi.mock('../profiles/ProfileShell', () => ({ ProfileShell: () => null }));
vi.mock('../profiles/UserProfileScreen', () => ({ UserProfileScreen: () => null }));
vi.mock('../stories/AddToHighlightSheet', () => ({ AddToHighlightSheet: () => null }));
vi.mock('../stories/CreateSheet', () => ({ CreateSheet: () => null }));
vi.mock('../stories/StoryCreator', () => ({ StoryCreator: () => null }));
vi.mock('../stories/StoryViewer', () => ({ StoryViewer: () => null }));
vi.mock('../voice/composer/NewPostScreen', () => ({ NewPostScreen: () => null }));
vi.mock('../moderation/AdminScreen', () => ({ AdminScreen: () => null }));
vi.mock('../moderation/GuidelinesScreen', () => ({ GuidelinesScreen: () => null }));
vi.mock('../moderation/SupportScreen', () => ({ SupportScreen: () => null }));
vi.mock('../profiles/EditProfileScreen', () => ({ EditProfileScreen: () => null }));
vi.mock('../profiles/RingsScreen', () => ({ RingsScreen: () => null }));
vi.mock('../security/ChangeEmailScreen', () => ({ ChangeEmailScreen: () => null }));
vi.mock('../security/ChangePasswordScreen', () => ({ ChangePasswordScreen: () => null }));
vi.mock('../security/SecurityScreen', () => ({ SecurityScreen: () => null }));
vi.mock('../security/SessionsScreen', () => ({ SessionsScreen: () => null }));
vi.mock('../settings/SettingsScreen', () => ({ SettingsScreen: () => null }));
vi.mock('../settings/TimeManagementScreen', () => ({ TimeManagementScreen: () => null }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const carl = { user_id: 'u2', username: 'carl' };
const chat = { thread_id: null, user: carl };
const call = { room: 'r', peer: carl, video: false, role: 'caller', phase: 'ringing' } as const;

let root: Root;
let core: ShellCore;
const all = () => ({ ...core.state.get(), ...core.calls.get() });
const open = (changes: Parameters<typeof change>[1]) => act(async () => change(core, changes));

/** What one press of the button changes. */
async function back(): Promise<string> {
  const before = all();
  await act(async () => void pressBack());
  const after = all();
  const names = Object.keys(before) as (keyof typeof before)[];
  return names.filter((name) => before[name] !== after[name]).join('+');
}
async function presses(count: number): Promise<string[]> {
  const closed: string[] = [];
  while (closed.length < count) closed.push(await back());
  return closed;
}

beforeEach(async () => {
  vi.spyOn(social, 'callHangup').mockResolvedValue({});
  core = createShellCore({ session: { token: '', user: { user_id: 'u1', username: 'anna' } } } as never);
  const end = begin(core);
  const page = { session: core.host.session, core, act: createActions(core) };
  root = createRoot(document.createElement('div'));
  await act(async () =>
    root.render(
      <>
        <NotificationsPage {...page} />
        <ProfilePlaceholder act={page.act} />
        <ProfilePage {...page} />
        <ChatPage {...page} />
        <SettingsPages {...page} />
        <MomentComposer {...page} />
        <StoryComposer {...page} />
        <CallPage {...page} />
        <AfterCall {...page} />
        <HighlightSheet {...page} />
      </>,
    ),
  );
  return async () => {
    end();
    await act(async () => root.unmount());
  };
});

test('back closes one page at a time, the innermost first', async () => {
  await open({ createFlow: 'newvisual' });
  await open({ nav: 'settings', settingsPage: 'editProfile' });
  await open({ settingsPage: 'rings' });
  await open({ convo: chat });
  await open({ profileUser: { username: 'carl' } });
  await act(async () => patch(core.calls, { directCall: call }));
  await open({ highlightStory: { id: 's1' } as never });
  expect(await presses(9)).toEqual([
    ...['highlightStory', 'directCall', 'profileUser', 'convo'],
    ...['settingsPage', 'settingsPage', 'nav', 'createFlow', ''],
  ]);

  await open({ nav: 'settings', settingsPage: 'editProfile', editFromProfile: true });
  expect(await back()).toBe('nav+settingsPage+editFromProfile');
});

test('a conversation opened from a profile lies above it, and a profile opened from there above both', async () => {
  await open({ profileUser: { username: 'carl' } });
  await open({ convo: chat, chatOverProfile: true });
  expect(await presses(2)).toEqual(['convo', 'profileUser']);

  await open({ convo: chat, chatOverProfile: true });
  vi.useFakeTimers();
  await act(async () => openUser(core, { username: 'dora' }));
  await back();
  await act(async () => vi.runAllTimers());
  vi.useRealTimers();
  expect(all()).toMatchObject({ profileUser: null, convo: chat });
});

test('a story made of a shared post lies over the page that it was shared from', async () => {
  await open({ profileUser: { username: 'carl' } });
  await act(async () => shareToStory(core, { post_id: 'p1' } as never));
  expect(await presses(2)).toEqual(['createFlow+shareCard+shareOverPages', 'profileUser']);
});

test('after a call the chat takes taps at once if the user has ended it, however long it takes to draw', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const isTapHeldAfter = async (end: () => void) => {
    vi.setSystemTime(Date.now() + 10_000);
    await act(async () => patch(core.calls, { directCall: call }));
    await act(async () => {
      end();
      vi.setSystemTime(Date.now() + 500);
    });
    expect(core.calls.get().directCall).toBeNull();
    return isUnmeant({ x: 0, y: 0, at: 0 });
  };
  const ends = () => patch(core.calls, { directCall: null });
  expect(await isTapHeldAfter(pressBack)).toBe(false);
  // A browser lifts the finger first, a phone presses first.
  expect(await isTapHeldAfter(() => (touchProps.onPointerUp(), ends()))).toBe(false);
  touchProps.onTouchStartCapture({ nativeEvent: { pageX: 0, pageY: 0 } });
  expect(await isTapHeldAfter(() => (ends(), touchProps.onTouchEndCapture()))).toBe(false);
  expect(await isTapHeldAfter(ends)).toBe(true);
});
