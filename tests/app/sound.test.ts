import type { Locator, Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { ring } from './screens';
import { postStory, uploadSample } from './storyKit';

/** Voices of nine seconds: the first knows its length, the second learns it. */
const NOTES = 'voicebars';

const bars = (page: Page, index: number) => page.getByLabel('Position').nth(index);
const playing = (page: Page) => page.getByRole('button', { name: 'Stop', exact: true });

async function tapAt(row: Locator, part: number): Promise<void> {
  const box = await row.boundingBox();
  if (!box) throw new Error('no bars');
  await row.click({ position: { x: box.width * part, y: box.height / 2 } });
}

test('a tap on the bars starts there, and goes on from there while it plays', async ({ gallery }) => {
  const page = await gallery(NOTES);
  await tapAt(bars(page, 0), 0.6);
  await expect(playing(page)).toHaveCount(1);
  await expect(page.getByText(/^0:0[3-4]$/)).toBeVisible();
  await expect(page.getByText(/^0:0[1-2]$/)).toBeVisible();
  await tapAt(bars(page, 0), 0.1);
  await expect(page.getByText(/^0:0[3-7]$/)).toBeVisible();
  await tapAt(bars(page, 0), 0.9);
  await expect(playing(page)).toHaveCount(0);
  await expect(page.getByText('0:09')).toHaveCount(2);
});

test('a voice that the system has paused rests, and a tap plays on from there', async ({ gallery }) => {
  const page = await gallery(NOTES);
  await page.evaluate(() => {
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      // What a media key, a call or another app does.
      addEventListener('systempause', () => this.pause(), { once: true });
      return play.call(this);
    };
  });
  await tapAt(bars(page, 0), 0.5);
  await expect(page.getByText(/^0:0[2-3]$/)).toBeVisible();
  await page.evaluate(() => dispatchEvent(new Event('systempause')));
  await expect(playing(page)).toHaveCount(0);
  await page.getByRole('button', { name: 'Play voice' }).first().click();
  await expect(playing(page)).toHaveCount(1);
  await expect(page.getByText(/^0:0[1-3]$/)).toBeVisible();
  await expect(page.getByText(/^0:0[4-9]$/)).toHaveCount(1);
});

test('one voice at a time plays, and one that is stopped begins anew', async ({ gallery }) => {
  const page = await gallery(NOTES);
  const play = page.getByRole('button', { name: 'Play voice' });
  await play.first().click();
  await expect(page.getByText(/^0:0[3-7]$/)).toBeVisible();
  // With the first one playing, the first that can be started is the second.
  await play.first().click();
  await expect(playing(page)).toHaveCount(1);
  await expect(page.getByText('0:09')).toHaveCount(3);
  await playing(page).click();
  await expect(playing(page)).toHaveCount(0);
  await expect(page.getByText('0:00')).toHaveCount(2);

  await play.first().dblclick();
  // Long enough for a voice that had been started to show it.
  await page.waitForTimeout(500);
  await expect(playing(page)).toHaveCount(0);
});

test('a voice ends beneath a new story, and a story’s own goes on after a call', async ({
  friends,
  server,
}) => {
  const [ada, { account: ben }] = await friends('Ada', 'Ben');
  const { page } = ada;
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  const { media_id } = await uploadSample(server, ben, 'voices/letter.m4a');
  await ben.call('/posts/create', { caption: 'Hear this', topic: '', duration_s: 20, audio_ref: media_id });
  const overlays = [{ type: 'voice' as const, media_id, duration_s: 20 }];
  await postStory(server, ben, 'pictures/desert.jpg', { overlays });
  await page.reload();
  for (const name of ['Play', 'Share', 'Add to story']) await press(name);
  await expect(page.getByRole('button', { name: 'Your story', exact: true })).toBeInViewport();
  // Much sooner than at its end.
  await expect(page.getByLabel('Pause', { exact: true })).toHaveCount(0, { timeout: 5_000 });
  await page.keyboard.press('Escape');

  await press('Ben');
  await expect(playing(page)).toBeVisible();
  await ring(ada, ben);
  await press('Decline');
  await expect(playing(page)).toBeVisible();
});
