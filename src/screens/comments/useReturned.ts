import { useEffect, useEffectEvent, useState } from 'react';
import type { CommentDraft, CommentList } from '#/lib/comments/commentList';
import type { CommentItem } from '#/lib/comments/threads';
import type { Outgoing, TakeEngine, TakeState } from '#/lib/voice/take';

/** A comment that the server didn't take. */
interface Written {
  text: string;
  answered: CommentItem | null;
  voice: Outgoing | null;
  key: string;
  /** Its voice has been recorded anew since. */
  isOld?: boolean;
}

interface Composer {
  list: CommentList;
  take: TakeEngine;
  /** What stands in the composer. */
  now: { text: string; answered: CommentItem | null; phase: TakeState['phase'] };
  show: (text: string, answered: CommentItem | null) => void;
  /** What it shows is among the comments after all. */
  onArrived: () => void;
}

/** Comments that failed come back to the composer in turn, whenever it is free. */
export function useReturned({ list, take, now, show, onArrived }: Composer) {
  /** The first to fail comes first. */
  const [waiting, setWaiting] = useState<readonly Written[]>([]);
  /** What the composer holds of them. */
  const [held, setHeld] = useState<Written | null>(null);
  /** Its recording is on the way to the preview. */
  const [voice, setVoice] = useState<Outgoing | null>(null);

  const { text, answered, phase } = now;
  const isEmpty = text === '' && phase === 'empty' && !voice;
  const next = waiting[0];
  if (next && isEmpty && !answered) {
    setWaiting(waiting.slice(1));
    setHeld(next);
    setVoice(next.voice);
    show(next.text, next.answered);
  } else if (held && isEmpty) setHeld(null);
  // Another recording is another comment: under the old key the server would answer with the old one.
  else if (held?.voice && !held.isOld && phase !== 'take' && phase !== 'empty')
    setHeld({ ...held, isOld: true });

  useEffect(() => {
    if (!voice) return;
    const done = () => setVoice(null);
    take.putBack(voice).then(done, done);
  }, [take, voice]);

  const isAsItWas =
    held !== null &&
    !held.isOld &&
    held.text === text.trim() &&
    held.answered?.id === answered?.id &&
    (held.voice !== null) === (phase === 'take');
  const look = useEffectEvent(() => {
    if (!isAsItWas || !list.items.get().some(({ client_id }) => client_id === held?.key)) return;
    take.discard();
    onArrived();
  });
  useEffect(() => list.items.subscribe(() => look()), [list]);

  return {
    add: (written: Written) => setWaiting((before) => [...before, written]),
    /** It goes out again: what the list needs to know of the earlier try. */
    take(): Pick<CommentDraft, 'key' | 'isChanged'> {
      setHeld(null);
      return { key: held?.key, isChanged: !isAsItWas };
    },
  };
}
