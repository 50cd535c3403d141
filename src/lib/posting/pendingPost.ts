import * as kv from '#/platform/kv';

/** A voice post of one's own that the server was still working on when the app was last open. */
export interface PendingPost {
  id: string;
  /** Milliseconds. */
  startedAt: number;
}

const keyOf = (userId: string | null | undefined) => `morvex.pendingPost.${userId || 'me'}`;

export async function setPendingPost(userId: string, post: PendingPost): Promise<void> {
  await kv.set(keyOf(userId), JSON.stringify(post)).catch(() => undefined);
}

export async function getPendingPost(userId: string): Promise<PendingPost | null> {
  try {
    const post = JSON.parse((await kv.get(keyOf(userId))) ?? 'null') as PendingPost | null;
    return post?.id && Number.isFinite(post.startedAt) ? post : null;
  } catch {
    return null;
  }
}

export async function clearPendingPost(userId: string): Promise<void> {
  await kv.remove(keyOf(userId)).catch(() => undefined);
}
