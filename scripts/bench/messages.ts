// The messages page with 500 chats: what it shows before the network answers, how evenly it scrolls, and how much
// of it is drawn again when a message comes.
import type { BrowserContext, Page } from '@playwright/test';
import { join } from 'node:path';
import { startServer, type TestServer } from '../../tests/server';
import { percentile, print, printFrames, sized } from '../figures';
import { frameTimes, openBrowser, signedInPhone } from '../phone';

/**
 * Three measurements share one page and run in a fixed order, because each leans on the state the
 * one before left behind. Chats are written straight into the server's database, then a first
 * unhurried load lets the app store its list in localStorage. Only after that can the openings be
 * timed with the list request held back. Scrolling follows on the list the last opening left on
 * screen, and at the end new messages are inserted one by one while the page counts the rows they
 * touch.
 */
const CHATS = sized(500, 30);
const OPENINGS = sized(5, 1);
const SCROLLS = sized(8, 1);
const MESSAGES = sized(4, 1);
/** A modest phone's processor beside this one. */
const SLOWER = 4;

async function main() {
  const server = await startServer({ web: join(__dirname, '..', '..', 'dist') });
  const session = await server.newAccount('Reader');
  // The chats have to exist before the phone opens, so that the first list it loads, and stores,
  // is already the full one.
  fill(server, session.user.user_id);
  const browser = await openBrowser();
  const context = await signedInPhone(browser, server, session);
  const page = await context.newPage();
  await page.goto(server.address);
  await page.getByRole('tab', { name: /Messages/ }).press('Enter');
  // The chat with the highest number holds the newest message, since fill gives message n a time
  // of now - 100000 + n seconds.
  await page.getByText(`Person ${CHATS}`, { exact: true }).waitFor();
  // The list is put away for the next start a moment after it came.
  await page.waitForFunction(() => localStorage.getItem('tv.snap.v1')?.includes('Person '));

  const devtools = await context.newCDPSession(page);
  // Slowing starts only after the first load, so the preparation runs at full speed. It stays on
  // for the openings, the scrolling and the messages.
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  const openings: number[] = [];
  for (let time = 0; time < OPENINGS; time += 1) openings.push(await openWithoutAnswer(page));
  print(`from the press to the first chats (processor / ${SLOWER}), median`, percentile(openings, 0.5), 'ms');

  const frames: number[] = [];
  // The remainder gives two swipes down, then two up: with 8 swipes down, down, up, up, twice
  // over, so the list isn't pushed ever further towards its end.
  for (let time = 0; time < SCROLLS; time += 1) frames.push(...(await scroll(context, page, time % 4 < 2)));
  printFrames('scrolling', frames);
  await page.mouse.move(200, 500);
  // A wheel distance far larger than the list brings it back to its top, and the mouse is moved
  // first because the wheel acts on what lies under the pointer.
  await page.mouse.wheel(0, -100_000);

  const changed: number[] = [];
  for (let message = 1; message <= MESSAGES; message += 1) {
    // With 500 chats this picks 498, 496, 494 and 492. A chat is never used twice, because
    // rowsChangedBy waits for a count of exactly one new message and builds the message's id from
    // the chat's number.
    changed.push(await rowsChangedBy(server, page, `Person ${CHATS - 2 * message}`));
  }
  print('rows that change with a message, most', Math.max(...changed), '');
  await browser.close();
  await server.close();
}

/** Everybody has written to the reader once; nobody waits to be read. */
function fill({ app: { db } }: TestServer, me: string): void {
  // Every insert below counts from 1 to CHATS with the same expression, which is what ties the
  // rows together: p7 writes m7 in thread t7.
  const numbers = `WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < ${CHATS})`;
  db.write(() => {
    db.run(`${numbers} INSERT INTO accounts
        (id, username, name, password, birth_date, gender, created_at, invite_code)
      SELECT 'p' || n, 'p' || n, 'Person ' || n, '', '1990-05-05', 'female', n, 'p' || n FROM numbers`);
    db.run(`${numbers} INSERT INTO threads (id, created_at) SELECT 't' || n, n FROM numbers`);
    // A thread needs one side for each member, so the insert runs twice with user and peer
    // exchanged. Both sides are read as of now, while the newest message is more than a day old,
    // so nothing counts as unread.
    for (const [user, peer] of [
      [':me', "'p' || n"],
      ["'p' || n", ':me'],
    ]) {
      db.run(
        `${numbers} INSERT INTO thread_sides (thread_id, user_id, peer_id, accepted, read_at)
         SELECT 't' || n, ${user}, ${peer}, 1, unixepoch() FROM numbers`,
        { me },
      );
    }
    db.run(`${numbers} INSERT INTO messages (id, chat_id, sender_id, kind, text, duration_s, created_at)
      SELECT 'm' || n, 't' || n, 'p' || n, 'text', 'Hello from ' || n, 0, unixepoch() - 100000 + n FROM numbers`);
  });
}

