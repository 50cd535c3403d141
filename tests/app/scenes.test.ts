import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';

const moving = (page: Page) =>
  page.evaluate(() => document.getAnimations().filter(({ playState }) => playState === 'running').length);

const show = (page: Page, visible: boolean) =>
  page.evaluate(
    (state) => {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    },
    visible ? 'visible' : 'hidden',
  );

test('a scene moves while its chat is open and the app is in front', async ({ phone: { page }, server }) => {
  await page.goto(`${server.address}/?gallery=scenes`);
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await press('Spooky Night');
  await expect.poll(() => moving(page)).toBe(7);

  await show(page, false);
  await expect.poll(() => moving(page)).toBe(0);
  await show(page, true);
  await expect.poll(() => moving(page)).toBe(7);

  await press('Close');
  await expect.poll(() => page.evaluate(() => document.getAnimations().length)).toBe(0);
  await press('Open');
  await expect.poll(() => moving(page)).toBe(7);
});
