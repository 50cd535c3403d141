import type { Page } from '@playwright/test';
import { AuthClient } from '#/authClient';
import { sampleSignIn } from '../../server/demo/world';
import { expect, test as base } from './fixtures';
import { openTab } from './screens';
import { hold, holdUntil, middleOf } from './touch';

const test = base.extend<{ reel: Page }>({
  /** Somebody who has just opened the reel. */
  reel: async ({ signedIn }, use) => {
    const { page, context } = await signedIn('Vera Ear');
    await context.addInitScript(() => {
      const play = HTMLMediaElement.prototype.play;
      const started = new Set<HTMLMediaElement>();
      HTMLMediaElement.prototype.play = function () {
        started.add(this);
        return play.call(this);
      };
      Object.assign(window, { voicesHeard: () => [...started].filter((sound) => !sound.paused).length });
    });
    await page.reload();
    await openTab(page, 'Voices');
    await expect.poll(() => elapsed(page)).toBeGreaterThan(0);
    await use(page);
  },
});

test.use({ world: 'sample' });

const voicesHeard = (page: Page) =>
  page.evaluate(() => (window as unknown as { voicesHeard: () => number }).voicesHeard());

/** Runs in the browser. */
const voiceOnShow = () =>
  Array.from(document.querySelectorAll<HTMLElement>('[data-testid=voice]')).find(
    (each) => Math.abs(each.getBoundingClientRect().top) < 10,
  );

/** The texts of the page on show, from its top. */
async function shown(page: Page): Promise<string[]> {
  const voice = await page.evaluateHandle(voiceOnShow);
  return voice.evaluate((element) => (element?.innerText ?? '').split('\n').filter(Boolean));
}
const author = async (page: Page) => (await shown(page)).find((text) => text.startsWith('@'))?.slice(1) ?? '';

async function elapsed(page: Page): Promise<number> {
  const [minutes = 0, seconds = 0] = ((await shown(page))[0] ?? '').split(':').map(Number);
  return minutes * 60 + seconds;
}

async function swipe(page: Page, pages: 1 | -1 = 1): Promise<void> {
  const before = await page.evaluateHandle(voiceOnShow);
  await page.mouse.move(150, 450);
  await page.mouse.wheel(0, 100 * pages);
  // The texts on a page change by themselves, so they can't show that it has left: its place does.
  const hasLeft = () =>
    before.evaluate((voice) => Math.abs(voice?.getBoundingClientRect().top ?? 0) > innerHeight - 10);
  await expect.poll(hasLeft).toBe(true);
  await expect.poll(() => elapsed(page)).toBeGreaterThan(0);
}

test('each swipe brings one voice, and only that one is heard', async ({ reel }) => {
  const authors = [await author(reel)];
  for (let page = 0; page < 3; page += 1) {
    await swipe(reel);
    expect(await voicesHeard(reel)).toBe(1);
    authors.push(await author(reel));
  }
  await swipe(reel, -1);
  expect(await author(reel)).toBe(authors[2]);
  // Nor is it heard beneath the story that is made of it.
  const voice = (await reel.evaluateHandle(voiceOnShow)).asElement()!;
  await (await voice.$('[aria-label^="Share"]'))!.click();
  await reel.getByRole('button', { name: 'Add to story' }).click();
  await expect(reel.getByRole('button', { name: 'Your story', exact: true })).toBeVisible();
  await expect.poll(() => voicesHeard(reel)).toBe(0);
  await reel.keyboard.press('Escape');
  await expect.poll(() => voicesHeard(reel)).toBe(1);
  // Nor beneath the page on which it is reported: it would repeat for as long as that is being written.
  await (await voice.$('[aria-label="More"]'))!.click();
  await reel.getByRole('button', { name: 'Report', exact: true }).click();
  await expect(reel.getByText('Why are you reporting this post?')).toBeVisible();
  await expect.poll(() => voicesHeard(reel)).toBe(0);
  await reel.keyboard.press('Escape');
  await expect.poll(() => voicesHeard(reel)).toBe(1);
  await openTab(reel, 'Home');
  await expect.poll(() => voicesHeard(reel)).toBe(0);
});

test('keys turn the pages, but not beneath a menu; the last page gives way to the voices that it waits for', async ({
  reel,
}) => {
  const page = () =>
    reel.evaluate(() => {
      const tops = Array.from(document.querySelectorAll('[data-testid=voice]'), (each) =>
        Math.round(each.getBoundingClientRect().top / innerHeight),
      );
      return tops.indexOf(0);
    });
  await reel.keyboard.press('ArrowDown');
  await expect.poll(page).toBe(1);
  await reel.keyboard.press('ArrowDown');
  await expect.poll(page).toBe(2);
  await expect.poll(() => elapsed(reel)).toBeGreaterThan(0);
  await reel.getByRole('button', { name: 'More', exact: true }).nth(2).click();
  await reel.keyboard.press('ArrowDown');
  await reel.waitForTimeout(700);
  expect(await page()).toBe(2);
  await reel.keyboard.press('Escape');

  let answer = () => {};
  const held = new Promise<void>((resolve) => (answer = resolve));
  await reel.route('**/feed', async (route) => {
    await held;
    await route.continue();
  });
  await expect(async () => {
    await reel.keyboard.press('ArrowDown');
    await reel.waitForTimeout(600);
    expect(await page()).toBe(-1);
  }).toPass();
  answer();
  await expect.poll(() => elapsed(reel)).toBeGreaterThan(0);
});

