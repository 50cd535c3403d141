import type { Page, Route } from '@playwright/test';
import { join } from 'node:path';
import { expect, test } from './fixtures';
import { begunOn, endInBackground, leaveApp } from './screens';
import { atRest, doubleTap, middleOf, swipe } from './touch';

const VIDEO = join(__dirname, 'media', 'vp9.webm');
const PHOTO = join(__dirname, 'media', 'photo.jpg');
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

async function openComposer(page: Page) {
  await button(page, 'Create').click();
  await page.getByRole('button', { name: /^Moment/ }).click();
  await expect(page.getByText('New moment')).toBeVisible();
}

async function choose(page: Page, from: string | RegExp, file: string) {
  const chooser = page.waitForEvent('filechooser');
  // A second dialog, for the second click, would take the first one's place.
  await page.getByRole('button', { name: from }).dblclick();
  await (await chooser).setFiles(file);
}

test('a video is split, sped up, silenced and shared as its author saw it', async ({ signedIn }) => {
  const { page, account } = await signedIn('Ada');
  await openComposer(page);
  await page.getByLabel('Caption').fill('By the #lake');
  await choose(page, /^Choose from gallery/, VIDEO);
  await expect(page.getByText('0:01', { exact: true }).first()).toBeVisible();

  await button(page, 'Trim').click();
  await expect(page.getByText('0:01.5 of 0:01.5')).toBeVisible();
  await button(page, 'Play or pause').click();
  const strip = await middleOf(page.getByLabel('Playhead'));
  await swipe(page, { x: strip.x - 60, y: strip.y }, strip);
  await button(page, 'Split').click();
  await expect(page.getByText('2 clips')).toBeVisible();
  await page.getByRole('tab', { name: 'Speed' }).click();
  const slider = (await page.getByRole('slider', { name: 'Speed' }).boundingBox())!;
  const knob = (stop: number) => ({ x: slider.x + 19 + ((slider.width - 38) * stop) / 9, y: slider.y + 24 });
  await swipe(page, knob(3), knob(6));
  await expect(page.getByText('2×').first()).toBeVisible();
  // "Share" lies beneath.
  await doubleTap(page, await atRest(button(page, 'Done')), 250);
  await expect(page.getByText(/ · 2 clips$/)).toBeVisible();

  await button(page, 'Turn the sound off').click();
  await page.getByLabel('Tags').pressSequentially('lake, Summer');
  const sent = page.waitForRequest('**/visual/create');
  await button(page, 'Share').click();
  const { edit, tags, caption } = (await sent).postDataJSON();
  expect({ tags, caption }).toEqual({ tags: ['summer'], caption: 'By the #lake' });
  expect(edit.video).toMatchObject({
    mute: true,
    segments: [
      [0, expect.any(Number)],
      [expect.any(Number), expect.any(Number), 1, 2],
    ],
  });
  expect(edit.video.segments[0][1]).toBeCloseTo(0.77, 1);
  await expect(page.getByText('New moment')).toBeHidden();
  const { username } = account.user;
  // Cutting may take its time on a busy machine.
  await expect
    .poll(async () => (await account.call('/visual/user', { username, before: null })).posts, {
      timeout: 30_000,
    })
    .toMatchObject([{ media_kind: 'video', caption: 'By the #lake', poster_id: expect.any(String) }]);
});

test('keys move and scale the picture on its card', async ({ signedIn }) => {
  const { page } = await signedIn('Kim');
  await openComposer(page);
  await page.getByLabel('Caption').fill('Bars');
  await choose(page, /^Choose from gallery/, PHOTO);
  await button(page, 'Edit the photo').press('Enter');
  const photo = page.getByRole('group', { name: 'Photo', exact: true });
  await page.clock.install();
  // Each step stays, however slowly they follow each other.
  for (const key of ['ArrowRight', 'ArrowRight', 'ArrowRight', '+', '+', '+', '+']) {
    await photo.press(key);
    await page.clock.fastForward(1000);
  }
  await button(page, 'Done').press('Enter');
  const sent = page.waitForRequest('**/visual/create');
  await button(page, 'Share').press('Enter');
  const { scale, x, y } = (await sent).postDataJSON().edit.crop;
  expect(scale).toBeCloseTo(1.1 ** 4);
  expect(x).toBeGreaterThan(0.05);
  expect(y).toBe(0);
});

