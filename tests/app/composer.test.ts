import type { Page } from '@playwright/test';
import type { VoicePostRecord } from '#/contract/voice';
import { expect, test } from './fixtures';

async function openComposer(page: Page, address: string) {
  await page.goto(`${address}/?gallery=composer`);
  await page.getByRole('button', { name: 'Voice post' }).click();
  const composer = page.getByTestId('composer');
  await expect(composer.getByText('Record your voice and add a caption or hashtag')).toBeVisible();
  return composer;
}

test('a voice is recorded, survives a lost connection and is posted with its texts', async ({
  signedIn,
  server,
}) => {
  const { page, account } = await signedIn('Iris');
  const composer = await openComposer(page, server.address);
  const button = (name: string) => composer.getByRole('button', { name, exact: true });

  await button('Record').click();
  await expect(composer.getByText('0:02')).toBeVisible();
  await button('Stop recording').dblclick();
  await expect(composer.getByText('Your take')).toBeVisible();
  await button('Share').click();
  await expect(composer.getByText('Add a caption or a hashtag')).toBeVisible();
  await composer.getByLabel('Caption').fill('  Rain on the window ');
  await composer.getByLabel('Hashtags').pressSequentially('rain, Tea #eve');

  await page.route('**/media/upload', (route) => route.abort(), { times: 1 });
  await button('Share').click();
  await expect(composer.getByText('Upload failed — check your connection')).toBeVisible();
  await expect(composer.getByText('Your take')).toBeVisible();

  let goOn = () => {};
  const held = new Promise<void>((resolve) => (goOn = resolve));
  await page.route('**/media/upload', (route) => held.then(() => route.continue()), { times: 1 });
  await button('Share').click();
  await expect(composer.getByLabel('Sharing')).toBeVisible();
  await page.keyboard.press('Escape');
  goOn();
  await expect(page.getByText('Posted Rain on the window')).toBeVisible();
  await expect(composer.getByText('New voice post')).toBeHidden();

  const reply = await page.request.post(`${server.address}/posts/user`, {
    data: { token: account.token, username: null, before: null },
  });
  const { posts } = (await reply.json()) as { posts: VoicePostRecord[] };
  expect(posts).toHaveLength(1);
  expect(posts[0]).toMatchObject({ caption: 'Rain on the window', topic: 'rain Tea eve' });
  expect(posts[0]!.duration_s).toBeGreaterThanOrEqual(2);
  expect(posts[0]!.media_id).not.toBe('');
});

test('a take is listened to, dropped and made anew, and leaving forgets everything', async ({
  signedIn,
  server,
}) => {
  const { page } = await signedIn('Noor');
  const composer = await openComposer(page, server.address);
  const button = (name: string) => composer.getByRole('button', { name, exact: true });

  await button('Record').click();
  await expect(composer.getByText('0:01')).toBeVisible();
  await button('Stop recording').click();
  await button('Play').click();
  await expect(composer.getByText('Playing')).toBeVisible();
  // The end comes by itself.
  await expect(composer.getByText('Your take')).toBeVisible();
  await button('Redo').click();
  await expect(composer.getByText('0:01')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(composer.getByText('New voice post')).toBeHidden();
  await page.getByRole('button', { name: 'Voice post' }).click();
  await expect(composer.getByText('0:00')).toBeVisible();
});
