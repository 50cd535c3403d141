import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page, Request } from '@playwright/test';
import type { SessionReply } from '#/contract/auth';
import type { FeedEvent, VoicePage } from '#/contract/voice';
import type { TestServer } from '../server';
import { callsOf, upload } from './calls';
import { expect, test } from './fixtures';
import { told } from './screens';
import { atRest, swipe } from './touch';

const VOICE = readFileSync(join(__dirname, '..', '..', 'server', 'demo', 'voices', 'breath.m4a'));
const SECONDS = 12;

/** Shares posts, the last caption on top; what begins with "…" has no sound. */
async function share(server: TestServer, author: SessionReply, captions: string[]) {
  const call = callsOf(server, author);
  const voice = await upload(server, author, 'audio/mp4', VOICE);
  for (const caption of captions) {
    const sound = caption.startsWith('…')
      ? { duration_s: 0, audio_ref: null }
      : { duration_s: SECONDS, audio_ref: voice };
    await call('/posts/create', { caption, topic: 'tea rain', ...sound });
  }
  server.app.db.run('UPDATE voice_posts SET ready_at = created_at');
}

function cardOf(page: Page, caption: string) {
  const card = page
    .getByRole('article', { name: `Voice post of ${caption.split(' ')[0]}` })
    .filter({ has: page.getByText(caption, { exact: true }) });
  return Object.assign(card, {
    press: (name: string) => card.getByRole('button', { name, exact: true }).click(),
    choose: async (row: string) => {
      await card.getByLabel('More', { exact: true }).click();
      await page.getByRole('button', { name: row }).click();
    },
  });
}

test('whatever is pressed on a voice answers the finger', async ({ signedIn, server }) => {
  await share(server, await server.newAccount('Uma'), ['Rain on tin']);
  const { page } = await signedIn('Ola');
  const rain = cardOf(page, 'uma Rain on tin');
  for (const name of ['Play', 'Like', 'Comments', 'Repost', 'Share', 'Save', 'More', 'uma', '0 comments']) {
    const button = rain.getByRole('button', { name, exact: true });
    await button.hover();
    await page.mouse.down();
    await expect(button, name).not.toHaveCSS('opacity', '1');
    // Let go elsewhere, it isn't pressed.
    await page.mouse.move(2, 2);
    await page.mouse.up();
    await expect(button, name).toHaveCSS('opacity', '1');
  }
});

test('a stroke that comes right after a tap beside a menu scrolls on', async ({ signedIn, server }) => {
  await share(server, await server.newAccount('Uma'), ['Hail', 'Snow', 'Fog', 'Wind', 'Rain on tin']);
  const { page } = await signedIn('Ola');
  const rain = cardOf(page, 'uma Rain on tin');
  await rain.press('More');
  await atRest(page.getByRole('button', { name: 'Save', exact: true }).last());
  const beside = { x: 40, y: 700 };
  await page.touchscreen.tap(beside.x, beside.y);
  await swipe(page, beside, { x: 40, y: 100 });
  await expect(rain).not.toBeInViewport();
});

