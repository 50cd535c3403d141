import type { Locator, Page } from '@playwright/test';
import sharp from 'sharp';
import type { TestServer } from '../server';
import { message, upload } from './calls';
import { expect, test, type Person } from './fixtures';
import { openChat, ring, uncovered } from './screens';
import { LONG, postStory, uploadSample } from './storyKit';
import { atRest, middleOf, pinch, swipe, wheelPinch } from './touch';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });

async function postMoment(server: TestServer, author: Person, file: string, caption: string) {
  const { media_id, kind } = await uploadSample(server, author, file);
  const media = { media_kind: kind as 'image' | 'video', media_ref: media_id, duration_s: 5 };
  return author.call('/visual/create', { ...media, caption, tags: [], edit: null });
}

async function openMoments(page: Page) {
  await page.getByRole('tab', { name: 'Moments' }).press('Enter');
  await atRest(page.getByText('For You').last());
}

/** The videos that play now, by how far they are. */
const playing = (page: Page) =>
  page.evaluate(() =>
    [...document.querySelectorAll('video')].filter((each) => !each.paused).map((each) => each.currentTime),
  );

/** Of each video that plays now, whether its middle is on the screen. */
const playingInSight = (page: Page) =>
  page.evaluate(() =>
    [...document.querySelectorAll('video')]
      .filter((each) => !each.paused)
      .map((each) => each.getBoundingClientRect())
      .map(({ top, height }) => top + height / 2 > 0 && top + height / 2 < innerHeight),
  );

test('the video in sight plays, goes on in the viewer, and is liked in both places at once', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const author = await newPerson('Vera Film');
  await postMoment(server, author, 'pictures/sea.mp4', 'Over the #sea');
  const { page, context, account } = await signedIn('Ada');
  await openMoments(page);
  await expect.poll(() => playing(page)).toHaveLength(1);

  await button(page, /^Open the video/).click();
  await expect(button(page, 'Close')).toBeVisible();
  await expect.poll(() => playing(page)).toHaveLength(1);
  // Beneath a call nobody could stop it.
  const room = await ring({ page, context, account }, author);
  await expect.poll(() => playing(page)).toHaveLength(0);
  await author.call('/call/hangup', { room, reason: 'hangup' });
  await expect.poll(() => playing(page)).toHaveLength(1);
  await uncovered(page);
  await button(page, 'Like').last().click();
  await button(page, 'Pause').click();
  await expect.poll(() => playing(page)).toHaveLength(0);
  await page.keyboard.press('Escape');
  await expect(button(page, 'Close')).toBeHidden();
  await expect(button(page, /^Unlike/)).toBeVisible();
  await expect(page.getByText('1 like', { exact: true })).toBeVisible();
  await expect
    .poll(async () => (await account.call('/visual/tag', { tag: 'sea', before: null })).posts)
    .toMatchObject([{ liked: true, likes: 1 }]);
  await expect.poll(() => playing(page)).toHaveLength(1);
  // Nothing is heard from a tab of the browser that was left, nor beneath another tab of the app.
  const turn = (state: string) =>
    page.evaluate((value) => {
      Object.defineProperty(document, 'visibilityState', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, state);
  await turn('hidden');
  await expect.poll(() => playing(page)).toHaveLength(0);
  await turn('visible');
  await expect.poll(() => playing(page)).toHaveLength(1);
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await expect.poll(() => playing(page)).toHaveLength(0);
});

test('a Moment’s video rests while somebody speaks below it', async ({ signedIn, newPerson, server }) => {
  const author = await newPerson('Vera Film');
  const { id: post_id } = await postMoment(server, author, 'pictures/sea.mp4', 'Over the sea');
  const { media_id: audio_ref } = await uploadSample(server, author, 'voices/ferry.m4a');
  const spoken = { text: '', parent_id: null, audio_ref, duration_s: 9 };
  await author.call('/visual/comment', { post_id, client_id: 'ferry'.padEnd(24, '0'), ...spoken });
  const { page } = await signedIn('Ada');
  await openMoments(page);
  await expect.poll(() => playing(page)).toHaveLength(1);
  await button(page, /^Comments/).click();
  await button(page, 'Play voice').click();
  await expect.poll(() => playing(page)).toHaveLength(0);
  await button(page, 'Stop').click();
  await expect.poll(() => playing(page)).toHaveLength(1);
});

test('a Moment that was opened from a chat isn’t heard beneath its analytics, nor beneath a story', async ({
  friends,
  server,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const { id: post_id } = await postMoment(server, ada.account, 'pictures/sea.mp4', 'Over the sea');
  await ben.account.call('/dm/send', { ...message(ada.account, ''), kind: 'moment', post_id });
  await postStory(server, ben.account, 'pictures/desert.jpg', { overlays: [LONG] });
  const written = { text: 'Where is it?', parent_id: null, audio_ref: null, duration_s: 0 };
  await ben.account.call('/visual/comment', { post_id, client_id: 'where'.padEnd(24, '0'), ...written });
  const { page } = ada;
  await openChat(ada, ben.account);
  await button(page, 'Moment of ada').click();
  await expect.poll(() => playing(page)).toHaveLength(1);
  await button(page, 'More').last().click();
  await button(page, 'View analytics').click();
  await expect.poll(() => playing(page)).toHaveLength(0);
  await atRest(page.getByText('Post analytics'));
  await page.keyboard.press('Escape');
  await expect.poll(() => playing(page)).toHaveLength(1);
  await button(page, /^Comments/)
    .last()
    .click();
  await button(page, 'ben’s story').click();
  await expect.poll(() => playing(page)).toHaveLength(0);
});

test('the video in sight is the one that plays, also where a refresh has brought a photo above it', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const author = await newPerson('Vera Film');
  await postMoment(server, author, 'pictures/sea.mp4', 'Over the sea');
  const { page } = await signedIn('Ada');
  await openMoments(page);
  await expect.poll(() => playing(page)).toHaveLength(1);

  await postMoment(server, author, 'pictures/desert.jpg', 'Sand');
  await button(page, 'Refresh').locator('visible=true').first().press('Enter');
  await expect(page.getByText('Sand')).toBeInViewport();
  await expect.poll(() => playingInSight(page)).toEqual([]);
  await button(page, /^Open the video/).evaluate((card) => card.scrollIntoView({ block: 'center' }));
  await expect.poll(() => playingInSight(page)).toEqual([true]);
});

test('a hashtag leads to its Moments, and what nobody wants to see goes', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const author = await newPerson('Vera Photo');
  await postMoment(server, author, 'pictures/desert.jpg', 'Sand #dry');
  await postMoment(server, author, 'pictures/mango.jpg', 'Fruit #ripe');
  const { page, account } = await signedIn('Ada');
  const { genres } = await account.call('/feeds/genres', {});
  await account.call('/visual/feeds/create', { name: 'Outdoors', genres: [genres[0]!.id] });
  await openMoments(page);
  await expect(page.getByRole('tab', { name: 'Outdoors' })).toBeVisible();
  await page.getByRole('link', { name: '#dry' }).press('Enter');
  await expect(page.getByText('1 post', { exact: true })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByText('1 post', { exact: true })).toBeHidden();
  await expect(page.getByRole('link', { name: '#dry' })).toBeFocused();

  await button(page, 'More').locator('visible=true').first().click();
  await page.getByText('Not interested').click();
  await expect(button(page, /^Open the photo/)).toHaveCount(1);
});

