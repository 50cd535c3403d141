import type { Page, Route } from '@playwright/test';
import sharp from 'sharp';
import { watchDevices } from './callMedia';
import { upload } from './calls';
import { befriend, expect, test, type Person } from './fixtures';
import { notificationsOn } from './screens';
import { LONG, postStory } from './storyKit';
import { atRest, doubleTap } from './touch';

const openProfile = async (page: Page, whose: Person) => {
  await page
    .getByRole('button', { name: `${whose.user.name}’s profile` })
    .first()
    .click();
  await expect(page.getByRole('button', { name: `More about ${whose.user.name}` })).toBeVisible();
};
const say = ({ call }: Person, caption: string) =>
  call('/posts/create', { caption, topic: '', duration_s: 0, audio_ref: null });

test('somebody private is asked, accepts, and their page opens on the other phone', async ({ signedIn }) => {
  const ben = await signedIn('Ben Birch');
  await say(ben.account, 'Low tide');
  const { page, account: ada } = await signedIn('Ada Ash');
  await openProfile(page, ben.account);
  await ben.account.call('/account/privacy', { private: true });
  await expect(page.getByText('This account is private')).toBeVisible();
  await expect(page.getByText('Low tide')).toHaveCount(0);
  await page.getByRole('button', { name: 'Follow', exact: true }).last().click();
  await expect(page.getByRole('button', { name: 'Requested' })).toBeVisible();

  // By key: the banner that tells of the request comes down over the button.
  await ben.page.getByRole('button', { name: /^Notifications/ }).press('Enter');
  await expect(notificationsOn(ben.page)).toBeInViewport();
  await ben.page.getByRole('button', { name: `Confirm ${ada.user.username}` }).click();
  await expect(page.getByRole('button', { name: 'Following', exact: true })).toBeVisible();
  await expect(page.getByText('This account is private')).toBeHidden();
  await expect(page.getByRole('button', { name: '1 followers' })).toBeVisible();
});

test('a new name shows at once in an open note, story and call, and among the accounts of the phone', async ({
  newPerson,
  signIn,
  server,
}) => {
  const [ada, ben] = [await newPerson('Ada'), await newPerson('Ben')];
  await befriend(ada, ben);
  const note = { kind: 'text', text: 'Soup?', media_id: null, duration_s: 0, bg: '', font: null } as const;
  await ben.call('/notes/set', note);
  await postStory(server, ben, 'pictures/desert.jpg', { overlays: [LONG] });
  // Its name has changed since it was last in use here.
  const other = await newPerson('Ida');
  const { page } = await signIn(ada, {
    others: [{ ...other, user: { ...other.user, username: 'old.ida' } }],
  });
  const rename = (username: string) => ben.call('/auth/username/change', { username });

  await page.getByRole('button', { name: 'Ben', exact: true }).first().click();
  const story = page.getByTestId('stories');
  await expect(story.getByText('ben', { exact: true })).toBeVisible();
  await rename('benno');
  await expect(story.getByText('benno', { exact: true })).toBeVisible();
  await page.keyboard.press('Escape');

  await page.getByRole('tab', { name: /^Messages/ }).press('Enter');
  await page.getByRole('button', { name: "Ben's note: Soup?" }).click();
  const card = page.getByRole('dialog');
  await expect(card.getByText('benno', { exact: true })).toBeVisible();
  await rename('ben.b');
  await expect(card.getByText('ben.b', { exact: true })).toBeVisible();
  await page.keyboard.press('Escape');

  await page.getByRole('button', { name: 'Switch account, ada' }).click();
  await expect(page.getByText('@ida', { exact: true })).toBeVisible();
  await ada.call('/profile/update', { name: 'Ada Ash' });
  await expect(page.getByRole('radio', { name: 'Ada Ash' })).toBeVisible();
  await page.keyboard.press('Escape');

  await ben.call('/call/invite', { to_username: 'ada', video: false });
  await expect(page.getByText('@ben.b', { exact: true })).toBeVisible();
  await rename('ben.again');
  await expect(page.getByText('@ben.again', { exact: true })).toBeVisible();
});

