import { PASSWORD } from '../server';
import { expect, test } from './fixtures';

test('a newcomer signs up with a code, enters the app and is still signed in after a reload', async ({
  phone,
  server,
}) => {
  const { page } = phone;
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const fill = (label: string, text: string) => page.getByLabel(label, { exact: true }).fill(text);

  await press('Create account');
  await fill('Full name', 'Clara Holm');
  await press('Next');
  await fill('username', 'clara.holm');
  await press('Next');
  await fill('Day', '29');
  await fill('Month', '02');
  await fill('Year', '1996');
  await press('Next');
  await press('Use email instead');
  await fill('Email address', 'clara@example.com');
  await press('Send code');
  await expect(page.getByText('Enter the code')).toBeVisible();
  // The sixth digit sends the code.
  await fill('6-digit code', server.codeFor('clara@example.com'));
  await press("I don't have a referral code");
  await fill('Password', PASSWORD);
  await press('Create account');
  await press('Continue without a photo');
  await press('Enter Kivo');

  const profile = page.getByRole('tab', { name: 'Profile' });
  await profile.click({ force: true });
  await expect(page.getByText('@clara.holm')).toBeVisible();
  await page.reload();
  await profile.click({ force: true });
  await expect(page.getByText('@clara.holm')).toBeVisible();
});

test('two people use the same server on phones of their own', async ({ signedIn }) => {
  const [dora, emil] = await Promise.all([signedIn('Dora'), signedIn('Emil')]);
  for (const { page, account } of [dora, emil]) {
    await page.getByRole('tab', { name: 'Profile' }).click({ force: true });
    await expect(page.getByText(`@${account.user.username}`)).toBeVisible();
  }
});
