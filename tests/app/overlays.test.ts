import type { Locator, Page } from '@playwright/test';
import sharp from 'sharp';
import { expect, test as base } from './fixtures';

/** A page of the widget gallery. It shows everything in the light theme first, then in the dark one. */
const test = base.extend<{ open(name: string): Promise<Page> }>({
  open: async ({ phone, server }, use) => {
    await use(async (name) => {
      await phone.page.goto(`${server.address}/?gallery=${name}`);
      return phone.page;
    });
  },
});

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first();

async function middle(target: Locator): Promise<{ x: number; y: number }> {
  const box = await target.boundingBox();
  if (!box) throw new Error('it is not on the page');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

test('a menu opens at the finger or the mouse, and as a sheet from below when no touch asked', async ({
  open,
}) => {
  const page = await open('sheets');
  const opener = button(page, 'Menu');
  const menu = page.getByRole('dialog');
  await expect(page.getByText('Tab bar: there')).toBeVisible();

  const finger = await middle(opener);
  for (const press of ['tap', 'click'] as const) {
    await opener[press]();
    await expect(menu.getByText('Save')).toBeVisible();
    const title = await middle(menu.getByText('Post', { exact: true }));
    expect(Math.abs(title.y - finger.y)).toBeLessThan(60);
    await menu.getByText('Save').click();
    await expect(menu).toBeHidden();
    await expect(page.getByText('Tab bar: there')).toBeVisible();
  }

  await opener.focus();
  await page.waitForTimeout(2600);
  await page.keyboard.press('Enter');
  const last = await menu.getByText('Delete').boundingBox();
  expect(last?.y).toBeGreaterThan(700);
});

test('in a wide window a menu opens at the mouse, inside the phone frame', async ({ open }) => {
  const page = await open('sheets');
  await page.setViewportSize({ width: 1200, height: 844 });
  const finger = await button(page, 'Menu').boundingBox();
  await button(page, 'Menu').click({ position: { x: 20, y: 20 } });
  const row = page.getByRole('dialog').getByRole('button', { name: 'Save' });
  await expect(row).toBeVisible();
  await page.waitForTimeout(400);
  const box = await row.boundingBox();
  expect(Math.abs((box?.x ?? 0) - (finger?.x ?? 0))).toBeLessThan(30);
});

test('the second tap of a double tap presses nothing in the menu that the first one opened', async ({
  open,
}) => {
  const page = await open('sheets');
  const { x, y } = await middle(button(page, 'Menu that takes its owner along'));
  await page.mouse.dblclick(x, y);
  await page.waitForTimeout(400);
  const row = page.getByRole('dialog').getByRole('button', { name: 'Save' });
  await expect(row).toBeVisible();
  await page.mouse.click(x, y);
  await expect(row).toBeHidden();
});

test('a sheet closed and taken away at once leaves nothing behind', async ({ open }) => {
  const page = await open('sheets');
  await button(page, 'Menu that takes its owner along').click();
  await expect(page.getByText('Tab bar: away')).toBeAttached();
  await page.keyboard.press('Escape');
  await expect(page.getByText('Tab bar: there')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('a field in a sheet stands above the keyboard, and the page beneath stays where it is', async ({
  phone,
  open,
}) => {
  // A browser without a keyboard of its own: the part that is seen shrinks as it would on a phone.
  await phone.context.addInitScript(() => {
    const seen = Object.assign(new EventTarget(), {
      scale: 1,
      offsetTop: 0,
      width: innerWidth,
      height: innerHeight,
    });
    Object.defineProperty(window, 'visualViewport', { value: seen });
    window.addEventListener('keyboard', () => {
      seen.height = innerHeight - 300;
      seen.dispatchEvent(new Event('resize'));
    });
  });
  const page = await open('sheets');
  const opener = await middle(button(page, 'Rename'));
  await button(page, 'Rename').click();
  await expect(page.getByLabel('Name')).toBeFocused();
  await page.evaluate(() => window.dispatchEvent(new Event('keyboard')));
  await page.waitForTimeout(400);
  expect((await middle(page.getByRole('button', { name: 'Save name' }))).y).toBeLessThan(844 - 300);
  await page.getByRole('button', { name: 'Save name' }).click();
  expect(await middle(button(page, 'Rename'))).toEqual(opener);
});

test('a sheet is dragged away, returns from a short drag, and lets go of the finger once it closes', async ({
  open,
}) => {
  const page = await open('sheets');
  const told = page.getByTestId('told').first();
  const handle = page.getByTestId('sheet-handle');
  const drag = async (distance: number) => {
    const { x, y } = await middle(handle);
    await page.mouse.move(x, y);
    await page.mouse.down();
    await page.mouse.move(x, y + distance, { steps: 5 });
    return { x, y };
  };
  const rest = () => page.waitForTimeout(450);

  await button(page, 'Comments').click();
  await rest();
  const partial = (await middle(handle)).y;
  await drag(60);
  await page.waitForTimeout(120);
  await page.mouse.up();
  await rest();
  expect((await middle(handle)).y).toBeCloseTo(partial, 0);
  await drag(-150);
  await page.waitForTimeout(120);
  await page.mouse.up();
  await rest();
  expect((await middle(handle)).y).toBeLessThan(partial - 200);

  const { x, y } = await drag(40);
  await page.keyboard.press('Escape');
  await page.mouse.move(x, y - 80, { steps: 4 });
  await page.mouse.up();
  await expect(told).toHaveText('closing closed');

  await button(page, 'Comments').click();
  await rest();
  await drag(400);
  await page.waitForTimeout(120);
  await page.mouse.up();
  await expect(told).toHaveText('closing closed closing closed');
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('back closes the newest layer first, by Escape and by the browser', async ({ open }) => {
  const page = await open('overlays');
  await button(page, 'Page').click();
  await button(page, 'Page above it').click();
  await expect(page.getByText('The upper page')).toBeVisible();
  await page.goBack();
  await expect(page.getByText('The upper page')).toBeHidden();
  await button(page, 'Delete').click();
  await expect(page.getByText('Delete this post?')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByText('Delete this post?')).toBeHidden();
  await expect(page.getByText('A page over the app')).toBeVisible();
  await page.goBack();
  await expect(page.getByText('A page over the app')).toBeHidden();
  await expect(button(page, 'Page')).toBeVisible();
});

test('keys reach only what is in front, and a long question leaves its buttons in the window', async ({
  open,
}) => {
  const page = await open('alerts');
  const alert = page.getByRole('dialog');
  await button(page, 'Two buttons').click();
  await expect(alert).toBeVisible();
  await expect(alert).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(alert.getByRole('button', { name: 'Cancel' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByText('Pressed: Cancel')).toBeVisible();
  await expect(button(page, 'Two buttons')).toBeFocused();

  await page.setViewportSize({ width: 360, height: 640 });
  await button(page, 'Long notice').click();
  await expect(alert.getByRole('button', { name: 'OK' })).toBeInViewport({ ratio: 1 });
});

test('an alert presses "cancel" for back, nothing for a pair without it, and gives way to the next', async ({
  open,
}) => {
  const page = await open('alerts');
  await button(page, 'Two buttons').click();
  const alert = page.getByRole('dialog');
  const [cancel, logIn] = await Promise.all([
    middle(alert.getByRole('button', { name: 'Cancel' })),
    middle(alert.getByRole('button', { name: 'Log in' })),
  ]);
  expect(cancel.x).toBeLessThan(logIn.x);
  await page.keyboard.press('Escape');
  await expect(page.getByText('Pressed: Cancel')).toBeVisible();
  await button(page, 'Three buttons').click();
  await alert.getByRole('button', { name: 'Discard' }).click();
  await expect(page.getByText('Pressed: Discard')).toBeVisible();
  await expect(alert).toBeHidden();
});

test('a toast shows above an open page, and the next one takes its place', async ({ open }) => {
  const page = await open('alerts');
  await button(page, 'Warning').click();
  await expect(page.getByText('Video is too long')).toBeVisible();
  await button(page, 'Toast').click();
  await expect(page.getByText('Video is too long')).toBeHidden();
  await expect(page.getByText('Removed from this playlist')).toBeVisible();
  await expect(page.getByText('Removed from this playlist')).toBeHidden();

  await open('overlays');
  await button(page, 'Page').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Toast' }).click();
  const box = await page.getByText('Above the page').boundingBox();
  await page.waitForTimeout(300);
  const seen = await sharp(await page.screenshot({ clip: box ?? undefined })).stats();
  expect(seen.dominant.r).toBeLessThan(60);
});

test('pages slide in over each other, keep their fields when asked to, and pass back on without a way back', async ({
  open,
}) => {
  const page = await open('panels');
  await button(page, 'Settings').click();
  await button(page, 'Security').click();
  await page.getByLabel('Kept').fill('a note');
  await page.goBack();
  await expect(page.getByText('A page that slides in softly')).toBeVisible();
  await button(page, 'Security').click();
  await expect(page.getByLabel('Kept')).toHaveValue('a note');
  await page.goBack();
  await button(page, 'Without a way back').click();
  await expect(page.getByText('The last page')).toBeVisible();
  await page.goBack();
  await expect(page.getByText('The last page')).toBeHidden();
  await button(page, 'Settings').click();
});
