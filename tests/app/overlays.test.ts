import type { Locator, Page } from '@playwright/test';
import sharp from 'sharp';
import { expect, test } from './fixtures';
import { atRest, doubleTap, middleOf } from './touch';

const button = (page: Page | Locator, name: string) =>
  page.getByRole('button', { name, exact: true }).first();

test('a menu opens at the finger or the mouse, and as a sheet from below when no touch asked', async ({
  gallery,
}) => {
  const page = await gallery('sheets');
  const opener = button(page, 'Menu');
  const menu = page.getByRole('dialog');
  await expect(page.getByText('Tab bar: there')).toBeVisible();

  const finger = await middleOf(opener);
  for (const press of ['tap', 'click'] as const) {
    await opener[press]();
    await expect(menu.getByText('Save')).toBeVisible();
    const title = await middleOf(menu.getByText('Post', { exact: true }));
    expect(Math.abs(title.y - finger.y)).toBeLessThan(60);
    await menu.getByText('Save').click();
    await expect(menu).toBeHidden();
    await expect(page.getByText('Tab bar: there')).toBeVisible();
  }

  await opener.focus();
  // A minute later the last touch has nothing to do with what opens.
  await page.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 60_000;
  });
  await page.keyboard.press('Enter');
  expect((await atRest(menu.getByText('Delete'))).y).toBeGreaterThan(700);
});

test('in a wide window a menu opens at the mouse, inside the phone frame', async ({ gallery }) => {
  const page = await gallery('sheets');
  await page.setViewportSize({ width: 1200, height: 844 });
  const finger = await button(page, 'Menu').boundingBox();
  await button(page, 'Menu').click({ position: { x: 20, y: 20 } });
  const row = page.getByRole('dialog').getByRole('button', { name: 'Save' });
  await atRest(row);
  const box = await row.boundingBox();
  expect(Math.abs((box?.x ?? 0) - (finger?.x ?? 0))).toBeLessThan(30);
});

test('the second tap of a double tap presses nothing in the menu that the first one opened', async ({
  gallery,
}) => {
  const page = await gallery('sheets');
  const { x, y } = await middleOf(button(page, 'Menu that takes its owner along'));
  await page.mouse.dblclick(x, y);
  const row = page.getByRole('dialog').getByRole('button', { name: 'Save' });
  await atRest(row);
  await page.mouse.click(x, y);
  await expect(row).toBeHidden();
});

test('the second tap of a double tap presses nothing beneath the menu or question that the first one closed', async ({
  signedIn,
}) => {
  const { page } = await signedIn('Ada');
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  const stays = async (name: string, title: string) => {
    await doubleTap(page, await atRest(button(page.getByRole('dialog'), name)), 300);
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await page.waitForTimeout(500);
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await expect(page.getByRole('heading', { name: title, exact: true })).toBeInViewport();
  };
  await button(page, 'Edit profile').click();
  await page.getByRole('button', { name: /^Gender/ }).tap();
  await stays('Prefer not to say', 'Edit profile');
  await button(page, 'Back').click();

  // Nor does it when the first one closed a sheet from beside it.
  const settings = await middleOf(button(page, 'Settings'));
  for (const busy of [false, true]) {
    await button(page, 'Share profile').click();
    await atRest(button(page.getByRole('dialog'), 'Copy link'));
    await doubleTap(page, settings, 300, { busy });
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await page.waitForTimeout(500);
    await expect(page.getByRole('heading', { name: 'Settings', exact: true })).not.toBeInViewport();
  }

  await button(page, 'Settings').click();
  await button(page, 'Log out').click();
  await stays('Cancel', 'Settings');

  // Or a question.
  const back = await middleOf(button(page, 'Back'));
  await button(page, 'Log out').click();
  await atRest(button(page.getByRole('dialog'), 'Cancel'));
  await doubleTap(page, back, 300);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.waitForTimeout(500);
  await expect(page.getByRole('heading', { name: 'Settings', exact: true })).toBeInViewport();

  // A quick tap somewhere else is meant.
  await button(page, 'Log out').click();
  await doubleTap(page, await atRest(button(page.getByRole('dialog'), 'Cancel')), 300, { next: back });
  await expect(page.getByRole('heading', { name: 'Settings', exact: true })).not.toBeInViewport();
});

