import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page, Route } from '@playwright/test';
import sharp from 'sharp';
import type { App } from '../../server/app';
import { b64, sealFile } from '../sealing';
import { PASSWORD } from '../server';
import { message } from './calls';
import { befriend, expect, test, type Person } from './fixtures';
import { openChat } from './screens';
import { atRest, doubleTap, middleOf } from './touch';

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: typeof name === 'string' }).click();

async function promote({ db }: App, person: Person) {
  db.run('UPDATE accounts SET is_admin = 1 WHERE id = ?', person.user.user_id);
  return person.call('/auth/session', {});
}

async function openFromSettings(page: Page, row: string | RegExp) {
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await press(page, 'Settings');
  await press(page, row);
}

// Earlier tests may have left some on the same server.
test.beforeEach(({ server }) => {
  server.app.db.run('DELETE FROM reports');
});

test('a report reaches the administrator, who times its author out: a wall says why until that is lifted', async ({
  newPerson,
  signIn,
  server,
}) => {
  const [admin, author, reader] = [await newPerson('Rana'), await newPerson('Sven'), await newPerson('Thea')];
  const { user } = await promote(server.app, admin);
  await reader.call('/user/report', {
    username: author.user.username,
    reason: 'child_safety',
    detail: 'Asks children for pictures',
    shots: [],
  });

  const [{ page }, { page: walled }] = await Promise.all([signIn({ ...admin, user }), signIn(author)]);
  for (const name of ['Create', /^Voice post/, 'Record']) await press(walled, name);
  await expect(walled.getByText(/^0:0[1-9]$/)).toBeVisible();
  await openFromSettings(page, /^Admin/);
  await expect(page.getByRole('tab', { name: 'Reports, 1' })).toBeVisible();
  await press(page, /CHILD SAFETY/);
  await press(page, /^Restrict this person/);
  await page.getByLabel('Length of the time-out').fill('90');
  await page.getByRole('radio', { name: 'Minutes' }).click();
  await expect(page.getByRole('button', { name: 'Restrict now' })).toBeDisabled();
  await page.getByRole('textbox', { name: 'Reason' }).fill('Leave children alone');
  await press(page, 'Restrict now');

  await expect(walled.getByText('Your account is on a time-out')).toBeVisible();
  await expect(walled.getByText('Leave children alone')).toBeVisible();
  await expect(walled.getByText(/^Time left: 1 h (29|30) min$/)).toBeVisible();

  await expect(page.getByText(/^Under a time-out until/)).toBeVisible();
  await press(page, 'Dismiss — no action needed');
  await page.getByRole('dialog').getByRole('button', { name: 'Dismiss' }).click();
  await expect(page.getByText('Nothing in the queue.')).toBeVisible();

  await page.getByRole('tab', { name: 'People' }).click();
  await page.getByLabel('Search username or name').fill('sven');
  await press(page, 'Manage sven');
  await press(page, /^Lift the restriction/);
  await expect(walled.getByText('Your account is on a time-out')).toBeHidden();
  // The microphone didn't listen on beneath the wall.
  await expect(walled.getByText('Your take')).toBeVisible();
});

test('an administrator learns that a colleague was first, and how things stand now', async ({
  newPerson,
  signIn,
  server,
}) => {
  const [late, first] = [await newPerson('Rana'), await newPerson('Ralf')];
  const [author, reader] = [await newPerson('Sven'), await newPerson('Thea')];
  const { user } = await promote(server.app, late);
  await promote(server.app, first);
  const { username } = author.user;
  await reader.call('/user/report', { username, reason: 'child_safety', detail: '', shots: [] });
  const { page } = await signIn({ ...late, user });
  await openFromSettings(page, /^Admin/);
  await press(page, /CHILD SAFETY/);

  await press(page, /^Restrict this person/);
  await page.getByRole('textbox', { name: 'Reason' }).fill('Rest');
  await first.call('/admin/restrict', { target: username, hours: 168, reason: 'Insults', report_id: null });
  await press(page, 'Restrict now');
  await expect(page.getByText(/^Somebody else has acted on this account meanwhile/)).toBeVisible();
  await expect(page.getByText(/^This person is restricted until/)).toBeVisible();
  await page.getByRole('button', { name: 'Close', exact: true }).last().click();

  const [report] = (await first.call('/admin/reports', { status: 'open' })).reports;
  await first.call('/admin/escalate_csae', { report_id: report!.id });
  await press(page, 'Dismiss — no action needed');
  await page.getByRole('dialog').getByRole('button', { name: 'Dismiss' }).click();
  await expect(page.getByText('That report was dealt with already')).toBeVisible();
  await expect(page.getByText('Already suspended')).toBeVisible();
});

