// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { areDraftsLeft, isBusy } from '#/lib/unsavedWork';
import { social } from '#/social';
import { useSupportInbox, type SupportInbox } from './useSupportInbox';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('a half-written answer outlasts the console and a change of accounts, and nothing loads the app anew meanwhile', async () => {
  let inbox!: SupportInbox;
  const ignore = () => undefined;
  function Console({ open = true }) {
    inbox = useSupportInbox(open, 'token', ignore, ignore, ignore);
    return null;
  }
  const isKept = () => isBusy() || areDraftsLeft();
  let root = createRoot(document.createElement('div'));
  act(() => root.render(<Console />));
  expect(isKept()).toBe(false);
  act(() => inbox.draft('one', 'We look'));
  expect(isKept()).toBe(true);
  act(() => root.render(<Console open={false} />));
  expect([isKept(), inbox.drafts]).toEqual([true, { one: 'We look' }]);
  act(() => root.unmount());

  root = createRoot(document.createElement('div'));
  act(() => root.render(<Console />));
  expect(inbox.drafts).toEqual({ one: 'We look' });
  act(() => inbox.draft('one', ''));
  expect(isKept()).toBe(false);

  // A colleague has answered that message.
  vi.spyOn(social, 'adminSupport').mockResolvedValue({ tickets: [] });
  act(() => inbox.draft('one', 'We look'));
  await act(async () => inbox.load());
  expect(isKept()).toBe(false);
  act(() => root.unmount());
});
