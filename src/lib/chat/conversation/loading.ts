import type { DmMessage, MessageLikes } from '#/contract/chat';
import { onMoreDecrypted } from '#/crypto/messages';
import { activity, onActivity } from '#/platform/appState';
import { errorText } from '../../errorText';
import { NoAnswer } from '../../insist';
import { isWithin } from '../../isWithin';
import { onServerBack } from '../../serverBack';
import { chatList } from '../list/chatList';
import { showToast } from '../../toastBus';
import { createLoads } from '../loads';
import { onThreadCacheLoaded } from '../threadCache';
import type { Page } from './adapter';
import {
  change,
  fillFromCache,
  ownOf,
  patchHead,
  setReturned,
  setRows,
  takeCleared,
  takeRevoked,
  writeCache,
  type ChatCore,
} from './core';
import { dropSaved } from './edits';
import { addRows, mergePage } from './merge';
import { dropOwn } from './outbox';

const RETRY_MS = 1_200;
/** A request that hangs must not keep fresh ones from going. */
const PATIENCE_MS = 4_000;
const QUIET_MS = 900;
const MOST_OLDER_REQUESTS = 8;
const UNREADABLE_LOADS = 6;

const oldestTime = (rows: DmMessage[]) => rows[0]?.created_at ?? 0;

