import type { Page } from '@playwright/test';
import type { Signal } from '#/contract/calls';
import { leadCalls } from './callRoad';
import { hears, sees, watchWebcams, watchDevices } from './callMedia';
import { message } from './calls';
import { askForDevices, refuseDevices } from './devices';
import { befriend, expect, test, type SignedIn } from './fixtures';
import { callOn, chatOn, openChat, openTab, ring, uncovered } from './screens';
import { atRest, doubleTap, middleOf, pressLate } from './touch';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const clock = (page: Page) => page.getByText(/^00:\d\d$/);

async function call(caller: SignedIn, callee: SignedIn, kind: 'Voice call' | 'Video call'): Promise<void> {
  await openChat(caller, callee.account);
  await button(caller.page, kind).click();
  await button(callee.page, 'Accept').press('Enter');
  await expect(callee.page.getByRole('heading', { name: caller.account.user.name })).toBeFocused();
  for (const { page } of [caller, callee]) await expect(clock(page)).toBeVisible();
}

test('two people talk, turn their cameras on at once, and all is off afterwards', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const devices = await Promise.all([watchDevices(ada.page), watchDevices(ben.page)]);
  // The first offer and the first answer get lost on their way.
  for (const { page } of [ada, ben]) {
    let isLost = false;
    await page.route('**/signal', (route) => {
      const { kind } = route.request().postDataJSON() as Signal;
      if (kind === 'ice' || isLost) return route.continue();
      isLost = true;
      return route.fulfill({ json: {} });
    });
  }
  await call(ada, ben, 'Voice call');
  await Promise.all([hears(ada.page), hears(ben.page)]);

  await button(ada.page, 'Mute').click();
  await expect(ben.page.getByText('Ada muted')).toBeVisible();
  await hears(ben.page, 0);
  await button(ada.page, 'Unmute').click();
  await hears(ben.page);

  await Promise.all([ada, ben].map(({ page }) => button(page, 'Turn on the camera').click()));
  await Promise.all([sees(ada.page), sees(ben.page)]);
  await expect(ada.page.getByRole('dialog', { name: 'Ben' })).toBeVisible();

  await button(ben.page, 'End').click();
  await expect(button(ada.page, 'End')).toBeHidden();
  for (const on of devices) await expect.poll(on).toBe(0);
  await expect(ada.page.getByText('Voice call', { exact: true }).last()).toBeVisible();
});

test('a double tap on "Accept" answers, and turns no camera on', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await openChat(ada, ben.account);
  await button(ada.page, 'Voice call').click();
  await doubleTap(ben.page, await atRest(button(ben.page, 'Accept')), 300);
  await hears(ben.page);
  await expect(button(ben.page, 'Turn on the camera')).toBeVisible();
});

test('a tap on a tab as somebody calls answers nobody', async ({ friends }) => {
  const [ada, { page }] = await friends('Ada', 'Ben');
  // "Accept" comes up there.
  const tab = await middleOf(page.getByRole('tab', { name: 'Moments' }));
  const pressed = pressLate(page, tab, 'Accept', true, 500);
  await ada.account.call('/call/invite', { to_username: 'ben', video: false });
  await pressed;
  await expect(callOn(page)).toBeVisible();
});

test('"End" turns no camera on when the other answers just then', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await openChat(ada, ben.account);
  await button(ada.page, 'Voice call').click();
  const { x, y } = await atRest(button(ada.page, 'End'));
  const pressed = pressLate(ada.page, { x: x - 20, y }, 'Turn on the camera', true, 100);
  await button(ben.page, 'Accept').press('Enter');
  await pressed;
  await expect(clock(ada.page)).toBeVisible();
  await expect(button(ada.page, 'Turn on the camera')).toBeVisible({ timeout: 1_000 });
});

test('"End" records nothing in the chat beneath when the other hangs up just then', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await call(ada, ben, 'Voice call');
  const { x, y } = await atRest(button(ada.page, 'End'));
  const pressed = pressLate(ada.page, { x, y: y + 25 }, 'End', false, 100);
  await button(ben.page, 'End').click();
  await pressed;
  await expect(ada.page.getByText('Voice call', { exact: true }).last()).toBeVisible();
  await expect(ada.page.getByRole('textbox', { name: 'Message' })).toBeVisible({ timeout: 1_000 });
});

test('whoever loads the app anew while it rings can still answer', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await openChat(ada, ben.account);
  await button(ada.page, 'Voice call').click();
  await expect(button(ben.page, 'Accept')).toBeVisible();
  await ben.page.reload();
  await button(ben.page, 'Accept').click();
  await Promise.all([hears(ada.page), hears(ben.page)]);
});

