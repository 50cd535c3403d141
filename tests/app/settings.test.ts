import type { Page, Route } from '@playwright/test';
import type { SessionReply } from '#/contract/auth';
import { PASSWORD } from '../server';
import { callsOf } from './calls';
import { expect, test } from './fixtures';
import { atRest, doubleTap } from './touch';

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: typeof name === 'string' }).click();

async function openSettings(page: Page) {
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await press(page, 'Settings');
  await expect(page.getByPlaceholder('Search settings')).toBeVisible();
}

test('scroll bars have the colours of the app’s theme where the computer has others', async ({
  signedIn,
}) => {
  const { page } = await signedIn('Nora');
  await openSettings(page);
  for (const [computer, theme] of [
    ['light', 'Dark'],
    ['dark', 'Light'],
  ] as const) {
    await page.emulateMedia({ colorScheme: computer });
    await page.getByRole('radio', { name: theme }).click();
    await expect(page.getByRole('radiogroup', { name: 'Theme' })).toHaveCSS(
      'color-scheme',
      theme.toLowerCase(),
    );
  }
});

test('a second step at log-in is switched on and off by codes, and the new password holds', async ({
  signedIn,
  server,
}) => {
  const { page, account } = await signedIn('Nora');
  const email = 'nora@example.com';
  await openSettings(page);
  const twoFactor = page.getByRole('button', { name: /^Two-factor authentication/ });
  await expect(twoFactor).toContainText('Off');

  await twoFactor.click();
  for (const [begin, code, end, note] of [
    ['Send code', 'Turn on', 'On — tap to manage', 'Email two-factor is on.'],
    [null, 'Turn off', 'Get a one-time code by email each time you log in', 'Email two-factor is off.'],
  ] as const) {
    const sent = server.app.outbox.letters(email).length;
    await press(page, /^Email verification/);
    if (begin) await press(page, begin);
    await expect.poll(() => server.app.outbox.letters(email).length).toBeGreaterThan(sent);
    await page.getByPlaceholder('123456').fill(server.codeFor(email));
    await (begin ? press(page, code) : page.keyboard.press('Enter'));
    await expect(page.getByText(note)).toBeVisible();
    await expect(page.getByRole('button', { name: /^Email verification/ })).toContainText(end);
  }
  await page.keyboard.press('Escape');

  await press(page, 'Password');
  await press(page, 'Send code');
  const code = page.getByPlaceholder('6-digit code');
  // The code is sent by then; the one before is still in the outbox.
  await expect(code).toBeVisible();
  const again = new Promise<Route>((resolve) => void page.route('**/auth/forgot/start', resolve));
  await press(page, 'Resend code');
  const resent = await again;
  await code.fill(server.codeFor(email));
  await code.press('Enter');
  await expect(page.getByText('Choose a new password')).toBeVisible();
  // The answer to what was asked before leads nowhere back.
  const answered = page.waitForResponse('**/auth/forgot/start');
  await resent.fulfill({ json: { ok: true } });
  await answered;
  await page.getByPlaceholder('New password', { exact: true }).fill('mountain-lake-7');
  await page.getByPlaceholder('New password again').fill('mountain-lake-8');
  await press(page, 'Save new password');
  const alert = page.getByRole('dialog');
  await expect(alert.getByText("The two passwords don't match")).toBeVisible();
  await alert.getByRole('button').click();
  await page.getByPlaceholder('New password again').fill('mountain-lake-7');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Password changed')).toBeVisible();
  const login = { identifier: account.user.username, password: 'mountain-lake-7' };
  expect(await account.call('/auth/login', login)).toHaveProperty('token');
});