test('a time-out that is half filled in is there again after a banner led away', async ({
  newPerson,
  signIn,
  server,
}) => {
  const [admin, author] = [await newPerson('Rana'), await newPerson('Sven')];
  await befriend(admin, author);
  const { user } = await promote(server.app, admin);
  const phone = await signIn({ ...admin, user });
  const { page } = phone;
  const reason = page.getByRole('textbox', { name: 'Reason' });
  const open = async () => {
    await openFromSettings(page, /^Admin/);
    await page.getByRole('tab', { name: 'People' }).click();
    await page.getByLabel('Search username or name').fill('sven');
    await press(page, 'Manage sven');
    await press(page, /^Restrict this person/);
  };
  await open();
  await page.getByRole('radio', { name: '3 days' }).click();
  await reason.fill('Leave children alone');
  await openChat(phone, author);
  await page.keyboard.press('Escape');
  await open();
  await expect(reason).toHaveValue('Leave children alone');
  await expect(page.getByRole('radio', { name: '3 days' })).toBeChecked();
});

test('a double tap on "Remove from app" removes one thing, and so does a tap on the next one that is too early', async ({
  newPerson,
  signIn,
  server,
}) => {
  const [admin, author] = [await newPerson('Rana'), await newPerson('Sven')];
  const voice = { caption: 'Hear this', topic: '', duration_s: 0, audio_ref: null };
  const { id } = await admin.call('/posts/create', voice);
  // More than the sheet is high: the next one comes to lie where the first was.
  for (let count = 1; count <= 9; count += 1) {
    const comment = { post_id: id, text: `No. ${count}`, parent_id: null, audio_ref: null, duration_s: 0 };
    await author.call('/posts/comment', comment);
  }
  const { user } = await promote(server.app, admin);
  const { page } = await signIn({ ...admin, user });
  await openFromSettings(page, /^Admin/);
  await page.getByRole('tab', { name: 'People' }).click();
  await page.getByLabel('Search username or name').fill('sven');
  await press(page, 'Manage sven');
  await press(page, /^See their posts/);
  const remove = page.getByRole('button', { name: 'Remove from app' });
  await expect(remove).toHaveCount(9);
  await doubleTap(page, await atRest(remove.first()), 300);
  // Time for a second removal.
  await page.waitForTimeout(500);
  await expect(remove).toHaveCount(8);

  // The one after it has moved up by then.
  await doubleTap(page, await atRest(remove.first()), 450, { next: await middleOf(remove.nth(1)) });
  await page.waitForTimeout(500);
  await expect(remove).toHaveCount(7);
});

test('an administrator can look at a reported photo that was unsent meanwhile', async ({
  newPerson,
  signIn,
  server,
}) => {
  const [admin, author, reader] = [await newPerson('Rana'), await newPerson('Sven'), await newPerson('Thea')];
  const { user } = await promote(server.app, admin);
  const photo = await sharp({ create: { width: 90, height: 60, channels: 3, background: '#a42' } })
    .png()
    .toBuffer();
  const { cipher, key, prefix } = sealFile(photo);
  const path = server.app.media.newPath();
  writeFileSync(path, cipher);
  const { id: media_id } = await server.app.media.add(author.user.user_id, path);
  const meta = { mk: b64(key), mp: b64(prefix), mime: 'image/png' };
  const sent = await author.call('/dm/send', { ...message(reader, ''), kind: 'image', media_id, meta });
  await reader.call('/message/report', {
    ...{ kind: 'dm', message_id: sent.message.id },
    ...{ reason: 'child_safety', detail: '', shots: [] },
  });
  await author.call('/dm/unsend', { message_id: sent.message.id });

  const { page } = await signIn({ ...admin, user });
  await openFromSettings(page, /^Admin/);
  await press(page, /CHILD SAFETY/);
  await expect
    .poll(() =>
      page
        .locator('img[src^="blob:"]')
        .evaluateAll((all) => all.map((each) => (each as HTMLImageElement).naturalWidth)),
    )
    .toContain(90);
});

test('a message to the support team is answered where it was written', async ({
  newPerson,
  signIn,
  server,
}) => {
  const [admin, writer] = [await newPerson('Ugo'), await newPerson('Vera')];
  server.app.db.run('UPDATE accounts SET is_admin = 1 WHERE id = ?', admin.user.user_id);
  const { page } = await signIn(writer);
  await openFromSettings(page, 'Report a problem');
  await page.getByLabel('Describe the problem').fill('  a ');
  await press(page, 'Send');
  await expect(page.getByText('Write a few words about what happened.')).toBeVisible();
  await page.getByLabel('Describe the problem').fill('My captions are late');
  await press(page, 'Send');
  await expect(page.getByText('Sent to the team')).toBeVisible();
  await expect(page.getByText(/Waiting for a reply/)).toBeVisible();

  const { tickets } = await admin.call('/admin/support/list', { box: 'pending' });
  await admin.call('/admin/support/reply', { id: tickets[0]?.id ?? '', text: 'Mended, thank you' });
  await page.keyboard.press('Escape');
  await press(page, 'Report a problem');
  await expect(page.getByText('Mended, thank you')).toBeVisible();
});

