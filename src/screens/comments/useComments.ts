import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import type { CommentsApi } from '#/lib/comments/adapters';
import { createCommentList, type CommentDraft } from '#/lib/comments/commentList';
import { keyOf, linesOf, REPLY_PAGE, threadsOf, type CommentItem } from '#/lib/comments/threads';
import { errorText } from '#/lib/errorText';
import { useStore } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import type { Outgoing } from '#/lib/voice/take';
import { useTake } from '#/lib/voice/useTake';
import { uploadMedia } from '#/media/upload';
import { dropTake } from '#/platform/recorder';

export const VOICE_COMMENT_MAX = 60;
const NOT_POSTED = "Couldn't post that — try again";

interface Options {
  token: string;
  postId: string;
  me: string;
  api: CommentsApi;
  open: boolean;
  onCountChange?: (count: number) => void;
  /** A comment that answers nobody has been written: it stands at the end. */
  onWritten: () => void;
}

/** What goes out, and comes back when the server doesn't take it. */
interface Written {
  text: string;
  answered: CommentItem | null;
  voice: Outgoing | null;
  key: string;
  /** Its voice has been recorded anew since. */
  isOld?: boolean;
}

/** The comments of one post with their composer. All of it outlives the sheet's closing. */
export function useComments({ token, postId, me, api, open, onCountChange, onWritten }: Options) {
  const [list] = useState(() => createCommentList(token, postId, api));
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
  const [answered, setAnswered] = useState<CommentItem | null>(null);
  const [error, setError] = useState('');
  const [pages, setPages] = useState<ReadonlyMap<string, number>>(new Map());
  /** What came back, the first to fail first, until the composer is free for it. */
  const [returned, setReturned] = useState<readonly Written[]>([]);
  /** What came back to the composer last. */
  const [again, setAgain] = useState<Written | null>(null);
  /** Its recording is on the way to the preview. */
  const [voiceBack, setVoiceBack] = useState<Outgoing | null>(null);

  useEffect(() => {
    if (open) return list.open();
    // A microphone must not run behind a closed sheet: what was said so far waits in the preview.
    if (take.state.get().phase === 'recording') void take.stop();
    return undefined;
  }, [open, list, take]);

  const isInSight = useRef(open);
  useEffect(() => {
    isInSight.current = open;
    return () => {
      isInSight.current = false;
    };
  }, [open]);

  const isEmpty = draft === '' && recording.phase === 'empty' && !voiceBack;
  const isFree = isEmpty && !answered;
  const next = returned[0];
  if (next && isFree) {
    setReturned(returned.slice(1));
    setAgain(next);
    setDraft(next.text);
    setAnswered(next.answered);
    setVoiceBack(next.voice);
  } else if (again && isEmpty) setAgain(null);
  // Another recording is another comment: under the old key the server would answer with the old one.
  else if (again?.voice && !again.isOld && recording.phase !== 'take' && recording.phase !== 'empty')
    setAgain({ ...again, isOld: true });
  const isAsItCameBack = () =>
    again !== null &&
    !again.isOld &&
    again.text === draft.trim() &&
    again.answered?.id === answered?.id &&
    !again.voice === (recording.phase !== 'take');
  const looked = useEffectEvent(() => {
    if (!isAsItCameBack() || !list.items.get().some(({ client_id }) => client_id === again?.key)) return;
    // It had arrived after all.
    take.discard();
    setDraft('');
    setAnswered(null);
    setError('');
  });
  useEffect(() => list.items.subscribe(() => looked()), [list]);
  useEffect(() => {
    if (!voiceBack) return;
    const done = () => setVoiceBack(null);
    take.putBack(voiceBack).then(done, done);
  }, [take, voiceBack]);
  // What went wrong before says nothing of the recording that begins.
  useEffect(() => take.state.subscribe(() => take.state.get().phase === 'starting' && setError('')), [take]);

  // Of a thousand comments they aren't made again with each letter that is typed.
  const threads = useMemo(() => threadsOf(items), [items]);
  const lines = useMemo(() => linesOf(threads, pages), [threads, pages]);
  const people = useMemo(() => [...new Set(items.map(({ author }) => author.user_id))], [items]);
  const showReplies = (thread: string, next: (pages: number) => number) =>
    setPages((held) => new Map(held).set(thread, next(held.get(thread) ?? 0)));

  function send() {
    const text = draft.trim();
    const isChanged = !isAsItCameBack();
    const voice = recording.phase === 'take' ? take.handOver() : null;
    if (!text && !voice) return;
    setError('');
    const { key, sent } = list.post(
      {
        text,
        parentId: answered?.id ?? null,
        voice: voice && { seconds: voice.seconds, upload: () => upload(token, voice) },
        key: again?.key,
        isChanged,
      } satisfies CommentDraft,
      me,
    );
    const written: Written = { text, answered, voice, key };
    setAgain(null);
    setDraft('');
    setAnswered(null);
    const thread =
      answered && threads.find(({ top, replies }) => [top, ...replies].some(({ id }) => id === answered.id));
    if (thread) {
      const needed = Math.floor(thread.replies.length / REPLY_PAGE) + 1;
      showReplies(keyOf(thread.top), (held) => Math.max(held, needed));
    } else onWritten();
    sent.then(
      () => void voice?.file.then(dropTake, () => undefined),
      (failure: unknown) => {
        setError(errorText(failure, NOT_POSTED));
        // Under a comment that has been deleted meanwhile it could never stand.
        const isGone = answered && !list.items.get().some(({ id }) => id === answered.id);
        setReturned((held) => [...held, isGone ? { ...written, answered: null } : written]);
        if (!isInSight.current) showToast(NOT_POSTED);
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
    canSend: draft.trim() !== '' || recording.phase === 'take',
    send,
  };
}

export type Comments = ReturnType<typeof useComments>;

async function upload(token: string, { file }: Outgoing): Promise<string> {
  const { uri, mimeType } = await file;
  return (await uploadMedia(token, { uri, type: 'audio', mimeType })).media_id;
}
