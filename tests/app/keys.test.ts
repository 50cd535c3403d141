import type { Page } from '@playwright/test';
import { message } from './calls';
import { expect, test } from './fixtures';
import { openChat, openTab } from './screens';

test('one of many is chosen by arrow keys, and Tab comes to all of them once', async ({ signedIn }) => {
  const { page } = await signedIn('Ada');
  const face = (number: number) => page.getByRole('radio', { name: `Face ${number}`, exact: true });
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await page.getByRole('button', { name: 'Change profile photo' }).press('Enter');
  await page.getByRole('button', { name: 'From gallery' }).focus();
  await page.keyboard.press('Tab');
  await expect(face(1)).toBeFocused();
  await expect(face(1)).not.toBeChecked();
  // Six stand in a row.
  for (const [key, number] of [
    ['ArrowRight', 2],
    ['ArrowDown', 8],
    ['ArrowLeft', 7],
    ['ArrowUp', 1],
    ['ArrowDown', 7],
  ] as const) {
    // prettier-ignore
    await page.keyboard.press(key);
    await expect(face(number)).toBeFocused();
    await expect(face(number)).toBeChecked();
    await expect(face(number)).not.toHaveCSS('outline-style', 'none');
  }
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Remove photo' })).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await expect(face(7)).toBeFocused();
});

test('arrow keys move through the profile rings, and only a press puts one on', async ({ signedIn }) => {
  const { page } = await signedIn('Ben');
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await page.getByRole('button', { name: 'Edit profile' }).press('Enter');
  await page.getByRole('button', { name: /^Profile kivo/ }).press('Enter');
  const rings = page.getByRole('radiogroup', { name: 'All kivos' }).getByRole('radio');
  await rings.first().focus();
  await page.keyboard.press('ArrowDown');
  await expect(rings.nth(1)).toBeFocused();
  const toldOf = page.getByText(/to unlock this kivo$/);
  await expect(toldOf).toHaveCount(0);
  await page.keyboard.press('Enter');
  await expect(toldOf).toBeVisible();
});

test('from the top of a page a link leads past all that stands in it, to the tabs', async ({ signedIn }) => {
  const { page } = await signedIn('Cora');
  const link = page.getByRole('button', { name: 'Go to the tabs' });
  await expect(link).toHaveCSS('opacity', '0');
  await page.keyboard.press('Tab');
  await expect(link).toBeFocused();
  await expect(link).toHaveCSS('opacity', '1');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('tab', { name: 'Home' })).toBeFocused();
  await expect(link).toHaveCSS('opacity', '0');
});

test('the menu key opens what a held finger opens: of a chat and of an own feed', async ({ friends }) => {
  const [{ page, account }] = await friends('Ada', 'Ben');
  const { genres } = await account.call('/feeds/genres', {});
  await account.call('/feeds/create', { name: 'Mornings', genres: [genres[0]!.id] });
  await page.reload();
  for (const [tab, held, act] of [
    ['Messages', page.getByRole('button', { name: /^Ben .*·/ }), 'Pin'],
    ['Voices', page.getByRole('tab', { name: 'Mornings' }), 'Rename'],
  ] as const) {
    await page.getByRole('tab', { name: tab }).press('Enter');
    await expect(held).toHaveAttribute('aria-haspopup', 'dialog');
    await held.press('Shift+F10');
    await expect(page.getByRole('button', { name: act, exact: true })).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(held).toBeFocused();
  }
});

test('an empty list is loaded again by a button that comes up with the focus', async ({
  signedIn,
  newPerson,
}) => {
  const { page } = await signedIn('Ada');
  await expect(page.getByText(/^No voice notes yet/)).toBeVisible();
  const ben = await newPerson('Ben');
  await ben.call('/posts/create', { caption: 'High tide', topic: '', duration_s: 0, audio_ref: null });
  await page.getByRole('button', { name: 'Go to the tabs' }).focus();
  await page.keyboard.press('Tab');
  const button = page.locator(':focus');
  await expect(button).toHaveAccessibleName('Refresh');
  await expect(button).toHaveCSS('opacity', '1');
  await button.press('Enter');
  await expect(page.getByText('High tide')).toBeVisible();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Refresh' })).toHaveCSS('opacity', '0');
});

test('the focus goes along to the tab that Escape or a button leads to', async ({ signedIn }) => {
  const { page } = await signedIn('Ada');
  const create = page.getByRole('button', { name: 'Create', exact: true });
  const focused = () => page.evaluate(() => document.activeElement?.tagName);
  await page.getByRole('button', { name: 'Kivo', exact: true }).press('Enter');
  await expect(create).toHaveCount(0);
  await expect.poll(focused).toBe('DIV');
  await page.keyboard.press('Escape');
  await expect(create).toBeVisible();
  await expect.poll(focused).toBe('DIV');
  // And on from there.
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Refresh' }).first()).toBeFocused();
});

