import type { Page } from '@playwright/test';
import { join } from 'node:path';
import { message } from './calls';
import { refuseDevices } from './devices';
import { befriend, expect, test, type Person } from './fixtures';
import { chatOn } from './screens';
import { atRest, holdUntil } from './touch';

const act = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();
const openMessages = (page: Page) => page.getByRole('tab', { name: /^Messages/ }).press('Enter');
const rowOf = (page: Page, name: string) => page.getByRole('button', { name: /·/ }).filter({ hasText: name });

/** Three people, of whom the first has made a group. */
async function trio(newPerson: (name: string) => Promise<Person>) {
  const [ada, ben, cleo] = [await newPerson('Ada'), await newPerson('Ben'), await newPerson('Cleo')];
  await befriend(ada, ben);
  await befriend(ada, cleo);
  const user_ids = [ben.user.user_id, cleo.user.user_id];
  const { group } = await ada.call('/groups/create', { name: 'Hikers', user_ids });
  return { ada, ben, cleo, group_id: group.group_id };
}

test('somebody makes a group, renames it, keeps a member quiet and removes another', async ({
  newPerson,
  signIn,
}) => {
  const ada = await newPerson('Ada');
  const [ben, cleo] = [await newPerson('Ben'), await newPerson('Cleo')];
  await befriend(ada, ben);
  await befriend(ada, cleo);
  const { page } = await signIn(ada);
  const other = await signIn(cleo);
  await openMessages(other.page);

  await openMessages(page);
  await act(page, 'New group');
  await expect(page.getByRole('button', { name: 'Create', exact: true }).last()).toBeDisabled();
  await page.getByRole('textbox', { name: 'Group name' }).fill('Hikers');
  for (const name of ['Ben', 'Cleo']) await page.getByRole('checkbox', { name }).click();
  await expect(page.getByText('Add people · 2 picked')).toBeVisible();
  await page.getByRole('button', { name: 'Create', exact: true }).last().click();
  await expect(page.getByText('3 people', { exact: true })).toBeVisible();
  await rowOf(other.page, 'Hikers').click();
  await expect(other.page.getByText('3 people', { exact: true })).toBeVisible();

  await act(page, 'Group menu');
  await act(page, 'Group info');
  const info = page.getByRole('dialog');
  await info.getByRole('textbox', { name: 'Group name' }).fill('Slow hikers');
  await act(page, 'Save name');
  await expect(other.page.getByText('Slow hikers').first()).toBeVisible();

  // Another admin's name stands in the field, and nothing offers to undo it.
  const group_id = await groupOf(ben);
  await ada.call('/groups/admin', { group_id, user_id: ben.user.user_id, on: true });
  await ben.call('/groups/update', { group_id, name: 'Fast hikers' });
  await expect(info.getByRole('textbox', { name: 'Group name' })).toHaveValue('Fast hikers');
  await expect(info.getByRole('button', { name: 'Save name' })).toHaveCount(0);
  await ben.call('/groups/update', { group_id, name: 'Slow hikers' });
  await ada.call('/groups/admin', { group_id, user_id: ben.user.user_id, on: false });

  await act(page, 'More about Ben');
  await act(page, 'Mute…');
  await act(page, '3 days');
  await expect(info.getByText('Muted · 3 days left')).toBeVisible();
  await expect(
    ben.call('/groups/send', { group_id: await groupOf(ben), text: 'May I?', meta: null }),
  ).rejects.toThrow('An admin muted you');

  await act(page, 'More about Cleo');
  await act(page, 'Remove from group');
  await act(page, 'Remove');
  await expect(info.getByText('2 people · You are an admin')).toBeVisible();
  // Whoever is removed sees it at once.
  await expect(other.page.getByRole('button', { name: 'Group menu' })).not.toBeInViewport();
  await expect(rowOf(other.page, 'Slow hikers')).toBeHidden();
});

