import type { DmMessage, MessageLikes, MessageQuote } from '#/contract/chat';
import { KEYS_COME_LATE } from '#/platform/textField';
import { written } from '#/shared/written';
import { isWithin } from '../../isWithin';
import { createStore, type Store } from '../../store';
import { chatList } from '../list/chatList';
import { getThreadCache, putThreadCache, type CachedRow } from '../threadCache';
import type { ChatAdapter, OwnMessage, Uploaded } from './adapter';
import { endAside, putAside } from './aside';
import { addRows, ownRow } from './merge';
import { dropOwn, ownMessages } from './outbox';
import type { ChatRow, ConversationState } from './types';

/** Words that aren't sent yet, and the message that they answer. */
export interface Begun {
  text: string;
  replyTo: MessageQuote | null;
}

/** New words of a sent message that the server doesn't have, as far as this phone knows. */
export interface Edit {
  /** What the message says without them. */
  text: string;
  words: string;
  /**
   * "sending": they are on their way, and shown already. "failed": they wait for the field. "returned": they stand there
   * again. "refused": they would be refused again, and may be sent as a message of their own.
   */
  state: 'sending' | 'failed' | 'returned' | 'refused';
}

/** What a field held, and which texts above the rest of it had come back. */
interface HeldText {
  typed: string;
  returned: OwnMessage[];
  /** When that was last so, in ms. */
  at: number;
}

/** One conversation, for everything that acts on it. */
export interface ChatCore<Head> {
  adapter: ChatAdapter<Head>;
  shown: Store<ConversationState<Head>>;
  flying: Store<ChatRow[]>;

  /** What the server has, oldest first. Own messages on their way are in the outbox. */
  rows: ChatRow[];
  /** By message: the key of its row, where that isn't its id. */
  keys: Map<string, string>;
  /** By message: when it came by another way than a load, in ms. */
  cameAt: Map<string, number>;
  /** Taken back or deleted: no load brings them again. */
  hidden: Set<string>;
  likes: Map<string, { likes: MessageLikes; until: number }>;
  /** By message, the newest last. */
  edits: Store<ReadonlyMap<string, Edit>>;
  /** When the server took the look that was chosen here, in ms. A load that began before may have the old one. */
  lookTakenAt: number;

  /** By own message: when its bubble took off, until it lands. */
  flights: Map<string, number>;
  uploadPct: Map<string, number>;
  uploads: Map<string, Uploaded>;
  /** Own messages that the server is being told at this moment. */
  inFlight: Set<string>;
  /** By `client_id`: how to take back or delete a message that the server hadn't named yet when the user did so. */
  revoked: Map<string, (id: string) => Promise<unknown>>;
  /** By `client_id`: messages that the server is being told to take back or delete. */
  removing: Set<string>;
  /** By `client_id`: up to when messages had been cleared away when this one was last looked for among them. */
  soughtTo: Map<string, number>;
  typed: string;
  /** What was being written when "Edit" took the field, without texts that came back. */
  before: Begun | null;
  /** Own messages whose texts went back to the field. A text that is sent again unchanged is the same message. */
  returned: OwnMessage[];
  /** What the field held before texts came back or went, oldest first. */
  heldBefore: HeldText[];
  /** What the list of chats was told last. */
  published: string;

  opens: number;
  covered: boolean;
}

export function createCore<Head>(adapter: ChatAdapter<Head>): ChatCore<Head> {
  const core: ChatCore<Head> = {
    adapter,
    shown: createStore<ConversationState<Head>>({
      phase: 'empty',
      rows: [],
      older: 'more',
      head: adapter.head,
      theme: 'default',
      font: 'default',
      replyTo: null,
      editing: null,
      field: { text: '', change: 0 },
      status: '',
      notice: '',
    }),
    flying: createStore<ChatRow[]>([]),
    rows: [],
    keys: new Map(),
    cameAt: new Map(),
    hidden: new Set(),
    likes: new Map(),
    edits: createStore<ReadonlyMap<string, Edit>>(new Map()),
    lookTakenAt: 0,
    flights: new Map(),
    uploadPct: new Map(),
    uploads: new Map(),
    inFlight: new Set(),
    revoked: new Map(),
    removing: new Set(),
    soughtTo: new Map(),
    typed: '',
    before: null,
    returned: [],
    heldBefore: [],
    published: '',
    opens: 0,
    covered: false,
  };
  fillFromCache(core);
  return core;
}

export function change<Head>(core: ChatCore<Head>, changes: Partial<ConversationState<Head>>): void {
  const held = core.shown.get();
  const names = Object.keys(changes) as (keyof ConversationState<Head>)[];
  if (names.some((name) => changes[name] !== held[name])) core.shown.set({ ...held, ...changes });
}

