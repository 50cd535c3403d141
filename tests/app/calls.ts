import type { Body, Path, Reply } from '#/contract';
import type { SessionReply } from '#/contract/auth';
import type { UploadReply } from '#/contract/media';
import type { TestServer } from '../server';

type Address = Pick<TestServer, 'address'>;
type Token = Pick<SessionReply, 'token'>;

export type Calls = <P extends Path>(path: P, body: Body<P>) => Promise<Reply<P>>;

/** What somebody does on a phone that the test doesn't show. */
export function callsOf({ address }: Address, { token }: Token): Calls {
  return async (path, body) => {
    const reply = await fetch(address + path, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ ...body, token }),
    });
    if (!reply.ok) throw new Error(`${path}: ${await reply.text()}`);
    return await reply.json();
  };
}

/** Answers the id of the file. */
export async function upload({ address }: Address, { token }: Token, type: string, bytes: Uint8Array) {
  const reply = await fetch(`${address}/media/upload`, {
    method: 'POST',
    headers: { 'X-Auth-Token': token, 'X-Media-Type': type, 'Content-Type': 'application/octet-stream' },
    body: new Uint8Array(bytes),
  });
  if (!reply.ok) throw new Error(`upload: ${await reply.text()}`);
  return ((await reply.json()) as UploadReply).media_id;
}

/** The body of "/dm/send" for a few words. */
export function message({ user }: Pick<SessionReply, 'user'>, text: string): Body<'/dm/send'> {
  const nothing = {
    thread_id: null,
    meta: null,
    media_id: null,
    story_id: null,
    post_id: null,
    reply_to: null,
  };
  return { ...nothing, username: user.username, kind: 'text', text, duration_s: 0, note_reply: false };
}
