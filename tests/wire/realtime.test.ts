/*
 * Runs the app's long poll against a real server through an HTTP proxy that can truncate, delay or
 * refuse. The tests steer the proxy through one shared object, which also counts polls, and emit
 * events directly on the server. A patched setTimeout shortens the pause after a failure and
 * counts it, so outages pass quickly. What the phone heard is then compared with what was sent.
 */
import { createServer, request, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { setServerUrl } from '#/config';
import type { PollEvent } from '#/contract/events';
import { begin, createShellCore } from '#/screens/shell/core';
import { runLongPoll } from '#/screens/shell/longPoll';
import { withServer } from './server';

// The app counts as active throughout, and nothing ever reports a change.
vi.mock('#/platform/appState', () => ({ activity: () => 'active', onActivity: () => () => undefined }));

const server = withServer();

/** Stands between the app and the server, and cuts or delays as a bad network does. */
const network = { cuts: 0, replies: 0, polls: 0, reachable: true, proxy: null as Server | null };

beforeAll(async () => {
  const proxy = createServer((incoming, outgoing) => {
    // Counted before the reachability check, so polls that fail during an outage count too.
    if (incoming.url?.startsWith('/poll')) network.polls += 1;
    if (!network.reachable) {
      incoming.socket.destroy();
      return;
    }
    const { method, headers, url } = incoming;
    const forwarded = request(`${server.address}${url}`, { method, headers }, (reply) => {
      const chunks: Buffer[] = [];
      reply.on('data', (chunk: Buffer) => chunks.push(chunk));
      reply.on('end', () => {
        const body = Buffer.concat(chunks);
        // The server has answered, and the phone hears half of it or nothing.
        const isNews = url?.startsWith('/poll') && body.includes('"type"');
        // The counter moves only for replies with events while cuts remain. Of each three such
        // replies the first two are cut and the third passes, so fifty cuts are used up at the
        // 74th.
        if (isNews && network.cuts > 0 && (network.replies += 1) % 3 > 0) {
          network.cuts -= 1;
          // The full length is announced but at least one byte is held back, so the phone can tell
          // that the reply is incomplete.
          outgoing.writeHead(reply.statusCode ?? 500, { ...reply.headers, 'content-length': body.length });
          outgoing.write(body.subarray(0, Math.floor(Math.random() * body.length)));
          setTimeout(() => outgoing.destroy(), 2);
          return;
        }
        setTimeout(
          () => outgoing.writeHead(reply.statusCode ?? 500, reply.headers).end(body),
          Math.random() * 8,
        );
      });
    });
    forwarded.on('error', () => outgoing.destroy());
    // When the phone's connection ends, the server's side must end too; otherwise the server would
    // go on believing that somebody listens.
    outgoing.on('close', () => forwarded.destroy());
    incoming.pipe(forwarded);
  });
  await new Promise<void>((ready) => proxy.listen(0, '127.0.0.1', ready));
  network.proxy = proxy;
  await setServerUrl(`http://127.0.0.1:${(proxy.address() as AddressInfo).port}`);
});
afterAll(() => void network.proxy?.close());

/**
 * Kept before any patching: the replacement calls it, and each test ends by putting it back.
 */
const realTimeout = globalThis.setTimeout;

/** How long the phone waits after a call that failed. */
const PAUSE_MS = 2000;

/** These waits are a hundred times shorter, and counted. */
function hurry() {
  const waits = { count: 0 };
  globalThis.setTimeout = ((run: () => void, ms = 0, ...values: []) => {
    // Waits are recognised by their exact length. One of 2000 ms becomes 20 ms and is counted;
    // others keep their time.
    if (ms !== PAUSE_MS) return realTimeout(run, ms, ...values);
    waits.count += 1;
    return realTimeout(run, ms / 100, ...values);
  }) as typeof setTimeout;
  return waits;
}
afterEach(() => {
  globalThis.setTimeout = realTimeout;
});

/** Until the phone has asked so many times. */
const asked = (polls: number) =>
  vi.waitFor(() => expect(network.polls).toBeGreaterThanOrEqual(polls), { timeout: 60_000, interval: 2 });

async function listen(name: string) {
  const session = await server.newAccount(name);
  const core = createShellCore({ session } as never);
  begin(core);
  const heard: string[] = [];
  const stop = runLongPoll(core, async (event: PollEvent) => {
    if (event.type === 'highlights') heard.push(event.owner_id);
  });
  // A second poll shows that polling is under way. The count runs from its last reset, so a later
  // test has to zero it before calling this.
  await vi.waitFor(() => expect(network.polls).toBeGreaterThan(1), 15_000);
  return { userId: session.user.user_id, heard, stop };
}

test('a thousand events arrive once and in order over fifty cuts', async () => {
  hurry();
  const { userId, heard, stop } = await listen('Listener One');
  network.cuts = 50;
  let next = network.polls + 1;
  const sent = Array.from({ length: 1000 }, (_, number) => `event ${number}`);
  for (const [number, owner_id] of sent.entries()) {
    server.app.events.emit(userId, { type: 'highlights', owner_id });
    if (number % 5 === 0) await new Promise((go) => setTimeout(go, 12));
    // After every tenth event the loop waits for a poll newer than the last one it saw. That
    // spreads the thousand events over at least a hundred polls, rather than a few large replies
    // that would leave cuts unused.
    if (number % 10 < 9) continue;
    await asked(next);
    next = network.polls + 1;
  }
  await vi.waitFor(() => expect(heard.length).toBeGreaterThanOrEqual(1000), 15_000);
  stop();
  // Unused cuts would mean that the phone had an easier time than the test claims.
  expect(network.cuts).toBe(0);
  // Comparing whole lists catches a lost, doubled or misplaced event alike.
  expect(heard).toEqual(sent);
});

test('without network it asks every two seconds, and hears what it missed', async () => {
  const waits = hurry();
  network.polls = 0;
  const { userId, heard, stop } = await listen('Listener Two');
  const isListening = () => server.app.events.isListening(userId);
  await vi.waitFor(() => expect(isListening()).toBe(true), 15_000);
  network.reachable = false;
  // Both counters start together, before the open poll is broken, so that they describe the same
  // outage.
  network.polls = waits.count = 0;
  network.proxy?.closeAllConnections();
  await vi.waitFor(() => expect(isListening()).toBe(false), 15_000);
  // Nobody is listening at this moment, so the event can arrive only if the server keeps it for a
  // later poll.
  server.app.events.emit(userId, { type: 'highlights', owner_id: 'missed' });
  await asked(20);
  // The broken poll is followed by a pause as well, so twenty polls have at least twenty pauses
  // before them. Fewer would mean retries without waiting.
  expect(waits.count).toBeGreaterThanOrEqual(network.polls);
  expect(heard).toEqual([]);
  network.reachable = true;
  await vi.waitFor(() => expect(heard).toEqual(['missed']), 15_000);
  await vi.waitFor(() => expect(isListening()).toBe(true), 15_000);
  stop();
  await vi.waitFor(() => expect(isListening()).toBe(false), 15_000);
});
