// A chat with 2,000 messages, photos among them: how soon its rows stand after the tap, how evenly it scrolls and
// types, and how long a text takes to the own screen and to the other phone.
import type { Browser, BrowserContext, Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { SessionReply } from '#/contract/auth';
import { upload } from '../../tests/app/calls';
import { swipe } from '../../tests/app/touch';
import { startServer, type TestServer } from '../../tests/server';
import { percentile, print, printFrames, sized } from '../figures';
import { frameTimes, openBrowser, signedInPhone } from '../phone';

const ROOT = join(__dirname, '..', '..');
const MESSAGES = sized(2_000, 60);
const OPENINGS = sized(5, 1);
const SCROLLS = sized(8, 1);
const LETTERS = sized(60, 5);
const TEXTS = sized(10, 2);
/** A modest phone's processor beside this one. */
const SLOWER = 4;

async function main() {
  const server = await startServer({ web: join(ROOT, 'dist') });
  const [ada, ben] = [await server.newAccount('Ada'), await server.newAccount('Ben')];
  await fill(server, ada, ben);
  const browser = await openBrowser();
  // Each phone has a context of its own, so the two accounts stay signed in beside each other.
  const [mine, theirs] = [await openApp(browser, server, ada), await openApp(browser, server, ben)];
  const row = await rowIn(mine.page, 'Ben');

  const devtools = await mine.context.newCDPSession(mine.page);
  // Only the page of the first phone is slowed. This lasts through opening, scrolling and typing,
  // and is lifted before the texts are sent.
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  const openings: number[] = [];
  for (let time = 0; time < OPENINGS; time += 1) {
    openings.push(await openChat(mine.page, row));
    await mine.page.waitForTimeout(3_000);
    // After the last opening the chat stays open, because scrolling, typing and sending all happen
    // in it.
    if (time < OPENINGS - 1) await back(mine.page);
  }
  print(`from the tap to the messages (processor / ${SLOWER}), median`, percentile(openings, 0.5), 'ms');

  const frames: number[] = [];
  // With 8 rounds, rounds 0 to 5 go up into older messages and 6 and 7 come back down. With a
  // single round the comparison is 0 < -1, so it goes down.
  for (let time = 0; time < SCROLLS; time += 1) frames.push(...(await scroll(mine.page, time < SCROLLS - 2)));
  printFrames('scrolling', frames);

  const letters = await type(mine.page);
  print('typing: from the key to the next frame, 99 of 100', percentile(letters, 0.99), 'ms');
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 });

  // The other phone must have the chat open too, since a text is looked for only among the
  // messages on its screen.
  await openChat(theirs.page, await rowIn(theirs.page, 'Ada'));
  await theirs.page.waitForTimeout(3_000);
  const shown: number[] = [];
  const arrived: number[] = [];
  for (let time = 0; time < TEXTS; time += 1) {
    const text = `Text number ${time}`;
    // The other phone starts looking before the text is sent, and its promise is awaited only
    // after the own screen is done. Started later, it could report a time after the real arrival.
    const there = seenAt(theirs.page, text);
    const { tapped, seen } = await send(mine.page, text);
    shown.push(seen - tapped);
    arrived.push((await there) - tapped);
    await mine.page.waitForTimeout(500);
  }
  print('from the tap to the text on the own screen, median', percentile(shown, 0.5), 'ms');
  print('from the tap to the text on the other phone, median', percentile(arrived, 0.5), 'ms');
  await browser.close();
  await server.close();
}

/** Every tenth message is a photo. */
async function fill(server: TestServer, ada: SessionReply, ben: SessionReply): Promise<void> {
  const photo = readFileSync(join(ROOT, 'tests', 'app', 'media', 'photo.jpg'));
  const media_id = await upload(server, ben, 'image/jpeg', photo);
  const { db } = server.app;
  const people = { ada: ada.user.user_id, ben: ben.user.user_id };
  // All rows go in within one write, so the thread, its two sides and the messages are stored
  // together.
  db.write(() => {
    db.run(`INSERT INTO threads (id, created_at) VALUES ('t', 1)`);
    // The thread gets one row for each person, with user and peer swapped.
    for (const [user, peer] of [
      [people.ada, people.ben],
      [people.ben, people.ada],
    ] as const) {
      db.run(
        `INSERT INTO thread_sides (thread_id, user_id, peer_id, accepted, read_at)
         VALUES ('t', :user, :peer, 1, unixepoch())`,
        { user, peer },
      );
    }
    // The recursive query counts from 1 to MESSAGES and makes one message of each number. Number
    // 12 divides by 3, so Ada sends it, and it reads "Message 12" with the first 12 characters of
    // the filler; number 15 ends in 5 and becomes a photo with empty text. The filler's length
    // follows n % 40, which gives rows of different heights. Messages lie 90 s apart, so with
    // 2,000 of them the newest is 20,000 s old and none lies in the future.
    db.run(
      `WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < ${MESSAGES})
       INSERT INTO messages (id, chat_id, sender_id, kind, text, media_id, duration_s, created_at)
       SELECT 'm' || n, 't', CASE n % 3 WHEN 0 THEN :ada ELSE :ben END,
         CASE n % 10 WHEN 5 THEN 'image' ELSE 'text' END,
         CASE n % 10 WHEN 5 THEN '' ELSE 'Message ' || n || substr(' and some more words to fill its lines', 1, n % 40) END,
         CASE n % 10 WHEN 5 THEN :media_id END, 0, unixepoch() - 200000 + n * 90
       FROM numbers`,
      { ...people, media_id },
    );
  });
}

