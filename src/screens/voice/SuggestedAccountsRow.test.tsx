// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { askedNow } from '#/lib/asked';
import { blockHolds } from '#/lib/profiles/block';
import { SuggestedAccountsRow } from './SuggestedAccountsRow';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
const server = vi.hoisted(() => ({ suggestedAccounts: vi.fn() }));
vi.mock('#/social', () => ({ social: server }));
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
vi.mock('#/components/person/Avatar', () => ({ Avatar: () => null }));

test('somebody who was blocked while the suggestions came isn’t among them', async () => {
  const [ben, cleo] = ['Ben', 'Cleo'].map((name) => ({ user_id: name, username: name, name }));
  let answer = (_: object) => {};
  server.suggestedAccounts
    .mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
    .mockResolvedValue({ accounts: [cleo] });
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  await act(async () =>
    root.render(<SuggestedAccountsRow token="token" refreshKey={0} onOpenUser={() => undefined} />),
  );
  await act(async () => blockHolds('Ben', askedNow()));
  await act(async () => answer({ accounts: [ben, cleo] }));
  expect(page.textContent).toContain('Cleo');
  expect(page.textContent).not.toContain('Ben');
});
