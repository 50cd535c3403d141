import { connect, createServer, type AddressInfo, type Server, type Socket } from 'node:net';
import type { Page } from '@playwright/test';
import type { TestServer } from '../server';
import { callsOf } from './calls';
import { expect, test } from './fixtures';

const MESSAGE = {
  ...{ thread_id: null, kind: 'text' as const, meta: null, media_id: null, story_id: null, post_id: null },
  ...{ duration_s: 0, note_reply: false, reply_to: null },
} as const;
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('a like on one phone is told on the other at once, and opens from its banner once', async ({
  signedIn,
  server,
}) => {
  const author = await signedIn('Vera Voice');
  await callsOf(server, author.account)('/posts/create', {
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
  const panel = author.page.getByText('Notifications: not built yet');
  await expect(panel).toBeInViewport();
  await author.page.keyboard.press('Escape');
  await expect(panel).not.toBeInViewport();
  await expect(banner).toBeHidden();
});

test('a tapped banner leads past a menu that is up, and leaves the take of a recording', async ({
  signedIn,
  server,
}) => {
  const { page, account } = await signedIn('Rita Recorder');
  const other = await server.newAccount('Ole Other');
  const friend = callsOf(server, other);
  // Whoever was never written to could send one message only.
  await callsOf(server, account)('/dm/send', { ...MESSAGE, username: other.user.username, text: 'Hello' });
  const write = () => friend('/dm/send', { ...MESSAGE, username: account.user.username, text: 'Hi' });
  const banner = button(page, 'Ole Other Sent a message');
  const chat = page.getByText('This conversation: not built yet');

  await button(page, 'Create').first().click();
  await write();
  await banner.click();
  await expect(chat).toBeInViewport();
  await page.keyboard.press('Escape');
  await expect(chat).not.toBeInViewport();

  await button(page, 'Create').first().click();
  await page.getByRole('button', { name: 'Voice post' }).click();
  await button(page, 'Record').click();
  await expect(page.getByText('Tap to stop')).toBeVisible();
  // Shorter takes aren't kept.
  await page.waitForTimeout(1100);
  await write();
  await banner.click();
  await expect(chat).toBeInViewport();
  await page.keyboard.press('Escape');
  await expect(page.getByText('Your take')).toBeInViewport();
});

test('a banner opens at the first of two taps, and not when it was only dragged', async ({
  phone,
  server,
}) => {
  const { page } = phone;
  await page.goto(`${server.address}/?gallery=banners`);
  await button(page, 'A message').click();
  const banner = button(page, 'Arjun Mehta Sent a voice note').first();
  await banner.dblclick();
  await expect(page.getByText('Opened 1 times').first()).toBeVisible();

  await button(page, 'A message').click();
  await page.waitForTimeout(700);
  const place = (await banner.boundingBox())!;
  await page.mouse.move(place.x + 100, place.y + 30);
  await page.mouse.down();
  await page.mouse.move(place.x + 140, place.y + 35, { steps: 5 });
  expect((await banner.boundingBox())!.x).toBeCloseTo(place.x + 40, 0);
  await page.mouse.up();
  await expect.poll(async () => Math.round((await banner.boundingBox())!.x)).toBe(Math.round(place.x));
  await expect(page.getByText('Opened 1 times').first()).toBeVisible();
});

test('what happens while the server can’t be reached is told when it is back', async ({
  signedIn,
  server,
}) => {
  const line = await openLine(server);
  const { page, account } = await signedIn('Tove Tunnel');
  await page.goto(line.address);
  await expect(button(page, 'Notifications')).toBeVisible();
  const friend = callsOf(server, await server.newAccount('Finn Friend'));
  await page.waitForTimeout(500);

  let polls = 0;
  page.on('request', (request) => (polls += Number(request.url().includes('/poll?'))));
  await line.cut();
  await friend('/follow', { username: account.user.username, on: true });
  await page.waitForTimeout(5000);
  expect(polls).toBeLessThanOrEqual(4);
  await line.mend();
  await expect(button(page, 'Finn Friend started following you')).toBeVisible();
  await expect(button(page, 'Notifications, 1 new')).toBeVisible();
  await line.close();
});

test('a push for another account of the phone leads into that account', async ({ phone, server }) => {
  const [first, second] = [await server.newAccount('Ane First'), await server.newAccount('Bo Second')];
  const friend = callsOf(server, await server.newAccount('Cleo Caller'));
  const { page, context } = phone;
  await context.addInitScript(
    (accounts) => {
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
      if (sessionStorage.getItem('accounts')) return;
      sessionStorage.setItem('accounts', 'kept');
      localStorage.setItem('morvex.session', JSON.stringify(accounts[0]));
      localStorage.setItem('morvex.accounts', JSON.stringify(accounts));
    },
    [first, second],
  );
  const registered = page.waitForResponse(
    (reply) => reply.url().endsWith('/push/register') && !!reply.request().postData()?.includes(second.token),
  );
  await page.goto(server.address);
  await registered;
  await page.waitForTimeout(500);

  await friend('/dm/send', { ...MESSAGE, username: first.user.username, text: 'For the open one' });
  await expect(button(page, 'Cleo Caller Sent a message')).toBeVisible();
  await friend('/dm/send', { ...MESSAGE, username: second.user.username, text: 'For the other' });
  const shown = () =>
    page.evaluate(() => (window as unknown as { shown: { body: string }[] }).shown.map((it) => it.body));
  await expect.poll(shown).toEqual(['New message from cleocaller']);

  const entered = page.waitForRequest((request) =>
    request.url().includes(`/poll?user_id=${second.user.user_id}&`),
  );
  await page.evaluate(() => (window as unknown as { shown: { onclick: () => void }[] }).shown[0]?.onclick());
  await entered;
  await expect(page.getByText('This conversation: not built yet')).toBeInViewport();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('tab', { name: 'Messages, 1 unread' })).toBeVisible();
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
