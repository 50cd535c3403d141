import type { CommentsApi } from '#/lib/comments/adapters';
import { createCommentList, sentEarlier, type SentComment } from '#/lib/comments/commentList';
import { noteFailed } from '#/lib/comments/leftComments';
import type { CommentItem } from '#/lib/comments/threads';
import { unpostedComments, type AnsweredComment } from '#/lib/comments/unposted';
import { errorText } from '#/lib/errorText';
import { holdPostDeleted } from '#/lib/posts/postEvents';
import { createStore, type Store } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { watchDrafts } from '#/lib/unsavedWork';
import type { Outgoing, TakeEngine, TakeState } from '#/lib/voice/take';
import { uploadMedia } from '#/media/upload';
import { dropTake } from '#/platform/recorder';
import { written } from '#/shared/written';

const GONE = "That post isn't there any more";
const NOT_POSTED = "Couldn't post that — try again";
const TOLD_MS = 4_000;

interface Said {
  text: string;
  answered: AnsweredComment | null;
  /** In the composer only a recording that came back: a new one is in the take alone. */
  voice: Outgoing | null;
}

/** A comment that stands in the composer, or waits until that is free. */
export interface Words extends Said {
  /** The try that failed, with what it said; null for what was never sent. */
  sent: (Said & SentComment) | null;
}

interface Parts {
  token: string;
  postId: string;
  api: CommentsApi;
  take: TakeEngine;
  /** Outlives the page of the post. The first of them comes back first. */
  waiting: Store<readonly Words[]>;
}

const NOTHING: Words = { text: '', answered: null, voice: null, sent: null };
const cameBack = (said: Said, comment: SentComment): Words => ({ ...said, sent: { ...comment, ...said } });

export const canSend = ({ text }: Words, { phase }: TakeState): boolean =>
  phase === 'take' || (phase === 'empty' && written(text) !== '');

/**
 * The comments of a post, and what somebody writes or says there. Comments that failed come back in turn, whenever
 * nothing else stands here; after a restart of the app, too.
 */
