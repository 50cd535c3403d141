// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { NoAnswer } from '#/lib/insist';
import { leadElsewhere } from '#/lib/overlayCount';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import type { Session } from '#/sessionStore';
import { social } from '#/social';
import { GroupCreateModal } from './GroupCreateModal';
import { setGroupPicture } from './setGroupPicture';

const page = vi.hoisted(() => ({
  name: '',
  write: (_: string) => {},
  toggle: (_: object) => {},
  pickPhoto: (_: PickedAsset) => {},
  create: () => {},
}));
vi.mock('#/components/page/Panel', () => ({
  Panel: ({ headerRight, children }: { headerRight: ReactNode; children: ReactNode }) => (
    <>
      {headerRight}
      {children}
    </>
  ),
}));
vi.mock('#/components/Touchable', () => ({
  Touchable: ({ onPress }: { onPress: () => void }) => void (page.create = onPress),
}));
vi.mock('#/components/media/PhotoSourceSheet', () => ({
  PhotoSourceSheet: ({ onPicked }: { onPicked: typeof page.pickPhoto }) => void (page.pickPhoto = onPicked),
}));
vi.mock('./GroupPicture', () => ({ GroupPicture: () => null }));
vi.mock('./GroupNameField', () => ({
  GroupNameField: ({ value, onChange }: { value: string; onChange: typeof page.write }) =>
    void Object.assign(page, { name: value, write: onChange }),
}));
vi.mock('./PeoplePicker', () => ({
  toggled: (picked: object, person: { user_id: string }) => ({ ...picked, [person.user_id]: person }),
  PeoplePicker: ({ header, onToggle }: { header: ReactNode; onToggle: typeof page.toggle }) => {
    page.toggle = onToggle;
    return header;
  },
}));
vi.mock('./setGroupPicture', () => ({ setGroupPicture: vi.fn() }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const session = { token: 'token', user: { user_id: 'u1', username: 'ada' } } as Session;

test.each([
  ['that could not be made after its author had closed the page', ['close', 'fail', 'open'], 'Hikers'],
  ['that was made after its author had opened the page again', ['close', 'open', 'make'], ''],
  ['whose author was led away while its photo went up', ['make', 'lead', 'close', 'upload', 'open'], ''],
  ['whose name was changed while it was being made', ['rename', 'close', 'make', 'open'], ''],
  [
    'that was begun while the one before was being made, after a banner led away',
    ['close', 'open', 'rename', 'make', 'lead', 'close', 'open'],
    'Hikers and friends',
  ],
] as const)('what the page offers of a group %s', async (_, steps, name) => {
  const calls = { make: (_: unknown) => {}, fail: (_: unknown) => {}, upload: (_: unknown) => {} };
  vi.spyOn(social, 'groupCreate').mockReturnValue(
    new Promise((make, fail) => Object.assign(calls, { make, fail })),
  );
  vi.mocked(setGroupPicture).mockReturnValue(new Promise((upload) => Object.assign(calls, { upload })));
  const root = createRoot(document.createElement('div'));
  const nothing = () => {};
  const show = (open: boolean) =>
    root.render(
      <GroupCreateModal open={open} onClose={nothing} token="token" session={session} onCreated={nothing} />,
    );
  const does = {
    open: () => show(true),
    close: () => show(false),
    rename: () => page.write('Hikers and friends'),
    lead: () => leadElsewhere(),
    make: () => calls.make({ group: { group_id: 'g1' } }),
    fail: () => calls.fail(new NoAnswer('offline')),
    upload: () => calls.upload({}),
  };
  await act(async () => show(true));
  await act(async () => page.write('Hikers'));
  await act(async () => page.toggle({ user_id: 'u2' }));
  await act(async () => page.pickPhoto({ uri: 'blob:1' } as PickedAsset));
  await act(async () => page.create());
  for (const step of steps) await act(async () => does[step]());
  expect(page.name).toBe(name);
  await act(async () => show(false));
  await act(async () => root.unmount());
});
