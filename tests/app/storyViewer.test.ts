import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { openChat, ring } from './screens';
import { LONG, postStory, uploadSample } from './storyKit';
import { atRest, hold, middleOf, pressLate } from './touch';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const at = (page: Page, place: string) => page.getByRole('progressbar', { name: `Story ${place}` });

/** How much of its bar the story on show has filled, in hundredths. */
const filled = (page: Page) =>
  page
    .getByTestId('stories')
    .getByRole('progressbar', { name: /^Story/ })
    .evaluate((bars) => {
      const bar = [...bars.children].findLast((each) => each.firstElementChild)!;
      return (100 * bar.firstElementChild!.clientWidth) / bar.clientWidth;
    });

test('a story is held, liked and answered, and its author sees by whom', async ({ friends, server }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await postStory(server, ben.account, 'pictures/desert.jpg', { overlays: [LONG] });
  await postStory(server, ben.account, 'pictures/mango.jpg', { caption: 'At the market' });
  const { page } = ada;
  await button(page, 'Ben').click();
  await expect.poll(() => filled(page)).toBeGreaterThan(0);
  // Also on a voice note: only its button and its bars take touches.
  const lift = await hold(page, await middleOf(page.getByText('VOICE NOTE', { exact: true })));
  const next = button(page, 'Next story');
  const isHeld = () =>
    expect(async () => {
      const held = await filled(page);
      await page.waitForTimeout(600);
      expect(await filled(page)).toBe(held);
    }).toPass();
  for (const letGo of [lift, () => next.press('Space')]) {
    await isHeld();
    const held = await filled(page);
    await letGo();
    await expect.poll(() => filled(page)).toBeGreaterThan(held);
    // Space holds it as a finger does.
    if (letGo === lift) await page.keyboard.press('Space');
  }
  await expect(page.getByRole('dialog', { name: 'ben’s story' })).toBeVisible();
  await expect(at(page, '1 of 2')).toBeVisible();

  await button(page, 'Like').click();
  const field = page.getByPlaceholder('Say something…');
  await field.click();
  const waiting = await filled(page);
  await field.fill('So quiet out there');
  await button(page, 'Send').click();
  await expect.poll(() => filled(page)).toBeGreaterThan(waiting);
  await next.click();
  await expect(page.getByText('At the market')).toBeVisible();
  // It waits for whoever thinks about their first word, or about a better one.
  await field.click();
  await isHeld();
  await field.fill('Lovely');
  await field.fill('');
  await isHeld();
  await expect(button(page, 'Like')).toBeVisible();
  await button(page, 'Previous story').click();
  await expect(button(page, 'Unlike')).toBeVisible();
  await expect(button(page, /^Comments: ada So quiet/)).toBeVisible();
  // After the last one the viewer closes by itself.
  await button(page, 'Next story').click();
  await button(page, 'Next story').click();
  await expect(page.getByTestId('stories')).toHaveCount(0);

  await button(ben.page, 'Your story').click();
  await button(ben.page, 'Activity · 1♥').click();
  await expect(ben.page.getByText('1 VIEW · 1 LIKE')).toBeVisible();
  await expect(ben.page.getByRole('img', { name: 'Liked it' })).toBeVisible();
  await ben.page.keyboard.press('Escape');
  await button(ben.page, 'Comments').click();
  await button(ben.page, 'Reply').click();
  await ben.page.getByPlaceholder('Reply to ada…').fill('It was');
  await button(ben.page, 'Send').click();
  await expect(ben.page.getByText('ben It was')).toBeVisible();
});

