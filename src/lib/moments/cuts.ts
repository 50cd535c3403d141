import type { MomentPost } from '#/contract/moments';
import { social } from '#/social';
import { pause } from '../pause';
import { createBus } from '../store';

const cut = createBus<[post: MomentPost]>();

/** A video of one's own, posted whole, is cut as its author wanted it. */
export const onMomentCut = cut.on;

const FIRST_LOOK_MS = 4_000;
const LAST_LOOK_MS = 5 * 60_000;

/** Nobody tells the author's phone when the server has cut a long video: it looks, ever more seldom. */
export async function awaitCut(token: string, postId: string, uploaded: string): Promise<void> {
  for (let wait = FIRST_LOOK_MS; wait < LAST_LOOK_MS; wait *= 1.5) {
    await pause(wait);
    const post = await social.visualGet(token, postId).catch(() => null);
    if (post && post.media_id !== uploaded) return cut.emit(post);
  }
}
