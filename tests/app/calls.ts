import type { Body, Path, Reply } from '#/contract';
import type { SessionReply } from '#/contract/auth';
import type { TestServer } from '../server';

/** What somebody does on a phone that the test doesn't show. */
export function callsOf({ address }: TestServer, { token }: SessionReply) {
  return async <P extends Path>(path: P, body: Body<P>): Promise<Reply<P>> => {
    const reply = await fetch(address + path, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ ...body, token }),
    });
    if (!reply.ok) throw new Error(`${path}: ${await reply.text()}`);
    return (await reply.json()) as Reply<P>;
  };
}