test('an account that is blocked closes, one that is gone says so, and so does what has failed', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const [ben, cleo] = [await newPerson('Ben Birch'), await newPerson('Cleo Clay')];
  await say(ben, 'Low tide');
  await say(cleo, 'High tide');
  const { page, account } = await signedIn('Ada Ash');
  await openProfile(page, ben);
  const more = page.getByRole('button', { name: 'More about Ben Birch' });
  await page.route('**/dm/flag', (route) => route.abort(), { times: 1 });
  await more.click();
  await page.getByRole('button', { name: 'Mute calls (audio & video)' }).click();
  await expect(page.getByText(`Couldn't mute @${ben.user.username} — try again`)).toBeVisible();

  const block = async () => {
    await more.click();
    await page.getByRole('button', { name: 'Block', exact: true }).click();
    await page.getByRole('button', { name: 'Block', exact: true }).last().click();
  };
  await page.route('**/account/block', (route) => route.abort(), { times: 1 });
  await block();
  await expect(page.getByText(`Couldn't block @${ben.user.username} — try again`)).toBeVisible();
  await block();
  await expect(more).toBeHidden();
  await expect(page.getByText('Low tide')).toHaveCount(0);
  await expect.poll(async () => (await account.call('/account/blocked', {})).users.length).toBe(1);

  server.app.db.run('UPDATE accounts SET suspended_reason = ? WHERE id = ?', 'Spam', cleo.user.user_id);
  await page.getByRole('button', { name: 'Cleo Clay’s profile' }).first().click();
  await expect(page.getByText('This account is unavailable')).toBeVisible();
});

test('a report goes on when the person blocks its author meanwhile', async ({ signedIn, newPerson }) => {
  const ben = await newPerson('Ben Birch');
  await say(ben, 'Low tide');
  const { page, account } = await signedIn('Ada Ash');
  await openProfile(page, ben);
  await page.getByRole('button', { name: 'More about Ben Birch' }).click();
  await page.getByRole('button', { name: 'Report', exact: true }).click();
  await page.getByRole('radio', { name: /^Child safety/ }).click();
  await page.getByLabel('Details', { exact: true }).fill('He asked for pictures.');
  let gone = 0;
  page.on('response', async (reply) => {
    if (reply.url().endsWith('/profile')) gone += Number((await reply.text()).includes('"unavailable":true'));
  });
  const { username, user_id } = account.user;
  await ben.call('/account/block', { username, user_id, on: true });
  await expect.poll(() => gone).toBeGreaterThan(1);
  const report = page.waitForRequest('**/user/report');
  await page.getByRole('button', { name: 'Submit report' }).click();
  expect((await report).postDataJSON()).toMatchObject({ detail: 'He asked for pictures.' });
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(page.getByText('This account is unavailable')).toBeVisible();
});

for (const about of ['the person', 'their voice']) {
  test(`a report of ${about} goes on when its author’s block of them is through late`, async ({
    signedIn,
    newPerson,
  }) => {
    const ben = await newPerson('Ben Birch');
    await say(ben, 'Low tide');
    const { page } = await signedIn('Ada Ash');
    await openProfile(page, ben);
    const sent = new Promise<Route>((resolve) => void page.route('**/account/block', resolve));
    const more = page.getByRole('button', { name: 'More about Ben Birch' });
    await more.click();
    await page.getByRole('button', { name: 'Block', exact: true }).click();
    await page.getByRole('button', { name: 'Block', exact: true }).last().click();
    const block = await sent;
    const card = page.getByRole('button', { name: 'More', exact: true }).last();
    await (about === 'the person' ? more : card).click();
    await page.getByRole('button', { name: 'Report', exact: true }).click();
    const details = page.getByLabel('Details', { exact: true });
    await details.fill('He asked for pictures.');
    await block.continue();
    // The profile is read again every few seconds.
    for (let reads = 0; reads < 2; reads += 1) await page.waitForResponse('**/profile');
    await expect(details).toHaveValue('He asked for pictures.');
    await page.keyboard.press('Escape');
    await expect(page.getByText('You blocked this account.')).toBeVisible();
  });
}

test('a double tap on "Follow" follows, and takes nothing back', async ({ signedIn, newPerson }) => {
  const [{ page, account: ada }, ben] = [await signedIn('Ada Ash'), await newPerson('Ben Birch')];
  await ben.call('/follow', { username: ada.user.username, on: true });
  await say(ben, 'Low tide');
  await page.reload();
  await openProfile(page, ben);
  const follow = await atRest(page.getByRole('button', { name: 'Follow', exact: true }).last());
  await doubleTap(page, follow, 120, { lateMs: 400 });
  await expect(page.getByRole('button', { name: 'Following', exact: true })).toBeVisible();
  await expect(page.getByText('Unfollow', { exact: true })).toHaveCount(0);

  await ada.call('/follow', { username: ben.user.username, on: false });
  await page.reload();
  await page.getByRole('tab', { name: /^Profile/ }).press('Enter');
  await page.getByRole('button', { name: '1 followers' }).click();
  await page.getByRole('button', { name: `Follow, ${ben.user.username}` }).dblclick();
  await expect(page.getByRole('button', { name: `Following, ${ben.user.username}` })).toBeVisible();
  await expect.poll(() => ben.call('/profile', { username: null })).toMatchObject({ followers: 1 });
});