test('a phone that slept shows what was done on another one meanwhile', async ({
  newPerson,
  signIn,
  server,
  connection,
}) => {
  const ola = await newPerson('Ola');
  const [uma, vic, wes] = [await newPerson('Uma'), await newPerson('Vic'), await newPerson('Wes')];
  await share(server, wes, ['Wind']);
  await share(server, vic, ['Trains']);
  await share(server, uma, ['Rain on tin']);
  const photo = readFileSync(join(__dirname, 'media', 'photo.jpg'));
  const media_id = await upload(server, uma, 'image/jpeg', photo);
  const story = { kind: 'image', caption: '', overlays: null, background: null } as const;
  await uma.call('/stories/create', { ...story, media_id });
  await ola.call('/follow', { username: 'uma', on: true });

  const phone = await signIn(ola);
  const { page } = phone;
  const rain = cardOf(page, 'uma Rain on tin');
  const row = page.getByRole('button', { name: /^uma.*story/i });
  await expect(row).toBeVisible();
  await expect(cardOf(page, 'wes Wind')).toHaveCount(1);

  await connection(phone, 'offline');
  const { posts } = await ola.call('/posts/user', { username: 'uma', before: null });
  await ola.call('/like', { post_id: posts[0]!.id, on: true });
  await ola.call('/posts/save', { post_id: posts[0]!.id, on: true });
  await ola.call('/follow', { username: 'vic', on: true });
  await ola.call('/account/block', { username: 'wes', on: true });
  await vic.call('/auth/username/change', { username: 'victor' });
  const { group } = await uma.call('/stories/of_user', { username: 'uma' });
  await uma.call('/stories/delete', { story_id: group!.items[0]!.id });
  // An hour passes: the server keeps no event for so long.
  server.app.db.run('DELETE FROM events');
  await page.evaluate(() => {
    const now = Date.now.bind(Date);
    Date.now = () => now() + 3_600_000;
  });
  await connection(phone, 'fast');

  await expect(page.getByRole('article', { name: 'Voice post of victor' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Following, Vic' })).toHaveCount(1);
  for (const name of ['Unlike', 'Remove from saved'])
    await expect(rain.getByRole('button', { name })).toBeVisible();
  await expect(cardOf(page, 'wes Wind')).toHaveCount(0);
  await expect(row).toHaveCount(0);
});

test('a voice of one’s own gets its words: the list takes it in, and a comment that is being written stays', async ({
  signedIn,
  server,
}) => {
  await share(server, await server.newAccount('Uma'), ['Rain on tin']);
  const { page, account } = await signedIn('Ola');
  const voice = await upload(server, account, 'audio/mp4', VOICE);
  const post = { caption: 'Boats at noon', topic: '', duration_s: SECONDS, audio_ref: voice };
  const { id } = await account.call('/posts/create', post);
  // The app was left while the server worked on it.
  const pending = JSON.stringify({ id, startedAt: Date.now() });
  const key = `morvex.pendingPost.${account.user.user_id}`;
  await page.evaluate(([name, value]) => localStorage.setItem(name!, value!), [key, pending]);
  await page.reload();
  await cardOf(page, 'uma Rain on tin').press('Comments');
  const field = page.getByRole('dialog').getByRole('textbox');
  await field.fill('It sounds like home');
  const working = page.getByRole('progressbar', { name: 'Posting', includeHidden: true });
  await expect(working).toHaveCount(1);
  const posted = told(page, 'Posted');
  const words = "UPDATE voice_posts SET auto_caption = 'Boats', ready_at = created_at WHERE id = ?";
  server.app.db.run(words, id);
  await posted;
  await expect(working).toHaveCount(0);
  await expect(field).toHaveValue('It sounds like home');
  await page.keyboard.press('Escape');
  await expect(cardOf(page, 'ola Boats at noon').getByLabel('Play')).toBeInViewport();
});

test('a voice that is being passed on stays while a first page without it comes late', async ({
  signedIn,
  server,
}) => {
  const uma = await server.newAccount('Uma');
  await share(server, uma, ['Rain on tin']);
  const { page } = await signedIn('Ola');
  const rain = cardOf(page, 'uma Rain on tin');
  // The next start shows what the phone has kept.
  await page.waitForFunction(() => localStorage.getItem('tv.snap.v1')?.includes('Rain on tin'));
  await share(server, uma, ['Boats at noon']);
  let answer = () => {};
  const isHeld = new Promise<void>((go) => (answer = go));
  await page.route('**/feed', async (route) => {
    await isHeld;
    const response = await route.fetch();
    const { posts, ...rest } = (await response.json()) as VoicePage;
    await route.fulfill({ response, json: { ...rest, posts: posts.slice(0, 1) } });
  });
  await page.reload();
  await rain.press('Share');
  const field = page.getByPlaceholder('Write something…');
  await field.fill('It sounds like home');
  const arrived = page.waitForResponse('**/feed');
  answer();
  await arrived;
  await page.waitForTimeout(1_000);
  await expect(field).toHaveValue('It sounds like home');
  await page.keyboard.press('Escape');
  await expect(cardOf(page, 'uma Boats at noon')).toBeVisible();
  await expect(rain).toHaveCount(0);
});

test('a word without an end stays within its line, in the reel and in the notifications', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const { page, account } = await signedIn('Ada');
  const word = 'Donaudampfschifffahrtsgesellschaftskapitänsmützenabzeichen';
  await share(server, account, [word]);
  const { id } = server.app.db.get<{ id: string }>('SELECT id FROM voice_posts WHERE caption = ?', word)!;
  const ben = await newPerson('Ben');
  const comment = { text: word, parent_id: null, audio_ref: null, duration_s: 0 };
  await ben.call('/posts/comment', { post_id: id, ...comment });
  const isWithin = async () => {
    // None while the text gives way to itself, as its list comes anew.
    const box = await page.getByText(word).locator('visible=true').last().boundingBox();
    return box !== null && box.x >= 0 && box.x + box.width <= page.viewportSize()!.width;
  };
  await page.getByRole('button', { name: /^Notifications/ }).press('Enter');
  await expect(page.getByText(word).last()).toBeInViewport();
  await expect.poll(isWithin).toBe(true);
  await page.keyboard.press('Escape');
  await page.getByRole('tab', { name: 'Voices' }).press('Enter');
  await expect(page.getByText(word).last()).toBeInViewport();
  await expect.poll(isWithin).toBe(true);
});

test('a voice is heard, liked and kept, and the server learns of it', async ({ signedIn, server }) => {
  await share(server, await server.newAccount('Uma'), ['Boats at noon', 'Rain on tin']);
  const { page } = await signedIn('Ola');
  // On a slow machine the app reports some of it before the end.
  const told: FeedEvent[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('/feed/events')) told.push(...eventsOf(request));
  });
  const boats = cardOf(page, 'uma Boats at noon');
  const rain = cardOf(page, 'uma Rain on tin');

  await boats.press('Play');
  await expect(boats.getByLabel('Pause')).toBeVisible();
  await boats.getByLabel('Waveform').click();
  await expect(boats.getByText(/^0:0[5-9]$/)).toBeVisible();
  await rain.press('Play');
  await expect(boats.getByLabel('Play')).toBeVisible();
  await expect(boats.getByText('0:12')).toBeVisible();
  await expect(rain.getByLabel('Pause')).toBeVisible();

  await boats.press('Like');
  await expect(boats.getByText('1 like', { exact: true })).toBeVisible();
  await boats.getByText('uma Boats at noon').click();
  await expect(boats.getByText('#tea #rain')).toBeVisible();
  await boats.press('Save');
  const refused = { status: 403, json: { error: 'Not now' } };
  await page.route('**/playlists/list', (route) => route.fulfill(refused), { times: 1 });
  await boats.choose('Add to playlist');
  await expect(page.getByText('Not now')).toBeVisible();
  await expect(page.getByText(/^No playlists yet/)).toBeHidden();
  await page.keyboard.press('Escape');
  await boats.choose('Add to playlist');
  await expect(page.getByText(/^No playlists yet/)).toBeVisible();
  await page.getByLabel('New playlist name').fill('Water');
  await page.getByRole('button', { name: 'Create', exact: true }).last().click();
  await expect(page.getByRole('checkbox', { name: 'Water' })).toBeChecked();
  await page.keyboard.press('Escape');

  await page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden' });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  const heard = () => told.filter(({ listen_fraction }) => listen_fraction > 0).map(({ post_id }) => post_id);
  await expect.poll(() => new Set(heard()).size).toBe(2);
  expect(told.flatMap(({ actions }) => actions)).toEqual(['like', 'save']);

  await page.reload();
  await expect(boats.getByLabel('Unlike')).toBeVisible();
  await expect(boats.getByLabel('Remove from saved')).toBeVisible();
});

