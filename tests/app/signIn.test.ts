import type { Page, Route } from '@playwright/test';
import { AuthClient } from '#/authClient';
import { totp } from '../../server/auth/proofs';
import { PASSWORD } from '../server';
import { expect, test } from './fixtures';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const fill = (page: Page, label: string, text: string) => page.getByLabel(label, { exact: true }).fill(text);
const wrong = (code: string) => (code === '000000' ? '000001' : '000000');

async function logIn(page: Page, name: string, password = PASSWORD) {
  await press(page, 'I already have an account');
  await fill(page, 'Username or email', name);
  await page.getByLabel('Username or email').press('Enter');
  await page.keyboard.type(password);
  await page.keyboard.press('Enter');
}

/** The tab bar still moves in when somebody has just signed in; the keyboard reaches it all the same. */
async function isIn(page: Page, handle: string) {
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await expect(page.getByText(handle, { exact: true })).toBeVisible();
}

/** Errors come one at a time, in the app's alert. */
async function isTold(page: Page, text: string | RegExp) {
  const alert = page.getByRole('dialog');
  await expect(alert.getByText('Hold on')).toBeVisible();
  await expect(alert.getByText(text)).toBeVisible();
  await alert.getByRole('button', { name: 'OK' }).click();
  await expect(alert).toBeHidden();
}

test('a log-in asks for the code that was mailed, and says once when it is wrong', async ({
  phone,
  server,
}) => {
  const { page } = phone;
  const client = new AuthClient(server.address);
  const { token } = await server.newAccount('Mia');
  await client.twofaEmailSetup(token, 'mia@example.com');
  await client.twofaEmailEnable(token, server.codeFor('mia@example.com'), 'mia@example.com');

  await logIn(page, 'mia');
  await expect(page.getByText('Enter the 6-digit code we emailed to m•••@example.com.')).toBeVisible();
  const code = server.codeFor('mia@example.com');
  await fill(page, '6-digit code', wrong(code));
  await isTold(page, /isn't right/);
  await expect(page.getByLabel('6-digit code')).toHaveValue(wrong(code));
  await press(page, 'Back');
  await expect(page.getByLabel('Username or email')).toHaveValue('mia');
  await expect(page.getByRole('dialog')).toBeHidden();

  await press(page, 'Log in');
  await expect(page.getByLabel('6-digit code')).toBeVisible();
  await fill(page, '6-digit code', server.codeFor('mia@example.com'));
  await isIn(page, '@mia');
});

test('who logs in again to the account in use leaves no page of the ended session behind', async ({
  signedIn,
}) => {
  const { page, account } = await signedIn('Ida');
  await isIn(page, '@ida');
  await page.getByRole('button', { name: 'Edit profile' }).evaluate((button) => (button.id = 'before'));
  await page.getByRole('tab', { name: 'Home' }).press('Enter');
  await page.getByRole('tab', { name: 'Messages' }).press('Enter');
  await press(page, 'Switch account, ida');
  await page.getByText('Log into another account').click();
  await fill(page, 'Username or email', account.user.username);
  await page.getByLabel('Username or email').press('Enter');
  await page.keyboard.type(PASSWORD);
  await page.keyboard.press('Enter');
  await expect(page.getByLabel('Username or email')).toBeHidden();
  // A hidden tab is never drawn again: it would go on asking for the old session.
  await expect(page.locator('#before')).toHaveCount(0);
  await isIn(page, '@ida');
});

test('with several methods the phone asks which one, and back leads to the choice', async ({
  phone,
  server,
}) => {
  const { page } = phone;
  const client = new AuthClient(server.address);
  const { token, user } = await server.newAccount('Nils');
  await client.twofaEmailSetup(token, 'nils@example.com');
  await client.twofaEmailEnable(token, server.codeFor('nils@example.com'), 'nils@example.com');
  const { phone: number } = await client.twofaSmsSetup(token, '9123400011');
  await client.twofaSmsEnable(token, number, server.codeFor(number));
  const secret = Buffer.from('12345678901234567890');
  server.app.db.run('UPDATE accounts SET totp_secret = ? WHERE id = ?', secret, user.user_id);

  await logIn(page, 'nils');
  await press(page, 'Use my email code');
  await expect(page.getByText('we emailed to n•••@example.com.')).toBeVisible();
  // Who goes back while the code is checked isn't signed in.
  let answer = () => {};
  const held = new Promise<void>((resolve) => (answer = resolve));
  await page.route(`${server.address}/auth/login/2fa`, async (route) => {
    const response = await route.fetch();
    await held;
    await route.fulfill({ response });
  });
  const checked = page.waitForRequest(/login\/2fa$/);
  await fill(page, '6-digit code', server.codeFor('nils@example.com'));
  await checked;
  await press(page, 'Back');
  const signedOut = page.waitForResponse(/auth\/logout$/);
  answer();
  await signedOut;
  await press(page, 'Log in');
  await press(page, 'Use my email code');
  await fill(page, '6-digit code', '12345');
  await press(page, 'Back');
  await press(page, 'Use the text-message code');
  await expect(page.getByLabel('6-digit code')).toHaveValue('');
  await expect(page.getByText('we texted to ••••••0011.')).toBeVisible();
  const sent = () => server.app.outbox.letters(number).length;
  await expect.poll(sent).toBe(2);
  await press(page, 'Resend code');
  await expect.poll(sent).toBe(3);
  await press(page, 'Back');
  await press(page, 'Use my authenticator app');
  await expect(page.getByText('from your authenticator app.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Resend code' })).toBeHidden();
  await fill(page, '6-digit code', totp(secret, Math.floor(Date.now() / 30_000)));
  await isIn(page, '@nils');
});