/** After a new start of the app, with a server that answers no list. */
async function openWithoutAnswer(page: Page): Promise<number> {
  // The handler neither answers nor passes the request on, so it stays pending. Names that appear
  // after the reload can't come from this request.
  await page.route('**/dm/list', () => undefined);
  await page.reload();
  const tab = page.getByRole('tab', { name: /Messages/ });
  await tab.waitFor();
  await page.waitForTimeout(2_000);
  // The clock runs inside the page, so the way between the test and the browser isn't counted. The
  // name is looked for once a frame, which makes a frame the finest step of the result.
  const took = await tab.evaluate(async (button: HTMLElement, name) => {
    const started = performance.now();
    button.click();
    for (;;) {
      await new Promise(requestAnimationFrame);
      const row = [...document.querySelectorAll('[dir=auto]')].find((each) => each.textContent === name);
      const box = row?.getBoundingClientRect();
      // Being in the document isn't enough: the name needs a width, and its left edge must lie
      // before 390, so one laid out further to the right doesn't end the wait.
      if (box && box.width > 0 && box.x < 390) return performance.now() - started;
    }
  }, `Person ${CHATS}`);
  await page.unroute('**/dm/list');
  return took;
}

async function scroll(context: BrowserContext, page: Page, down: boolean): Promise<number[]> {
  const finger = await context.newCDPSession(page);
  // Recording starts before the gesture and is awaited after it; awaited here, it would see only a
  // list at rest. The swipe covers 2400 pixels at 2000 a second, about 1.2 seconds, so it outlasts
  // the second that is recorded.
  const times = frameTimes(page, 1_000);
  await finger.send('Input.synthesizeScrollGesture', {
    ...{ x: 200, y: 500, yDistance: down ? -2_400 : 2_400, speed: 2_000, gestureSourceType: 'touch' },
  });
  return times;
}

async function rowsChangedBy(server: TestServer, page: Page, name: string): Promise<number> {
  // What is still being drawn doesn't count.
  await page.waitForTimeout(1_500);
  // Not awaited yet, because the promise resolves only once the message inserted further down
  // shows on the page.
  const counting = page.evaluate(
    (who) =>
      new Promise<number>((resolve) => {
        // A set, so a row that changes several times counts once.
        const rows = new Set<Element>();
        const watcher = new MutationObserver((changes) => {
          for (const { target } of changes) {
            // When text changes, the target is a text node, which has no closest, so its parent
            // stands in. Changes outside a button, such as on the list around the rows, find no
            // row and aren't counted.
            const element = target instanceof Element ? target : target.parentElement;
            const row = element?.closest('[role=button]');
            if (row?.textContent?.includes('Person ')) rows.add(row);
          }
        });
        watcher.observe(document.body, {
          subtree: true,
          childList: true,
          characterData: true,
          attributes: true,
        });
        // For Person 498 the text awaited is "Person 4981 new", the name directly followed by the
        // count. After it appears, the observer gets 300 ms more to collect late changes before
        // the size is read.
        const look = setInterval(() => {
          if (![...rows].some((row) => row.textContent?.includes(`${who}1 new`))) return;
          clearInterval(look);
          setTimeout(() => resolve(rows.size), 300);
        }, 50);
      }),
    name,
  );
  const { db } = server.app;
  const id = name.replace('Person ', '');
  db.run(
    `INSERT INTO messages (id, chat_id, sender_id, kind, text, duration_s, created_at)
     VALUES ('new' || :id, 't' || :id, 'p' || :id, 'text', 'News', 0, unixepoch())`,
    { id },
  );
  return counting;
}

main().catch((error: unknown) => {
  console.error(error);
  // The browser is still open.
  process.exit(1);
});
