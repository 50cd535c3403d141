import { useLayoutEffect, useState } from 'react';

type Claim = (newest: boolean) => void;

const claims = new WeakMap<object, Claim[]>();

/** Whether the calling surface is the newest of those that show this player. When it goes, the one before has it again. */
export function useNewestSurface(player: object): boolean {
  const [newest, setNewest] = useState(false);
  useLayoutEffect(() => {
    const claim: Claim = (now) => setNewest(now);
    settle(player, [...(claims.get(player) ?? []), claim]);
    return () => {
      setNewest(false);
      settle(
        player,
        (claims.get(player) ?? []).filter((other) => other !== claim),
      );
    };
  }, [player]);
  return newest;
}

function settle(player: object, held: Claim[]) {
  claims.set(player, held);
  held.forEach((claim, index) => claim(index === held.length - 1));
}
