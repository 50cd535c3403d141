// One person sends as much as they can: how long does somebody else wait for an answer meanwhile?
// Whoever sends and whoever waits are processes of their own, so that they don't take the server's time.
import { fork, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import { hasFfmpeg } from '../../server/media/video';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';

const SIGNALS = sized(950, 50);
const SIGNAL_SIGNS = 39_000;
const TOO_LONG_SIGNS = 200_000;
const POLLS = 4;
/** As many connections as a phone never has. */
const AT_ONCE = 50;
const LOG_INS = sized(400, 20);
const PLACES = sized(1_500_000, 10_000);
const STORIES = sized(100, 12);
/** Just below what one story may hold. */
const POINTS = 30_000;
const QUIET_MS = sized(2000, 100);
const BETWEEN_CALLS_MS = 10;

interface Start {
  address: string;
  /** Who sends, and somebody else. */
  one: Person;
  other: Person;
  room: string;
  /** A picture that the other one looks at. */
  picture: string;
}
interface Person {
  token: string;
  id: string;
}

async function main() {
  const server = await startServer();
  // As at a server's start: looking for the program holds everything up.
  hasFfmpeg();
  const [one, other] = await Promise.all(
    ['Anna', 'Bodil'].map(async (name) => {
      const { token, user } = await server.newAccount(name);
      return { token, id: user.user_id };
    }),
  );
  const call = caller(server.address);
  const { room } = (await call('/call/invite', { token: one!.token, to_username: 'bodil' })) as {
    room: string;
  };
  await call('/call/accept', { token: other!.token, room });
  await call('/follow', { token: other!.token, username: 'anna', on: true });
  const { media_id } = await upload(server.address, one!.token, PIXEL);
  const key = server.app.media.keyOf(other!.id);
  const picture = `/media/${media_id}?k=${key}`;
  const start = { address: server.address, one, other, room, picture };

  for (const load of Object.keys(LOADS)) {
    const [sender, waiter] = [load, WAITS].map((role) => fork(__filename, [role]));
    const begun = once(waiter!, 'message');
    waiter!.send(start);
    await begun;
    sender!.send(start);
    await ended(sender!);
    const [times] = (await Promise.all([once(waiter!, 'message'), waiter!.send('enough')]))[0] as [number[]];
    await ended(waiter!);
    print(`${load}: others wait, median`, percentile(times, 0.5), 'ms');
    print(`${load}: others wait, longest`, Math.max(...times), 'ms');
  }
  const tray = await fetch(`${server.address}/stories/tray`, asked({ token: other!.token }));
  print("all stories in a follower's start", (await tray.text()).length / 1024 ** 2, 'MB');
  await server.close();
}

async function ended(child: ChildProcess) {
  if (child.exitCode === null) await once(child, 'exit');
  if (child.exitCode !== 0) process.exitCode = 1;
}

const LOADS: Record<string, (start: Start) => Promise<unknown>> = {
  nothing: () => wait(QUIET_MS),
  async 'call signals'({ address, one, other, room }) {
    const signal = (length: number) => ({
      ...{ token: one.token, room, kind: 'offer' },
      payload: { type: 'offer', sdp: 'x'.repeat(length) },
    });
    const [fit, unfit] = [SIGNAL_SIGNS, TOO_LONG_SIGNS].map((length) => asked(signal(length)));
    const poll = async () => {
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
      const head = Buffer.alloc(8);
      head.writeUInt32BE(inside.length + 8);
      head.write(name, 4, 'latin1');
      return Buffer.concat([head, inside]);
    };
    const places = Buffer.alloc(PLACES * 18, '+48.8577+002.2950/');
    const track = Buffer.from('\0\0\0\x20hdlr\0\0\0\0\0\0\0\0vide\0\0\0\0\0\0\0\0\0\0\0\0', 'latin1');
    const video = Buffer.concat([
      box('ftyp', Buffer.from('isom\0\0\0\0')),
      box('moov', Buffer.concat([track, box('udta', places)])),
    ]);
    await Promise.all([video, video].map((each) => upload(address, one.token, each)));
  },
  async 'stories with large drawings'({ address, one }) {
    const pts = Array(POINTS).fill([0.25, 0.125]);
    const overlays = [{ type: 'draw', strokes: [{ pts, color: '#fff', width: 6 }] }];
    const { media_id } = await upload(address, one.token, PIXEL);
    const story = asked({ token: one.token, media_id, kind: 'image', overlays });
    const tell = async () => (await fetch(`${address}/stories/create`, story)).text();
    await many(STORIES, tell);
  },
};
const WAITS = 'waits';

async function many(count: number, work: (index: number) => Promise<unknown>): Promise<void> {
  let begun = 0;
  const go = async () => {
    while (begun < count) await work(begun++);
  };
  await Promise.all(Array.from({ length: AT_ONCE }, go));
}

/** Looks at their notifications and at a picture, again and again. */
async function waits({ address, other, picture }: Start) {
  const times: number[] = [];
  let isOver = false;
  process.once('message', () => (isOver = true));
  const look = async () => {
    const start = performance.now();
    await Promise.all([
      fetch(`${address}/notifications/list`, asked({ token: other.token })).then((reply) => reply.text()),
      fetch(address + picture).then((reply) => reply.arrayBuffer()),
    ]);
    return performance.now() - start;
  };
  await look();
  process.send!('ready');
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
    (role === WAITS ? waits(start) : LOADS[role]!(start)).then(
      () => process.disconnect(),
      (error: unknown) => {
        console.error(error);
        process.exit(1);
      },
    );
  });
} else {
  void main();
}
