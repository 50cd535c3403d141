import type { SentKind } from '#/contract/chat';
import { onActivity } from '#/platform/appState';
import { deleteDocument, keepDocument, readFile, writeCacheFile } from '#/platform/files';
import * as kv from '#/platform/kv';
import { stay, watchOtherTabs } from '#/platform/otherTabs';
import { storedLists } from '../../accountLists';
import { accountTag } from '../../accountTag';
import { isWithin, isYounger } from '../../isWithin';
import { changeText, readText } from '../../keepText';
import { PAGE_HEADER } from '../../pageName';
import { pause } from '../../pause';
import { leaveTo } from '../../sessionEnd';
import { createBus } from '../../store';
import { holdUpdates } from '../../unsavedWork';
import { oldNameIn, tagOf, threadKey } from '../threadCache';
import type { OwnMessage } from './adapter';
import { onceGoneInSight } from './onceGoneInSight';
import { chatsWithChanges, followDrafts } from './storedDrafts';

type Stored = Record<string, OwnMessage[]>;
type Change = { key: string; message: OwnMessage | null };

/** The unsent messages of one account of this phone. */
interface Box {
  name: string;
  loading: Promise<void>;
  saving: Promise<void> | null;
  /** What isn't on disk yet, by message; null for those that are done. */
  changes: Map<string, Change>;
  /** By name: tabs whose messages come over once they are gone. */
  heirOf: Map<string, Promise<void>>;
}

/** Followed by the account's tag. */
const KEY = 'kivo.unsent.v1.';
/** Messages of these kinds are nothing without their file. */
const FILES = new Set<SentKind>(['image', 'video', 'voice']);
/** Unsent messages this old go only when their author wants it. */
const OLD_MS = 30 * 86_400_000;
/** What was on its way when the app ended goes on by itself for so long. */
const GOES_ON_MS = 3_600_000;
const TABS_ANSWER_MS = 200;
/** A hidden tab lets one that loads anew go first. */
const HIDDEN_MS = 10_000;
const PAGE = PAGE_HEADER['X-Page'];

/** By chat: own messages that the server hasn't confirmed, in the order of their sending. */
const waiting = new Map<string, OwnMessage[]>();
const boxes = new Map<string, Box>();
/** Emits a chat that has messages of an earlier run, a closed tab or an ended session again, unsent or given up; or that waits for its thread. */
export const restored = createBus<[key: string]>();

const changed = createBus();
export const onOwnChanged = changed.on;

export function ownMessages(key: string): OwnMessage[] {
  boxOf(key);
  return waiting.get(key) ?? [];
}

const isToSend = ({ state }: OwnMessage) => state !== 'returned';

/** How long a message still goes on by itself after the run that sent it, in ms. */
export function goesOnFor({ created_at }: OwnMessage): number {
  const sentAt = created_at * 1000;
  return isWithin(GOES_ON_MS, sentAt) ? sentAt + GOES_ON_MS - Date.now() : 0;
}

export function putOwn(key: string, message: OwnMessage): void {
  const held = waiting.get(key) ?? [];
  const known = held.some(({ id }) => id === message.id);
  waiting.set(
    key,
    known ? held.map((each) => (each.id === message.id ? message : each)) : [...held, message],
  );
  store(message.id, { key, message });
}

/** The message has arrived, or the user has given it up. */
export function dropOwn(key: string, { id, file }: OwnMessage): void {
  const left = ownMessages(key).filter((each) => each.id !== id);
  if (left.length > 0) waiting.set(key, left);
  else waiting.delete(key);
  store(id, { key, message: null });
  if (file?.kept) void deleteDocument(file.kept).catch(() => undefined);
}

/** Copies the file of a message to where a restart leaves it. Until it lies there, closing the app would lose it. */
export async function keepFile(key: string, id: string): Promise<void> {
  const find = () => ownMessages(key).find((each) => each.id === id);
  const uri = find()?.file?.uri;
  if (!uri) return;
  const letGo = holdUpdates();
  const kept = await keepDocument(uri, `unsent_${id}`).catch(() => null);
  letGo();
  if (!kept) return;
  const message = find();
  if (message?.file) putOwn(key, { ...message, file: { ...message.file, kept } });
  else await deleteDocument(kept).catch(() => undefined);
}

/** An address that lasts for this run: the sender's own views go on showing the file from there. */
export async function addressOf({ id, file }: OwnMessage): Promise<string> {
  if (file?.uri) return file.uri;
  if (!file?.kept) throw new Error('That file is gone — pick it again');
  return writeCacheFile(`unsent_${id}`, await readFile(file.kept), file.mimeType ?? '');
}

/** The newest one that its author has to send again or remove: no connection brings it on its way. */
export function waitingIn(key: string): OwnMessage | undefined {
  return ownMessages(key).findLast(
    (own) => own.state === 'returned' || (own.state === 'failed' && (own.byHand || isFile(own))),
  );
}

/** Settles when all that has changed in a chat is on the disk. */
export const storedOwn = async (key: string) => void (await boxOf(key).saving);

