import { accountLists } from '../../accountLists';
import { accountTag } from '../../accountTag';
import { oldNameIn, tagOf, threadKey } from '../threadCache';
import { restored } from './outbox';

/** An own message that the user has given up although the server may have it. */
export interface AsideMessage {
  client_id: string;
  fate: 'unsend' | 'hide' | 'returned';
  /** Older versions kept here, too, what went back to the field. */
  text?: string;
  /** In ms. */
  at: number;
}

/** The app may be closed for days. What was given up and isn't found on the server by then never got there. */
const SOUGHT_MS = 7 * 86_400_000;
const lists = accountLists<AsideMessage>('kivo.aside.v1.', ({ fate }) =>
  fate === 'returned' ? Infinity : SOUGHT_MS,
);

export function putAside(chat: string, message: Omit<AsideMessage, 'at'>): void {
  void lists.change(tagOf(chat), chat, (held) => [...without(held, message), { ...message, at: Date.now() }]);
}

/** Forgets a given-up message: the server has taken it back or refused to, or its text went to the outbox. */
export function endAside(chat: string, message: Pick<AsideMessage, 'client_id'>): void {
  void lists.change(tagOf(chat), chat, (held) => without(held, message));
}

export async function asideOf(chat: string): Promise<AsideMessage[]> {
  return (await lists.read(tagOf(chat)))[chat] ?? [];
}

/** The keys of an account's chats in which something was given up that the server may have. */
export async function givenUpChats(token: string): Promise<string[]> {
  const chats = Object.entries(await lists.read(accountTag(token)));
  return chats.flatMap(([chat, held]) => (held.some(({ fate }) => fate !== 'returned') ? [chat] : []));
}

/** Takes over what older versions kept under a name. */
export async function moveOldAside(token: string, idOf: (name: string) => string | undefined): Promise<void> {
  const tag = accountTag(token);
  const chatOf = (key: string) => {
    const name = oldNameIn(key);
    const userId = name && idOf(name);
    return userId ? threadKey(token, userId) : key;
  };
  const found = Object.keys(await lists.read(tag)).filter((key) => chatOf(key) !== key);
  if (found.length === 0) return;
  await lists.rename(tag, chatOf);
  for (const key of found) restored.emit(chatOf(key));
}

/** The session is over. Answers the ids of own messages that the server may not have taken back from everybody yet. */
export async function forgetAside(token: string): Promise<string[]> {
  const left = await lists.forget(accountTag(token));
  return left.flatMap(({ fate, client_id }) => (fate === 'unsend' ? [client_id] : []));
}

function without(held: AsideMessage[], { client_id }: Pick<AsideMessage, 'client_id'>): AsideMessage[] {
  return held.filter((each) => each.client_id !== client_id);
}
