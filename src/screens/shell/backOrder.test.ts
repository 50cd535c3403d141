import { expect, test, vi } from 'vitest';
import { showProfileShell } from '#/lib/profileShell';
import { setGroupChatOpen } from '#/lib/chat/openGroup';
import { social } from '#/social';
import { change, createShellCore } from './core';
import { openUser } from './overlays';
import { pressBack } from './useBackOrder';

vi.mock('#/platform/keyboard', () => ({ hideKeyboard: () => undefined }));

const user = { username: 'bodil' };

test('back closes one layer at a time, the innermost first, and leaves the app from home', () => {
  vi.spyOn(social, 'callHangup').mockResolvedValue({});
  const core = createShellCore({ session: { token: 'token', user: { user_id: 'u1' } } } as never);
  const call = { room: 'r', peer: user, video: false, role: 'caller', phase: 'ringing' } as const;
  change(core, {
    highlightStory: { id: 's1' } as never,
    directCall: call,
    groupCall: { group_id: 'g1', name: '', video: false, phase: 'incoming', peers: [] },
    securityOpen: true,
    profileUser: 'carl',
    convo: { thread_id: null, user },
    createFlow: 'story',
    shareCard: { post_id: 'p1' } as never,
    settingsPage: 'password',
    nav: 'settings',
    tab: 'profile',
  });
  const order = [
    'highlightStory',
    'directCall',
    'groupCall',
    'securityOpen',
    'profileUser',
    'convo',
    'createFlow',
  ] as const;
  for (const layer of [...order, 'settingsPage', 'nav'] as const) {
    expect(core.state.get()[layer], layer).toBeTruthy();
    expect(pressBack(core)).toBe(true);
    expect(core.state.get()[layer], layer).toBeFalsy();
  }
  expect(core.state.get().shareCard).toBeNull();
  expect([pressBack(core), core.state.get().tab, pressBack(core)]).toEqual([true, 'home', false]);
});

test('what takes the button itself is let through; a profile on its way never opens', () => {
  vi.useFakeTimers();
  const core = createShellCore({ session: { token: 'token', user: { user_id: 'u1' } } } as never);
  change(core, { nav: 'messages', storyViewer: { items: [], author: user as never, mine: false } });
  expect(pressBack(core)).toBe(false);
  change(core, { storyViewer: null });
  setGroupChatOpen(true);
  expect(pressBack(core)).toBe(false);
  setGroupChatOpen(false);
  openUser(core, 'carl');
  expect(pressBack(core)).toBe(true);
  vi.runAllTimers();
  expect(core.state.get()).toMatchObject({ profileUser: null, nav: 'messages' });
  showProfileShell('late');
  vi.runAllTimers();
  vi.useRealTimers();

  change(core, { nav: 'settings', settingsPage: 'editProfile', editFromProfile: true });
  pressBack(core);
  expect(core.state.get()).toMatchObject({ nav: null, settingsPage: null, editFromProfile: false });
});
