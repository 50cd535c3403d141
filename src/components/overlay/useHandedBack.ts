import { useState } from 'react';

/** For the owner of a `HandBack`: its error is thrown again from here, and so reaches the owner's screen. */
export function useHandedBack(): (error: unknown) => void {
  const [failure, setFailure] = useState<{ error: unknown } | null>(null);
  if (failure) throw failure.error;
  return (error) => setFailure({ error });
}
