import { useEffect, useMemo } from 'react';
import type { PostComment } from '#/contract/comments';
import { STORY_COMMENTS } from '#/lib/comments/adapters';
import { createCommentList, type SentComment } from '#/lib/comments/commentList';
import { useStore } from '#/lib/store';
import { useWriting } from '#/lib/useWriting';

/** What somebody is saying about a story. */
export interface Saying {
  text: string;
  answered: PostComment | null;
  tried: Tried | null;
}

/** A comment that went out without an answer: the server may have it. */
interface Tried extends SentComment {
  text: string;
  parentId: string | null;
  /** It is still on its way, or its author has seen it among the comments: emptying the field doesn't take it back. */
  isWanted?: boolean;
}

export const NOTHING: Saying = { text: '', answered: null, tried: null };

/** The field of a comment. A user who empties or closes it gives up the comment that failed there. */
export function useSaying(open: boolean, about: string) {
  const [saying, say, { get }] = useWriting(open, about, NOTHING, giveUp);
  return {
    saying,
    say,
    get,
    write(text: string) {
      const isGivenUp = text.trim() === '';
      if (isGivenUp) giveUp(get());
      say((now) => ({ ...now, text, tried: isGivenUp ? null : now.tried }));
    },
  };
}

/** Answers whether the words stay for the next opening, as they do while nobody knows whether they have arrived. */
function giveUp({ text, tried }: Saying): boolean {
  if (!tried?.isWanted) tried?.publication.giveUp();
  return tried?.isWanted === true && tried.text === text.trim();
}

/** What people say about a story; the list is loaded whenever `open` turns true. */
export function useComments(token: string, storyId: string, open = false) {
  const list = useMemo(() => createCommentList(token, storyId, STORY_COMMENTS), [token, storyId]);
  const items = useStore(list.items);
  const { phase } = useStore(list.standing);
  useEffect(() => (open ? list.open() : undefined), [open, list]);
  return {
    /** null while they load. What is being sent still stands in its field. */
    comments: phase === 'loading' ? null : items.filter(({ _pending }) => !_pending),
    isMissed: phase !== 'loaded',
    isSending: items.some(({ _pending }) => _pending),
    /** `tried` belongs to the words in the field until the comment has arrived. */
    send(saying: Saying): { tried: Tried; sent: Promise<void> } {
      const { answered, tried: before } = saying;
      const said = { text: saying.text.trim(), parentId: answered?.id ?? null };
      const isChanged = before?.text !== said.text || before.parentId !== said.parentId;
      const { comment, sent } = list.post({ ...said, voice: null, before, isChanged }, '');
      return { tried: { ...comment, ...said }, sent };
    },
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
