import type { Page } from '@playwright/test';
import type { VoicePostRecord } from '#/contract/voice';
import { refuseDevices, removeDevices, watchMicrophone } from './devices';
import { expect, test } from './fixtures';

async function openComposer(page: Page) {
  await page.getByRole('button', { name: 'Create' }).click();
  await page.getByRole('button', { name: 'Voice post' }).click();
  await expect(page.getByText('Record your voice and add a caption or hashtag')).toBeVisible();
}

/** Leaves the composer ready to share a voice of two seconds. */
async function recordVoice(page: Page, caption: string) {
  await openComposer(page);
  await page.getByRole('button', { name: 'Record', exact: true }).click();
  await expect(page.getByRole('group').getByText(/^0:0[2-9]$/)).toBeVisible();
  await page.getByRole('button', { name: 'Stop recording' }).click();
  await page.getByLabel('Caption').fill(caption);
}

test('a voice is recorded, survives a lost connection and is on its way to the feed', async ({
  signedIn,
  server,
}) => {
  const { page, account } = await signedIn('Iris');
  await openComposer(page);
  const button = (name: string) => page.getByRole('button', { name, exact: true });

  await button('Record').click();
  await expect(page.getByText(/^0:0[2-9]$/)).toBeVisible();
  await button('Stop recording').dblclick();
  await expect(page.getByText('Your take')).toBeVisible();
  await button('Share').click();
  await expect(page.getByText('Add a caption or a hashtag')).toBeVisible();
  await page.getByLabel('Caption').fill('  Rain on the window ');
  await expect(page.getByText('Add a caption or a hashtag')).toBeHidden();
  await page.getByLabel('Hashtags').pressSequentially('rain, Tea #eve');

  await page.route('**/media/upload', (route) => route.abort(), { times: 1 });
  await button('Share').click();
  await expect(page.getByText('Upload failed — check your connection')).toBeVisible();
  await expect(page.getByText('Your take')).toBeVisible();

  let goOn = () => {};
  const held = new Promise<void>((resolve) => (goOn = resolve));
  await page.route('**/media/upload', (route) => held.then(() => route.continue()), { times: 1 });
  await button('Share').click();
  await expect(page.getByLabel('Sharing')).toBeVisible();
  // A correction would come too late.
  for (const field of ['Caption', 'Hashtags']) await expect(page.getByLabel(field)).not.toBeEditable();
  await page.keyboard.press('Escape');
  await page.goBack();
  await expect(page.getByLabel('Sharing')).toBeVisible();
  goOn();
  await expect(page.getByText('Queued…')).toBeVisible();
  await expect(page.getByText('New voice post')).toBeHidden();

  const reply = await page.request.post(`${server.address}/posts/user`, {
    data: { token: account.token, username: null, before: null },
  });
  const { posts } = (await reply.json()) as { posts: VoicePostRecord[] };
  expect(posts).toHaveLength(1);
  expect(posts[0]).toMatchObject({ caption: 'Rain on the window', topic: 'rain Tea eve' });
  expect(posts[0]!.duration_s).toBeGreaterThanOrEqual(2);
  await page.reload();
  await expect(page.getByText('Rain on the window')).toBeVisible();
});

