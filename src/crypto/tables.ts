import type { DmMessage, MediaSecret, NoteReply, SealedContent } from '#/contract/chat';

/** A device of some user: `id` is "<user id>:<device id>". */
export interface DeviceKeyEntry {
  id: string;
  pk: Uint8Array;
}

/** A message that this phone holds in readable form, with the nonces that its parts were sealed under. */
interface KnownMessage {
  n: string;
  text: string;
  ms?: MediaSecret;
  nr?: NoteReply;
  /** Nonce and preview of the message it answers. */
  rn?: string;
  rp?: string;
}

const MOST_KNOWN = 4_000;
const KNOWN_AFTER_TRIM = 3_000;
const MEDIA_KINDS = new Set(['image', 'video', 'voice']);

/** Thread id -> the peer's user id. */
export const PEER_OF = new Map<string, string>();
/** Message id -> the text that this phone showed for it. */
export const MSG_META = new Map<string, string>();
/** User id -> their devices, absent when they must be fetched. `at` is the time of the download in ms. */
export const keyDirectory = new Map<string, { at: number; devices?: DeviceKeyEntry[] }>();
/** What has been opened, by envelope and conversation. */
export const openedContents = new Map<string, SealedContent>();
/** When an envelope last failed to open, in ms, by the same key. */
export const failedOpenings = new Map<string, number>();
/** When a sender's keys were last fetched because something didn't open, in ms. */
export const refetchTimes = new Map<string, number>();
export const knownMessages = new Map<string, KnownMessage>();

/** The text that this phone showed for a message, "" when it showed none. */
export function shownText(messageId: string): string {
  return MSG_META.get(messageId) ?? '';
}

/** Opened messages that come from the phone's own cache need not be opened again when the server sends them. */
export function seedKnownMessages(messages: DmMessage[]): void {
  for (const message of messages) {
    // The phone may have lost what opens a photo: then its message has to be opened again.
    if (message.media_secret || !MEDIA_KINDS.has(message.kind)) rememberKnown(message);
  }
  if (knownMessages.size <= MOST_KNOWN) return;
  for (const id of knownMessages.keys()) {
    if (knownMessages.size === KNOWN_AFTER_TRIM) break;
    knownMessages.delete(id);
  }
}

export function rememberKnown(message: DmMessage): void {
  if (!message.id || !message.enc_n || message.undecryptable) return;
  knownMessages.set(message.id, {
    n: message.enc_n,
    text: message.text || '',
    ms: message.media_secret,
    nr: message.note_reply,
    rn: message.reply?.enc_n,
    rp: message.reply?.preview,
  });
}

/** Sets an entry and lets the first one go when there are more than `limit`. */
export function setWithin<K, V>(table: Map<K, V>, limit: number, key: K, value: V): void {
  table.set(key, value);
  if (table.size <= limit) return;
  for (const first of table.keys()) {
    table.delete(first);
    break;
  }
}

/** Forgets all of it, when an account leaves this phone. */
export function clearTables(): void {
  const tables = [
    PEER_OF,
    MSG_META,
    keyDirectory,
    openedContents,
    failedOpenings,
    refetchTimes,
    knownMessages,
  ];
  for (const table of tables) table.clear();
}
