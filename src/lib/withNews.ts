/** The very same record when nothing is new: pages ask every few seconds, and would be drawn again each time. */
export function withNews<T extends object>(held: T, changes: Partial<T>): T {
  const isNew = (Object.keys(changes) as (keyof T)[]).some((key) => !Object.is(changes[key], held[key]));
  return isNew ? { ...held, ...changes } : held;
}
