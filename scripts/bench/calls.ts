// Calls between browsers on this machine: how soon people hear each other, and what memory a running call takes.
import type { Browser, Page } from '@playwright/test';
import { join } from 'node:path';
import { callsOf, message } from '../../tests/app/calls';
import { heardVoices } from '../../tests/app/callMedia';
import { startServer, type TestServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';
import { AUTOPLAY, openBrowser, signedInPhone } from '../phone';

const CALLS = sized(8, 1);
const MEMBERS = sized(6, 3);
const TALK_MS = sized(120_000, 2_000);
const NAMES = ['Ada', 'Ben', 'Cleo', 'Dora', 'Emil', 'Fay'];

async function main() {
  const server = await startServer({ web: join(__dirname, '..', '..', 'dist') });
  const browser = await openBrowser(
    '--use-fake-device-for-media-stream',
    '--use-fake-ui-for-media-stream',
    AUTOPLAY,
  );
  const phones = await openPhones(server, browser);
  // The phones come in the order of NAMES, so the callee is Ben, whose chat the caller opens next.
  const [caller, callee] = phones as [Page, Page];
  await openChat(caller, 'Ben');

  const answers: number[] = [];
  for (let time = 0; time < CALLS; time += 1) {
    await button(caller, 'Voice call').click();
    answers.push(await answer(callee));
    // The last call is left running, because the memory is measured on it. The earlier ones are
    // ended by the callee, so that the caller's button is there again for the next round.
    if (time < CALLS - 1) await button(callee, 'End').click();
    await callee.waitForTimeout(500);
  }
  print('from the answer to the connection, median', percentile(answers, 0.5), 'ms');
  // The other voice must be heard before the first reading, so that setting up the call does not
  // count as growth.
  await talk(caller, 1);
  const before = await memory(caller);
  await caller.waitForTimeout(TALK_MS);
  print(`memory that ${TALK_MS / 1000} s of a call take`, (await memory(caller)) - before, 'KB');
  await button(caller, 'End').click();

  await button(caller, 'Back').click();
  await openChat(caller, 'Hikers');
  await button(caller, 'Voice call').click();
  // The clock starts once the caller's own click is done. It covers the clicks on Join and runs
  // until the slowest phone hears the others.
  const start = performance.now();
  await Promise.all(phones.slice(1).map((phone) => button(phone, 'Join').click()));
  await Promise.all(phones.map((phone) => talk(phone, MEMBERS - 1)));
  print(`until each of ${MEMBERS} hears all others`, performance.now() - start, 'ms');
  await browser.close();
  await server.close();
}

/** Friends of the first, who have a group. */
async function openPhones(server: TestServer, browser: Browser): Promise<Page[]> {
  const accounts = [];
  // Accounts are made one after another, which keeps their order the same as that of the names.
  for (const name of NAMES.slice(0, MEMBERS)) accounts.push(await server.newAccount(name));
  const [first, ...others] = accounts as [(typeof accounts)[0], ...typeof accounts];
  const call = callsOf(server, first);
  // Follows and messages go both ways, each under the account that sends it, and all of this is
  // finished before the group is created.
  for (const other of others) {
    await call('/follow', { username: other.user.username, on: true });
    await callsOf(server, other)('/follow', { username: first.user.username, on: true });
    await call('/dm/send', message(other, 'Hello'));
    await callsOf(server, other)('/dm/send', message(first, 'Hello'));
  }
  await call('/groups/create', { name: 'Hikers', user_ids: others.map(({ user }) => user.user_id) });
  // The phones are opened side by side, but Promise.all returns them in the order of the accounts,
  // on which the caller and callee depend.
  return Promise.all(
    accounts.map(async (session) => {
      const context = await signedInPhone(browser, server, session);
      // The permissions belong to the context and are given before its page exists, so no call has
      // to ask for them.
      await context.grantPermissions(['microphone', 'camera']);
      const page = await context.newPage();
      await page.goto(server.address);
      await page.getByRole('tab', { name: /Messages/ }).press('Enter');
      await page.getByText('Hikers').waitFor();
      return page;
    }),
  );
}

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

async function openChat(page: Page, name: string): Promise<void> {
  // Rows are told from other buttons by the middle dot in their name. The voice call button then
  // shows that the chat is open.
  await page.getByRole('button', { name: /·/ }).filter({ hasText: name }).first().click();
  await button(page, 'Voice call').waitFor();
}

/** Measured in the page: from the touch to the clock of the call. */
async function answer(page: Page): Promise<number> {
  // Accept must be there before the page is entered, as the search inside it does not wait and its
  // result is clicked without a check.
  await button(page, 'Accept').waitFor();
  // Everything timed runs inside the page, so the trips between this program and the browser are
  // not counted.
  return page.evaluate(async () => {
    const start = performance.now();
    const accept = [...document.querySelectorAll('[role=button]')].find(
      ({ textContent }) => textContent === 'Accept',
    );
    (accept as HTMLElement).click();
    // The pattern fits 00:00 to 00:09. It is tried about every 5 ms, so the result can be late by
    // roughly that much.
    while (!/\b00:0\d\b/.test(document.body.innerText)) {
      await new Promise((resolve) => setTimeout(resolve, 5));
    }
    return performance.now() - start;
  });
}

async function talk(page: Page, others: number): Promise<void> {
  // Asks again every 50 ms and has no time limit of its own. Times taken around it are coarse by
  // about that step.
  while ((await heardVoices(page)) < others) await page.waitForTimeout(50);
}

async function memory(page: Page): Promise<number> {
  const devtools = await page.context().newCDPSession(page);
  // Garbage is collected first, so the reading holds what is still in use and two readings can be
  // subtracted.
  await devtools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devtools.send('Runtime.getHeapUsage');
  await devtools.detach();
  return usedSize / 1024;
}

void main();