export function patchHead<Head>(core: ChatCore<Head>, patch: Partial<Head> | undefined): void {
  const { head } = core.shown.get();
  const names = Object.keys(patch ?? {}) as (keyof Head)[];
  const changed = names.filter((name) => !isSame(patch?.[name], head[name]));
  if (changed.length === 0) return;
  const fresh = Object.fromEntries(changed.map((name) => [name, patch?.[name]]));
  change(core, { head: { ...head, ...fresh } });
}

/** Each load brings new records; those that say the same must draw nothing. */
function isSame(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  return (
    typeof one === 'object' && typeof other === 'object' && JSON.stringify(one) === JSON.stringify(other)
  );
}

/** Own messages that stand in the list until the server has them. */
export function ownOf<Head>({ adapter }: ChatCore<Head>): OwnMessage[] {
  return ownMessages(adapter.key).filter(({ state }) => state !== 'returned');
}

/** Takes new confirmed rows and shows them. */
export function setRows<Head>(core: ChatCore<Head>, rows: ChatRow[]): void {
  core.rows = rows;
  draw(core);
}

export function changeRow<Head>(core: ChatCore<Head>, id: string, patch: Partial<ChatRow>): void {
  setRows(
    core,
    core.rows.map((row) => (row.id === id ? { ...row, ...patch } : row)),
  );
}

export function setEdit<Head>(core: ChatCore<Head>, id: string, edit: Edit | null): void {
  const edits = new Map(core.edits.get());
  edits.delete(id);
  core.edits.set(edit ? edits.set(id, edit) : edits);
  draw(core);
}

/** The user gives up an own message. The server may have it without having answered: then it is taken back there. */
export function giveUp<Head>(core: ChatCore<Head>, own: OwnMessage, takeBack = core.adapter.unsend): void {
  const { client_id } = own;
  core.revoked.set(client_id, takeBack);
  putAside(core.adapter.key, { client_id, fate: takeBack === core.adapter.hide ? 'hide' : 'unsend' });
  dropOwn(core.adapter.key, own);
}

/** A text is changed or emptied in the field. One that another tab may still send stays with those who have it. */
function letGo<Head>(core: ChatCore<Head>, own: OwnMessage): void {
  if (own.page) dropOwn(core.adapter.key, own);
  else giveUp(core, own);
}

/** The server has a message that the user gave up before: it is taken back there, too. */
export function takeRevoked<Head>(core: ChatCore<Head>, { id, client_id }: DmMessage): void {
  const takeBack = client_id && core.revoked.get(client_id);
  if (!takeBack || core.hidden.has(id)) return;
  core.hidden.add(id);
  void takeBack(id).then(
    () => {
      endAside(core.adapter.key, { client_id });
      // The list of chats may still show its text as the newest.
      void chatList(core.adapter.token).loadSoon();
    },
    // The next load tries again. If it lacks the message, only the answer was lost: without a key the row goes then.
    () => {
      core.hidden.delete(id);
      core.keys.delete(id);
    },
  );
}

/** Takes back what was given up but may lie among the messages cleared away, which no page shows any more. */
export function takeCleared<Head>({ adapter, revoked, soughtTo }: ChatCore<Head>, clearedTo: number): void {
  for (const [clientId, takeBack] of revoked) {
    if (takeBack !== adapter.unsend || (soughtTo.get(clientId) ?? 0) >= clearedTo) continue;
    soughtTo.set(clientId, clearedTo);
    // The next load tries again.
    void adapter.unsendCleared(clientId).catch(() => soughtTo.delete(clientId));
  }
}

/** Brings the screen up to date with rows, outbox and flights. */
export function draw<Head>(core: ChatCore<Head>): void {
  const { rows: before } = core.shown.get();
  const drawn = new Map(before.map((row) => [row._key, row]));
  const asDrawn = (row: ChatRow) => {
    const old = drawn.get(row._key);
    return old && isAlike(old, row) ? old : row;
  };
  const own = ownOf(core).map((message) => {
    const uploadPct = core.uploadPct.get(message.id);
    const flownAt = core.flights.get(message.id);
    const row = ownRow(message, {
      ...(uploadPct !== undefined && { uploadPct }),
      ...(flownAt && { flownAt }),
    });
    return asDrawn(row);
  });
  const flies = ({ _key }: ChatRow) => isFlying(core, _key);
  const settled = core.rows
    .filter((row) => !core.hidden.has(row.id) && (!row.unsent || row.vanishing))
    .map((row) => {
      const edit = core.edits.get().get(row.id);
      return edit ? asDrawn({ ...row, text: textWith(edit, row) }) : row;
    });
  const rows = [...settled, ...own].filter((row) => !flies(row));
  const flying = [...settled, ...own].filter(flies);
  if (flying.length > 0 || core.flying.get().length > 0) core.flying.set(flying);
  const same = rows.length === before.length && rows.every((row, index) => row === before[index]);
  if (same) return;
  change(core, { rows });
  publish(core);
}