/** Whether the disk has a text that was sent in a chat since then, in ms. */
export async function isKeptSince(key: string, text: string, since: number): Promise<boolean> {
  const { [key]: held = [] } = storedLists<OwnMessage>(await readText(boxOf(key).name).catch(() => null));
  return held.some((own) => own.kind === 'text' && own.text === text && own.created_at * 1000 >= since);
}

/** The keys of an account's chats in which something waits to be sent or changed, also from the last run. */
export async function unsentChats(token: string): Promise<string[]> {
  const tag = accountTag(token);
  await boxFor(tag).loading;
  return [...unsentNow(token), ...chatsWithChanges(tag)];
}

/** The same, as far as it is known already. `withFields`: also texts that came back to their field, and changes of messages. */
export function unsentNow(token: string, withFields = false): string[] {
  const tag = accountTag(token);
  const unsent = [...waiting].flatMap(([key, messages]) =>
    tagOf(key) === tag && messages.some((own) => withFields || isToSend(own)) ? [key] : [],
  );
  return withFields ? [...unsent, ...chatsWithChanges(tag)] : unsent;
}

/**
 * Takes over messages that older versions kept under a name: `idOf` gets that name and the chat they were written in.
 * If it only knows today's names, a message without a chat waits for its author's tap.
 */
export async function moveOldOwn(
  token: string,
  idOf: (name: string, chatId?: string) => string | undefined,
  isOfThatTime = true,
): Promise<void> {
  const tag = accountTag(token);
  await boxFor(tag).loading;
  for (const [key, messages] of [...waiting]) {
    const name = tagOf(key) === tag && oldNameIn(key);
    if (!name) continue;
    const found = messages.map((message) => [message, idOf(name, message.chat_id)] as const);
    const left = found.flatMap(([message, userId]) => (userId ? [] : [message]));
    if (left.length > 0) waiting.set(key, left);
    else waiting.delete(key);
    for (const [message, userId] of found) {
      if (!userId) continue;
      const isSure = isOfThatTime || message.chat_id;
      const today = threadKey(token, userId);
      putOwn(today, isSure ? message : { ...message, byHand: true });
      waiting.set(today, [...ownMessages(today)].sort(byAge));
      restored.emit(today);
    }
  }
}

/** The session is over. What its user, the `heir`, may still want to send waits for their next one. */
export async function forgetOwn(token: string, heir?: string): Promise<void> {
  const tag = accountTag(token);
  const box = boxFor(tag);
  await box.loading;
  // Another tab may have left some since. One that is still there sees to its own.
  await load(box).catch(() => undefined);
  if (box.heirOf.size > 0) await Promise.race([Promise.all(box.heirOf.values()), pause(TABS_ANSWER_MS)]);
  const files = heir ? await filesOf(tag) : new Map<string, string>();
  for (const [key, messages] of waiting) {
    if (tagOf(key) !== tag) continue;
    for (const message of messages) {
      if (heir) leaveOwn(heir, key, message, message.file?.uri ?? files.get(message.id));
      dropOwn(key, message);
    }
  }
  // Those of other tabs go, too.
  const stored = await kv.get(box.name).catch(() => null);
  for (const [key, messages] of Object.entries(storedLists<OwnMessage>(stored)))
    for (const message of messages) dropOwn(key, message);
}

/** By message: an address of this run for the files that only the last one had in use. */
async function filesOf(tag: string): Promise<Map<string, string>> {
  const found = new Map<string, string>();
  for (const [key, messages] of [...waiting]) {
    if (tagOf(key) !== tag) continue;
    for (const message of messages.filter(({ file }) => file?.kept && !file.uri)) {
      const uri = await addressOf(message).catch(() => null);
      if (uri) found.set(message.id, uri);
    }
  }
  return found;
}

/** Its copy on the disk goes with the session: the file is at `uri` until the next one. */
function leaveOwn(heir: string, key: string, message: OwnMessage, uri?: string): void {
  if (isFile(message) && !uri) return;
  const file = message.file && { ...message.file, uri, kept: undefined };
  const left = asLeft(key, { ...message, file });
  const give = (token: string) => {
    const next = key.replace(tagOf(key), accountTag(token));
    putOwn(next, left);
    void keepFile(next, left.id);
    restored.emit(next);
  };
  leaveTo(heir, give, Boolean(file));
}

const byAge = (a: OwnMessage, b: OwnMessage) => a.created_at - b.created_at;
const boxOf = (key: string) => boxFor(tagOf(key));

function boxFor(tag: string): Box {
  const known = boxes.get(tag);
  if (known) return known;
  const box: Box = {
    name: KEY + tag,
    loading: Promise.resolve(),
    saving: null,
    changes: new Map(),
    heirOf: new Map(),
  };
  boxes.set(tag, box);
  stay(PAGE);
  const drafts = followDrafts(tag);
  let missed = true;
  const read = () =>
    load(box).then(
      (keys) => {
        missed = false;
        keys.forEach((key) => restored.emit(key));
      },
      (error: unknown) => console.warn('unsent messages could not be read', error),
    );
  box.loading = read().then(() => drafts);
  // A tab that was closed may have left some. If it is still there, its own tries carry the same ids.
  const changedElsewhere = watchOtherTabs(box.name);
  onActivity((now) => {
    if (now === 'active' && (changedElsewhere() || missed)) void read();
  });
  return box;
}

