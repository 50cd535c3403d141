import { useState } from 'react';

/** Counts how often a popup was opened: as its content's key it lets every opening begin anew. */
export function useOpening(open: boolean): number {
  const [last, setLast] = useState({ open, count: 0 });
  if (last.open !== open) setLast({ open, count: last.count + (open ? 1 : 0) });
  return last.count;
}
