import { connect, createServer, type AddressInfo, type Server, type Socket } from 'node:net';
import type { Page } from '@playwright/test';
import type { TestServer } from '../server';
import { message } from './calls';
import { befriend, expect, test } from './fixtures';
import { chatOn, notificationsOn, openChat, ring } from './screens';
import { atRest } from './touch';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('a like on one phone is told on the other at once, and opens from its banner once', async ({
  signedIn,
}) => {
  const author = await signedIn('Vera Voice');
  await author.account.call('/posts/create', {
    caption: 'Morning fog',
    topic: '',
    duration_s: 0,
    audio_ref: null,
  });
  const { page: reader } = await signedIn('Lars Listener');
  await reader.getByText('Morning fog').waitFor();

  await button(reader, 'Like').first().click();
  const banner = button(author.page, 'Lars Listener liked your voice post');
  await expect(banner).toBeVisible();
  await expect(button(author.page, 'Notifications, 1 new')).toBeVisible();
  await banner.dblclick();
  const post = author.page.getByRole('heading', { name: 'Voice post' });
  await expect(post).toBeInViewport();
  await author.page.keyboard.press('Escape');
  const panel = notificationsOn(author.page);
  await expect(panel).toBeInViewport();
  await author.page.keyboard.press('Escape');
  await expect(panel).not.toBeInViewport();
  await expect(banner).toBeHidden();
});

test('a tapped banner leads past a menu that is up, and leaves the take of a recording', async ({
  signedIn,
  newPerson,
}) => {
  const phone = await signedIn('Rita Recorder');
  const friend = await newPerson('Ole Other');
  // Whoever was never written to could send one message only.
  await phone.account.call('/dm/send', message(friend, 'Hello'));
  const { page } = phone;

  await button(page, 'Create').first().click();
  const chat = await openChat(phone, friend);
  await page.keyboard.press('Escape');
  await expect(chat).not.toBeInViewport();

  await button(page, 'Create').first().click();
  await page.getByRole('button', { name: 'Voice post' }).click();
  await button(page, 'Record').click();
  await expect(page.getByText('Tap to stop')).toBeVisible();
  // Shorter takes aren't kept.
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await openChat(phone, friend);
  await page.keyboard.press('Escape');
  await expect(page.getByText('Your take')).toBeInViewport();
});

test('a banner opens at the first of two taps, and not when it was only dragged', async ({ gallery }) => {
  const page = await gallery('banners');
  await button(page, 'A message').click();
  const banner = button(page, 'Arjun Mehta Sent a voice note').first();
  await banner.dblclick();
  await expect(page.getByText('Opened 1 times').first()).toBeVisible();

  await button(page, 'A message').click();
  await atRest(banner);
  const place = (await banner.boundingBox())!;
  await page.mouse.move(place.x + 100, place.y + 30);
  await page.mouse.down();
  await page.mouse.move(place.x + 140, place.y + 35, { steps: 5 });
  expect((await banner.boundingBox())!.x).toBeCloseTo(place.x + 40, 0);
  await page.mouse.up();
  await expect.poll(async () => Math.round((await banner.boundingBox())!.x)).toBe(Math.round(place.x));
  await expect(page.getByText('Opened 1 times').first()).toBeVisible();
});

test('letters that reach above or below their line are shown whole', async ({ gallery }) => {
  const page = await gallery('banners');
  await button(page, 'A name from right to left').click();
  // Only too long a name is cut, at its end.
  await expect(page.getByText('ليلى منصور').first()).toHaveCSS('overflow', 'clip visible');
});

test('what happens while the server can’t be reached is told when it is back', async ({
  newPerson,
  signIn,
  server,
}) => {
  const line = await openLine(server);
  const { page, account } = await signIn(await newPerson('Tove Tunnel'), line);
  const friend = await newPerson('Finn Friend');

  let polls = 0;
  page.on('request', (request) => (polls += Number(request.url().includes('/poll?'))));
  await line.cut();
  await friend.call('/follow', { username: account.user.username, on: true });
  await page.waitForTimeout(5000);
  expect(polls).toBeLessThanOrEqual(4);
  await line.mend();
  await expect(button(page, 'Finn Friend started following you')).toBeVisible();
  await expect(button(page, 'Notifications, 1 new')).toBeVisible();
  await line.close();
});

test('what is read in one tab counts no more in another', async ({ signIn, newPerson, server }) => {
  const [ada, ben] = [await newPerson('Ada'), await newPerson('Ben')];
  await befriend(ben, ada);
  const { page, context } = await signIn(ada);
  const tab = await context.newPage();
  const listens = tab.waitForRequest(/after=\d/);
  await tab.goto(server.address);
  await expect(button(tab, 'Notifications, 1 new')).toBeVisible();
  await expect(tab.getByRole('tab', { name: 'Messages, 1 unread' })).toBeVisible();
  await listens;
  // Of two tabs the one behind stands still: what moves there never rests.
  await page.bringToFront();
  await button(page, 'Notifications, 1 new').click();
  // A poll without news is held for longer: only an event can be this quick.
  const atOnce = { timeout: 15_000 };
  await expect(button(tab, 'Notifications')).toBeVisible(atOnce);
  await openChat({ page, context, account: ada }, ben);
  await expect(tab.getByRole('tab', { name: 'Messages', exact: true })).toBeVisible(atOnce);
});

