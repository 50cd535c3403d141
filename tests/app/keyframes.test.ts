import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';

const middle = async (page: Page, name: string) => {
  const box = await page.getByTestId(name).boundingBox();
  return box ? box.x + box.width / 2 : NaN;
};

test('all views of a clock are in one place, whenever they came and whatever table they got', async ({
  phone: { page },
  server,
}) => {
  await page.goto(`${server.address}/?gallery=keyframes`);
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const start = await middle(page, 'first');

  await press('Start');
  await expect.poll(() => middle(page, 'first')).toBeGreaterThan(start + 20);
  await press('Join');
  await press('Stop');
  const stopped = await middle(page, 'first');
  expect(stopped).toBeLessThan(start + 290);
  expect(await middle(page, 'late')).toBeCloseTo(stopped, 1);

  await press('End');
  expect(await middle(page, 'first')).toBeCloseTo(start + 300, 0);
  // This table goes on beyond the end: a third of its way is done there.
  await press('Swap');
  expect(await middle(page, 'late')).toBeCloseTo(start + 100, 0);

  await press('Start');
  expect(await middle(page, 'first')).toBeCloseTo(start, 0);
});