test('a follow that fails after the profile was closed is told of', async ({ signedIn, newPerson }) => {
  const [{ page }, ben] = [await signedIn('Ada Ash'), await newPerson('Ben Birch')];
  await say(ben, 'Low tide');
  await page.reload();
  await openProfile(page, ben);
  const sent = new Promise<Route>((resolve) => void page.route('**/follow', resolve));
  await page.getByRole('button', { name: 'Follow', exact: true }).last().click();
  const request = await sent;
  await page.keyboard.press('Escape');
  await expect(page.getByRole('button', { name: 'More about Ben Birch' })).toHaveCount(0);
  await request.abort();
  await expect(page.getByText(`Couldn't follow @${ben.user.username} — try again`)).toBeVisible();
});

test('the first of many posts is found at the end of a profile, and stays on show while a new one comes', async ({
  newPerson,
  signIn,
}) => {
  const ada = await newPerson('Ada Ash');
  for (let count = 1; count <= 70; count += 1) await say(ada, `Tide ${count}`);
  const { page } = await signIn(ada);
  await page.getByRole('tab', { name: /^Profile/ }).press('Enter');
  await expect(page.getByText(/Tide 70$/).last()).toBeInViewport();
  await page.mouse.move(200, 400);
  const first = page.getByText(/Tide 1$/);
  await expect(async () => {
    await page.mouse.wheel(0, 4_000);
    await expect(first).toBeVisible({ timeout: 300 });
  }).toPass();
  await ada.call('/posts/create', { caption: 'High tide', topic: '', duration_s: 0, audio_ref: null });
  await expect.poll(() => page.getByText('71', { exact: true }).count()).toBeGreaterThan(0);
  await expect(first).toBeVisible();
});

test('a photo of somebody that failed to load comes by itself', async ({ friends, server }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const photo = await sharp({ create: { width: 90, height: 90, channels: 3, background: '#a42' } })
    .png()
    .toBuffer();
  const id = await upload(server, ben.account, 'image/png', photo);
  let tries = 0;
  await ada.page.route(`**/media/${id}*`, (route) => ((tries += 1), route.abort()));
  await ben.account.call('/profile/update', { avatar_kind: 'photo', avatar_ref: id });
  await ada.page.getByRole('tab', { name: /^Messages/ }).press('Enter');
  await expect.poll(() => tries).toBeGreaterThan(0);
  await ada.page.unroute(`**/media/${id}*`);
  await expect(ada.page.locator(`img[src*="${id}"]`).first()).toBeVisible({ timeout: 30_000 });
});

test('a profile is edited, with a new name, a face and a voice, and a ring is out of reach', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const { page, account } = await signedIn('Ada Ash');
  const press = (name: string | RegExp) => page.getByRole('button', { name }).last().click();
  const devicesOn = await watchDevices(page);
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await press('Edit profile');
  await press(/^Tap to record/);
  await expect(page.getByText(/^Recording/)).toBeVisible();
  await press('Back');
  await expect.poll(devicesOn).toBe(0);

  await press('Edit profile');
  await page.getByRole('textbox', { name: 'Name', exact: true }).fill('Ada Alder');
  await page.getByRole('textbox', { name: 'Bio', exact: true }).fill('Birds, mostly.');
  await page.getByRole('textbox', { name: 'Username', exact: true }).fill('Ada Alder!');
  await expect(page.getByText('Available', { exact: true })).toBeVisible();
  await press('Edit picture or avatar');
  await page.getByRole('radio', { name: 'Face 7' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();
  await press(/^Tap to record/);
  await expect(page.getByText(/^Recording {2}0:0[2-9]/)).toBeVisible();
  await press(/^Profile kivo/);
  await expect(page.getByText('Your invite code')).toBeVisible();
  await page.getByRole('radio', { name: /^Neon Kivo/ }).click();
  await expect(page.getByText('Invite 5 more active friends to unlock this kivo')).toBeVisible();
  const ben = await newPerson('Ben Birch');
  server.app.db.run(
    'UPDATE accounts SET invited_by = ? WHERE id = ?',
    account.user.user_id,
    ben.user.user_id,
  );
  await ben.call('/follow', { username: account.user.username, on: true });
  await expect(page.getByText('1 active invite', { exact: true })).toBeVisible();
  await page.keyboard.press('Escape');
  // In the middle of a word: it is saved with what was said.
  await press('Save');

  await expect(page.getByText('@adaalder', { exact: true })).toBeVisible();
  await expect(page.getByText('Birds, mostly.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Play voice intro' })).toBeVisible();
  const saved = await account.call('/profile', { username: null });
  expect(saved).toMatchObject({ name: 'Ada Alder', username: 'adaalder', avatar_ref: 'v07' });
});