test('what stood beside a deleted message has the focus next', async ({ friends }) => {
  const [{ page, account }, ben] = await friends('Ada', 'Ben');
  await openChat({ page, account } as typeof ben, ben.account);
  const log = page.getByRole('log', { name: 'Messages' });
  for (const text of ['Apples', 'Pears', 'Plums']) await account.call('/dm/send', message(ben.account, text));
  const focused = page.locator(':focus');
  await log.locator('[tabindex="0"]').filter({ hasText: 'Plums' }).focus();
  for (const [act, next] of [
    ['Unsend', 'Pears'],
    ['Delete for me', 'Apples'],
  ] as const) {
    await page.keyboard.press('Enter');
    await page.getByRole('button', { name: act }).press('Enter');
    await expect(focused).toHaveText(next);
  }
});

test('no frame shows where somebody has written and gone back by touch alone', async ({ friends }) => {
  const [{ page, account }, ben] = await friends('Ada', 'Ben');
  await account.call('/dm/send', message(ben.account, 'Apples'));
  const row = page.getByRole('button', { name: /^Ben .*·/ });
  await openTab(page, 'Messages');
  await row.tap();
  await page.getByRole('textbox', { name: 'Message' }).tap();
  await page.keyboard.type('Pe');
  await page.goBack();
  await expect(row).toBeFocused();
  await expect(row).toHaveCSS('outline-style', 'none');
});

test('after a refused password the field has the focus, wherever Enter was pressed', async ({ phone }) => {
  const { page } = phone;
  await page.getByRole('button', { name: 'I already have an account' }).press('Enter');
  await page.getByPlaceholder('Username or email').fill('nobody');
  await page.keyboard.press('Tab');
  const field = page.getByPlaceholder('Password');
  for (const pressed of [field, page.getByRole('button', { name: 'Log in', exact: true })]) {
    await field.fill('Wrong one 1');
    await pressed.press('Enter');
    await page.getByRole('button', { name: 'OK' }).press('Enter');
    await expect(field).toBeFocused();
  }
});

/** What Tab comes to and no screen reader has a word for. */
const nameless = (page: Page) =>
  page
    .getByRole('dialog')
    .last()
    .locator('[tabindex="0"]:not([aria-label])')
    .evaluateAll((all) => all.filter(({ textContent }) => !textContent).length);

test('Tab comes to nothing without a name where a note is written', async ({ signedIn }) => {
  const { page } = await signedIn('Dora');
  await page.getByRole('tab', { name: 'Messages' }).press('Enter');
  await page.getByRole('button', { name: 'Your note, new' }).first().press('Enter');
  await expect(page.getByRole('heading', { name: 'New note' })).toBeVisible();
  expect(await nameless(page)).toBe(0);
});

test.describe('in the reel', () => {
  test.use({ world: 'sample' });

  test('keys act on the voice on show, and Space holds it', async ({ signedIn }) => {
    const { page } = await signedIn('Vera Ear');
    await page.getByRole('tab', { name: 'Voices' }).press('Enter');
    const voice = (at: number) => page.getByTestId('voice').nth(at);
    const like = (at: number) => voice(at).getByRole('button', { name: /^(Like|Unlike), / });
    await like(0).focus();
    await page.keyboard.press('ArrowDown');
    await expect(like(1)).toBeFocused();
    await page.keyboard.press('Enter');
    await expect(like(1)).toHaveAccessibleName(/^Unlike/);
    await expect(like(0)).toHaveAccessibleName(/^Like/);
    await page.keyboard.press('Tab');
    await expect(voice(1).getByRole('button', { name: /^Comments/ })).toBeFocused();
    await expect(voice(1)).toBeInViewport({ ratio: 0.9 });

    const held = page.getByText('Paused — press Space to continue');
    await voice(1).getByRole('slider', { name: 'Waveform' }).press('Space');
    await expect(held).toBeVisible();
    await page.keyboard.press('Space');
    await expect(held).toHaveCount(0);
    await expect(voice(1)).toBeInViewport({ ratio: 0.9 });
    // The next voice plays, and so does this one later.
    await page.keyboard.press('Space');
    await expect(held).toBeVisible();
    await page.keyboard.press('ArrowDown');
    await expect(held).toHaveCount(0);
  });
});
