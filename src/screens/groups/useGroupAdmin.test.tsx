// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { GroupState } from '#/contract/groups';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { uploadMedia } from '#/media';
import { social } from '#/social';
import { useGroupAdmin } from './useGroupAdmin';

vi.mock('#/media', () => ({ uploadMedia: vi.fn(), mediaUrl: () => null }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

type Admin = ReturnType<typeof useGroupAdmin>;

test.each([
  [
    'another one',
    (admin: Admin) => admin.setPicture({ uri: 'right' } as PickedAsset),
    { avatar_ref: 'right' },
  ],
  ['none', (admin: Admin) => admin.removePicture(), { remove_avatar: true }],
])('a picture that was picked by mistake never takes the place of %s', async (_, choose, last) => {
  const uploads = new Map<string, () => void>();
  vi.mocked(uploadMedia).mockImplementation(
    (_token, { uri }) =>
      new Promise((done) => uploads.set(uri, () => done({ media_id: uri, kind: 'image' } as never))),
  );
  const update = vi.spyOn(social, 'groupUpdate').mockResolvedValue({} as GroupState);
  update.mockClear();
  const page = {} as { admin: Admin };
  function Page({ tell }: { tell: (admin: Admin) => void }) {
    tell(
      useGroupAdmin(
        'token',
        'g1',
        () => {},
        () => {},
      ),
    );
    return null;
  }
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Page tell={(admin) => (page.admin = admin)} />));
  await act(async () => void page.admin.setPicture({ uri: 'wrong' } as PickedAsset));
  await act(async () => void choose(page.admin));
  // The larger photo takes longer.
  await act(async () => uploads.get('right')?.());
  await act(async () => uploads.get('wrong')?.());
  expect(update.mock.calls.map(([, , changes]) => changes)).toEqual([last]);
  expect([page.admin.photo, page.admin.busy, page.admin.error]).toEqual([null, false, '']);
  await act(async () => root.unmount());
});