test('an account moves to another address by the keys alone, once it has shown that it has the old one', async ({
  signedIn,
  server,
}) => {
  const { page, account } = await signedIn('Rosa');
  const enter = async (field: string, text: string) => {
    await page.getByPlaceholder(field).fill(text);
    await page.keyboard.press('Enter');
  };
  await openSettings(page);
  await press(page, /^Email/);
  await press(page, 'Send code');
  await expect(page.getByText("to confirm it's you.")).toBeVisible();
  await enter('6-digit code', server.codeFor('rosa@example.com'));
  await enter('you@example.com', 'rosa@example.org');
  await expect(page.getByText('We sent a code to')).toBeVisible();
  await enter('6-digit code', server.codeFor('rosa@example.org'));
  await expect(page.getByText('Email updated')).toBeVisible();
  expect(await account.call('/auth/session', {})).toMatchObject({ user: { email: 'rosa@example.org' } });
});

test('what is asked about privacy is what happens, though the setting arrives while it is asked', async ({
  signedIn,
}) => {
  const { page, account } = await signedIn('Ines');
  await account.call('/account/privacy', { private: true });
  let arrive = () => {};
  const held = new Promise<void>((resolve) => (arrive = resolve));
  await page.route('**/profile', (route) => held.then(() => route.continue()));
  await openSettings(page);
  // It lies under the question, where screen readers don't find it.
  const isPrivate = page.getByRole('switch', { name: 'Private account', includeHidden: true });
  await isPrivate.click();
  await expect(page.getByText('Switch to private?')).toBeVisible();
  arrive();
  await expect(isPrivate).toBeChecked();
  const sent = page.waitForRequest('**/account/privacy');
  await press(page, 'Yes, switch');
  expect((await sent).postDataJSON()).toMatchObject({ private: true });
});

test('an address that was added on another phone is the one to confirm first', async ({
  newPerson,
  signIn,
  server,
}) => {
  const account = await newPerson('Nils');
  const setEmail = (email: string | null) =>
    server.app.db.run('UPDATE accounts SET email = ? WHERE id = ?', email, account.user.user_id);
  setEmail(null);
  const { page } = await signIn(account);
  await openSettings(page);
  await expect(page.getByRole('button', { name: /^Email Add email/ })).toBeVisible();
  setEmail('nils@example.org');
  await press(page, /^Email/);
  await expect(page.getByText("We'll send a code to nils@example.org first")).toBeVisible();
});

test('a code that is sent late switches on the very number it went to', async ({ signedIn, server }) => {
  const { page, account } = await signedIn('Milo');
  await openSettings(page);
  await press(page, /^Two-factor authentication/);
  await press(page, /^OTP verification/);
  let answer = () => {};
  const held = new Promise<void>((resolve) => (answer = resolve));
  await page.route('**/auth/2fa/sms/setup', async (route) => {
    await held;
    await route.continue();
  });
  await page.getByPlaceholder('10-digit mobile number').fill('+91 98765 43210');
  await press(page, 'Send code');
  await page.clock.install();
  await page.getByRole('button', { name: 'Back' }).last().click();
  await expect(page.getByRole('button', { name: /^OTP verification/ })).toBeVisible();
  // The page that was left clears what was typed a moment later.
  await page.clock.fastForward(1000);
  answer();
  await expect(page.getByText('We sent a 6-digit code to 9876543210.')).toBeVisible();
  await page.getByPlaceholder('123456').fill(server.codeFor('9876543210'));
  await press(page, 'Turn on');
  await expect(page.getByText('Text-message code verification is on.')).toBeVisible();

  // Switched off on another phone.
  await account.call('/auth/2fa/sms/disable-start', {});
  await account.call('/auth/2fa/sms/disable', { code: server.codeFor('9876543210') });
  await page.getByRole('button', { name: 'Back' }).last().click();
  await press(page, /^Two-factor authentication/);
  await expect(page.getByRole('button', { name: /^OTP verification/ })).toContainText('Get a one-time code');
});

