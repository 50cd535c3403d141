import { PASSWORD } from '../server';
import { expect, test } from './fixtures';
import { seesOwnPage } from './ownPage';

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
  await expect(page.getByText('Got a referral code?')).toBeVisible();
  // A look back asks for no new code.
  await press('Back');
  await press('Verify');
  await press("I don't have a referral code");
  await fill('Password', PASSWORD);
  await press('Create account');
  await press('Continue without a photo');
  let feeds = 0;
  page.on('request', (request) => (feeds += Number(request.url().endsWith('/feed'))));
  await press('Enter Kivo');

  await seesOwnPage(page, '@clara.holm');
  expect(feeds, 'the home feed is asked for once, not again for a shell built anew').toBe(1);
  await page.reload();
  await seesOwnPage(page, '@clara.holm');
});

test('two people use the same server on phones of their own', async ({ signedIn }) => {
  const [dora, emil] = await Promise.all([signedIn('Dora'), signedIn('Emil')]);
  await seesOwnPage(dora.page, '@dora');
  await seesOwnPage(emil.page, '@emil');
});
