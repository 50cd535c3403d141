import type { NotificationItem } from '#/contract/notifications';
import type { UserSummary } from '#/contract/user';
import { askedNow } from '#/lib/asked';
import { errorText } from '#/lib/errorText';
import { createStore, type Readable } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { UNREACHED } from '#/lib/unreached';
import { social } from '#/social';
import { onBlocked } from './block';
import { keepFresh } from './keepFresh';

export interface InboxState {
  /** null until the first load, `UNREACHED` when it failed. */
  items: NotificationItem[] | null;
  requests: UserSummary[] | null;
  /** Not read before the panel opened, by id; they stay so until it closes. */
  fresh: ReadonlySet<string>;
}

/** An account's notifications and the requests to follow it. */
export interface Inbox extends Readable<InboxState> {
  /** The panel opens: what was new at its last opening is no longer. */
  begin(): void;
  /** Takes out withdrawn requests and whoever is blocked, until the returned function is called. */
  watch(): () => void;
  load(): Promise<boolean>;
  /** Loads, and marks as read what has come; false when the server couldn't be asked or told. */
  read(): Promise<boolean>;
  remove(id: string): Promise<void>;
  respond(person: UserSummary, accept: boolean): Promise<void>;
}

export function createInbox(token: string): Inbox {
  const state = createStore<InboxState>({ items: null, requests: null, fresh: new Set() });
  let latest = Promise.resolve(false);
  let loads = 0;
  /** Loads on their way: a slow one isn't begun anew. */
  let pending = 0;
  /** When the newest notification came that this opening has listed; null before its first list. */
  let listedUntil: number | null = null;
  /** Taken away here; a list that was asked for before still has them. */
  const gone = new Set<string>();
  /** When each request was answered, by user id; Infinity until the server knows. A new one may follow. */
  const answered = new Map<string, number>();
  const set = (changes: Partial<InboxState>) => state.set((held) => ({ ...held, ...changes }));

  /** Puts back what the server didn't take away, each in its place: the newest first, as the server lists them. */
  function bringBack(rows: NotificationItem[]): void {
    const items = [...(state.get().items ?? []), ...rows];
    set({ items: [...items].sort((a, b) => b.created_at - a.created_at || (a.id < b.id ? -1 : 1)) });
  }

  function load(): Promise<boolean> {
    latest = fetchLists();
    return latest;
  }

  async function fetchLists(): Promise<boolean> {
    const mine = ++loads;
    const asked = askedNow();
    pending += 1;
    const replies = await Promise.all([social.notifications(token), social.followRequests(token)]).catch(
      () => null,
    );
    pending -= 1;
    if (mine !== loads) return latest;
    if (!replies) {
      const { items, requests } = state.get();
      set({ items: items ?? UNREACHED, requests: requests ?? [] });
      return false;
    }
    const [{ notifications = [] }, { requests = [] }] = replies;
    const isAnswered = (userId: string) => (answered.get(userId) ?? 0) > asked;
    const items = notifications.filter(
      ({ id, kind, actor }) => !gone.has(id) && !(kind === 'follow_request' && isAnswered(actor.user_id)),
    );
    // What came after the last list may have been marked as read along with it.
    const isNew = (item: NotificationItem) =>
      !item.read || (listedUntil !== null && item.created_at > listedUntil);
    const unread = items.filter(isNew).map(({ id }) => id);
    listedUntil = Math.max(listedUntil ?? 0, ...items.map((item) => item.created_at));
    set({
      items,
      requests: requests.filter(({ user_id }) => !isAnswered(user_id)),
      fresh: new Set([...state.get().fresh, ...unread]),
    });
    return true;
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    begin() {
      listedUntil = null;
      set({ fresh: new Set() });
    },
    watch() {
      const stopFresh = keepFresh(() => (pending === 0 && state.get().requests?.length ? load() : undefined));
      const stopHearing = onBlocked(() => void load());
      return () => {
        stopFresh();
        stopHearing();
      };
    },
    load,
    async read() {
      // One after the other: a list that comes late would already count as read.
      if (!(await load())) return false;
      return social.notificationsRead(token).then(
        () => true,
        () => false,
      );
    },
    async remove(id) {
      const { items } = state.get();
      gone.add(id);
      set({ items: items?.filter((item) => item.id !== id) ?? null });
      try {
        await social.notificationDelete(token, id);
      } catch (error) {
        gone.delete(id);
        bringBack(items?.filter((item) => item.id === id) ?? []);
        showToast(errorText(error, 'Could not delete — try again'));
      }
    },
    async respond(person, accept) {
      const { user_id } = person;
      answered.set(user_id, Infinity);
      const { items, requests } = state.get();
      // The notice of it goes with the request.
      const isNotice = ({ kind, actor }: NotificationItem) =>
        kind === 'follow_request' && actor.user_id === user_id;
      set({
        requests: requests?.filter((user) => user.user_id !== user_id) ?? null,
        items: items?.filter((item) => !isNotice(item)) ?? null,
      });
      try {
        await social.followRespond(token, person, accept);
        answered.set(user_id, askedNow());
      } catch (error) {
        answered.delete(user_id);
        showToast(errorText(error, "Couldn't answer the request — try again"));
        if (await load()) return;
        const asks = requests?.filter((user) => user.user_id === user_id) ?? [];
        set({ requests: [...asks, ...(state.get().requests ?? [])] });
        bringBack(items?.filter(isNotice) ?? []);
      }
    },
  };
}