test('a report that is sent late says nothing about the next one', async ({ newPerson, signedIn }) => {
  const other = await newPerson('Xaver');
  await other.call('/posts/create', { caption: 'Buy now', topic: '', duration_s: 0, audio_ref: null });
  const { page } = await signedIn('Willa');
  let answer = () => {};
  const held = new Promise<void>((resolve) => (answer = resolve));
  await page.route('**/user/report', async (route) => {
    await held;
    await route.continue();
  });
  await page.getByRole('button', { name: 'Xaver’s profile' }).first().click();
  const report = async () => {
    await press(page, 'More about Xaver');
    await press(page, 'Report');
    await page.getByRole('radio', { name: /^Child safety/ }).click();
  };
  await report();
  // The request for a screenshot goes once there is one, or none is needed.
  const askedFor = page.getByText('Add at least one screenshot so we can review it.');
  await page.getByRole('radio', { name: 'Spam or scam' }).click();
  await press(page, 'Submit report');
  await expect(askedFor).toBeVisible();
  const choose = async () => {
    const dialog = page.waitForEvent('filechooser');
    await press(page, 'Add a screenshot');
    return dialog;
  };
  // Older browsers don't tell that this one is left without a choice.
  await choose();
  await (await choose()).setFiles(join(__dirname, 'media', 'photo.jpg'));
  await press(page, 'Remove screenshot 1');
  await page.getByRole('radio', { name: /^Child safety/ }).click();
  await expect(askedFor).toBeHidden();
  await press(page, 'Submit report');
  // More words, or screenshots, would come too late.
  await expect(page.getByLabel('Details', { exact: true })).not.toBeEditable();
  await expect(page.getByRole('button', { name: 'Add a screenshot' })).toBeDisabled();
  await expect(page.getByRole('radio', { name: /^Hate speech/ })).toBeDisabled();
  await page.keyboard.press('Escape');
  await report();
  const reply = page.waitForResponse('**/user/report');
  answer();
  await (await reply).finished();
  await expect(page.getByRole('radio', { name: /^Child safety/ })).toBeChecked();
  await press(page, 'Submit report');
  await expect(page.getByText(/^Thanks for letting us know/)).toBeVisible();
});

test('what failed after its page was left is told all the same', async ({ newPerson, signIn, server }) => {
  const [admin, author] = [await newPerson('Yves'), await newPerson('Zoe')];
  const { user } = await promote(server.app, admin);
  await author.call('/support/create', { text: 'Nothing plays', shots: [] });
  const { page } = await signIn({ ...admin, user });
  /** The request waits until the page is left, and is refused then. */
  const failsLater = async (path: string, button: string, leave: () => Promise<void>) => {
    const sent = new Promise<Route>((resolve) => void page.route(path, resolve, { times: 1 }));
    await press(page, button);
    const request = await sent;
    await leave();
    await expect(page.getByRole('button', { name: button, exact: true })).toBeHidden();
    await request.fulfill({ status: 500, json: { error: 'Out of order' } });
  };
  const back = () => page.keyboard.press('Escape');

  await openFromSettings(page, 'Report a problem');
  await page.getByLabel('Describe the problem').fill('My captions are late');
  await failsLater('**/support/create', 'Send', back);
  await expect(page.getByText("Couldn't send your message to the team")).toBeVisible();

  await press(page, 'Delete account');
  await page.getByPlaceholder('Your password').fill(PASSWORD);
  await failsLater('**/account/delete', 'Delete my account forever', back);
  await expect(page.getByText("Couldn't delete the account")).toBeVisible();

  await press(page, 'Password');
  await press(page, 'Send code');
  await page.getByPlaceholder('6-digit code').waitFor();
  await page.getByPlaceholder('6-digit code').fill(server.codeFor(user.email ?? ''));
  await press(page, 'Next');
  await page.getByPlaceholder('New password', { exact: true }).fill('mountain-lake-7');
  await page.getByPlaceholder('New password again').fill('mountain-lake-7');
  await failsLater('**/auth/forgot/complete', 'Save new password', async () => {
    await back();
    await expect(page.getByText('Choose a new password')).toHaveCount(0);
  });
  await expect(page.getByText('Your password may not have been changed')).toBeVisible();

  await press(page, /^Admin/);
  await page.getByRole('tab', { name: 'People' }).click();
  await page.getByLabel('Search username or name').fill('zoe');
  await press(page, 'Manage zoe');
  await press(page, /^Suspend this person/);
  await failsLater('**/admin/suspend', 'Suspend permanently', async () => {
    await back();
    await back();
  });
  await expect(page.getByText(`Could not suspend @${author.user.username}`)).toBeVisible();

  await page.getByRole('tab', { name: /^Support/ }).click();
  await page.getByLabel('Reply to zoe').fill('We look into it');
  await failsLater('**/admin/support/reply', 'Send reply', back);
  await expect(page.getByText('Out of order')).toBeInViewport();
});