test('what a server can’t cut is shared whole from there, if its author wants that', async ({ signedIn }) => {
  const { page, account } = await signedIn('Liv');
  const error = "This server can't cut videos. Share it whole.";
  const refuse = async (route: Route) => {
    // Whoever doesn't see its card yet is asked in a dialog instead.
    await page.getByRole('heading', { name: 'Moments', exact: true }).waitFor();
    await route.fulfill({ status: 422, json: { error } });
  };
  await page.route('**/visual/create', refuse, { times: 1 });
  await openComposer(page);
  await page.getByLabel('Caption').fill('By the sea');
  await page.getByLabel('Tags').pressSequentially('waves,');
  await choose(page, /^Choose from gallery/, VIDEO);
  await button(page, 'Turn the sound off').click();
  await button(page, 'Share').click();
  // On a narrow phone, too, the message has the line to itself.
  await page.setViewportSize({ width: 320, height: 640 });
  await expect.poll(async () => (await page.getByText(error).boundingBox())?.width).toBeGreaterThan(280);
  await expect(page.getByText(/ left$|almost done$/)).toBeHidden();
  const sent = page.waitForRequest('**/visual/create');
  await button(page, 'Share whole').click();
  await page.getByRole('alertdialog').or(page.getByRole('dialog')).getByText('Share whole').click();
  const { edit, tags, caption } = (await sent).postDataJSON();
  expect([edit.video, tags, caption]).toEqual([undefined, ['waves'], 'By the sea']);
  const { username } = account.user;
  await expect
    .poll(async () => (await account.call('/visual/user', { username, before: null })).posts)
    .toMatchObject([{ media_kind: 'video', caption: 'By the sea' }]);
});

test('a Moment that is still on its way is not replaced, and a failed one only when asked', async ({
  signedIn,
}) => {
  const { page } = await signedIn('Noor');
  let fail = () => {};
  const held = new Promise<void>((resolve) => (fail = resolve));
  await page.route(/\/media\/upload/, (route) => held.then(() => route.abort()));
  const make = async () => {
    await openComposer(page);
    await button(page, 'Share').click();
    await expect(page.getByText('Choose a photo or video first')).toBeVisible();
    await choose(page, /^Choose from gallery/, PHOTO);
    await expect(button(page, 'Edit')).toBeVisible();
    await button(page, 'Share').click();
    await expect(page.getByText('Write a caption to share your moment').first()).toBeVisible();
    await page.getByLabel('Caption').fill('Lake');
    await atRest(button(page, 'Share'));
    await button(page, 'Share').click();
  };
  await make();
  await expect(page.getByText('New moment')).toBeHidden();
  // By keys: the bar itself takes the touches.
  await page.getByRole('tab', { name: 'Home' }).press('Enter');
  await make();
  await expect(page.getByText('Your last Moment is still posting')).toBeVisible();
  fail();
  await expect(page.getByText('Moment not posted')).toBeVisible();
  await button(page, 'Not now').click();
  await button(page, 'Share').click();
  await expect(page.getByText('Discard your last Moment?')).toBeVisible();
  await button(page, 'Cancel').click();
  await expect(page.getByText('New moment')).toBeVisible();
  await page.goBack();
  await expect(page.getByText('New moment')).toBeHidden();
});

test('a Moment that wasn’t shared yet when the app ended is there again with all that was done to it, once', async ({
  signedIn,
}) => {
  const { page } = await signedIn('Ada');
  await openComposer(page);
  await choose(page, /^Choose from gallery/, VIDEO);
  await page.getByLabel('Caption').fill('Half a day’s work');
  await page.getByLabel('Tags').pressSequentially('lake, Summer');
  await button(page, 'Turn the sound off').click();
  await button(page, 'Edit').click();
  await button(page, 'Stickers').click();
  await button(page, '😎').click();
  await endInBackground(page, '😎');

  await openComposer(page);
  await expect(page.getByLabel('Caption')).toHaveValue('Half a day’s work');
  await expect(page.getByText('0:01', { exact: true }).first()).toBeVisible();
  const sent = page.waitForRequest('**/visual/create');
  await button(page, 'Share').click();
  const { edit, tags } = (await sent).postDataJSON();
  expect(tags).toEqual(['lake', 'summer']);
  expect(edit).toMatchObject({ video: { mute: true }, overlays: [{ type: 'sticker', emoji: '😎' }] });
  await expect.poll(() => begunOn(page)).toEqual([]);
});