test('a late "Like" sends nothing in the chat that lies beneath the last story, and who goes back writes on at once', async ({
  friends,
  server,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await postStory(server, ada.account, 'pictures/desert.jpg');
  const { page } = ben;
  await openChat(ben, ada.account);
  const field = page.getByRole('textbox', { name: 'Message' });
  await field.fill('I wish');
  const open = async () => {
    await page.getByRole('button', { name: 'Ada’s story' }).last().click();
    return atRest(page.getByTestId('stories').getByRole('button', { name: 'Like' }));
  };
  await pressLate(page, await open(), 'Like', false, 50);
  // Time to send it.
  await page.waitForTimeout(500);
  await expect(field).toHaveValue('I wish');

  const like = await open();
  // What closes sooner could have been closed by the touch that opened it.
  await page.waitForTimeout(400);
  await page.keyboard.press('Escape');
  await pressLate(page, like, 'Like', false, 50);
  await expect(field).toHaveValue('');
});

test('a story waits each time that a phone’s keyboard comes up for its field', async ({
  friends,
  server,
}) => {
  const [{ page }, ben] = await friends('Ada', 'Ben');
  await postStory(server, ben.account, 'pictures/desert.jpg');
  await postStory(server, ben.account, 'pictures/mango.jpg');
  const keyboard = (height: number) =>
    page.evaluate((covered) => {
      const seen = globalThis.visualViewport!;
      Object.defineProperty(seen, 'height', { configurable: true, get: () => innerHeight - covered });
      seen.dispatchEvent(new Event('resize'));
    }, height);
  await button(page, 'Ben').click();
  const field = page.getByPlaceholder('Say something…');
  await field.click();
  await keyboard(300);
  // Sent away, it leaves the focus where it is.
  await keyboard(0);
  await expect(at(page, '2 of 2')).toBeVisible();
  await keyboard(300);
  await page.waitForTimeout(6_000);
  await expect(at(page, '2 of 2')).toBeVisible();
  // A phone's field keeps the focus also when something beside it is tapped, as by this click.
  await button(page, 'Previous story').evaluate((zone: HTMLElement) => zone.click());
  await expect(at(page, '1 of 2')).toBeVisible();
  await expect(field).not.toBeFocused();
  // A blank that is left over holds nothing.
  await field.fill(' ');
  await keyboard(0);
  await expect(page.getByTestId('stories')).toHaveCount(0);
});

test('the next story stands ready, and nothing is heard beneath another page', async ({
  friends,
  server,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  // What lies on a story lets through the taps beside it.
  await postStory(server, ben.account, 'pictures/desert.jpg', { overlays: [LONG] });
  await postStory(server, ben.account, 'pictures/train.mp4');
  const { page } = ada;
  await button(page, 'Ben').click();
  const video = page.getByTestId('stories').locator('video');
  const state = () =>
    video.evaluate(({ readyState, paused, muted }: HTMLVideoElement) =>
      readyState < 2 ? 'loading' : paused ? 'silent' : muted ? 'muted' : 'heard',
    );
  await expect.poll(state).toBe('silent');

  const waits = await page.evaluateHandle(() => {
    const seen: string[] = [];
    new MutationObserver(() => {
      if (document.querySelector('[data-testid=stories] [aria-label=Loading]')) seen.push('Loading');
    }).observe(document.body, { subtree: true, childList: true });
    return seen;
  });
  await button(page, 'Next story').click();
  await expect.poll(state).toBe('heard');
  expect(await waits.jsonValue()).toEqual([]);

  await ring(ada, ben.account);
  expect(await state()).toBe('silent');
});

test('a like stays when the story is opened again before the row of stories has loaded', async ({
  friends,
  server,
}) => {
  const [{ page }, ben] = await friends('Ada', 'Ben');
  await postStory(server, ben.account, 'pictures/desert.jpg', { overlays: [LONG] });
  await expect(button(page, 'Ben')).toBeVisible();
  await page.route('**/stories/tray', () => undefined);
  await button(page, 'Ben').click();
  await button(page, 'Like').click();
  await page.keyboard.press('Escape');
  await expect(page.getByTestId('stories')).toHaveCount(0);
  await button(page, 'Ben').click();
  await expect(button(page, 'Unlike')).toBeVisible();
});

test('what fails is taken back, and a broken picture keeps nobody', async ({ friends, server }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const { page } = ada;
  await postStory(server, ben.account, 'pictures/desert.jpg', { overlays: [LONG] });
  // Pictures are loaded ahead as soon as their story is told of.
  const broken = await uploadSample(server, ben.account, 'pictures/mango.jpg');
  await page.route(`**/media/${broken.media_id}*`, (route) => route.abort());
  await postStory(server, ben.account, 'pictures/mango.jpg', broken);
  await postStory(server, ben.account, 'pictures/record.jpg', { overlays: [LONG] });
  await page.route(/\/stories\/(like|comment)$/, (route) =>
    route.fulfill({ status: 403, json: { error: 'Not now' } }),
  );
  await button(page, 'Ben').click();
  await button(page, 'Like').click();
  await expect(button(page, 'Like')).toBeVisible();
  const field = page.getByPlaceholder('Say something…');
  await field.fill('Lovely');
  await button(page, 'Send').click();
  await expect(page.getByText('Not now')).toBeVisible();
  await expect(field).toHaveValue('Lovely');

  // Back clears the words before it closes the viewer.
  await page.keyboard.press('Escape');
  await expect(field).toHaveValue('');
  await button(page, 'Next story').click();
  await expect(page.getByLabel('Loading')).toBeVisible();
  await expect(async () => {
    if (await at(page, '3 of 3').isHidden()) await button(page, 'Next story').click();
    await expect(at(page, '3 of 3')).toBeVisible({ timeout: 300 });
  }).toPass();
  await page.keyboard.press('Escape');
  await expect(page.getByTestId('stories')).toHaveCount(0);
  await expect(button(page, 'Ben')).toBeFocused();
});

test('authors keep stories in highlights, and choose who may comment', async ({ signedIn, server }) => {
  const { page, account } = await signedIn('Ben');
  await postStory(server, account, 'pictures/desert.jpg', { overlays: [LONG] });
  await postStory(server, account, 'pictures/mango.jpg');
  const choose = async (row: string) => {
    await button(page, 'Your story').click();
    await button(page, 'More').click();
    await button(page, row).click();
  };
  await choose('Turn off commenting');
  await expect(page.getByText('Commenting turned off')).toBeVisible();
  await expect(button(page, 'Comments')).toHaveCount(0);
  await button(page, 'Close').click();
  await page.route(/\/highlights$/, (route) => route.abort());
  await choose('Add to highlight');
  await expect(page.getByText("Your highlights couldn't be loaded.")).toBeVisible();
  await page.getByPlaceholder('New highlight name').fill('A name of twenty units');
  await expect(page.getByPlaceholder('New highlight name')).toHaveValue('A name of twenty');
  await page.getByPlaceholder('New highlight name').fill('Desert');
  await button(page, 'Create').click();
  await expect(page.getByPlaceholder('New highlight name')).toHaveCount(0);
  await page.unroute(/\/highlights$/);
  const refusal = { status: 403, json: { error: 'Not now' } };
  await page.route(/\/stories\/delete$/, (route) => route.fulfill(refusal), { times: 1 });
  await choose('Delete');
  await button(page, 'Delete').click();
  await expect(page.getByText('Not now')).toBeVisible();
  await button(page, 'Close').click();
  await choose('Delete');
  await button(page, 'Delete').click();
  await expect(page.getByTestId('stories')).toHaveCount(0);

  await page.goto(`${server.address}/?gallery=highlights`);
  await button(page, 'Menu of Desert').click();
  await button(page, 'Edit highlight').click();
  await expect(button(page, 'Save')).toBeDisabled();
  // Older browsers don't tell that the file dialog is left without a choice.
  const dialog = page.waitForEvent('filechooser');
  await button(page, 'Edit cover').click();
  await button(page, 'Choose from gallery').click();
  await dialog;
  await page.getByLabel('Name of the highlight').fill(' Dunes ');
  await button(page, 'Save').click();
  await button(page, 'Dunes: 1').click();
  // The story itself is deleted: nobody can ask any more who saw it.
  await expect(button(page, 'Activity')).toBeDisabled();
  await button(page, 'More').click();
  await button(page, 'Remove from highlight').click();
  await button(page, 'Remove').click();
  await expect(button(page, 'Dunes: 1')).toHaveCount(0);
});

test('what is typed while a comment is being sent stays', async ({ signedIn, server }) => {
  const { page, account } = await signedIn('Ben');
  await postStory(server, account, 'pictures/desert.jpg', { overlays: [LONG] });
  let answer = () => {};
  await page.route(/\/stories\/comment$/, async (route) => {
    await new Promise<void>((go) => (answer = go));
    await route.continue();
  });
  await button(page, 'Your story').click();
  await button(page, 'Comments').click();
  const field = page.getByPlaceholder('Add a comment…');
  await field.fill('One');
  const sent = page.waitForRequest(/\/stories\/comment$/);
  await button(page, 'Send').click();
  await sent;
  await field.fill('Two');
  answer();
  await expect(page.getByText('ben One')).toBeVisible();
  await expect(field).toHaveValue('Two');
});

test('a comment whose sheet was closed before its answer was lost is neither taken back nor forgotten', async ({
  signedIn,
  server,
}) => {
  const { page, account } = await signedIn('Ben');
  const { id: story_id } = await postStory(server, account, 'pictures/desert.jpg', { overlays: [LONG] });
  const there = async () => {
    const { comments } = await account.call('/stories/comments', { story_id });
    return comments.map(({ text }) => text);
  };
  const field = page.getByPlaceholder('Add a comment…');
  const told = page.getByText(/^Your comment on a story isn't posted/);
  let hangUp = () => {};
  const sendAndClose = async (text: string, arrives: boolean) => {
    const hung = new Promise<void>((resolve) => (hangUp = resolve));
    await page.route(/\/stories\/comments?$/, async (route) => {
      if (arrives) await route.fetch();
      await hung;
      await route.abort();
    });
    await field.fill(text);
    await button(page, 'Send').click();
    if (arrives) await expect.poll(there).toContain(text);
    await page.keyboard.press('Escape');
    await expect(field).toHaveCount(0);
  };
  await button(page, 'Your story').click();
  await button(page, 'Comments').click();
  await sendAndClose('One', true);
  hangUp();
  await expect(told).toBeVisible();
  await page.unrouteAll({ behavior: 'wait' });
  await button(page, 'Comments').click();
  await expect(page.getByText('ben One')).toBeVisible();
  await expect(field).toHaveValue('');

  await sendAndClose('Two', false);
  // While it is on its way it can't be sent once more.
  await button(page, 'Comments').click();
  await expect(field).toHaveValue('Two');
  await expect(button(page, 'Send')).toBeDisabled();
  hangUp();
  await page.unrouteAll({ behavior: 'wait' });
  await button(page, 'Send').click();
  await expect(page.getByText('ben Two')).toBeVisible();
  await expect(field).toHaveValue('');
  expect(await there()).toEqual(['One', 'Two']);
});

test('a story can be seen all day on a phone whose clock runs a day ahead', async ({ friends, server }) => {
  const [{ page }, ben] = await friends('Ada', 'Ben');
  await page.clock.setSystemTime(Date.now() + 25 * 3_600_000);
  // That tells the server's time, too.
  const told = page.waitForResponse(/\/poll\?/);
  await postStory(server, ben.account, 'pictures/mango.jpg');
  await told;
  await button(page, 'Ben').click();
  await expect.poll(() => filled(page)).toBeGreaterThan(20);
});

test('a late answer closes nothing that was opened since', async ({ friends, server }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await postStory(server, ada.account, 'pictures/desert.jpg', { overlays: [LONG] });
  await postStory(server, ben.account, 'pictures/mango.jpg', { overlays: [LONG] });
  const { page } = ada;
  const answers: (() => void)[] = [];
  await page.route(/\/stories\/(comments_toggle|delete)$/, async (route) => {
    await new Promise<void>((go) => answers.push(go));
    await route.continue();
  });
  const activity = page.getByText('0 VIEWS · 0 LIKES');
  await button(page, 'Your story').click();
  await button(page, 'More').click();
  await button(page, 'Turn off commenting').click();
  await expect.poll(() => answers.length).toBe(1);
  await page.keyboard.press('Escape');
  await button(page, 'Activity').click();
  await expect(activity).toBeVisible();
  answers[0]!();
  await expect(page.getByText('Commenting turned off')).toBeVisible();
  await expect(activity).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(activity).toHaveCount(0);

  await button(page, 'More').click();
  await button(page, 'Delete').click();
  await button(page, 'Delete').click();
  await expect.poll(() => answers.length).toBe(2);
  await button(page, 'Close').click();
  await button(page, 'Ben').click();
  await expect(button(page, 'ben’s profile')).toBeVisible();
  const tray = page.waitForResponse(/\/stories\/tray$/);
  answers[1]!();
  await tray;
  await expect(button(page, 'Like')).toBeVisible();
});

test('a comment whose line hung while the story moved on is there again with its story, through a restart, and goes out once', async ({
  friends,
  server,
}) => {
  const [{ page }, ben] = await friends('Ada', 'Ben');
  const { id: story_id } = await postStory(server, ben.account, 'pictures/desert.jpg', { overlays: [LONG] });
  await postStory(server, ben.account, 'pictures/mango.jpg', { overlays: [LONG] });
  const comments = async () => {
    const { comments: all } = await ben.account.call('/stories/comments', { story_id });
    return all.map(({ text }) => text);
  };
  let hangUp = () => {};
  const hung = new Promise<void>((resolve) => (hangUp = resolve));
  // The first try arrives, and its answer is lost.
  await page.route(/\/stories\/comments?$/, async (route) => {
    await route.fetch();
    await hung;
    await route.abort();
  });
  await button(page, 'Ben').click();
  const field = page.getByPlaceholder('Say something…');
  await field.fill('So quiet');
  await button(page, 'Send').click();
  await button(page, 'Next story').click();
  await expect(at(page, '2 of 2')).toBeVisible();
  hangUp();
  await expect(page.getByText("Your comment on ben's story isn't posted — it waits there")).toBeVisible();
  await expect(field).toHaveValue('');
  await button(page, 'Previous story').click();
  await expect(field).toHaveValue('So quiet');
  await page.unrouteAll({ behavior: 'wait' });
  await button(page, 'Send').click();
  await expect(field).toHaveValue('');
  await expect.poll(comments).toEqual(['So quiet']);

  // A blank that was typed meanwhile doesn't keep the words away.
  await page.route(/\/stories\/comment$/, async (route) => {
    await expect(field).toHaveValue(' ');
    await route.abort();
  });
  await field.fill('And warm');
  await button(page, 'Send').click();
  await field.fill(' ');
  await expect(field).toHaveValue('And warm');
  page.on('dialog', (dialog) => void dialog.accept());
  await page.reload();
  await button(page, 'Ben').click();
  await expect(field).toHaveValue('And warm');
  await page.unrouteAll({ behavior: 'wait' });
  await button(page, 'Send').click();
  await expect.poll(comments).toEqual(['So quiet', 'And warm']);
});
