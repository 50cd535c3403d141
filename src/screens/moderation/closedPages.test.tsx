// @vitest-environment happy-dom
import { act, useEffect, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { closeAdminActions, openAdminActions, setAdminSession } from '#/lib/adminSession';
import { NoAnswer } from '#/lib/insist';
import { social } from '#/social';
import { AdminActionsHost } from './AdminActionsHost';
import { closeReport, openReport } from './report/openReport';
import { ReportScreen } from './ReportScreen';
import { SupportScreen } from './SupportScreen';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
vi.mock('#/components/page/BackButton', () => ({ BackButton: () => null }));
vi.mock('#/components/form', () => ({ Rise: ({ children }: { children: ReactNode }) => children }));
vi.mock('#/components/overlay/AppModal', () => ({
  AppModal: ({ visible, children }: { visible: boolean; children: ReactNode }) => visible && children,
}));
vi.mock('#/components/page/Panel', () => ({
  Panel: ({ open, children }: { open: boolean; children: ReactNode }) => open && children,
}));
vi.mock('./shots/ShotPicker', () => ({ ShotPicker: () => null }));
vi.mock('./actions/ContentBrowser', () => ({ ContentBrowser: () => null }));
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0, bottom: 0 }) }));

const person = { user_id: 'u2', username: 'bo' };
function Restriction({ open }: { open: boolean }) {
  useEffect(() => {
    setAdminSession('token', true);
    if (open) openAdminActions({ ...person, kind: 'user', mode: 'restrict' });
    else closeAdminActions();
  }, [open]);
  return <AdminActionsHost />;
}
function UserReport({ open }: { open: boolean }) {
  useEffect(() => (open ? openReport({ person }) : closeReport()), [open]);
  return <ReportScreen token="token" />;
}
const pages = {
  reportUser: (open: boolean) => <UserReport open={open} />,
  supportCreate: (open: boolean) => <SupportScreen open={open} token="token" onBack={() => {}} />,
  adminRestrict: (open: boolean) => <Restriction open={open} />,
};

test.each(['reportUser', 'supportCreate', 'adminRestrict'] as const)(
  'words that could not be sent (%s) after their author closed the page are there at its next opening',
  async (call) => {
    vi.spyOn(social, 'supportMine').mockResolvedValue({ tickets: [] });
    vi.spyOn(social, 'adminUser').mockRejectedValue(new NoAnswer('offline'));
    let answer = { fail: () => {}, arrive: () => {} };
    vi.spyOn(social, call).mockImplementation(
      () =>
        new Promise<never>((resolve, reject) => {
          answer = { fail: () => reject(new NoAnswer('offline')), arrive: () => resolve({} as never) };
        }),
    );
    const page = document.createElement('div');
    const root = createRoot(page);
    onTestFinished(() => act(() => root.unmount()));
    const show = (open: boolean) => act(async () => root.render(pages[call](open)));
    const field = () => page.querySelector('textarea')!;
    const press = (name: RegExp) =>
      act(async () => {
        const buttons = [...page.querySelectorAll<HTMLElement>('[role]')];
        buttons.find((each) => name.test(each.getAttribute('aria-label') ?? each.textContent))!.click();
      });

    const send = async () => {
      if (call === 'reportUser') await press(/^Child safety/);
      await press(/^(Send|Submit report|Restrict now)$/);
    };

    await show(true);
    await act(async () => {
      Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value')!.set!.call(field(), 'Help me');
      field().dispatchEvent(new Event('input', { bubbles: true }));
    });
    await send();
    await show(false);
    await act(async () => answer.fail());
    await show(true);
    expect(field().value).toBe('Help me');
    // Opened again before the answer, it doesn't go on showing what has arrived.
    await send();
    await show(false);
    await show(true);
    await act(async () => answer.arrive());
    expect(field().value).toBe('');
  },
);
