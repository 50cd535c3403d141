import type { Locator, Page, Route } from '@playwright/test';
import { expect, test } from './fixtures';
import { nextChoice, told } from './screens';
import { atRest, doubleTap } from './touch';

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: typeof name === 'string' }).click();

/** Somebody has posted a voice that both see at home. */
test('two people talk about a voice: written, spoken, answered, liked, taken back', async ({
  friends,
  connection,
}) => {
  const [one, other] = await friends('Wanda', 'Xaver');
  const { id } = await one.account.call('/posts/create', {
    caption: 'Hear this',
    topic: '',
    duration_s: 0,
    audio_ref: null,
  });
  await other.account.call('/posts/comment', {
    post_id: id,
    text: 'Lovely voice',
    parent_id: null,
    audio_ref: null,
    duration_s: 0,
  });
  const { page } = one;
  await page.reload();
  await press(page, '1 comment');
  await expect(page.getByText('Lovely voice')).toBeVisible();

  await press(page, 'Reply');
  await page.getByPlaceholder('Reply to xaver…').fill('Thank you');
  const posted = told(page, 'Comment posted');
  await press(page, 'Send');
  await expect(page.getByText('Thank you')).toBeVisible();
  await posted;
  await expect(page.getByRole('button', { name: 'Hide replies' })).toBeVisible();

  await connection(one, 'offline');
  await page.getByPlaceholder('Add a comment for wanda').fill('Lost words');
  await press(page, 'Send');
  await expect(page.getByPlaceholder('Add a comment for wanda')).toHaveValue('Lost words', {
    timeout: 20_000,
  });
  await connection(one, 'fast');
  // The app is closed before its author tries again.
  await page.reload();
  await press(page, '2 comments');
  await expect(page.getByPlaceholder('Add a comment for wanda')).toHaveValue('Lost words');
  await press(page, 'Send');
  await expect
    .poll(async () => (await other.account.call('/posts/comments', { post_id: id })).comments.length)
    .toBe(3);

  const records = told(page, 'Recording');
  await press(page, 'Record a voice comment');
  await records;
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  // "Send" takes its place.
  await doubleTap(page, await atRest(page.getByRole('button', { name: 'Finish the recording' })), 250);
  await expect(page.getByRole('button', { name: 'Discard the voice note' })).toBeVisible();
  await press(page, 'Send');
  await expect(page.getByRole('button', { name: 'Transcribe' })).toBeVisible();

  const { comments } = await other.account.call('/posts/comments', { post_id: id });
  expect(comments.map(({ text }) => text)).toEqual(expect.arrayContaining(['Thank you', 'Lost words']));
  expect(comments.find(({ text }) => text === 'Thank you')?.parent_id).toBe(
    comments.find(({ text }) => text === 'Lovely voice')?.id,
  );
});

const words = (post_id: string, text: string, parent_id: string | null = null) => ({
  post_id,
  text,
  parent_id,
  audio_ref: null,
  duration_s: 0,
});

test('a comment is liked, and deleted with what answers it', async ({ newPerson, signedIn }) => {
  const { page, account } = await signedIn('Wanda');
  const other = await newPerson('Xaver');
  const { id } = await account.call('/posts/create', {
    caption: 'Hear this',
    topic: '',
    duration_s: 0,
    audio_ref: null,
  });
  const first = await other.call('/posts/comment', words(id, 'Lovely voice'));
  await other.call('/posts/comment', words(id, 'Really', first.id));
  await other.call('/posts/comment', words(id, 'Good night'));
  const onServer = async () => (await other.call('/posts/comments', { post_id: id })).comments;
  await page.reload();
  await press(page, '3 comments');
  await expect(page.getByText('Lovely voice')).toBeVisible();

  await page.getByRole('button', { name: 'Like', exact: true }).first().click();
  await expect.poll(async () => (await onServer()).map(({ likes }) => likes)).toEqual([1, 0, 0]);
  await expect(page.getByRole('button', { name: 'Unlike' })).toHaveText('1');

  await page.getByRole('button', { name: 'Delete', exact: true }).first().click();
  await page.getByRole('button', { name: 'Delete', exact: true }).last().click();
  await expect(page.getByText('Lovely voice')).toBeHidden();
  await expect(page.getByText('Good night')).toBeVisible();
  await expect(page.getByText('1 comment', { exact: true })).toBeVisible();
  expect((await onServer()).map(({ text }) => text)).toEqual(['Good night']);
});

test('the page fills what the pulled comments uncover of it', async ({ signedIn }) => {
  const { page, account } = await signedIn('Wanda');
  for (const caption of ['The lower one', 'The upper one']) {
    await account.call('/posts/create', { caption, topic: '', duration_s: 0, audio_ref: null });
  }
  await page.reload();
  const card = page.getByText('The lower one');
  const handle = page.getByTestId('sheet-handle');
  const topOf = async (target: Locator) => (await target.boundingBox())!.y;
  const comments = page.getByRole('button', { name: '0 comments' }).last();
  await atRest(comments);
  const before = await topOf(card);
  await comments.click();
  const { x, y } = await atRest(handle);
  await expect.poll(() => topOf(card)).toBeLessThan(before - 250);

  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x, y + 300, { steps: 5 });
  await expect.poll(() => topOf(handle)).toBeGreaterThan(y + 250);
  const end = page.viewportSize()!.height - (before - (await topOf(card)));
  expect(end).toBeGreaterThanOrEqual(await topOf(handle));
  await page.mouse.up();
});