test('a tapped word is spoken at once; held, the voice waits', async ({ reel }) => {
  const word = (name: string) => reel.getByTestId('voice').first().getByText(name, { exact: true }).first();
  // The word moves with its line, so a tap may miss it.
  await expect(async () => {
    const before = await elapsed(reel);
    // The voice can't reach the word by itself in time.
    expect(before < 3 || before > 8).toBe(true);
    await word('top').click({ force: true });
    await expect.poll(async () => [5, 6, 7].includes(await elapsed(reel)), { timeout: 2_000 }).toBe(true);
  }).toPass();

  const lift = await hold(reel, await middleOf(word('clever.')));
  await expect(reel.getByText('Paused — release to continue')).toBeVisible();
  expect(await voicesHeard(reel)).toBe(0);
  const held = await elapsed(reel);
  await reel.waitForTimeout(1_200);
  expect(await elapsed(reel)).toBe(held);
  const liftedAt = Date.now();
  await lift();
  await expect.poll(() => voicesHeard(reel)).toBe(1);
  // The voice went on from where it was held, not from the word under the finger.
  const gone = (await elapsed(reel)) - held;
  expect(gone).toBeLessThanOrEqual(1 + (Date.now() - liftedAt) / 1000);
});

test('keys move through the voice, and from there to the buttons beside it', async ({ reel }) => {
  const voice = reel.getByTestId('voice').first();
  await voice.getByLabel('Waveform').focus();
  await reel.keyboard.press('ArrowRight');
  await expect.poll(() => elapsed(reel), { timeout: 2_000 }).toBeGreaterThanOrEqual(5);

  const like = voice.getByRole('button', { name: /^Like/ });
  // The author's name, face and "Follow", and the caption; none of the words, which come and go.
  for (let stops = 0; stops < 5 && !(await like.evaluate(isFocused)); stops += 1) {
    await reel.keyboard.press('Tab');
  }
  await expect(like).toBeFocused();
  // A screen reader has them as one text, also those that aren't drawn.
  await expect(voice).toMatchAriaSnapshot(
    '- text: /^Hello, and welcome\\. .* It does not have to be clever\\./',
  );
});

const isFocused = (element: Element) => element === document.activeElement;

test('when a voice behind the one on show is deleted, the one on show goes on', async ({ reel, server }) => {
  const first = await author(reel);
  await swipe(reel);
  const second = await author(reel);
  await swipe(reel);
  const third = await author(reel);
  const before = await elapsed(reel);

  const { password = '' } = sampleSignIn(server.app) ?? {};
  const session = await new AuthClient(server.address).login(first, password);
  const token = 'token' in session ? session.token : '';
  const post = server.app.db.get<{ id: string }>(
    `SELECT id FROM voice_posts WHERE author_id = (SELECT id FROM accounts WHERE username = ?)
     ORDER BY created_at DESC`,
    first,
  );
  await reel.request.post(`${server.address}/posts/delete`, { data: { token, post_id: post?.id } });
  await reel.waitForTimeout(1_000);
  expect(await author(reel)).toBe(third);
  expect(await elapsed(reel)).toBeGreaterThan(before);
  await swipe(reel, -1);
  expect(await author(reel)).toBe(second);
  await reel.mouse.wheel(0, -100);
  await reel.waitForTimeout(800);
  expect(await author(reel)).toBe(second);
});

test('a feed of one’s own is made, renamed and deleted', async ({ reel }) => {
  const tab = (name: string) => reel.getByRole('tab', { name, exact: true });
  const button = (name: string) => reel.getByRole('button', { name, exact: true });
  await button('Make a new feed').click();
  await button('OK').click();
  await expect.poll(() => voicesHeard(reel)).toBe(0);
  await reel.getByLabel('Name of the feed').fill('  Kitchen ');
  await expect(button('Create')).toBeDisabled();
  await reel.getByRole('checkbox').first().click();
  await Promise.all([reel.waitForRequest('**/feeds/posts'), button('Create').click()]);
  const line = reel
    .getByRole('tablist')
    .filter({ has: tab('Kitchen') })
    .locator('div:empty');
  const offset = async () =>
    ((await line.boundingBox())?.x ?? 0) - ((await tab('Kitchen').boundingBox())?.x ?? 0);
  await expect.poll(offset).toBeCloseTo(6, 0);

  await holdUntil(button('Rename'), tab('Kitchen'));
  await button('Rename').click();
  await reel.getByLabel('Name of the feed').fill('Tea');
  await button('Save').click();
  await holdUntil(button('Delete feed'), tab('Tea'));
  await button('Delete feed').click();
  await button('Delete').click();
  await expect(tab('Tea')).toBeHidden();
  await expect.poll(() => elapsed(reel)).toBeGreaterThan(0);
});
