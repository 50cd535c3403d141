import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useState } from 'react';
import type { CommentsApi } from '#/lib/comments/adapters';
import { keyOf, linesOf, REPLY_PAGE, threadsOf } from '#/lib/comments/threads';
import { useStore } from '#/lib/store';
import { announce } from '#/lib/toastBus';
import { useWriting } from '#/lib/useWriting';
import { micAlreadyGranted } from '#/lib/voice/audio';
import { useTake } from '#/lib/voice/useTake';
import { canSend, createComposer, type Words } from './composer';

const VOICE_COMMENT_MAX = 60;
const NONE: readonly Words[] = [];
const stays = () => true;

interface Options {
  token: string;
  postId: string;
  /** What the post is called where it isn't on show. */
  name: string;
  me: string;
  api: CommentsApi;
  open: boolean;
  onCountChange?: (count: number) => void;
  /** A comment that answers nobody has been written: it stands at the end. */
  onWritten: () => void;
}

/** The comments of one post with their composer. All of it outlives the sheet's closing. */
export function useComments({ token, postId, name, me, api, open, onCountChange, onWritten }: Options) {
  const take = useTake({
    longest: VOICE_COMMENT_MAX,
    shortest: 0.5,
    texts: { tooShort: 'Hold the mic a little longer' },
  });
  const [, , waiting] = useWriting(true, `comments ${token} ${postId}`, NONE, stays);
  const [composer] = useState(() => createComposer({ token, postId, api, take, waiting }));
  const { list } = composer;
  const items = useStore(list.items);
  const standing = useStore(list.standing);
  const words = useStore(composer.now);
  const error = useStore(composer.error);
  const recording = useStore(take.state);
  const [pages, setPages] = useState<ReadonlyMap<string, number>>(new Map());

  // As the page closes, its words have to be among those that wait before these are put aside.
  useLayoutEffect(() => composer.enter(), [composer]);
  useEffect(() => (open ? composer.open() : undefined), [open, composer]);
  const counted = useEffectEvent((count: number) => onCountChange?.(count));
  useEffect(() => list.onCount((count) => counted(count)), [list]);

  useEffect(() => {
    const tell = () => announce('Recording');
    if (recording.phase === 'recording') tell();
    // Said before the microphone opens, which would hear it; but not while the phone still asks for its permission.
    if (recording.phase === 'starting') void micAlreadyGranted().then((isAllowed) => isAllowed && tell());
  }, [recording.phase]);

  // Not made again with each letter that is typed: there may be a thousand comments.
  const threads = useMemo(() => threadsOf(items), [items]);
  const lines = useMemo(() => linesOf(threads, pages), [threads, pages]);
  const people = useMemo(() => [...new Set(items.map(({ author }) => author.user_id))], [items]);
  const showReplies = (thread: string, next: (pages: number) => number) =>
    setPages((held) => new Map(held).set(thread, next(held.get(thread) ?? 0)));

  function send() {
    const { answered } = composer.now.get();
    if (!composer.send(me, name)) return;
    const thread =
      answered && threads.find(({ top, replies }) => [top, ...replies].some(({ id }) => id === answered.id));
    if (thread) {
      const needed = Math.floor(thread.replies.length / REPLY_PAGE) + 1;
      showReplies(keyOf(thread.top), (held) => Math.max(held, needed));
    } else onWritten();
  }

  return {
    standing,
    lines,
    /** Ids of all who wrote something. */
    people,
    toggleReplies: (thread: string) => showReplies(thread, (held) => (held ? 0 : 1)),
    moreReplies: (thread: string) => showReplies(thread, (held) => held + 1),
    toggleLike: list.toggleLike,
    merge: list.merge,
    remove: composer.remove,
    draft: words.text,
    setDraft: composer.write,
    answered: words.answered,
    answer: composer.answer,
    take,
    recording,
    error: error || recording.message,
    canSend: canSend(words, recording),
    send,
  };
}

export type Comments = ReturnType<typeof useComments>;