test('a webcam that is unplugged in a call is off for both until it is turned on again, and another microphone takes over', async ({
  friends,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const unplug = await watchWebcams(ada.page);
  await call(ada, ben, 'Video call');
  await sees(ben.page);
  await button(ada.page, 'Mute').click();
  await unplug();
  await expect(ben.page.getByText('Ada’s camera off')).toBeVisible();
  await hears(ben.page, 0);
  await button(ada.page, 'Unmute').click();
  await hears(ben.page);
  await button(ada.page, 'Turn on the camera').click();
  await sees(ben.page);
});

test('held sideways, an incoming call says who calls, and a chat’s themes can be chosen', async ({
  friends,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const { page } = ada;
  await openChat(ada, ben.account);
  await page.getByRole('button', { name: /^Ben/ }).first().click();
  await button(page, 'More about Ben').click();
  await button(page, 'Theme & font').click();
  await page.setViewportSize({ width: 844, height: 390 });
  await expect(page.getByRole('radio', { name: 'Default' }).first()).toBeInViewport({ ratio: 0.7 });
  await ring(ada, ben.account);
  await expect(page.getByRole('heading', { name: 'Ben' })).toBeInViewport({ ratio: 1 });
});

test('a message whose banner is tapped in a call is there after it, and its reader is told so', async ({
  friends,
  newPerson,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const cleo = await newPerson('Cleo');
  await befriend(ada.account, cleo);
  await call(ada, ben, 'Voice call');
  await cleo.call('/dm/send', message(ada.account, 'Tea later?'));
  await button(ada.page, 'Cleo Sent a message').click();
  await expect(ada.page.getByText("You'll see it after the call")).toBeVisible();
  await expect(clock(ada.page)).toBeVisible();
  await button(ada.page, 'End').click();
  await expect(ada.page.getByText('Tea later?').last()).toBeInViewport();
});

test('a tapped notification opens its post after the call, not over it', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const { page } = ada;
  const post = { caption: 'Rain', topic: '', duration_s: 0, audio_ref: null };
  const { id: post_id } = await ada.account.call('/posts/create', post);
  const room = await ring(ada, ben.account);
  const comment = { post_id, text: 'So calm', parent_id: null, audio_ref: null, duration_s: 0 };
  await ben.account.call('/posts/comment', comment);
  await button(page, 'Ben commented on your voice post').click();
  await button(page, 'Accept').click();
  await expect(button(page, 'End')).toBeVisible();
  await ben.account.call('/call/hangup', { room, reason: 'hangup' });
  await expect(page.getByText('So calm').last()).toBeInViewport();
});

test('a call from an open chat reaches whoever has taken another name meanwhile', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  await openChat(ada, ben.account);
  await ben.account.call('/auth/username/change', { username: `${ben.account.user.username}_b` });
  await button(ada.page, 'Voice call').click();
  await expect(button(ben.page, 'Accept')).toBeVisible();
});

test('who refuses the microphone learns why they can’t call, and rings nobody', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const invitations: string[] = [];
  ada.page.on(
    'request',
    (request) => request.url().endsWith('/call/invite') && invitations.push(request.url()),
  );
  await openChat(ada, ben.account);
  await refuseDevices(ada.page);
  await button(ada.page, 'Voice call').click();
  await expect(ada.page.getByText(/permission is off/)).toBeVisible();
  expect(invitations).toEqual([]);
});

test('whoever leaves a chat while the browser asks for the microphone rings nobody there', async ({
  friends,
}) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const { page } = ada;
  await ada.account.call('/groups/create', { name: 'Hikers', user_ids: [ben.account.user.user_id] });
  const rung: string[] = [];
  page.on('request', (request) => {
    if (/call\/(invite|start)$/.test(request.url())) rung.push(request.url());
  });
  await openTab(page, 'Messages');
  for (const name of ['Hikers', 'Ben']) {
    const allow = await askForDevices(page);
    await page.getByRole('button', { name: /·/ }).filter({ hasText: name }).click();
    await button(page, 'Voice call').click();
    await button(page, 'Back').click();
    await expect(chatOn(page)).toBeHidden();
    await allow();
    await page.waitForTimeout(1_000);
  }
  expect(rung).toEqual([]);
});