const eventsOf = (request: Request) => (request.postDataJSON() as { events: FeedEvent[] }).events;

test('a post that nobody wants to hear goes at once, a deleted one when the server agrees', async ({
  signedIn,
  server,
}) => {
  await share(server, await server.newAccount('Pim'), ['Too loud']);
  const { page, account } = await signedIn('Rosa');
  await share(server, account, ['My first words']);
  await page.reload();
  await cardOf(page, 'pim Too loud').choose('Not interested');
  await expect(page.getByText('pim Too loud')).toHaveCount(0);

  const mine = cardOf(page, 'rosa My first words');
  const remove = async () => {
    await mine.choose('Delete post');
    await page.getByRole('button', { name: 'Delete', exact: true }).click();
  };
  await page.route('**/posts/delete', (route) => route.fulfill({ status: 403, json: { error: 'Not now' } }), {
    times: 1,
  });
  await remove();
  await expect(page.getByText('Not now')).toBeVisible();
  await expect(mine.getByText('0 likes')).toBeInViewport();
  await remove();
  await expect(page.getByText('Post deleted')).toBeVisible();
  await expect(page.getByText('rosa My first words')).toHaveCount(0);
});

test('the list goes on to its end, begins again, and stands without a connection', async ({
  signedIn,
  server,
}) => {
  const captions = Array.from({ length: 40 }, (_, index) => `… ${40 - index}`);
  await share(server, await server.newAccount('Quinn'), captions);
  const { page } = await signedIn('Sven');
  const first = page.getByText('quinn … 1', { exact: true });
  await expect(first).toBeInViewport();
  await page.mouse.move(200, 600);
  await expect(async () => {
    await page.mouse.wheel(0, 4000);
    await expect(page.getByText("You're all caught up")).toBeInViewport({ timeout: 100 });
  }).toPass();
  await expect(first).not.toBeInViewport();
  await page.getByRole('button', { name: 'Watch again' }).click();
  await expect(first).toBeInViewport();

  await page.route('**/feed', (route) => route.abort());
  await page.reload();
  await expect(first).toBeInViewport();
});

