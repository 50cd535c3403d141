import type { UserSummary } from '#/contract/user';
import { onceGone } from '#/platform/otherTabs';
import { accountLists } from '../accountLists';
import { accountTag } from '../accountTag';
import { PAGE_HEADER } from '../pageName';

/** What a composer knows of the comment that is answered in it. */
export interface AnsweredComment {
  id: string;
  author: Pick<UserSummary, 'username'>;
}

/** The words of a comment as they were sent. */
export interface UnpostedComment {
  /** Every try carries it. */
  key: string;
  text: string;
  answered: AnsweredComment | null;
}

/** What an account has written below a post, until it is known to be there or given up. A restart finds it here. */
export interface UnpostedComments {
  keep: (comment: UnpostedComment) => void;
  drop: (key: string) => void;
  /** Hands over what earlier runs of the app have left, and what other tabs have left once they are gone. */
  takeUp: (show: (left: readonly UnpostedComment[]) => void) => void;
}

interface Kept extends UnpostedComment {
  /** In ms. */
  at: number;
  /** The tab, or run of the app, that has it in memory, too. */
  page: string;
}

/** By then nobody comes back to the post. */
const KEPT_MS = 30 * 86_400_000;
const lists = accountLists<Kept>('kivo.comments.v1.', () => KEPT_MS);
const PAGE = PAGE_HEADER['X-Page'];

export function unpostedComments(token: string, postId: string): UnpostedComments {
  const tag = accountTag(token);
  const change = (next: (held: Kept[]) => Kept[]) => lists.change(tag, postId, next);
  const without = (held: readonly Kept[], key: string) => held.filter((each) => each.key !== key);

  async function takeOver(page: string): Promise<Kept[]> {
    let left: Kept[] = [];
    await change((held) => {
      left = held.filter((each) => each.page === page);
      return held.map((each) => (each.page === page ? { ...each, page: PAGE } : each));
    });
    return left;
  }

  return {
    keep({ key, text, answered }) {
      const whom = answered && { id: answered.id, author: { username: answered.author.username } };
      const kept = { key, text, answered: whom, at: Date.now(), page: PAGE };
      void change((held) => [...without(held, key), kept]);
    },
    drop: (key) => void change((held) => without(held, key)),
    takeUp(show) {
      const act = async (page: string) => {
        const left = await takeOver(page);
        if (left.length > 0) show(left);
      };
      void lists
        .read(tag)
        .then(({ [postId]: held = [] }) => {
          const pages = new Set(held.map(({ page }) => page));
          pages.delete(PAGE);
          // Where a browser can't say whether a tab is gone, they come at once: their key keeps them from standing twice.
          return Promise.all([...pages].map((page) => onceGone(page, () => act(page)).then(() => act(page))));
        })
        .catch(() => undefined);
    },
  };
}

/** Whether comments of this account were sent and aren't known to be there. */
export async function hasUnposted(token: string): Promise<boolean> {
  const held = await lists.read(accountTag(token)).catch(() => ({}));
  return Object.values(held).some((comments) => comments.length > 0);
}

/** The session is over. */
export function forgetComments(token: string): void {
  void lists.forget(accountTag(token));
}
