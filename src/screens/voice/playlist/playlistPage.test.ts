import { beforeEach, expect, test, vi } from 'vitest';
import type { Playlist } from '#/contract/playlists';
import type { VoicePostRecord } from '#/contract/voice';
import { createPlaylistPage } from './playlistPage';

const server = vi.hoisted(() => ({
  refuses: false,
  posts: [] as object[],
  toasts: [] as string[],
  /** The pins that were sent, for the test to answer. */
  pins: [] as { on: boolean; answer: () => void }[],
  slow: false,
  covers: [] as (string | null)[],
}));
vi.mock('#/lib/toastBus', () => ({ showToast: (text: string) => server.toasts.push(text) }));
vi.mock('#/media', () => ({
  uploadMedia: async (_token: string, { uri }: { uri: string }) => {
    if (uri === 'large') await new Promise((resolve) => setTimeout(resolve, 50));
    return { media_id: uri };
  },
}));
vi.mock('#/social', () => {
  const answer = async () => {
    if (server.refuses) throw new Error('No connection');
    return {};
  };
  const pin = async (on: boolean) => {
    if (server.slow) await new Promise<void>((resolve) => server.pins.push({ on, answer: resolve }));
    return answer();
  };
  return {
    social: {
      playlistPosts: async () => ({ posts: server.posts }),
      pinPlaylistItem: (_token: string, _playlist: string, _post: string, on: boolean) => pin(on),
      removeFromPlaylist: answer,
      renamePlaylist: answer,
      pinPlaylist: (_token: string, _playlist: string, on: boolean) => pin(on),
      setPlaylistCover: (_token: string, _playlist: string, cover: string | null) => (
        server.covers.push(cover),
        answer()
      ),
    },
  };
});

const record = (id: string, pinned_in_playlist = false): Partial<VoicePostRecord> => ({
  id,
  author: { user_id: 'u', username: 'mara', name: 'Mara' } as VoicePostRecord['author'],
  pinned_in_playlist,
});
const PLAYLIST: Playlist = {
  id: 'p',
  name: 'Nights',
  cover_media_id: null,
  count: 4,
  pinned: false,
  created_at: 0,
};

let page: ReturnType<typeof createPlaylistPage>;
const changed = vi.fn();
const order = () =>
  page.state
    .get()
    .posts?.map(({ id }) => id)
    .join('');

beforeEach(async () => {
  Object.assign(server, {
    refuses: false,
    slow: false,
    pins: [],
    posts: [record('a', true), ...['b', 'c', 'd'].map((id) => record(id))],
  });
  server.toasts.length = 0;
  changed.mockClear();
  page = createPlaylistPage('token', PLAYLIST);
  page.changed.on(changed);
  await page.load();
});

test('a post that is pinned joins the pinned ones; refused, it leads the others', async () => {
  await page.togglePostPin('d');
  expect(order()).toBe('adbc');
  server.refuses = true;
  const pinning = page.togglePostPin('c');
  expect(order()).toBe('adcb');
  await pinning;
  expect(order()).toBe('adcb');
  expect(page.state.get().posts?.filter((post) => post.pinnedInPlaylist)).toHaveLength(2);
  expect(server.toasts.at(-1)).toBe('No connection');
});

test.each([
  ['a post', () => page.togglePostPin('d'), () => order() === 'adbc'],
  ['the playlist', () => page.togglePinned(), () => page.state.get().pinned],
])(
  'quick taps on the pin of %s go out one at a time, and the last one wins',
  async (_name, tap, isPinned) => {
    server.slow = true;
    const first = tap();
    void tap();
    void tap();
    void tap();
    expect(server.pins.map(({ on }) => on)).toEqual([true]);
    server.pins[0]!.answer();
    await vi.waitFor(() => expect(server.pins.map(({ on }) => on)).toEqual([true, false]), 15_000);
    server.refuses = true;
    server.pins[1]!.answer();
    await first;
    expect(isPinned()).toBe(true);
    expect(server.toasts.at(-1)).toBe('No connection');
  },
);

test('a post that could not be taken out comes back to its place, with the reason', async () => {
  server.refuses = true;
  const removing = page.removePost('c');
  expect(order()).toBe('abd');
  await removing;
  expect(order()).toBe('abcd');
  expect(server.toasts).toEqual(['Removed from this playlist', 'No connection']);
  expect(changed).not.toHaveBeenCalled();
  server.refuses = false;
  await page.removePost('c');
  expect(order()).toBe('abd');
  expect(changed).toHaveBeenCalledOnce();
});

test('a playlist that could not be pinned, or keeps its cover, says why', async () => {
  server.refuses = true;
  await page.togglePinned();
  expect(page.state.get().pinned).toBe(false);
  expect(server.toasts).toEqual(['Pinned to the top', 'No connection']);
  await page.removeCover();
  expect(page.state.get()).toMatchObject({ busy: false, error: 'No connection' });
  expect(changed).not.toHaveBeenCalled();
});

test('a name needs more than blanks, and a refused one says why', async () => {
  expect(await page.rename('  ')).toBe(false);
  expect(await page.rename(' Mornings ')).toBe(true);
  expect(page.state.get()).toMatchObject({ name: 'Mornings', busy: false, error: '' });
  server.refuses = true;
  expect(await page.rename('Evenings')).toBe(false);
  expect(page.state.get()).toMatchObject({ name: 'Mornings', busy: false, error: 'No connection' });
});

test('the cover that was chosen last stays, also when an earlier one takes longer to upload', async () => {
  const pick = (uri: string) => page.pickCover({ uri, width: 1, height: 1 });
  await Promise.all([pick('large'), pick('small')]);
  expect([server.covers.at(-1), page.state.get().cover]).toEqual(['small', 'small']);
});