test('a group talks by video: people come together, are muted and removed, and answer others', async ({
  newPerson,
  signIn,
}) => {
  test.setTimeout(240_000);
  const [ada, ben, cleo] = [await newPerson('Ada'), await newPerson('Ben'), await newPerson('Cleo')];
  for (const other of [ben, cleo]) await befriend(ada, other);
  const user_ids = [ben, cleo].map(({ user }) => user.user_id);
  await ada.call('/groups/create', { name: 'Hikers', user_ids });
  const [adas, bens, cleos] = await Promise.all([ada, ben, cleo].map((account) => signIn(account)));
  const pages = [adas!, bens!, cleos!].map(({ page }) => page);
  const [first, second, third] = pages as [Page, Page, Page];

  await first.getByRole('tab', { name: /^Messages/ }).press('Enter');
  await first.getByRole('button', { name: /·/ }).filter({ hasText: 'Hikers' }).click();
  await button(first, 'Video call').click();
  await expect(second.getByText('Ada is calling the group')).toBeVisible();
  // Cleo comes while Ben is in the call already and hasn't learned it yet.
  let isIn = () => {};
  const cleoOffers = third.waitForRequest(/groups\/call\/signal/);
  const benIsIn = new Promise<void>((resolve) => (isIn = resolve));
  await second.route('**/groups/call/join', async (route) => {
    const response = await route.fetch();
    isIn();
    await cleoOffers;
    await route.fulfill({ response });
  });
  await button(second, 'Join').click();
  await benIsIn;
  await button(third, 'Join').click();
  await expect(button(second, 'Cleo')).toBeVisible();
  await Promise.all(pages.map((page) => sees(page, 2)));
  await Promise.all(pages.map((page) => hears(page, 2)));
  // Who turns the camera off has a face for the others.
  await button(third, 'Camera').click();
  await expect(first.locator('video')).toHaveCount(2);
  await button(third, 'Turn on the camera').click();
  await sees(first, 2);

  // Ben answers another call: the group hears and sees nothing of him meanwhile.
  await button(third, 'Mute').click();
  const { room } = await cleo.call('/call/invite', { to_username: ben.user.username, video: false });
  await button(second, 'Accept').click();
  await hears(first, 0);
  await expect(first.locator('video')).toHaveCount(2);
  await cleo.call('/call/hangup', { room, reason: 'hangup' });
  await hears(first);
  await sees(first, 2);

  await button(first, 'Manage Ben').click();
  await button(first, 'Mute for the whole call').click();
  await expect(button(second, 'Muted by admin')).toBeDisabled();
  await expect(button(third, 'Ben · muted')).toBeVisible();
  await hears(first, 0);
  // Ben is shown again when removing him has failed.
  const refusal = { status: 500, json: { error: 'Not just now' } };
  await first.route('**/groups/call/kick', (route) => route.fulfill(refusal), { times: 1 });
  await button(first, 'Manage Ben').click();
  await button(first, 'Remove from the call').click();
  const toast = first.getByText('Not just now');
  const wordsEnd = await toast.evaluate((it) => it.getBoundingClientRect().bottom);
  expect(wordsEnd).toBeLessThan((await button(first, 'Leave').boundingBox())!.y);
  await button(first, 'Manage Ben').click();
  await button(first, 'Remove from the call').click();
  await expect(second.getByText('Removed from the call')).toBeVisible();
  await expect(third.getByText(/^2 in the call/)).toBeVisible();
  await button(first, 'Cleo').click();

  await button(first, 'Leave').click();
  await expect(third.getByText(/^1 in the call/)).toBeVisible();
});

test('a call outlasts a gap of ten seconds, and a longer one ends it', async ({ friends, connection }) => {
  test.setTimeout(150_000);
  const [ada, ben] = await friends('Ada', 'Ben');
  const road = await leadCalls([ada.page, ben.page]);
  await call(ada, ben, 'Voice call');
  await hears(ben.page);

  road.cut(true);
  await connection(ada, 'offline');
  await button(ada.page, 'Turn on the camera').click();
  // The gap itself is what is tested.
  await ada.page.waitForTimeout(10_000);
  await hears(ben.page, 0);
  road.cut(false);
  await connection(ada, 'fast');
  await Promise.all([hears(ada.page), hears(ben.page)]);
  await sees(ben.page);
  await expect(clock(ben.page)).toBeVisible();

  road.cut(true);
  for (const { page } of [ada, ben]) {
    await expect(page.getByText('Connection lost')).toBeVisible({ timeout: 60_000 });
  }
  await button(ada.page, 'End').click();
  await expect(button(ben.page, 'End')).toBeHidden();
  road.close();
});

test('however a call ends, it ends for both, and no microphone stays on', async ({ friends }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const devices = await Promise.all([watchDevices(ada.page), watchDevices(ben.page)]);
  const allOver = async () => {
    for (const { page } of [ada, ben]) {
      for (const name of ['End', 'Accept']) await expect(button(page, name)).toBeHidden();
    }
    for (const on of devices) await expect.poll(on).toBe(0);
    await uncovered(ada.page);
  };
  await openChat(ada, ben.account);

  await button(ada.page, 'Voice call').click();
  await expect(callOn(ben.page)).toBeVisible();
  await button(ada.page, 'End').click();
  // Called again at once, a phone that is free rings.
  await button(ada.page, 'Video call').click();
  await expect(ben.page.getByText('Incoming video call')).toBeVisible();
  await button(ben.page, 'Decline').click();
  await allOver();
  for (const kind of ['voice', 'video']) {
    await expect(ada.page.getByText(`Missed ${kind} call`, { exact: true }).last()).toBeVisible();
  }

  // While the cameras are still being opened.
  await button(ada.page, 'Video call').click();
  await button(ben.page, 'Accept').click();
  await button(ben.page, 'End').click();
  await allOver();

  await button(ada.page, 'Voice call').click();
  await button(ben.page, 'Accept').click();
  await expect(clock(ada.page)).toBeVisible();
  await ben.page.reload();
  await expect(button(ada.page, 'End')).toBeHidden();
  await expect.poll(devices[0]!).toBe(0);
});
