// One person sends as much as they can: how long does somebody else wait for an answer meanwhile?
// Whoever sends and whoever waits are processes of their own, so that they don't take the server's time.
import { fork, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import type { App } from '../../server/app';
import type { Db } from '../../server/db';
import { now } from '../../server/ids';
import { hasFfmpeg } from '../../server/media/video';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';

/**
 * Even numbers send the text that is too long and odd ones the fitting one, so 950 signals are 475
 * of each.
 */
const SIGNALS = sized(950, 50);
/**
 * Used twice: for the signals that fit, and for the length of each event that 'polls of a long
 * log' finds stored.
 */
const SIGNAL_SIGNS = 39_000;
const TOO_LONG_SIGNS = 200_000;
const POLLS = 4;
/** As many connections as a phone never has. */
const AT_ONCE = 50;
const LOG_INS = sized(400, 20);
const PINGS = sized(20_000, 100);
const HELD_POLLS = 20;
const EVENTS = sized(1000, 20);
const REPORTS = sized(400, 10);
const MOMENTS = sized(12, 2);
const UPLOADS_AT_ONCE = sized(200, 20);
/** Somebody who said nothing for so long has gone, and their pages are forgotten. */
const SILENT_MS = sized(27_000, 100);
/**
 * One place takes 18 bytes, so 1,500,000 of them make a video of some 27 MB.
 */
const PLACES = sized(1_500_000, 10_000);
const STORIES = sized(100, 12);
/** Just below what one story may hold. */
const POINTS = 30_000;
/**
 * Only for beginning calls: what is under way at that time is still waited for, so a load may last
 * longer.
 */
const LOAD_MS = sized(10_000, 200);
const LAYERS = 95;
const LONGEST_TEXT = 10_000;
const QUIET_MS = sized(2000, 100);
const BETWEEN_CALLS_MS = 10;

/**
 * Goes to both child processes as a message, so it may hold nothing but plain data.
 */
interface Start {
  address: string;
  /** Who sends, somebody else, and who reports them. */
  one: Person;
  other: Person;
  third: Person;
  room: string;
  /** A picture that the other one looks at. */
  picture: string;
}
interface Person {
  token: string;
  id: string;
}

/**
 * The server runs within this process, which is why the loads can be stored through server.app
 * directly. All loads meet the same server one after another, so what an earlier one left behind
 * is still there for the later ones.
 */
async function main() {
  const server = await startServer();
  // As at a server's start: looking for the program holds everything up.
  hasFfmpeg();
  const [one, other, third] = await Promise.all(
    ['Anna', 'Bodil', 'Carl'].map(async (name) => {
      const { token, user } = await server.newAccount(name);
      return { token, id: user.user_id };
    }),
  );
  const call = caller(server.address);
  const { room } = (await call('/call/invite', { token: one!.token, to_username: 'bodil' })) as {
    room: string;
  };
  await call('/call/accept', { token: other!.token, room });
  // Bodil follows Anna, so that Anna's stories are in the tray that is measured at the end.
  await call('/follow', { token: other!.token, username: 'anna', on: true });
  const { media_id } = await upload(server.address, one!.token, PIXEL);
  const key = server.app.media.keyOf(other!.id);
  // The key is the other one's and stands in the address, so the picture can be fetched without a
  // header.
  const picture = `/media/${media_id}?k=${key}`;
  const start: Start = { address: server.address, one: one!, other: other!, third: third!, room, picture };

  // Keys come in the order in which they are written, so 'nothing' is measured before any load has
  // left something on the server.
  for (const load of Object.keys(LOADS)) {
    // Everything a load needs is stored in one write. Loads without an entry in STORED skip this.
    server.app.db.write(() => STORED[load]?.(server.app, start));
    // Else the database would still be busy with it.
    server.app.db.get('PRAGMA wal_checkpoint(TRUNCATE)');
    // Both children run this same file; the argument tells them at its end which part to play.
    const [sender, waiter] = [load, WAITS].map((role) => fork(__filename, [role]));
    // Listening starts before the message goes out, else a quick 'ready' could be missed. The
    // sender gets its start only after it, so that the waiter is already measuring when the load
    // begins.
    const begun = once(waiter!, 'message');
    waiter!.send(start);
    await begun;
    sender!.send(start);
    await ended(sender!);
    // Again the listener is there before 'enough' is sent. The first result is the list of the
    // event's arguments, and its first entry is the array of times.
    const [times] = (await Promise.all([once(waiter!, 'message'), waiter!.send('enough')]))[0] as [number[]];
    await ended(waiter!);
    print(`${load}: others wait, median`, percentile(times, 0.5), 'ms');
    print(`${load}: others wait, longest`, Math.max(...times), 'ms');
  }
  const tray = await fetch(`${server.address}/stories/tray`, asked({ token: other!.token }));
  print("all stories in a follower's start", (await tray.text()).length / 1024 ** 2, 'MB');
  // maxRSS counts in KB and is the highest of the whole run, including what storing the loads
  // took.
  print("the server's memory, most", process.resourceUsage().maxRSS / 1024, 'MB');
  await server.close();
}

async function ended(child: ChildProcess) {
  // A child that has already ended sends no second 'exit', so waiting for one would never finish.
  if (child.exitCode === null) await once(child, 'exit');
  if (child.exitCode !== 0) process.exitCode = 1;
}

/**
 * The stored events carry this page in except_page, and every second poll of the long log comes
 * from it.
 */
const OWN_PAGE = 'own';

/** What a load finds on the server, where sending it would take too long. */
const STORED: Record<string, (app: App, start: Start) => void> = {
  'pings of ever new pages'({ presence }, { one }) {
    for (let count = 0; count < PINGS; count += 1) presence.ping(one.id, `phone.${count}`);
  },
  'polls of a long log'({ db }, { one }) {
    const { id } = db.get<{ id: string }>('SELECT id FROM sessions WHERE account_id = ?', one.id)!;
    // Some 39,000 characters each, so 1000 events make a log of about 39 MB.
    const body = JSON.stringify({ type: 'group', group_id: 'x'.repeat(SIGNAL_SIGNS) });
    const event = { account_id: one.id, except_page: `${id}.${OWN_PAGE}`, body, created_at: now() };
    for (let count = 0; count < EVENTS; count += 1) db.insert('events', event);
  },
  'reports of long texts'({ db }, { one, other, third }) {
    // The load looks at the queue of reports with this person's token.
    db.run('UPDATE accounts SET is_admin = 1 WHERE id = ?', one.id);
    // All entries are the same object, but JSON writes each of them out: 95 texts of 10,000 make
    // 950,000 characters.
    const texts = Array(LAYERS).fill({ type: 'text', text: 'x'.repeat(LONGEST_TEXT) });
    storeMoment(db, other.id, 'reported', { overlays: texts });
    const report = {
      ...{ kind: 'chat', target_id: other.id, target: 'bodil', target_name: 'Bodil' },
      ...{
        reporter_id: third.id,
        reporter: 'carl',
        reason: 'something_else',
        shots: '[]',
        created_at: now(),
      },
      ...{ detail: 'x'.repeat(4000), snapshot: 'x'.repeat(LONGEST_TEXT), words: 'x'.repeat(LONGEST_TEXT) },
      item: JSON.stringify({ text: 'x'.repeat(LAYERS * LONGEST_TEXT), more_media: [] }),
    };
    // Each item alone has 950,000 characters, so 400 reports hold about 380 MB.
    for (let count = 0; count < REPORTS; count += 1) db.insert('reports', { id: `r${count}`, ...report });
  },
  'a highlight without end'({ db }, { one }) {
    // A point takes 13 characters with its comma, so one drawing has about 390,000, and 285 kept
    // stories some 111 MB.
    const pts = Array(POINTS).fill([0.25, 0.125]);
    const overlays = JSON.stringify([{ type: 'draw', strokes: [{ pts, color: '#fff', width: 6 }] }]);
    db.insert('highlights', { id: 'long', owner_id: one.id, name: 'Long', created_at: now() });
    for (let count = 0; count < KEPT; count += 1) {
      db.insert('highlight_items', {
        ...{
          id: `kept${count}`,
          highlight_id: 'long',
          story_id: `story${count}`,
          kind: 'image',
          media_id: 'm',
        },
        ...{ overlays, caption: '', sensitivity: 0, created_at: now(), added_at: count },
      });
    }
  },
  'Moments with large drawings'({ db }, { one }) {
    // Stored directly, a drawing can have twice the points of the one in a story: 60,000, or about
    // 780,000 characters.
    const pts = Array(2 * POINTS).fill([0.25, 0.125]);
    const edit = { overlays: [{ type: 'draw', strokes: [{ pts, color: '#fff', width: 6 }] }] };
    for (let count = 0; count < MOMENTS; count += 1) storeMoment(db, one.id, `drawn${count}`, edit);
  },
};

/**
 * The id also serves as source and as medium, though nothing is uploaded under it. Each id must
 * therefore be new.
 */
function storeMoment(db: Db, author: string, id: string, edit: object) {
  const created_at = now();
  db.insert('moments', {
    ...{ id, author_id: author, source_id: id, media_id: id, media_kind: 'image', duration_s: 0 },
    ...{ caption: '', tags: '[]', edit: JSON.stringify(edit), created_at, ready_at: created_at },
  });
}

/** In a highlight that was made before they had an end. */
const KEPT = sized(285, 10);

/**
 * Each runs in the sender's process and is over when its promise is. The names also serve as the
 * child's argument, as keys into STORED and in the printed lines; one that differs from its entry
 * in STORED would run without its data, and no error would say so.
 */
const LOADS: Record<string, (start: Start) => Promise<unknown>> = {
  nothing: () => wait(QUIET_MS),
  async 'call signals'({ address, one, other, room }) {
    const signal = (length: number) => ({
      ...{ token: one.token, room, kind: 'offer' },
      payload: { type: 'offer', sdp: 'x'.repeat(length) },
    });
    // Both requests are turned into text once, so that the sender's time goes into sending.
    const [fit, unfit] = [SIGNAL_SIGNS, TOO_LONG_SIGNS].map((length) => asked(signal(length)));
    const poll = async () => {
      // Reads the log from its beginning to its end: a reply with cursor 7 and 3 events leads to
      // after=7, and the first empty one ends the loop. events starts at 1 only to let the first
      // request through.
      for (let after = 0, events = 1; events > 0;) {
        const reply = await fetch(`${address}/poll?after=${after}`, {
          headers: { 'X-Auth-Token': other.token },
        });
        const batch = (await reply.json()) as { cursor: number; events: unknown[] };
        [after, events] = [batch.cursor, batch.events.length];
      }
    };
    const send = async (index: number) => (await fetch(`${address}/signal`, index % 2 ? fit : unfit)).text();
    await many(SIGNALS, send);
    // Only now, when all signals are sent, so that each of the four readers goes through the whole
    // log.
    await Promise.all(Array.from({ length: POLLS }, poll));
  },
  async 'log-ins'({ address }) {
    await many(LOG_INS, async (index) => {
      const body = { identifier: `nobody${index}`, password: 'a guess of it' };
      return (await fetch(`${address}/auth/login`, asked(body))).text();
    });
  },
  async 'a video full of places'({ address, one }) {
    const box = (name: string, inside: Buffer) => {
      // A box starts with its length in 4 bytes, which counts these 8 bytes too, and 4 letters of
      // its type: 8 bytes inside give a length of 16.
      const head = Buffer.alloc(8);
      head.writeUInt32BE(inside.length + 8);
      head.write(name, 4, 'latin1');
      return Buffer.concat([head, inside]);
    };
    const places = Buffer.alloc(PLACES * 18, '+48.8577+002.2950/');
    // A box written by hand: 4 bytes of length, 4 of name, 8 zeros, 'vide' and 12 zeros are 32,
    // the 0x20 at its start. latin1 keeps each character one byte.
    const track = Buffer.from('\0\0\0\x20hdlr\0\0\0\0\0\0\0\0vide\0\0\0\0\0\0\0\0\0\0\0\0', 'latin1');
    const video = Buffer.concat([
      box('ftyp', Buffer.from('isom\0\0\0\0')),
      box('moov', Buffer.concat([track, box('udta', places)])),
    ]);
    await Promise.all([video, video].map((each) => upload(address, one.token, each)));
  },
  'a highlight without end': ({ address, one }) =>
    again(AT_ONCE, () => send(address, '/highlights/get', { token: one.token, highlight_id: 'long' })),
  async 'stories with large drawings'({ address, one }) {
    const pts = Array(POINTS).fill([0.25, 0.125]);
    const overlays = [{ type: 'draw', strokes: [{ pts, color: '#fff', width: 6 }] }];
    const { media_id } = await upload(address, one.token, PIXEL);
    const story = asked({ token: one.token, media_id, kind: 'image', overlays });
    const tell = async () => (await fetch(`${address}/stories/create`, story)).text();
    await many(STORIES, tell);
  },
  async 'pings of ever new pages'({ address, one }) {
    await again(AT_ONCE, async (index) => {
      const headers = { 'X-Auth-Token': one.token, 'X-Page': `page${index}` };
      await send(address, '/presence/ping', { token: one.token }, headers['X-Page']);
      // Every tenth page also polls, under the same name as its ping.
      if (index % 10 === 0) await (await fetch(`${address}/poll?after=-1`, { headers })).text();
    });
    // The sender has to live on here, as the waiter measures only until it ends. So the forgetting
    // of all those pages falls into the measured time.
    await wait(SILENT_MS);
  },
  async 'polls of a long log'({ address, one }) {
    await again(HELD_POLLS, async (index) => {
      const headers = { 'X-Auth-Token': one.token, 'X-Page': index % 2 ? OWN_PAGE : 'another' };
      await (await fetch(`${address}/poll?after=0`, { headers })).text();
    });
  },
  async 'reports of long texts'({ address, one, third }) {
    const report = { token: third.token, post_id: 'reported', reason: 'child_safety' };
    // Meanwhile a moderator looks at the queue, which holds what was reported before.
    const look = () => send(address, '/admin/reports', { token: one.token, status: 'open' });
    await Promise.all([again(AT_ONCE, () => send(address, '/visual/report', report)), again(1, look)]);
  },
  async 'Moments with large drawings'({ address, one }) {
    await again(AT_ONCE, () => send(address, '/visual/user', { token: one.token, user_id: one.id }));
  },
  async 'calls from ever new pages'({ address, one, other }) {
    const invite = { token: one.token, user_id: other.id };
    await again(AT_ONCE, (index) => send(address, '/call/invite', invite, `page${index}`));
  },
  async 'small uploads'({ address, one }) {
    await again(UPLOADS_AT_ONCE, () => upload(address, one.token, PIXEL));
  },
};
const WAITS = 'waits';

/**
 * Up to AT_ONCE workers share one counter. begun++ happens before anything is awaited, so no two
 * get the same index; with 20 to do, 30 of the 50 end at once. The first failure rejects the
 * whole.
 */
async function many(count: number, work: (index: number) => Promise<unknown>): Promise<void> {
  let begun = 0;
  const go = async () => {
    while (begun < count) await work(begun++);
  };
  await Promise.all(Array.from({ length: AT_ONCE }, go));
}

/** The same for a while, with so many at once. */
async function again(atOnce: number, work: (index: number) => Promise<unknown>): Promise<void> {
  const end = Date.now() + LOAD_MS;
  let begun = 0;
  const go = async () => {
    while (Date.now() < end) await work(begun++);
  };
  await Promise.all(Array.from({ length: atOnce }, go));
}

/** Looks at their notifications and at a picture, again and again. */
async function waits({ address, other, picture }: Start) {
  const times: number[] = [];
  let isOver = false;
  // The message with the start has been taken by then, so the next one, whatever it says, is the
  // end.
  process.once('message', () => (isOver = true));
  const look = async () => {
    const start = performance.now();
    // Both answers are read to their end, so the slower of the two decides the time.
    await Promise.all([
      fetch(`${address}/notifications/list`, asked({ token: other.token })).then((reply) => reply.text()),
      fetch(address + picture).then((reply) => reply.arrayBuffer()),
    ]);
    return performance.now() - start;
  };
  // Not counted, so that the cost of the first connections stays out of the times.
  await look();
  process.send!('ready');
  // No message can come in between 'ready' and this first check, so there is at least one time to
  // report.
  while (!isOver) {
    times.push(await look());
    await wait(BETWEEN_CALLS_MS);
  }
  process.send!(times);
}

const PIXEL = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==',
  'base64',
);

