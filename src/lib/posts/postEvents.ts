import { useEffect } from 'react';
import type { PostView } from '#/api/postView';
import type { PostStats } from '#/contract/events';
import { createBus } from '../store';

const deleted = createBus<[postId: string]>();
const returned = createBus<[postId: string]>();
const published = createBus<[post: PostView]>();
const counted = createBus<[stats: PostStats, asked?: number]>();
/** A post that is still needed here. */
interface Held {
  /** Of those who need it, called once somebody has told of its end. */
  listeners: Set<{ tell?: () => void }>;
  isTold: boolean;
}
const held = new Map<string, Held>();

export const onPostDeleted = deleted.on;
/** The post may be shown again, wherever the server lists it. */
export const onPostReturned = returned.on;
export function notifyPostReturned(postId: string): void {
  const post = held.get(postId);
  if (post) post.isTold = false;
  returned.emit(postId);
}
/** A voice of one's own has its words: lists take it in without losing their places. */
export const onVoicePublished = published.on;
export const notifyVoicePublished = published.emit;
export const onPostStats = counted.on;

/** Every list that shows the post takes it out. */
export function notifyPostDeleted(postId: string): void {
  const post = held.get(postId);
  if (!post) return deleted.emit(postId);
  if (post.isTold) return;
  post.isTold = true;
  post.listeners.forEach(({ tell }) => tell?.());
}

/**
 * Until the returned function is called, the post stays in lists: else its card would be gone before it has fallen, or
 * take along what is open on it. `tell` hears of its end at once.
 */
export function holdPostDeleted(postId: string, tell?: () => void): () => void {
  const post = held.get(postId) ?? { listeners: new Set(), isTold: false };
  held.set(postId, post);
  const listener = { tell };
  post.listeners.add(listener);
  return () => {
    if (!post.listeners.delete(listener) || post.listeners.size > 0) return;
    held.delete(postId);
    if (post.isTold) deleted.emit(postId);
  };
}

/** New counts of posts, as far as they have changed. `asked`: when the server was asked for them, if it was. */
export function notifyPostStats(items: PostStats[] | null | undefined, asked?: number): void {
  for (const item of items ?? []) counted.emit(item, asked);
}

export function useOnPostDeleted(callback: (postId: string) => void): void {
  useEffect(() => deleted.on(callback), [callback]);
}
