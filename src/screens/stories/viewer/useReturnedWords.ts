import { useEffect, useEffectEvent, useMemo } from 'react';
import { sentEarlier } from '#/lib/comments/commentList';
import { unpostedComments, type UnpostedComment, type UnpostedComments } from '#/lib/comments/unposted';
import { useWriting } from '#/lib/useWriting';
import { NOTHING, type Saying } from './useComments';
import type { StoryField } from './useStoryField';

type Tried = NonNullable<Saying['tried']>;

const NONE: readonly Saying[] = [];
const stays = () => true;

/**
 * Comments that failed come back to the field of their own story, whenever that is free: by then another one may be on
 * show, or the app may have been started again.
 */
export function useReturnedWords(
  token: string,
  storyId: string,
  name: string,
  { saying, hasWords, say }: StoryField,
  isOff: boolean,
) {
  const unposted = useMemo(() => unpostedComments(token, storyId), [token, storyId]);
  const [waiting, change] = useWriting(true, `returned story ${token} ${storyId}`, NONE, stays);

  useEffect(() => {
    async function takeBack({ key, text }: UnpostedComment) {
      const sent = sentEarlier(key);
      // Only the answer may have been lost.
      if (await sent.publication.hasArrived().catch(() => false)) return unposted.drop(key);
      const tried = keptIn(unposted, { ...sent, text, parentId: null });
      change((held) => [...held, { ...NOTHING, text, tried }]);
    }
    unposted.takeUp((left) => left.forEach((each) => void takeBack(each)));
  }, [unposted, change]);

  const isFree = !hasWords && !saying.tried && !isOff;
  const takeNext = useEffectEvent(() => {
    const [next, ...others] = waiting;
    if (!next) return;
    change(others);
    say(next);
  });
  useEffect(() => {
    if (isFree && waiting.length > 0) takeNext();
  }, [isFree, waiting]);

  return {
    /** The words are on their way: until they have arrived or are given up, a restart finds them. */
    keep(tried: Tried): Tried {
      unposted.keep({ key: tried.key, text: tried.text, answered: null, post: name, kind: 'comment_story' });
      return keptIn(unposted, tried);
    },
    drop: ({ key }: Tried) => unposted.drop(key),
    add: (text: string, tried: Tried) => change((held) => [...held, { ...NOTHING, text, tried }]),
  };
}

function keptIn(unposted: UnpostedComments, tried: Tried): Tried {
  const giveUp = () => {
    tried.publication.giveUp();
    unposted.drop(tried.key);
  };
  return { ...tried, publication: { ...tried.publication, giveUp } };
}
