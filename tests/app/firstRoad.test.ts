import { PASSWORD } from '../server';
import { expect, test } from './fixtures';

test('a newcomer signs up with a code, stays signed in after a reload, and signs out', async ({
  phone,
  server,
}) => {
  const { page } = phone;
  await page.getByRole('button', { name: 'Create an account' }).click();
  await page.getByLabel('E-mail').fill('clara@example.com');
  await page.getByRole('button', { name: 'Send code' }).click();
  await expect(page.getByLabel('Code')).toBeVisible();
  await page.getByLabel('Code').fill(server.codeFor('clara@example.com'));
  await page.getByRole('button', { name: 'Check code' }).click();
  await page.getByLabel('Name', { exact: true }).fill('Clara Holm');
  await page.getByLabel('Username').fill('clara.holm');
  await page.getByLabel('Password').fill(PASSWORD);
  await page.getByLabel('Birthday (YYYY-MM-DD)').fill('1996-02-29');
  await page.getByRole('button', { name: 'Create account' }).click();
  await expect(page.getByText('Clara Holm')).toBeVisible();

  await page.reload();
  await expect(page.getByText('@clara.holm')).toBeVisible();
  await page.getByRole('button', { name: 'Log out' }).click();
  await expect(page.getByRole('button', { name: 'Log in' })).toBeVisible();
});

test('two people use the same server on phones of their own', async ({ signedIn }) => {
  const [dora, emil] = await Promise.all([signedIn('Dora'), signedIn('Emil')]);
  await expect(dora.page.getByText('@dora')).toBeVisible();
  await expect(emil.page.getByText('@emil')).toBeVisible();
});
