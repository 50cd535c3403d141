import type {
  DmMessage,
  Envelope,
  MediaSecret,
  MessageQuote,
  NoteReply,
  SealedContent,
} from '#/contract/chat';
import { isWithin } from '#/lib/isWithin';
import { pause } from '#/lib/pause';
import { createQueue } from '#/lib/queue';
import { createBus } from '#/lib/store';
import { nextTurn } from '#/platform/turn';
import { cutText, shorten } from '#/shared/cutText';
import { deviceKeys, forgetKeys } from './directory';
import { openMessage } from './envelope';
import { whenReady } from './state';
import {
  failedOpenings,
  knownMessages,
  MSG_META,
  openedContents,
  refetchTimes,
  rememberKnown,
  setWithin,
} from './tables';

interface Deferred {
  key: string;
  context: string;
  envelope: Envelope;
}

const MOST_OPENED = 3_000;
const MOST_FAILED = 2_000;
const FAILED_FOR_MS = 600;
const REFETCH_EVERY_MS = 1_000;
const KEYS_FRESH_MS = 300_000;
const QUEUE_DELAY_MS = 400;
const QUEUE_PAUSE_MS = 70;
const NOTE_UNITS = 80;
const PREVIEW_UNITS = 90;
const MEDIA_PREVIEWS = new Map([
  ['voice', 'Voice message'],
  ['image', 'Photo'],
  ['video', 'Video'],
]);

/** Envelopes that are being opened: whoever asks meanwhile gets the same answer. */
const opening = new Map<string, Promise<SealedContent | null>>();
/** Deferred envelopes by key, in the order in which they came. */
const queue = new Map<string, Deferred>();
let running = false;
const inTurn = createQueue();
const moreDecrypted = createBus();

/** Tells that messages which a page had to leave out can be read now: load it again. */
export const onMoreDecrypted = moreDecrypted.on;

/** null when there is nothing to open or it can't be opened. Fails only while there are no keys. */
export async function decryptPayload(
  context: string,
  envelope: Envelope | null | undefined,
): Promise<SealedContent | null> {
  if (!envelope) return null;
  const key = keyOf(envelope, context);
  const known = openedContents.get(key);
  if (known) return known;
  if (isWithin(FAILED_FOR_MS, failedOpenings.get(key))) return null;
  const shared = opening.get(key) ?? open(key, context, envelope).finally(() => opening.delete(key));
  opening.set(key, shared);
  return shared;
}

async function open(key: string, context: string, envelope: Envelope): Promise<SealedContent | null> {
  await whenReady();
  const content =
    (await tryToOpen(context, envelope, true)) ??
    (mayRefetch(envelope.s) ? await tryToOpen(context, envelope, false) : null);
  if (content) setWithin(openedContents, MOST_OPENED, key, content);
  else setWithin(failedOpenings, MOST_FAILED, key, Date.now());
  return content;
}

/**
 * Makes a page of messages readable, in place. With a `budget` only so many older sealed messages are opened now,
 * besides all that are new to this phone; the rest is marked `deferred` and opened in the background.
 */
export async function decryptMessages(
  messages: DmMessage[],
  context: string,
  { budget = 0 } = {},
): Promise<DmMessage[]> {
  if (budget > 0) deferOlder(messages, context, budget);
  for (const message of messages) {
    if (message.deferred) continue;
    await openBody(message, context);
    await openQuote(message, context);
    if (message.id) MSG_META.set(message.id, message.text || '');
    rememberKnown(message);
  }
  return messages;
}

/** The server's echo of what this phone just sent: it shows the text that was typed and keeps its media key. */
export function adoptOwnMessage(
  message: DmMessage,
  sent: { text?: string; media_secret?: MediaSecret | null },
): DmMessage {
  message.text = sent.text ?? '';
  if (sent.media_secret) message.media_secret = sent.media_secret;
  if (message.enc) message.enc_n = message.enc.n;
  delete message.enc;
  if (message.id) MSG_META.set(message.id, message.text);
  rememberKnown(message);
  return message;
}

async function tryToOpen(
  context: string,
  envelope: Envelope,
  cached: boolean,
): Promise<SealedContent | null> {
  try {
    if (!cached) forgetKeys(envelope.s);
    const senderPks = (await deviceKeys([envelope.s], KEYS_FRESH_MS, cached)).get(envelope.s) ?? [];
    const { id, myId } = await whenReady();
    await ownTurn();
    return openMessage({ me: id, myId, senderPks, context, envelope });
  } catch {
    return null;
  }
}

