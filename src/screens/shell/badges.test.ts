import { beforeEach, expect, test, vi } from 'vitest';
import type { UserSummary } from '#/contract/user';
import { tellNewLook } from '#/lib/newLooks';
import { getSnap } from '#/lib/snaps';
import { social } from '#/social';
import { checkNotifCount, notificationsRead, refreshNotifCount, refreshOwnLook, takeNewLook } from './badges';
import { begin, createShellCore, patch, type ShellCore } from './core';

let core: ShellCore;
beforeEach(() => {
  core = createShellCore({ session: { token: 'token', user: { user_id: 'u1' } } } as never);
  return begin(core);
});

/** Answers that come when the test says so, in the order of their requests. */
function held(call: 'notificationsUnreadCount' | 'profile') {
  const answers: ((reply: never) => void)[] = [];
  vi.spyOn(social, call).mockImplementation(() => new Promise<never>((resolve) => answers.push(resolve)));
  return async (request: number, reply: object) => {
    answers[request]!(reply as never);
    await new Promise((resolve) => setTimeout(resolve));
  };
}

test('the badge counts what is new now, in whichever order the answers come', async () => {
  const answer = held('notificationsUnreadCount');
  const shown = () => core.counts.get().notifCount;
  refreshNotifCount(core);
  refreshNotifCount(core);
  await answer(1, { count: 2 });
  await answer(0, { count: 1 });
  expect(shown()).toBe(2);

  checkNotifCount(core);
  notificationsRead(core);
  await answer(2, { count: 2 });
  expect(shown()).toBe(0);
  await answer(3, { count: 0 });
  patch(core.counts, { notifCount: 1 });
  checkNotifCount(core);
  await answer(4, { count: 0 });
  expect(shown()).toBe(0);
});

test('the own new picture stays when an older answer comes, also for the next start', async () => {
  const answer = held('profile');
  const old = { user_id: 'u1', avatar_kind: 'builtin', avatar_ref: 'v15', ring: null };
  const kept = () => getSnap<{ avatarRef: string }>('token', 'face')?.avatarRef;
  refreshOwnLook(core);
  const now = { ...old, avatar_ref: 'v20' } as UserSummary;
  tellNewLook(now);
  takeNewLook(core, now);
  expect(kept()).toBe('v20');
  await answer(0, old);
  expect(kept()).toBe('v20');

  const stop = refreshOwnLook(core);
  stop();
  await answer(1, old);
  expect(kept()).toBe('v20');
});
