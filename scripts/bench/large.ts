// A small account beside one with 400 chats, 150 groups, 800 voices and 2,000 people whom it follows: what an arriving
// message and a minute of nothing cost each, and how soon long lists open.
import type { Browser, CDPSession, Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { SessionReply } from '#/contract/auth';
import { callsOf, message, upload } from '../../tests/app/calls';
import { startServer, type TestServer } from '../../tests/server';
import { frameTimes, openBrowser, signedInPhone } from '../phone';
import { sized } from '../figures';

const ROOT = join(__dirname, '..', '..');
const SMALL = { people: 5, chats: 5, groups: 5, voices: 5, messages: 5, members: 5, notices: 5, stories: 5 };
/**
 * `members` must not exceed `people`, since group members are drawn from the first people by
 * number, and `stories` must not either, or their authors would have no account. Both hold for the
 * smaller figures too: 30 members and 30 stories beside 100 people.
 */
const LARGE = {
  ...{ people: sized(2_000, 100), chats: sized(400, 50), groups: sized(150, 20), voices: sized(800, 50) },
  ...{ messages: sized(20_000, 300), members: 30, notices: sized(100, 30), stories: sized(200, 30) },
};
const WATCH_MS = sized(5_000, 500);
/** A third of a minute of nothing tells what a whole one costs. */
const QUIET_MS = sized(20_000, 500);
const SETTLED_MS = sized(8_000, 1_000);
/** A modest phone's processor beside this one. */
const SLOWER = 4;

type Sizes = typeof SMALL;
interface Account {
  session: SessionReply;
  friend: SessionReply;
}
/** By what was measured: its value and unit. */
type Figures = Map<string, [number, string]>;

async function main() {
  const server = await startServer({ web: join(ROOT, 'dist') });
  const accounts = [await fill(server, 'Small', SMALL), await fill(server, 'Large', LARGE)];
  const browser = await openBrowser();
  console.log(`  ${''.padEnd(56)} ${'small'.padStart(8)} ${'large'.padStart(8)}`);
  for (const measure of [messagesArrive, nothingHappens, listsOpen]) {
    // Both accounts are measured at the same time, because `map` starts both before the first is
    // awaited. The measures themselves follow one another, as the next begins only after both
    // columns are printed.
    const [small, large] = accounts.map(async (account): Promise<Figures> => {
      const figures: Figures = new Map();
      await measure(browser, server, account, figures);
      return figures;
    });
    printBeside(await small!, await large!);
  }
  await browser.close();
  await server.close();
}

/** Everybody follows each other; the friend's is the long chat, and the first group the full one. */
async function fill(server: TestServer, name: string, sizes: Sizes): Promise<Account> {
  const session = await server.newAccount(name);
  const friend = await server.newAccount(`Friend of ${name}`);
  const photo = readFileSync(join(ROOT, 'tests', 'app', 'media', 'photo.jpg'));
  const { db } = server.app;
  // The prefix `p` keeps the rows of the two accounts apart in one database, as in `Small-1` and
  // `Large-1`. `at` lies 86,000 seconds back, a little under a day, and the times of messages,
  // voices, notices and stories count up from it. The latest, 40,000 + 20,000 * 2 seconds on,
  // still falls 6,000 seconds before now.
  const values = {
    ...{
      me: session.user.user_id,
      friend: friend.user.user_id,
      at: Date.now() / 1000 - 86_000,
      p: `${name}-`,
    },
    media: await upload(server, friend, 'image/jpeg', photo),
  };
  // Runs one statement over the numbers 1 to `count`, so that a single INSERT makes many rows. The
  // numbers begin with a plain SELECT 1, so even a count of 0 would make one row.
  const write = (count: number, sql: string) =>
    db.run(
      `WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < ${count}) ${sql}`,
      values,
    );
  // Number 1 stands for the friend, who has a real session and can send. The others are the
  // accounts inserted below, which have none.
  const person = 'CASE n WHEN 1 THEN :friend ELSE :p || n END';
  db.write(() => {
    write(
      sizes.people,
      `INSERT INTO accounts (id, username, name, password, birth_date, gender, created_at, invite_code)
       SELECT :p || n, :p || n, 'Person ' || n, '', '1990-05-05', 'female', n, :p || n FROM numbers`,
    );
    write(sizes.people, `INSERT INTO follows SELECT :me, ${person}, n FROM numbers`);
    write(sizes.people, `INSERT INTO follows SELECT ${person}, :me, n FROM numbers`);

    write(sizes.chats, `INSERT INTO threads (id, created_at) SELECT :p || n, n FROM numbers`);
    // A chat needs a row for either side, so the second pass swaps user and peer. Chat 1 is the
    // one with the friend, by way of `person`.
    for (const [user, peer] of [
      [':me', person],
      [person, ':me'],
    ]) {
      write(
        sizes.chats,
        `INSERT INTO thread_sides (thread_id, user_id, peer_id, accepted, read_at)
         SELECT :p || n, ${user}, ${peer}, 1, unixepoch() FROM numbers`,
      );
    }
    // Fills three columns at once, kind, text and duration, in the order in which `into` names
    // them. The tail is 0 to 38 characters long, so that rows differ in height: 44 % 40 is 4,
    // which gives "Message 44 and".
    const text = `'text', 'Message ' || n || substr(' and some more words to fill its lines', 1, n % 40), 0`;
    const into = 'INSERT INTO messages (id, chat_id, sender_id, kind, text, duration_s, created_at)';
    // Ten messages for each chat, all from the account itself. The letter in the id keeps the four
    // batches of messages apart, since they share one table and count from 1 again.
    write(
      sizes.chats * 10,
      `${into} SELECT :p || 'c' || n, :p || (1 + n % ${sizes.chats}), :me, ${text}, :at + n FROM numbers`,
    );
    // The long chat. Its messages start 40,000 seconds after `at`, while the ten for each chat end
    // 4,000 seconds after it at most, so this chat holds the newest ones. One in three is from the
    // account, the others from the friend.
    write(
      sizes.messages,
      `${into} SELECT :p || 'f' || n, :p || 1, CASE n % 3 WHEN 0 THEN :me ELSE :friend END, ${text},
         :at + 40000 + n * 2 FROM numbers`,
    );

    write(
      sizes.groups,
      `INSERT INTO groups (id, name, created_by, created_at) SELECT :p || 'g' || n, 'Group ' || n, :me, n FROM numbers`,
    );
    // The whole division picks the group and the remainder picks the member. With 30 members, n
    // from 1 to 29 puts people 2 to 30 into group 1, n = 30 adds the account itself, and n = 31
    // begins group 2. Person 1 is thus in no group.
    write(
      sizes.groups * sizes.members,
      `INSERT OR IGNORE INTO group_members (group_id, user_id, read_at, joined_at)
       SELECT :p || 'g' || (1 + (n - 1) / ${sizes.members}),
         CASE n % ${sizes.members} WHEN 0 THEN :me ELSE :p || (1 + n % ${sizes.members}) END, unixepoch(), n
       FROM numbers`,
    );
    // Person 2 writes in the groups because the rows above make that person a member of each of
    // them, at n % members = 1.
    write(
      sizes.groups * 5,
      `${into} SELECT :p || 'h' || n, :p || 'g' || (1 + n % ${sizes.groups}), :p || 2, ${text}, :at + n FROM numbers`,
    );
    // Group 1 gets as many messages again as the long chat, and later ones than the five for each
    // group.
    write(
      sizes.messages,
      `${into} SELECT :p || 'i' || n, :p || 'g1', :p || 2, ${text}, :at + 40000 + n * 2 FROM numbers`,
    );

    write(
      sizes.voices,
      `INSERT INTO voice_posts (id, author_id, caption, topic, duration_s, created_at, ready_at)
       SELECT :p || n, :me, 'Voice ' || n, '', 0, :at + n, :at + n FROM numbers`,
    );
    // The notices are stored as read and point at voice 1, which the insert before this one made.
    write(
      sizes.notices,
      `INSERT INTO notifications (id, account_id, actor_id, kind, target, post_id, created_at, read)
       SELECT :p || n, :me, :p || (1 + n % ${sizes.people}), 'like', 'voice', :p || 1, :at + n, 1 FROM numbers`,
    );
    // Stories share the one uploaded photo, and each has an author of its own, the friend being
    // the first.
    write(
      sizes.stories,
      `INSERT INTO stories (id, author_id, kind, media_id, caption, created_at)
       SELECT :p || n, ${person}, 'image', :media, '', :at + n FROM numbers`,
    );
  });
  return { session, friend };
}

/**
 * Returns once the intro is gone and the tabs are there, so that a caller can press a tab at once.
 * The caller closes the page's context when it is done.
 */
async function open(browser: Browser, server: TestServer, { session }: Account): Promise<Page> {
  const page = await (await signedInPhone(browser, server, session)).newPage();
  await page.goto(server.address);
  await page.getByTestId('intro').waitFor({ state: 'detached' });
  await page.getByRole('tab', { name: /Messages/ }).waitFor();
  return page;
}

/**
 * Ways from the freshly opened page to the place to be measured. `open` ends on Home, so that one
 * has nothing to do, and the chat and the group both go through Messages.
 */
const PLACES = {
  Home: async () => undefined,
  Messages: async (page: Page) => {
    await page.getByRole('tab', { name: /Messages/ }).press('Enter');
    // Waiting for the friend's row means that the list itself has come, not just its tab.
    await page.getByRole('button', { name: /^Friend of .*·/ }).waitFor();
  },
  'a chat': async (page: Page) => {
    await PLACES.Messages(page);
    await page.getByRole('button', { name: /^Friend of .*·/ }).press('Enter');
  },
  'a group': async (page: Page) => {
    await PLACES.Messages(page);
    // The `\D` asks for something other than a digit after the 1, or "Group 10" and "Group 100"
    // would match as well.
    await page.getByRole('button', { name: /^Group 1\D/ }).press('Enter');
  },
};

/** What an arriving message costs on each page, without what that page costs when none comes. */
async function messagesArrive(browser: Browser, server: TestServer, account: Account, figures: Figures) {
  const send = callsOf(server, account.friend);
  for (const name of ['Home', 'Messages', 'a chat'] as const) {
    const page = await open(browser, server, account);
    await PLACES[name](page);
    await page.waitForTimeout(SETTLED_MS);
    const costs = await costsOn(page);
    // The quiet stretch has to be as long as the one with the message, since it is taken away from
    // it: 3,072 bytes with the message and 1,024 without make 2 KB.
    const before = await costs(WATCH_MS);
    // Not awaited yet, so that the message is sent inside the watched time. The byte count is read
    // as soon as the call is made, before the message leaves.
    const during = costs(WATCH_MS);
    await send('/dm/send', message(account.session, `News for ${name}`));
    const { bytes, work } = await during;
    // Traffic and work in the background vary between the two stretches, so the difference can
    // fall below zero and is then shown as 0.
    figures.set(`a message arrives on ${name}`, [Math.max(0, bytes - before.bytes) / 1024, 'KB']);
    figures.set(`a message arrives on ${name}: work`, [Math.max(0, work - before.work), 'ms']);
    await page.context().close();
  }
}

async function nothingHappens(browser: Browser, server: TestServer, account: Account, figures: Figures) {
  // The places are watched side by side, each on its own page, which saves several waits of
  // `SETTLED_MS` and `QUIET_MS`. The work is counted by thread time, so the pages don't add their
  // own to each other's figure.
  await Promise.all(
    Object.entries(PLACES).map(async ([name, go]) => {
      const page = await open(browser, server, account);
      await go(page);
      await page.waitForTimeout(SETTLED_MS);
      const costs = await costsOn(page);
      for (const state of ['shown', 'hidden']) {
        // Only the page's script is told that it is hidden: the property is replaced and the event
        // sent by hand, while the browser goes on treating the page as before. `configurable` lets
        // the second round replace the property again.
        await page.evaluate(
          (now) => {
            Object.defineProperty(document, 'visibilityState', { value: now, configurable: true });
            document.dispatchEvent(new Event('visibilitychange'));
          },
          state === 'shown' ? 'visible' : state,
        );
        // What the page does once on being shown or hidden should be over before the count starts,
        // because the scaling below would multiply it.
        await page.waitForTimeout(1_000);
        const { bytes, work } = await costs(QUIET_MS);
        const what = `a minute of nothing on ${name}, ${state}`;
        // Scales the watched time up to a minute. With 20,000 ms the factor is 3, so 30 KB seen
        // become 90 KB.
        figures.set(what, [(bytes / 1024) * (60_000 / QUIET_MS), 'KB']);
        figures.set(`${what}: work`, [work * (60_000 / QUIET_MS), 'ms']);
      }
      await page.context().close();
    }),
  );
}

async function listsOpen(browser: Browser, server: TestServer, account: Account, figures: Figures) {
  const page = await open(browser, server, account);
  await page.waitForTimeout(SETTLED_MS);
  const costs = await costsOn(page);
  const devtools = await page.context().newCDPSession(page);
  // The processor is slowed only after the page has settled, so that its start doesn't take
  // longer, and it stays slowed for both lists.
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  for (const [what, button, shows] of [
    ['Notifications', page.getByRole('button', { name: /^Notifications/ }), 'Recent'],
    ['the profile', page.getByRole('tab', { name: /Profile/ }), 'Share profile'],
  ] as const) {
    // Both watches must start before the key is pressed, or the first requests and frames would be
    // missed. They end after `WATCH_MS` whatever happens, so what a slower list loads or draws
    // later counts only towards the time until it shows.
    const cost = costs(WATCH_MS);
    const frames = frameTimes(page, WATCH_MS);
    const started = performance.now();
    await button.press('Enter');
    await page.getByText(shows).waitFor();
    const name = `${what} (processor / ${SLOWER})`;
    figures.set(`${name}: until it shows`, [performance.now() - started, 'ms']);
    figures.set(`${name}: longest frame`, [Math.max(...(await frames)), 'ms']);
    figures.set(`${name}: loaded`, [(await cost).bytes / 1024, 'KB']);
    // Both watches have been awaited by now, so leaving the list is not counted, and the pause
    // keeps it out of the next round.
    await page.keyboard.press('Escape');
    await page.waitForTimeout(1_000);
  }
  await page.context().close();
}

/** What goes over the wire both ways, and how long the page's own thread works, in the next while. */
async function costsOn(page: Page) {
  // The listeners add to one running sum for as long as the page lives, and each watch takes the
  // difference between its end and its start. Watches can therefore follow one another on the same
  // session.
  const devtools = await page.context().newCDPSession(page);
  let bytes = 0;
  // Of what is sent, only the body's length in characters is counted, not the headers.
  devtools.on('Network.requestWillBeSent', ({ request }) => (bytes += request.postData?.length ?? 0));
  // A reply is added as a whole when it ends, so a request held open counts in the stretch in
  // which it is answered.
  devtools.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength));
  await devtools.send('Network.enable');
  // The thread's own time: others on this machine don't count.
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async (ms: number) => {
    const before = { bytes, work: await workOf(devtools) };
    await page.waitForTimeout(ms);
    return { bytes: bytes - before.bytes, work: (await workOf(devtools)) - before.work };
  };
}

async function workOf(devtools: CDPSession): Promise<number> {
  const { metrics } = await devtools.send('Performance.getMetrics');
  // The counter is in seconds and covers the time since it was enabled, so callers get
  // milliseconds and must subtract an earlier reading.
  return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? NaN);
}

function printBeside(small: Figures, large: Figures): void {
  // Values below 10 keep one decimal: 3.14 is shown as 3.1, but 12.3 as 12. A figure that is
  // missing for the large account falls back to the default and is shown as NaN.
  const shown = (value = NaN) => value.toFixed(value < 10 ? 1 : 0).padStart(8);
  // The rows are those of the small account, sorted by name because the places measured side by
  // side finish in no fixed order.
  for (const [what, [value, unit]] of [...small].sort()) {
    console.log(`  ${what.padEnd(56)} ${shown(value)} ${shown(large.get(what)?.[0])} ${unit}`);
  }
}

main().catch((error: unknown) => {
  console.error(error);
  // The browser is still open.
  process.exit(1);
});