test('a recording ends when a call is answered in another tab', async ({ signIn, newPerson, server }) => {
  const [ada, ben] = [await newPerson('Ada'), await newPerson('Ben')];
  await befriend(ada, ben);
  const phone = await signIn(ada);
  await openChat(phone, ben);
  await button(phone.page, 'Record a voice message').click();
  await expect(button(phone.page, 'Stop and listen')).toBeVisible();
  const tab = await phone.context.newPage();
  const listens = tab.waitForRequest(/after=\d/);
  await tab.goto(server.address);
  await listens;
  await ring({ ...phone, page: tab }, ben);
  await button(tab, 'Accept').press('Enter');
  await expect(button(phone.page, 'Listen')).toBeVisible();
});

test('a message to a phone that is offline is told once it is back', async ({ friends, connection }) => {
  const [ada, ben] = await friends('Ada', 'Ben');
  const banner = button(ada.page, 'Ben Sent a message');
  await connection(ada, 'offline');
  await ben.account.call('/dm/send', message(ada.account, 'Hi'));
  await expect(banner).toHaveCount(0);
  await connection(ada, 'slow');
  await expect(banner).toBeVisible();
});

test('a list that could not be loaded comes by itself after a short gap', async ({
  signedIn,
  connection,
}) => {
  const ada = await signedIn('Ada');
  const { page } = ada;
  await connection(ada, 'offline');
  await page.getByRole('tab', { name: 'Moments' }).press('Enter');
  await expect(page.getByText("The Moments couldn't be loaded.")).toBeVisible();
  await connection(ada, 'fast');
  // A poll without news is held for longer.
  await expect(page.getByText('No posts yet.')).toBeVisible({ timeout: 15_000 });
});

/** Runs in the browser. */
function showNotifications(): void {
  // The system's notifications, where the test can see and tap them.
  const shown: { body: string; onclick?: () => void }[] = [];
  class Shown {
    static permission = 'granted';
    onclick?: () => void;
    body: string;
    constructor(_: string, { body }: { body: string }) {
      this.body = body;
      shown.push(this);
    }
    close() {}
  }
  Object.assign(window, { Notification: Shown, shown });
}

test('a hidden tab leaves pushes to the one in front', async ({ signIn, newPerson, server }) => {
  const [ada, ben] = [await newPerson('Ada'), await newPerson('Ben')];
  // Strangers may write only a few messages.
  await befriend(ada, ben);
  const { page, context } = await signIn(ada);
  await context.addInitScript(showNotifications);
  const registers = (tab: Page) => tab.waitForResponse(/push.register$/);
  await Promise.all([registers(page), page.reload()]);
  await page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden' });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  const front = await context.newPage();
  const asks = front.waitForRequest(/dev.push/);
  await Promise.all([registers(front), asks, front.goto(server.address)]);
  const pushed = front.waitForResponse(
    async (reply) => /dev.push/.test(reply.url()) && /ben/.test(await reply.text()),
  );
  let isHeard = false;
  void pushed.then(() => (isHeard = true));
  // The server may not know yet that the first tab has stopped asking.
  await expect(async () => {
    await ben.call('/dm/send', message(ada, 'Hi'));
    await expect.poll(() => isHeard, { timeout: 1000 }).toBe(true);
  }).toPass();
  const shown = (tab: Page) => tab.evaluate(() => (window as unknown as { shown: object[] }).shown.length);
  expect([await shown(page), await shown(front)]).toEqual([0, 0]);
});

test('a push for another account of the phone leads into that account', async ({
  newPerson,
  signIn,
  isListening,
}) => {
  const [first, second] = [await newPerson('Ane First'), await newPerson('Bo Second')];
  const friend = await newPerson('Cleo Caller');
  const { page } = await signIn(first, { others: [second] });
  await page.addInitScript(showNotifications);
  const registered = page.waitForResponse(
    (reply) => reply.url().endsWith('/push/register') && !!reply.request().postData()?.includes(second.token),
  );
  await page.reload();
  await registered;
  await isListening(first);

  await friend.call('/dm/send', message(first, 'For the open one'));
  await expect(button(page, 'Cleo Caller Sent a message')).toBeVisible();
  await friend.call('/dm/send', message(second, 'For the other'));
  const shown = () =>
    page.evaluate(() => (window as unknown as { shown: { body: string }[] }).shown.map((it) => it.body));
  await expect.poll(shown).toEqual(['New message from cleocaller']);

  const entered = page.waitForRequest((request) =>
    request.url().includes(`/poll?user_id=${second.user.user_id}&`),
  );
  await page.evaluate(() => (window as unknown as { shown: { onclick: () => void }[] }).shown[0]?.onclick());
  await entered;
  await expect(chatOn(page)).toBeInViewport();
  await page.keyboard.press('Escape');
  // The open chat read it.
  await expect(page.getByRole('tab', { name: 'Messages', exact: true })).toBeVisible();
});

/** A way to the server that can be cut. */
async function openLine({ address }: TestServer) {
  const { port } = new URL(address);
  const sockets = new Set<Socket>();
  const keep = (socket: Socket) => {
    sockets.add(socket);
    socket.on('error', () => socket.destroy()).on('close', () => sockets.delete(socket));
  };
  const line: Server = createServer((phone) => {
    const server = connect(Number(port), '127.0.0.1');
    [phone, server].forEach(keep);
    phone.pipe(server).pipe(phone);
  });
  const listen = (at: number) => new Promise<void>((ready) => line.listen(at, '127.0.0.1', ready));
  await listen(0);
  const own = (line.address() as AddressInfo).port;
  const cut = () =>
    new Promise<void>((done) => {
      line.close(() => done());
      sockets.forEach((socket) => socket.destroy());
    });
  return { address: `http://127.0.0.1:${own}`, cut, mend: () => listen(own), close: cut };
}
