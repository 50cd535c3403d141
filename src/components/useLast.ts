import { useState } from 'react';

/** The newest value that there was, for what goes on showing it while it closes. */
export function useLast<T>(value: T | null | undefined): T | undefined {
  const [last, setLast] = useState(value ?? undefined);
  if (value == null || value === last) return last;
  setLast(value);
  return value;
}
