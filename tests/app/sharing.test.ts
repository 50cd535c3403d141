import type { Page } from '@playwright/test';
import { message } from './calls';
import { befriend, expect, test, type Person } from './fixtures';
import { openChat } from './screens';
import { uploadSample } from './storyKit';
import { atRest } from './touch';

/** Who was sent something, in order. Nothing reaches `lost` until the answered function is called. */
async function watchSends(page: Page, lost: Person) {
  const sent: string[] = [];
  let isLost = true;
  await page.route('**/dm/send', async (route) => {
    const { username } = route.request().postDataJSON() as { username: string };
    sent.push(username);
    if (isLost && username === lost.user.username) {
      await route.fulfill({ status: 500, json: { error: 'Out of order' } });
    } else await route.continue();
  });
  return { sent, mend: () => (isLost = false) };
}

test('a profile goes to several people, and to the one it did not reach only when that is pressed again', async ({
  newPerson,
  signedIn,
}) => {
  const phone = await signedIn('Wanda');
  const { page, account } = phone;
  const people = [await newPerson('Xaver'), await newPerson('Yara'), await newPerson('Zoe')] as const;
  for (const person of people) await befriend(account, person);
  // What fails in a chat that has been open goes out again by itself.
  await openChat(phone, people[1]);
  await page.keyboard.press('Escape');
  const { sent, mend } = await watchSends(page, people[1]);
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await page.getByRole('button', { name: 'Share profile' }).click();
  for (const { user } of people) await page.getByRole('checkbox', { name: user.username }).click();
  await page.getByRole('button', { name: 'Send to 3 people' }).click();
  await expect(page.getByText('Could not send — try again')).toBeVisible();
  mend();
  const missed = page.getByRole('checkbox', { name: people[1].user.username });
  await missed.click();
  await expect(missed).not.toBeChecked();
  await page.waitForTimeout(4_000);
  expect(sent.toSorted()).toEqual(['xaver', 'yara', 'zoe']);
  await missed.click();
  await page.getByRole('button', { name: 'Send to 1 person' }).click();
  await expect(page.getByText(`Sent to @${people[1].user.username}`)).toBeVisible();
  expect(sent.toSorted()).toEqual(['xaver', 'yara', 'yara', 'zoe']);
  for (const person of people) {
    const { messages } = await person.call('/dm/open', { username: account.user.username, peek: true });
    const links = messages.flatMap(({ text }) => /^Check out @wanda on Kivo\n(.*)/.exec(text)?.[1] ?? []);
    expect(links).toHaveLength(1);
    expect(await (await fetch(links[0]!)).text()).toContain('Wanda');
  }
});

for (const [what, again, arrived] of [
  ['the one it had reached gets it once more', ['xaver'], [2, 0]],
  ['the same people get it once each', ['xaver', 'yara'], [1, 1]],
] as const) {
  test(`when a profile that failed to reach somebody is shared anew, ${what}`, async ({
    newPerson,
    signedIn,
  }) => {
    const { page, account } = await signedIn('Wanda');
    const people = [await newPerson('Xaver'), await newPerson('Yara')] as const;
    for (const person of people) await befriend(account, person);
    await page.route('**/dm/send', async (route) => {
      const { username } = route.request().postDataJSON() as { username: string };
      await (username === 'yara' ? route.abort() : route.continue());
    });
    await page.getByRole('tab', { name: 'Profile' }).press('Enter');
    const share = async (names: readonly string[]) => {
      await page.getByRole('button', { name: 'Share profile' }).click();
      for (const name of names) await page.getByRole('checkbox', { name }).click();
      await page.getByRole('button', { name: /^Send to \d/ }).click();
    };
    await share(['xaver', 'yara']);
    await expect(page.getByText('Could not send — try again')).toBeVisible({ timeout: 20_000 });
    await page.keyboard.press('Escape');
    await expect(page.getByRole('checkbox')).toHaveCount(0);
    await page.unroute('**/dm/send');
    await share(again);
    await expect(page.getByText(/^Sent to /)).toBeVisible();
    const counts = people.map(async (person) => {
      const { messages } = await person.call('/dm/open', { username: account.user.username, peek: true });
      return messages.filter(({ text }) => text.startsWith('Check out @wanda on Kivo')).length;
    });
    expect(await Promise.all(counts)).toEqual(arrived);
  });
}

