import type { Route } from '@playwright/test';
import { expect, test, type SignedIn } from './fixtures';
import { atRest, middleOf } from './touch';

test('a note is written on a scene and shared, and a like that nobody gets is gone again', async ({
  server,
  signedIn,
}) => {
  const { page, account } = await signedIn('Anna');
  await page.goto(`${server.address}/?gallery=notes`);
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await button('Your note, new').first().click();
  await expect(button('Share')).toBeDisabled();
  // The card has grown when the field takes what is typed.
  const field = page.getByRole('textbox', { name: 'Note' });
  await expect(field).toBeFocused();
  await field.click();
  await expect(field).toBeFocused();
  // "Share a thought…" stands in two lines beside the figures' faces.
  const { width, height } = (await field.boundingBox())!;
  expect(width).toBeLessThan(130);
  expect(height).toBeGreaterThan(40);
  await page.keyboard.type(` ${'x'.repeat(78)}🌙`);
  await expect(page.getByText('79/80')).toBeVisible();
  await page.getByRole('radio', { name: 'Cozy Rain' }).click();
  await expect(field).toBeFocused();
  // A browser would scroll the card to the line that is written, and its picture with it.
  const card = page.getByRole('dialog').getByTestId('note card');
  await card.evaluate((it) => it.scrollTo(0, 50));
  expect(await card.evaluate((it) => it.scrollTop)).toBe(0);
  const sent: string[] = [];
  page.on('request', (request) => request.url().endsWith('/notes/set') && sent.push(request.url()));
  // Pressed until it is gone: also while the note is on its way, and while the popup shrinks.
  await button('Share').evaluate(async (share: HTMLElement) => {
    while (share.isConnected) {
      share.click();
      await new Promise(requestAnimationFrame);
    }
  });
  await expect(page.getByText('New note')).toBeHidden();
  expect(sent).toHaveLength(1);
  expect((await account.call('/notes/feed', {})).mine).toMatchObject({
    text: 'x'.repeat(78),
    bg: 'rainy_window',
  });

  const bubble = button("Ines's note: Soup?").first();
  await bubble.dblclick();
  await expect(page.getByRole('textbox', { name: 'Reply' })).toHaveCount(0);
  await expect(bubble.getByLabel('Liked')).toHaveCount(0);
  await bubble.click();
  await expect(page.getByRole('dialog', { name: /^person/ })).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'Reply' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('textbox', { name: 'Reply' })).toHaveCount(0);

  // The second tap of a slow double tap comes when the note has opened. A busy machine may be too late.
  const { x, y } = await middleOf(bubble);
  await expect(async () => {
    if ((await page.getByRole('textbox', { name: 'Reply' }).count()) > 0) await page.keyboard.press('Escape');
    await bubble.click();
    await page.getByRole('textbox', { name: 'Reply' }).waitFor();
    await Promise.all([page.waitForRequest('**/notes/like', { timeout: 2_000 }), page.mouse.click(x, y)]);
  }).toPass();
});

/** Ada answers Ben's note, up to the tap that sends it. `arrived`: what Ben has got, with the note that it names. */
async function writeAnswer([{ page, account }, ben]: [SignedIn, SignedIn]) {
  const note = { kind: 'text', text: 'Soup?', media_id: null, duration_s: 0, bg: null, font: null } as const;
  await ben.account.call('/notes/set', note);
  await page.getByRole('tab', { name: /^Messages/ }).press('Enter');
  await page.getByRole('button', { name: "Ben's note: Soup?" }).click();
  const field = page.getByRole('textbox', { name: 'Reply' });
  await field.fill('With bread');
  const whom = { username: account.user.username, peek: true } as const;
  const arrived = async () =>
    (await ben.account.call('/dm/open', whom)).messages.flatMap(({ text, pmeta }) =>
      text.startsWith('With') ? [`${text}, to ${pmeta?.nr?.t}`] : [],
    );
  return { page, field, send: page.getByRole('button', { name: 'Send', exact: true }), arrived };
}

