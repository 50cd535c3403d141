import { useRef, useState } from 'react';
import { useShown } from '#/components/useShown';
import { showToast } from '#/lib/toastBus';

/**
 * Settings that show a change at once and fall back when the server refuses it. A reply says nothing about what was
 * changed after its request, however late it comes. Once their page has closed nobody sees them fall back: then it is
 * told, or somebody would believe their account to be private.
 */
export function useSwitches<T extends object>(start: T, open: boolean) {
  const isShown = useShown(open);
  const [values, setValues] = useState(start);
  const latest = useRef(start);
  /** The settings as the server has them: an earlier change that is shown may still be refused. */
  const known = useRef(start);
  const changes = useRef(new Map<string, number>());

  function show(next: Partial<T>) {
    latest.current = { ...latest.current, ...next };
    setValues(latest.current);
  }
  /** To be called before a request. The returned function takes the reply. */
  function asking(): (reply: Partial<T>) => void {
    const before = new Map(changes.current);
    return (reply) => {
      const isCurrent = ([field]: [string, unknown]) => before.get(field) === changes.current.get(field);
      const news = Object.fromEntries(Object.entries(reply).filter(isCurrent)) as Partial<T>;
      known.current = { ...known.current, ...news };
      show(news);
    };
  }
  function change(next: Partial<T>, send: () => Promise<Partial<T>>) {
    const fields = Object.keys(next) as (keyof T & string)[];
    for (const field of fields) changes.current.set(field, (changes.current.get(field) ?? 0) + 1);
    show(next);
    const take = asking();
    send().then(
      (reply) => {
        known.current = { ...known.current, ...next };
        take(reply);
      },
      () => {
        take(Object.fromEntries(fields.map((field) => [field, known.current[field]])) as Partial<T>);
        if (!isShown.current) showToast('Your change may not have been saved — check your settings', 3_200);
      },
    );
  }
  return { values, asking, change };
}
