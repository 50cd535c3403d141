/*
 * Checks the order, membership and ownership of playlists through the social client against a real
 * server. Anna owns the playlists and Bodil writes the posts in them, so one test can hide or
 * delete posts from outside the playlist. Both accounts are made once and shared, so what one test
 * leaves behind is there for the next.
 */
import { beforeAll, expect, test } from 'vitest';
import type { SessionReply } from '#/contract/auth';
import { social } from '#/social';
import { withServer } from './server';

const server = withServer();
let anna: SessionReply;
let bodil: SessionReply;

beforeAll(async () => {
  [anna, bodil] = [await server.newAccount('Anna'), await server.newAccount('Bodil')];
});

const write = async (caption: string) => (await social.createPost(bodil.token, { caption })).id;
const contents = async (playlist: string) =>
  (await social.playlistPosts(anna.token, playlist)).posts.map((post) => post.id);

test('posts stand pinned first, then the newest added, and each only once', async () => {
  const [first, second, third] = [await write('1'), await write('2'), await write('3')];
  // Taking the id out lets the next check name every other field exactly. The blanks around the
  // name must be gone, and the post given here is already in the playlist.
  const { id, ...made } = await social.createPlaylist(anna.token, ' Evening ', first);
  expect(made).toEqual({ name: 'Evening', cover_media_id: null });
  // Adding the second post again neither doubles nor moves it: a move would give second, third,
  // first.
  for (const post of [second, third, second]) await social.addToPlaylist(anna.token, id, post);
  expect(await contents(id)).toEqual([third, second, first]);
  await social.pinPlaylistItem(anna.token, id, first);
  expect(await contents(id)).toEqual([first, third, second]);
  expect((await social.playlistPosts(anna.token, id)).posts[0]?.pinned_in_playlist).toBe(true);

  expect(await social.playlistsContaining(anna.token, second)).toEqual({ ids: [id] });
  await social.removeFromPlaylist(anna.token, id, second);
  expect(await social.playlistsContaining(anna.token, second)).toEqual({ ids: [] });
  // Of three posts one was removed and one is now deleted, which leaves a count of 1.
  await social.deletePost(bodil.token, third);
  expect((await social.myPlaylists(anna.token)).playlists).toMatchObject([{ id, count: 1, pinned: false }]);

  // Anna doesn't follow Bodil, so the one post left disappears from both the contents and the
  // count.
  await social.setPrivacy(bodil.token, true);
  expect(await contents(id)).toEqual([]);
  expect((await social.myPlaylists(anna.token)).playlists).toMatchObject([{ id, count: 0 }]);
  await social.setPrivacy(bodil.token, false);
});

test('playlists stand pinned first, then the newest, and belong to one person', async () => {
  const older = await social.createPlaylist(anna.token, 'Older');
  const newer = await social.createPlaylist(anna.token, 'Newer');
  // Two names are enough, and they keep the playlist of the test above out of the comparison.
  const names = async () =>
    (await social.myPlaylists(anna.token)).playlists.map(({ name }) => name).slice(0, 2);
  expect(await names()).toEqual(['Newer', 'Older']);
  await social.pinPlaylist(anna.token, older.id);
  await social.renamePlaylist(anna.token, older.id, 'Pinned');
  expect(await names()).toEqual(['Pinned', 'Newer']);

  await expect(social.playlistPosts(bodil.token, newer.id)).rejects.toThrow(/any more/);
  await expect(social.renamePlaylist(bodil.token, newer.id, 'Taken')).rejects.toThrow(/any more/);
  // Unlike reading and renaming, deleting somebody else's playlist raises no error here, so the
  // proof is that the name is still listed.
  await social.deletePlaylist(bodil.token, newer.id);
  expect(await names()).toContain('Newer');
  await social.deletePlaylist(anna.token, newer.id);
  expect(await names()).not.toContain('Newer');
});
