/** Whether less than so long has passed since a moment of `Date.now()`. A clock that was set back makes no time last longer. */
export function isWithin(ms: number, since = -Infinity): boolean {
  const passed = Date.now() - since;
  return passed >= 0 && passed < ms;
}