interface Phone {
  context: BrowserContext;
  page: Page;
}

async function openApp(browser: Browser, server: TestServer, session: SessionReply): Promise<Phone> {
  const context = await signedInPhone(browser, server, session);
  const page = await context.newPage();
  await page.goto(server.address);
  await page.getByRole('tab', { name: /Messages/ }).press('Enter');
  return { context, page };
}

async function rowIn(page: Page, name: string): Promise<string> {
  // A row's name has to begin with the person and hold a middle dot later on.
  await page.getByRole('button', { name: new RegExp(`^${name} .*·`) }).waitFor();
  // The newest chats are made ready in the meantime.
  await page.waitForTimeout(3_000);
  return name;
}

async function back(page: Page): Promise<void> {
  // Of several buttons called Back, the last in the document is taken.
  await page.getByRole('button', { name: 'Back', exact: true }).last().click();
  await page.waitForTimeout(1_000);
}

/** Until the newest message stands inside the window. */
function openChat(page: Page, name: string): Promise<number> {
  // Search, click and clock all run in the page, so no trip to the browser is in the figure. The
  // row must already be there, which callers ensure by awaiting rowIn first.
  return page.evaluate(async (who) => {
    const rows = [...document.querySelectorAll<HTMLElement>('[role=button]')];
    const row = rows.find(({ textContent }) => textContent?.startsWith(who) && textContent.includes('·'));
    const started = performance.now();
    row?.click();
    // The log is looked at once per frame, so the result is rounded up to a frame. The first
    // matching element inside the log ends the wait.
    for (;;) {
      await new Promise(requestAnimationFrame);
      if (document.querySelector('[role=log] [role=none], [role=log] [dir=auto]'))
        return performance.now() - started;
    }
  }, name);
}

/** Two flicks in a second. */
async function scroll(page: Page, up: boolean): Promise<number[]> {
  // The recording is started without waiting, so that it runs while the flicks happen; its result
  // is awaited only on return.
  const times = frameTimes(page, 1_000);
  // A finger that moves down the screen, from 250 to 700, pulls older messages into view.
  const [from, to] = up ? [250, 700] : [700, 250];
  for (let flick = 0; flick < 2; flick += 1) await swipe(page, { x: 200, y: from }, { x: 200, y: to });
  return times;
}

async function type(page: Page): Promise<number[]> {
  const field = page.getByRole('textbox', { name: 'Message', exact: true });
  await field.focus();
  await field.evaluate((element) => {
    const waits: number[] = [];
    // The list is kept on window because this call returns before any key is pressed, and a later
    // call has to fetch it.
    Object.assign(window, { waits });
    // The timeout set inside the frame callback runs after that callback has ended, so the frame's
    // own work is included. The event's timeStamp shares its clock with performance.now(): a key
    // at 100 whose timeout runs at 118 counts as 18 ms.
    element.addEventListener('keydown', ({ timeStamp }) =>
      requestAnimationFrame(() => setTimeout(() => waits.push(performance.now() - timeStamp))),
    );
  });
  await field.pressSequentially('a'.repeat(LETTERS), { delay: 40 });
  const waits = await page.evaluate(() => (window as unknown as { waits: number[] }).waits);
  await field.fill('');
  return waits;
}

/** By the clock that both phones share. */
function seenAt(page: Page, text: string): Promise<number> {
  return page.evaluate(async (wanted) => {
    for (;;) {
      const texts = document.querySelectorAll('[role=log] [dir=auto]');
      // The whole text must be equal, so "Text number 1" is not taken for a longer one that begins
      // the same way. The first look happens before any frame is awaited.
      if ([...texts].some(({ textContent }) => textContent === wanted)) return Date.now();
      await new Promise(requestAnimationFrame);
    }
  }, text);
}

async function send(page: Page, text: string): Promise<{ tapped: number; seen: number }> {
  await page.getByRole('textbox', { name: 'Message', exact: true }).fill(text);
  const button = page.getByRole('button', { name: 'Send', exact: true });
  // The moment of the tap is taken in the page, on mousedown, so the checks that Playwright makes
  // before it clicks do not count. The listener is asked for before the click, as it would
  // otherwise miss it.
  const tap = button.evaluate(
    (element) =>
      new Promise<number>((resolve) =>
        element.addEventListener('mousedown', () => resolve(Date.now()), { once: true, capture: true }),
      ),
  );
  // Looking for the text also begins before the click, so that a text shown at once is not timed
  // late.
  const seen = seenAt(page, text);
  await button.click();
  return { tapped: await tap, seen: await seen };
}

main().catch((error: unknown) => {
  console.error(error);
  // The browser is still open.
  process.exit(1);
});
