import { askedNow } from '../asked';
import { errorText } from '../errorText';
import { noteFollowing } from '../followStore';
import { sendLastWish } from '../lastWish';
import { looksSince } from '../newLooks';
import { createStore, type Store, useStore } from '../store';
import { showToast } from '../toastBus';
import { withNewLooks } from './authors';
import {
  notifyPostDeleted,
  notifyPostReturned,
  onPostDeleted,
  onPostReturned,
  onPostStats,
} from './postEvents';

/** What the signed-in account did with a post, and how often everybody did. Only voices know reposts. */
export interface PostMarks {
  liked: boolean;
  saved: boolean;
  reposted: boolean;
  /** Absent: the server doesn't tell. */
  likes?: number;
  comments: number;
  shares: number;
  views: number;
  reposts: number;
}

/** A record of a post, as the server sends it or as a screen draws it. */
export interface MarkedPost extends Omit<PostMarks, 'reposted' | 'reposts'> {
  id: string;
  reposted?: boolean;
  reposts?: number;
  following?: boolean;
  authorId?: string | null;
  author?: { user_id?: string };
}

export type Mark = 'liked' | 'saved' | 'reposted';

interface Entry {
  /** Its author's user id. */
  by?: string;
  marks: Store<PostMarks>;
  /** When each value was asked for, pressed or announced. */
  since: Map<keyof PostMarks, number>;
  /** Marks that are on their way to the server. */
  sending: Set<Mark>;
  /** Deleted, or withheld from the user: lists leave it out. */
  isGone?: boolean;
  /** When it last went or came back. */
  goneSince?: number;
}

const FIELDS = ['liked', 'saved', 'reposted', 'likes', 'comments', 'shares', 'views', 'reposts'] as const;
const COUNT_OF = { liked: 'likes', saved: null, reposted: 'reposts' } as const;
const FAILED_MS = 3_200;

/** One entry a post, wherever it is shown: lists hold records of different ages. */
const entries = new Map<string, Entry>();
/** Replies to earlier requests belong to another account. */
let accountSince = 0;

/** The newest marks of a post, also in lists that were loaded before they changed. */
export function usePostMarks(post: MarkedPost): PostMarks {
  return useStore(entryOf(post).marks);
}

export function marksOf(post: MarkedPost): PostMarks {
  return entryOf(post).marks.get();
}

/** Loads posts and takes them in. Answers what the server sent, with the posts as `notePosts` gives them. */
export async function askPosts<Reply extends { posts: MarkedPost[] }>(
  ask: () => Promise<Reply>,
): Promise<Reply & { asked: number }> {
  const asked = askedNow();
  const reply = await ask();
  return { ...reply, posts: notePosts(reply.posts ?? [], asked), asked };
}

/**
 * Takes in posts that the server has sent, with their marks and whether their authors are followed; `asked` was taken
 * right before the request. Presses and counts that are newer stay. Answers the posts as their authors look by now.
 */
export function notePosts<Post extends MarkedPost>(sent: Post[], asked: number): Post[] {
  const posts = looksSince(asked).reduce(withNewLooks, sent);
  if (asked < accountSince) return posts;
  for (const post of posts) learn(entryOf(post), marksIn(post), asked);
  noteFollowing(followingIn(posts), asked);
  return posts;
}

/**
 * Shows the mark at once and sends it; the server ends up with the last press. A request that fails takes back only
 * what it stood for.
 */
export function setMark(
  post: MarkedPost,
  mark: Mark,
  on: boolean,
  send: (on: boolean) => Promise<Partial<PostMarks>>,
): void {
  const entry = entryOf(post);
  if (entry.marks.get()[mark] === on) return;
  show(entry, mark, on);
  if (!entry.sending.has(mark)) void deliver(entry, mark, send);
}

/** Sets counts that this phone knows before the server tells them. */
export function setCounts(post: MarkedPost, counts: Partial<Pick<PostMarks, 'comments' | 'shares'>>): void {
  learn(entryOf(post), counts);
}

/**
 * The user has pressed a mark on another phone. A press that is on its way from here comes after it. The post is there
 * for them, perhaps once more.
 */
export function takeMarks(id: string, marks: Partial<Pick<PostMarks, Mark>>, asked = askedNow()): void {
  const entry = entries.get(id);
  if (!entry) return;
  learn(entry, marks, asked);
  if (entry.isGone && isLatestWord(asked, id)) notifyPostReturned(id);
}

/** The server has the post no more, or withholds it from the user. */
export function takeRemoval(id: string, asked = askedNow()): void {
  if (isLatestWord(asked, id)) notifyPostDeleted(id);
}