test('nobody is said to watch a Moment on the page of a hashtag that they have closed', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const author = await newPerson('Vera Photo');
  await postMoment(server, author, 'pictures/desert.jpg', 'Sand #dry');
  const { page } = await signedIn('Ada');
  await openMoments(page);
  // Only the hashtag's page has it: the feed has come already.
  const { id } = await postMoment(server, author, 'pictures/mango.jpg', 'Dried #dry');
  await page.getByRole('link', { name: '#dry' }).press('Enter');
  await expect(page.getByText('Dried')).toBeInViewport();
  await page.keyboard.press('Escape');
  await expect(page.getByText('Dried')).toHaveCount(0);

  // A visit to the author's profile is told at once, with all that was seen until then.
  const told = page.waitForRequest('**/visual/feed/events');
  await page.getByText(author.user.username, { exact: true }).locator('visible=true').first().click();
  const { events } = (await told).postDataJSON();
  // The one in the feed is still in sight: its visit goes on.
  expect(events).toEqual([
    expect.objectContaining({ post_id: id, event_type: 'view', source: 'tag' }),
    expect.objectContaining({ event_type: 'profile' }),
  ]);
});

test('"Watch again" answers the finger, however long the server takes', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const author = await newPerson('Vera Film');
  for (const caption of ['One', 'Two', 'Three'])
    await postMoment(server, author, 'pictures/sea.mp4', caption);
  const { page } = await signedIn('Ada');
  await openMoments(page);
  const end = page.getByText("You're all caught up");
  await button(page, 'Watch again').last().scrollIntoViewIfNeeded();
  let answer = () => {};
  const waits = new Promise<void>((go) => (answer = go));
  await page.route('**/visual/feed', (route) => waits.then(() => route.continue()));
  await button(page, 'Watch again').last().click();
  await expect(page.getByText('Three')).toBeInViewport();
  await expect(end).toHaveCount(0);
  answer();
  await expect(end).toHaveCount(1);
});

