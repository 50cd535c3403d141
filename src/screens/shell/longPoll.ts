import { notifyAuthExpired } from '#/api/request';
import { SERVER_URL } from '#/config';
import type { PollEvent, PollReply } from '#/contract/events';
import { askedNow } from '#/lib/asked';
import { chatList } from '#/lib/chat/list/chatList';
import { latestPeople } from '#/lib/followStore';
import { isWithin } from '#/lib/isWithin';
import { PAGE_HEADER } from '#/lib/pageName';
import { pickerActive } from '#/lib/pictures/pickerState';
import { noteRestrictionError } from '#/lib/restriction';
import { latestPosts } from '#/lib/posts/marks';
import { createLoader, emitServerBack, onUnanswered } from '#/lib/serverBack';
import { noteServerTime, serverTime } from '#/lib/serverTime';
import { shellSlots } from '#/lib/shellSlots';
import { activity, onActivity, type Activity } from '#/platform/appState';
import { social } from '#/social';
import { otherAccounts, refreshAccount } from './account';
import { refreshNotifCount } from './badges';
import { endSilentCalls } from './calls';
import { bump, type CallsState, type ShellCore } from './core';

const HOLD_S = 25;
/** Ends a request without an answer, which the phone itself never does. */
const GIVE_UP_MS = 40_000;
const PING_MS = 10_000;
/** The first answer comes at once, unless the line is slow. */
const START_MS = 2_000;
const REBUILT_MS = 2_000;
/** Changes of posts and people are told only to those who are there, which a page isn't after such a silence. */
const AWAY_MS = 35_000;
/** The server forgets old events: some may be missing after a longer silence, such as the computer's sleep. */
const LONG_SILENCE_MS = 5 * 60_000;
/** Events that only say that something is to be asked for anew, wherever it is open. */
const UNTOLD: PollEvent[] = [
  { type: 'story_new' },
  { type: 'story_activity' },
  { type: 'highlights', owner_id: '' },
];
/** So many posts and people on show are asked for anew. */
const SHOWN_MOST = 200;
/**
 * How long after a call without an answer the poll asks anew: each time twice as long when calls fail again soon
 * after the server was there.
 */
const LOOK_MS = { first: 1_000, longest: 20_000, again: 10_000 };
const PAUSE_MS = { expired: 5000, refused: 5000, otherStatus: 3000, failed: 2000 };

/** `asked`: when the server was asked for the event, if it doesn't tell it of its own accord. */
type Dispatch = (event: PollEvent, asked?: number) => Promise<void>;

