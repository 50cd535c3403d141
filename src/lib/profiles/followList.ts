import type { FollowListUser } from '#/contract/people';
import { askedNow } from '#/lib/asked';
import type { Peer } from '#/lib/chat/convo';
import { errorText } from '#/lib/errorText';
import { noteFollowing, onTies, withTie } from '#/lib/followStore';
import { createStore, type Readable } from '#/lib/store';
import { social } from '#/social';
import { followPerson } from './follow';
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
  setFollowing(user: FollowListUser, on: boolean): Promise<boolean>;
}

interface Loaded {
  users: FollowListUser[];
  cursor: number | null;
  pages: number;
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
  /** Whose button was pressed here, by user id. */
  const pressed = new Set<string>();

  const query = () => state.get().query.trim();
  const set = (changes: Partial<FollowListState>) => state.set((held) => ({ ...held, ...changes }));
  function show(): void {
    const users = query() ? (found?.users ?? matching(whole?.users, query())) : whole?.users;
    set({ users: users?.map(withTie) ?? null });
  }

  async function ask(q: string, cursor = 0) {
    const asked = askedNow();
    const {
      users = [],
      private: withheld,
      next_cursor,
    } = await social.followList(token, person, kind, q, cursor);
    noteFollowing(
      users.map((user) => [user.user_id, user.is_following, user.requested]),
      asked,
    );
    return { users, withheld, cursor: next_cursor || null };
  }

  async function load(): Promise<void> {
    try {
      const { withheld, ...page } = await ask('');
      whole = withPressed(whole, page, pressed);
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

  return {
    get: state.get,
    subscribe: state.subscribe,
    open() {
      void load();
      // What a search has found stays as it is; one that failed is made again.
      const stop = keepFresh(() => (query() && !state.get().error ? undefined : find()));
      const stopTies = onTies(show);
      return () => {
        stop();
        stopTies();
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
    setFollowing(user, on) {
      if (kind === 'following') pressed.add(user.user_id);
      return followPerson(token, user, on);
    },
  };
}

function matching(users: FollowListUser[] | undefined, query: string): FollowListUser[] | null {
  const q = query.toLowerCase();
  const has = (text: string) => text.toLowerCase().includes(q);
  return users?.filter(({ username, name }) => has(username) || has(name)) ?? null;
}

/**
 * Whoever was unfollowed here keeps their place until the next opening. If the others moved up while the user goes on,
 * the next press would hit the wrong one.
 */
function withPressed(
  held: Loaded | null,
  fresh: Omit<Loaded, 'pages'>,
  pressed: ReadonlySet<string>,
): Loaded {
  const kept = [...(held?.users ?? []).entries()].filter(([, { user_id }]) => pressed.has(user_id));
  const known = new Set(kept.map(([, { user_id }]) => user_id));
  const others = (users: FollowListUser[]) => users.filter(({ user_id }) => !known.has(user_id));
  const users = others(fresh.users);
  // Whoever is followed again comes first on the server: a whole page of them says nothing of the others.
  if (held && fresh.cursor && users.length === 0) return held;
  const merged = withFirstPage(held && { ...held, users: others(held.users) }, { ...fresh, users });
  for (const [place, user] of kept) merged.users.splice(place, 0, user);
  return merged;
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
