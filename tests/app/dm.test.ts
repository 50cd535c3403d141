import type { Locator, Page, Route } from '@playwright/test';
import { join } from 'node:path';
import { message } from './calls';
import { readAloud } from './devtools';
import { expect, test, type SignedIn } from './fixtures';
import { openChat, ring } from './screens';
import { atRest, doubleTap, holdUntil, wheelPinch } from './touch';

const rowsOf = (page: Page) => page.getByRole('log', { name: 'Messages' });
const said = (page: Page, text: string) => rowsOf(page).getByText(text, { exact: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function write(page: Page, text: string) {
  await page.getByRole('textbox', { name: 'Message', exact: true }).fill(text);
  await press(page, 'Send');
}

const openMenu = (page: Page, row: Locator) =>
  holdUntil(page.getByRole('button', { name: 'Delete for me' }), row);

async function bothOpen(ada: SignedIn, ben: SignedIn) {
  await openChat(ada, ben.account);
  await openChat(ben, ada.account);
}

test('what is said, answered, changed, liked and taken back shows on both phones', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await bothOpen(ada, ben);

  await write(ada.page, 'Shall we meet at six?');
  await expect(said(ben.page, 'Shall we meet at six?')).toBeVisible();
  await expect(rowsOf(ada.page).getByText('Seen just now')).toBeVisible();

  await openMenu(ben.page, said(ben.page, 'Shall we meet at six?'));
  await press(ben.page, 'Reply');
  await expect(ben.page.getByText('Replying to Ada')).toBeVisible();
  await write(ben.page, 'Seven is better');
  const answer = rowsOf(ada.page).getByRole('button', { name: 'Quoted message' });
  await expect(answer).toContainText('Shall we meet at six?');

  await openMenu(ada.page, said(ada.page, 'Shall we meet at six?').last());
  await press(ada.page, 'Edit');
  const field = ada.page.getByRole('textbox', { name: 'Message', exact: true });
  await expect(field).toHaveValue('Shall we meet at six?');
  // Closing the menu leaves the focus in the field.
  await expect(ada.page.getByRole('button', { name: 'Delete for me' })).toHaveCount(0);
  await expect(field).toBeFocused();
  await ada.page.keyboard.press('ControlOrMeta+a');
  await ada.page.keyboard.type('Shall we meet at seven?');
  await press(ada.page, 'Send');
  await expect(said(ben.page, 'Shall we meet at seven?').last()).toBeVisible();

  await said(ben.page, 'Shall we meet at seven?').last().dblclick();
  await expect(rowsOf(ada.page).getByRole('button', { name: '1 reaction' })).toBeVisible();
  await openMenu(ada.page, said(ada.page, 'Seven is better'));
  await press(ada.page, 'React with 😂');
  await expect(rowsOf(ben.page).getByRole('button', { name: '1 reaction' })).toHaveCount(2);

  await openMenu(ben.page, said(ben.page, 'Seven is better'));
  await press(ben.page, 'Unsend');
  await expect(said(ben.page, 'Seven is better')).toHaveCount(0);
  await expect(said(ada.page, 'Seven is better')).toHaveCount(0);
});

test('by keys a message opens its menu and then has the focus again; the field has it after Reply and after a call', async ({
  friends,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await openChat(ada, ben.account);
  await ben.account.call('/dm/send', message(ada.account, 'Shall we meet at six?'));
  const { page } = ada;
  await expect(said(page, 'Shall we meet at six?')).toBeVisible();
  await page.getByRole('button', { name: 'Video call' }).focus();
  await page.keyboard.press('Tab');
  const focused = page.locator(':focus');
  await expect(focused).toHaveRole('button');
  await expect(focused).toHaveAccessibleName('Ben: Shall we meet at six?');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog', { name: 'Message' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(focused).toContainText('Shall we meet at six?');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Reply' }).press('Enter');
  const field = page.getByRole('textbox', { name: 'Message' });
  await expect(field).toBeFocused();
  await page.getByRole('button', { name: 'Don’t reply' }).press('Enter');
  await expect(field).toBeFocused();
  await page.getByRole('button', { name: 'Record a voice message' }).press('Enter');
  // Shorter ones aren't sent.
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await page
    .getByRole('group', { name: 'Voice message' })
    .getByRole('button', { name: /^Send/ })
    .press('Enter');
  await expect(field).toBeFocused();
  await ring(ada, ben.account);
  await page.getByRole('button', { name: 'Decline' }).press('Enter');
  await expect(field).toBeFocused();
});

