import type { NotificationItem } from '#/contract/notifications';
import type { UserSummary } from '#/contract/user';
import { createStore, type Readable } from '#/lib/store';
import { social } from '#/social';

export interface InboxState {
  /** null until the first load. */
  items: NotificationItem[] | null;
  requests: UserSummary[] | null;
  /** Not read before the panel opened, by id; they stay so until it closes. */
  fresh: ReadonlySet<string>;
}

/** An account's notifications and the requests to follow it. */
export interface Inbox extends Readable<InboxState> {
  /** The panel opens: what was new then is no longer. */
  begin(): void;
  load(): Promise<boolean>;
  /** Loads, and marks as read what has come; false when nobody was told. */
  read(): Promise<boolean>;
  remove(id: string): Promise<void>;
  respond(username: string, accept: boolean): Promise<void>;
}

export function createInbox(token: string): Inbox {
  const state = createStore<InboxState>({ items: null, requests: null, fresh: new Set() });
  let loads = 0;
  /** Taken away here; a list that was asked for before still has them. */
  const gone = new Set<string>();
  const answered = new Set<string>();
  const set = (changes: Partial<InboxState>) => state.set((held) => ({ ...held, ...changes }));

  async function load(): Promise<boolean> {
    const mine = ++loads;
    const replies = await Promise.all([social.notifications(token), social.followRequests(token)]).catch(
      () => null,
    );
    if (mine !== loads) return false;
    if (!replies) {
      const { items, requests } = state.get();
      set({ items: items ?? [], requests: requests ?? [] });
      return false;
    }
    const [{ notifications = [] }, { requests = [] }] = replies;
    const items = notifications.filter(({ id }) => !gone.has(id));
    const unread = items.filter((item) => !item.read).map(({ id }) => id);
    set({
      items,
      requests: requests.filter(({ username }) => !answered.has(username)),
      fresh: new Set([...state.get().fresh, ...unread]),
    });
    return true;
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    begin: () => set({ fresh: new Set() }),
    load,
    async read() {
      // Not together: a list that comes late would have been read by then.
      if (!(await load())) return false;
      return social.notificationsRead(token).then(
        () => true,
        () => false,
      );
    },
    async remove(id) {
      gone.add(id);
      set({ items: state.get().items?.filter((item) => item.id !== id) ?? null });
      await social.notificationDelete(token, id).catch(() => gone.delete(id));
    },
    async respond(username, accept) {
      answered.add(username);
      set({ requests: state.get().requests?.filter((user) => user.username !== username) ?? null });
      const done = await social.followRespond(token, username, accept).then(
        () => true,
        () => false,
      );
      answered.delete(username);
      if (!done) await load();
    },
  };
}
