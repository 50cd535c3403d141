import type { VoiceProcessing } from '#/lib/posting/progress';
import { onPostDeleted } from '#/lib/posts/postEvents';
import { social } from '#/social';
import { patch, type ShellCore } from './core';
import { clearPendingPost, getPendingPost } from './pendingPost';

const POLL_MS = 2000;
const LONGEST_S = 900;
/** A server that says nothing of its work for so many replies has ended it … */
const QUIET_REPLIES = 3;
/** … unless it had not begun yet. */
const BEGINS_WITHIN_S = 20;

const secondsSince = (startedAt: number) => Math.max(0, (Date.now() - startedAt) / 1000);

/** Takes up the post that was being worked on when the app was left. Answers the function that gives it up. */
export function restorePendingPost(core: ShellCore): () => void {
  let wanted = true;
  void (async () => {
    const { token, user } = core.host.session;
    const pending = await getPendingPost(user.user_id);
    if (!pending || !token || !wanted) return;
    const post = await social.postGet(token, pending.id).catch(() => null);
    // Another post may have been published while the server was asked.
    if (!wanted || core.uploads.get().voiceProcessing) return;
    if (!post || post.auto_caption) {
      await clearPendingPost(user.user_id);
      return;
    }
    const { stage = 'queued', progress = 0, elapsed_s } = post.processing ?? {};
    const elapsedSeconds = elapsed_s || secondsSince(pending.startedAt);
    patch(core.uploads, { voiceProcessing: { ...pending, stage, progress, elapsedSeconds, done: false } });
  })();
  return () => {
    wanted = false;
  };
}

/** Asks how far the server is with the post, until it is done. Answers the function that ends it. */
export function followVoiceProcessing(core: ShellCore, { id, startedAt }: VoiceProcessing): () => void {
  const { user } = core.host.session;
  let followed = true;
  let quietReplies = 0;
  let seenWorking = false;
  let timer = setTimeout(poll, POLL_MS);

  const update = (changes: Partial<VoiceProcessing>) => {
    const held = core.uploads.get().voiceProcessing;
    if (followed && held?.id === id) patch(core.uploads, { voiceProcessing: { ...held, ...changes } });
  };
  async function finish() {
    await clearPendingPost(user.user_id);
    update({ done: true });
  }
  async function poll() {
    const elapsedSeconds = secondsSince(startedAt);
    const post = await social.postGet(core.host.session.token, id).catch(() => null);
    if (!followed) return;
    if (post?.auto_caption || elapsedSeconds > LONGEST_S) return finish();
    if (post) {
      quietReplies = post.processing ? 0 : quietReplies + 1;
      seenWorking ||= Boolean(post.processing);
      const begun = seenWorking || elapsedSeconds > BEGINS_WITHIN_S;
      if (quietReplies >= QUIET_REPLIES && begun) return finish();
      if (post.processing) {
        const { stage, progress, elapsed_s } = post.processing;
        update({ stage, progress, elapsedSeconds: elapsed_s });
      } else {
        update({ elapsedSeconds });
      }
    }
    timer = setTimeout(poll, POLL_MS);
  }

  const stopListening = onPostDeleted((postId) => {
    if (postId !== id) return;
    void clearPendingPost(user.user_id);
    if (core.uploads.get().voiceProcessing?.id === id) patch(core.uploads, { voiceProcessing: null });
  });
  return () => {
    followed = false;
    clearTimeout(timer);
    stopListening();
  };
}