test('a screen reader goes through a chat from its oldest message on, also when others come', async ({
  friends,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await openChat(ada, ben.account);
  const sent = ada.page.waitForResponse('**/dm/send');
  await write(ada.page, 'Shall we meet at six?');
  await sent;
  await ben.account.call('/dm/send', message(ada.account, 'Seven is better'));
  await expect
    .poll(async () => (await readAloud(ada.page)).slice(-3))
    .toEqual(['Ben: Look', 'You: Shall we meet at six?', 'Ben: Seven is better']);
});

test('a chat that stays open over night tells the next day when it was written in and when the other one left', async ({
  friends,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const { page } = ada;
  await page.clock.install();
  await openChat(ada, ben.account);
  await ben.context.close();
  await expect(page.getByText('Last seen just now')).toBeVisible();
  await expect(rowsOf(page).getByText(/^Today/)).toBeVisible();
  await page.clock.fastForward('24:00:00');
  await expect(page.getByText(/^Last seen yesterday/)).toBeVisible();
  await expect(rowsOf(page).getByText(/^Yesterday/)).toBeVisible();
});

test('messages that were read further up stand at once when their reader comes back down', async ({
  friends,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const { page } = ada;
  for (let n = 1; n <= 120; n += 1) await ben.account.call('/dm/send', message(ada.account, `Line ${n}`));
  await openChat(ada, ben.account);
  await rowsOf(page).hover();
  const scrollTo = (text: string, by: number) =>
    expect(async () => {
      await page.mouse.wheel(0, by);
      await expect(said(page, text)).toBeInViewport({ timeout: 200 });
    }).toPass();
  await scrollTo('Line 1', -2000);
  await expect(said(page, 'Line 104')).toHaveCount(0);

  const faint = await rowsOf(page).evaluateHandle((list) => {
    const texts: string[] = [];
    new MutationObserver((changes) => {
      for (const { addedNodes } of changes)
        for (const node of addedNodes)
          if (node instanceof Element && node.querySelector('[style*="opacity: 0"]'))
            texts.push(node.textContent);
    }).observe(list, { childList: true, subtree: true });
    return texts;
  });
  await scrollTo('Line 120', 2000);
  await expect(said(page, 'Line 104')).toHaveCount(1);
  expect(await faint.jsonValue()).toEqual([]);
});

test('a quote leads to its message, however far back it is', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const say = (text: string) => ben.account.call('/dm/send', message(ada.account, text));
  const { message: first } = await say('Shall we meet at six?');
  for (let n = 1; n <= 80; n += 1) await say(`Line ${n}`);
  await ben.account.call('/dm/send', { ...message(ada.account, 'Remember?'), reply_to: first.id });
  await openChat(ada, ben.account);
  await expect(said(ada.page, 'Line 25')).toHaveCount(1);
  await press(ada.page, 'Quoted message');
  await expect(said(ada.page, 'Line 1')).toBeInViewport();
});

test('photos and voices arrive, open and play', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await bothOpen(ada, ben);

  // The connection fails for a moment: the photo comes by itself.
  await ben.page.route(/\/media\/[^/]+\?/, (route) => route.abort(), { times: 1 });
  const choose = async () => {
    await press(ada.page, 'Attach');
    const choosing = ada.page.waitForEvent('filechooser');
    await press(ada.page, 'Choose from gallery');
    return choosing;
  };
  // Older browsers don't tell that this one is left without a choice.
  await choose();
  await (await choose()).setFiles(join(__dirname, 'media', 'photo.jpg'));
  const photo = rowsOf(ben.page).getByRole('button', { name: 'Photo' });
  await photo.waitFor();
  await expect(rowsOf(ben.page).locator('img[src^="blob:"]')).toBeAttached();
  await photo.click();
  await expect(ben.page.getByRole('button', { name: 'Save' })).toBeVisible();
  const large = ben.page.getByRole('dialog', { name: 'Photo' }).getByRole('img', { name: 'Photo' });
  const middle = await atRest(large);
  const before = (await large.boundingBox())!.width;
  await wheelPinch(ben.page, middle, 4);
  await expect.poll(async () => (await large.boundingBox())!.width).toBeGreaterThan(2 * before);
  const saving = ben.page.waitForEvent('download');
  await press(ben.page, 'Save');
  expect((await saving).suggestedFilename()).toMatch(/^Kivo_\d+\.jpe?g$/);
  await ben.page.keyboard.press('Escape');

  const field = ada.page.getByRole('textbox', { name: 'Message', exact: true });
  await field.fill('Not yet');
  await press(ada.page, 'Record a voice message');
  await expect(ada.page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await press(ada.page, 'Stop and listen');
  await ada.page.getByRole('button', { name: 'Listen' }).waitFor();
  // The browser's click follows the touch: by then the field's own "Send" stands where the bar was.
  await ada.page.getByRole('button', { name: 'Send', exact: true }).tap();
  await expect(field).toHaveValue('Not yet');
  await rowsOf(ben.page).getByRole('button', { name: 'Play voice message' }).click();
  await expect(rowsOf(ben.page).getByRole('button', { name: 'Stop' })).toBeVisible();
});

test('who is about to write to a stranger answers no request that comes late', async ({
  signedIn,
  newPerson,
}) => {
  const { page, account } = await signedIn('Ada');
  const ben = await newPerson('Ben');
  let answer = () => {};
  const isLate = new Promise<void>((resolve) => (answer = resolve));
  await page.route('**/dm/**', async (route) => {
    await isLate;
    await route.continue();
  });
  await ben.call('/dm/send', message(account, 'Hello'));
  await page.getByRole('button', { name: 'Ben Sent a message' }).click();
  await expect(page.getByRole('textbox', { name: 'Message' })).toBeVisible();
  // By the page's own time: for less nobody is about to write.
  await page.evaluate(() => new Promise((go) => setTimeout(go, 700)));
  const pressed = page.evaluate(async () => {
    const find = () =>
      Array.from(document.querySelectorAll('button')).find((it) => it.textContent === 'Accept');
    while (!find()) await new Promise(requestAnimationFrame);
    const { x, y } = find()!.getBoundingClientRect();
    return document.elementFromPoint(x + 20, y + 20)?.closest('button')?.textContent;
  });
  answer();
  expect(await pressed).toBeUndefined();
});

test('a double tap on the microphone records, and its second tap stops nothing', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await openChat(ada, ben.account);
  const { page } = ada;
  await doubleTap(page, await atRest(page.getByRole('button', { name: 'Record a voice message' })), 150);
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await expect(page.getByRole('button', { name: 'Stop and listen' })).toBeVisible();
});

test('a page without https says why it records no voice messages', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await openChat(ada, ben.account);
  await ada.page.evaluate(() => {
    Object.defineProperty(window, 'isSecureContext', { value: false });
    Object.defineProperty(navigator, 'mediaDevices', { value: undefined });
  });
  await press(ada.page, 'Record a voice message');
  await expect(ada.page.getByText(/^Browsers give the microphone only to https pages/).first()).toBeVisible();
  await expect(ada.page.getByRole('textbox', { name: 'Message', exact: true })).toBeVisible();
});

