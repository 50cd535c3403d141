import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { PostComment } from '#/contract/comments';
import { newClientId } from '#/lib/clientId';
import { social } from '#/social';

interface Said {
  storyId: string;
  text: string;
  parentId: string | null;
}

/** Sends comments. One that has failed keeps its id for the next try with the same words. */
export function useCommentSender(token: string): (said: Said) => Promise<void> {
  const failed = useRef<(Said & { client_id: string }) | null>(null);
  return async (said) => {
    const last = failed.current;
    const isAgain =
      last?.storyId === said.storyId && last.text === said.text && last.parentId === said.parentId;
    const client_id = isAgain ? last.client_id : newClientId();
    failed.current = null;
    try {
      await social.storyComment(token, said.storyId, said.text, said.parentId, { client_id });
    } catch (error) {
      failed.current = { ...said, client_id };
      throw error;
    }
  };
}

/** The comments of the story whose sheet is open; null while none is. */
export function useComments(token: string, storyId: string | null) {
  const [loaded, setLoaded] = useState<{ storyId: string; comments: PostComment[] } | null>(null);
  const current = useRef(storyId);

  async function load(id: string): Promise<void> {
    const reply = await social.storyComments(token, id).catch(() => null);
    if (current.current !== id) return;
    setLoaded((held) => {
      if (reply) return { storyId: id, comments: reply.comments ?? [] };
      // What is shown stays when it can't be loaded again.
      return held?.storyId === id ? held : { storyId: id, comments: [] };
    });
  }
  const begin = useEffectEvent((id: string) => void load(id));
  useEffect(() => {
    current.current = storyId;
    if (storyId) begin(storyId);
  }, [storyId]);

  return {
    /** null while they load. A sheet that closes keeps them. */
    comments: loaded && (storyId === null || loaded.storyId === storyId) ? loaded.comments : null,
    reload: async () => {
      if (storyId) await load(storyId);
    },
  };
}

export interface Thread {
  comment: PostComment;
  replies: PostComment[];
}

/** Replies whose comment isn't there are left out. */
export function threadsOf(comments: PostComment[]): Thread[] {
  return comments
    .filter(({ parent_id }) => !parent_id)
    .map((comment) => ({ comment, replies: comments.filter(({ parent_id }) => parent_id === comment.id) }));
}

const LATEST = 6;

/** What the ticker shows in turn, the newest first. */
export function latestOf(comments: PostComment[]): PostComment[] {
  return comments
    .filter(({ parent_id }) => !parent_id)
    .slice(-LATEST)
    .reverse();
}
