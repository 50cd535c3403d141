import { test as base, type Browser, type BrowserContext, type Page } from '@playwright/test';
import { join } from 'node:path';
import type { SessionReply } from '#/contract/auth';
import { startServer, type TestServer } from '../server';

/** The phone of one person: a browser context of its own, signed in when an account is given. */
export interface Phone {
  page: Page;
  context: BrowserContext;
}

interface Fixtures {
  /** A phone that nobody has signed in on, at the welcome page. */
  phone: Phone;
  /** Makes an account and hands over the phone it is signed in on. */
  signedIn(name: string): Promise<Phone & { account: SessionReply }>;
}

const WEB = join(__dirname, '..', '..', 'dist-gallery');

export const test = base.extend<Fixtures, { server: TestServer }>({
  server: [
    async ({}, use) => {
      const server = await startServer({ web: WEB });
      await use(server);
      await server.close();
    },
    { scope: 'worker' },
  ],
  phone: async ({ browser, server }, use) => {
    const phone = await openPhone(browser, server);
    await use(phone);
    await phone.context.close();
  },
  signedIn: async ({ browser, server }, use) => {
    const phones: Phone[] = [];
    await use(async (name) => {
      const account = await server.newAccount(name);
      const phone = await openPhone(browser, server, account);
      phones.push(phone);
      return { ...phone, account };
    });
    for (const { context } of phones) await context.close();
  },
});

export { expect } from '@playwright/test';

async function openPhone(browser: Browser, server: TestServer, account?: SessionReply): Promise<Phone> {
  const context = await browser.newContext();
  const page = await context.newPage();
  if (account) {
    // Records with their token inside are what old installs kept: the app moves it into secure storage.
    await context.addInitScript((session) => {
      if (localStorage.getItem('morvex.session') || sessionStorage.getItem('seeded')) return;
      sessionStorage.setItem('seeded', 'yes');
      localStorage.setItem('morvex.session', JSON.stringify(session));
      localStorage.setItem('morvex.accounts', JSON.stringify([session]));
    }, account);
  }
  // With the first key of its media addresses the app is built anew: a test begins after that.
  const hasKey = account && page.waitForResponse((reply) => reply.url().endsWith('/media/key'));
  await page.goto(server.address);
  await hasKey;
  if (account) await page.waitForTimeout(100);
  return { page, context };
}
