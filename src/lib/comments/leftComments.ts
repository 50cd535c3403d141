import type { CommentKind } from '#/contract/comments';
import { activity, onActivity } from '#/platform/appState';
import { onceGone } from '#/platform/otherTabs';
import { shorten } from '#/shared/cutText';
import { social } from '#/social';
import { accountInForce, tokenInForce } from '../accountInForce';
import { accountTag } from '../accountTag';
import { errorText } from '../errorText';
import { NoAnswer } from '../insist';
import { PAGE_HEADER } from '../pageName';
import { onServerBack } from '../serverBack';
import { leaveTo } from '../sessionEnd';
import { onIntroDone } from '../startup';
import { showToast } from '../toastBus';
import { MOMENT_COMMENTS, STORY_COMMENTS, VOICE_COMMENTS, type CommentCalls } from './adapters';
import {
  asSent,
  dropComment,
  dropFiles,
  failures,
  isOld,
  lists,
  unpostedComments,
  type Failure,
  type Kept,
} from './unposted';

const TOAST_MS = 4_000;
const NAME_UNITS = 40;
const PAGE = PAGE_HEADER['X-Page'];
/** In place of a page: no composer has it in memory. */
const ENDED = 'ended';
/** What the server says of a post that can't be commented on ever again. */
const GONE = new Set(["That post isn't there any more", "That story isn't there any more"]);
const CALLS: Record<CommentKind, CommentCalls> = {
  comment_voice: VOICE_COMMENTS,
  comment_moment: MOMENT_COMMENTS,
  comment_story: STORY_COMMENTS,
};

/** Other tabs and runs of the app: those that are known to be gone. */
const gone = new Map<string, boolean>();

/** Comments of earlier runs whose fate this one has asked for. */
const looked = new Set<string>();

/** Nothing covers the app any more: before that nobody would read a notice. */
let isInSight = false;

/** What a post is called where it isn't on show. `mine`: to its author. */
export function postName(handle: string, kind: 'voice' | 'Moment' | 'story', mine: boolean, caption = '') {
  const name = `${mine ? 'your' : `${handle}'s`} ${kind}`;
  return caption ? `${name} “${shorten(caption, NAME_UNITS)}”` : name;
}

/** A comment has failed. Its author is told in their own account, once they look; `isSeen`: they know already. */
export function noteFailed(
  key: string,
  failed: Omit<Failure, 'reason'>,
  error: unknown,
  isSeen: boolean,
): void {
  const { token, postId } = failed;
  const reason = error instanceof NoAnswer ? '' : errorText(error);
  if (!isSeen) {
    failures.set(key, { ...failed, reason });
    if (tokenInForce.get() !== token || activity() !== 'active') return;
    tell(token, [key]);
  }
  const end = GONE.has(reason) ? dropComment : markTold;
  void end(accountTag(token), postId, key);
}

/** Those that are still on show are told again with the new ones, whose notice takes their place. */
function tell(token: string, keys: readonly string[]): void {
  const now = Date.now();
  for (const key of keys) {
    const failure = failures.get(key);
    if (failure) failure.toldAt = now;
  }
  const shown = [...failures.values()].filter(
    (each) => each.token === token && each.toldAt !== undefined && now - each.toldAt < TOAST_MS,
  );
  const sentences = [...new Set(shown.map(({ reason }) => reason))].map((reason) => {
    const posts = shown.filter((each) => each.reason === reason).map(({ post }) => post);
    const names = [...new Set(posts)].join(' and ');
    return posts.length > 1
      ? `Your comments on ${names} aren't posted${reason ? `: ${reason}` : ' — they wait there'}`
      : `Your comment on ${names} isn't posted${reason ? `: ${reason}` : ' — it waits there'}`;
  });
  showToast(sentences.join('\n'), TOAST_MS);
}