test('a setting acts at once and falls back when the server refuses', async ({ signedIn }) => {
  const { page, account } = await signedIn('Olga');
  await openSettings(page);
  const isPrivate = page.getByRole('switch', { name: 'Private account' });
  await isPrivate.press('Space');
  await press(page, 'Yes, switch');
  await expect(isPrivate).toBeChecked();
  await expect.poll(() => account.call('/profile', { username: null })).toMatchObject({ is_private: true });

  await page.route('**/account/suggestions', (route) => route.fulfill({ status: 500, body: '{}' }));
  const suggested = page.getByRole('switch', { name: 'Suggested accounts' });
  const refused = page.waitForResponse('**/account/suggestions');
  await suggested.click();
  await refused;
  await expect(suggested).toBeChecked();

  // Whoever has left the page doesn't see a switch fall back.
  let fail = () => {};
  const away = new Promise<void>((resolve) => (fail = resolve));
  await page.route('**/account/privacy', (route) => away.then(() => route.abort()));
  const asked = page.waitForRequest('**/account/privacy');
  await isPrivate.press('Space');
  await press(page, 'Yes, switch');
  await asked;
  await page.keyboard.press('Escape');
  await expect(isPrivate).toBeHidden();
  fail();
  await expect(page.getByText('Your change may not have been saved')).toBeVisible();
  await press(page, 'Settings');

  await page.getByPlaceholder('Search settings').fill('dark');
  await expect(isPrivate).toBeHidden();
  await page.getByRole('radio', { name: 'Dark' }).click();
  await expect(page.getByRole('radio', { name: 'Dark' })).toBeChecked();
});

test('stories can be hidden from others, not from oneself', async ({ signedIn, newPerson }) => {
  const [{ page }, other] = [await signedIn('Olga Oak'), await newPerson('Olga Elm')];
  await openSettings(page);
  await press(page, /^Hide story from/);
  await page.getByPlaceholder('Search people to hide your story from').fill('olga');
  const hide = page.getByRole('button', { name: /^Hide / });
  await expect(hide).toHaveCount(1);
  await expect(hide).toHaveAccessibleName(`Hide ${other.user.username}`);

  // The list that comes has "Unhide" in its place: the second tap of a double tap doesn't press it.
  await doubleTap(page, await atRest(hide), 300);
  await page.waitForTimeout(500);
  await expect(page.getByRole('button', { name: `Unhide ${other.user.username}` })).toBeVisible();
});

test('whom another phone blocks and unblocks comes to the open list and goes from it', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const { page, account } = await signedIn('Zoe');
  await newPerson('Wes');
  const login = { identifier: 'zoe', password: PASSWORD };
  const other = callsOf(server, (await account.call('/auth/login', login)) as SessionReply);
  await openSettings(page);
  await press(page, 'Blocked accounts');
  const row = page.getByRole('button', { name: /^Unblock/ });
  await expect(page.getByText("You haven't blocked anyone.")).toBeVisible();
  await other('/account/block', { username: 'wes', on: true });
  await expect(row).toBeVisible();
  await other('/account/block', { username: 'wes', on: false });
  await expect(row).toHaveCount(0);
});

test('a list of playlists that comes late brings back none that was deleted meanwhile', async ({
  signedIn,
}) => {
  const { page, account } = await signedIn('Nora');
  for (const name of ['Nights', 'Days']) await account.call('/playlists/create', { name, post_id: null });
  await openSettings(page);
  await press(page, 'Playlists');
  await expect(page.getByText('Nights')).toBeVisible();
  await page.keyboard.press('Escape');
  let answer = () => {};
  const held = new Promise<void>((resolve) => (answer = resolve));
  const delay = async (route: Route) => {
    const response = await route.fetch();
    await held;
    await route.fulfill({ response });
  };
  await page.route('**/playlists/list', delay, { times: 1 });
  const asked = page.waitForRequest('**/playlists/list');
  await press(page, 'Playlists');
  await asked;
  await page.getByRole('button', { name: 'More about Nights' }).click();
  await press(page, 'Delete playlist');
  await press(page, 'Delete');
  await expect(page.getByText('Playlist deleted')).toBeVisible();
  const late = page.waitForResponse('**/playlists/list');
  answer();
  await late;
  await expect(page.getByText('Nights')).toBeHidden();
  await expect(page.getByText('Days')).toBeVisible();
});