/** Opening takes long on a phone: each envelope gets a turn of its own, however many are opened at once. */
const ownTurn = () => inTurn(nextTurn);

/** Whether to ask for the sender's keys: they may have a new device. A burst of messages that don't open asks once. */
function mayRefetch(sender: string): boolean {
  if (isWithin(REFETCH_EVERY_MS, refetchTimes.get(sender))) return false;
  refetchTimes.set(sender, Date.now());
  return true;
}

function deferOlder(messages: DmMessage[], context: string, budget: number): void {
  const isSettled = (message: DmMessage) =>
    isKnown(message) || (message.enc && openedContents.has(keyOf(message.enc, context)));
  const newestSettled = messages.findLastIndex(isSettled);
  const older = newestSettled < 0 ? messages : messages.slice(0, newestSettled);
  const deferred = older.filter((message) => message.enc && !isSettled(message)).slice(0, -budget);
  for (const message of deferred) {
    message.deferred = true;
    const envelope = message.enc as Envelope;
    const key = keyOf(envelope, context);
    if (!queue.has(key)) queue.set(key, { key, context, envelope });
  }
  if (deferred.length > 0) setTimeout(() => void runQueue(), QUEUE_DELAY_MS);
}

async function runQueue(): Promise<void> {
  if (running) return;
  running = true;
  let opened = false;
  try {
    for (const { key, context, envelope } of queue.values()) {
      queue.delete(key);
      if (openedContents.has(key)) {
        opened = true;
        continue;
      }
      if (await decryptPayload(context, envelope)) opened = true;
      await pause(QUEUE_PAUSE_MS);
    }
  } catch {
    // The keys are gone. What is left waits for the next run.
    return;
  } finally {
    running = false;
  }
  // Telling of a run that opened nothing would load the page, defer the same messages and run again, for ever.
  if (opened) moreDecrypted.emit();
}

async function openBody(message: DmMessage, context: string): Promise<void> {
  const { enc } = message;
  if (!enc) {
    if (message.pmeta) takeSideData(message, message.pmeta);
    return;
  }
  const known = knownMessages.get(message.id);
  if (known?.n === enc.n) {
    message.text = known.text;
    if (known.ms) message.media_secret = known.ms;
    if (known.nr) message.note_reply = known.nr;
  } else {
    const content = await decryptPayload(context, enc);
    message.text = textOf(content) ?? '';
    if (content) takeSideData(message, content);
    else message.undecryptable = true;
  }
  if (!message.undecryptable) message.enc_n = enc.n;
  delete message.enc;
}

async function openQuote({ id, reply: quote }: DmMessage, context: string): Promise<void> {
  if (!quote?.enc) return;
  const { enc } = quote;
  const known = knownMessages.get(id);
  quote.preview = (known?.rn === enc.n && known.rp) || (await previewOf(quote, enc, context));
  quote.enc_n = enc.n;
  delete quote.enc;
}

async function previewOf({ kind }: MessageQuote, enc: Envelope, context: string): Promise<string> {
  const label = MEDIA_PREVIEWS.get(kind);
  if (label) return label;
  return shorten(textOf(await decryptPayload(context, enc)) ?? 'Message', PREVIEW_UNITS);
}

function isKnown({ id, enc }: DmMessage): boolean {
  return enc !== undefined && knownMessages.get(id)?.n === enc.n;
}

function keyOf({ n }: Envelope, context: string): string {
  return n + context;
}

export function textOf(content: SealedContent | null): string | null {
  return typeof content?.text === 'string' ? content.text : null;
}

/** `source` was written by another phone. */
function takeSideData(message: DmMessage, { nr, mk, mp, mime }: SealedContent): void {
  if (typeof nr === 'object' && nr !== null) message.note_reply = noteReply(nr);
  if (typeof mk !== 'string' || !mk) return;
  message.media_secret = { mk, mp: asText(mp), mime: asText(mime) };
}

export function noteReply({ k, t, by }: { k?: unknown; t?: unknown; by?: unknown }): NoteReply {
  return {
    k: k === 'voice' ? 'voice' : 'text',
    t: cutText(asText(t), NOTE_UNITS),
    by: asText(by),
  };
}

/** A record has no text, and one with a "toString" of its own would throw: no chat could be read any more. */
function asText(value: unknown): string {
  return typeof value === 'object' ? '' : String(value ?? '');
}
