// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { useSwitches } from './useSwitches';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

function held() {
  let page!: ReturnType<typeof useSwitches<{ receipts: boolean; requests: string }>>;
  function Page() {
    page = useSwitches<{ receipts: boolean; requests: string }>(
      { receipts: true, requests: 'everyone' },
      true,
    );
    return null;
  }
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<Page />));
  return () => page;
}

test('replies that come late take back no newer change, and a refused one falls back alone', async () => {
  const page = held();
  const load = page().asking();
  const replies: ((reply: object) => void)[] = [];
  const send = () => new Promise<object>((resolve) => replies.push(resolve));
  act(() => page().change({ receipts: false }, send));
  act(() => load({ receipts: true, requests: 'none' }));
  expect(page().values).toEqual({ receipts: false, requests: 'none' });

  act(() => page().change({ requests: 'everyone' }, send));
  await act(async () => replies[1]!({ receipts: false, requests: 'everyone' }));
  await act(async () => replies[0]!({ receipts: false, requests: 'none' }));
  expect(page().values).toEqual({ receipts: false, requests: 'everyone' });

  await act(async () => page().change({ receipts: true }, () => Promise.reject(new Error('refused'))));
  expect(page().values).toEqual({ receipts: false, requests: 'everyone' });
});

test('of changes that are all refused nothing stays', async () => {
  const page = held();
  const refusals: ((error: Error) => void)[] = [];
  const send = () => new Promise<object>((_, refuse) => refusals.push(refuse));
  act(() => page().change({ receipts: false }, send));
  act(() => page().change({ receipts: true }, send));
  act(() => page().change({ receipts: false }, send));
  await act(async () => refusals.forEach((refuse) => refuse(new Error('refused'))));
  expect(page().values.receipts).toBe(true);
});