test('a playlist that the server refused to delete comes back, with the reason', async ({ signedIn }) => {
  const { page, account } = await signedIn('Nora');
  for (const name of ['Nights', 'Days']) await account.call('/playlists/create', { name, post_id: null });
  await openSettings(page);
  await press(page, 'Playlists');
  const refused = { status: 500, json: { error: 'Out of order' } };
  await page.route('**/playlists/delete', (route) => route.fulfill(refused), { times: 1 });
  await page.getByRole('button', { name: 'More about Nights' }).click();
  // The playlist comes back although the list can't be loaded again.
  await page.route('**/playlists/list', (route) => route.abort());
  await press(page, 'Delete playlist');
  await press(page, 'Delete');
  await expect(page.getByText('Out of order')).toBeVisible();
  await expect(page.getByText('Nights')).toBeInViewport();
});

test('a playlist that is deleted late closes no other one', async ({ signedIn }) => {
  const { page, account } = await signedIn('Nora');
  for (const name of ['Nights', 'Days']) await account.call('/playlists/create', { name, post_id: null });
  await openSettings(page);
  await press(page, 'Playlists');
  const sent = new Promise<Route>((resolve) => void page.route('**/playlists/delete', resolve));
  await press(page, 'Nights');
  await press(page, 'Playlist menu');
  await press(page, 'Delete playlist');
  await press(page, 'Delete');
  const request = await sent;
  await page.getByRole('dialog').getByRole('button', { name: 'Back' }).click();
  await press(page, 'Days');
  await request.continue();
  await expect(page.getByText('Playlist deleted')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Playlist menu' })).toBeVisible();
});

test('a deleted account is gone, and the next one on the phone takes over', async ({
  newPerson,
  signIn,
  server,
}) => {
  const [gone, stays] = [await newPerson('Pavel'), await newPerson('Quinn')];
  const { page } = await signIn(gone, { others: [stays] });
  await openSettings(page);
  await press(page, 'Delete account');
  await page.getByPlaceholder('Your password').fill('a wrong one');
  await press(page, 'Delete my account forever');
  await page.getByRole('dialog').getByRole('button').click();
  // Only the reply is lost.
  await page.route('**/account/delete', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await page.getByPlaceholder('Your password').fill(PASSWORD);
  await press(page, 'Delete my account forever');
  await expect(
    page
      .getByText('@quinn')
      .or(page.getByText('quinn', { exact: true }))
      .first(),
  ).toBeVisible();
  const left = server.app.db.all('SELECT id FROM accounts WHERE id = ?', gone.user.user_id);
  expect(left).toEqual([]);
});

test('without a connection no list says that there is nothing, and it comes by itself', async ({
  friends,
  connection,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const { page } = ada;
  const isUnknown = () => expect(page.getByText("This couldn't be loaded.").last()).toBeInViewport();
  await openSettings(page);
  await connection(ada, 'offline');
  for (const [list, none] of [
    ['Saved posts', /^Nothing saved yet/],
    ['Playlists', /^No playlists yet/],
  ] as const) {
    await press(page, new RegExp(`^${list}`));
    await isUnknown();
    await connection(ada, 'fast');
    await expect(page.getByText(none)).toBeInViewport();
    await connection(ada, 'offline');
    await page.keyboard.press('Escape');
  }
  await page.keyboard.press('Escape');
  await page.getByRole('tab', { name: 'Messages' }).press('Enter');
  await page.getByPlaceholder('Search', { exact: true }).fill(ben.account.user.username);
  await isUnknown();
  await connection(ada, 'fast');
  await expect(page.getByRole('button', { name: `@${ben.account.user.username}` })).toBeInViewport();
});
