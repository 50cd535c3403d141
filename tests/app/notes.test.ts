import { expect, test } from './fixtures';

test('a note is written on a scene and shared, and a like that nobody gets is gone again', async ({
  server,
  signedIn,
}) => {
  const { page, account } = await signedIn('Anna');
  await page.goto(`${server.address}/?gallery=notes`);
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await button('New note').first().click();
  await expect(button('Share')).toBeDisabled();
  // The card has grown when the field takes what is typed.
  await expect(page.getByRole('textbox', { name: 'Note' })).toBeFocused();
  await page.keyboard.type(` ${'x'.repeat(78)}🌙`);
  await expect(page.getByText('79/80')).toBeVisible();
  await button('Cozy Rain').click();
  await button('Share').click();
  await expect(page.getByText('New note')).toBeHidden();
  expect((await account.call('/notes/feed', {})).mine).toMatchObject({
    text: 'x'.repeat(78),
    bg: 'rainy_window',
  });

  const bubble = button("Ines's note: Soup?").first();
  await bubble.dblclick();
  await expect(page.getByRole('textbox', { name: 'Reply' })).toHaveCount(0);
  await expect(bubble.getByLabel('Liked')).toHaveCount(0);
  await bubble.click();
  await expect(page.getByRole('textbox', { name: 'Reply' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('textbox', { name: 'Reply' })).toHaveCount(0);
});