test('a photo that the connection lost on its way comes by itself', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const author = await newPerson('Vera Film');
  const { media_id } = await postMoment(server, author, 'pictures/desert.jpg', 'Sand');
  const { page } = await signedIn('Ada');
  const photo = page.locator(`img[src*="${media_id}"]`);
  await page.route(new RegExp(media_id), (route) => route.abort());
  await openMoments(page);
  await expect(photo).toHaveCSS('visibility', 'hidden');
  await page.unrouteAll({ behavior: 'wait' });
  await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);
});

test('a photo that is taken back leaves the viewer with its card', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const author = await newPerson('Vera Gone');
  const { id: post_id } = await postMoment(server, author, 'pictures/desert.jpg', 'Sand');
  const { page } = await signedIn('Ada');
  await openMoments(page);
  await button(page, /^Open the photo/).click();
  await atRest(button(page, 'Close'));
  await author.call('/visual/delete', { post_id });
  await expect(button(page, 'Close')).toBeHidden();
  await expect(button(page, /^Open the photo/)).toBeHidden();
});

test('two fingers enlarge the photo in the viewer, not the whole app', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const author = await newPerson('Vera Wide');
  await postMoment(server, author, 'pictures/desert.jpg', 'Sand');
  const { page } = await signedIn('Ada');
  await openMoments(page);
  await button(page, /^Open the photo/).click();
  const viewer = page.getByRole('dialog', { name: `Moment of ${author.user.username}` });
  const photo = viewer.getByLabel('Photo', { exact: true }).locator('img');
  await atRest(button(page, 'Close'));
  const before = page.viewportSize()!.width;
  await expect.poll(async () => (await photo.boundingBox())!.width).toBeCloseTo(before);
  const middle = await middleOf(photo);
  await pinch(page, middle, 80, 200);
  expect((await photo.boundingBox())!.width).toBeGreaterThan(2 * before);
  expect(await page.evaluate(() => visualViewport!.scale)).toBe(1);
  await pinch(page, middle, 200, 60);
  // A touchpad pinches beside the photo, too.
  await wheelPinch(page, { x: 12, y: 832 }, 4);
  await expect.poll(async () => (await photo.boundingBox())!.width).toBeGreaterThan(2 * before);
  await wheelPinch(page, { x: 12, y: 832 }, -8);
  await expect.poll(async () => (await photo.boundingBox())!.width).toBeCloseTo(before);
  await swipe(page, middle, { x: middle.x, y: middle.y + 200 });
  await expect(button(page, 'Close')).toBeHidden();
});

test('the Moment that was tapped on a profile opens, and stays in sight above its comments', async ({
  signedIn,
  server,
}) => {
  const { page, account } = await signedIn('Ada');
  const pictures = ['desert.jpg', 'mango.jpg', 'sea.mp4'];
  for (let at = 0; at < 12; at += 1) {
    const lines = 'A caption that takes more than a single line of the card. '.repeat(at % 4);
    await postMoment(server, account, `pictures/${pictures[at % 3]}`, `Day ${at}. ${lines}`);
  }
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await expect(button(page, 'Edit profile')).toBeVisible();
  await page.getByRole('tab', { name: 'Moments' }).first().click();
  // The newest come first.
  await page.getByRole('button', { name: /: Day 2\./ }).click();
  const list = page.getByRole('dialog');
  const heading = list.getByRole('heading', { name: 'Moments' });
  await atRest(heading);
  const top = (await heading.boundingBox())!.y;
  // Cards above it are still being drawn: it is known by its words, not by its number.
  const nearest = (label: string) =>
    list.getByText(/^Day 2\./).locator(`xpath=preceding::*[starts-with(@aria-label, "${label}")][1]`);
  await expect
    .poll(async () => Math.abs(((await nearest('More').boundingBox())?.y ?? 0) - top - 45))
    .toBeLessThan(20);

  const picture = (await nearest('Open the').elementHandle())!;
  await nearest('Comments').click();
  const sheet = await atRest(page.getByRole('heading', { name: 'Comments' }));
  await expect
    .poll(async () => {
      const { y, height } = (await picture.boundingBox())!;
      return y > 0 && y + height < sheet.y;
    })
    .toBe(true);
});

