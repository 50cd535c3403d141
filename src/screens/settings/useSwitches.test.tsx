// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { NoAnswer } from '#/lib/insist';
import { useSwitches } from './useSwitches';

const showToast = vi.hoisted(() => vi.fn());
vi.mock('#/lib/toastBus', () => ({ showToast }));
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

/** A server whose answers the test gives, in the order in which it was asked. */
function slowServer() {
  const asked: { value: unknown; answer: (reply: object) => void; fail: (error: Error) => void }[] = [];
  const send = (value: unknown) => () =>
    new Promise<object>((answer, fail) => asked.push({ value, answer, fail }));
  return { asked, send };
}

test('of each setting one change is sent at a time, and late replies take back no newer one', async () => {
  const page = held();
  const { asked, send } = slowServer();
  const load = page().asking();
  await act(async () => page().change({ receipts: false }, send(false)));
  act(() => load({ receipts: true, requests: 'none' }));
  expect(page().values).toEqual({ receipts: false, requests: 'none' });

  await act(async () => {
    page().change({ requests: 'everyone' }, send('everyone'));
    page().change({ receipts: true }, send(true));
  });
  expect(asked.map(({ value }) => value)).toEqual([false, 'everyone']);
  const loadMeanwhile = page().asking();
  await act(async () => asked[0]!.answer({ receipts: false, requests: 'none' }));
  await act(async () => asked[1]!.answer({ receipts: false, requests: 'everyone' }));
  await act(async () => asked[2]!.answer({}));
  act(() => loadMeanwhile({ receipts: false, requests: 'none' }));
  expect(asked.map(({ value }) => value)).toEqual([false, 'everyone', true]);
  expect(page().values).toEqual({ receipts: true, requests: 'everyone' });

  await act(async () => page().change({ receipts: false }, () => Promise.reject(new Error('refused'))));
  expect(page().values).toEqual({ receipts: true, requests: 'everyone' });
});

test('of changes that are all refused nothing stays', async () => {
  const page = held();
  const { asked, send } = slowServer();
  await act(async () => [false, true, false].forEach((on) => page().change({ receipts: on }, send(on))));
  for (let at = 0; at < 3; at += 1) await act(async () => asked[at]!.fail(new Error('refused')));
  expect(page().values.receipts).toBe(true);
});

test('a change without any answer is tried again, then told of, and the settings are loaded anew', async () => {
  vi.useFakeTimers();
  showToast.mockClear();
  const page = held();
  const { asked, send } = slowServer();
  await act(async () => page().change({ receipts: false }, send(false)));
  const { round } = page();
  for (let at = 0; at < 3; at += 1) {
    expect(showToast).not.toHaveBeenCalled();
    await act(async () => asked[at]!.fail(new NoAnswer('The connection is slow')));
    await act(async () => vi.advanceTimersByTime(3_000));
  }
  expect(showToast).toHaveBeenCalledOnce();
  expect(page().round).not.toBe(round);

  // The newer press is all that counts: the older one isn't tried again, nor told of.
  await act(async () => [false, true].forEach((on) => page().change({ receipts: on }, send(on))));
  await act(async () => asked[3]!.fail(new NoAnswer('The connection is slow')));
  await act(async () => asked[4]!.answer({}));
  expect(asked.map(({ value }) => value)).toEqual([false, false, false, false, true]);
  expect(showToast).toHaveBeenCalledOnce();
  expect(page().values.receipts).toBe(true);
  vi.useRealTimers();
});
