import { useEffect } from 'react';
import { useOwned } from '#/platform/useOwned';
import { createTake, type TakeEngine, type TakeRules } from './take';

/** The recorder of the calling screen, gone with it. With `ready` it begins at the tap itself: see `keepReady`. */
export function useTake(rules: TakeRules, ready = false): TakeEngine {
  const engine = useOwned(() => createTake(rules));
  useEffect(() => engine.keepReady(ready), [engine, ready]);
  return engine;
}
