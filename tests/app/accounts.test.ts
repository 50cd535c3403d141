import type { Page, Route } from '@playwright/test';
import { AuthClient } from '#/authClient';
import { PASSWORD, type TestServer } from '../server';
import { expect, test } from './fixtures';
import { nextChoice } from './screens';

const act = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/** The gallery shows the app in a part of the page, where the tab bar misses touches: a key chooses the tab. */
async function seesOwnPage(page: Page, handle: string) {
  const name = page.getByTestId('the accounts of this phone').getByText(handle, { exact: true });
  // The first press may still meet the app of the account before.
  await expect(async () => {
    await page.getByRole('tab', { name: 'Profile' }).press('Enter');
    await expect(name).toBeVisible({ timeout: 1000 });
  }).toPass();
}

/** Signs further people in as they would do it themselves. */
async function openWith(page: Page, server: TestServer, ...others: string[]) {
  await page.goto(`${server.address}/?gallery=intro`);
  for (const name of others) {
    await server.newAccount(name);
    await act(page, 'Add an account');
    await page.getByLabel('Username or email').fill(name.toLowerCase());
    await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
    await act(page, 'Log in');
    await expect(page.getByRole('button', { name: `Switch to @${name.toLowerCase()}` })).toBeVisible();
  }
}

test('three accounts on one phone: ten quick switches, then one log-out after the other', async ({
  signedIn,
  server,
}) => {
  const { page } = await signedIn('Ida');
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(error.message));
  await openWith(page, server, 'Jonas', 'Karla');
  await seesOwnPage(page, '@karla');

  const order = ['ida', 'jonas', 'karla', 'jonas', 'ida', 'karla', 'ida', 'jonas', 'karla', 'ida'];
  for (const name of order) {
    await act(page, `Switch to @${name}`);
    await nextChoice(page);
  }
  await seesOwnPage(page, '@ida');
  await page.reload();
  await seesOwnPage(page, '@ida');

  for (const next of ['@karla', '@jonas']) {
    await act(page, 'Log out');
    await seesOwnPage(page, next);
    await nextChoice(page);
  }
  await act(page, 'Log out');
  await expect(page.getByRole('button', { name: 'I already have an account' })).toBeVisible();
  expect(faults).toEqual([]);
});

test('an account that was logged out elsewhere gives way to the one before, and offers to log in again', async ({
  signedIn,
  server,
}) => {
  const { page, account } = await signedIn('Lotte');
  let feeds = 0;
  page.on('request', (request) => (feeds += Number(request.url().endsWith('/feed'))));
  await openWith(page, server, 'Mads');
  await seesOwnPage(page, '@mads');
  expect(feeds, 'the home feed is asked for once for each of them').toBe(2);
  await new AuthClient(server.address).logout(account.token);
  await act(page, 'Switch to @lotte');
  const alert = page.getByRole('dialog');
  await expect(
    alert.getByText('@lotte was logged out on this phone. Log in to it again to switch.'),
  ).toBeVisible();
  await alert.getByRole('button', { name: 'Log in' }).click();
  await expect(page.getByLabel('Username or email')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByLabel('Username or email')).toBeHidden();
  await expect(page.getByRole('button', { name: 'Switch to @lotte' })).toBeHidden();
  await seesOwnPage(page, '@mads');
});

test('a profile photo that fails after a change of accounts is told of', async ({ signedIn, server }) => {
  const { page } = await signedIn('Nora');
  await openWith(page, server, 'Olaf');
  await seesOwnPage(page, '@olaf');
  await act(page, 'Change profile photo');
  await page.getByRole('dialog').getByRole('radio').first().click();
  const sent = new Promise<Route>((resolve) => void page.route('**/profile/update', resolve));
  await act(page, 'Save');
  const request = await sent;
  // As a tapped notification does it: the sheet lies over the button.
  await page.getByRole('button', { name: 'Switch to @nora', includeHidden: true }).dispatchEvent('click');
  await seesOwnPage(page, '@nora');
  await request.fulfill({ status: 400, json: { error: 'Not today' } });
  await expect(page.getByText("Couldn't save your profile photo")).toBeVisible();
});

test('an account that is deleted after a change to another one leaves that one signed in', async ({
  signedIn,
  server,
}) => {
  const { page } = await signedIn('Petra');
  await openWith(page, server, 'Quirin');
  await seesOwnPage(page, '@quirin');
  await act(page, 'Settings');
  await act(page, 'Delete account');
  await page.getByPlaceholder('Your password').fill(PASSWORD);
  const sent = new Promise<Route>((resolve) => void page.route('**/account/delete', resolve));
  await act(page, 'Delete my account forever');
  const request = await sent;
  await act(page, 'Switch to @petra');
  const settings = page.getByText('petra@example.com', { exact: true });
  await expect(settings).toBeVisible();
  await request.continue();
  await expect(page.getByRole('button', { name: 'Switch to @quirin' })).toHaveCount(0);
  await expect(settings).toBeVisible();
});