test('a recorded voice that wasn’t shared yet when the app ended is there again with its words, until its author leaves it', async ({
  signedIn,
}) => {
  const { page } = await signedIn('Runa');
  const take = page.getByText('Your take');
  const open = async () => {
    await page.getByRole('button', { name: 'Create' }).click();
    await page.getByRole('button', { name: 'Voice post' }).click();
  };
  await recordVoice(page, 'Half an hour');
  const stored = () => page.evaluate(() => JSON.stringify(localStorage));
  await expect.poll(stored).toContain('Half an hour');
  await page.reload();
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Log out' }).click();
  await expect(page.getByText(/What you haven't shared yet would be lost\.$/)).toBeVisible();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.keyboard.press('Escape');
  await page.getByRole('tab', { name: 'Home' }).press('Enter');
  await open();
  await expect(take).toBeVisible();
  await expect(page.getByLabel('Caption')).toHaveValue('Half an hour');
  await page.keyboard.press('Escape');
  await expect(take).toBeHidden();
  await openComposer(page);
});

test('of two voices that are shared right after one another, the first is on Home at once', async ({
  signedIn,
}) => {
  const { page } = await signedIn('Mila');
  for (const caption of ['First rain', 'Second rain']) {
    await recordVoice(page, caption);
    await page.getByRole('button', { name: 'Share', exact: true }).click();
    await expect(page.getByText('New voice post')).toBeHidden();
  }
  await expect(page.getByRole('progressbar', { name: 'Posting' })).toHaveCount(1);
  await expect(page.getByRole('article', { name: 'Voice post of mila' })).toContainText(['First rain']);
});

test('a voice whose answer is lost before the page is loaded anew is told to be out', async ({
  signedIn,
}) => {
  const { page, account } = await signedIn('Vera');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await recordVoice(page, 'Rain on the window');
  await page.route('**/posts/create', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await button('Share').click();
  await expect(
    page.getByText("Couldn't reach the server. Check your connection and try again."),
  ).toBeVisible();

  page.on('dialog', (dialog) => void dialog.accept());
  await page.reload();
  await expect(page.getByText('Your post got through')).toBeVisible();
  await button('OK').click();
  await expect(page.getByText('Rain on the window')).toBeVisible();
  const { posts } = await account.call('/posts/user', { username: null, before: null });
  expect(posts).toHaveLength(1);
  await page.reload();
  await expect(page.getByText('Rain on the window')).toBeVisible();
  await expect(page.getByText('Your post got through')).toBeHidden();
});

test('a voice that was going up when the app ended can be shared at the next start', async ({ signedIn }) => {
  const { page, account } = await signedIn('Wim');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await recordVoice(page, 'Rain on the window');
  await page.route('**/media/upload', () => undefined, { times: 1 });
  await button('Share').click();
  const isKept = () =>
    page.evaluate(
      (user) => localStorage.getItem(`kivo.posting.${user}`)?.includes('Rain') ?? false,
      account.user.user_id,
    );
  await expect.poll(isKept).toBe(true);

  page.on('dialog', (dialog) => void dialog.accept());
  await page.reload();
  await expect(page.getByText('Voice post not shared')).toBeVisible();
  await button('Not now').click();
  await page.reload();
  await button('Try again').click();
  await expect(page.getByText('Queued…')).toBeVisible();
  const { posts } = await account.call('/posts/user', { username: null, before: null });
  expect(posts).toMatchObject([{ caption: 'Rain on the window', duration_s: expect.any(Number) }]);
  await expect.poll(isKept).toBe(false);
});

test('a take is listened to, dropped and made anew, and leaving forgets everything', async ({ signedIn }) => {
  const { page } = await signedIn('Noor');
  await openComposer(page);
  const button = (name: string) => page.getByRole('button', { name, exact: true });

  await button('Record').click();
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await button('Stop recording').click();
  // Too soon it is the second of a double tap, which plays nothing.
  await expect(async () => {
    await button('Play').click({ timeout: 1000 });
    await expect(page.getByText('Playing')).toBeVisible({ timeout: 300 });
  }).toPass();
  // The take plays to its end.
  await expect(page.getByText('Your take')).toBeVisible();
  await button('Redo').click();
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByText('New voice post')).toBeHidden();
  await openComposer(page);
  await expect(page.getByText('0:00')).toBeVisible();
  await page.keyboard.press('Escape');
  // The menu's row that led to the page is gone by now.
  await expect(button('Create')).toBeFocused();
});

for (const [who, takeAway, told] of [
  ['refuses the microphone', refuseDevices, 'Microphone access is off'],
  ['has none', removeDevices, 'No microphone was found, or another program holds it.'],
] as const)
  test(`whoever ${who} is told so`, async ({ signedIn }) => {
    const { page } = await signedIn('Remy');
    await takeAway(page);
    await openComposer(page);
    await page.getByRole('button', { name: 'Record', exact: true }).click();
    await expect(page.getByText(told)).toBeVisible();
  });

test('a microphone that is unplugged ends the recording, and what was said stays', async ({ signedIn }) => {
  const { page } = await signedIn('Sol');
  const unplug = await watchMicrophone(page);
  await openComposer(page);
  await page.getByRole('button', { name: 'Record', exact: true }).click();
  await expect(page.getByText(/^0:0[2-9]$/)).toBeVisible();
  await unplug();
  await expect(page.getByText('Your take')).toBeVisible();
});
