import * as kv from '#/platform/kv';
import { social } from '#/social';
import { accountInForce, tokenInForce } from '../accountInForce';
import { newClientId } from '../clientId';
import { NoAnswer } from '../insist';
import { changeText } from '../keepText';
import { onServerBack } from '../serverBack';

/** One thing that is to become public, over all its tries. */
export interface Publication {
  /** `send` gets the id that every try carries. */
  publish: <Reply>(send: (clientId: string) => Promise<Reply>) => Promise<Reply>;
  /**
   * The author doesn't want it any more: it isn't sent again, and what has been sent without an answer is taken back, if
   * need be later.
   */
  giveUp: () => void;
}

/** Given up, and perhaps still public. */
interface GivenUp {
  client_id: string;
  /** In ms. */
  at: number;
}

/** Followed by the user's id. */
const KEY = 'kivo.givenUp.v1.';
/** The app may be closed for days. */
const KEPT_MS = 7 * 86_400_000;

/** How the work on a post ends that another has taken the place of, or that was given up. */
export const CANCELLED = 'cancelled';

/** Of the account in force. */
export function newPublication(clientId = newClientId()): Publication {
  const owner = accountInForce.get() ?? '';
  // Once another account is in force, the last one known has to do.
  let token = tokenInForce.get();
  const renewToken = () => {
    if (accountInForce.get() === owner) token = tokenInForce.get();
  };
  let mayBeThere = false;
  let isGivenUp = false;
  return {
    async publish(send) {
      if (isGivenUp) throw new Error(CANCELLED);
      renewToken();
      const mayHaveBeen = mayBeThere;
      mayBeThere = true;
      try {
        const reply = await send(clientId);
        mayBeThere = false;
        return reply;
      } catch (error) {
        mayBeThere = mayHaveBeen || error instanceof NoAnswer;
        throw error;
      }
    },
    giveUp() {
      if (isGivenUp) return;
      isGivenUp = true;
      renewToken();
      if (mayBeThere) void takeBack(owner, token, clientId);
    },
  };
}

/**
 * Takes back what the account has given up without reaching the server, also in an earlier run of the app. Fails only
 * if the server didn't answer: what it refuses once would be refused again.
 */
export async function takeBackGivenUp(userId: string, token: string): Promise<void> {
  const held = read(await kv.get(KEY + userId).catch(() => null));
  const tries = await Promise.allSettled(held.map(({ client_id }) => takeBackOne(userId, token, client_id)));
  for (const each of tries)
    if (each.status === 'rejected' && each.reason instanceof NoAnswer) throw each.reason;
}

/** Does so now and whenever the server is back. Answers the function that ends it. */
export function followGivenUp(userId: string, getToken: () => string): () => void {
  const send = () => void takeBackGivenUp(userId, getToken()).catch(() => undefined);
  send();
  return onServerBack(send);
}

async function takeBack(owner: string, token: string | null, client_id: string): Promise<void> {
  // Without a store it is known to this run alone.
  await change(owner, (held) => [...held, { client_id, at: Date.now() }]).catch(() => undefined);
  if (token) await takeBackOne(owner, token, client_id).catch(() => undefined);
}

async function takeBackOne(owner: string, token: string, clientId: string): Promise<void> {
  await social.takeBack(token, clientId);
  await change(owner, (held) => held.filter(({ client_id }) => client_id !== clientId));
}

function change(owner: string, next: (held: GivenUp[]) => GivenUp[]): Promise<void> {
  return changeText(KEY + owner, (text) => JSON.stringify(next(read(text))));
}

/** A clock that was set back makes them last longer, which does no harm. */
function read(text: string | null): GivenUp[] {
  try {
    const held = (JSON.parse(text ?? '[]') as GivenUp[] | null) ?? [];
    return held.filter(({ at }) => Date.now() - at < KEPT_MS);
  } catch {
    return [];
  }
}