test('a profile whose sender never learnt that it arrived is there once, also when it is shared anew', async ({
  friends,
}) => {
  const [{ page, account }, ben] = await friends('Wanda', 'Xaver');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const share = async () => {
    await button('Share profile').click();
    await page.getByRole('checkbox', { name: 'xaver' }).click();
    await button('Send to 1 person').click();
  };
  await page.getByRole('tab', { name: 'Profile' }).press('Enter');
  await page.route('**/dm/send', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await share();
  await expect(page.getByText('Could not send — try again')).toBeVisible({ timeout: 20_000 });
  await page.keyboard.press('Escape');
  await expect(button('Send to 1 person')).toHaveCount(0);
  await page.unroute('**/dm/send');
  await share();
  await expect(page.getByText('Sent to @xaver')).toBeVisible();
  const { messages } = await ben.account.call('/dm/open', { username: account.user.username, peek: true });
  expect(messages.filter(({ text }) => text.startsWith('Check out @wanda on Kivo'))).toHaveLength(1);
});

test('a voice goes to friends, into the own story and out of the app', async ({
  newPerson,
  signedIn,
  server,
}) => {
  const { page, account } = await signedIn('Wanda');
  const [one, other] = [await newPerson('Xaver'), await newPerson('Yara')];
  for (const person of [one, other]) await befriend(account, person);
  const { media_id } = await uploadSample(server, other, 'voices/breath.m4a');
  const post = { caption: 'Hear this', topic: '', duration_s: 9, audio_ref: media_id };
  const { id } = await other.call('/posts/create', post);
  await page.reload();
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();

  await press('Share');
  for (const name of ['Xaver', 'Yara']) await page.getByRole('checkbox', { name }).click();
  await page.getByPlaceholder('Write something…').fill('Listen!');
  await press('Send');
  for (const person of [one, other]) {
    const received = async () =>
      (await person.call('/dm/open', { username: account.user.username, peek: true })).messages
        .filter(({ post_id }) => post_id === id)
        .map(({ text }) => text);
    await expect.poll(received).toEqual(['Listen!']);
  }

  await press('Share');
  await press('More');
  await page.getByRole('link', { name: 'E-mail' }).click();
  const shares = async () => (await other.call('/posts/analytics', { post_id: id })).reach;
  await expect.poll(shares).toMatchObject({ shares_dm: 2, shares_external: 1 });

  await press('Add to story');
  await press('Your story');
  const told = async () =>
    (await one.call('/stories/of_user', { username: account.user.username })).group?.items.length;
  await expect.poll(told, { timeout: 15_000 }).toBe(1);

  await other.call('/account/privacy', { private: true });
  await page.reload();
  await press('Share');
  await press('Add to story');
  await expect(page.getByText("Posts of private accounts can't be added to a story")).toBeInViewport();
  await expect(page.getByRole('button', { name: 'Your story', exact: true })).toHaveCount(0);
});

test('a Moment that was opened from a profile goes into the own story at once', async ({
  friends,
  server,
}) => {
  const [{ page }, { account: ben }] = await friends('Wanda', 'Xaver');
  const { media_id } = await uploadSample(server, ben, 'pictures/mango.jpg');
  const photo = { media_kind: 'image' as const, media_ref: media_id, duration_s: 0 };
  await ben.call('/visual/create', { ...photo, caption: 'Breakfast', tags: [], edit: null });
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().click();
  await page.getByRole('tab', { name: 'Moments' }).press('Enter');
  await press('xaver');
  await expect(page.getByRole('button', { name: 'More about Xaver' })).toBeInViewport();
  await page.getByRole('tab', { name: 'Moments' }).first().click();
  await press(/^Photo: Breakfast/);
  await press(/^Share/);
  await press('Add to story');
  await press('Your story');
  const told = async () => (await ben.call('/stories/of_user', { username: 'wanda' })).group?.items.length;
  await expect.poll(told).toBe(1);
});

test('on the lowest phone a face and its name are seen where a Moment is shared', async ({
  friends,
  server,
}) => {
  const [{ page }, { account: ben }] = await friends('Wanda', 'Xaver');
  await page.setViewportSize({ width: 320, height: 568 });
  const { media_id } = await uploadSample(server, ben, 'pictures/mango.jpg');
  const photo = { media_kind: 'image' as const, media_ref: media_id, duration_s: 0 };
  await ben.call('/visual/create', { ...photo, caption: 'Breakfast', tags: [], edit: null });
  await page.getByRole('tab', { name: 'Moments' }).press('Enter');
  await page
    .getByRole('button', { name: /^Share/ })
    .last()
    .press('Enter');
  const sheet = page.getByRole('dialog', { name: 'Share' });
  await atRest(sheet.getByPlaceholder('Write something…'));
  for (const words of ['Xaver', 'Add to story', 'More'])
    await expect(sheet.getByText(words, { exact: true })).toBeInViewport({ ratio: 1 });
});

test('a voice and a Moment that are taken back leave the page that a chat has opened', async ({
  newPerson,
  signedIn,
  server,
}) => {
  const reader = await signedIn('Wanda');
  const author = await newPerson('Xaver');
  await befriend(reader.account, author);
  const { media_id } = await uploadSample(server, author, 'pictures/mango.jpg');
  const media = { media_kind: 'image' as const, media_ref: media_id, duration_s: 0 };
  const moment = await author.call('/visual/create', {
    ...media,
    caption: 'Breakfast',
    tags: [],
    edit: null,
  });
  const voice = await author.call('/posts/create', {
    caption: 'Low tide',
    topic: '',
    duration_s: 0,
    audio_ref: null,
  });
  await openChat(reader, author);
  for (const [kind, path, post, title] of [
    ['post', '/posts/delete', voice, 'Voice post'],
    ['moment', '/visual/delete', moment, 'Moment'],
  ] as const) {
    await author.call('/dm/send', { ...message(reader.account, ''), kind, post_id: post.id });
    await reader.page.getByRole('button', { name: `${title} of xaver` }).press('Enter');
    const like = reader.page.getByRole('button', { name: /^Like(, \d+)?$/ });
    await expect(like.last()).toBeInViewport();
    await author.call(path, { post_id: post.id });
    await expect(like).toHaveCount(0);
    await reader.page.keyboard.press('Escape');
  }
});

test('a sensitive voice is covered also when a chat opens it', async ({ friends }) => {
  const [reader, author] = await friends('Wanda', 'Xaver');
  const { page } = reader;
  const { id: post_id } = await author.account.call('/posts/create', {
    caption: 'Low tide',
    topic: '',
    duration_s: 0,
    audio_ref: null,
  });
  await page.route('**/posts/get', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, json: { ...(await response.json()), blurred: true } });
  });
  await openChat(reader, author.account);
  await author.account.call('/dm/send', { ...message(reader.account, ''), kind: 'post', post_id });
  await page.getByRole('button', { name: 'Voice post of xaver' }).press('Enter');
  await page.getByText('Tap to view').click();
  await expect(page.getByRole('button', { name: /^Like(, \d+)?$/ }).last()).toBeInViewport();
});
