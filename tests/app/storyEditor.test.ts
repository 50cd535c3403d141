import type { Locator, Page } from '@playwright/test';
import { join } from 'node:path';
import sharp from 'sharp';
import type { StoryItem } from '#/contract/stories';
import type { MomentLook } from '#/screens/stories/editor/editorAsset';
import { refuseDevices, watchMicrophone } from './devices';
import { expect, test } from './fixtures';
import { begunOn, endInBackground, told } from './screens';
import { atRest, middleOf, pinch, swipe } from './touch';

const PHOTO = join(__dirname, 'media', 'photo.jpg');
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const radio = (page: Page, name: string) => page.getByRole('radio', { name, exact: true });

async function openCreator(page: Page) {
  await button(page, 'Create').click();
  await page.getByRole('button', { name: 'Story Shares for 24 hours' }).click();
  await expect(page.getByText('New story')).toBeVisible();
}

async function openPhoto(page: Page) {
  await openCreator(page);
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Library').click();
  await (await chooser).setFiles(PHOTO);
  await expect(button(page, 'Your story')).toBeVisible();
}

/** With that of all it stands in. */
function opacityOf(element: Element): number {
  let opacity = 1;
  for (let at: Element | null = element; at; at = at.parentElement)
    opacity *= Number(getComputedStyle(at).opacity);
  return opacity;
}

/** Of both pictures at one size: by how much a colour differs on average, of 255. */
async function difference(one: Buffer, other: Buffer): Promise<number> {
  const [a, b] = await Promise.all(
    [one, other].map((png) =>
      sharp(png).removeAlpha().resize(390, 585, { fit: 'fill' }).blur(1).raw().toBuffer(),
    ),
  );
  return a!.reduce((sum, value, at) => sum + Math.abs(value - b![at]!), 0) / a!.length;
}

test('a story looks the same to its author and to everybody else, on phones of any width', async ({
  gallery,
}) => {
  const page = await gallery('canvas');
  await page.setViewportSize({ width: 430, height: 900 });
  const shot = (name: string) => page.getByTestId(name).screenshot();
  const gifs = page.locator('img[src*="/gifs/"]');
  const areLoaded = (all: Element[]) => all.every((gif) => (gif as HTMLImageElement).naturalWidth > 0);
  await expect(gifs.first()).toBeAttached();
  await expect.poll(() => gifs.evaluateAll(areLoaded)).toBe(true);
  const seen = await shot('seen 390');
  expect(await difference(seen, await shot('made 390'))).toBeLessThan(0.5);
  // The edges of letters differ; layers that were a fortieth too large would make it 9.
  for (const name of ['seen 320', 'seen 430', 'made 320', 'made 430'])
    expect(await difference(seen, await shot(name)), name).toBeLessThan(4);
});

