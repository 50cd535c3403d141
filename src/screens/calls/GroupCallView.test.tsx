// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { SessionUser } from '#/contract/auth';
import type { GroupCall } from '#/lib/calls/call';
import type { GroupMedia, GroupView } from '#/lib/calls/groupMedia';
import type { MemberTile } from '#/lib/calls/tiles';
import { createStore } from '#/lib/store';
import { GroupCallView } from './GroupCallView';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0, bottom: 0 }) }));
vi.mock('#/components/person/Avatar', () => ({ Avatar: () => null }));
vi.mock('#/lib/calls/media', () => ({ hasWebRTC: true }));
vi.mock('./CallControl', () => ({ CallControl: 'b', CallControls: () => null, RED: '' }));
vi.mock('./CallTiles', () => ({
  CallTiles: ({ onManage }: { onManage: (id: string) => void }) => <b onClick={() => onManage('u2')} />,
}));
vi.mock('./MemberSheet', () => ({
  MemberSheet: ({ member }: { member?: MemberTile }) => <i>{member?.name}</i>,
}));

test('what an admin opened about somebody who then left stays closed when they come back', async () => {
  const ben = { user_id: 'u2', name: 'Ben' };
  const view = createStore({ tiles: [ben] } as unknown as GroupView);
  const media = { view, seconds: createStore(0) } as unknown as GroupMedia;
  const call: GroupCall = {
    group_id: 'g',
    name: '',
    video: false,
    phase: 'active',
    peers: [],
    is_admin: true,
  };
  const props = { call, media, me: {} as SessionUser, onEnd: vi.fn(), onAccept: vi.fn() };
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  await act(async () => root.render(<GroupCallView {...props} />));
  const opened = () => page.querySelector('i')!.textContent;

  await act(async () => page.querySelector('b')!.click());
  expect(opened()).toBe('Ben');
  for (const tiles of [[], [ben]]) await act(async () => view.set((held) => ({ ...held, tiles })));
  expect(opened()).toBe('');
});
