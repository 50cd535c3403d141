// From one account's call to the other's receipt of the event, over HTTP as the client does it.
import type { PollReply } from '#/contract/events';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';

/**
 * Two accounts are first joined in a call, then one sends signals while the other polls. The
 * cursor is the thread through it all: each reply hands over the position from which the next poll
 * asks, so a round sees only what is new. Rounds run strictly one after another.
 */
const ROUNDS = sized(300, 10);

async function main() {
  const server = await startServer();
  const [anna, bo] = [await server.newAccount('Anna'), await server.newAccount('Bodil')];

  const poll = async (after: number) => {
    const query = `user_id=${bo.user.user_id}&after=${after}&wait=25`;
    const reply = await fetch(`${server.address}/poll?${query}`, { headers: { 'X-Auth-Token': bo.token } });
    return (await reply.json()) as PollReply;
  };
  const call = async (token: string, path: string, body: object) => {
    const reply = await fetch(server.address + path, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ token, ...body }),
    });
    if (!reply.ok) throw new Error(`${path}: ${await reply.text()}`);
    return (await reply.json()) as { room: string };
  };

  // Within a call every signal is an event for the other side.
  const { cursor: start } = await poll(-1);
  const { room } = await call(anna.token, '/call/invite', { to_username: bo.user.username, video: false });
  await call(bo.token, '/call/accept', { room });
  // Takes in what the invitation and its acceptance left for Bodil, so the first round doesn't
  // start with old events.
  let { cursor } = await poll(start);

  const waits: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    // The poll goes out before the signal and is awaited after it, so the time measured is that of
    // a waiting request being answered, with the sender's own call included.
    const next = poll(cursor);
    const sent = performance.now();
    await call(anna.token, '/signal', { room, kind: 'ice', payload: { candidate: `candidate ${round}` } });
    const reply = await next;
    // None or several events would mean that a wait belongs to something other than this round's
    // signal, so the run stops.
    if (reply.events.length !== 1) throw new Error(`round ${round} brought ${reply.events.length} events`);
    cursor = reply.cursor;
    waits.push(performance.now() - sent);
  }
  print('event at the other account, median', percentile(waits, 0.5), 'ms');
  print('event at the other account, 99 of 100', percentile(waits, 0.99), 'ms');
  await server.close();
}

void main();
