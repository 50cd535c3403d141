import { expect, test as base, type Browser, type BrowserContext, type Page } from '@playwright/test';
import { join } from 'node:path';
import type { SessionReply } from '#/contract/auth';
import { createSampleWorld } from '../../server/demo/world';
import { deleteAccount } from '../../server/people/standing';
import { startServer, type TestServer } from '../server';
import { callsOf, message, type Calls } from './calls';
import { setSpeed, type Speed } from './network';

/** Somebody with an account. `call` does what they do on a phone that the test doesn't show. */
export type Person = SessionReply & { call: Calls };

/** The phone of one person: a browser context of its own. */
export interface Phone {
  page: Page;
  context: BrowserContext;
}
export type SignedIn = Phone & { account: Person };

interface Opening {
  /** Another way to the server than its own address. */
  address?: string;
  /** Further accounts of this phone. */
  others?: Person[];
}

interface Fixtures {
  /** Who is on the server when a test begins: nobody, or the sample people with all that they published. */
  world: 'empty' | 'sample';
  server: TestServer;
  newPerson(name: string): Promise<Person>;
  /** Opens the app on a new phone, signed in with this account. */
  signIn(account: Person, more?: Opening): Promise<SignedIn>;
  /** Makes an account and hands over the phone it is signed in on. */
  signedIn(name: string): Promise<SignedIn>;
  /** Waits until this account's phone is told at once what happens: what came before shows without a banner. */
  isListening(account: Person): Promise<void>;
  /** Two people on their phones who follow each other and have a chat. */
  friends(one: string, other: string): Promise<[SignedIn, SignedIn]>;
  /** Takes a phone offline, into a slow network, or back. */
  connection(phone: SignedIn, speed: Speed): Promise<void>;
  /** A phone that nobody has signed in on, at the welcome page. */
  phone: Phone;
  /** Opens a page of the widget gallery. It shows everything in the light theme first, then in the dark one. */
  gallery(name: string): Promise<Page>;
}

interface Worker {
  /** One server for each kind of world, for all the tests of a worker. */
  serverWith(world: Fixtures['world']): Promise<TestServer>;
}

const WEB = join(__dirname, '..', '..', 'dist-gallery');

export const test = base.extend<Fixtures, Worker>({
  serverWith: [
    async ({}, use) => {
      const servers = new Map<string, Promise<TestServer>>();
      const start = async (world: Fixtures['world']) => {
        const server = await startServer({ web: WEB });
        if (world === 'sample') await createSampleWorld(server.app);
        return server;
      };
      await use((world) => {
        const server = servers.get(world) ?? start(world);
        servers.set(world, server);
        return server;
      });
      for (const server of servers.values()) await (await server).close();
    },
    { scope: 'worker' },
  ],
  world: ['empty', { option: true }],
  server: async ({ serverWith, world }, use) => {
    const server = await serverWith(world);
    const before = new Set(accountsOn(server));
    await use(server);
    // Names are free again for the next test.
    for (const id of accountsOn(server)) if (!before.has(id)) deleteAccount(server.app, id);
  },
  newPerson: async ({ server }, use) => {
    await use(async (name) => {
      const account = await server.newAccount(name);
      return { ...account, call: callsOf(server, account) };
    });
  },
  isListening: async ({ server }, use) => {
    const { events } = server.app;
    await use((account) => expect.poll(() => events.isListening(account.user.user_id)).toBe(true));
  },
  signIn: async ({ browser, server, isListening }, use) => {
    const phones: Phone[] = [];
    await use(async (account, { address = server.address, others = [] } = {}) => {
      const phone = await openPhone(browser, address, [account, ...others]);
      phones.push(phone);
      await expect(phone.page.getByTestId('intro')).toHaveCount(0);
      await isListening(account);
      return { ...phone, account };
    });
    for (const { context } of phones) await context.close();
  },
  signedIn: async ({ newPerson, signIn }, use) => {
    await use(async (name) => signIn(await newPerson(name)));
  },
  friends: async ({ newPerson, signIn }, use) => {
    await use(async (...names) => {
      const [one, other] = [await newPerson(names[0]), await newPerson(names[1])];
      await befriend(one, other);
      return Promise.all([signIn(one), signIn(other)]);
    });
  },
  connection: async ({ server }, use) => {
    await use(async ({ page, account }, speed) => {
      await setSpeed(page, speed);
      // Else a poll that is held already would still be answered.
      server.app.events.release(account.user.user_id);
    });
  },
  phone: async ({ browser, server }, use) => {
    const phone = await openPhone(browser, server.address);
    await use(phone);
    await phone.context.close();
  },
  gallery: async ({ page, server }, use) => {
    await use(async (name) => {
      await page.goto(`${server.address}/?gallery=${name}`);
      return page;
    });
  },
});

export { expect };

/** Both follow each other, and each has written to the other. */
export async function befriend(one: Person, other: Person): Promise<void> {
  for (const [from, to] of [
    [one, other],
    [other, one],
  ] as const) {
    await from.call('/follow', { username: to.user.username, on: true });
    await from.call('/dm/send', message(to, 'Hello'));
  }
}

async function openPhone(browser: Browser, address: string, accounts: Person[] = []): Promise<Phone> {
  const context = await browser.newContext();
  await context.addInitScript(takeSmallPictures);
  const page = await context.newPage();
  if (accounts[0]) {
    const { key } = await accounts[0].call('/media/key', {});
    await context.addInitScript(keepSessions, { sessions: accounts.map(sessionOf), key });
  }
  await page.goto(address);
  return { page, context };
}

const sessionOf = ({ token, user }: Person): SessionReply => ({ token, user });

/** Runs in the browser. Records with their token inside are what old installs kept: the app moves them into secure storage. */
function keepSessions({ sessions, key }: { sessions: SessionReply[]; key: string }): void {
  if (localStorage.getItem('morvex.session') || sessionStorage.getItem('seeded')) return;
  sessionStorage.setItem('seeded', 'yes');
  localStorage.setItem('morvex.session', JSON.stringify(sessions[0]));
  localStorage.setItem('morvex.accounts', JSON.stringify(sessions));
  localStorage.setItem('morvex.mediakey', key);
}

/** Runs in the browser. Compressing a call's pictures at full size leaves a busy machine no time to answer clicks. */
function takeSmallPictures(): void {
  const { mediaDevices } = navigator;
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  const small = { width: 320, height: 240 };
  mediaDevices.getUserMedia = ({ video, ...others } = {}) =>
    open({ ...others, video: video && { ...(video as MediaTrackConstraints), ...small } });
}

function accountsOn({ app }: TestServer): string[] {
  return app.db.all<{ id: string }>('SELECT id FROM accounts').map(({ id }) => id);
}
