import { expect, test, vi } from 'vitest';
import { social } from '#/social';
import { checkNotifCount } from './badges';
import { begin, createShellCore, patch } from './core';

test.each([
  { what: 'what was taken back waits no longer', held: 2, now: 0, shows: 0 },
  {
    what: 'what was read while the server was asked stays read',
    held: 2,
    readMeanwhile: true,
    now: 2,
    shows: 0,
  },
])('$what', async ({ held, readMeanwhile, now, shows }) => {
  const core = createShellCore({ session: { token: 'token', user: { user_id: 'u1' } } } as never);
  const end = begin(core);
  patch(core.counts, { notifCount: held });
  vi.spyOn(social, 'notificationsUnreadCount').mockResolvedValue({ count: now });
  checkNotifCount(core);
  if (readMeanwhile) patch(core.counts, { notifCount: 0 });
  await new Promise((resolve) => setTimeout(resolve));
  expect(core.counts.get().notifCount).toBe(shows);
  end();
});