export function createComposer({ token, postId, api, take, waiting }: Parts) {
  const list = createCommentList(token, postId, api);
  const unposted = unpostedComments(token, postId);
  const now = createStore(NOTHING);
  const error = createStore('');
  let isEntered = false;
  let isOpen = false;

  const change = (changes: Partial<Words>) => now.set((held) => ({ ...held, ...changes }));
  const isListed = (comment: AnsweredComment) => list.items.get().some(({ id }) => id === comment.id);

  /** Whether the comment is still the one that failed. */
  function isAsSent({ text, answered, voice, sent }: Words): boolean {
    return (
      written(text) === sent?.text &&
      answered?.id === sent.answered?.id &&
      voice === sent.voice &&
      take.state.get().phase === (voice ? 'take' : 'empty')
    );
  }

  /** Ends the comment that came back, once it is posted or given up. Then it is the next one's turn. */
  function settle(): void {
    if (!isEntered) return;
    const words = now.get();
    const { text, answered, voice, sent } = words;
    const isEmpty = written(text) === '' && !voice && take.state.get().phase === 'empty';
    const hasArrived = isAsSent(words) && list.items.get().some(({ client_id }) => client_id === sent?.key);
    if (sent && hasArrived) {
      // Only the answer was lost.
      unposted.drop(sent.key);
      now.set(NOTHING);
      take.discard();
      error.set('');
    } else if (sent && isEmpty) {
      // Its author has deleted the words, or thrown away the recording.
      list.giveUp(sent);
      unposted.drop(sent.key);
      now.set({ ...NOTHING, answered });
    } else if (isEmpty && !answered) {
      const [next, ...others] = waiting.get();
      if (!next) return;
      waiting.set(others);
      now.set(next);
      if (next.voice) take.putBack(next.voice).catch(() => change({ voice: null }));
    }
  }
  /** Once all that changes together has changed. */
  const settleSoon = () => queueMicrotask(settle);

  function followTake(): void {
    const { phase } = take.state.get();
    if (phase === 'starting') error.set('');
    // Another recording is another comment: under the old key the server would answer with the old one.
    if (phase !== 'take' && now.get().voice) change({ voice: null });
    settleSoon();
  }

  /** Empties the composer. */
  function takeOut(): Words {
    const words = now.get();
    const recorded = take.handOver();
    now.set(NOTHING);
    return { ...words, voice: words.voice ?? recorded };
  }

  return {
    list,
    now,
    error,
    write: (text: string) => change({ text }),
    answer: (answered: AnsweredComment | null) => change({ answered }),

    /** `post`: what it is called where it isn't on show. Answers whether there was anything to send. */
    send(me: string, post: string): boolean {
      if (!canSend(now.get(), take.state.get())) return false;
      const isChanged = !isAsSent(now.get());
      const { text: typed, answered, voice, sent: before } = takeOut();
      const text = written(typed);
      error.set('');
      if (before && isChanged) unposted.drop(before.key);
      const { comment, sent } = list.post(
        {
          text,
          parentId: answered?.id ?? null,
          voice: voice && { seconds: voice.seconds, upload: () => upload(token, voice) },
          before,
          isChanged,
        },
        me,
      );
      unposted.keep({ key: comment.key, text, answered, voice, post, kind: api.kind ?? 'comment_voice' });
      sent.then(
        () => {
          unposted.drop(comment.key);
          void voice?.file.then(dropTake, () => undefined);
        },
        (failure: unknown) => {
          error.set(errorText(failure, NOT_POSTED));
          // The answer to a comment that has been deleted meanwhile comes back as a comment of its own.
          const said = { text, answered: answered && isListed(answered) ? answered : null, voice };
          waiting.set((all) => [...all, cameBack(said, comment)]);
          noteFailed(comment.key, { token, postId, post }, failure, isOpen);
        },
      );
      return true;
    },

    async remove(item: CommentItem): Promise<void> {
      error.set('');
      try {
        await list.remove(item);
        const { answered } = now.get();
        if (answered && !isListed(answered)) change({ answered: null });
      } catch (failure) {
        error.set(errorText(failure));
        if (!isOpen) showToast(`A comment couldn't be deleted: ${errorText(failure)}`, TOLD_MS);
      }
    },

    /** The comments are in sight until the returned function is called. */
    open(): () => void {
      isOpen = true;
      const close = list.open();
      // The sheet would go with the card of its post, and what is written there with it.
      const letGo = holdPostDeleted(postId, () => error.set(GONE));
      return () => {
        isOpen = false;
        close();
        letGo();
        // A microphone must not run behind a closed sheet, nor start there: what was said so far waits in the preview.
        const { phase } = take.state.get();
        if (phase === 'starting' || phase === 'recording') void take.stop();
      };
    },

    /** The page of the post is there until the returned function is called: then what stands here waits. */
    enter(): () => void {
      isEntered = true;
      const stops = [
        take.state.subscribe(followTake),
        ...[now, list.items, waiting].map((store) => store.subscribe(settleSoon)),
        watchDrafts(() => written(now.get().text) !== ''),
      ];
      settle();
      unposted.takeUp((left) => {
        const back = left.map(({ key, text, answered, voice = null }) =>
          cameBack({ text, answered, voice }, sentEarlier(key)),
        );
        waiting.set((all) => [...back, ...all]);
      });
      return () => {
        isEntered = false;
        for (const stop of stops) stop();
        const left = takeOut();
        if (left.voice || written(left.text)) waiting.set((all) => [left, ...all]);
      };
    },
  };
}

async function upload(token: string, { file }: Outgoing): Promise<string> {
  const { uri, mimeType } = await file;
  return (await uploadMedia(token, { uri, type: 'audio', mimeType })).media_id;
}
