// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { AuthClient } from '#/authClient';
import { changesLeft, useUsername } from './useUsername';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const MINUTE = 60;
const HOUR = 60 * MINUTE;

test.each([
  [2 * 24 * HOUR + 3 * HOUR, '2d 3h'],
  [4 * HOUR + 5 * MINUTE, '4h 5m'],
  [7 * MINUTE, '7m'],
  [59, '1m'],
])('%s seconds until the next change read %s', (seconds, wait) => {
  const text = changesLeft({ remaining: 0, next_available_at: 1_000 + seconds }, 1_000_000);
  expect(text).toBe(`No changes left — next one available in ${wait}`);
});

test('a name that could not be checked is checked again, as long as the page is open', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const usernameAvailable = vi.fn(async () => null as boolean | null);
  const usernameChangeStatus = async () => ({ remaining: 3, next_available_at: null });
  const client = { usernameAvailable, usernameChangeStatus } as unknown as AuthClient;
  let username!: ReturnType<typeof useUsername>;
  function Field({ open }: { open: boolean }) {
    username = useUsername(client, 'token', 'ada', open);
    return null;
  }
  const root = createRoot(document.createElement('div'));
  const show = (open: boolean) => act(async () => root.render(<Field open={open} />));
  const wait = () => act(() => vi.advanceTimersByTimeAsync(10_000));
  await show(true);
  await act(async () => username.type('ada.l'));
  await wait();
  await show(false);
  usernameAvailable.mockClear();
  await wait();
  expect(usernameAvailable).not.toHaveBeenCalled();
  await show(true);
  await wait();
  usernameAvailable.mockResolvedValue(true);
  await wait();
  expect([username.hint, username.isFree]).toEqual(['Available', true]);
});
