import type { CommentKind } from '#/contract/comments';
import type { UserSummary } from '#/contract/user';
import { deleteDocument, keepDocument, readFile, writeCacheFile } from '#/platform/files';
import { onceGone } from '#/platform/otherTabs';
import { accountLists } from '../accountLists';
import { accountTag } from '../accountTag';
import { isYounger } from '../isWithin';
import { PAGE_HEADER } from '../pageName';
import type { Outgoing } from '../voice/take';

/** What a composer knows of the comment that is answered in it. */
export interface AnsweredComment {
  id: string;
  author: Pick<UserSummary, 'username'>;
}

/** A comment as it was sent. */
export interface UnpostedComment {
  /** Every try carries it. */
  key: string;
  text: string;
  answered: AnsweredComment | null;
  voice?: Outgoing | null;
  /** What its post is called elsewhere. */
  post?: string;
  kind?: CommentKind;
}

/** What an account has written below a post, until it is known to be there or given up. A restart finds it here. */
export interface UnpostedComments {
  /** `page`: where it is in memory, if not in this one. */
  keep: (comment: UnpostedComment, page?: string) => void;
  drop: (key: string) => void;
  /** Hands over what earlier runs of the app have left, and what other tabs have left once they are gone. */
  takeUp: (show: (left: readonly UnpostedComment[]) => void) => void;
}

export interface Kept extends Omit<UnpostedComment, 'voice'> {
  /** Its recording lies among the app's documents. */
  voice?: Omit<Outgoing, 'file'> & { uri: string; mimeType: string };
  /** In ms. */
  at: number;
  /** The tab, or run of the app, that has it in memory, too. */
  page: string;
  /** Its author knows that it isn't posted. */
  isTold?: boolean;
}

/** By then nobody comes back to the post. */
const KEPT_MS = 30 * 86_400_000;
/** Those with a recording stay until its file is deleted, too. */
export const lists = accountLists<Kept>('kivo.comments.v1.', ({ voice }) => (voice ? Infinity : KEPT_MS));
export const isOld = ({ at }: Kept) => !isYounger(KEPT_MS, at);
const PAGE = PAGE_HEADER['X-Page'];

/** A comment that failed where its author didn't see it. */
export interface Failure {
  token: string;
  postId: string;
  /** What its post is called elsewhere. */
  post: string;
  /** What the server said; "" if it didn't answer. */
  reason: string;
  /** In ms; undefined until its author knows. */
  toldAt?: number;
}

/** By key, until they are sent again, posted or given up. */
export const failures = new Map<string, Failure>();

export function unpostedComments(token: string, postId: string): UnpostedComments {
  const tag = accountTag(token);
  const change = (next: (held: Kept[]) => Kept[]) => lists.change(tag, postId, next);

  async function takeOver(page: string): Promise<Kept[]> {
    let left: Kept[] = [];
    await change((held) => {
      left = held.filter((each) => each.page === page);
      return held.map((each) => (each.page === page ? { ...each, page: PAGE } : each));
    });
    return left;
  }

  async function keep(
    { key, text, answered, voice, post, kind }: UnpostedComment,
    page: string,
  ): Promise<void> {
    const whom = answered && { id: answered.id, author: { username: answered.author.username } };
    const kept = { key, text, answered: whom, post, kind, at: Date.now(), page };
    let before: Kept['voice'];
    await change((held) => {
      before = voice ? held.find((each) => each.key === key)?.voice : undefined;
      return [...without(held, key), { ...kept, voice: before }];
    });
    if (voice && !before) await keepVoice(key, voice);
  }

  /** Copies the recording to where a restart leaves it. */
  async function keepVoice(key: string, { seconds, shape, file }: Outgoing): Promise<void> {
    const { uri, mimeType } = await file;
    const voice = { seconds, shape, mimeType, uri: await keepDocument(uri, `comment_${key}`) };
    let isThere = false;
    await change((held) => {
      isThere = held.some((each) => each.key === key);
      return held.map((each) => (each.key === key ? { ...each, voice } : each));
    });
    if (!isThere) await deleteDocument(voice.uri);
  }

  const drop = (key: string) => {
    failures.delete(key);
    void dropComment(tag, postId, key);
  };

  return {
    keep(comment, page = PAGE) {
      failures.delete(comment.key);
      void keep(comment, page).catch(() => undefined);
    },
    drop,
    takeUp(show) {
      const act = async (page: string) => {
        const left = await takeOver(page);
        // The app may have ended before a recording was copied.
        for (const { key, text, voice } of left) if (!text && !voice) drop(key);
        const back = (await Promise.all(left.map(asSent))).filter(({ text, voice }) => text || voice);
        if (back.length > 0) show(back);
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

const without = (held: readonly Kept[], key: string) => held.filter((each) => each.key !== key);

/** It is posted, or given up. */
export async function dropComment(tag: string, postId: string, key: string): Promise<void> {
  let gone: Kept[] = [];
  await lists.change(tag, postId, (held) => {
    gone = held.filter((each) => each.key === key);
    return without(held, key);
  });
  await dropFiles(gone);
}

/** With an address of this run for its recording. */
export async function asSent({ key, text, answered, voice, post, kind }: Kept): Promise<UnpostedComment> {
  const words = { key, text, answered, post, kind };
  if (!voice) return words;
  const { uri, mimeType, ...length } = voice;
  const address = await readFile(uri)
    .then((bytes) => writeCacheFile(`unsent_${key}`, bytes, mimeType))
    .catch(() => null);
  return {
    ...words,
    voice: address ? { ...length, file: Promise.resolve({ uri: address, mimeType }) } : null,
  };
}

export async function dropFiles(comments: readonly Kept[]): Promise<void> {
  const files = comments.flatMap(({ voice }) => (voice ? [voice.uri] : []));
  await Promise.all(files.map((uri) => deleteDocument(uri).catch(() => undefined)));
}

/** Whether comments of this account, or voices among them, were sent and aren't known to be there. */
export async function hasUnposted(token: string, onlyVoices = false): Promise<boolean> {
  const held = await lists.read(accountTag(token)).catch(() => ({}));
  return Object.values(held).some((comments) => comments.some(({ voice }) => voice || !onlyVoices));
}
