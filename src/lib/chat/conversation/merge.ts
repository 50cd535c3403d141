import type { DmMessage, MessageLikes } from '#/contract/chat';
import { NO_LIKES } from '../likes';
import type { OwnMessage } from './adapter';
import type { ChatRow } from './types';

/** What only this phone knows of a confirmed row. */
const LOCAL = ['arrivedAt', 'editedAt', 'flownAt', 'localUri', 'vanishing'] as const;

/** What a load needs to know of the chat as it stands when the answer comes. */
export interface Standing {
  /** Confirmed rows, oldest first. */
  rows: ChatRow[];
  own: OwnMessage[];
  /** By message: the key under which its row was drawn before the server named it. */
  keys: ReadonlyMap<string, string>;
  /** By message: when it came by another way than a load, in ms. */
  cameAt: ReadonlyMap<string, number>;
  /** Older pages are on show. */
  hasOlder: boolean;
  /** Likes that the user changed a moment ago: the server's answer may be older. */
  heldLikes: (id: string) => MessageLikes | null;
  /** New rows of other people slide in. */
  welcomes: boolean;
}

export interface MergeRules {
  fullPage: number;
  missingStays: number;
  claims(own: OwnMessage, row: DmMessage): boolean;
}

export interface Merged {
  rows: ChatRow[];
  /** Own messages that the server has, with its ids. */
  confirmed: { own: OwnMessage; id: string }[];
}

/** Lays the newest page of the server over what is shown. Rows that didn't change stay the same objects. */
export function mergePage(
  standing: Standing,
  page: DmMessage[],
  startedAt: number,
  rules: MergeRules,
  now = Date.now(),
): Merged {
  const { rows, cameAt } = standing;
  const before = new Map(rows.map((row) => [row.id, row]));
  const confirmed = claim(standing, page, rules, before);
  const keys = new Map(standing.keys);
  for (const { own, id } of confirmed) keys.set(id, own.id);

  const newestShown = rows.at(-1)?.created_at ?? 0;
  const fresh = page.map((message) => {
    const held = before.get(message.id);
    const likes = standing.heldLikes(message.id) ?? message.likes;
    const text = held?.editedAt && startedAt <= held.editedAt ? held.text : message.text;
    const row: ChatRow = { ...message, text, likes, _key: keys.get(message.id) ?? held?._key ?? message.id };
    if (held) return sameRow(held, row);
    const arrives = standing.welcomes && message.from === 'them' && message.created_at > newestShown;
    return arrives ? { ...row, arrivedAt: now } : row;
  });

  const ids = new Set(page.map(({ id }) => id));
  const first = page.find(({ created_at }) => created_at);
  const oldest = first?.created_at ?? 0;
  // Between a page that reaches down to no row of an earlier one and what is held, others may be missing.
  const meets = first !== undefined && before.has(first.id) && !cameAt.has(first.id);
  const keepsOlder = meets && (standing.hasOlder || page.length >= rules.fullPage);
  const kept = rows.filter((row) => {
    if (ids.has(row.id)) return false;
    if (row.created_at < oldest) return keepsOlder;
    // It came while this load was on its way.
    if ((cameAt.get(row.id) ?? -1) >= startedAt) return true;
    return row.from === 'me' && keys.has(row.id) && now - row.created_at * 1000 < rules.missingStays;
  });
  return { rows: inOrder(kept, fresh, rows), confirmed };
}

/** Adds rows to others that are in their order. What is there already stays as it is. */
export function addRows(rows: ChatRow[], added: ChatRow[]): ChatRow[] {
  const held = new Set(rows.map(({ id }) => id));
  const fresh = added.filter(({ id }) => !held.has(id));
  return fresh.length === 0 ? rows : inOrder(rows, fresh, rows);
}

/** An own message on its way, as a row. */
export function ownRow(own: OwnMessage, more: Partial<ChatRow> = {}): ChatRow {
  const { id, kind, text, created_at, reply, state, file, duration_s = 0, alb } = own;
  const { post_id, post, moment, note_reply } = own;
  const localUri = file?.uri ?? file?.kept;
  return {
    id,
    _key: id,
    from: 'me',
    kind,
    text,
    created_at,
    media_id: null,
    duration_s,
    reply,
    likes: NO_LIKES,
    unsent: false,
    pmeta: alb ? { alb } : null,
    state: state === 'failed' ? state : 'sending',
    ...(localUri && { localUri }),
    ...(post_id && { post_id }),
    ...(post && { post }),
    ...(moment && { moment }),
    ...(note_reply && { note_reply }),
    ...more,
  };
}

/** Own messages that the page holds: by the id that the phone gave them, else by the rules of the chat. */
function claim(
  { own }: Standing,
  page: DmMessage[],
  { claims }: MergeRules,
  before: Map<string, ChatRow>,
): Merged['confirmed'] {
  const open = new Set(own);
  const confirmed: Merged['confirmed'] = [];
  const take = (message: DmMessage, fits: (own: OwnMessage) => boolean) => {
    const found = [...open].find(fits);
    if (!found) return;
    open.delete(found);
    confirmed.push({ own: found, id: message.id });
  };
  const mine = page.filter(({ from }) => from === 'me');
  for (const message of mine) {
    if (message.client_id) take(message, ({ client_id }) => client_id === message.client_id);
  }
  for (const message of mine) {
    if (!message.client_id && !before.has(message.id)) take(message, (each) => claims(each, message));
  }
  return confirmed;
}

/** The row that was there, unless something in it changed. */
function sameRow(held: ChatRow, next: ChatRow): ChatRow {
  const local = LOCAL.flatMap((name) => (held[name] === undefined ? [] : [[name, held[name]]]));
  const whole: ChatRow = { ...next, ...Object.fromEntries(local) };
  return isEqual(held, whole) ? held : whole;
}

function isEqual(one: ChatRow, other: ChatRow): boolean {
  const names = Object.keys(one) as (keyof ChatRow)[];
  return (
    names.length === Object.keys(other).length &&
    names.every((name) => {
      const [a, b] = [one[name], other[name]];
      if (a === b) return true;
      return typeof a === 'object' && typeof b === 'object' && JSON.stringify(a) === JSON.stringify(b);
    })
  );
}

/** By the server's time, which no two messages share. `before` is answered again when nothing changed. */
function inOrder(some: ChatRow[], others: ChatRow[], before: ChatRow[]): ChatRow[] {
  const rows = [...some, ...others].sort((a, b) => (a.created_at || 0) - (b.created_at || 0));
  return rows.length === before.length && rows.every((row, index) => row === before[index]) ? before : rows;
}