test('a Moment that comes back while its composer is being closed waits for the next one', async ({
  signedIn,
}) => {
  const { page } = await signedIn('Ada');
  await openComposer(page);
  await choose(page, /^Choose from gallery/, PHOTO);
  await expect(button(page, 'Edit')).toBeVisible();
  await page.getByLabel('Caption').fill('Half a day’s work');
  await endInBackground(page, 'Half a day’s work');
  await page.evaluate(() => {
    const read = Blob.prototype.arrayBuffer;
    Blob.prototype.arrayBuffer = async function () {
      Blob.prototype.arrayBuffer = read;
      // The composer is being closed.
      await new Promise((resolve) => addEventListener('click', resolve, { capture: true, once: true }));
      return read.call(this);
    };
  });
  await openComposer(page);
  await button(page, 'Close').click();
  await expect(page.getByText('New moment')).toBeHidden();
  await openComposer(page);
  await expect(page.getByLabel('Caption')).toHaveValue('Half a day’s work');
});

test('tags that are being typed outlast the tab in which another Moment was begun', async ({ signedIn }) => {
  const { page: first, context } = await signedIn('Ada');
  await openComposer(first);
  await first.getByLabel('Caption').fill('Half a day’s work');
  await leaveApp(first, 'Half a day’s work');
  const second = await context.newPage();
  await second.goto(first.url());
  await openComposer(second);
  await second.getByLabel('Tags').fill('lake');
  await first.close();
  // The second tab has looked at what the first one left.
  const locks = () => second.evaluate(async () => Object.values(await navigator.locks.query()).flat().length);
  await expect.poll(locks).toBe(1);
  await expect(second.getByLabel('Tags')).toHaveValue('lake');
});

test('a gallery that was left without a word from the browser gives the composer back', async ({
  signedIn,
}) => {
  const { page } = await signedIn('Ada');
  await openComposer(page);
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: /^Choose from gallery/ }).click();
  await chooser;
  await page.evaluate(() => {
    for (const state of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }
  });
  await expect(page.getByText('Processing your video…')).toBeVisible();
  await expect(page.getByText('Processing your video…')).toBeHidden({ timeout: 10_000 });
  await choose(page, /^Choose from gallery/, PHOTO);
  await expect(button(page, 'Edit')).toBeVisible();
});

test.describe('with a long list', () => {
  test.use({ world: 'sample' });

  /** Answers the upload of a Moment whose author has scrolled on. */
  async function shareAndScrollOn(page: Page): Promise<Route> {
    const uploads = new Promise<Route>(
      (resolve) => void page.route(/\/media\/upload/, resolve, { times: 1 }),
    );
    await openComposer(page);
    await choose(page, /^Choose from gallery/, PHOTO);
    await page.getByLabel('Caption').fill('Lake');
    await button(page, 'Share').click();
    const upload = await uploads;
    const progress = page.getByRole('progressbar', { name: 'Posting' });
    await expect(progress).toBeInViewport();
    await page.mouse.move(200, 500);
    await expect(async () => {
      await page.mouse.wheel(0, 1500);
      await expect(progress).not.toBeInViewport({ timeout: 1_000 });
    }).toPass();
    return upload;
  }

  test('a Moment that got stuck is shown to its author, who has scrolled on', async ({ signedIn }) => {
    const { page } = await signedIn('Ada');
    const upload = await shareAndScrollOn(page);
    await upload.fulfill({ status: 400, json: { error: 'Out of order' } });
    await expect(page.getByText('Out of order')).toBeInViewport();
  });

  test('one that is posted waits for the comments that its author has open on another', async ({
    signedIn,
  }) => {
    const { page } = await signedIn('Ada');
    const upload = await shareAndScrollOn(page);
    await page
      .getByRole('button', { name: /^Comments/ })
      .last()
      .click();
    await atRest(page.getByPlaceholder(/^Add a comment for/));
    await upload.continue();
    await expect(page.getByText('Posted!')).toHaveCount(1);
    await expect(page.getByText('Posted!')).toHaveCount(0);
    await expect(page.getByText('Lake')).toHaveCount(0);
    await page.keyboard.press('Escape');
    await expect(page.getByText('Lake')).toBeInViewport();
  });
});