test('what is written under a thousand comments is seen at once', async ({ newPerson, signedIn, server }) => {
  const { page, account } = await signedIn('Wanda');
  const other = await newPerson('Xaver');
  const { id } = await account.call('/posts/create', {
    caption: 'Hear this',
    topic: '',
    duration_s: 0,
    audio_ref: null,
  });
  const first = await other.call('/posts/comment', words(id, 'Comment 0'));
  const { db } = server.app;
  const row = db.get<Record<string, string | number | null>>('SELECT * FROM comments WHERE id = ?', first.id);
  for (let count = 1; count < 1000; count += 1) {
    db.insert('comments', { ...row, id: `${first.id}${count}`, text: `Comment ${count}` });
  }
  const parent_id = `${first.id}999`;
  for (let count = 0; count < 25; count += 1) {
    db.insert('comments', { ...row, id: `${first.id}r${count}`, parent_id, text: `Reply ${count}` });
  }
  await page.reload();
  await press(page, 'Comments');
  await expect(page.getByText('Comment 0')).toBeInViewport();
  await page.getByPlaceholder('Add a comment for wanda').fill('My own words');
  await press(page, 'Send');
  await expect(page.getByText('My own words')).toBeInViewport();
  await expect(page.getByText('Comment 999')).toBeInViewport();
  // More replies leave the list where it was being read.
  await press(page, 'Replies (25)');
  await press(page, 'See more replies');
  await expect(page.getByText('Reply 19')).toBeAttached();
  await expect(page.getByText('Reply 10')).toBeInViewport();
});

test('a voice that its author deletes stays beneath the words of whoever comments on it, until they close them', async ({
  newPerson,
  signIn,
}) => {
  const [wanda, xaver] = [await newPerson('Wanda'), await newPerson('Xaver')];
  const { page } = await signIn(xaver);
  const post = { topic: '', duration_s: 0, audio_ref: null };
  for (const tab of ['Home', 'Voices']) {
    await wanda.call('/posts/create', { ...post, caption: 'Another one' });
    const { id } = await wanda.call('/posts/create', { ...post, caption: `Hear this in ${tab}` });
    await page.reload();
    await page.getByRole('tab', { name: tab }).press('Enter');
    const voice = page.getByText(`Hear this in ${tab}`).locator('visible=true');
    await expect(voice).toBeInViewport();
    await page
      .getByRole('button', { name: /^Comments?/ })
      .first()
      .click();
    const field = page.getByPlaceholder('Add a comment for wanda');
    await field.fill('It sounds like home');
    await wanda.call('/posts/delete', { post_id: id });
    await expect(page.getByText("That post isn't there any more")).toBeVisible();
    await expect(field).toHaveValue('It sounds like home');
    await page.keyboard.press('Escape');
    await expect(voice).toHaveCount(0);
  }
});

test('a voice comment that was on its way when the app ended stands below its voice again, and is posted once', async ({
  newPerson,
  signedIn,
}) => {
  const wanda = await newPerson('Wanda');
  const post = { caption: 'Hear this', topic: '', duration_s: 0, audio_ref: null };
  const { id } = await wanda.call('/posts/create', post);
  const { page } = await signedIn('Xaver');
  const openComments = () => press(page, /^Comments?/);
  await openComments();
  const records = told(page, 'Recording');
  await press(page, 'Record a voice comment');
  await records;
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await press(page, 'Finish the recording');
  const uploads = page.waitForRequest('**/media/upload');
  await page.route('**/media/upload', () => undefined);
  await press(page, 'Send');
  await uploads;

  await page.keyboard.press('Escape');
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await press(page, 'Settings');
  await press(page, 'Log out');
  await expect(page.getByText(/What is still being sent would be lost\.$/)).toBeVisible();
  await page.reload();
  await expect(page.getByText("Your comment on wanda's voice “Hear this” isn't posted")).toBeVisible();
  await page.unroute('**/media/upload');
  await openComments();
  await expect(page.getByRole('button', { name: 'Discard the voice note' })).toBeVisible();
  await press(page, 'Send');
  await expect(page.getByRole('button', { name: 'Transcribe' })).toBeVisible();
  expect((await wanda.call('/posts/comments', { post_id: id })).comments).toHaveLength(1);
});

test('a comment that fails after a change of accounts is told of in its own, and waits below its voice', async ({
  newPerson,
  signIn,
}) => {
  const [wanda, xaver, yves] = [await newPerson('Wanda'), await newPerson('Xaver'), await newPerson('Yves')];
  await wanda.call('/posts/create', { caption: 'Hear this', topic: '', duration_s: 0, audio_ref: null });
  const { page } = await signIn(xaver, { others: [yves] });
  const change = async (from: string, to: string) => {
    await page.getByRole('tab', { name: 'Messages' }).press('Enter');
    await press(page, `Switch account, ${from}`);
    await page.getByRole('radio', { name: `@${to}` }).click();
    await expect(page.getByRole('button', { name: `Switch account, ${to}` })).toBeAttached();
  };
  await press(page, /^Comments?/);
  const sent = new Promise<Route>((resolve) => void page.route('**/posts/comment', resolve));
  const field = page.getByPlaceholder('Add a comment for wanda');
  await field.fill('Lost words');
  await press(page, 'Send');
  const request = await sent;
  await page.keyboard.press('Escape');
  await change('xaver', 'yves');
  const refused = page.waitForResponse('**/posts/comment');
  await request.fulfill({ status: 400, json: { error: 'Comments are off' } });
  await refused;
  await nextChoice(page);
  const news = page.getByText("Your comment on wanda's voice “Hear this” isn't posted: Comments are off");
  await expect(page.getByText(/Comments are off|isn't posted/)).toHaveCount(0);
  await change('yves', 'xaver');
  await expect(news).toBeVisible();
  await page.getByRole('tab', { name: 'Home' }).press('Enter');
  await press(page, /^Comments?/);
  await expect(field).toHaveValue('Lost words');
});
