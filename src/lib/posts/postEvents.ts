import { useEffect } from 'react';
import type { PostView } from '#/api/postView';
import type { PostStats } from '#/contract/events';
import { createBus } from '../store';

const deleted = createBus<[postId: string]>();
const returned = createBus<[postId: string]>();
const published = createBus<[post: PostView]>();
const counted = createBus<[stats: PostStats, asked?: number]>();
/** Posts that are still falling to pieces here, and whether somebody has told of their end. */
const falling = new Map<string, boolean>();

export const onPostDeleted = deleted.on;
/** The post may be shown again, wherever the server lists it. */
export const onPostReturned = returned.on;
export const notifyPostReturned = returned.emit;
/** A voice of one's own has its words: lists take it in without losing their places. */
export const onVoicePublished = published.on;
export const notifyVoicePublished = published.emit;
export const onPostStats = counted.on;

/** Every list that shows the post takes it out. */
export function notifyPostDeleted(postId: string): void {
  if (falling.has(postId)) falling.set(postId, true);
  else deleted.emit(postId);
}

/** Until the returned function is called, the post stays in lists: else its card would be gone before it has fallen. */
export function holdPostDeleted(postId: string): () => void {
  falling.set(postId, false);
  return () => {
    const isTold = falling.get(postId);
    falling.delete(postId);
    if (isTold) deleted.emit(postId);
  };
}

/** New counts of posts, as far as they have changed. `asked`: when the server was asked for them, if it was. */
export function notifyPostStats(items: PostStats[] | null | undefined, asked?: number): void {
  for (const item of items ?? []) counted.emit(item, asked);
}

export function useOnPostDeleted(callback: (postId: string) => void): void {
  useEffect(() => deleted.on(callback), [callback]);
}
