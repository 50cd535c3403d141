import { join } from 'node:path';
import type { Locator, Page } from '@playwright/test';
import type { SessionReply } from '#/contract/auth';
import type { TestServer } from '../server';
import { callsOf, upload } from './calls';
import { expect, test } from './fixtures';

/** A playlist of short posts, the first caption on top. */
async function makePlaylist(
  server: TestServer,
  owner: SessionReply,
  captions: string[],
  { seconds = 3, name = 'Nights' } = {},
) {
  const call = callsOf(server, owner);
  const audio_ref = await upload(server, owner, 'audio/wav', tone(seconds));
  const playlist = await call('/playlists/create', { name, post_id: null });
  for (const caption of captions.toReversed()) {
    const post = { caption, topic: '', duration_s: Math.round(seconds), audio_ref };
    const { id } = await call('/posts/create', post);
    await call('/playlists/add', { playlist_id: playlist.id, post_id: id });
  }
}

/** A WAV file with a quiet hum. */
function tone(seconds: number, rate = 8000): Buffer {
  const samples = Math.round(seconds * rate);
  const file = Buffer.alloc(44 + samples * 2);
  file.write('RIFF', 0);
  file.writeUInt32LE(36 + samples * 2, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(rate, 24);
  file.writeUInt32LE(rate * 2, 28);
  file.writeUInt16LE(2, 32);
  file.writeUInt16LE(16, 34);
  file.write('data', 36);
  file.writeUInt32LE(samples * 2, 40);
  for (let at = 0; at < samples; at += 1) {
    file.writeInt16LE(Math.round(3000 * Math.sin((at / rate) * 2 * Math.PI * 220)), 44 + at * 2);
  }
  return file;
}

async function openPlaylist(page: Page, address: string, button: string) {
  await page.goto(`${address}/?gallery=playlists`);
  await page.getByRole('button', { name: button, exact: true }).click();
  return page.getByRole('dialog');
}

const cardOf = (list: Locator, caption: string) =>
  list
    .locator('div')
    .filter({ hasText: caption })
    .filter({ has: list.page().getByLabel('More') })
    .last();

test('posts play one after another; a refused removal comes back, a real one moves on', async ({
  signedIn,
  server,
}) => {
  const { page, account } = await signedIn('Mira');
  await makePlaylist(server, account, ['First light', 'Second thoughts', 'Third time']);
  const list = await openPlaylist(page, server.address, 'Play Nights');
  const playing = (caption: string) => expect(cardOf(list, caption).getByLabel('Pause')).toBeVisible();
  const choose = async (caption: string, row: string) => {
    await cardOf(list, caption).getByLabel('More').click();
    await page.getByRole('button', { name: row }).click();
  };
  await playing('First light');
  await playing('Second thoughts');

  await choose('Third time', 'Keep replaying');
  await playing('Third time');
  await page.route('**/playlists/remove', (route) => route.abort(), { times: 1 });
  await choose('First light', 'Remove from this playlist');
  await expect(list.getByText('First light')).toBeVisible();
  await choose('Third time', 'Remove from this playlist');
  await expect(list.getByText('2 posts')).toBeVisible();
  await playing('First light');
  await list.getByRole('button', { name: 'Playing' }).click();
  await expect(list.getByLabel('Pause')).toHaveCount(0);
});

test('the next posts play, and the one that somebody writes below stays in sight', async ({
  signedIn,
  server,
}) => {
  const { page, account } = await signedIn('Teo');
  const captions = Array.from({ length: 8 }, (_, index) => `Post ${index + 1}.`);
  await makePlaylist(server, account, captions, { seconds: 1 });
  const card = (caption: string) => page.locator('article', { hasText: caption });
  await openPlaylist(page, server.address, 'Play Nights');
  await card('Post 1.').getByRole('button', { name: 'Comments', exact: true }).click();
  await page.getByPlaceholder(/^Add a comment/).fill('This one');
  await expect(card('Post 5.').getByLabel('Pause')).toBeAttached();
  // Not by an `expect` that waits: after the last post comes the first.
  expect((await page.getByText('Post 1.').boundingBox())!.y).toBeGreaterThan(0);
  await page.keyboard.press('Escape');
  await expect(page.getByText('Post 1.')).not.toBeInViewport();
});

test('a post far down the list is drawn and played when its turn comes', async ({ signedIn, server }) => {
  const { page, account } = await signedIn('Teo');
  const captions = Array.from({ length: 60 }, (_, index) => `Post ${index + 1}.`);
  await makePlaylist(server, account, captions, { seconds: 4 });
  const list = await openPlaylist(page, server.address, 'Nights');
  await expect(list.getByText('Post 1.')).toBeVisible();
  await page.mouse.move(200, 600);
  await expect(async () => {
    await page.mouse.wheel(0, 3000);
    await expect(list.getByText('Post 50.')).toBeAttached({ timeout: 100 });
  }).toPass();
  await cardOf(list, 'Post 50.').getByLabel('More').click();
  await page.getByRole('button', { name: 'Play next' }).click();
  await list.getByRole('button', { name: 'Play', exact: true }).first().click();
  await expect(cardOf(list, 'Post 1.').getByLabel('Pause')).toBeInViewport();
  await expect(cardOf(list, 'Post 50.').getByLabel('Pause')).toBeInViewport();
});

test('a playlist is renamed, pinned, given a cover and deleted', async ({ signedIn, server }) => {
  const { page, account } = await signedIn('Lena');
  await makePlaylist(server, account, []);
  const list = await openPlaylist(page, server.address, 'Nights');
  await expect(list.getByText('Nothing here yet.')).toBeVisible();
  const choose = async (row: string) => {
    await page.getByLabel('Playlist menu').click();
    await page.getByRole('button', { name: row }).click();
  };
  await choose('Rename');
  await page.getByRole('textbox', { name: 'Playlist name' }).fill('  Mornings ');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Renamed')).toBeVisible();
  await choose('Pin playlist to the top');
  await expect(page.getByText('Pinned to the top')).toBeVisible();
  await page.getByLabel('Playlist menu').click();
  await expect(page.getByRole('button', { name: 'Unpin playlist' })).toBeVisible();
  await page.keyboard.press('Escape');
  await choose('Change cover photo');
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Choose from gallery' }).click();
  await (await chooser).setFiles(join(__dirname, 'media', 'photo.jpg'));
  await expect(page.getByText('Cover updated')).toBeVisible();
  await page.getByLabel('Cover photo').click();
  await page.getByRole('button', { name: 'Remove current photo' }).click();
  await expect(page.getByText('Cover removed')).toBeVisible();
  await choose('Delete playlist');
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(page.getByText('Playlist deleted')).toBeVisible();
  await expect(page.getByText('Mornings')).toHaveCount(0);
});

test('a name in a playlist opens the profile', async ({ friends }) => {
  const [{ page, account }, ben] = await friends('Mira', 'Ben');
  const words = { caption: 'Low tide', topic: '', duration_s: 0, audio_ref: null };
  const { id: post_id } = await ben.account.call('/posts/create', words);
  await account.call('/playlists/create', { name: 'Nights', post_id });
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last();
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  for (const name of ['Settings', 'Playlists', 'Nights', 'ben']) await button(name).click();
  await button('More about Ben').click();
  await expect(button('Report')).toBeInViewport();
});

test('an answer that comes after the page was left changes the list alone', async ({ signedIn, server }) => {
  const { page, account } = await signedIn('Ivo');
  await makePlaylist(server, account, []);
  await makePlaylist(server, account, [], { name: 'Days' });
  await openPlaylist(page, server.address, 'Nights');
  let goOn = () => {};
  const held = new Promise<void>((resolve) => (goOn = resolve));
  await page.route('**/playlists/delete', (route) => held.then(() => route.continue()));
  const button = (name: string) => page.getByRole('button', { name, exact: true });

  await button('Playlist menu').click();
  await button('Delete playlist').click();
  await button('Delete').click();
  await button('Back').click();
  await button('Days').click();
  goOn();
  await expect(page.getByText('Playlist deleted')).toBeVisible();
  // The other page stands: it has a way back.
  await button('Back').click();
  await expect(button('Nights')).toHaveCount(0);
});
