/*
 * Gives wire tests signed-in accounts that can report their events. Both a new account and a
 * second sign-in end in one closure, which keeps its own poll cursor, so two phones on one account
 * hear independently. Groups of friends are built from new phones and drained before they are
 * handed over.
 */
import { AuthClient } from '#/authClient';
import type { SessionReply } from '#/contract/auth';
import type { PollEvent, PollReply } from '#/contract/events';
import { social } from '#/social';
import { PASSWORD, type TestServer } from '../server';

export type Phone = Awaited<ReturnType<typeof newPhone>>;

/**
 * The counter only grows, so a name used twice still makes two accounts: "Anna" may become "Anna1"
 * and later "Anna2".
 */
let count = 0;

/** A new account on a phone that listens, and tells what came since it was last asked. */
export async function newPhone(server: TestServer, name: string) {
  return listen(server, await server.newAccount(`${name}${(count += 1)}`));
}

/** Another one that is signed in to the same account. */
export async function secondPhone(server: TestServer, { name }: Phone) {
  return listen(server, (await new AuthClient(server.address).login(name, PASSWORD)) as SessionReply);
}

async function listen(server: TestServer, { token, user }: SessionReply) {
  const ask = async (after: number): Promise<PollReply> => {
    const query = `user_id=${user.user_id}&after=${after}&wait=0`;
    const reply = await fetch(`${server.address}/poll?${query}`, { headers: { 'X-Auth-Token': token } });
    return (await reply.json()) as PollReply;
  };
  // This first reply only supplies the starting cursor; events in it are dropped.
  let { cursor } = await ask(-1);
  const heard = async (): Promise<PollEvent[]> => {
    const batch = await ask(cursor);
    cursor = batch.cursor;
    // The cursor has already moved past the presence events dropped here.
    return batch.events.filter(({ type }) => type !== 'presence');
  };
  return { token, id: user.user_id, name: user.username, heard };
}

/** People who all follow each other. */
export async function friends<const Names extends string[]>(
  server: TestServer,
  ...names: Names
): Promise<{ [Place in keyof Names]: Phone }> {
  const phones = await Promise.all(names.map((name) => newPhone(server, name)));
  for (const { token, id } of phones) {
    // Three people make six follows, one after another.
    for (const other of phones)
      if (other.id !== id) await social.follow(token, { username: other.name }, true);
  }
  // Must come after the follows, whose events would otherwise show up in a test's first answer.
  await Promise.all(phones.map((phone) => phone.heard()));
  return phones as { [Place in keyof Names]: Phone };
}
