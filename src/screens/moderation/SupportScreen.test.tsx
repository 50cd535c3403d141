// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { emitServerBack } from '#/lib/serverBack';
import { social } from '#/social';
import { SupportScreen } from './SupportScreen';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
vi.mock('#/components/form', () => ({ Rise: ({ children }: { children: ReactNode }) => children }));
vi.mock('#/components/page/Panel', () => ({ Panel: ({ children }: { children: ReactNode }) => children }));
vi.mock('./shots/ShotPicker', () => ({ ShotPicker: () => null }));
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0, bottom: 0 }) }));

test("the team's answer comes by itself once the connection is back", async () => {
  const ticket = { id: 'one', text: 'No sound', shots: [], reply: 'Try again', created_at: 1, replied_at: 2 };
  vi.spyOn(social, 'supportMine')
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue({ tickets: [{ ...ticket, status: 'sent' }] });
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  await act(async () => root.render(<SupportScreen open token="token" onBack={() => {}} />));
  expect(page.textContent).not.toContain('Try again');
  await act(async () => emitServerBack());
  expect(page.textContent).toContain('Try again');
});
