import * as kv from '#/platform/kv';
import { accountTag } from '../../accountTag';
import { changeText } from '../../keepText';
import { oldNameIn, tagOf, threadKey } from '../threadCache';
import { restored } from './outbox';
import { storedLists } from './storedLists';

/**
 * An own message that the user has given up although the server may have it. A restart and other tabs find it here.
 */
export interface AsideMessage {
  client_id: string;
  fate: 'unsend' | 'hide' | 'returned';
  /** Older versions kept here, too, what went back to the field. */
  text?: string;
  /** In ms. */
  at: number;
}

type Stored = Record<string, AsideMessage[]>;
const read = storedLists<AsideMessage>;

/** Followed by the account's tag. */
const KEY = 'kivo.aside.v1.';
/** The app may be closed for days. What was given up and isn't found on the server by then never got there. */
const SOUGHT_MS = 7 * 86_400_000;

const nameOf = (chat: string) => KEY + tagOf(chat);
/** A clock that was set back makes them last longer, which does no harm. */
const counts = ({ fate, at }: AsideMessage) => fate === 'returned' || Date.now() - at < SOUGHT_MS;

export function putAside(chat: string, message: Omit<AsideMessage, 'at'>): void {
  change(chat, (held) => [...without(held, message), { ...message, at: Date.now() }]);
}

/** Forgets a given-up message: the server has taken it back or refused to, or its text went to the outbox. */
export function endAside(chat: string, message: Pick<AsideMessage, 'client_id'>): void {
  change(chat, (held) => without(held, message));
}

export async function asideOf(chat: string): Promise<AsideMessage[]> {
  return ((await stored(nameOf(chat)))[chat] ?? []).filter(counts);
}

/** The keys of an account's chats in which something was given up that the server may have. */
export async function givenUpChats(token: string): Promise<string[]> {
  const chats = Object.entries(await stored(KEY + accountTag(token)));
  return chats.flatMap(([chat, held]) =>
    held.some((each) => each.fate !== 'returned' && counts(each)) ? [chat] : [],
  );
}

/** Takes over what older versions kept under a name. */
export async function moveOldAside(token: string, idOf: (name: string) => string | undefined): Promise<void> {
  const name = KEY + accountTag(token);
  const chatOf = (key: string) => {
    const name = oldNameIn(key);
    const userId = name && idOf(name);
    return userId ? threadKey(token, userId) : key;
  };
  const found = Object.keys(await stored(name)).filter((key) => chatOf(key) !== key);
  if (found.length === 0) return;
  const move = (text: string | null) => {
    const moved: Stored = {};
    for (const [key, held] of Object.entries(read(text)))
      moved[chatOf(key)] = [...(moved[chatOf(key)] ?? []), ...held];
    return JSON.stringify(moved);
  };
  await changeText(name, move).catch(() => undefined);
  for (const key of found) restored.emit(chatOf(key));
}

/** The session is over. Answers the ids of own messages that the server may not have taken back from everybody yet. */
export async function forgetAside(token: string): Promise<string[]> {
  let left: AsideMessage[] = [];
  const empty = (text: string | null) => {
    left = Object.values(read(text)).flat();
    return null;
  };
  await changeText(KEY + accountTag(token), empty).catch(() => undefined);
  return left.filter((each) => each.fate === 'unsend' && counts(each)).map(({ client_id }) => client_id);
}

function change(chat: string, next: (held: AsideMessage[]) => AsideMessage[]): void {
  const lay = (text: string | null) => {
    const { [chat]: held = [], ...others } = read(text);
    const left = next(held).filter(counts);
    return JSON.stringify(left.length > 0 ? { ...others, [chat]: left } : others);
  };
  // If the store fails, only this run knows of it.
  void changeText(nameOf(chat), lay).catch(() => undefined);
}

function without(held: AsideMessage[], { client_id }: Pick<AsideMessage, 'client_id'>): AsideMessage[] {
  return held.filter((each) => each.client_id !== client_id);
}

async function stored(name: string): Promise<Stored> {
  return read(await kv.get(name).catch(() => null));
}
