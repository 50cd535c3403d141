// Two hundred phones listen while a hundred messages a second are sent: how soon is each told, and is any lost or doubled?
// The phones are a process of their own, so that they don't take the server's time.
import { fork } from 'node:child_process';
import { setTimeout as wait } from 'node:timers/promises';
import type { PollReply } from '#/contract/events';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';

/**
 * Has to be even, because phones are paired by their index, and is best a multiple of `AT_ONCE`,
 * since accounts are made in whole batches.
 */
const PHONES = sized(200, 16);
const MESSAGES_PER_SECOND = 100;
const SECONDS = sized(20, 1);
const AT_ONCE = 8;
/** What hasn't come by then is lost. */
const LAST_CALL_MS = 3_000;

interface Phone {
  token: string;
  id: string;
  username: string;
}

async function main() {
  const server = await startServer();
  const phones: Phone[] = [];
  while (phones.length < PHONES) {
    // The names go on from the accounts already there, so the second batch starts at phone8 and no
    // name comes twice.
    const names = Array.from({ length: AT_ONCE }, (_, index) => `phone${phones.length + index}`);
    const accounts = await Promise.all(names.map((name) => server.newAccount(name)));
    phones.push(...accounts.map(({ token, user }) => ({ token, id: user.user_id, username: user.username })));
  }
  // Starts this same file again with the address as its argument, which makes it take the other
  // branch at the end. The phones go over as a message.
  const clients = fork(__filename, [server.address]);
  clients.send(phones);
  const status = await new Promise((resolve) => clients.once('exit', resolve));
  // A process ended by a signal has null for its status, which counts as failed too.
  if (status !== 0) process.exitCode = 1;
  await server.close();
}

/** Neighbours follow each other, and so write to each other without a request. */
async function measure(address: string, phones: Phone[]) {
  const sentAt = new Map<string, number>();
  const heard = new Map<string, number>();
  const waits: number[] = [];
  let listening = true;

  async function call(path: string, body: object): Promise<void> {
    const reply = await fetch(address + path, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    });
    if (!reply.ok) throw new Error(`${path}: ${await reply.text()}`);
    // The body is read though nobody needs it, so that the connection is free for the next call.
    await reply.arrayBuffer();
  }

  async function listen({ token, id }: Phone): Promise<void> {
    // The first poll asks for no wait and only fetches the cursor. Later ones wait for news and
    // pass on the cursor of the reply before, so they continue where it ended.
    let after = -1;
    while (listening) {
      const query = `user_id=${id}&after=${after}&wait=${after < 0 ? 0 : 2}`;
      const reply = await fetch(`${address}/poll?${query}`, { headers: { 'X-Auth-Token': token } });
      const { cursor, events } = (await reply.json()) as PollReply;
      after = cursor;
      for (const event of events) {
        if (event.type !== 'dm' || !event.message) continue;
        const { text } = event.message;
        heard.set(text, (heard.get(text) ?? 0) + 1);
        // Sender and listener live in one process, so both times come from the same clock.
        waits.push(performance.now() - (sentAt.get(text) ?? NaN));
      }
    }
  }

  // Flips the lowest bit, which pairs 0 with 1 and 6 with 7, and gives back the first index when
  // applied twice.
  const peerOf = (index: number) => phones[index ^ 1] as Phone;
  for (const [index, { token }] of phones.entries()) {
    await call('/follow', { token, username: peerOf(index).username, on: true });
  }
  const listeners = phones.map(listen);
  // Gives the first polls time to return, so that the listeners have their cursors before anything
  // is sent.
  await wait(500);

  const calls: number[] = [];
  const sends: Promise<void>[] = [];
  const start = performance.now();
  for (let count = 0; count < MESSAGES_PER_SECOND * SECONDS; count += 1) {
    // The time is counted from the start, not from the message before: message 250 is due at 2,500
    // ms. A late one goes out at once and doesn't push back the rest.
    await wait(Math.max(0, start + (count * 1000) / MESSAGES_PER_SECOND - performance.now()));
    // 7 shares no factor with 200 or 16, so each phone sends once before one sends again.
    const index = (count * 7) % phones.length;
    const text = `message ${count}`;
    const sent = performance.now();
    // Set before the call, because the peer may hear of the message before the sender has its
    // reply. The text is the key and must be unique.
    sentAt.set(text, sent);
    const { token } = phones[index] as Phone;
    const message = { kind: 'text', text, username: peerOf(index).username };
    // Not awaited here, or slow replies would lower the rate.
    sends.push(call('/dm/send', { token, ...message }).then(() => void calls.push(performance.now() - sent)));
  }
  await Promise.all(sends);
  await wait(LAST_CALL_MS);
  // The listeners stop only after the last call; each still finishes the poll it is in.
  listening = false;
  await Promise.all(listeners);

  print('sending a message, 99 of 100', percentile(calls, 0.99), 'ms');
  print('its event at the peer, median', percentile(waits, 0.5), 'ms');
  print('its event at the peer, 99 of 100', percentile(waits, 0.99), 'ms');
  print('events lost', sentAt.size - heard.size, '');
  print('events doubled', [...heard.values()].filter((times) => times > 1).length, '');
}

const [address] = process.argv.slice(2);
// With an address this is the process of the phones, without one it is the server's. The exit code
// tells the server's side whether the measuring worked.
if (address) {
  process.once('message', (phones: Phone[]) => {
    measure(address, phones).then(
      () => process.exit(0),
      (error: unknown) => {
        console.error(error);
        process.exit(1);
      },
    );
  });
} else {
  void main();
}