/** What a changed message says. Older versions may have kept new words with the chat that the server never got. */
function textWith(edit: Edit, { text }: ChatRow): string {
  if (edit.state === 'sending') return edit.words;
  return text === edit.words ? edit.text : text;
}

/** So long a bubble flies; its row lands a moment later. */
export const FLIGHT_MS = 240;
const LANDS_AFTER_MS = FLIGHT_MS + 15;

export function takeOff<Head>(core: ChatCore<Head>, id: string): void {
  core.flights.set(id, Date.now());
  setTimeout(() => draw(core), LANDS_AFTER_MS);
}

function isFlying<Head>({ flights }: ChatCore<Head>, key: string): boolean {
  // Timers may come a little early.
  return isWithin(LANDS_AFTER_MS - 5, flights.get(key));
}

/** Puts a text into the field, whatever stands there. */
export function setField<Head>(core: ChatCore<Head>, text: string): void {
  core.typed = text;
  change(core, { field: { text, change: core.shown.get().field.change + 1 } });
}

const textOf = (messages: OwnMessage[]) => messages.map(({ text }) => text).join('\n');

/** Whether texts that came back stand unchanged above the rest: what follows on their last line changes it. */
function isUnchanged(back: OwnMessage[], typed: string): boolean {
  const text = textOf(back);
  return typed.startsWith(text) && /^(\n|\s*$)/.test(typed.slice(text.length));
}

/** What was typed below texts that came back, or besides them. */
export function sinceReturned<Head>({ typed, returned }: ChatCore<Head>): string {
  const back = textOf(returned);
  return isUnchanged(returned, typed) ? typed.slice(back.length).replace(/^\n/, '') : typed;
}

/** Puts a text into the field, below those that came back. */
export function fillField<Head>(core: ChatCore<Head>, text: string): void {
  setField(core, [textOf(core.returned), text].filter(Boolean).join('\n'));
}

const LATE_KEY_MS = 500;

/**
 * While a key is on its way, a phone's field refuses the texts that come back to it, or go. The key tells what was there
 * before, and nothing was deleted. Answers what the user has changed, if that isn't what the field should hold.
 */
function heldAtKey<Head>({ typed, heldBefore }: ChatCore<Head>, text: string): HeldText | undefined {
  const held = heldBefore.filter((each) => each.typed !== text && isWithin(LATE_KEY_MS, each.at));
  if (!KEYS_COME_LATE || held.length === 0) return undefined;
  const efforts = held.map((each) => effortOf(each.typed, text));
  const least = Math.min(...efforts);
  return least < effortOf(typed, text) ? held[efforts.lastIndexOf(least)] : undefined;
}

/** Many letters go at a single touch, while what is new was typed. */
const DELETED = 0.4;

/** How much somebody had to do to make one text of the other. */
function effortOf(before: string, after: string): number {
  const [from, to] = [[...before], [...after]];
  const shorter = Math.min(from.length, to.length);
  let start = 0;
  while (start < shorter && from[start] === to[start]) start += 1;
  let end = 0;
  while (end < shorter - start && from.at(-1 - end) === to.at(-1 - end)) end += 1;
  const kept = start + end;
  return to.length - kept + DELETED * (from.length - kept);
}

/** Brings what was changed in the field before texts came back or went together with those. */
function setTypedLate<Head>(core: ChatCore<Head>, text: string, before: HeldText): boolean {
  const { whole, rest } = splitReturned(before, text);
  const changed = before.returned.slice(whole).filter((own) => core.returned.includes(own));
  for (const own of changed) letGo(core, own);
  core.returned = core.returned.filter((own) => !changed.includes(own));
  // The next key may be on its way, too.
  core.heldBefore = [{ typed: text, returned: before.returned.slice(0, whole), at: Date.now() }];
  fillField(core, whole > 0 ? rest.replace(/^\n/, '') : rest);
  return changed.length > 0;
}

/**
 * The user types in a field that holds texts which came back, and below them what was typed since. A text that is
 * changed becomes a new message, and the old one is given up: answers whether one was.
 */