test('an answer to a note arrives once, also when its sender never learnt that it did; further words are a new one', async ({
  friends,
}) => {
  const { page, field, send, arrived } = await writeAnswer(await friends('Ada', 'Ben'));
  await page.route('**/dm/send', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await send.click();
  await expect(page.getByText(/Your reply waits in the chat with @ben/i)).toBeVisible({ timeout: 20_000 });
  await expect(field).toHaveValue('');
  await page.unroute('**/dm/send');
  await field.fill('With salt');
  await send.click();
  await expect(page.getByText('Sent', { exact: true })).toBeVisible();
  await page.waitForTimeout(7_000);
  expect(await arrived()).toEqual(['With bread, to Soup?', 'With salt, to Soup?']);
});

test('an answer to a note that fails after its popup was closed arrives by itself', async ({ friends }) => {
  const { page, field, send, arrived } = await writeAnswer(await friends('Ada', 'Ben'));
  const sent = new Promise<Route>((resolve) => void page.route('**/dm/send', resolve, { times: 1 }));
  await send.click();
  const request = await sent;
  await page.keyboard.press('Escape');
  await expect(field).toHaveCount(0);
  await request.abort();
  await expect(page.getByText(/Your reply waits in the chat with @ben/i)).toBeVisible();
  await expect.poll(arrived, { timeout: 20_000 }).toEqual(['With bread, to Soup?']);
});

test('an answer to a note that hangs when the page is loaded anew arrives by itself', async ({ friends }) => {
  const { page, send, arrived } = await writeAnswer(await friends('Ada', 'Ben'));
  const sent = new Promise<Route>((resolve) => void page.route('**/dm/send', resolve, { times: 1 }));
  await send.click();
  await sent;
  await page.reload();
  await expect.poll(arrived, { timeout: 20_000 }).toEqual(['With bread, to Soup?']);
});

test('the longest word of a note stays whole, and within its card', async ({ friends }) => {
  const [{ page }, ben] = await friends('Ada', 'Ben');
  const text = 'oh, congratulations';
  const note = { kind: 'text', text, media_id: null, duration_s: 0, bg: 'panda_munch', font: null } as const;
  await ben.account.call('/notes/set', note);
  await page.getByRole('tab', { name: /^Messages/ }).press('Enter');
  await page.getByRole('button', { name: `Ben's note: ${text}` }).click();
  const card = page.getByRole('dialog').getByTestId('note card');
  const words = card.getByText(text, { exact: true });
  await atRest(words);
  const linesOfWord = await words.evaluate((it) => {
    const word = document.createRange();
    word.setStart(it.firstChild!, 'oh, '.length);
    word.setEnd(it.firstChild!, it.textContent.length);
    return word.getClientRects().length;
  });
  expect(linesOfWord).toBe(1);
  const [outer, inner] = [(await card.boundingBox())!, (await words.boundingBox())!];
  expect(inner.x).toBeGreaterThan(outer.x);
  expect(inner.x + inner.width).toBeLessThan(outer.x + outer.width);
});

/** Ada's page, and the notes that her friend sees. */
function withFriend([{ page, account }, ben]: [SignedIn, SignedIn]) {
  return {
    page,
    account,
    button: (name: string) => page.getByRole('button', { name, exact: true }),
    shown: async () => (await ben.account.call('/notes/feed', {})).friends.map(({ text }) => text),
  };
}

test('a note whose answer was lost is taken back when its author gives it up, and comes back no later', async ({
  friends,
}) => {
  const { page, button, shown } = withFriend(await friends('Ada', 'Ben'));
  await page.getByRole('tab', { name: /^Messages/ }).press('Enter');
  const write = async (text: string) => {
    await button('Your note, new').click();
    await page.getByRole('textbox', { name: 'Note' }).fill(text);
    await button('Share').click();
  };
  let late = () => Promise.resolve();
  await page.route('**/notes/set', async (route) => {
    await route.fetch();
    late = async () => void (await route.fetch().catch(() => undefined));
    await route.abort();
  });
  await write('Soup?');
  await expect(button('Share')).toBeVisible();
  await expect.poll(shown).toEqual(['Soup?']);
  await button('Close').click();
  await expect.poll(shown).toEqual([]);
  await page.unroute('**/notes/set');
  await write('Tea?');
  await expect.poll(shown).toEqual(['Tea?']);
  await late();
  expect(await shown()).toEqual(['Tea?']);
});

test('a changed note whose answer was lost, and is given up, leaves its author with one note', async ({
  friends,
}) => {
  const { page, account, button, shown } = withFriend(await friends('Ada', 'Ben'));
  const note = { kind: 'text', text: 'Soup?', media_id: null, duration_s: 0, bg: null, font: null } as const;
  await account.call('/notes/set', note);
  await page.getByRole('tab', { name: /^Messages/ }).press('Enter');
  const change = async (text: string) => {
    await button('Your note').click();
    await page.getByRole('textbox', { name: 'Note' }).fill(text);
    await button('Update').click();
  };
  const late: (() => Promise<unknown>)[] = [];
  await page.route('**/notes/set', async (route) => {
    if (late.length === 0) await route.fetch();
    late.push(() => route.fetch().catch(() => undefined));
    await route.abort();
  });
  for (const text of ['Tea?', 'Cake?']) {
    await change(text);
    await expect(button('Update')).toBeEnabled();
    await button('Close').click();
    await expect(page.getByRole('textbox', { name: 'Note' })).toHaveCount(0);
    expect(await shown()).toEqual(['Tea?']);
  }
  await page.unroute('**/notes/set');
  await change('Bread?');
  await expect.poll(shown).toEqual(['Bread?']);
  for (const arrive of late) await arrive();
  expect(await shown()).toEqual(['Bread?']);
});

test('a note that may be deleted already is still the one to delete, and no new one to share', async ({
  friends,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const { page } = ada;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const note = { kind: 'text', text: 'Soup?', media_id: null, duration_s: 0, bg: null, font: null } as const;
  await ada.account.call('/notes/set', note);
  await page.getByRole('tab', { name: /^Messages/ }).press('Enter');
  await button('Your note').click();
  await page.route('**/notes/clear', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await button('Delete note').click();
  await expect(page.getByText("Couldn't reach the server")).toBeVisible({ timeout: 20_000 });
  // The list of notes has been loaded since.
  await expect(page.getByLabel('Your note, new')).toBeAttached({ timeout: 20_000 });
  await expect(page.getByRole('heading', { name: 'Your note' })).toBeVisible();
  await expect(button('Share')).toHaveCount(0);
  await page.unroute('**/notes/clear');
  await button('Delete note').click();
  await expect(page.getByRole('textbox', { name: 'Note' })).toHaveCount(0);
  expect((await ben.account.call('/notes/feed', {})).friends).toEqual([]);
});

test('a note that fails after its popup was closed is told of, and is there at the next opening', async ({
  signedIn,
}) => {
  const { page } = await signedIn('Cleo');
  await page.getByRole('tab', { name: /^Messages/ }).press('Enter');
  await page.getByRole('button', { name: 'Your note, new' }).click();
  await page.getByRole('textbox', { name: 'Note' }).fill('Soup?');
  const sent = new Promise<Route>((resolve) => void page.route('**/notes/set', resolve));
  await page.getByRole('button', { name: 'Share', exact: true }).click();
  const request = await sent;
  await page.getByRole('button', { name: 'Close', exact: true }).click();
  await expect(page.getByRole('textbox', { name: 'Note' })).toHaveCount(0);
  await request.fulfill({ status: 400, json: { error: 'Not today' } });
  await expect(page.getByText('Could not save your note')).toBeVisible();
  await page.getByRole('button', { name: 'Your note, new' }).click();
  await expect(page.getByRole('textbox', { name: 'Note' })).toHaveValue('Soup?');
});