/** Answers whether this was news. Another tab may have told its author, or they have come to the post meanwhile. */
async function markTold(
  tag: string,
  postId: string,
  key: string,
  isNews = (_: Kept) => true,
): Promise<boolean> {
  let wasNews = false;
  await lists.change(tag, postId, (all) =>
    all.map((each) => {
      if (each.key !== key || !isNews(each)) return each;
      wasNews = true;
      return { ...each, isTold: true };
    }),
  );
  return wasNews;
}

/** What older versions kept doesn't say where it was written. */
function isNews({ key, page, post, isTold }: Kept): boolean {
  if (page !== PAGE) return Boolean(post) && !isTold;
  const failure = failures.get(key);
  return failure !== undefined && failure.toldAt === undefined;
}

/**
 * Tells the account in force once of what isn't posted, also by an earlier run, as soon as the server says so. What no
 * composer will show any more ends here.
 */
async function look(): Promise<void> {
  const token = tokenInForce.get();
  if (!token || !isInSight || activity() !== 'active') return;
  const tag = accountTag(token);
  const isOpen = (each: Kept) =>
    each.page === PAGE ? isNews(each) : isGone(each.page) && !looked.has(each.key);
  const held = Object.entries(await lists.read(tag));
  const open = held.flatMap(([postId, all]) => all.filter(isOpen).map((each) => ({ ...each, postId })));
  if (open.length === 0) return;
  const reasons = await Promise.all(open.map((each) => (isOld(each) ? null : reasonFor(token, each))));
  if (tokenInForce.get() !== token || activity() !== 'active') return;
  const lost: string[] = [];
  for (const [at, { postId, key, post = '' }] of open.entries()) {
    const reason = reasons[at] ?? null;
    looked.add(key);
    if (reason !== null && (await markTold(tag, postId, key, isNews))) {
      if (!failures.has(key)) failures.set(key, { token, postId, post, reason });
      lost.push(key);
    }
    if (reason !== null && !GONE.has(reason)) continue;
    if (reason === null) failures.delete(key);
    await dropComment(tag, postId, key);
  }
  if (lost.length > 0) tell(token, lost);
}

/** Why it isn't posted, "" if that is open; null if it is posted after all. */
async function reasonFor(token: string, { key, kind, postId }: Kept & { postId: string }) {
  const known = failures.get(key)?.reason;
  if (known) return known;
  if ((await social.postSent(token, key)).sent) return null;
  const refusal = kind && (await CALLS[kind].list(token, postId).then(() => '', errorText));
  return refusal && GONE.has(refusal) ? refusal : '';
}

function isGone(page: string): boolean {
  if (!gone.has(page)) {
    gone.set(page, false);
    const note = async () => {
      gone.set(page, true);
      lookAgain();
    };
    onceGone(page, note).catch(() => undefined);
  }
  return gone.get(page) === true;
}

// Without an answer the server's return brings the next look.
const lookAgain = () => void look().catch(() => undefined);
accountInForce.subscribe(lookAgain);
onServerBack(lookAgain);
onActivity(lookAgain);

/** To be called at the start: tells what has become of the last run's comments. Answers the function that ends the wait. */
export const tellUnposted = () =>
  onIntroDone(() => {
    isInSight = true;
    lookAgain();
  });

/** The session is over. Its user, the `heir`, finds the comments again in their next one. */
export async function forgetComments(token: string, heir?: string): Promise<void> {
  const tag = accountTag(token);
  const posts = heir ? Object.entries(await lists.read(tag)) : [];
  const left = await Promise.all(
    posts.flatMap(([postId, held]) => held.map(async (each) => ({ postId, ...(await asSent(each)) }))),
  );
  const hasVoices = left.some(({ voice }) => voice);
  const give = (next: string) => {
    for (const { postId, ...comment } of left) {
      looked.delete(comment.key);
      unpostedComments(next, postId).keep(comment, ENDED);
    }
    lookAgain();
  };
  if (heir) leaveTo(heir, give, hasVoices);
  await dropFiles(await lists.forget(tag));
}