async function groupOf({ call }: Person): Promise<string> {
  const { groups } = await call('/groups/list', {});
  return groups[0]?.group_id ?? '';
}

test('a group is muted, pinned and left; refused changes are told', async ({ newPerson, signIn }) => {
  const { ada, ben } = await trio(newPerson);
  const { page } = await signIn(ben);
  await ada.call('/dm/send', message(ben, 'Newer than the group'));
  await openMessages(page);
  const rows = page.getByRole('button', { name: /·/ });
  await expect(rows).toHaveText([/^Ada/, /^Hikers/]);
  await holdUntil(page.getByRole('button', { name: 'Pin', exact: true }), rowOf(page, 'Hikers'));
  await act(page, 'Pin');
  await expect(rows).toHaveText([/^Hikers/, /^Ada/]);
  await rowOf(page, 'Hikers').click();

  await page.route('**/groups/silence', (route) => route.abort());
  await act(page, 'Group menu');
  await expect(page.getByRole('button', { name: 'Chat theme & font' })).toBeHidden();
  await act(page, 'Mute notifications');
  await expect(page.getByText("Couldn't change that — try again")).toBeVisible();
  await act(page, 'Group menu');
  await act(page, 'Leave group');
  await act(page, 'Leave');
  await expect(rowOf(page, 'Ada')).toBeVisible();
  await expect(rowOf(page, 'Hikers')).toBeHidden();
});

/** Opens the group's chat from the list. */
async function openGroup(page: Page, name = 'Hikers') {
  await openMessages(page);
  await rowOf(page, name).click();
  await expect(page.getByRole('textbox', { name: 'Message', exact: true })).toBeVisible();
}

async function write(page: Page, text: string) {
  await page.getByRole('textbox', { name: 'Message', exact: true }).fill(text);
  await act(page, 'Send');
}

test('ten people write at once: each text stands once, in one order for all; whoever is removed hears no more', async ({
  newPerson,
  signIn,
}) => {
  const { ada, ben, group_id } = await trio(newPerson);
  const more = [];
  for (const name of ['Dov', 'Eva', 'Finn', 'Gro', 'Hans', 'Ida', 'Jon']) more.push(await newPerson(name));
  await ada.call('/groups/add', { group_id, user_ids: more.map(({ user }) => user.user_id) });
  const removed = await signIn(ben);
  const phones = [await signIn(ada), removed];
  for (const { page } of phones) await openGroup(page);

  const texts = (page: Page) => page.getByText(/^\w+ says \d$/).allTextContents();
  await Promise.all([
    ...more.map(async ({ call, user }) => {
      for (const count of [1, 2, 3]) {
        await call('/groups/send', { group_id, text: `${user.name} says ${count}`, meta: null });
      }
    }),
    ...phones.map(async ({ page, account }) => {
      for (const count of [1, 2, 3]) await write(page, `${account.user.name} says ${count}`);
    }),
  ]);
  const { messages } = await ada.call('/groups/open', { group_id, after: 0, limit: 100, peek: true });
  const said = messages.filter(({ kind }) => kind === 'text').map(({ text }) => text);
  expect(said).toHaveLength(27);
  // The newest stands first in the page.
  for (const { page } of phones) await expect.poll(() => texts(page)).toEqual(said.toReversed());

  await ada.call('/groups/remove', { group_id, user_id: ben.user.user_id });
  await expect(removed.page.getByLabel('Group menu')).not.toBeInViewport();
  await expect(ben.call('/groups/send', { group_id, text: 'Still here?', meta: null })).rejects.toThrow(
    /not found/i,
  );
});