/** Whether the post has neither gone nor come back since the server was asked. */
const isLatestWord = (asked: number, id: string) => (entries.get(id)?.goneSince ?? 0) <= asked;

/** Ids of the posts that the server has sent, at most so many: the latest ones. */
export function latestPosts(most: number): string[] {
  const sentAt = [...entries].map(([id, { since }]) => ({ id, at: Math.max(0, ...since.values()) }));
  const sent = sentAt.filter(({ at }) => at > 0).sort((one, other) => other.at - one.at);
  return sent.slice(0, most).map(({ id }) => id);
}

/** Takes somebody's posts out of every list at once, as when they are blocked; `asked` was taken right before that. */
export function dropPostsOf(userId: string, asked: number): void {
  if (asked < accountSince) return;
  for (const [id, { by }] of entries) if (by === userId) notifyPostDeleted(id);
}

/** Lets lists that are loaded from now on have somebody's posts again, as when they are no longer blocked. */
export function allowPostsOf(userId: string, asked: number): void {
  if (asked < accountSince) return;
  for (const [id, { by }] of entries) if (by === userId) notifyPostReturned(id);
}

/** Another account is in use now. */
export function resetMarks(): void {
  accountSince = askedNow();
  entries.clear();
}

function noteGone(id: string, isGone: boolean): void {
  const entry = entries.get(id);
  if (entry) Object.assign(entry, { isGone, goneSince: askedNow() });
}
onPostDeleted((id) => noteGone(id, true));
onPostReturned((id) => noteGone(id, false));

onPostStats(({ id, likes, comments, shares, views, reposts }, asked) => {
  const entry = entries.get(id);
  if (entry) learn(entry, { likes, comments, shares, views, reposts }, asked);
});

function entryOf(post: MarkedPost): Entry {
  const held = entries.get(post.id);
  if (held) return held;
  const entry: Entry = {
    by: authorOf(post),
    marks: createStore(marksIn(post)),
    since: new Map(),
    sending: new Set(),
  };
  entries.set(post.id, entry);
  return entry;
}

async function deliver(entry: Entry, mark: Mark, send: Parameters<typeof setMark>[3]): Promise<void> {
  const wanted = () => entry.marks.get()[mark];
  const since = accountSince;
  entry.sending.add(mark);
  await sendLastWish({
    before: !wanted(),
    wanted,
    send,
    taken: (reply) => learn(entry, reply),
    refused(stands, error) {
      show(entry, mark, stands);
      // Of the others a toast has said that they are done, and the post may be out of sight by now.
      if (mark === 'liked' || since !== accountSince) return;
      showToast(`The post ${stands ? 'is still' : "isn't"} ${mark}. ${errorText(error)}`, FAILED_MS);
    },
  });
  entry.sending.delete(mark);
  for (const field of fieldsOf(mark)) entry.since.set(field, askedNow());
}

function show(entry: Entry, mark: Mark, on: boolean): void {
  const count = COUNT_OF[mark];
  entry.marks.set((held) => {
    if (!count) return { ...held, [mark]: on };
    return { ...held, [mark]: on, [count]: Math.max(0, (held[count] ?? 0) + (on ? 1 : -1)) };
  });
}

/** Without `asked` the server says it of its own accord, or in answer to a press: nothing is newer. */
function learn(entry: Entry, values: Partial<PostMarks>, asked?: number): void {
  const pressed = new Set([...entry.sending].flatMap(fieldsOf));
  const isNews = (field: keyof PostMarks) =>
    values[field] !== undefined &&
    (asked === undefined || (!pressed.has(field) && (entry.since.get(field) ?? 0) <= asked));
  const news = FIELDS.filter(isNews);
  for (const field of news) entry.since.set(field, asked ?? askedNow());
  entry.marks.set((held) =>
    news.every((field) => held[field] === values[field])
      ? held
      : { ...held, ...Object.fromEntries(news.map((field) => [field, values[field]])) },
  );
}

function fieldsOf(mark: Mark): (keyof PostMarks)[] {
  const count = COUNT_OF[mark];
  return count ? [mark, count] : [mark];
}

function marksIn(post: MarkedPost): PostMarks {
  const { liked, saved = false, reposted = false, likes } = post;
  const { comments = 0, shares = 0, views = 0, reposts = 0 } = post;
  return { liked, saved, reposted, likes, comments, shares, views, reposts };
}

const authorOf = ({ authorId, author }: MarkedPost) => author?.user_id ?? authorId ?? undefined;

function followingIn(posts: readonly MarkedPost[]): [string, boolean][] {
  return posts.flatMap((post) => {
    const userId = authorOf(post);
    return userId && post.following !== undefined ? [[userId, post.following]] : [];
  });
}
