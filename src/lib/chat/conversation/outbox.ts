import type { SentKind } from '#/contract/chat';
import { deleteDocument, keepDocument, readFile, writeCacheFile } from '#/platform/files';
import * as kv from '#/platform/kv';
import { accountTag } from '../../accountTag';
import { createBus } from '../../store';
import type { OwnMessage } from './adapter';

type Stored = Record<string, OwnMessage[]>;

const KEY = 'kivo.unsent.v1';
/** Without their file they are nothing. */
const FILES = new Set<SentKind>(['image', 'video', 'voice']);
/** Of an account that never came back. */
const FORGET_AFTER_S = 30 * 86_400;

/** By chat: own messages that the server hasn't confirmed, in the order of their sending. */
const waiting = new Map<string, OwnMessage[]>();
/** What isn't on disk yet; null for messages that are done. */
let changes = new Map<string, { key: string; message: OwnMessage | null }>();
const restored = createBus<[key: string]>();
let loading: Promise<void> | null = null;
let saving: Promise<void> | null = null;

/** Tells of a chat whose messages of the last run are there again. */
export const onRestored = restored.on;

export function ownMessages(key: string): OwnMessage[] {
  void outboxLoaded();
  return waiting.get(key) ?? [];
}

export function putOwn(key: string, message: OwnMessage): void {
  const held = waiting.get(key) ?? [];
  const known = held.some(({ id }) => id === message.id);
  waiting.set(
    key,
    known ? held.map((each) => (each.id === message.id ? message : each)) : [...held, message],
  );
  changes.set(message.id, { key, message });
  save();
}

/** It has arrived, or the user has given it up. */
export function dropOwn(key: string, { id, file }: OwnMessage): void {
  const left = ownMessages(key).filter((each) => each.id !== id);
  if (left.length > 0) waiting.set(key, left);
  else waiting.delete(key);
  changes.set(id, { key, message: null });
  save();
  if (file?.kept) void deleteDocument(file.kept).catch(() => undefined);
}

/** Copies the file of a message to where a restart leaves it. */
export async function keepFile(key: string, id: string): Promise<void> {
  const find = () => ownMessages(key).find((each) => each.id === id);
  const uri = find()?.file?.uri;
  if (!uri) return;
  const kept = await keepDocument(uri, `unsent_${id}`).catch(() => null);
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

/** The account leaves this phone. */
export async function forgetOwn(token: string): Promise<void> {
  await outboxLoaded();
  const tag = accountTag(token);
  for (const [key, messages] of waiting) {
    if (key.replace(/^g\|/, '').startsWith(`${tag}|`)) for (const message of messages) dropOwn(key, message);
  }
}

export function outboxLoaded(): Promise<void> {
  return (loading ??= load());
}

async function load(): Promise<void> {
  const oldest = Date.now() / 1000 - FORGET_AFTER_S;
  for (const [key, messages] of Object.entries(await read())) {
    const held = waiting.get(key) ?? [];
    const known = new Set(held.map(({ id }) => id));
    const back = messages.filter(
      ({ id, kind, created_at, file }) =>
        !known.has(id) && !changes.has(id) && created_at > oldest && (!FILES.has(kind) || file?.kept),
    );
    if (back.length === 0) continue;
    waiting.set(key, [...back.map((message): OwnMessage => ({ ...message, state: 'failed' })), ...held]);
    restored.emit(key);
  }
}

function save(): void {
  saving ??= Promise.resolve().then(write);
}

/** Another tab may have written meanwhile: only what changed here is laid over it. */
async function write(): Promise<void> {
  await outboxLoaded();
  while (changes.size > 0) {
    const mine = changes;
    changes = new Map();
    try {
      const stored = await read();
      for (const [id, change] of mine) lay(stored, id, change);
      await kv.set(KEY, JSON.stringify(stored));
    } catch {
      // Tried again with the next change.
      changes = new Map([...mine, ...changes]);
      break;
    }
  }
  saving = null;
}

function lay(
  stored: Stored,
  id: string,
  { key, message }: { key: string; message: OwnMessage | null },
): void {
  const held = stored[key] ?? [];
  const place = held.findIndex((each) => each.id === id);
  const next = held.filter((each) => each.id !== id);
  if (message) next.splice(place < 0 ? next.length : place, 0, forDisk(message));
  if (next.length > 0) stored[key] = next;
  else delete stored[key];
}

/** An address of this run leads nowhere in the next. */
function forDisk(message: OwnMessage): OwnMessage {
  return message.file ? { ...message, file: { ...message.file, uri: undefined } } : message;
}

async function read(): Promise<Stored> {
  try {
    return (JSON.parse((await kv.get(KEY)) ?? '{}') as Stored | null) ?? {};
  } catch {
    return {};
  }
}
