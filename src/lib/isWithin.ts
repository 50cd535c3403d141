/** Whether less than so long has passed since a moment of `Date.now()`. A clock that was set back makes no time last longer. */
export function isWithin(ms: number, since = -Infinity): boolean {
  const passed = Date.now() - since;
  return passed >= 0 && passed < ms;
}

/** A phone that has lost the time begins anew long before: what was written then has no age. */
const FIRST_DAY = Date.UTC(2020);

/** For what was stored at a moment of `Date.now()`, perhaps by an earlier run. */
export function isYounger(ms: number, since: number): boolean {
  return since < FIRST_DAY || Date.now() - since < ms;
}
