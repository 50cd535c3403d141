import { useEffect, useMemo, useReducer } from 'react';
import { onServerBack } from '#/lib/serverBack';
import { onNewStoryEvent, onStoryActivityEvent } from '#/lib/stories/storyBuses';
import { onRingCache, setRings, snapshot, type StoryRingStatus } from '#/lib/stories/storyRingCache';
import { social } from '#/social';

const NOBODY: ReadonlyMap<string, StoryRingStatus> = new Map();
/** The server answers for no more than 500 people at once. */
const PORTION = 400;

async function ringsOf(token: string, userIds: readonly string[]): Promise<Record<string, StoryRingStatus>> {
  const portions = Array.from({ length: Math.ceil(userIds.length / PORTION) }, (_, at) =>
    social.storyRingStatus(token, userIds.slice(at * PORTION, (at + 1) * PORTION)),
  );
  return Object.assign({}, ...(await Promise.all(portions)).map(({ status }) => status));
}

interface Round {
  userIds: Set<string>;
  answer: Promise<void>;
}
/** By token: what is about to be asked. */
const rounds = new Map<string, Round>();

/** Avatars that are drawn together, or hear of the same story, ask together. */
function refreshRings(token: string, userIds: readonly string[]): Promise<void> {
  const round = rounds.get(token) ?? newRound(token);
  for (const userId of userIds) round.userIds.add(userId);
  return round.answer;
}

function newRound(token: string): Round {
  const userIds = new Set<string>();
  const answer = Promise.resolve().then(async () => {
    rounds.delete(token);
    setRings(token, await ringsOf(token, [...userIds]));
  });
  const round = { userIds, answer };
  rounds.set(token, round);
  return round;
}

/** Who of these people has a story, by user id: what is known at once, then what the server says. */
export function useStoryRingStatus(
  token: string | null | undefined,
  userIds: readonly (string | null | undefined)[],
): ReadonlyMap<string, StoryRingStatus> {
  const [changes, redraw] = useReducer((count: number) => count + 1, 0);
  // Callers make their list anew with each drawing; the text tells whether it is another one.
  const wanted = userIds.filter(Boolean).join(',');

  useEffect(() => {
    if (!token || !wanted) return;
    let shown = true;
    let missed = false;
    const ask = async () => {
      try {
        await refreshRings(token, wanted.split(','));
        missed = false;
        if (shown) redraw();
      } catch {
        // What is known stays.
        missed = true;
      }
    };
    void ask();
    const stops = [
      onRingCache(redraw),
      onNewStoryEvent(ask),
      onStoryActivityEvent(ask),
      onServerBack(() => missed && void ask()),
    ];
    return () => {
      shown = false;
      for (const stop of stops) stop();
    };
  }, [token, wanted]);

  return useMemo(
    () => (token && wanted ? snapshot(token, wanted.split(',')) : NOBODY),
    // eslint-disable-next-line react-hooks/exhaustive-deps -- the cache changes outside React
    [token, wanted, changes],
  );
}
