import type { RecentMessages } from '#/api/dm';
import type { DmChat, GroupChat } from '#/contract/chat';
import type { NotesFeed } from '#/contract/notes';
import type { OnlineFriend } from '#/contract/services';
import { isOvertaken } from '#/crypto/state';
import { accountTag } from '#/lib/accountTag';
import { askedNow } from '#/lib/asked';
import { emitIncomingDm } from '#/lib/chat/incomingBus';
import { isOver } from '#/lib/sessionEnd';
import { getSnap, putSnap, snapsLoaded } from '#/lib/snaps';
import { createStore, type Readable } from '#/lib/store';
import { social } from '#/social';
import { createLoads } from '../loads';
import { knowOldNames, moveByLists, moveByNames, moveByThreads, oldNames } from '../oldNames';
import { addRecentToCache } from '../threadCache';
import { withChanges, type Change } from './held';
import { isOutdated, withPreview, type ChatPreview } from './previews';

/** All chats of one account as screens show them. */
export interface ChatLists {
  /** In the server's order. */
  chats: DmChat[];
  requests: DmChat[];
  groups: GroupChat[];
  friends: OnlineFriend[];
  notes: NotesFeed;
  /** The server has answered, or the lists of the last visit are shown. */
  ready: boolean;
  /** The same for the friends, whom not every load brings. */
  friendsReady: boolean;
  /** How many chats wait to be read, without the muted ones. */
  unread: number;
}

type Kept = Omit<ChatLists, 'ready' | 'friendsReady' | 'unread'>;
/** `byId`: chats are kept under user ids. Older versions kept them under usernames. */
type Stored = Partial<Kept> & { byId?: true; oldNames?: Record<string, string> };
type Row = DmChat | GroupChat;

export interface ChatList extends Readable<ChatLists> {
  /** Settles when the stored lists are read, and chats of an older version moved. */
  readonly started: Promise<void>;
  /** Loads at once: somebody opens or pulls the list. `people` brings friends and notes, too. */
  load(people?: boolean): Promise<void>;
  /** Something happened: loads, but not more often than each second. */
  loadSoon(people?: boolean): Promise<void>;
  /** The last load has failed, at least in part. */
  isMissed(): boolean;
  /** All is here: the last load brought it, not an earlier visit. */
  isWhole(): boolean;
  /**
   * Shows a change at once, null to take the row out, and sends it. When that fails, the row is as it was and the
   * error goes to the caller.
   */
  change(
    id: string,
    patch: Partial<DmChat> | Partial<GroupChat> | null,
    send: () => Promise<unknown>,
  ): Promise<void>;
  /** The server has the chat no more. */
  takeOut(id: string): void;
  /** Everything in the chat has been seen, here or on another phone. */
  markRead(id: string): void;
  /** Unix seconds of the newest message that the server is known to have in a chat; absent while one is on its way. */
  newestIn(id: string): number | undefined;
  /** By thread or group id. */
  setPreview(id: string, preview: Omit<ChatPreview, 'afterLoad'> | null): void;
}

const APART_MS = 1_000;
const SNAP = 'chats';
const SNAP_AGE_MS = 86_400_000;
const KEPT_ROWS = { chats: 40, requests: 20, groups: 30, friends: 40 };
const NOTHING: ChatLists = {
  chats: [],
  requests: [],
  groups: [],
  friends: [],
  notes: { mine: null, friends: [] },
  ready: false,
  friendsReady: false,
  unread: 0,
};

const lists = new Map<string, ChatList>();

/** The one list of an account's chats: for the badge, the messages page and the assistant's replies. */
export function chatList(token: string): ChatList {
  const tag = accountTag(token);
  const list = lists.get(tag) ?? createChatList(token);
  lists.set(tag, list);
  return list;
}

/** The account leaves this phone. */
export function forgetChatList(token: string): void {
  lists.delete(accountTag(token));
}