export function setTyped<Head>(core: ChatCore<Head>, text: string): boolean {
  const before = heldAtKey(core, text);
  if (before) return setTypedLate(core, text, before);
  core.heldBefore = [];
  core.typed = text;
  const changed = core.returned.findIndex((_, at, all) => !isUnchanged(all.slice(0, at + 1), text));
  if (changed < 0) return false;
  for (const own of core.returned.slice(changed)) letGo(core, own);
  core.returned = core.returned.slice(0, changed);
  return true;
}

/** How many of the texts that came back are still as they did, and the rest of the text. */
function splitReturned(
  { returned }: Pick<HeldText, 'returned'>,
  typed: string,
): { whole: number; rest: string } {
  const whole = returned.findLastIndex((_, at, all) => isUnchanged(all.slice(0, at + 1), typed)) + 1;
  return { whole, rest: typed.slice(textOf(returned.slice(0, whole)).length) };
}

/** By how many UTF-16 units the field holds more than one message takes. */
export function excessIn<Head>(core: ChatCore<Head>): number {
  const { typed, adapter, shown } = core;
  const text = shown.get().editing ? typed : splitReturned(core, typed).rest;
  return Math.max(written(text).length - adapter.rules.textUnits, 0);
}

/** Takes the messages out of the field that are still as they came back; answers them and the rest of the text. */
export function takeReturned<Head>(
  core: ChatCore<Head>,
  typed: string,
): { back: OwnMessage[]; rest: string } {
  const { whole, rest } = splitReturned(core, typed);
  const back = core.returned.slice(0, whole);
  for (const own of core.returned.slice(whole)) letGo(core, own);
  core.returned = [];
  return { back, rest };
}

/** Texts that failed stand in the field in their order, above what was typed since. */
export function setReturned<Head>(core: ChatCore<Head>, returned: OwnMessage[]): void {
  const since = sinceReturned(core);
  const recent = core.heldBefore.filter(({ at }) => isWithin(LATE_KEY_MS, at));
  core.heldBefore = [...recent, { typed: core.typed, returned: core.returned, at: Date.now() }];
  core.returned = returned;
  fillField(core, since);
}

/** What this phone knows of the chat, where that is newer than what is shown. */
export function fillFromCache<Head>(core: ChatCore<Head>): void {
  const entry = getThreadCache(core.adapter.key);
  const { phase, theme, font } = core.shown.get();
  const cached = entry?.msgs?.filter(({ id }) => !id.startsWith('tmp')) ?? [];
  const newest = core.rows.at(-1)?.created_at ?? 0;
  if (entry && (phase === 'empty' || (cached.at(-1)?.created_at ?? 0) > newest)) {
    patchHead(core, core.adapter.fromCache(entry));
    change(core, { theme: entry.theme ?? theme, font: entry.font ?? font });
    core.rows = addRows(
      core.rows,
      cached.map((row) => ({ ...row, _key: core.keys.get(row.id) ?? row.id })),
    );
  }
  draw(core);
  if (phase === 'empty' && core.shown.get().rows.length > 0) change(core, { phase: 'kept' });
}

const CACHED_ROWS = 40;

export function writeCache<Head>(core: ChatCore<Head>): void {
  const { head, theme, font } = core.shown.get();
  const msgs = core.rows
    .filter((row) => !core.hidden.has(row.id))
    .slice(-CACHED_ROWS)
    .map(({ _key, arrivedAt, editedAt, flownAt, localUri, vanishing, ...row }): CachedRow => row);
  putThreadCache(core.adapter.key, { ...core.adapter.toCache(head), theme, font, msgs });
}

/** Tells the list of chats what its row says now, once: a list that is loaded later knows better. */
function publish<Head>(core: ChatCore<Head>): void {
  const { adapter, shown } = core;
  const { phase, head, rows: drawn } = shown.get();
  const id = adapter.listId(head);
  if (!id || phase === 'empty') return;
  // What waits for a connection may do so for long: meanwhile the list tells what has come.
  const left = new Set(ownOf(core).flatMap(({ id, state }) => (state === 'left' ? [id] : [])));
  const found = adapter.preview(drawn.filter((row) => !left.has(row.id)));
  const sending = found?.row.state !== undefined;
  const told = found ? `${found.row._key} ${sending} ${found.preview}` : '';
  if (core.published === told) return;
  core.published = told;
  const news = found && { preview: found.preview, at: found.row.created_at, sending };
  chatList(adapter.token).setPreview(id, news);
}

function isAlike(one: ChatRow, other: ChatRow): boolean {
  const names = Object.keys(one) as (keyof ChatRow)[];
  const others = Object.keys(other);
  // Side data is made anew each time, and never changes.
  return (
    names.length === others.length && names.every((name) => name === 'pmeta' || one[name] === other[name])
  );
}
