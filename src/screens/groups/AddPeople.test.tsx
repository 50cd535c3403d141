// @vitest-environment happy-dom
import { act, useState, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { UserSummary } from '#/contract/user';
import { AddPeople } from './AddPeople';
import type { Picked } from './PeoplePicker';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('react-native-safe-area-context', () => ({}));
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
vi.mock('#/components/person/PersonTile', () => ({ PersonTile: () => null }));
vi.mock('#/components/overlay/AppModal', () => ({
  AppModal: ({ visible, children }: { visible: boolean; children: ReactNode }) => visible && children,
}));
vi.mock('./ModalHeader', () => ({ ModalHeader: ({ right }: { right: ReactNode }) => right }));
const picker = vi.hoisted(() => ({ selected: {} as Picked, onToggle: (_: UserSummary) => {} }));
vi.mock('./PeoplePicker', async (load) => ({
  ...(await load<object>()),
  PeoplePicker: (props: typeof picker) => void Object.assign(picker, props),
}));

test('people who couldn’t be added, as one of them doesn’t allow it, are still picked at the next opening', async () => {
  let open = () => {};
  let answer = (_: boolean) => {};
  function Info() {
    const [isOpen, setOpen] = useState(true);
    open = () => setOpen(true);
    return (
      <AddPeople
        open={isOpen}
        onClose={() => setOpen(false)}
        token="token"
        me={{ user_id: 'me', username: 'me' }}
        groupId="g1"
        memberIds={[]}
        onAdd={() => new Promise((resolve) => (answer = resolve))}
      />
    );
  }
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  await act(async () => root.render(<Info />));
  for (const user_id of ['u1', 'u2']) await act(async () => picker.onToggle({ user_id } as UserSummary));
  for (const [isAdded, left] of [
    [false, ['u1', 'u2']],
    [true, []],
  ] as const) {
    await act(async () => page.querySelector('button')!.click());
    await act(async () => answer(isAdded));
    await act(async () => open());
    expect(Object.keys(picker.selected)).toEqual(left);
  }
});
