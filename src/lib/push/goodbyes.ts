import { AuthClient, looksExpired } from '#/authClient';
import { SERVER_URL } from '#/config';
import * as kv from '#/platform/kv';
import type { Session } from '#/sessionStore';
import { dropSecret, putSecret, readSecret } from '#/tokenStore';
import { newClientId } from '../clientId';
import { NoAnswer } from '../insist';
import { changeText } from '../keepText';
import { takeBackGivenUp } from '../posting/publication';

/** A session that its user has ended on this phone, while the server may not know of it. Its token is stored apart. */
interface Goodbye {
  id: string;
  user_id: string;
  /** The same user is signed in here, with another session. */
  isHere: boolean;
  /** The address of the server that the session is for. Older versions noted none. */
  server?: string;
}

const KEY = 'kivo.goodbyes.v1';
const AGAIN_MS = 15_000;
const secretOf = (id: string) => `goodbye.${id}`;

const kept = new Map<string, Goodbye & { token: string }>();
/** The server has refused to end these sessions: they are tried again at the next start. */
const refused = new Set<string>();
let loading: Promise<void> | null = null;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Whether the account has left this phone, and the server still sends it what is meant for that account. */
export function isLeaving(userId: unknown): boolean {
  return [...kept.values()].some(({ user_id, isHere }) => user_id === userId && !isHere);
}

/** Reads the goodbyes of earlier runs of the app. */
export function loadGoodbyes(): Promise<void> {
  loading ??= load().catch(() => undefined);
  return loading;
}

/** Keeps a session that has ended here until the server knows. */
export async function keepGoodbye({ token, user }: Session, isHere = false): Promise<void> {
  const goodbye = { id: newClientId(), user_id: user.user_id, isHere, server: SERVER_URL };
  kept.set(goodbye.id, { ...goodbye, token });
  await putSecret(secretOf(goodbye.id), token);
  await change((held) => [...held, goodbye]);
}

/** The user has signed in here again, and wants to hear of the account. */
export async function cameBack(userId: string): Promise<void> {
  await loadGoodbyes();
  if (!isLeaving(userId)) return;
  const here = <Held extends Goodbye>(each: Held) =>
    each.user_id === userId ? { ...each, isHere: true } : each;
  for (const each of kept.values()) kept.set(each.id, here(each));
  await change((held) => held.map(here));
}

const isForServer = ({ server = SERVER_URL }: Goodbye) => server === SERVER_URL;

/**
 * Tells each session's own server, as no other one gets its token, again and again if it can't be reached. Settles after
 * the first try.
 */
export async function sayGoodbyes(): Promise<void> {
  await loadGoodbyes();
  const open = () => [...kept.values()].filter(({ id }) => !refused.has(id));
  await Promise.all(open().map(say));
  clearTimeout(timer);
  // A server that the phone has left may be gone for good: it is tried again at the next start, and when it sends a push.
  if (open().some(isForServer)) timer = setTimeout(() => void sayGoodbyes(), AGAIN_MS);
}

async function say({ id, user_id, token, server = SERVER_URL }: Goodbye & { token: string }): Promise<void> {
  const there = new AuthClient(server);
  try {
    // First takes back what the user has given up: nobody could do so after the log-out.
    await takeBackGivenUp(user_id, token, there.takeBack);
    await there.logout(token);
  } catch (error) {
    const isOver = looksExpired(error);
    if (!isOver && !(error instanceof NoAnswer)) refused.add(id);
    if (!isOver) return;
  }
  kept.delete(id);
  await change((held) => held.filter((each) => each.id !== id));
  await dropSecret(secretOf(id));
}

async function load(): Promise<void> {
  for (const goodbye of read(await kv.get(KEY))) {
    // One that can't be read now is there at the next start.
    const token = await readSecret(secretOf(goodbye.id)).catch(() => null);
    if (token) kept.set(goodbye.id, { ...goodbye, token });
    else if (token === '') await change((held) => held.filter(({ id }) => id !== goodbye.id));
  }
}

/** If the store fails, only this run knows of them. */
function change(next: (held: Goodbye[]) => Goodbye[]): Promise<void> {
  return changeText(KEY, (text) => JSON.stringify(next(read(text)))).catch(() => undefined);
}

function read(text: string | null): Goodbye[] {
  try {
    return (JSON.parse(text ?? '[]') as Goodbye[] | null) ?? [];
  } catch {
    return [];
  }
}
