import type { Locator, Page } from '@playwright/test';
import { message } from './calls';
import { expect, test, type Person } from './fixtures';
import { chatOn } from './screens';
import { holdUntil } from './touch';

const tabOf = (page: Page) => page.getByRole('tab', { name: /^Messages/ });
const openMessages = (page: Page) => tabOf(page).press('Enter');
const rows = (page: Page) => page.getByRole('button', { name: /·/ });
const rowOf = (page: Page, name: string) => rows(page).filter({ hasText: name });
const act = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

const openMenu = (page: Page, row: Locator) =>
  holdUntil(page.getByRole('button', { name: 'Clear chat' }), row);

/** Each has written once, the last name last. */
async function writeTo(me: Person, others: Person[]) {
  for (const other of others) {
    await me.call('/follow', { username: other.user.username, on: true });
    await other.call('/dm/send', message(me, `Hello from ${other.user.name}`));
  }
}

test('chats are pinned, muted, cleared and deleted at once; what the server refuses is taken back', async ({
  newPerson,
  signIn,
}) => {
  const me = await newPerson('Ada');
  const others = [await newPerson('Ben'), await newPerson('Cleo'), await newPerson('Dov')];
  await writeTo(me, others);
  const { page } = await signIn(me);
  await openMessages(page);
  await expect(page.getByRole('group', { name: 'Messages', exact: true })).toBeFocused();
  await expect(rows(page)).toHaveText([/^Dov/, /^Cleo/, /^Ben/]);

  await openMenu(page, rowOf(page, 'Ben'));
  await act(page, 'Pin');
  await expect(rows(page)).toHaveText([/^Ben/, /^Dov/, /^Cleo/]);

  await openMenu(page, rowOf(page, 'Cleo'));
  await act(page, 'Mute notifications');
  await expect(page.getByText('Notifications muted')).toBeVisible();
  await expect(rowOf(page, 'Cleo')).toContainText('Hello from Cleo');
  await expect(tabOf(page)).toHaveAccessibleName('Messages, 2 unread');

  await openMenu(page, rowOf(page, 'Cleo'));
  await act(page, 'Clear chat');
  await act(page, 'Clear');
  await expect(rowOf(page, 'Cleo')).toContainText('Say hi');

  await page.route('**/dm/flag', (route) => route.abort());
  await openMenu(page, rowOf(page, 'Dov'));
  await act(page, 'Delete chat');
  await act(page, 'Delete');
  await expect(page.getByText("Couldn't change that — try again")).toBeVisible();
  await expect(rows(page)).toHaveText([/^Ben/, /^Dov/, /^Cleo/]);
  await page.unroute('**/dm/flag');
  await openMenu(page, rowOf(page, 'Dov'));
  await act(page, 'Delete chat');
  await act(page, 'Delete');
  await expect(rows(page)).toHaveText([/^Ben/, /^Cleo/]);
});

test('badge and list say the same on two phones of one account, also when one of them reads', async ({
  newPerson,
  signIn,
}) => {
  const me = await newPerson('Ada');
  const friend = await newPerson('Ben');
  await writeTo(me, [friend]);
  const phones = [await signIn(me), await signIn(me)];
  for (const { page } of phones) {
    await openMessages(page);
    await expect(rowOf(page, 'Ben')).toContainText('1 new message');
  }
  await friend.call('/dm/send', message(me, 'And more'));
  for (const { page } of phones) {
    await expect(rowOf(page, 'Ben')).toContainText('2 new messages');
    await expect(tabOf(page)).toHaveAccessibleName('Messages, 1 unread');
  }
  await me.call('/dm/open', { username: friend.user.username });
  for (const { page } of phones) {
    await expect(rowOf(page, 'Ben')).toContainText('And more');
    await expect(tabOf(page)).toHaveAccessibleName('Messages');
  }
});

test('strangers wait among the requests; a search shows the answer to its last question, and back ends it', async ({
  newPerson,
  signIn,
}) => {
  const me = await newPerson('Ada');
  const stranger = await newPerson('Sven Stranger');
  await newPerson('Ben');
  await stranger.call('/dm/send', message(me, 'May I?'));
  const { page } = await signIn(me);
  await openMessages(page);
  await expect(page.getByText('No chats yet')).toBeVisible();
  await page.getByRole('tab', { name: 'Requests 1' }).click();
  await expect(rowOf(page, 'Sven Stranger')).toContainText('1 new message');

  // The first answer comes after the second.
  await page.route('**/search/users', async (route) => {
    if (route.request().postDataJSON().q === 's') await new Promise((go) => setTimeout(go, 1_000));
    await route.continue().catch(() => undefined);
  });
  const field = page.getByRole('textbox', { name: 'Search', exact: true });
  const asked = page.waitForRequest('**/search/users');
  await field.fill('s');
  await asked;
  const late = page.waitForResponse((reply) => reply.request().postData()?.includes('"q":"s"') ?? false);
  await field.fill('ben');
  await expect(page.getByText('@ben')).toBeVisible();
  await late;
  await expect(page.getByText('@svenstranger')).toBeHidden();

  await page.keyboard.press('Escape');
  await expect(field).toHaveValue('');
  await rowOf(page, 'Sven Stranger').click();
  await expect(chatOn(page)).toBeInViewport();
});
