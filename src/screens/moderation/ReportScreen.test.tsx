// @vitest-environment happy-dom
import { act, useState, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { leadElsewhere } from '#/lib/overlayCount';
import { isOpenOnPost } from '#/lib/posts/openOnPost';
import { notifyPostDeleted, useOnPostDeleted } from '#/lib/posts/postEvents';
import { closeReport, openReport } from './report/openReport';
import { ReportScreen } from './ReportScreen';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
vi.mock('#/components/page/BackButton', () => ({ BackButton: () => null }));
vi.mock('#/components/overlay/AppModal', () => ({
  AppModal: ({ children }: { children: ReactNode }) => children,
}));
vi.mock('./report/ThanksBurst', () => ({ ThanksBurst: () => null }));
vi.mock('./shots/ShotPicker', () => ({
  ShotPicker: ({ picker }: { picker: { add: () => unknown } }) => <hr onClick={picker.add} />,
}));
vi.mock('#/lib/pictures/pickImage', () => ({ pickScreenshots: async () => [{ uri: 'blob:chat' }] }));
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0, bottom: 0 }) }));

test('the words about a person stay while that person’s profile changes, and go to nobody else', async () => {
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  await act(async () => root.render(<ReportScreen token="token" />));
  const show = (person: { user_id: string; username: string; followers: number }) =>
    act(async () => openReport({ person, displayName: person.username }));
  const details = () => page.querySelector('textarea')!;

  await show({ user_id: 'u2', username: 'bo', followers: 1 });
  await act(async () => {
    Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value')!.set!.call(details(), 'Rude');
    details().dispatchEvent(new Event('input', { bubbles: true }));
  });
  await show({ user_id: 'u2', username: 'bodil', followers: 2 });
  expect(details().value).toBe('Rude');
  await show({ user_id: 'u3', username: 'bo', followers: 1 });
  expect(details().value).toBe('');
});

test('the report of a post that is withheld or deleted meanwhile stays until it is closed', async () => {
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  function Card() {
    const [isThere, setThere] = useState(true);
    useOnPostDeleted(() => setThere(false));
    return isThere && <article onClick={() => openReport({ postId: 'p1' })} />;
  }
  const app = (
    <>
      <Card />
      <ReportScreen token="token" />
    </>
  );
  await act(async () => root.render(app));
  const isOpen = () => [page.querySelector('textarea') !== null, isOpenOnPost()];
  await act(async () => page.querySelector('article')!.click());
  await act(async () => notifyPostDeleted('p1'));
  expect(page.querySelector('article')).toBeNull();
  expect(isOpen()).toEqual([true, true]);
  await act(async () => closeReport());
  expect(isOpen()).toEqual([false, false]);
});

test('a report that a banner led away from is there again with its reason and screenshots', async () => {
  const page = document.createElement('div');
  let root = createRoot(page);
  const open = async () => {
    await act(async () => root.render(<ReportScreen token="token" />));
    await act(async () => openReport({ messageId: 'm1' }));
  };
  await open();
  await act(async () => page.querySelector<HTMLElement>('[role="radio"]')!.click());
  await act(async () => page.querySelector('hr')!.click());
  await act(async () => leadElsewhere());
  act(() => root.unmount());
  root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  await open();
  expect(page.querySelector('[aria-checked="true"]')).not.toBeNull();
  expect(page.textContent).toContain('Screenshots (1/5)');
});
