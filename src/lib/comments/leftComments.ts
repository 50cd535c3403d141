import { activity, onActivity } from '#/platform/appState';
import { shorten } from '#/shared/cutText';
import { social } from '#/social';
import { accountInForce, tokenInForce } from '../accountInForce';
import { accountTag } from '../accountTag';
import { onServerBack } from '../serverBack';
import { showToast } from '../toastBus';
import { dropComment, dropFiles, lists } from './unposted';

const TOAST_MS = 4_000;
const NAME_UNITS = 40;

/** Comments that have failed in this run where their author didn't see it, by key. */
const unseen = new Set<string>();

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

/** Tells the account in force once of what has failed behind it, unless the server has it after all. */
async function look(): Promise<void> {
  const token = tokenInForce.get();
  if (!token) return;
  const tag = accountTag(token);
  const held = Object.entries(await lists.read(tag));
  const news = held.flatMap(([postId, all]) =>
    all.flatMap(({ key, post = 'a post' }) => (unseen.has(key) ? [{ postId, key, post }] : [])),
  );
  if (news.length === 0) return;
  const fates = await Promise.all(news.map(({ key }) => social.postSent(token, key)));
  if (tokenInForce.get() !== token || activity() !== 'active') return;
  const lost: string[] = [];
  for (const [at, { postId, key, post }] of news.entries()) {
    const isNews = unseen.delete(key);
    if (fates[at]?.sent) await dropComment(tag, postId, key);
    else if (isNews) lost.push(post);
  }
  if (lost.length > 0) tell(lost);
}

// Without an answer the server's return brings the next look.
const lookAgain = () => void look().catch(() => undefined);
accountInForce.subscribe(lookAgain);
onServerBack(lookAgain);
onActivity(lookAgain);

/** The session is over. */
export async function forgetComments(token: string): Promise<void> {
  await dropFiles(await lists.forget(accountTag(token)));
}
