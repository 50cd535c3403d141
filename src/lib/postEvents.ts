import { useEffect } from 'react';
import type { PostStats } from '#/contract/events';
import { createBus } from './store';

const deleted = createBus<[postId: string]>();
const counted = createBus<[stats: PostStats]>();

/** Every list that shows the post takes it out. */
export const notifyPostDeleted = deleted.emit;
export const onPostDeleted = deleted.on;

/** New counts of posts; whoever shows one of them takes the numbers that are there. */
export function notifyPostStats(items: PostStats[] | null | undefined): void {
  for (const item of items ?? []) counted.emit(item);
}

export function useOnPostDeleted(callback: (postId: string) => void): void {
  useEffect(() => deleted.on(callback), [callback]);
}

export function useOnPostStats(callback: (stats: PostStats) => void): void {
  useEffect(() => counted.on(callback), [callback]);
}