test('a photo is written and drawn on, and its story is posted after a failure without being made again', async ({
  signedIn,
}) => {
  const { page, account } = await signedIn('Ada');
  await openPhoto(page);
  await pinch(page, { x: 195, y: 600 }, 100, 150);

  await button(page, 'Text').click();
  await button(page, 'Done').click();
  await button(page, 'Text').dblclick();
  await expect(page.getByRole('textbox')).toBeFocused();
  // However much is written, its end stays above the fonts.
  await page.getByRole('textbox').fill('By the lake, '.repeat(60));
  const [words, fonts] = [page.getByRole('textbox'), radio(page, 'Classic')];
  const [above, below] = await Promise.all([words.boundingBox(), fonts.boundingBox()]);
  expect(above!.y + above!.height).toBeLessThan(below!.y);
  await page.getByRole('textbox').fill('By the lake');
  await button(page, 'Bg').click();
  await radio(page, 'Red').click();
  // Choosing a color leaves the focus in the text.
  await expect(words).toBeFocused();
  await page.keyboard.press('Escape');
  const text = button(page, 'Text: By the lake');
  const at = await atRest(text);
  await swipe(page, at, { x: at.x, y: at.y + 100 });
  // The wheel acts on what is selected, wherever the mouse is.
  await page.mouse.move(60, 700);
  await page.mouse.wheel(0, -300);
  await page.keyboard.down('Shift');
  await page.mouse.wheel(0, 300);
  await page.keyboard.up('Shift');
  // The next text isn't written on top of this one.
  await button(page, 'Text').click();
  await expect.poll(() => page.getByText('By the lake').evaluate(opacityOf)).toBe(0);
  await button(page, 'Done').click();
  await expect.poll(() => page.getByText('By the lake').evaluate(opacityOf)).toBe(1);

  await button(page, 'Stickers').click();
  await button(page, '😎').click();
  await button(page, 'Stickers').click();
  await radio(page, 'GIFs').click();
  await button(page, 'Result 1').click();
  await button(page, 'Remove').click();

  await button(page, 'Draw').click();
  await page.getByTestId('drawing').tap({ position: { x: 100, y: 300 } });
  // A line may also begin beside the brushes.
  await swipe(page, { x: 20, y: 715 }, { x: 200, y: 320 });
  await radio(page, 'Marker').click();
  await swipe(page, { x: 100, y: 400 }, { x: 389, y: 400 });
  await button(page, 'Undo').click();
  // "Your story" comes up in the same place, where the second tap must not press it.
  await button(page, 'Done').dblclick();

  await page.route(
    '**/stories/create',
    (route) => route.fulfill({ status: 400, json: { error: 'Not now' } }),
    {
      times: 2,
    },
  );
  await button(page, 'Your story').click();
  await expect(page.getByText('Story not posted')).toBeVisible();
  await expect(page.getByText('Not now').first()).toBeVisible();
  await button(page, 'Try again').click();
  // It fails again, and its author leaves it on home for now.
  await page.getByRole('dialog').getByRole('button', { name: 'Not now' }).click();
  const posted = told(page, 'Story posted');
  await button(page, 'Retry').click();
  await posted;
  await expect.poll(async () => (await account.call('/stories/tray', {})).groups.length).toBe(1);

  const [story] = (await account.call('/stories/tray', {})).groups[0]!.items;
  expect(story).toMatchObject({ kind: 'image', background: null });
  expect(story!.overlays).toEqual([
    {
      ...{
        type: 'crop',
        scale: expect.closeTo(1.5, 1),
        x: expect.closeTo(0),
        y: expect.closeTo(0),
        rotate: 0,
      },
      ...{ aspect: expect.closeTo(390 / 844), ar: expect.closeTo(240 / 320) },
    },
    { type: 'draw', strokes: [expect.objectContaining({ brush: 'pen', width: 6, color: '#ffffff' })] },
    {
      type: 'text',
      text: 'By the lake',
      color: '#fff',
      bg: '#ff2d4b',
      font: 'classic',
      align: 'center',
      w: expect.any(Number),
      h: expect.any(Number),
      x: expect.closeTo(0.5),
      y: expect.closeTo(0.42 + 100 / 844, 2),
      scale: expect.closeTo(Math.exp(0.5)),
      rotate: 30,
    },
    { type: 'sticker', emoji: '😎', x: 0.5, y: 0.5, scale: 1, rotate: 0 },
  ]);
});

/** The part of a screenshot that has this colour, give or take what a photo's compression does. */
async function partOf(png: Buffer, color: readonly number[]): Promise<number> {
  const pixels = await sharp(png).removeAlpha().raw().toBuffer();
  let found = 0;
  for (let at = 0; at < pixels.length; at += 3)
    if (color.every((value, channel) => Math.abs(pixels[at + channel]! - value) < 60)) found += 1;
  return (3 * found) / pixels.length;
}

