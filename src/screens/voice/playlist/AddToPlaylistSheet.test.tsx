// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { AddToPlaylistSheet } from './AddToPlaylistSheet';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
const server = vi.hoisted(() => ({
  holds: false,
  myPlaylists: vi.fn(async () => ({ playlists: [{ id: 'p', name: 'Nights', count: 0 }] })),
  playlistsContaining: vi.fn(async () => ({ ids: server.holds ? ['p'] : [] })),
  addToPlaylist: async () => void (server.holds = true),
}));
vi.mock('#/social', () => ({ social: server }));
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
vi.mock('#/components/sheets/Sheet', () => ({
  Sheet: ({ open, children }: { open: boolean; children: ReactNode }) => open && children,
}));

test('a post that was added while the playlists still came keeps its tick', async () => {
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  const draw = (open: boolean) =>
    act(async () =>
      root.render(<AddToPlaylistSheet open={open} onClose={() => undefined} token="token" postId="post" />),
    );
  await draw(true);
  await draw(false);

  let answer = () => {};
  server.myPlaylists.mockImplementationOnce(async () => {
    await new Promise<void>((go) => (answer = go));
    return { playlists: [{ id: 'p', name: 'Nights', count: 0 }] };
  });
  await draw(true);
  const row = page.querySelector<HTMLElement>('[role=checkbox]')!;
  await act(async () => row.click());
  await act(async () => answer());
  expect(row.getAttribute('aria-checked')).toBe('true');
});
