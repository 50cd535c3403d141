// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { emitServerBack } from '#/lib/serverBack';
import { usePages } from './useList';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

type Page = { rows: { id: string }[]; next: string | null };

/** A list whose every request is answered by hand: a page of these letters, or none. */
function paged() {
  const asked: (string | undefined)[] = [];
  const answers: ((ids: string | null, next?: string) => void)[] = [];
  const load = (_: string, before?: string) =>
    new Promise<Page>((resolve, reject) => {
      asked.push(before);
      answers.push((ids, next) =>
        ids === null
          ? reject(new Error('offline'))
          : resolve({ rows: [...ids].map((id) => ({ id })), next: next ?? null }),
      );
    });
  let list!: ReturnType<typeof usePages<{ id: string }>>;
  function List({ open }: { open: boolean }) {
    list = usePages(open, 'token', load);
    return null;
  }
  const root = createRoot(document.createElement('div'));
  const open = (isOpen = true) => act(() => root.render(<List open={isOpen} />));
  open();
  return {
    asked,
    open,
    answer: (request: number, ids: string | null, next?: string) =>
      act(async () => answers[request]!(ids, next)),
    more: () => act(() => list.more()),
    shown: () => list.list?.map(({ id }) => id).join(''),
  };
}

test('a page that failed is asked for again, at the end of the list or once the server is back', async () => {
  const { asked, answer, more, shown } = paged();
  await answer(0, 'ab', '2');
  more();
  more();
  await answer(1, null);
  more();
  await answer(2, null);
  act(emitServerBack);
  await answer(3, 'bc');
  more();
  expect(asked).toEqual([undefined, '2', '2', '2']);
  expect(shown()).toBe('abc');
});

test('a page that comes late belongs to the opening that asked for it', async () => {
  const { asked, open, answer, more, shown } = paged();
  await answer(0, 'ab', '2');
  more();
  open(false);
  open();
  await answer(2, 'xy', '8');
  await answer(1, 'cd', '4');
  expect(shown()).toBe('xy');
  more();
  await answer(3, null);
  open(false);
  act(emitServerBack);
  expect(asked).toEqual([undefined, '2', undefined, '8']);
});