const isFile = ({ kind }: OwnMessage) => FILES.has(kind);
/** Texts between two people go from any tab: the server keeps them once. */
const isOfPage = (key: string, message: OwnMessage) => isFile(message) || key.startsWith('g|');

/** Takes in stored messages and answers their chats. Those of other tabs come once these are gone. */
async function load(box: Box): Promise<string[]> {
  const pages = new Set<string>();
  const isFree = (key: string, message: OwnMessage) => {
    const isElsewhere = isOfPage(key, message) && message.page && message.page !== PAGE;
    if (isElsewhere) pages.add(message.page!);
    return !isElsewhere;
  };
  const keys = await takeIn(box, isFree);
  for (const page of pages) {
    if (box.heirOf.has(page)) continue;
    const end = () => void box.heirOf.delete(page);
    box.heirOf.set(
      page,
      takeOver(box, page)
        .catch(() => undefined)
        .finally(end),
    );
  }
  return keys;
}

async function takeOver(box: Box, page: string): Promise<void> {
  const isOfThat = (key: string, message: OwnMessage) => isOfPage(key, message) && message.page === page;
  let isGone = false;
  const take = async () => {
    isGone = true;
    const keys = await takeIn(box, isOfThat);
    for (const key of keys) for (const message of waiting.get(key) ?? []) store(message.id, { key, message });
    keys.forEach((key) => restored.emit(key));
    // The next tab that waits must find them taken.
    await box.saving;
  };
  await onceGoneInSight(page, take, HIDDEN_MS);
  // This browser can't say whether that tab is gone.
  if (!isGone) (await takeIn(box, isOfThat, page)).forEach((key) => restored.emit(key));
}

/** `page`: the tab that may still hold them. */
async function takeIn(
  box: Box,
  isWanted: (key: string, message: OwnMessage) => boolean,
  page?: string,
): Promise<string[]> {
  const keys: string[] = [];
  for (const [key, messages] of Object.entries(storedLists<OwnMessage>(await readText(box.name)))) {
    const known = new Set(waiting.get(key)?.map(({ id }) => id));
    const back = messages.filter(
      (message) =>
        !known.has(message.id) &&
        !box.changes.has(message.id) &&
        (!isFile(message) || message.file?.kept) &&
        isWanted(key, message),
    );
    if (back.length === 0) continue;
    const left = back.map((message) => asLeft(key, { ...message, page }));
    const held = waiting.get(key);
    // Files come back after texts that were written later. Else they are in order, whatever the clock said.
    waiting.set(key, held ? [...left, ...held].sort(byAge) : left);
    keys.push(key);
  }
  changed.emit();
  return keys;
}

function store(id: string, change: Change): void {
  const box = boxOf(change.key);
  box.changes.set(id, change);
  changed.emit();
  box.saving ??= Promise.resolve().then(() => write(box));
}

/** Another tab may have written meanwhile: only what changed here is laid over it. */
async function write(box: Box): Promise<void> {
  await box.loading;
  while (box.changes.size > 0) {
    const mine = box.changes;
    box.changes = new Map();
    try {
      await changeText(box.name, (text) => {
        const stored = storedLists<OwnMessage>(text);
        for (const [id, change] of mine) lay(stored, id, change);
        return JSON.stringify(stored);
      });
    } catch {
      // Tried again with the next change.
      box.changes = new Map([...mine, ...box.changes]);
      break;
    }
  }
  box.saving = null;
}

function lay(
  stored: Stored,
  id: string,
  { key, message }: { key: string; message: OwnMessage | null },
): void {
  for (const [other, messages] of Object.entries(stored)) {
    // It was kept under a name before.
    if (other !== key && messages.some((each) => each.id === id))
      stored[other] = messages.filter((each) => each.id !== id);
  }
  const held = stored[key] ?? [];
  const place = held.findIndex((each) => each.id === id);
  const next = held.filter((each) => each.id !== id);
  if (message) next.splice(place < 0 ? next.length : place, 0, forDisk(key, message));
  if (next.length > 0) stored[key] = next;
  else delete stored[key];
}

/** The run or tab that was sending this message is gone, as far as this one knows. */
function asLeft(key: string, message: OwnMessage): OwnMessage {
  const { state, created_at, page } = message;
  if (!isToSend(message)) return message;
  if (!isOfPage(key, message)) {
    return { ...message, state: 'failed', ...(!isYounger(OLD_MS, created_at * 1000) && { byHand: true }) };
  }
  const wasOnWay = state === 'sending' || state === 'left';
  if (wasOnWay && !page) return { ...message, state: 'left' };
  return { ...message, state: isFile(message) ? 'failed' : 'returned' };
}

/** An address of this run leads nowhere in the next. */
function forDisk(key: string, message: OwnMessage): OwnMessage {
  const page = isOfPage(key, message) ? (message.page ?? PAGE) : undefined;
  return { ...message, page, ...(message.file && { file: { ...message.file, uri: undefined } }) };
}
