import type { CustomFeed, FeedGenre } from '#/contract/feeds';
import { social } from '#/social';
import { errorText } from '../errorText';
import { pause } from '../pause';
import { createLoader, loadSurely } from '../serverBack';
import { createStore, type Store } from '../store';
import { showToast } from '../toastBus';

export interface FeedChoice {
  name: string;
  genres: string[];
}

export interface CustomFeedsState {
  feeds: CustomFeed[];
  topics: FeedGenre[];
  maxTopics: number;
  /** What the editor is open for; a new feed when it holds none. */
  editing: { feed: CustomFeed | null } | null;
  menuOf: CustomFeed | null;
  deleting: CustomFeed | null;
  busy: boolean;
  error: string;
}

/** The feeds that the user has made from topics, with what is open to change them. */
export interface CustomFeeds {
  state: Store<CustomFeedsState>;
  /** Answers the function that ends it. */
  load: () => () => void;
  openEditor: (feed: CustomFeed | null) => void;
  closeEditor: () => void;
  openMenu: (feed: CustomFeed) => void;
  closeMenu: () => void;
  askToDelete: (feed: CustomFeed | null) => void;
  /** Answers whether it is saved. */
  save: (choice: FeedChoice) => Promise<boolean>;
  rename: (name: string) => Promise<boolean>;
  remove: () => Promise<void>;
}

/** The calls of one kind of feed. */
export interface FeedCalls {
  list: (token: string) => Promise<{ feeds?: CustomFeed[] }>;
  create: (token: string, name: string, genres: string[]) => Promise<CustomFeed>;
  update: (token: string, id: string, changes: { name: string; genres?: string[] }) => Promise<CustomFeed>;
  remove: (token: string, id: string) => Promise<unknown>;
}

export const VOICE_FEEDS: FeedCalls = {
  list: social.myFeeds,
  create: social.createFeed,
  update: social.updateFeed,
  remove: social.deleteFeed,
};

export const MOMENT_FEEDS: FeedCalls = {
  list: social.visualFeeds,
  create: social.createVisualFeed,
  update: social.updateVisualFeed,
  remove: social.deleteVisualFeed,
};

interface Owner {
  calls: FeedCalls;
  getToken: () => string;
  /** A feed was made. */
  onMade: (feed: CustomFeed) => void;
  /** A feed has other topics. */
  onChanged: (feed: CustomFeed) => void;
  onRemoved: (feed: CustomFeed) => void;
}

/** The feed that everybody has. */
export const FOR_YOU = 'foryou';

const MAX_TOPICS = 5;
const ANSWER_MS = 12_000;
const LOOKS = 4;
const LOOK_MS = 2_500;

export function createCustomFeeds({ calls, getToken, onMade, onChanged, onRemoved }: Owner): CustomFeeds {
  const state = createStore<CustomFeedsState>({
    feeds: [],
    topics: [],
    maxTopics: MAX_TOPICS,
    editing: null,
    menuOf: null,
    deleting: null,
    busy: false,
    error: '',
  });
  const change = (next: Partial<CustomFeedsState>) => state.set((held) => ({ ...held, ...next }));
  const listed = createLoader(
    () => calls.list(getToken()),
    ({ feeds }) => change({ feeds: feeds ?? [] }),
  );
  /** The user has changed them: a list that is on its way may not know. */
  function changeFeeds(next: (held: CustomFeed[]) => CustomFeed[]): void {
    change({ feeds: next(state.get().feeds) });
    listed.changed();
  }
  const replace = (feed: CustomFeed) =>
    changeFeeds((held) => held.map((each) => (each.id === feed.id ? feed : each)));

  return {
    state,
    load() {
      const token = getToken();
      void listed.load();
      const stopTopics = loadSurely(
        () => social.feedGenres(token),
        ({ genres, max }) => change({ topics: genres ?? [], maxTopics: max || MAX_TOPICS }),
      );
      return () => {
        listed.stop();
        stopTopics();
      };
    },
    openEditor: (feed) => change({ editing: { feed }, menuOf: null, error: '' }),
    closeEditor: () => change({ editing: null }),
    openMenu: (feed) => change({ menuOf: feed, error: '' }),
    closeMenu: () => change({ menuOf: null }),
    askToDelete: (feed) => change({ deleting: feed, menuOf: null }),
    async save({ name, genres }) {
      const opened = state.get().editing;
      const edited = opened?.feed;
      // By then the editor may be open for another feed.
      const close = () => {
        if (state.get().editing !== opened) return false;
        change({ editing: null });
        return true;
      };
      return working('Could not save. Try again.', async () => {
        if (edited) {
          const changed = await calls.update(getToken(), edited.id, { name, genres });
          replace(changed);
          close();
          onChanged(changed);
          return;
        }
        const made = await make(name, genres);
        changeFeeds((held) => (held.some(({ id }) => id === made.id) ? held : [...held, made]));
        // Whoever has closed it meanwhile goes on with what is on show.
        if (close()) onMade(made);
      });
    },
    async rename(name) {
      const feed = state.get().menuOf;
      if (!feed) return false;
      return working('Could not rename. Try again.', async () => {
        replace(await calls.update(getToken(), feed.id, { name }));
        if (state.get().menuOf === feed) change({ menuOf: null });
      });
    },
    async remove() {
      const feed = state.get().deleting;
      change({ deleting: null });
      if (!feed) return;
      try {
        await calls.remove(getToken(), feed.id);
      } catch (error) {
        return showToast(errorText(error, 'Could not delete. Try again.'));
      }
      changeFeeds((held) => held.filter(({ id }) => id !== feed.id));
      onRemoved(feed);
    },
  };

  async function working(failure: string, work: () => Promise<void>): Promise<boolean> {
    if (state.get().busy) return false;
    const onShow = () => state.get().editing ?? state.get().menuOf;
    const opened = onShow();
    change({ busy: true, error: '' });
    try {
      await work();
      return true;
    } catch (error) {
      const text = errorText(error, failure);
      if (onShow() === opened) change({ error: text });
      else showToast(text);
      return false;
    } finally {
      change({ busy: false });
    }
  }

  /** The server may take long to fill a new feed: then it is looked for in the list of feeds. */
  async function make(name: string, genres: string[]): Promise<CustomFeed> {
    const known = new Set(state.get().feeds.map(({ id }) => id));
    const answer = await Promise.race([calls.create(getToken(), name, genres), pause(ANSWER_MS)]);
    if (answer) return answer;
    for (let look = 0; look < LOOKS; look += 1) {
      const listed = await calls.list(getToken()).catch(() => null);
      const made = listed?.feeds?.find((feed) => !known.has(feed.id) && feed.name === name);
      if (made) return made;
      await pause(LOOK_MS);
    }
    throw new Error('Still working on it. Check your feeds in a moment.');
  }
}