test('a recording ends when something hides its chat, and waits there', async ({ friends }) => {
  const [ada, { account: ben }] = await friends('Ada', 'Ben');
  const voice = { caption: 'Rain', topic: '', duration_s: 0, audio_ref: null };
  const { id: post_id } = await ben.call('/posts/create', voice);
  await ben.call('/dm/send', { ...message(ada.account, ''), kind: 'post', post_id });
  await openChat(ada, ben);
  const { page } = ada;
  for (const [name, title] of [
    [/^Ben (@ben|Active)/, 'ben'],
    ['Voice post of ben', 'Voice post'],
  ] as const) {
    await press(page, 'Record a voice message');
    await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
    await page.getByRole('button', { name }).press('Enter');
    await atRest(page.getByRole('heading', { name: title, exact: true }));
    await page.keyboard.press('Escape');
    await atRest(page.getByRole('button', { name: 'Listen', exact: true }));
    await press(page, 'Discard');
  }
});

test('a message that comes beneath what its chat has opened is read once that has closed', async ({
  friends,
}) => {
  const [ada, { account: ben }] = await friends('Ada', 'Ben');
  const voice = { caption: 'Rain', topic: '', duration_s: 0, audio_ref: null };
  const { id: post_id } = await ben.call('/posts/create', voice);
  await ben.call('/dm/send', { ...message(ada.account, ''), kind: 'post', post_id });
  await openChat(ada, ben);
  const { page } = ada;
  await page.getByRole('button', { name: 'Voice post of ben' }).press('Enter');
  await atRest(page.getByRole('heading', { name: 'Voice post', exact: true }));
  await ben.call('/dm/send', message(ada.account, 'Heard it?'));
  await expect(page.getByLabel('Ben: Heard it?')).toBeAttached();
  const isRead = async () => {
    const { messages, peer_read_at } = await ben.call('/dm/open', { username: 'ada', limit: 1, peek: true });
    return peer_read_at >= messages.at(-1)!.created_at;
  };
  await page.waitForTimeout(1_000);
  expect(await isRead()).toBe(false);
  await page.keyboard.press('Escape');
  await expect.poll(isRead).toBe(true);
});

