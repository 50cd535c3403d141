import { useEffect, useEffectEvent, useLayoutEffect } from 'react';
import {
  sentEarlier,
  type CommentDraft,
  type CommentList,
  type SentComment,
} from '#/lib/comments/commentList';
import type { CommentItem } from '#/lib/comments/threads';
import type { AnsweredComment, UnpostedComments } from '#/lib/comments/unposted';
import { watchDrafts } from '#/lib/unsavedWork';
import { useWriting } from '#/lib/useWriting';
import type { Outgoing, TakeEngine, TakeState } from '#/lib/voice/take';
import { written } from '#/shared/written';

/** A comment that the server didn't take, or that was never sent. */
interface Written {
  text: string;
  answered: AnsweredComment | null;
  voice: Outgoing | null;
  /** As it was sent; null for a comment that never was. */
  sent: SentComment | null;
  /** Its author has changed it since. */
  isChanged?: boolean;
  isComing?: boolean;
}

interface Composer {
  /** Names the account and the post: what is kept belongs to them. */
  about: string;
  unposted: UnpostedComments;
  list: CommentList;
  items: readonly CommentItem[];
  take: TakeEngine;
  /** What stands in the composer. */
  now: { text: string; answered: AnsweredComment | null; phase: TakeState['phase'] };
  show: (text: string, answered: AnsweredComment | null) => void;
  /** The comment in the composer has turned out to be on the server after all. */
  onArrived: () => void;
}

interface Returned {
  /** The first to fail comes first. */
  waiting: readonly Written[];
  /** The one of them that stands in the composer. */
  held: Written | null;
}

const NONE: Returned = { waiting: [], held: null };
const stays = () => true;

/**
 * Comments that failed come back to the composer in turn, whenever it is free. What stands in it when the page of its
 * post closes is the first to come back. After a restart of the app those that were sent do so, too.
 */
export function useReturned({ about, unposted, list, items, take, now, show, onArrived }: Composer) {
  const [{ waiting, held }, change] = useWriting(true, about, NONE, stays);
  const hold = (next: Written | null) => change((all) => ({ ...all, held: next }));

  useEffect(() => {
    unposted.takeUp((left) => {
      const back = left.map(({ key, voice = null, ...words }) => ({
        ...words,
        voice,
        sent: sentEarlier(key),
      }));
      change((all) => ({ ...all, waiting: [...back, ...all.waiting] }));
    });
  }, [unposted, change]);

  const { text, answered, phase } = now;
  /** The recording of the held comment, while it is on the way to the preview. */
  const coming = held?.isComing ? held.voice : null;
  const isEmpty = text === '' && phase === 'empty' && !coming;
  const isAsItWas =
    held !== null &&
    !held.isChanged &&
    held.text === text.trim() &&
    held.answered?.id === answered?.id &&
    (held.voice !== null) === (phase === 'take');
  const key = isAsItWas ? held.sent?.key : undefined;
  const hasArrived = key !== undefined && items.some(({ client_id }) => client_id === key);
  // Another recording is another comment: under the old key the server would answer with the old one.
  const isRecordedAnew = Boolean(held?.voice) && phase !== 'take' && phase !== 'empty';
  const isFree = isEmpty && (held !== null || (waiting.length > 0 && !answered));

  const takeNext = useEffectEvent(() => {
    // By emptying the composer, the author has given up the comment in it.
    if (held?.sent) {
      list.giveUp(held.sent);
      unposted.drop(held.sent.key);
    }
    const [next, ...others] = waiting;
    if (!next || answered) return hold(null);
    change({ waiting: others, held: { ...next, isComing: next.voice !== null } });
    show(next.text, next.answered);
  });
  useLayoutEffect(() => {
    if (isFree) takeNext();
  }, [isFree]);

  const mark = useEffectEvent((changes: Partial<Written>) =>
    change((all) => ({ ...all, held: all.held && { ...all.held, ...changes } })),
  );
  useEffect(() => {
    if (isRecordedAnew) mark({ isChanged: true });
  }, [isRecordedAnew]);
  useEffect(() => {
    if (!coming) return;
    const done = () => mark({ isComing: false });
    take.putBack(coming).then(done, done);
  }, [take, coming]);

  const clear = useEffectEvent(() => {
    if (held?.sent) unposted.drop(held.sent.key);
    hold(null);
    take.discard();
    onArrived();
  });
  useEffect(() => {
    if (hasArrived) clear();
  }, [hasArrived]);

  const leave = useEffectEvent(() => {
    const voice = coming ?? take.handOver();
    const isChanged = coming ? held?.isChanged : !isAsItWas;
    const hasWords = (held ? text : written(text)) !== '';
    const left = hasWords || voice ? [{ text, answered, voice, sent: held?.sent ?? null, isChanged }] : [];
    change({ waiting: [...left, ...waiting], held: null });
  });
  useLayoutEffect(() => () => leave(), []);
  const isWritten = useEffectEvent(() => written(text) !== '');
  useEffect(() => watchDrafts(() => isWritten()), []);

  return {
    add: (back: Written) => change((all) => ({ ...all, waiting: [...all.waiting, back] })),
    /** The comment in the composer goes out again: returns what the list needs to know of the earlier try. */
    take(): Pick<CommentDraft, 'before' | 'isChanged'> {
      hold(null);
      if (held?.sent && !isAsItWas) unposted.drop(held.sent.key);
      return { before: held?.sent, isChanged: !isAsItWas };
    },
  };
}
