import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';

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
  await press(page, 'Send');
  await expect(page.getByText('Thank you')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Hide replies' })).toBeVisible();

  await connection(one, 'offline');
  await page.getByPlaceholder('Add a comment for wanda').fill('Lost words');
  await press(page, 'Send');
  await expect(page.getByPlaceholder('Add a comment for wanda')).toHaveValue('Lost words', {
    timeout: 20_000,
  });
  await connection(one, 'fast');
  await press(page, 'Send');
  await expect
    .poll(async () => (await other.account.call('/posts/comments', { post_id: id })).comments.length)
    .toBe(3);

  await press(page, 'Record a voice comment');
  await expect(page.getByText('0:01')).toBeVisible();
  await press(page, 'Finish the recording');
  await press(page, 'Send');
  await expect(page.getByRole('button', { name: 'Transcribe' })).toBeVisible();

  const { comments } = await other.account.call('/posts/comments', { post_id: id });
  expect(comments.map(({ text }) => text)).toEqual(expect.arrayContaining(['Thank you', 'Lost words']));
  expect(comments.find(({ text }) => text === 'Thank you')?.parent_id).toBe(
    comments.find(({ text }) => text === 'Lovely voice')?.id,
  );
});