test('a profile is there to be edited once the server is back, and a failure to save it is told of later, too', async ({
  signedIn,
}) => {
  const { page } = await signedIn('Ada Ash');
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await page.route('**/profile', (route) => route.abort());
  await page.getByRole('button', { name: 'Edit profile' }).click();
  await expect(page.getByText('Tap to try again')).toBeVisible();
  await page.unroute('**/profile');
  await page.getByLabel('Bio', { exact: true }).fill('Birds, mostly.');
  const sent = new Promise<Route>((resolve) => void page.route('**/profile/update', resolve));
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  const request = await sent;
  // What is written now wouldn't be saved.
  for (const field of ['Name', 'Bio'])
    await expect(page.getByLabel(field, { exact: true })).not.toBeEditable();
  await page.keyboard.press('Escape');
  await expect(page.getByLabel('Bio', { exact: true })).toBeHidden();
  await request.fulfill({ status: 500, json: { error: 'Out of order' } });
  await expect(page.getByText("Couldn't save your profile")).toBeVisible();
});

test('what another phone changes while a profile is edited is not changed back', async ({ signedIn }) => {
  const { page, account } = await signedIn('Ada Ash');
  const field = (name: string) => page.getByRole('textbox', { name, exact: true });
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await page.getByRole('button', { name: 'Edit profile' }).click();
  await field('Bio').fill('Birds, mostly.');
  await account.call('/profile/update', { name: 'Ada Alder', gender: 'female' });
  await expect(field('Name')).toHaveValue('Ada Alder');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(field('Bio')).toBeHidden();
  const saved = await account.call('/profile', { username: null });
  expect(saved).toMatchObject({ name: 'Ada Alder', gender: 'female', bio: 'Birds, mostly.' });
});

test('a late answer neither closes nor covers what was opened meanwhile', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const { page, account } = await signedIn('Ada Ash');
  await befriend(account, await newPerson('Ben Birch'));
  const { id: story_id } = await postStory(server, account, 'pictures/desert.jpg', { overlays: [LONG] });
  await account.call('/highlights/create', { name: 'Dunes', story_id });
  /** Held until the answered function is called; that ends when the app has the answer. */
  const hold = async (path: string) => {
    let go = () => {};
    const held = new Promise<void>((resolve) => (go = resolve));
    await page.route(path, async (route) => {
      await held;
      await route.continue();
    });
    return async () => {
      const reply = page.waitForResponse(path);
      go();
      await (await reply).finished();
    };
  };
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');

  const sent = await hold('**/dm/send');
  await button('Share profile').click();
  await page.getByRole('checkbox', { name: 'ben' }).click();
  await button('Send to 1 person').click();
  await page.keyboard.press('Escape');
  await expect(button('Send to 1 person')).toBeHidden();
  await button('Change profile photo').click();
  await sent();
  await expect(page.getByText(/^Sent to @/)).toBeVisible();
  await expect(page.getByText('Your current photo')).toBeInViewport();
  await page.keyboard.press('Escape');

  const found = await hold('**/highlights/get');
  await button('Dunes, highlight').click();
  await page.getByRole('tab', { name: 'Home' }).press('Enter');
  await found();
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  const foundLater = await hold('**/highlights/get');
  await button('Dunes, highlight').click();
  await button('Edit profile').click();
  const bio = page.getByRole('textbox', { name: 'Bio' });
  await expect(bio).toBeInViewport();
  await foundLater();
  await bio.fill('Birds, mostly.');
  await button('Save').click();
  await expect(bio).toBeHidden();
  await expect(page.getByTestId('stories')).toHaveCount(0);
});