test('one’s own Moment is opened from the profile, talked about, and deleted everywhere', async ({
  signedIn,
  server,
}) => {
  const { page, account } = await signedIn('Ada');
  await postMoment(server, account, 'pictures/mango.jpg', 'Breakfast');
  await openMoments(page);
  await expect(button(page, /^Open the photo/)).toBeVisible();
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await expect(button(page, 'Edit profile')).toBeVisible();
  await page.getByRole('tab', { name: 'Moments' }).first().click();
  await button(page, /^Photo: Breakfast/).click();
  await button(page, /^Comments/)
    .last()
    .click();
  await page.getByPlaceholder(/comment/i).fill('With honey');
  await button(page, 'Send').last().click();
  await expect(page.getByText('With honey')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByText('With honey')).toHaveCount(0);
  await expect(page.getByText('1 comment', { exact: true }).last()).toBeVisible();

  const erase = async () => {
    await button(page, 'More').last().click();
    await page.getByText('Delete', { exact: true }).click();
    await expect(page.getByText('Delete this Moment?')).toBeVisible();
    await button(page, 'Delete').last().click();
    await expect(page.getByText('Delete this Moment?')).toHaveCount(0);
  };
  await page.route('**/visual/delete', (route) => route.abort(), { times: 1 });
  await erase();
  await expect(page.getByText(/^Couldn't reach the server/)).toBeVisible();
  await erase();
  await expect(page.getByText('Breakfast')).toHaveCount(0);
  // No empty page stays behind.
  await expect(button(page, 'Edit profile')).toBeVisible();
});

const SKY = { r: 0, g: 190, b: 255 };
const PLATE = { r: 255, g: 0, b: 255 };

/** A photo with a number plate, which lies under a drawing once the photo is cut to a square. */
async function postCovered(server: TestServer, author: Person) {
  const plate = { width: 96, height: 96, channels: 3, background: PLATE } as const;
  const photo = await sharp({ create: { width: 1600, height: 900, channels: 3, background: SKY } })
    .composite([{ input: await sharp({ create: plate }).png().toBuffer(), left: 592, top: 402 }])
    .png()
    .toBuffer();
  return author.call('/visual/create', {
    caption: 'Parked',
    media_kind: 'image',
    media_ref: await upload(server, author, 'image/png', photo),
    duration_s: 0,
    tags: [],
    edit: {
      aspect: 1,
      crop: { scale: 16 / 9, x: 0, y: 0, rotate: 0 },
      overlays: [
        {
          type: 'draw',
          strokes: [
            {
              brush: 'pen',
              color: '#000',
              width: 75,
              pts: [
                [0.32, 0.5],
                [0.324, 0.5],
              ],
            },
          ],
        },
      ],
    },
  });
}

/** Which of the photo's colours are seen there. */
async function seenIn(place: Locator) {
  const { data, info } = await sharp(await place.screenshot())
    .raw()
    .toBuffer({ resolveWithObject: true });
  const has = ({ r, g, b }: typeof SKY) => {
    for (let at = 0; at < data.length; at += info.channels) {
      const off = [r, g, b].map((value, channel) => Math.abs(value - data[at + channel]!));
      if (Math.max(...off) < 40) return true;
    }
    return false;
  };
  return { sky: has(SKY), plate: has(PLATE) };
}

test('what its author covered is covered wherever a Moment shows', async ({ friends, server }) => {
  const [ada, { account: ben }] = await friends('Ada', 'Ben');
  const { page, account } = ada;
  const { id } = await postCovered(server, account);
  const expectCovered = (place: Locator) =>
    expect.poll(() => seenIn(place)).toEqual({ sky: true, plate: false });

  await openMoments(page);
  await expectCovered(button(page, /^Open the photo/));
  await button(page, /^Share/).click();
  const sheet = page.getByRole('dialog', { name: 'Share' });
  await atRest(sheet.getByPlaceholder('Write something…'));
  await expectCovered(sheet);
  await page.keyboard.press('Escape');
  await button(page, 'More').last().click();
  await page.getByText('View analytics').click();
  await atRest(page.getByRole('heading', { name: 'Post analytics' }));
  await expectCovered(page.getByRole('dialog').last());
  await page.keyboard.press('Escape');

  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await expect(button(page, 'Edit profile')).toBeVisible();
  await page.getByRole('tab', { name: 'Moments' }).first().click();
  await expectCovered(button(page, /^Photo: Parked/));

  await openChat(ada, ben);
  const { message: sent } = await ben.call('/dm/send', {
    ...message(account, ''),
    kind: 'moment',
    post_id: id,
  });
  await expectCovered(button(page, 'Moment of ada'));
  await ben.call('/dm/send', { ...message(account, 'Nice'), reply_to: sent.id });
  await expectCovered(button(page, 'Quoted message'));
});
