import type { MomentPost } from '#/contract/moments';
import { social } from '#/social';
import { pause } from '../pause';
import { onPostDeleted } from '../posts/postEvents';
import { createBus } from '../store';

type Video = Pick<MomentPost, 'media_id' | 'play_id' | 'poster_id' | 'duration_s'>;

const cut = createBus<[id: string, video: Video]>();

/** The server has cut a video of one's own, which was uploaded whole. */
export const onMomentCut = cut.on;

/** The very same list when the Moment isn't in it. */
export function withCut(posts: MomentPost[], id: string, video: Video): MomentPost[] {
  return posts.some((post) => post.id === id)
    ? posts.map((post) => (post.id === id ? { ...post, ...video } : post))
    : posts;
}

const FIRST_LOOK_MS = 4_000;
const LAST_LOOK_MS = 5 * 60_000;

/** Nobody tells the author's phone when the server has cut a long video: it looks, ever more seldom. */
export async function awaitCut(token: string, postId: string, uploaded: string): Promise<void> {
  let isGone = false;
  const stop = onPostDeleted((id) => (isGone ||= id === postId));
  for (let wait = FIRST_LOOK_MS; wait < LAST_LOOK_MS; wait *= 1.5) {
    await pause(wait);
    if (isGone) break;
    const post = await social.visualGet(token, postId).catch(() => null);
    if (!post || post.media_id === uploaded) continue;
    // No more than the video: by now another account of the phone may look at it.
    const { media_id, play_id, poster_id, duration_s } = post;
    cut.emit(postId, { media_id, play_id, poster_id, duration_s });
    break;
  }
  stop();
}