test('what was written without a network says so, and arrives once, in its order', async ({
  friends,
  connection,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await bothOpen(ada, ben);
  await connection(ada, 'offline');
  for (const text of ['One', 'Two', 'Three']) await write(ada.page, text);
  await expect(rowsOf(ada.page).getByRole('button', { name: 'Not sent — try again' })).toHaveCount(3);

  // The chat closes and opens again meanwhile.
  await press(ada.page, 'Back');
  await ada.page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await press(ada.page, 'Settings');
  await press(ada.page, 'Log out');
  await expect(ada.page.getByText(/What is still being sent would be lost\.$/)).toBeVisible();
  await press(ada.page, 'Cancel');
  await connection(ada, 'fast');
  await expect(rowsOf(ben.page).getByText(/^(One|Two|Three)$/)).toHaveText(
    ['One', 'Two', 'Three'].toReversed(),
  );
  await openChat(ada, ben.account);
  await expect(rowsOf(ada.page).getByText(/^(One|Two|Three)$/)).toHaveCount(3);
  await expect(rowsOf(ada.page).getByRole('button', { name: 'Not sent — try again' })).toHaveCount(0);
});

test('a request is accepted or rejected; somebody who is blocked is told so', async ({
  newPerson,
  signIn,
}) => {
  const me = await newPerson('Ada');
  const [sven, mia] = [await newPerson('Sven'), await newPerson('Mia')];
  const { page } = await signIn(me);
  for (const stranger of [sven, mia])
    await stranger.call('/dm/send', message(me, `It is ${stranger.user.name}`));
  await page.getByRole('tab', { name: /^Messages/ }).press('Enter');
  await page.getByRole('tab', { name: /^Requests/ }).click();
  await page.getByRole('button', { name: /^Sven .*message/ }).click();
  const broken = (route: Route) => route.fulfill({ status: 500, json: { error: 'Out of order' } });
  await page.route('**/dm/flag', broken, { times: 1 });
  await press(page, 'Accept');
  await expect(page.getByText('Out of order')).toBeVisible();
  await press(page, 'Accept');
  await write(page, 'Hello Sven');
  await expect(said(page, 'Hello Sven')).toBeVisible();
  await press(page, 'Back');

  await page.getByRole('tab', { name: /^Requests/ }).click();
  await page.getByRole('button', { name: /^Mia .*message/ }).click();
  await press(page, 'Reject');
  await page.route('**/account/block', (route) => route.abort());
  await press(page, 'Block');
  await expect(said(page, 'It is Mia')).toBeVisible();
});