test('a sheet closed and taken away at once leaves nothing behind', async ({ gallery }) => {
  const page = await gallery('sheets');
  await button(page, 'Menu that takes its owner along').click();
  await expect(page.getByText('Tab bar: away')).toBeAttached();
  await page.keyboard.press('Escape');
  await expect(page.getByText('Tab bar: there')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('a field in a sheet stands above the keyboard, and the page beneath stays where it is', async ({
  page: phone,
  gallery,
}) => {
  // A browser without a keyboard of its own: the part that is seen shrinks as it would on a phone.
  await phone.addInitScript(() => {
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
  const page = await gallery('sheets');
  const opener = await middleOf(button(page, 'Rename'));
  await button(page, 'Rename').click();
  await expect(page.getByRole('textbox', { name: 'Name' })).toBeFocused();
  await page.evaluate(() => window.dispatchEvent(new Event('keyboard')));
  const save = page.getByRole('button', { name: 'Save name' });
  await expect.poll(async () => (await middleOf(save)).y).toBeLessThan(844 - 300);
  await page.getByRole('button', { name: 'Save name' }).click();
  expect(await middleOf(button(page, 'Rename'))).toEqual(opener);
});

test('a sheet is dragged away, returns from a short drag, and lets go of the finger once it closes', async ({
  gallery,
}) => {
  const page = await gallery('sheets');
  const told = page.getByTestId('told').first();
  const handle = page.getByTestId('sheet-handle');
  const drag = async (distance: number) => {
    const { x, y } = await middleOf(handle);
    await page.mouse.move(x, y);
    await page.mouse.down();
    await page.mouse.move(x, y + distance, { steps: 5 });
    return { x, y };
  };
  const rest = async () => (await atRest(handle)).y;

  /** Without the speed of a throw. */
  const letGo = async () => {
    await page.waitForTimeout(120);
    await page.mouse.up();
  };

  await button(page, 'Comments').click();
  const partial = await rest();
  await drag(60);
  await letGo();
  await expect.poll(rest).toBeCloseTo(partial, 0);
  await drag(-150);
  await letGo();
  await expect.poll(rest).toBeLessThan(partial - 200);

  const { x, y } = await drag(40);
  await page.keyboard.press('Escape');
  await page.mouse.move(x, y - 80, { steps: 4 });
  await page.mouse.up();
  await expect(told).toHaveText('closing closed');

  await button(page, 'Comments').click();
  await rest();
  await drag(400);
  await letGo();
  await expect(told).toHaveText('closing closed closing closed');
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('back closes the newest layer first, by Escape and by the browser', async ({ gallery }) => {
  const page = await gallery('overlays');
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
  gallery,
}) => {
  const page = await gallery('alerts');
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
  gallery,
}) => {
  const page = await gallery('alerts');
  await button(page, 'Two buttons').click();
  const alert = page.getByRole('dialog');
  const [cancel, logIn] = await Promise.all([
    middleOf(alert.getByRole('button', { name: 'Cancel' })),
    middleOf(alert.getByRole('button', { name: 'Log in' })),
  ]);
  expect(cancel.x).toBeLessThan(logIn.x);
  await page.keyboard.press('Escape');
  await expect(page.getByText('Pressed: Cancel')).toBeVisible();
  await button(page, 'Three buttons').click();
  await alert.getByRole('button', { name: 'Discard' }).click();
  await expect(page.getByText('Pressed: Discard')).toBeVisible();
  await expect(alert).toBeHidden();
});

test('a toast shows above an open page, and the next one takes its place', async ({ gallery }) => {
  const page = await gallery('alerts');
  await button(page, 'Warning').click();
  await expect(page.getByText('Video is too long')).toBeVisible();
  await button(page, 'Toast').click();
  await expect(page.getByText('Video is too long')).toBeHidden();
  await expect(page.getByText('Removed from this playlist')).toBeVisible();
  await expect(page.getByText('Removed from this playlist')).toBeHidden();

  await gallery('overlays');
  await button(page, 'Page').click();
  const toast = page.getByText('Above the page');
  const redness = async () => {
    const clip = (await toast.boundingBox()) ?? undefined;
    return (await sharp(await page.screenshot({ clip })).stats()).dominant.r;
  };
  await expect(async () => {
    // On a busy machine one may be gone before its picture is taken.
    await page.getByRole('dialog').getByRole('button', { name: 'Toast' }).click();
    await expect(toast).toBeVisible();
    await expect.poll(redness, { timeout: 2000 }).toBeLessThan(60);
  }).toPass();
});

test('pages slide in over each other, keep their fields when asked to, and pass back on without a way back', async ({
  gallery,
}) => {
  const page = await gallery('panels');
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