function createChatList(token: string): ChatList {
  const shown = createStore<ChatLists>(NOTHING);
  const previews = new Map<string, ChatPreview>();
  /** As the server sent them. */
  let rows: Kept = NOTHING;
  let ready = false;
  let friendsReady = false;
  let changes: Change[] = [];
  /** By chat: the first load that was asked for after it had been read. */
  const readBy = new Map<string, number>();
  let missed = false;
  let begun = 0;
  let applied = 0;
  /** The app was updated from a version that kept chats under usernames. */
  let isUpdated = false;
  /** Empty replies in a row. */
  const empty = { chats: 0, groups: 0 };
  /** The last reply was empty, and the rows from before it still stand: it may have been a hiccup. */
  const outlasts = (name: keyof typeof empty) => empty[name] === 1;
  /** By chat: the newest message that a list has brought; null before the first list. */
  let told: Map<string, number> | null = null;

  function show(): void {
    const before = shown.get();
    const fit = <R extends Row>(list: R[], old: R[]) =>
      withChanges(
        list.map((row) => asRead(withPreview(row, previews.get(idOf(row))), idOf(row))),
        idOf,
        changes,
        old,
      );
    const chats = fit(rows.chats, before.chats);
    const requests = withChanges(
      rows.requests.map((row) => asRead(row, row.thread_id)),
      idOf,
      changes,
      before.requests,
    );
    const groups = fit(rows.groups, before.groups);
    // Rows that outlast an empty reply are only shown: the server counts them no more.
    const counted = [...(outlasts('chats') ? [] : chats), ...requests, ...(outlasts('groups') ? [] : groups)];
    const unread = counted.filter((row) => row.unread > 0 && !row.muted_msgs).length;
    const next = { ...rows, chats, requests, groups, ready, friendsReady, unread };
    const names = Object.keys(next) as (keyof ChatLists)[];
    if (names.some((name) => next[name] !== before[name])) shown.set(next);
  }

  function asRead<R extends Row>(row: R, id: string): R {
    return row.unread > 0 && (readBy.get(id) ?? 0) > applied ? { ...row, unread: 0 } : row;
  }

  function seed(): void {
    const kept = ready ? null : getSnap<Stored>(token, SNAP, SNAP_AGE_MS);
    if (!kept) return;
    const { byId: _, oldNames: __, ...lists } = kept;
    rows = { ...rows, ...lists };
    ready = true;
    friendsReady ||= rows.friends.length > 0;
    show();
  }

  /** Uses the stored list however old it is: it tells who had which name when chats were kept under names. */
  async function takeOver(): Promise<void> {
    const stored = getSnap<Stored>(token, SNAP, 0) ?? {};
    const { byId, chats = [], requests = [], friends = [] } = stored;
    isUpdated = !byId;
    if (stored.oldNames) knowOldNames(token, stored.oldNames);
    if (isUpdated) await moveByLists(token, [...chats, ...requests], friends);
  }

  /**
   * One empty reply may be a hiccup: only the second in a row empties a list that holds something. Rows that the user
   * has taken out don't count.
   */
  function adopt<R extends Row>(name: keyof typeof empty, reply: R[], before: R[], load: number): R[] {
    const removed = changes.filter(
      (change) => change.patch === null && (change.untilLoad ?? Infinity) <= load,
    );
    const held = before.filter((row) => !removed.some(({ id }) => id === idOf(row)));
    empty[name] = reply.length === 0 && held.length > 0 ? empty[name] + 1 : 0;
    return outlasts(name) ? held : reply;
  }

  async function load(wants: boolean[]): Promise<void> {
    const number = (begun += 1);
    const asked = askedNow();
    const people = wants.includes(true);
    const [dms, groups, presence, notes] = await Promise.all([
      social.dmList(token).catch(() => null),
      social.groupList(token).catch(() => null),
      people ? social.presence(token).catch(() => null) : null,
      people ? social.notesFeed(token).catch(() => null) : null,
      started,
    ]);
    missed = !dms || !groups;
    if (isOver(token)) return;
    const before = rows;
    rows = {
      chats: dms ? adopt('chats', dms.chats, before.chats, number) : before.chats,
      requests: dms?.requests ?? before.requests,
      groups: groups ? adopt('groups', groups.groups ?? [], before.groups, number) : before.groups,
      friends: presence ? (presence.friends ?? []) : before.friends,
      notes: notes ?? before.notes,
    };
    if (dms && groups) applied = number;
    ready ||= dms !== null;
    friendsReady ||= presence !== null;
    changes = changes.filter(({ untilLoad }) => untilLoad === null || untilLoad > applied);
    for (const [id, preview] of previews) if (isOutdated(preview, applied)) previews.delete(id);
    show();
    if (!dms) return;
    const all = [...rows.chats, ...rows.requests];
    moveByThreads(token, all);
    if (isUpdated) moveByNames(token, all);
    isUpdated = false;
    if (dms.chats.length > 0 || rows.chats.length === 0) keep(rows);
    await takeRecent(dms.recent, asked);
  }

  function keep({ notes, ...all }: Kept): void {
    const names = Object.keys(KEPT_ROWS) as (keyof typeof KEPT_ROWS)[];
    const cut = names.map((name) => [name, all[name].slice(0, KEPT_ROWS[name])]);
    putSnap(token, SNAP, { ...Object.fromEntries(cut), notes, byId: true, oldNames: oldNames(token) });
  }

  /** Keeps the newest messages for opening their chats, and tells an open chat those that no list brought before. */
  async function takeRecent(recent: RecentMessages[], asked: number): Promise<void> {
    const newest = new Map(recent.map(({ thread_id, messages }) => [thread_id, newestOf(messages)]));
    const before = told;
    told = newest;
    await addRecentToCache(
      token,
      [...recent].sort((one, other) => newestOf(other.messages) - newestOf(one.messages)),
      asked,
    );
    // The open chat may be another account's by now.
    if (!before || isOvertaken(token)) return;
    const newestBefore = Math.max(0, ...before.values());
    for (const { thread_id, user, messages } of recent) {
      const since = before.get(thread_id) ?? newestBefore;
      for (const message of messages) {
        if (message.from !== 'them' || message.created_at <= since) continue;
        const sender = { username: user.username };
        emitIncomingDm({ type: 'dm', thread_id, from: user.user_id, kind: message.kind, sender, message });
      }
    }
  }

  const loads = createLoads<boolean>(load, APART_MS);

  seed();
  const started = snapsLoaded().then(() => {
    seed();
    return takeOver();
  });

  function hold(id: string, patch: object | null): Change {
    const change: Change = { id, patch, untilLoad: null };
    changes = [...changes, change];
    show();
    return change;
  }

  return {
    started,
    get: shown.get,
    subscribe: shown.subscribe,
    load: (people = false) => loads.ask(people),
    loadSoon: (people = false) => loads.ask(people, true),
    isMissed: () => missed,
    isWhole: () => applied > 0 && !missed,
    async change(id, patch, send) {
      const change = hold(id, patch);
      try {
        await send();
        change.untilLoad = begun + 1;
      } catch (error) {
        changes = changes.filter((held) => held !== change);
        show();
        throw error;
      } finally {
        void loads.ask(false, true);
      }
    },
    takeOut(id) {
      hold(id, null).untilLoad = begun + 1;
      void loads.ask(false, true);
    },
    markRead(id) {
      readBy.set(id, begun + 1);
      show();
    },
    newestIn(id) {
      const row = [...rows.chats, ...rows.requests, ...rows.groups].find((each) => idOf(each) === id);
      const preview = previews.get(id);
      if (!row || preview?.sending) return undefined;
      return Math.max(row.last_at, preview?.at ?? 0);
    },
    setPreview(id, preview) {
      if (preview) previews.set(id, { ...preview, afterLoad: begun });
      else previews.delete(id);
      show();
    },
  };
}

const idOf = (row: Row) => ('group_id' in row ? row.group_id : row.thread_id);

function newestOf(messages: { created_at: number }[]): number {
  return messages.at(-1)?.created_at ?? 0;
}
