import { Alert } from '#/lib/appAlert';
import { onceGone, stay } from '#/platform/otherTabs';
import { social } from '#/social';
import { accountInForce } from '../accountInForce';
import { PAGE_HEADER } from '../pageName';
import { loadSurely } from '../serverBack';
import { type KeptPost, underWay } from './keptPosts';
import { setPendingPost } from './pendingPost';
import { noteLeftVoice } from './publication';
import { takeUpVoicePost } from './voicePosting';
import { shareKeptVoice } from './voiceSharing';

/**
 * Tells the author of posts that were on their way when the app ended what has become of them, as soon as the server
 * says so. A voice that is lost can be shared again. Answers the function that gives it up.
 */
export function followLostPosts(userId: string, getToken: () => string): () => void {
  const ends: (() => void)[] = [];
  let isOver = false;
  /** The author has yet to read that a post is lost. */
  let isLossNews = false;
  stay(PAGE_HEADER['X-Page']);

  async function follow(page: string | undefined): Promise<void> {
    // Another tab may have told of them meanwhile.
    const posts = (await underWay.of(userId)).filter((post) => post.page === page);
    if (isOver || posts.length === 0) return;
    const stopCounting = posts.some(({ voice }) => voice) ? noteLeftVoice(userId) : undefined;
    const fates = await new Promise<Fate[] | null>((resolve) => {
      const ask = () => Promise.all(posts.map((post) => fateOf(post, getToken())));
      ends.push(loadSurely(ask, resolve), () => resolve(null));
    });
    stopCounting?.();
    // Another account has come in: this one's next turn begins anew.
    if (!fates || accountInForce.get() !== userId) return;
    const lost = posts.flatMap(({ voice }, at) => (voice && !fates[at] ? [voice] : []));
    for (const each of lost) void shareKeptVoice(userId, getToken(), each);
    tell(fates.filter((sent, at) => sent || !posts[at]?.voice));
    const voice = fates.findIndex((sent) => sent?.kind === 'voice');
    if (voice >= 0) void takeUp(fates[voice]!.id, posts[voice]!.at);
    await underWay.drop(userId, (post) => post.page === page);
  }
  /** An alert takes the place of the one before, which may have told of a loss: then this one does, too. */
  function tell(fates: Fate[]): void {
    isLossNews ||= !fates.every((sent) => sent);
    if (fates.length === 0 && !isLossNews) return;
    if (isLossNews) {
      return Alert.alert(
        "Your post didn't get through",
        "Kivo was closed while it was being sent. If you don't see it on your profile, share it again.",
        [{ text: 'OK', onPress: () => (isLossNews = false) }],
      );
    }
    Alert.alert(
      'Your post got through',
      "Kivo was closed before it could tell you. You don't need to share it again.",
    );
  }
  async function takeUp(id: string, startedAt: number): Promise<void> {
    await setPendingPost(userId, { id, startedAt });
    await takeUpVoicePost({ userId, getToken }, () => !isOver);
  }
  void underWay.of(userId).then((posts) => {
    const pages = new Set(posts.map(({ page }) => page));
    pages.delete(PAGE_HEADER['X-Page']);
    for (const page of pages) {
      const act = () => follow(page);
      (page ? onceGone(page, act) : act()).catch(() => undefined);
    }
  });
  return () => {
    isOver = true;
    ends.forEach((end) => end());
  };
}

type Fate = Awaited<ReturnType<typeof social.postSent>>['sent'];

/** A post that isn't there is taken back, so that it can't come late: its author may share it again. */
async function fateOf({ client_id }: KeptPost, token: string): Promise<Fate> {
  if (!client_id) return null;
  const { sent } = await social.postSent(token, client_id);
  if (!sent) await social.takeBack(token, client_id);
  return sent;
}