test('a forgotten password is replaced with a pasted code', async ({ phone, server }) => {
  const { page } = phone;
  await server.newAccount('Olga');
  // The second tap must not press what the first one brought up.
  await page.getByRole('button', { name: 'I already have an account' }).dblclick();
  await press(page, 'Forgot password?');
  await fill(page, 'Phone number or email', ' olga@example.com ');
  await press(page, 'Send code');
  await expect(page.getByText('a code is on its way to olga@example.com.')).toBeVisible();
  const code = server.codeFor('olga@example.com');
  // The keyboard's own key is pressed while the sixth digit has sent the code already.
  const pressEnter = async (route: Route) => {
    await page.getByLabel('6-digit code').press('Enter');
    await route.continue();
  };
  await page.route(`${server.address}/auth/forgot/verify`, pressEnter, { times: 1 });
  await fill(page, '6-digit code', `${code.slice(0, 3)} - ${code.slice(3)}`);
  await fill(page, 'New password', 'another-stone-43');
  await press(page, 'Save new password');
  await expect(page.getByText('Enter your username and password.')).toBeVisible();
  await press(page, 'Back');
  await logIn(page, 'olga', 'another-stone-43');
  await isIn(page, '@olga');
});

test('on a small phone every step can be finished above the keyboard', async ({ phone }) => {
  const { page } = phone;
  await page.setViewportSize({ width: 360, height: 340 });
  await press(page, 'Create account');
  await fill(page, 'Full name', 'Pia');
  await press(page, 'Next');
  await expect(page.getByRole('heading', { name: 'Create a username' })).toBeFocused();
  await fill(page, 'username', 'pia.small');
  await press(page, 'Next');
  await fill(page, 'Day', '31');
  await fill(page, 'Month', '2');
  await fill(page, 'Year', '1999');
  // Asked twice, it says so twice.
  for (let tries = 0; tries < 2; tries += 1) {
    await page.getByLabel('Year').press('Enter');
    await isTold(page, "That's not a real date.");
  }
  await fill(page, 'Month', '3');
  const next = page.getByRole('button', { name: 'Next', exact: true });
  await expect(page.getByText(/years old/)).toBeVisible();
  await page.mouse.move(180, 200);
  // Where the "OK" of a question was, nothing is pressed or scrolled for a moment.
  await expect(async () => {
    await page.mouse.wheel(0, 500);
    await expect(next).toBeInViewport({ ratio: 1, timeout: 500 });
  }).toPass();
});

