import type { Page } from '@playwright/test';
import { hears, sees, watchDevices } from './callMedia';
import { expect, test, type SignedIn } from './fixtures';
import { openChat } from './screens';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const clock = (page: Page) => page.getByText(/^00:\d\d$/);

async function call(caller: SignedIn, callee: SignedIn, kind: 'Voice call' | 'Video call'): Promise<void> {
  await openChat(caller, callee.account);
  await button(caller.page, kind).click();
  await button(callee.page, 'Accept').click();
  for (const { page } of [caller, callee]) await expect(clock(page)).toBeVisible();
}

test('two people talk, turn their cameras on at once, and all is off afterwards', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const devices = await Promise.all([watchDevices(ada.page), watchDevices(ben.page)]);
  await call(ada, ben, 'Voice call');
  await Promise.all([hears(ada.page), hears(ben.page)]);

  await button(ada.page, 'Mute').click();
  await expect(ben.page.getByText('Ada muted')).toBeVisible();
  await hears(ben.page, false);
  await button(ada.page, 'Unmute').click();
  await hears(ben.page);

  await Promise.all([ada, ben].map(({ page }) => button(page, 'Turn on').click()));
  await Promise.all([sees(ada.page), sees(ben.page)]);

  await button(ben.page, 'End').click();
  await expect(button(ada.page, 'End')).toBeHidden();
  for (const on of devices) await expect.poll(on).toBe(0);
  await expect(ada.page.getByText('Voice call', { exact: true })).toBeVisible();
});