test('others see the part of a wide photo that its author chose, and nothing of what is covered', async ({
  friends,
}) => {
  const [{ page, account }, reader] = await friends('Ada', 'Ben');
  const [grey, blue, green, pink] = ['#808080', '#0000ff', '#00ff00', '#ff00ff'];
  // The middle third, what lies beside it, and on the left of it a number plate.
  const photo = await sharp(
    Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="1800" height="844">
      <rect width="1800" height="844" fill="${green}"/><rect width="600" height="844" fill="${grey}"/>
      <rect x="1200" width="600" height="844" fill="${blue}"/>
      <rect x="260" y="344" width="80" height="20" fill="${pink}"/></svg>`),
  )
    .png()
    .toBuffer();
  await openCreator(page);
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Library').click();
  await (await chooser).setFiles({ name: 'a.png', mimeType: 'image/png', buffer: photo });
  await expect(button(page, 'Your story')).toBeVisible();
  const canvas = () => page.screenshot();
  await expect.poll(async () => partOf(await canvas(), [0, 255, 0])).toBeGreaterThan(0.7);
  for (let turn = 0; turn < 2; turn += 1) await swipe(page, { x: 40, y: 600 }, { x: 340, y: 600 });
  await expect.poll(async () => partOf(await canvas(), [128, 128, 128])).toBeGreaterThan(0.7);
  await expect.poll(async () => partOf(await canvas(), [255, 0, 255])).toBeGreaterThan(0);
  await button(page, 'Text').click();
  await page.getByRole('textbox').fill('Hidden');
  await button(page, 'Bg').click();
  await radio(page, 'Red').click();
  await button(page, 'Done').click();
  await expect.poll(async () => partOf(await canvas(), [255, 0, 255])).toBe(0);
  await button(page, 'Your story').click();

  const showsNoMore = async (place: Locator, least: number) => {
    await expect.poll(async () => partOf(await place.screenshot(), [128, 128, 128])).toBeGreaterThan(least);
    const png = await place.screenshot();
    const hidden = { blue: [0, 0, 255], green: [0, 255, 0], pink: [255, 0, 255] };
    for (const [name, color] of Object.entries(hidden)) expect(await partOf(png, color), name).toBe(0);
  };
  const viewer = reader.page.getByTestId('stories');
  for (const [width, height] of [
    [360, 640],
    [412, 915],
  ] as const) {
    await reader.page.setViewportSize({ width, height });
    await button(reader.page, 'Ada').click();
    await showsNoMore(viewer, 0.5);
    await reader.page.keyboard.press('Escape');
    await expect(viewer).toHaveCount(0);
  }

  // Neither does the highlight that keeps it.
  const [{ id: story_id }] = (await account.call('/stories/tray', {})).groups[0]!.items as [StoryItem];
  await account.call('/highlights/create', { name: 'Trips', story_id, client_id: 'c1' });
  await button(reader.page, 'Ada').click();
  await button(reader.page, 'ada’s profile').click();
  await showsNoMore(button(reader.page, 'Trips, highlight'), 0.1);
});

test('a story that wasn’t posted yet when the app ended is there again, until its author leaves it', async ({
  signedIn,
}) => {
  const { page, account } = await signedIn('Ada');
  await openPhoto(page);
  await pinch(page, { x: 195, y: 600 }, 100, 150);
  await button(page, 'Voice').click();
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await button(page, 'Stop').click();
  await button(page, 'Text').click();
  await page.getByRole('textbox').fill('By the lake');
  const open = async () => {
    await button(page, 'Create').click();
    await page.getByRole('button', { name: 'Story Shares for 24 hours' }).click();
  };
  for (const isPosted of [false, true]) {
    await endInBackground(page, 'By the lake');
    await open();
    await expect(button(page, 'Text: By the lake')).toBeVisible();
    if (isPosted) await button(page, 'Your story').click();
  }
  await expect.poll(() => begunOn(page)).toEqual([]);
  await expect.poll(async () => (await account.call('/stories/tray', {})).groups.length).toBe(1);
  const [story] = (await account.call('/stories/tray', {})).groups[0]!.items;
  expect(story).toMatchObject({
    kind: 'image',
    overlays: [
      { type: 'crop', scale: expect.closeTo(1.5, 1) },
      { type: 'voice', media_id: expect.any(String) },
      { type: 'text', text: 'By the lake' },
    ],
  });

  await openPhoto(page);
  await button(page, 'Text').click();
  await page.getByRole('textbox').fill('Given up');
  await endInBackground(page, 'Given up');
  await open();
  await expect(button(page, 'Text: Given up')).toBeVisible();
  await button(page, 'Close').click();
  await expect(page.getByText('New story')).toBeVisible();
  await expect.poll(() => begunOn(page)).toEqual([]);
});

test('a voice story ends by itself after two minutes, and is kept', async ({ signedIn }) => {
  const { page, account } = await signedIn('Noor');
  await openCreator(page);
  await page.clock.install();
  await button(page, 'Voice').click();
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await page.clock.fastForward('02:05');
  await button(page, 'Your story').click();
  const stories = async () => (await account.call('/stories/tray', {})).groups[0]?.items;
  await expect
    .poll(stories)
    .toMatchObject([{ kind: 'audio', overlays: [{ type: 'crop' }, { type: 'voice', duration_s: 120 }] }]);
});

test('a voice note whose microphone is unplugged stays on the canvas', async ({ signedIn }) => {
  const { page } = await signedIn('Noor');
  const unplug = await watchMicrophone(page);
  await openPhoto(page);
  await button(page, 'Voice').click();
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await unplug();
  await expect(button(page, 'Voice note')).toBeVisible();
});

test('a voice becomes a story, and back closes the innermost thing first', async ({ signedIn }) => {
  const { page, account } = await signedIn('Noor');
  await openCreator(page);
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Library').click();
  await (await chooser).setFiles({ name: 'a.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('no photo') });
  await expect(page.getByText('That photo can’t be shown')).toBeVisible();
  const back = () => page.keyboard.press('Escape');
  await button(page, 'Voice').click();
  await expect(page.getByText('Recording a voice story…')).toBeVisible();
  // Sooner the next press would be the second tap of a double tap.
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await back();
  await expect(page.getByText('Recording a voice story…')).toBeHidden();
  await button(page, 'Voice').click();
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await button(page, 'Next').click();

  await radio(page, 'Background mint').click();
  await button(page, 'Voice').click();
  await expect(page.getByText('Recording a voice note…')).toBeVisible();
  await back();
  await expect(button(page, 'Voice')).toBeFocused();
  await button(page, 'Stickers').click();
  await back();
  await expect(button(page, 'Stickers')).toBeFocused();
  await button(page, 'Draw').click();
  await button(page, 'Done').press('Enter');
  await expect(button(page, 'Draw')).toBeFocused();
  await expect(button(page, 'Your story')).toBeVisible();
  await button(page, 'Voice note').click();
  await expect(button(page, 'Remove')).toBeVisible();
  await back();
  await expect(button(page, 'Remove')).toBeHidden();
  await button(page, 'Your story').click();
  await expect.poll(async () => (await account.call('/stories/tray', {})).groups.length).toBe(1);
  const [story] = (await account.call('/stories/tray', {})).groups[0]!.items;
  const { media_id } = story!;
  expect(story).toMatchObject({ kind: 'audio', background: 'mint' });
  const place = { x: 0.5, y: 0.6, scale: 1, rotate: 0 };
  expect(story!.overlays).toEqual([
    {
      type: 'crop',
      scale: 1,
      x: 0,
      y: 0,
      rotate: 0,
      aspect: expect.closeTo(390 / 844),
      ar: expect.any(Number),
    },
    { type: 'voice', media_id, duration_s: expect.any(Number), ...place },
  ]);

  await openPhoto(page);
  await back();
  await expect(page.getByText('New story')).toBeVisible();
  // Nothing is left to hear: the canvas says so, and stays.
  await button(page, 'Voice').click();
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await button(page, 'Next').click();
  await button(page, 'Voice note').click();
  await button(page, 'Remove').click();
  await button(page, 'Your story').click();
  await expect(page.getByText('Record a voice note first')).toBeVisible();
  await back();
  await expect(page.getByText('New story')).toBeVisible();
  await refuseDevices(page);
  await button(page, 'Voice').click();
  await expect(page.getByText('Microphone access is off')).toBeVisible();
  await back();
  await expect(page.getByText('New story')).toBeHidden();
});

test("a Moment's picture settles in its card, and opens as it was left", async ({ gallery }) => {
  const page = await gallery('canvas');
  const look = async () =>
    JSON.parse(await page.getByTestId('look').first().innerText()) as MomentLook | null;
  const open = () => page.getByRole('button', { name: 'A Moment’s look' }).first().click();
  await open();
  await expect(button(page, 'Voice')).toHaveCount(0);
  const middle = await middleOf(page.getByTestId('canvas'));
  await swipe(page, middle, { x: middle.x + 12, y: middle.y });
  await button(page, 'Done').click();
  expect(await look()).toEqual({ aspect: 0.75, crop: null, overlays: [] });

  await open();
  await radio(page, '1:1').click();
  await button(page, 'Rotate').click();
  await button(page, 'Stickers').click();
  await button(page, '😎').click();
  await button(page, 'Done').click();
  const turned = await look();
  expect(turned).toMatchObject({ aspect: 1, crop: { scale: 4 / 3, x: 0, y: 0, rotate: 90 } });
  await open();
  await expect(button(page, 'Sticker 😎')).toBeVisible();
  await button(page, 'Done').click();
  expect(await look()).toEqual(turned);
});
