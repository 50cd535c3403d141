import { useEffect, useMemo, useRef } from 'react';
import type { PostComment } from '#/contract/comments';
import { STORY_COMMENTS } from '#/lib/comments/adapters';
import { createCommentList, type CommentList } from '#/lib/comments/commentList';
import { useStore } from '#/lib/store';

interface Said {
  text: string;
  parentId: string | null;
}

/** Sends comments. One that has failed keeps its id for the next try with the same words, and gives way to others. */
function useSender(list: CommentList): (said: Said) => Promise<void> {
  const failed = useRef<(Said & { list: CommentList; key: string }) | null>(null);
  return async ({ text, parentId }) => {
    const last = failed.current;
    const before = last?.list === list ? last : null;
    const isChanged = before?.text !== text || before.parentId !== parentId;
    failed.current = null;
    const { key, sent } = list.post({ text, parentId, voice: null, key: before?.key, isChanged }, '');
    try {
      await sent;
    } catch (error) {
      failed.current = { text, parentId, list, key };
      throw error;
    }
  };
}

/** What people say about a story; the list is loaded whenever `open` turns true. */
export function useComments(token: string, storyId: string, open = false) {
  const list = useMemo(() => createCommentList(token, storyId, STORY_COMMENTS), [token, storyId]);
  const items = useStore(list.items);
  const { phase } = useStore(list.standing);
  const send = useSender(list);
  useEffect(() => (open ? list.open() : undefined), [open, list]);
  return {
    /** null while they load. What is being sent still stands in its field. */
    comments: phase === 'loading' ? null : items.filter(({ _pending }) => !_pending),
    isMissed: phase !== 'loaded',
    send,
    reload: list.load,
    isThere: ({ id }: PostComment) => list.items.get().some((item) => item.id === id),
    remove: list.remove,
  };
}

const LATEST = 6;

/** What the ticker shows in turn, the newest first. */
export function latestOf(comments: PostComment[]): PostComment[] {
  return comments
    .filter(({ parent_id }) => !parent_id)
    .slice(-LATEST)
    .reverse();
}
