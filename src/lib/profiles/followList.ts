import type { FollowListUser } from '#/contract/people';
import { askedNow } from '#/lib/asked';
import type { Peer } from '#/lib/chat/convo';
import { errorText } from '#/lib/errorText';
import { noteFollowing, setFollowingFor } from '#/lib/followStore';
import { dropPostsOf } from '#/lib/posts/marks';
import { createStore, type Readable } from '#/lib/store';
import { social } from '#/social';
import { keepFresh } from './keepFresh';

export type FollowKind = 'followers' | 'following';

export interface FollowListState {
  /** null while the first page is on its way. */
  users: FollowListUser[] | null;
  /** Hidden from the viewer. */
  withheld: boolean;
  error: string;
  /** A further page is on its way. */
  paging: boolean;
  query: string;
}

/** Whom somebody follows, or who follows them, for one opening of the list. */
export interface FollowList extends Readable<FollowListState> {
  /** Keeps the list up to date until the returned function is called. */
  open(): () => void;
  search(text: string): void;
  more(): Promise<void>;
  setFollowing(user: FollowListUser, on: boolean): Promise<void>;
}

interface Loaded {
  users: FollowListUser[];
  cursor: number | null;
  pages: number;
}

/** What the button goes by, and whether a request has changed it. */
interface Standing extends Pick<FollowListUser, 'is_following' | 'requested'> {
  isNews: boolean;
}

const SEARCH_MS = 180;

export function createFollowList(token: string, person: Peer, kind: FollowKind): FollowList {
  const state = createStore<FollowListState>({
    users: null,
    withheld: false,
    error: '',
    paging: false,
    query: '',
  });
  /** The list without a search, and what the server has found for the present one. */
  let whole: Loaded | null = null;
  let found: Loaded | null = null;
  let searching: ReturnType<typeof setTimeout> | undefined;
  /** By user id: what was asked for before says nothing about the button. */
  const pressed = new Map<string, number>();
  /** How the server has each of them after the last request; the next one waits for it. */
  const sending = new Map<string, Promise<Standing>>();

  const query = () => state.get().query.trim();
  const set = (changes: Partial<FollowListState>) => state.set((held) => ({ ...held, ...changes }));
  const show = () =>
    set({ users: query() ? (found?.users ?? matching(whole?.users, query())) : (whole?.users ?? null) });

  async function ask(q: string, cursor = 0) {
    const asked = askedNow();
    const {
      users = [],
      private: withheld,
      next_cursor,
    } = await social.followList(token, person, kind, q, cursor);
    noteFollowing(
      users.map((user) => [user.user_id, user.is_following]),
      asked,
    );
    const held = new Map(
      [...(whole?.users ?? []), ...(found?.users ?? [])].map((user) => [user.user_id, user]),
    );
    const newest = users.map((user) => {
      const before = held.get(user.user_id);
      if (!before || asked >= (pressed.get(user.user_id) ?? 0)) return user;
      return { ...user, is_following: before.is_following, requested: before.requested };
    });
    return { users: newest, withheld, cursor: next_cursor || null };
  }

  async function load(): Promise<void> {
    try {
      const { withheld, ...page } = await ask('');
      whole = withFirstPage(whole, page);
      set({ withheld, error: '' });
    } catch (error) {
      if (whole) return;
      whole = { users: [], cursor: null, pages: 0 };
      set({ error: errorText(error, "Couldn't load this list") });
    }
    show();
  }

  async function find(): Promise<void> {
    const q = query();
    if (!q) return load();
    const reply = await ask(q).catch((error: unknown) => {
      if (q === query()) set({ error: errorText(error, "Couldn't load this list") });
      return null;
    });
    if (!reply || q !== query()) return;
    found = { ...reply, pages: 1 };
    set({ withheld: reply.withheld, error: '' });
    show();
  }

  function patch(userId: string, changes: Partial<FollowListUser>): void {
    const patched = (list: Loaded | null) =>
      list && {
        ...list,
        users: list.users.map((user) => (user.user_id === userId ? { ...user, ...changes } : user)),
      };
    whole = patched(whole);
    found = patched(found);
    show();
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    open() {
      void load();
      // What a search has found stays as it is; one that failed is made again.
      const stop = keepFresh(() => (query() && !state.get().error ? undefined : find()));
      return () => {
        stop();
        clearTimeout(searching);
      };
    },
    search(text) {
      found = null;
      set({ query: text });
      show();
      clearTimeout(searching);
      searching = setTimeout(() => void find(), SEARCH_MS);
    },
    async more() {
      const q = query();
      const list = q ? found : whole;
      if (!list?.cursor || state.get().paging) return;
      set({ paging: true });
      const reply = await ask(q, list.cursor).catch(() => null);
      set({ paging: false });
      const held = q ? found : whole;
      if (!reply || q !== query() || held?.cursor !== list.cursor) return;
      const known = new Set(held.users.map((user) => user.user_id));
      const next: Loaded = {
        users: [...held.users, ...reply.users.filter((user) => !known.has(user.user_id))],
        cursor: reply.cursor,
        pages: held.pages + 1,
      };
      if (q) found = next;
      else whole = next;
      show();
    },
    async setFollowing(user, on) {
      const userId = user.user_id;
      const asked = askedNow();
      pressed.set(userId, Infinity);
      const asks = on && user.is_private;
      patch(userId, { is_following: on && !asks, requested: asks });
      const { is_following, requested } = user;
      const before = sending.get(userId) ?? Promise.resolve({ is_following, requested, isNews: false });
      const sent = before.then(async (stands) => {
        const reply = await social.follow(token, user, on).catch(() => null);
        return reply ? { is_following: reply.following, requested: reply.requested, isNews: true } : stands;
      });
      sending.set(userId, sent);
      const { isNews, ...stands } = await sent;
      if (sending.get(userId) !== sent) return;
      sending.delete(userId);
      pressed.set(userId, askedNow());
      patch(userId, stands);
      if (!isNews) return;
      setFollowingFor(userId, stands.is_following, asked);
      if (user.is_private && !stands.is_following) dropPostsOf(userId, asked);
    },
  };
}

function matching(users: FollowListUser[] | undefined, query: string): FollowListUser[] | null {
  const q = query.toLowerCase();
  const has = (text: string) => text.toLowerCase().includes(q);
  return users?.filter(({ username, name }) => has(username) || has(name)) ?? null;
}

/**
 * A fresh first page over a list that has been paged further: what stood above its last name and isn't in it has left,
 * what stands below stays.
 */
export function withFirstPage(held: Loaded | null, { users, cursor }: Omit<Loaded, 'pages'>): Loaded {
  if (!held || held.pages <= 1 || cursor === null) return { users, cursor, pages: 1 };
  const places = new Map(held.users.map((user, place) => [user.user_id, place]));
  const last = users.findLast((user) => places.has(user.user_id));
  if (!last) return { users, cursor, pages: 1 };
  const fresh = new Set(users.map((user) => user.user_id));
  const below = held.users.slice((places.get(last.user_id) ?? 0) + 1);
  return { ...held, users: [...users, ...below.filter((user) => !fresh.has(user.user_id))] };
}
