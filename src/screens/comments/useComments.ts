import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import type { CommentsApi } from '#/lib/comments/adapters';
import { createCommentList, type CommentDraft } from '#/lib/comments/commentList';
import { noteFailed } from '#/lib/comments/leftComments';
import { keyOf, linesOf, REPLY_PAGE, threadsOf, type CommentItem } from '#/lib/comments/threads';
import { unpostedComments, type AnsweredComment } from '#/lib/comments/unposted';
import { errorText } from '#/lib/errorText';
import { holdPostDeleted } from '#/lib/posts/postEvents';
import { useStore } from '#/lib/store';
import { announce, showToast } from '#/lib/toastBus';
import { micAlreadyGranted } from '#/lib/voice/audio';
import type { Outgoing } from '#/lib/voice/take';
import { useTake } from '#/lib/voice/useTake';
import { uploadMedia } from '#/media/upload';
import { dropTake } from '#/platform/recorder';
import { written } from '#/shared/written';
import { useReturned } from './useReturned';

export const VOICE_COMMENT_MAX = 60;
const GONE = "That post isn't there any more";
const NOT_POSTED = "Couldn't post that — try again";
const TOLD_MS = 4_000;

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
  const [list] = useState(() => createCommentList(token, postId, api));
  const [unposted] = useState(() => unpostedComments(token, postId));
  const items = useStore(list.items);
  const standing = useStore(list.standing);
  const counted = useEffectEvent((count: number) => onCountChange?.(count));
  useEffect(() => list.onCount((count) => counted(count)), [list]);
  const take = useTake({
    longest: VOICE_COMMENT_MAX,
    shortest: 0.5,
    texts: { tooShort: 'Hold the mic a little longer' },
  });
  const recording = useStore(take.state);
  const [draft, setDraft] = useState('');
  const [answered, setAnswered] = useState<AnsweredComment | null>(null);
  const [error, setError] = useState('');
  const [pages, setPages] = useState<ReadonlyMap<string, number>>(new Map());
  const returned = useReturned({
    about: `comments ${token} ${postId}`,
    unposted,
    list,
    items,
    take,
    now: { text: draft, answered, phase: recording.phase },
    show(text, answered) {
      setDraft(text);
      setAnswered(answered);
    },
    onArrived() {
      setDraft('');
      setAnswered(null);
      setError('');
    },
  });

  useEffect(() => {
    if (open) return list.open();
    // A microphone must not run behind a closed sheet, nor start there: what was said so far waits in the preview.
    const { phase } = take.state.get();
    if (phase === 'starting' || phase === 'recording') void take.stop();
    return undefined;
  }, [open, list, take]);

  // The sheet would go with the card of its post, and what is written there with it.
  useEffect(() => (open ? holdPostDeleted(postId, () => setError(GONE)) : undefined), [open, postId]);

  const isInSight = useRef(open);
  useEffect(() => {
    isInSight.current = open;
    return () => {
      isInSight.current = false;
    };
  }, [open]);

  // A new recording clears the error of what went wrong before.
  useEffect(() => take.state.subscribe(() => take.state.get().phase === 'starting' && setError('')), [take]);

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
    const text = written(draft);
    const voice = recording.phase === 'take' ? take.handOver() : null;
    if (!text && !voice) return;
    const again = returned.take();
    setError('');
    const { comment, sent } = list.post(
      {
        text,
        parentId: answered?.id ?? null,
        voice: voice && { seconds: voice.seconds, upload: () => upload(token, voice) },
        ...again,
      } satisfies CommentDraft,
      me,
    );
    unposted.keep({ key: comment.key, text, answered, voice, post: name, kind: api.kind ?? 'comment_voice' });
    setDraft('');
    setAnswered(null);
    const thread =
      answered && threads.find(({ top, replies }) => [top, ...replies].some(({ id }) => id === answered.id));
    if (thread) {
      const needed = Math.floor(thread.replies.length / REPLY_PAGE) + 1;
      showReplies(keyOf(thread.top), (held) => Math.max(held, needed));
    } else onWritten();
    sent.then(
      () => {
        unposted.drop(comment.key);
        void voice?.file.then(dropTake, () => undefined);
      },
      (failure: unknown) => {
        setError(errorText(failure, NOT_POSTED));
        // The answer to a comment that has been deleted meanwhile comes back as a comment of its own.
        const isGone = answered && !list.items.get().some(({ id }) => id === answered.id);
        returned.add({ text, answered: isGone ? null : answered, voice, sent: comment });
        noteFailed(comment.key, { token, postId, post: name }, failure, isInSight.current);
      },
    );
  }

  async function remove(item: CommentItem) {
    setError('');
    try {
      await list.remove(item);
      setAnswered((held) => (held && list.items.get().some(({ id }) => id === held.id) ? held : null));
    } catch (failure) {
      setError(errorText(failure));
      if (!isInSight.current) showToast(`A comment couldn't be deleted: ${errorText(failure)}`, TOLD_MS);
    }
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
    remove,
    draft,
    setDraft,
    answered,
    answer: setAnswered,
    take,
    recording,
    error: error || recording.message,
    canSend: written(draft) !== '' || recording.phase === 'take',
    send,
  };
}

export type Comments = ReturnType<typeof useComments>;

async function upload(token: string, { file }: Outgoing): Promise<string> {
  const { uri, mimeType } = await file;
  return (await uploadMedia(token, { uri, type: 'audio', mimeType })).media_id;
}
