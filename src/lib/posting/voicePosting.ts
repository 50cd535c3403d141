import { NoAnswer } from '#/lib/insist';
import { createStore } from '#/lib/store';
import { social, toPostView } from '#/social';
import { askPosts } from '../posts/marks';
import { notifyVoicePublished, onPostDeleted } from '../posts/postEvents';
import { loadSurely } from '../serverBack';
import { clearPendingPost, getPendingPost, type PendingPost, setPendingPost } from './pendingPost';

/** A voice post of one's own that the server still works on. */
export interface VoiceProcessing extends PendingPost {
  stage: string;
  /** 0 to 1. */
  progress: number;
  elapsedSeconds: number;
  /** null while the server gets no further: nobody can tell how long that takes. */
  etaSeconds?: null;
  done: boolean;
}

interface Account {
  userId: string;
  getToken: () => string;
}

const POLL_MS = 2000;
const LONGEST_S = 900;
/** A server that says nothing of its work for so many replies has ended it … */
const QUIET_REPLIES = 3;
/** … unless it had not begun yet. */
const BEGINS_WITHIN_S = 20;

const secondsSince = (startedAt: number) => Math.max(0, (Date.now() - startedAt) / 1000);

/** Of the account whose app is on show. */
export const voiceProcessing = createStore<VoiceProcessing | null>(null);

/** A voice post has been published: it is followed, also after a restart, until it has its words. */
export function voicePublished(userId: string, id: string): void {
  const post = { id, startedAt: Date.now() };
  void setPendingPost(userId, post);
  voiceProcessing.set({ ...post, stage: 'queued', progress: 0, elapsedSeconds: 0, done: false });
}

/** The user has seen that the post is done. */
export function voiceProcessingSeen(userId: string): void {
  void clearPendingPost(userId);
  voiceProcessing.set(null);
}

/**
 * Follows what the account publishes, and takes up the post that was being worked on when the app was left. A post that
 * is done, or gives way to a newer one, joins the lists. Answers the function that ends it.
 */
export function followVoicePosts(account: Account): () => void {
  let shown: string | null = null;
  let followed: string | null = null;
  let stopFollowing = () => {};
  let wanted = true;
  const joining: (() => void)[] = [];

  function look() {
    const post = voiceProcessing.get();
    const before = shown;
    shown = post?.id ?? null;
    if (before && before !== shown) joining.push(joinLists(account, before));
    const id = post && !post.done ? post.id : null;
    if (id === followed) return;
    stopFollowing();
    followed = id;
    stopFollowing = post && id ? follow(account, post) : () => {};
  }
  const stopLooking = voiceProcessing.subscribe(look);
  const stopListening = onPostDeleted((id) => {
    if (id !== shown) return;
    shown = null;
    voiceProcessingSeen(account.userId);
  });
  look();
  void takeUpVoicePost(account, () => wanted);
  return () => {
    wanted = false;
    stopLooking();
    stopListening();
    stopFollowing();
    joining.forEach((stop) => stop());
    voiceProcessing.set(null);
  };
}

/** Hands the post to all lists, unless it is deleted first. Answers the function that gives it up. */
function joinLists({ getToken }: Account, id: string): () => void {
  const stopLoading = loadSurely(
    () => askPosts(async () => ({ posts: [await social.postGet(getToken(), id)] })),
    ({ posts }) => {
      stop();
      posts.map(toPostView).forEach(notifyVoicePublished);
    },
  );
  const stopListening = onPostDeleted((gone) => gone === id && stop());
  function stop() {
    stopLoading();
    stopListening();
  }
  return stop;
}

/** Follows again what `setPendingPost` has kept, if the server still works on it. */
export async function takeUpVoicePost({ userId, getToken }: Account, isWanted: () => boolean): Promise<void> {
  const pending = await getPendingPost(userId);
  if (!pending || !getToken() || !isWanted()) return;
  const post = await social.postGet(getToken(), pending.id).catch(() => null);
  // Another post may have been published while the server was asked.
  if (!isWanted() || voiceProcessing.get()) return;
  const isOver = !post?.processing && secondsSince(pending.startedAt) > BEGINS_WITHIN_S;
  if (!post || post.auto_caption || isOver) {
    await clearPendingPost(userId);
    return;
  }
  const { stage = 'queued', progress = 0, elapsed_s } = post.processing ?? {};
  const elapsedSeconds = elapsed_s || secondsSince(pending.startedAt);
  voiceProcessing.set({ ...pending, stage, progress, elapsedSeconds, done: false });
}

/** Asks how far the server is with the post, until it is done. */
function follow({ userId, getToken }: Account, { id, startedAt }: VoiceProcessing): () => void {
  let followed = true;
  let quietReplies = 0;
  let seenWorking = false;
  let timer = setTimeout(poll, POLL_MS);

  const update = (changes: Partial<VoiceProcessing>) =>
    voiceProcessing.set((held) => (followed && held?.id === id ? { ...held, ...changes } : held));
  async function finish() {
    await clearPendingPost(userId);
    update({ done: true });
  }
  async function poll() {
    const elapsedSeconds = secondsSince(startedAt);
    let isAnswered = true;
    const post = await social.postGet(getToken(), id).catch((error: unknown) => {
      isAnswered = !(error instanceof NoAnswer);
      return null;
    });
    if (!followed) return;
    // Without a connection nobody knows whether it is done.
    if (post?.auto_caption || (isAnswered && elapsedSeconds > LONGEST_S)) return finish();
    if (post) {
      quietReplies = post.processing ? 0 : quietReplies + 1;
      seenWorking ||= Boolean(post.processing);
      const begun = seenWorking || elapsedSeconds > BEGINS_WITHIN_S;
      if (quietReplies >= QUIET_REPLIES && begun) return finish();
      if (post.processing) {
        const { stage, progress, elapsed_s } = post.processing;
        const isFurther = progress > (voiceProcessing.get()?.progress ?? 0);
        update({
          stage,
          progress,
          elapsedSeconds: elapsed_s,
          etaSeconds: isFurther ? undefined : null,
        });
      } else {
        update({ elapsedSeconds, etaSeconds: null });
      }
    }
    timer = setTimeout(poll, POLL_MS);
  }

  return () => {
    followed = false;
    clearTimeout(timer);
  };
}