function asked(body: object) {
  return { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) };
}

/**
 * Reads the reply whatever its status, so a refusal counts as an answer; caller() and upload()
 * throw on one.
 */
async function send(address: string, path: string, body: object, page = 'phone') {
  const { headers, ...call } = asked(body);
  return (await fetch(address + path, { ...call, headers: { ...headers, 'X-Page': page } })).text();
}

function caller(address: string) {
  return async (path: string, body: object) => {
    const reply = await fetch(address + path, asked(body));
    if (!reply.ok) throw new Error(`${path}: ${await reply.text()}`);
    return reply.json();
  };
}

async function upload(address: string, token: string, bytes: Buffer) {
  const headers = { 'Content-Type': 'application/octet-stream', 'X-Auth-Token': token };
  const reply = await fetch(`${address}/media/upload`, {
    method: 'POST',
    headers,
    body: new Uint8Array(bytes),
  });
  if (!reply.ok) throw new Error(await reply.text());
  return (await reply.json()) as { media_id: string };
}

const [role] = process.argv.slice(2);
if (role) {
  process.once('message', (start: Start) => {
    // Disconnecting lets the child end with 0. An error ends it with 1, which ended() passes on to
    // the exit code of the whole run.
    (role === WAITS ? waits(start) : LOADS[role]!(start)).then(
      () => process.disconnect(),
      (error: unknown) => {
        console.error(error);
        process.exit(1);
      },
    );
  });
} else {
  // Stays at the end of the file: main() uses constants such as LOADS and PIXEL, which must have
  // their values by then.
  void main();
}
