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
const modal = vi.hoisted(() => ({ isSliding: false }));
vi.mock('#/components/overlay/AppModal', () => ({
  AppModal: ({ visible, children }: { visible: boolean; children: ReactNode }) =>
    (visible || modal.isSliding) && children,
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
  const pick = (user_id: string) => act(async () => picker.onToggle({ user_id } as UserSummary));
  async function add(isAdded: boolean) {
    // Most answers come before the page has slid away.
    modal.isSliding = true;
    await act(async () => page.querySelector('button')!.click());
    await act(async () => answer(isAdded));
    modal.isSliding = false;
    await act(async () => root.render(<Info />));
    await act(async () => open());
    return Object.keys(picker.selected);
  }
  await pick('u1');
  await pick('u2');
  expect(await add(false)).toEqual(['u1', 'u2']);
  expect(await add(true)).toEqual([]);
  // Nobody has to take them out again to add somebody else.
  await pick('u1');
  expect(await add(false)).toEqual([]);
});
