import { useEffect, useState, type Dispatch, type SetStateAction } from 'react';
import { useCloseWithOthers } from './overlayCount';

const left = new Map<string, unknown>();

/**
 * Like `useState`, for what people write on something that closes when they are led elsewhere: its next opening begins
 * with that. Who closes it has given up the words. `about` says whose they are and what for; the last answer is for
 * words that arrive after all.
 */
export function useWriting<T>(
  open: boolean,
  about: string,
  start: T | (() => T),
): [value: T, write: Dispatch<SetStateAction<T>>, drop: () => void] {
  const [first] = useState(start);
  const [value, write] = useState(() => (left.has(about) ? (left.get(about) as T) : first));
  const drop = () => void left.delete(about);
  useEffect(() => void left.delete(about), [about]);
  useCloseWithOthers(open, () => {
    if (value !== first) left.set(about, value);
  });
  return [value, write, drop];
}
