import type { Locator, Page } from '@playwright/test';
import { expect, test as base } from './fixtures';

/** Voices of nine seconds: the first knows its length, the second learns it. */
const test = base.extend<{ notes: Page }>({
  notes: async ({ phone, server }, use) => {
    await phone.page.goto(`${server.address}/?gallery=voicebars`);
    await use(phone.page);
  },
});

const bars = (page: Page, index: number) => page.getByLabel('Position').nth(index);
const playing = (page: Page) => page.getByRole('button', { name: 'Stop', exact: true });

async function tapAt(row: Locator, part: number): Promise<void> {
  const box = await row.boundingBox();
  if (!box) throw new Error('no bars');
  await row.click({ position: { x: box.width * part, y: box.height / 2 } });
}

test('a tap on the bars starts there, and goes on from there while it plays', async ({ notes: page }) => {
  await tapAt(bars(page, 0), 0.6);
  await expect(playing(page)).toHaveCount(1);
  await expect(page.getByText('0:04')).toBeVisible();
  await expect(page.getByText('0:02')).toBeVisible();
  await tapAt(bars(page, 0), 0.1);
  await expect(page.getByText('0:07')).toBeVisible();
  await tapAt(bars(page, 0), 0.9);
  await expect(playing(page)).toHaveCount(0);
  await expect(page.getByText('0:09')).toHaveCount(2);
});

test('one voice at a time plays, and one that is stopped begins anew', async ({ notes: page }) => {
  const play = page.getByRole('button', { name: 'Play voice' });
  await play.first().click();
  await expect(page.getByText('0:07')).toBeVisible();
  // With the first one playing, the first that can be started is the second.
  await play.first().click();
  await expect(playing(page)).toHaveCount(1);
  await expect(page.getByText('0:09')).toHaveCount(3);
  await playing(page).click();
  await expect(playing(page)).toHaveCount(0);
  await expect(page.getByText('0:00')).toHaveCount(2);

  await play.first().dblclick();
  await page.waitForTimeout(500);
  await expect(playing(page)).toHaveCount(0);
});
