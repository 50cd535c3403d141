import { AuthClient } from '#/authClient';
import { PASSWORD } from '../server';
import { expect, test } from './fixtures';
import { seesOwnPage } from './ownPage';

test('without a server the app of the signed-in person still stands', async ({ signedIn }) => {
  const { page, context } = await signedIn('Frida');
  await seesOwnPage(page, '@frida');
  await context.route('**', (route) =>
    ['fetch', 'xhr'].includes(route.request().resourceType()) ? route.abort() : route.continue(),
  );
  await page.reload();
  await seesOwnPage(page, '@frida');
  // Nothing changes either when the app looks for the server again, in vain.
  await page.waitForEvent('requestfailed');
  await page.waitForEvent('requestfailed');
  await expect(page.getByText('@frida')).toBeVisible();
});

test('a session that was ended on another phone leads to the sign-in pages', async ({ signedIn, server }) => {
  const { page, account } = await signedIn('Gustav');
  await expect(page.getByRole('tab', { name: 'Profile' })).toBeVisible();
  await new AuthClient(server.address).logout(account.token);
  await page.reload();
  await expect(page.getByRole('button', { name: 'I already have an account' })).toBeVisible();
});

test('a browser that stores nothing still lets people in', async ({ phone, server }) => {
  await server.newAccount('Hanna');
  const { page } = phone;
  await page.addInitScript(() => {
    const fail = () => {
      throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
    };
    Object.assign(Storage.prototype, { getItem: fail, setItem: fail, removeItem: fail });
    Object.defineProperty(window, 'indexedDB', { get: fail });
  });
  await page.reload();
  await page.getByRole('button', { name: 'I already have an account' }).click();
  await page.getByLabel('Username or email').fill('hanna');
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await seesOwnPage(page, '@hanna');
});

test('the logo covers the app until it can be used, then makes way', async ({ phone }) => {
  const { page } = phone;
  await page.reload({ waitUntil: 'commit' });
  await expect(page.getByTestId('intro')).toBeVisible();
  await expect(page.getByTestId('intro')).toBeHidden();
  await expect(page.getByRole('button', { name: 'Create account' })).toBeVisible();
});

test('the first buttons take touches where they come to rest, also while they drop in', async ({ phone }) => {
  const { page } = phone;
  const button = page.getByRole('button', { name: 'I already have an account' });
  await page.reload({ waitUntil: 'commit' });
  await button.waitFor({ state: 'attached' });
  const early = await button.boundingBox();
  const opacity = () =>
    button.getByText('I already').evaluate((text) => {
      let whole = 1;
      for (let at: Element | null = text; at; at = at.parentElement) whole *= +getComputedStyle(at).opacity;
      return whole;
    });
  await expect.poll(opacity).toBe(1);
  expect(await button.boundingBox()).toEqual(early);
});
