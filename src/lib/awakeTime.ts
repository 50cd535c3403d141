/** If a timer comes later than this, the phone or computer was asleep. */
const LATEST_MS = 60_000;

/**
 * How much of the time between two looks at the clock, `timer` ms apart as a rule, somebody can have spent with the app:
 * no night's sleep, and nothing when the clock was set back.
 */
export function awakeTime(from: number, to: number, timer: number): number {
  const passed = to - from;
  return passed > LATEST_MS ? timer : Math.max(0, passed);
}