/** Receives what happens and tells the server that the user is here. Answers the function that ends both. */
export function runLongPoll(core: ShellCore, dispatch: Dispatch): () => void {
  const { token, user } = core.host.session;
  if (!token) return () => undefined;
  const base = SERVER_URL.replace(/\/$/, '');
  const address = `${base}/poll?user_id=${encodeURIComponent(user.user_id)}`;
  let stopped = false;
  const { heard } = shellSlots;
  // A shell that is built anew for the same session goes on where the last one was.
  let cursor = heard?.token === token && isWithin(REBUILT_MS, heard.at) ? heard.cursor : -1;
  let heardAt = Date.now();
  /** The same by the server's clock. */
  let toldAt = -Infinity;
  /** The last answer left open whether the server had been silent. */
  let isUnsure = false;
  /** The calls that were there when the poll noticed that the server had been silent. */
  let callsBefore: CallsState | null = null;
  /** The server couldn't be asked at the start, so neither could the screens. */
  let startFailed = false;
  let outOfReach = false;
  let request: AbortController | null = null;
  /** The request was ended to ask anew at once. */
  let resumed = false;
  let looking: ReturnType<typeof setTimeout> | undefined;
  let lookMs = LOOK_MS.first;
  let backAt = 0;
  let endPause = () => {};

  const missed = createLoader(
    async () => {
      const asked = askedNow();
      const people = [...otherAccounts(core), ...latestPeople(SHOWN_MOST)].slice(0, SHOWN_MOST);
      const shown = { posts: latestPosts(SHOWN_MOST), people };
      return { asked, ...(await social.missedEvents(token, shown)) };
    },
    ({ asked, events = [] }) => void hand(events, asked),
  );

  const ping = () => void social.presencePing(token).catch(() => undefined);
  const offline = () => void social.presenceOffline(token).catch(() => undefined);
  const pause = (ms: number) =>
    new Promise<void>((go) => {
      const timer = setTimeout(go, ms);
      endPause = () => {
        clearTimeout(timer);
        go();
      };
    });

  function askAnew() {
    if (request) {
      resumed = true;
      request.abort();
    }
    endPause();
  }

  /** Soon asks anew after a failed call: a held poll notices late, or never, that the server was out of reach. */
  function look() {
    if (outOfReach || looking) return;
    lookMs = isWithin(LOOK_MS.again, backAt) ? Math.min(lookMs * 2, LOOK_MS.longest) : LOOK_MS.first;
    looking = setTimeout(() => {
      looking = undefined;
      outOfReach = true;
      askAnew();
    }, lookMs);
  }

  function tellBack() {
    clearTimeout(looking);
    looking = undefined;
    outOfReach = false;
    backAt = Date.now();
    emitServerBack();
  }

  async function loop() {
    while (!stopped) {
      const wait = await pollOnce().catch(() => {
        const wasResumed = resumed;
        resumed = false;
        startFailed ||= cursor < 0 && !wasResumed;
        outOfReach ||= !wasResumed;
        return wasResumed ? 0 : PAUSE_MS.failed;
      });
      if (wait > 0 && !stopped) await pause(wait);
    }
  }

  /** Answers how long to wait before the next request. */
  async function pollOnce(): Promise<number> {
    const mine = new AbortController();
    request = mine;
    const tooLong = setTimeout(() => mine.abort(), GIVE_UP_MS);
    if (!isWithin(AWAY_MS, heardAt)) callsBefore ??= core.calls.get();
    try {
      const headers = { 'X-Auth-Token': token, ...PAGE_HEADER };
      const wait = outOfReach || !isWithin(AWAY_MS, heardAt) ? 0 : HOLD_S;
      const reply = await fetch(`${address}&after=${cursor}&wait=${wait}`, {
        headers,
        // Two tabs ask for the same address: a browser's cache would let the second one wait for the first.
        cache: 'no-store',
        signal: mine.signal,
      });
      const { status } = reply;
      const body = await reply.text();
      request = null;
      if (stopped) return 0;
      if (status === 401) {
        notifyAuthExpired();
        return PAUSE_MS.expired;
      }
      if (status === 403) {
        noteRestrictionError(errorOf(body), token);
        return PAUSE_MS.refused;
      }
      if (!reply.ok) {
        startFailed ||= cursor < 0;
        outOfReach = true;
        return PAUSE_MS.otherStatus;
      }
      await take(JSON.parse(body) as Partial<PollReply>);
      return 0;
    } finally {
      request = null;
      clearTimeout(tooLong);
    }
  }

  async function take({ cursor: next, events = [], now }: Partial<PollReply>) {
    if (now) noteServerTime(now);
    const isFirst = cursor < 0;
    if (typeof next === 'number') cursor = next;
    const isLate = !isWithin(LONG_SILENCE_MS, heardAt);
    // A clock that was set, as the network does, says of no call that it is over: both must tell of the silence.
    const wasSilent = Math.min(Date.now() - heardAt, serverTime() - toldAt) >= LONG_SILENCE_MS;
    // Or the answer was written before the computer slept, and read only now. The next one comes at once, and tells.
    isUnsure = isLate && !wasSilent && !isUnsure;
    if (!isWithin(AWAY_MS, heardAt)) void missed.load();
    // The server tells only what happens after the first answer. When that is late, the screens have long been loaded.
    startFailed ||= isFirst && !isWithin(START_MS, heardAt);
    // The call that got no answer may have asked about the account.
    if (startFailed || isLate || outOfReach) void refreshAccount(core);
    if (startFailed || isLate || (outOfReach && chatList(token).isMissed())) reloadChats();
    if (outOfReach || isLate) refreshNotifCount(core);
    if (isLate) bump(core, 'profileRefreshKey');
    if (outOfReach) tellBack();
    startFailed = false;
    if (wasSilent) endSilentCalls(core, callsBefore ?? core.calls.get());
    if (!isUnsure) {
      heardAt = Date.now();
      toldAt = serverTime();
      callsBefore = null;
    }
    if (events.some(({ type }) => type === 'dm' || type === 'group')) reloadChats();
    if (events.some(({ type }) => type === 'notify')) refreshNotifCount(core);
    await hand(isLate ? [...UNTOLD, ...events] : events);
  }

  async function hand(events: PollEvent[], asked?: number) {
    for (const event of events) {
      if (stopped) return;
      await dispatch(event, asked).catch((error: unknown) => console.warn('an event was dropped', error));
    }
  }

  const reloadChats = () => bump(core, 'threadRefreshKey', 'messagesRefreshKey');

  function handleAppState(now: Activity) {
    if (now !== 'active') {
      if (pickerActive()) ping();
      else offline();
      return;
    }
    ping();
    askAnew();
    reloadChats();
    void refreshAccount(core);
  }

  if (activity() === 'active') ping();
  const timer = setInterval(() => (activity() === 'active' || pickerActive()) && ping(), PING_MS);
  const stops = [onActivity(handleAppState), onUnanswered(look)];
  if (user.user_id) void loop();

  return () => {
    stopped = true;
    shellSlots.heard = cursor < 0 ? null : { token, cursor, at: Date.now() };
    missed.stop();
    request?.abort();
    endPause();
    clearInterval(timer);
    clearTimeout(looking);
    for (const stop of stops) stop();
    offline();
  };
}

function errorOf(body: string): string {
  try {
    return String((JSON.parse(body) as { error?: unknown } | null)?.error ?? '');
  } catch {
    return '';
  }
}
