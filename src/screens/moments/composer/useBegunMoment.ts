import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { accountInForce } from '#/lib/accountInForce';
import { dropBegun, keepBegun, takeUpBegun } from '#/lib/posting/begun';
import { onActivity } from '#/platform/appState';
import type { MomentLook } from '#/screens/stories/editor/editorAsset';
import type { TagEntry } from './momentDraft';
import type { Media } from './useMedia';

export interface BegunMoment {
  media: Media | null;
  caption: string;
  tags: TagEntry;
}

/**
 * What is being made outlasts the app's end in the background, until it is shared or given up. `putBack` answers whether
 * it is on show then: its author may have begun another one.
 */
export function useBegunMoment(
  moment: BegunMoment,
  putBack: (left: BegunMoment) => boolean,
  takeLost: () => Promise<void>,
) {
  const [owner] = useState(() => accountInForce.get() ?? '');
  const isOver = useRef(false);

  /** `look`: as it is in the editor at the moment. */
  function keep(look?: MomentLook) {
    if (isOver.current) return;
    const { media, caption } = moment;
    if (!media && caption === '') return dropBegun('Moment', owner);
    const made = media && { ...media, look: look ?? media.look, key: 0 };
    keepBegun('Moment', owner, { ...moment, media: made } satisfies BegunMoment);
  }
  const leftApp = useEffectEvent(() => keep());
  useEffect(() => {
    const stop = onActivity((now) => now === 'background' && leftApp());
    return () => {
      stop();
      dropBegun('Moment', owner);
    };
  }, [owner]);

  const takeUp = useEffectEvent(
    (left: BegunMoment) =>
      !isOver.current && putBack({ ...left, media: left.media?.asset.uri ? left.media : null }),
  );
  const addLost = useEffectEvent(() => takeLost());
  useEffect(() => {
    const ignore = () => undefined;
    void takeUpBegun<BegunMoment>('Moment', owner, (left) => takeUp(left))
      .catch(ignore)
      .then(() => addLost())
      .catch(ignore);
  }, [owner]);

  return {
    keep,
    end() {
      isOver.current = true;
      dropBegun('Moment', owner);
    },
  };
}
