import { activity, onActivity } from '#/platform/appState';
import { onceGone } from '#/platform/otherTabs';
import { shorten } from '#/shared/cutText';
import { social } from '#/social';
import { accountInForce, tokenInForce } from '../accountInForce';
import { accountTag } from '../accountTag';
import { PAGE_HEADER } from '../pageName';
import { inherited } from '../chat/conversation/outbox';
import { onServerBack } from '../serverBack';
import { onIntroDone } from '../startup';
import { showToast } from '../toastBus';
import {
  asSent,
  dropComment,
  dropFiles,
  lists,
  unpostedComments,
  type Kept,
  type UnpostedComment,
} from './unposted';

const TOAST_MS = 4_000;
const NAME_UNITS = 40;
const PAGE = PAGE_HEADER['X-Page'];
/** In place of a page: no composer has it in memory. */
const ENDED = 'ended';

/** Comments that have failed in this run where their author didn't see it, by key. */
const unseen = new Set<string>();
/** Other tabs and runs of the app: those that are known to be gone. */
const gone = new Map<string, boolean>();

/** What a post is called where it isn't on show. `mine`: to its author. */
export function postName(handle: string, kind: 'voice' | 'Moment' | 'story', mine: boolean, caption = '') {
  const name = `${mine ? 'your' : `${handle}'s`} ${kind}`;
  return caption ? `${name} “${shorten(caption, NAME_UNITS)}”` : name;
}

/** A comment has failed out of its author's sight: they are told in their own account, once they look. */
export function tellFailed(token: string, key: string, post: string): void {
  if (tokenInForce.get() === token && activity() === 'active') return tell([post]);
  unseen.add(key);
}

function tell(posts: readonly string[]): void {
  const names = [...new Set(posts)].join(' and ');
  const text =
    posts.length > 1
      ? `Your comments on ${names} aren't posted — they wait there`
      : `Your comment on ${names} isn't posted — it waits there`;
  showToast(text, TOAST_MS);
}

/** Tells the account in force once of what isn't posted, also by an earlier run, as soon as the server says so. */
async function look(): Promise<void> {
  const token = tokenInForce.get();
  if (!token) return;
  const tag = accountTag(token);
  const held = Object.entries(await lists.read(tag));
  const isNews = ({ key, page, isTold }: Kept) => (page === PAGE ? unseen.has(key) : !isTold && isGone(page));
  const news = held.flatMap(([postId, all]) => all.filter(isNews).map(({ key }) => ({ postId, key })));
  if (news.length === 0) return;
  const fates = await Promise.all(news.map(({ key }) => social.postSent(token, key)));
  if (tokenInForce.get() !== token || activity() !== 'active') return;
  const lost: string[] = [];
  for (const [at, { postId, key }] of news.entries()) {
    if (fates[at]?.sent) await dropComment(tag, postId, key);
    else
      await lists.change(tag, postId, (all) =>
        all.map((each) => {
          // Its author may have come to the post meanwhile, or another tab has told them.
          if (each.key !== key || !isNews(each)) return each;
          lost.push(each.post ?? 'a post');
          return { ...each, isTold: true };
        }),
      );
    unseen.delete(key);
  }
  if (lost.length > 0) tell(lost);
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
export const tellUnposted = () => onIntroDone(lookAgain);

/** By user, what their ended sessions left unposted. In memory alone: on the disk it would wait for anybody. */
const leftBehind = new Map<string, { postId: string; comment: UnpostedComment }[]>();

/** Whether the next session of somebody needs recordings from the cache folder. */
export const hasLeftVoices = () => [...leftBehind.values()].flat().some(({ comment }) => comment.voice);

/** The session is over. Its user, the `heir`, finds the comments again in their next one. */
export async function forgetComments(token: string, heir?: string): Promise<void> {
  const tag = accountTag(token);
  const posts = heir ? Object.entries(await lists.read(tag)) : [];
  const left = posts.flatMap(([postId, held]) =>
    held.map(async (each) => ({ postId, comment: await asSent(each) })),
  );
  if (heir) leftBehind.set(heir, [...(leftBehind.get(heir) ?? []), ...(await Promise.all(left))]);
  await dropFiles(await lists.forget(tag));
}

inherited.on((token, userId) => {
  const left = leftBehind.get(userId) ?? [];
  leftBehind.delete(userId);
  for (const { postId, comment } of left) unpostedComments(token, postId).keep(comment, ENDED);
  if (left.length > 0) lookAgain();
});
