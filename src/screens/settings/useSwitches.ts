import { useReducer, useRef, useState } from 'react';
import { useShown } from '#/components/useShown';
import { insist, NoAnswer } from '#/lib/insist';
import { createQueue } from '#/lib/queue';
import { showToast } from '#/lib/toastBus';

/**
 * Settings that show a change at once and fall back when the server refuses it. Of each setting one change is sent at a
 * time, so that the last press is the one that stays. A reply says nothing about what was changed after its request,
 * however late it comes. Where the server may have made a change without saying so, or nobody sees it fall back as the
 * page has closed, it is told, or somebody would believe their account to be private.
 */
export function useSwitches<T extends object>(start: T, open: boolean) {
  const isShown = useShown(open);
  const [values, setValues] = useState(start);
  const latest = useRef(start);
  /** The settings as the server has them: an earlier change that is shown may still be refused. */
  const known = useRef(start);
  const [queues] = useState(() => new Map<string, ReturnType<typeof createQueue>>());
  /** For each field, its changes that have no answer yet, and how many have had one. */
  const waiting = useRef(new Map<string, number>());
  const answered = useRef(new Map<string, number>());
  /** Another number asks for the settings to be loaded again. */
  const [round, loadAgain] = useReducer((before: number) => before + 1, 0);

  function show(next: Partial<T>) {
    latest.current = { ...latest.current, ...next };
    setValues(latest.current);
  }
  /** To be called before a request. The returned function takes the reply. */
  function asking(): (reply: Partial<T>) => void {
    const before = new Map(answered.current);
    return (reply) => {
      const isCurrent = ([field]: [string, unknown]) =>
        !waiting.current.get(field) && before.get(field) === answered.current.get(field);
      const news = Object.fromEntries(Object.entries(reply).filter(isCurrent)) as Partial<T>;
      known.current = { ...known.current, ...news };
      show(news);
    };
  }
  function change(next: Partial<T>, send: () => Promise<Partial<T>>) {
    const fields = Object.keys(next) as (keyof T & string)[];
    for (const field of fields) add(waiting.current, field, 1);
    show(next);
    const take = asking();
    const name = fields.join();
    const inTurn = queues.get(name) ?? createQueue();
    queues.set(name, inTurn);
    const isLast = (field: string) => waiting.current.get(field) === 1;
    const end = () => {
      for (const field of fields) {
        add(waiting.current, field, -1);
        add(answered.current, field, 1);
      }
    };
    inTurn(() => insist(send, () => fields.every(isLast))).then(
      (reply) => {
        known.current = { ...known.current, ...next };
        take(reply);
        end();
      },
      (error) => {
        const failed = fields.filter(isLast);
        end();
        if (failed.length === 0) return;
        show(Object.fromEntries(failed.map((field) => [field, known.current[field]])) as Partial<T>);
        if (error instanceof NoAnswer || !isShown.current) {
          showToast('Your change may not have been saved — check your settings', 3_200);
        }
        loadAgain();
      },
    );
  }
  return { values, asking, change, round };
}

function add(counts: Map<string, number>, field: string, by: number): void {
  counts.set(field, (counts.get(field) ?? 0) + by);
}
