// From one account's call to the other's receipt of the event, over HTTP as the client does it.
import { startServer } from '../../tests/server';
import { percentile, print } from '../figures';

const ROUNDS = 300;

async function main() {
  const server = await startServer();
  const [anna, bo] = [await server.newAccount('Anna'), await server.newAccount('Bodil')];

  const poll = async (after: number) => {
    const query = `user_id=${bo.user.user_id}&after=${after}&wait=25`;
    const reply = await fetch(`${server.address}/poll?${query}`, { headers: { 'X-Auth-Token': bo.token } });
    return (await reply.json()) as { cursor: number; events: unknown[] };
  };
  const call = (path: string, body: object) =>
    fetch(server.address + path, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ token: anna.token, ...body }),
    });

  const waits: number[] = [];
  let { cursor } = await poll(-1);
  for (let round = 0; round < ROUNDS; round += 1) {
    const next = poll(cursor);
    const sent = performance.now();
    await call('/follow', { username: bo.user.username, on: round % 2 === 0 });
    if (round % 2 === 1) {
      // Unfollowing tells nobody; the poll goes on into the next round.
      await call('/follow', { username: bo.user.username, on: true });
    }
    cursor = (await next).cursor;
    waits.push(performance.now() - sent);
  }
  print('event at the other account, median', percentile(waits, 0.5), 'ms');
  print('event at the other account, 99 of 100', percentile(waits, 0.99), 'ms');
  await server.close();
}

void main();