/** Brings the server's messages into a conversation and keeps it fresh while it is open. */
export function createLoading<Head>(core: ChatCore<Head>) {
  const { adapter } = core;
  const { rules } = adapter;
  const loads = createLoads<void>(() => load(), 0, PATIENCE_MS);
  let begun = 0;
  let begunAt = -Infinity;
  let applied = 0;
  /** Counts the openings: what one has asked for is no news to the next. */
  let opening = 0;
  let failures = 0;
  let unreadable = 0;
  /** No load has come since the chat was opened. */
  let isFirst = false;
  let openedAt = 0;
  let hasOlder = false;
  /** The last older page didn't come, or was asked for before the newest one had. */
  let missesOlder = false;
  let moving = false;
  /** Up to when the user has read what the server still counts as unread, by its clock; 0 for none. */
  let seenTo = 0;
  let focusedAt = -Infinity;
  let timers: ReturnType<typeof setTimeout>[] = [];

  const after = (ms: number, work: () => void) => void timers.push(setTimeout(work, ms));
  const isSeen = () => core.opens > 0 && !core.covered && activity() === 'active';
  const ask = () => loads.ask();
  /** How long loads still wait for the rising keyboard, which they would disturb, in ms. */
  const quietFor = () => (isWithin(QUIET_MS, focusedAt) ? focusedAt + QUIET_MS - Date.now() : 0);

  async function load(): Promise<void> {
    const number = (begun += 1);
    const startedAt = Date.now();
    begunAt = startedAt;
    const first = isFirst;
    const peek = !isSeen();
    try {
      const page = await adapter.load({ first, peek });
      // A later question was answered sooner, or the messages were cleared away meanwhile.
      if (number < applied) return;
      applied = number;
      failures = 0;
      const newest = page.messages.findLast(({ from }) => from === 'them');
      const hadNewest = !newest || core.rows.some(({ id }) => id === newest.id);
      take(page, startedAt, first);
      if (first && isFirst) {
        isFirst = false;
        const waits = { sinceOpen: startedAt - openedAt, fetchAndOpen: Date.now() - startedAt };
        adapter.report?.('chatopen', { ...waits, n: page.messages.length, hadNewest: Number(hadNewest) });
        if (rules.secondLoad.after === 'reply') after(rules.secondLoad.ms, ask);
        if (missesOlder) void loadOlder();
      }
      const id = adapter.listId(core.shown.get().head);
      if (!peek) seenTo = 0;
      if (!peek && id) chatList(adapter.token).markRead(id);
      if (page.dropped > 0 && unreadable < UNREADABLE_LOADS) {
        unreadable += 1;
        after(700 + 400 * unreadable, ask);
      }
    } catch (error) {
      if (!peek && number >= applied && error instanceof NoAnswer) noteSeen();
      const refusal = adapter.refused?.(error);
      if (refusal) {
        patchHead(core, refusal.head);
      } else if (rules.endsWhenMissing && /not found/i.test(errorText(error))) {
        const isNews = core.opens > 0 && core.shown.get().phase !== 'gone';
        change(core, { phase: 'gone' });
        // Its page closes: a notification may have led there, or somebody has just removed the user.
        if (isNews) showToast(rules.endsWhenMissing);
        const id = adapter.listId(core.shown.get().head);
        if (id) chatList(adapter.token).takeOut(id);
      } else if (failures < rules.loadRetries && core.opens > 0) {
        failures += 1;
        after(RETRY_MS * failures, ask);
      }
    }
  }

  const newestOf = (messages: DmMessage[]) =>
    messages.findLast(({ from }) => from === 'them')?.created_at ?? 0;

  function noteSeen(): void {
    const id = adapter.listId(core.shown.get().head);
    seenTo = newestOf(core.rows);
    if (id && seenTo > 0) chatList(adapter.token).markRead(id);
  }

  /** What was read without a connection is reported once there is one, unless something new has come since. */
  async function tellSeen(): Promise<void> {
    const to = seenTo;
    if (to === 0 || isSeen()) return;
    const { messages } = await adapter.load({ first: true, peek: true });
    if (to !== seenTo) return;
    if (newestOf(messages) <= to) await adapter.load({ first: true, peek: false });
    seenTo = 0;
    void chatList(adapter.token).loadSoon();
  }

  function take(page: Page<Head>, startedAt: number, first: boolean): void {
    const { phase, theme, font } = core.shown.get();
    const { clearedTo = 0 } = page;
    const standing = {
      rows: core.rows.filter((row) => row.created_at > clearedTo),
      own: ownOf(core),
      keys: core.keys,
      cameAt: core.cameAt,
      hasOlder,
      heldLikes,
      welcomes: phase !== 'empty',
    };
    const full = first ? rules.fullPage.first : rules.fullPage.later;
    const { rows, confirmed } = mergePage(standing, page.messages, startedAt, {
      fullPage: full - page.dropped,
      missingStays: rules.missingStays,
      claims: adapter.claims,
    });
    for (const { id } of page.messages)
      if ((core.cameAt.get(id) ?? startedAt) < startedAt) core.cameAt.delete(id);
    // What lay below a gap has gone, and can be asked for again.
    const isShorter = oldestTime(rows) > oldestTime(standing.rows);
    if (isShorter && core.shown.get().older === 'all') change(core, { older: 'more' });
    for (const { own, id } of confirmed) {
      core.keys.set(id, own.id);
      dropOwn(adapter.key, own);
    }
    for (const message of page.messages) takeRevoked(core, message);
    takeCleared(core, clearedTo);
    dropReturned(page.messages);
    const isAllSent = core.returned.length === 0 && ownOf(core).every(({ state }) => state !== 'failed');
    if (confirmed.length > 0 && isAllSent) change(core, { status: '' });
    patchHead(core, page.head);
    const isOldLook = startedAt <= core.lookTakenAt;
    change(core, {
      phase: 'loaded',
      ...(!isOldLook && { theme: page.theme ?? theme, font: page.font ?? font }),
    });
    setRows(core, rows);
    dropSaved(core, rows);
    writeCache(core);
  }

  /** The server had taken the text after all: only its answer was lost. */
  function dropReturned(messages: DmMessage[]): void {
    if (core.returned.length === 0) return;
    const arrived = new Set(messages.map(({ client_id }) => client_id));
    const there = core.returned.filter(({ client_id }) => arrived.has(client_id));
    if (there.length === 0) return;
    for (const own of there) dropOwn(adapter.key, own);
    const left = core.returned.filter((own) => !there.includes(own));
    setReturned(core, left);
    if (left.length === 0) change(core, { status: '' });
  }

  function heldLikes(id: string): MessageLikes | null {
    const held = core.likes.get(id);
    if (held && held.until > Date.now()) return held.likes;
    core.likes.delete(id);
    return null;
  }

  async function loadOlder(): Promise<void> {
    if (core.shown.get().older !== 'more') return;
    if (isFirst) return void (missesOlder = true);
    let end = oldestTime(core.rows);
    let before = end;
    if (!before) return;
    change(core, { older: 'loading' });
    missesOlder = false;
    const mine = opening;
    let older: 'more' | 'all' = 'more';
    try {
      for (let request = 0; request < MOST_OLDER_REQUESTS; request += 1) {
        const { messages, rawOldest } = await adapter.older(before);
        if (mine !== opening) return;
        if (oldestTime(core.rows) > end) {
          // The rows before which it was asked for have gone meanwhile.
          before = end = oldestTime(core.rows);
          continue;
        }
        const rows = addRows(
          core.rows,
          messages.map((message) => ({ ...message, _key: core.keys.get(message.id) ?? message.id })),
        );
        if (rows !== core.rows) {
          hasOlder = true;
          setRows(core, rows);
          dropSaved(core, rows);
          break;
        }
        if (rawOldest === 0 || rawOldest >= before) {
          older = 'all';
          break;
        }
        before = rawOldest;
      }
    } catch {
      // The server's return tries again, or the next approach to the end: whoever is there already makes none.
      missesOlder = mine === opening;
    }
    if (mine === opening) change(core, { older });
  }

  /** A message that came by itself: once, however often it is told. */
  function arrive(message: DmMessage): void {
    if (core.rows.some(({ id }) => id === message.id)) return;
    core.cameAt.set(message.id, Date.now());
    setRows(core, addRows(core.rows, [{ ...message, _key: message.id, arrivedAt: Date.now() }]));
  }

  function poll(): void {
    const sends = ownOf(core).some(({ id, kind }) => kind === 'text' && core.inFlight.has(id));
    const busy = sends || moving || activity() !== 'active' || quietFor() > 0;
    if (!rules.pollsPolitely || !busy) void ask();
  }

  /** Loads that nobody waits for leave the rising keyboard alone. */
  function askQuietly(): void {
    const wait = rules.pollsPolitely ? quietFor() : 0;
    if (wait > 0) after(wait + 30, askQuietly);
    else void ask();
  }

  function open(): () => void {
    opening += 1;
    isFirst = true;
    openedAt = Date.now();
    hasOlder = false;
    missesOlder = false;
    unreadable = 0;
    failures = 0;
    // Whoever scrolled far back begins at the newest end again.
    core.rows = core.rows.slice(-rules.fullPage.later);
    if (core.shown.get().phase !== 'empty') change(core, { phase: core.rows.length > 0 ? 'kept' : 'empty' });
    fillFromCache(core);
    change(core, { older: 'more' });
    const { rows } = core.shown.get();
    after(rows.length > 0 ? rules.firstLoad.kept : rules.firstLoad.empty, askQuietly);
    if (rules.secondLoad.after === 'opening') after(rules.secondLoad.ms, askQuietly);
    const polling = setInterval(poll, rules.pollEvery);
    const ends = [
      onMoreDecrypted(() => void ask()),
      onActivity((now) => now === 'active' && void ask()),
      onThreadCacheLoaded(() => fillFromCache(core)),
      onServerBack(() => void (isFirst ? ask() : missesOlder && loadOlder())),
      adapter.follow?.({
        get: core.shown.get,
        patchHead: (patch) => patchHead(core, patch),
        arrive,
        refresh: () => void ask(),
        isSeen,
      }),
    ];
    return () => {
      clearInterval(polling);
      timers.forEach(clearTimeout);
      timers = [];
      for (const end of ends) end?.();
    };
  }

  return {
    open,
    ask,
    // Without an answer it waits for the next connection.
    tellSeen: () => void tellSeen().catch(() => undefined),
    /** Whether a load has begun in the last so many ms. */
    hasBegun: (ms: number) => isWithin(ms, begunAt),
    /** Replies to what was asked for until now count no more: they have messages that are cleared away. */
    forget() {
      applied = begun + 1;
      opening += 1;
      if (core.shown.get().older === 'loading') change(core, { older: 'more' });
    },
    loadOlder,
    setMoving: (on: boolean) => void (moving = on),
    fieldFocused: () => void (focusedAt = Date.now()),
    setCovered(covered: boolean) {
      const before = core.covered;
      core.covered = covered;
      if (before && !covered && core.opens > 0) void ask();
    },
  };
}
