import { useEffect, useState } from 'react';
import { onGroupTyping, onTyping, onTypingStop } from './liveSignals';

/** "leaving": the bubble says goodbye. */
export type TypingTail = 'off' | 'on' | 'leaving';

const TYPES_FOR_MS = 3_500;
const SOFT_STOP_MS = 120;
const LEAVES_FOR_MS = 480;

/** Whether a person is typing to the reader. */
export function useTypingTail(userId: string | null | undefined): TypingTail {
  const [tail, setTail] = useState<TypingTail>('off');
  useEffect(() => (userId ? followTyping(userId, setTail) : undefined), [userId]);
  return tail;
}

function followTyping(userId: string, tell: (tail: TypingTail) => void): () => void {
  let timers: ReturnType<typeof setTimeout>[] = [];
  const clear = () => timers.forEach(clearTimeout);
  function leaveAfter(ms: number) {
    clear();
    const leave = setTimeout(() => tell('leaving'), ms);
    timers = [leave, setTimeout(() => tell('off'), ms + LEAVES_FOR_MS)];
  }
  const ends = [
    onTyping((id) => {
      if (id !== userId) return;
      tell('on');
      leaveAfter(TYPES_FOR_MS);
    }),
    onTypingStop((id, immediate) => {
      if (id !== userId) return;
      if (!immediate) return leaveAfter(SOFT_STOP_MS);
      clear();
      tell('off');
    }),
  ];
  return () => {
    ends.forEach((end) => end());
    clear();
    tell('off');
  };
}

interface Typer {
  id: string;
  name: string;
}

/** The names of those who type in a group, in the order in which they began. */
export function useGroupTypers(groupId: string | null | undefined): string[] {
  const [typers, setTypers] = useState<Typer[]>([]);
  useEffect(() => (groupId ? followTypers(groupId, setTypers) : undefined), [groupId]);
  return typers.map(({ name }) => name);
}

function followTypers(groupId: string, tell: (typers: Typer[]) => void): () => void {
  let typers: Typer[] = [];
  const timers = new Map<string, ReturnType<typeof setTimeout>>();
  function remove(id: string) {
    clearTimeout(timers.get(id));
    timers.delete(id);
    if (!typers.some((typer) => typer.id === id)) return;
    typers = typers.filter((typer) => typer.id !== id);
    tell(typers);
  }
  const end = onGroupTyping(({ group_id, from, name, stop }) => {
    if (group_id !== groupId) return;
    if (stop) return remove(from);
    clearTimeout(timers.get(from));
    timers.set(from, setTimeout(remove, TYPES_FOR_MS, from));
    if (typers.some(({ id }) => id === from)) return;
    typers = [...typers, { id: from, name }];
    tell(typers);
  });
  return () => {
    end();
    timers.forEach((timer) => clearTimeout(timer));
    tell([]);
  };
}