test('a like stands when the post comes back into view', async ({ signedIn, server }) => {
  const captions = Array.from({ length: 40 }, (_, index) => `… ${40 - index}`);
  await share(server, await server.newAccount('Theodora'), captions);
  const { page } = await signedIn('Ulla');
  const post = cardOf(page, 'theodora … 6');
  const scrollUntil = (by: number, reached: () => Promise<void>) =>
    expect(async () => {
      await page.mouse.wheel(0, by);
      await reached();
    }).toPass({ intervals: [100] });
  await page.mouse.move(200, 500);
  await post.press('Like');
  await scrollUntil(1500, () => expect(post).toHaveCount(0, { timeout: 100 }));
  await scrollUntil(-1500, () => expect(post).toHaveCount(1, { timeout: 100 }));
  await expect(post.getByLabel('Unlike')).toBeVisible();
  await expect(post.getByText('1 like', { exact: true })).toBeVisible();
});

test('people are suggested among the posts, and go once they are followed', async ({
  signedIn,
  newPerson,
  server,
}) => {
  const friend = await newPerson('Wanda');
  await share(server, friend, ['… hello']);
  const zora = await newPerson('Zora');
  await friend.call('/follow', { username: zora.user.username, on: true });
  const { page } = await signedIn('Xaver');
  const wanda = page.getByRole('button', { name: /^Wanda, @/ });
  await expect(wanda).toBeVisible();
  await page.getByRole('button', { name: 'Follow, Wanda', exact: true }).click();
  await expect(wanda).toHaveCount(0);
  await page.reload();
  await expect(page.getByText(`Followed by @${friend.user.username}`)).toBeVisible();
  await friend.call('/auth/username/change', { username: 'wanda_new' });
  await expect(page.getByText('Followed by @wanda_new')).toBeVisible();
  await page.getByLabel('Hide suggestions').click();
  await expect(page.getByText('Suggested for you')).toHaveCount(0);
});
