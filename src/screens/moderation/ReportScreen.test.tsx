// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { leadElsewhere } from '#/lib/overlayCount';
import { isOpenOnPost } from '#/lib/posts/openOnPost';
import { notifyPostDeleted, onPostDeleted } from '#/lib/posts/postEvents';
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
  const show = (person: { user_id: string; username: string; followers: number }) =>
    act(async () =>
      root.render(<ReportScreen open token="token" person={person} displayName={person.username} />),
    );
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

test('a post that is withheld or deleted while it is being reported stays until the report is closed', async () => {
  const root = createRoot(document.createElement('div'));
  const gone: string[] = [];
  const stop = onPostDeleted((id) => gone.push(id));
  const show = (open: boolean) =>
    act(async () => root.render(<ReportScreen open={open} token="token" postId="p1" />));
  await show(true);
  notifyPostDeleted('p1');
  expect([gone, isOpenOnPost()]).toEqual([[], true]);
  await show(false);
  expect([gone, isOpenOnPost()]).toEqual([['p1'], false]);
  stop();
  act(() => root.unmount());
});

test('a report that a banner led away from is there again with its reason and screenshots', async () => {
  const page = document.createElement('div');
  let root = createRoot(page);
  const open = () => act(async () => root.render(<ReportScreen open token="token" messageId="m1" />));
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
