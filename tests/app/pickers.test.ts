import type { Page } from '@playwright/test';
import { join } from 'node:path';
import { expect, test } from './fixtures';
import { atRest, pinch } from './touch';

const PHOTO = join(__dirname, 'media', 'photo.jpg');

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const crop = async (page: Page) => JSON.parse((await page.getByTestId('crop').textContent())!);

test('an avatar is picked, dragged, pinched and turned under the circle', async ({ gallery }) => {
  const page = await gallery('cropper');
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Pick a photo').click();
  await (await chooser).setFiles(PHOTO);
  await expect(page.getByRole('heading', { name: 'Move and scale' })).toBeVisible();

  await atRest(button(page, 'Done'));
  await page.mouse.move(200, 400);
  await page.mouse.down();
  await page.mouse.move(20, 400, { steps: 5 });
  await page.mouse.up();
  await button(page, 'Done').click();
  await expect(page.getByText('framed', { exact: true })).toBeVisible();
  // 320 x 240: a square at the right edge.
  expect(await crop(page)).toEqual({ x: 0.25, y: 0, w: 0.75, h: 1 });

  await button(page, 'Frame the photo').click();
  await expect(page.getByRole('heading', { name: 'Move and scale' })).toBeVisible();
  await atRest(button(page, 'Done'));
  await pinch(page, { x: 195, y: 400 }, 90, 180);
  await button(page, 'Rotate').click();
  await button(page, 'Done').click();
  await expect.poll(async () => (await crop(page)).rot).toBeCloseTo(90);
  // Fingers about twice as far apart: about half of the photo's width.
  const { w } = await crop(page);
  expect(w).toBeGreaterThan(0.45);
  expect(w).toBeLessThan(0.6);
});

test('a photo is moved and scaled by keys', async ({ gallery }) => {
  const page = await gallery('cropper');
  await button(page, 'Frame the photo').press('Enter');
  const photo = page.getByRole('group', { name: 'Photo' });
  for (let times = 0; times < 8; times += 1) await photo.press('+');
  for (let times = 0; times < 60; times += 1) await photo.press('ArrowLeft');
  await button(page, 'Done').press('Enter');
  await expect(page.getByText('framed', { exact: true })).toBeVisible();
  const { x, w } = await crop(page);
  // At the photo's right edge, and about half of what shows at first.
  expect(x + w).toBeCloseTo(1);
  expect(w).toBeLessThan(0.5);
});

test('backing out of the picker or the cropper leaves everything as it was', async ({ gallery }) => {
  const page = await gallery('cropper');
  const cancelled = page.getByText('cancelled');
  for (const leave of [() => button(page, 'Cancel').click(), () => page.keyboard.press('Escape')]) {
    await button(page, 'Frame the photo').click();
    await expect(page.getByRole('heading', { name: 'Move and scale' })).toBeVisible();
    await leave();
    await expect(cancelled).toBeVisible();
    await expect(page.getByRole('heading', { name: 'Move and scale' })).toBeHidden();
  }
  expect(await crop(page)).toBeNull();
});