test('a message is answered, liked and taken back; what could not be sent stands in the field again', async ({
  newPerson,
  signIn,
}) => {
  const { ada, ben, group_id } = await trio(newPerson);
  await ben.call('/groups/send', { group_id, text: 'Who is in?', meta: null });
  const [one, other] = [(await signIn(ada)).page, (await signIn(ben)).page];
  for (const page of [one, other]) await openGroup(page);

  const question = one.getByText('Who is in?', { exact: true });
  await question.dblclick();
  await expect(other.getByLabel('1 reaction')).toBeVisible();
  await question.click({ button: 'right' });
  await act(one, 'Reply');
  await expect(one.getByText('Replying to Ben')).toBeVisible();
  await write(one, 'I am');
  const quote = other.getByRole('button', { name: 'You Who is in?' });
  await expect(quote).toBeVisible();

  await one.getByText('I am', { exact: true }).click({ button: 'right' });
  await act(one, 'Unsend for everyone');
  for (const page of [one, other]) await expect(page.getByText('I am', { exact: true })).toBeHidden();

  await one.route('**/groups/send', (route) => route.abort());
  await write(one, 'Lost?');
  await expect(one.getByRole('textbox', { name: 'Message', exact: true })).toHaveValue('Lost?');
  await expect(one.getByRole('alert')).toBeVisible();
  await one.unroute('**/groups/send');
  await act(one, 'Send');
  await expect(other.getByText('Lost?', { exact: true })).toHaveCount(1);

  await one.getByRole('button', { name: 'Record a voice message' }).press('Enter');
  await expect(one.getByRole('group', { name: 'Voice message' })).toBeFocused();
  await one.getByRole('button', { name: 'Cancel' }).press('Enter');
  await expect(one.getByRole('textbox', { name: 'Message', exact: true })).toBeFocused();

  // The reason of an earlier try doesn't hide the next one's.
  await refuseDevices(one);
  await act(one, 'Record a voice message');
  await expect(one.getByRole('alert')).toHaveText(/^Microphone access is off/);
  await one.route('**/groups/send', (route) => route.abort());
  await write(one, 'Written, then');
  await expect(one.getByRole('alert')).toHaveText(/^Couldn't reach the server/);
});

test('a text that is too long waits whole in its field, and one that was not sent shows in the list of chats', async ({
  newPerson,
  signIn,
}) => {
  const { ada } = await trio(newPerson);
  const { page } = await signIn(ada);
  await openGroup(page);
  await write(page, 'a'.repeat(1_005));
  await expect(page.getByText('Too long by 5 characters')).toBeVisible();
  const field = page.getByRole('textbox', { name: 'Message', exact: true });
  await expect(field).toHaveValue('a'.repeat(1_005));
  await page.route('**/groups/send', (route) => route.abort());
  await write(page, 'At the door');
  await expect(page.getByRole('alert')).toHaveText(/^Couldn't reach the server/);
  await act(page, 'Back');
  await expect(rowOf(page, 'Hikers')).toContainText('Not sent: At the door');
});

test('what came back in one tab comes to another once that is closed, and what was on its way goes out from there', async ({
  newPerson,
  signIn,
}) => {
  const { ada, ben, group_id } = await trio(newPerson);
  const { page } = await signIn(ada);
  const fieldOf = (tab: Page) => tab.getByRole('textbox', { name: 'Message', exact: true });
  await openGroup(page);
  await page.route('**/groups/send', (route) => route.abort());
  await write(page, 'Lost?');
  await expect(fieldOf(page)).toHaveValue('Lost?');
  const other = await page.context().newPage();
  await other.goto(page.url());
  await openMessages(other);
  await rowOf(other, 'Hikers').click();
  await expect(other.getByText('3 people', { exact: true })).toBeVisible();
  await expect(fieldOf(other)).toHaveValue('');
  await page.close();
  await expect(fieldOf(other)).toHaveValue('Lost?');

  const isAsked = other.waitForRequest('**/groups/send');
  await other.route('**/groups/send', () => undefined);
  await fieldOf(other).fill('At the door');
  await act(other, 'Send');
  await isAsked;
  await other.unroute('**/groups/send');
  await other.reload();
  const texts = async () => {
    const { messages } = await ben.call('/groups/open', { group_id, after: 0, limit: 50, peek: true });
    return messages.flatMap(({ kind, text }) => (kind === 'text' ? [text] : []));
  };
  await expect.poll(texts).toEqual(['At the door']);
});

test('whoever has left a group is told that a message could not be taken back', async ({
  newPerson,
  signIn,
}) => {
  const { ada, group_id } = await trio(newPerson);
  await ada.call('/groups/send', { group_id, text: 'Never mind', meta: null });
  const { page } = await signIn(ada);
  await openGroup(page);
  await page.route('**/groups/unsend', (route) => route.abort());
  await page.getByText('Never mind', { exact: true }).click({ button: 'right' });
  await act(page, 'Unsend for everyone');
  await act(page, 'Back');
  await expect(page.getByText("Couldn't unsend that message")).toBeVisible();
});

test('several photos and the text after them arrive, though a part of the app could not be loaded once', async ({
  newPerson,
  signIn,
}) => {
  const { ada, ben } = await trio(newPerson);
  const [one, other] = [(await signIn(ada)).page, (await signIn(ben)).page];
  await one.route(/libsodium/, (route) => route.abort(), { times: 1 });
  const lost = one.waitForEvent('requestfailed', (request) => request.url().includes('libsodium'));
  for (const page of [one, other]) await openGroup(page);
  await act(one, 'Attach');
  const choosing = one.waitForEvent('filechooser');
  await act(one, 'Choose from gallery');
  const photo = join(__dirname, 'media', 'photo.jpg');
  await (await choosing).setFiles([photo, photo]);
  await lost;
  await write(one, 'From yesterday');
  await expect(other.getByText('From yesterday', { exact: true })).toBeVisible();
  await expect(other.getByRole('log').locator('img[src^="blob:"]')).toHaveCount(2);
});

test('a voice for a group waits there while its author writes to one of its members, and while they are muted', async ({
  newPerson,
  signIn,
}) => {
  const { ada, ben, group_id } = await trio(newPerson);
  await ada.call('/groups/send', { group_id, text: 'Who comes?', meta: null });
  const { page } = await signIn(ben);
  await openGroup(page);
  await act(page, 'Record a voice message');
  const recording = page.getByRole('group', { name: 'Voice message' });
  await expect(recording.getByText(/^0:0[1-9]/)).toBeVisible();
  await act(page, 'Ada’s profile');
  await act(page, 'Message');
  await atRest(chatOn(page));
  await page.keyboard.press('Escape');
  await expect(recording.getByText('Recorded', { exact: true })).toBeVisible();
  const mute = (seconds: number) =>
    ada.call('/groups/mute', { group_id, user_id: ben.user.user_id, seconds });
  await mute(3_600);
  await expect(page.getByText(/^The admin muted you/)).toBeVisible();
  await mute(0);
  await expect(recording.getByText('Recorded', { exact: true })).toBeVisible();
});

test('a voice message that could not be sent is there after a restart, and can be given up', async ({
  newPerson,
  signIn,
}) => {
  const { ada } = await trio(newPerson);
  const { page } = await signIn(ada);
  const unsent = page.getByRole('button', { name: 'Not sent — try again' });
  const open = async () => {
    await openMessages(page);
    await rowOf(page, 'Hikers').click();
  };
  await page.route('**/media/upload', (route) => route.fulfill({ status: 500, json: { error: 'Full' } }));
  await open();
  await act(page, 'Record a voice message');
  await expect(page.getByText(/^0:0[1-9]/).first()).toBeVisible();
  await act(page, 'Send voice message');
  await expect(unsent).toBeVisible();
  await page.reload();
  await open();
  await expect(unsent).toBeVisible();
  await page.getByRole('button', { name: 'Play voice message' }).click({ button: 'right' });
  await act(page, 'Unsend for everyone');
  await expect(unsent).toBeHidden();
  await page.reload();
  await open();
  await expect(page.getByText('3 people', { exact: true })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Play voice message' })).toBeHidden();
});