test('a name of letters that nobody sees leads nowhere', async ({ phone }) => {
  const { page } = phone;
  await press(page, 'Create account');
  const next = page.getByRole('button', { name: 'Next', exact: true });
  for (const [name, isTaken] of [
    ['\u3164\u3164', false],
    ['Pia', true],
  ] as const) {
    await fill(page, 'Full name', name);
    await expect(next).toBeEnabled({ enabled: isTaken });
  }
});

test('who corrects the address while a code is being sent stays at it', async ({ phone, server }) => {
  const { page } = phone;
  await press(page, 'I already have an account');
  await press(page, 'Forgot password?');
  await fill(page, 'Phone number or email', 'quin@example.com');
  let answer = () => {};
  const held = new Promise<void>((resolve) => (answer = resolve));
  await page.route(`${server.address}/auth/forgot/start`, async (route) => {
    await held;
    await route.continue();
  });
  await press(page, 'Send code');
  await fill(page, 'Phone number or email', 'quinn@example.com');
  const replied = page.waitForResponse(/forgot\/start/);
  answer();
  await replied;
  await expect(page.getByRole('button', { name: 'Send code' })).toBeEnabled();
  await expect(page.getByLabel('Phone number or email')).toHaveValue('quinn@example.com');
});

test('a wrong code is no news to who has gone back to the address meanwhile', async ({ phone, server }) => {
  const { page } = phone;
  await press(page, 'I already have an account');
  await press(page, 'Forgot password?');
  await fill(page, 'Phone number or email', 'quin@example.com');
  await press(page, 'Send code');
  let answer = () => {};
  const held = new Promise<void>((resolve) => (answer = resolve));
  await page.route(`${server.address}/auth/forgot/verify`, async (route) => {
    await held;
    await route.fulfill({ status: 400, json: { error: 'That code is wrong' } });
  });
  const asked = page.waitForRequest(/forgot\/verify/);
  await page.getByRole('textbox').fill('123456');
  await asked;
  await press(page, 'Back');
  answer();
  await expect(page.getByRole('button', { name: 'Send code' })).toBeEnabled();
  await expect(page.getByText('That code is wrong')).toBeHidden();
});

test('an app without a server asks for one before anything else, and keeps none that does not answer', async ({
  gallery,
  server,
}) => {
  const page = await gallery('auth');
  const welcome = page.getByTestId('welcome without a server');
  await expect(welcome.getByText('Choose your server')).toBeVisible();
  await welcome.getByRole('button', { name: 'Create account' }).click();
  await fill(page, 'Address', '127.0.0.1:1');
  await press(page, 'Connect');
  await expect(page.getByText(/^Nothing answers there/)).toBeVisible();
  await fill(page, 'Address', server.address.replace('http://', ''));
  await page.getByLabel('Address').press('Enter');
  await expect(page.getByLabel('Address')).toBeHidden();
  await expect(welcome.getByText('Change server')).toBeVisible();
});

test('a username is checked again once the connection is back', async ({ phone, server }) => {
  const { page } = phone;
  await press(page, 'Create account');
  await fill(page, 'Full name', 'Rosa');
  await press(page, 'Next');
  const path = `${server.address}/auth/username_available*`;
  await page.route(path, (route) => route.abort());
  const failed = page.waitForEvent('requestfailed');
  await fill(page, 'username', 'rosa.r');
  await failed;
  const next = page.getByRole('button', { name: 'Next', exact: true });
  await expect(next).toBeDisabled();
  await page.unroute(path);
  await expect(next).toBeEnabled();
});
