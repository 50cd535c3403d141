import sharp from 'sharp';
import { expect, test } from 'vitest';
import { uploadMedia } from '#/media';
import { social } from '#/social';
import { friends, type Phone } from './phone';
import { withServer } from './server';
import './xhr';

const server = withServer();

async function picture({ token }: Phone): Promise<string> {
  const bytes = await sharp({ create: { width: 8, height: 8, channels: 3, background: 'teal' } })
    .png()
    .toBuffer();
  const uri = URL.createObjectURL(new Blob([new Uint8Array(bytes)]));
  return (await uploadMedia(token, { uri, type: 'image', mimeType: 'image/png' })).media_id;
}

/** What a phone writes a second time when the reply of the first was lost, and how it finds what there is. */
type Writing = [
  string,
  (ann: Phone, ben: Phone) => Promise<{ write: () => Promise<unknown>; listed: () => Promise<object[]> }>,
];

const MESSAGES: Writing[] = [
  [
    'a direct message',
    async (ann, ben) => ({
      write: () => social.dmSend(ann.token, { username: ben.name, text: 'hi', client_id: 'c1' }),
      listed: async () => (await social.dmOpen(ann.token, { username: ben.name })).messages,
    }),
  ],
  [
    'a message to a group',
    async (ann, ben) => {
      const { group_id } = (await social.groupCreate(ann.token, 'Choir', [ben.id])).group;
      const isText = ({ kind }: { kind: string }) => kind === 'text';
      return {
        write: () => social.groupSend(ann.token, group_id, 'hi', { client_id: 'c1' }),
        listed: async () => (await social.groupOpen(ann.token, group_id)).messages.filter(isText),
      };
    },
  ],
  [
    'a new group',
    async (ann, ben) => {
      let id = '';
      return {
        async write() {
          const { group } = await social.groupCreate(ann.token, 'Choir', [ben.id], 'c1');
          id = group.group_id;
          return { id };
        },
        // With its first line.
        listed: async () => (await social.groupOpen(ann.token, id)).messages,
      };
    },
  ],
];

const PUBLISHED: Writing[] = [
  [
    'a comment',
    async (ann, ben) => {
      const { id } = await social.createPost(ben.token, { caption: 'Say something' });
      return {
        write: () => social.postComment(ann.token, id, 'hi', null, { client_id: 'c1' }),
        listed: async () => (await social.postComments(ann.token, id)).comments,
      };
    },
  ],
  [
    'a comment on a Moment',
    async (ann, ben) => {
      const moment = { media_kind: 'image', media_ref: await picture(ben) } as const;
      const { id } = await social.createVisualPost(ben.token, moment);
      return {
        write: () => social.visualComment(ann.token, id, 'hi', null, { client_id: 'c1' }),
        listed: async () => (await social.visualComments(ann.token, id)).comments,
      };
    },
  ],
  [
    'a comment on a story',
    async (ann, ben) => {
      await social.createStory(ben.token, { media_id: await picture(ben), kind: 'image' });
      const id = (await social.storyOfUser(ann.token, { username: ben.name })).group?.items[0]?.id ?? '';
      return {
        write: () => social.storyComment(ann.token, id, 'hi', null, { client_id: 'c1' }),
        listed: async () => (await social.storyComments(ann.token, id)).comments,
      };
    },
  ],
  [
    'a story',
    async (ann) => {
      const media_id = await picture(ann);
      return {
        write: () => social.createStory(ann.token, { media_id, kind: 'image', client_id: 'c1' }),
        listed: async () => (await social.storyOfUser(ann.token, { username: ann.name })).group?.items ?? [],
      };
    },
  ],
  [
    'a voice post',
    async (ann) => ({
      write: () => social.createPost(ann.token, { caption: 'hi', client_id: 'c1' }),
      listed: async () => (await social.userPosts(ann.token, { username: ann.name })).posts,
    }),
  ],
  [
    'a Moment',
    async (ann) => ({
      // A retry may have uploaded its photo anew.
      write: async () =>
        social.createVisualPost(ann.token, {
          media_kind: 'image',
          media_ref: await picture(ann),
          client_id: 'c1',
        }),
      listed: async () => (await social.visualUser(ann.token, { username: ann.name })).posts,
    }),
  ],
];

test.each([...MESSAGES, ...PUBLISHED])(
  '%s that is sent again is there once, and is news once',
  async (_, prepare) => {
    const [ann, ben] = await friends(server, 'Ann', 'Ben');
    const { write, listed } = await prepare(ann, ben);
    const first = await write();
    await ben.heard();
    expect(idOf(await write())).toEqual(idOf(first));
    // The new counts of a post are gathered for a second.
    expect((await ben.heard()).filter(({ type }) => type !== 'post_stats')).toEqual([]);
    expect(await listed()).toMatchObject([{ client_id: 'c1' }]);
  },
);

test.each(PUBLISHED)(
  '%s that is taken back is gone, also when its request comes late',
  async (_, prepare) => {
    const [ann, ben] = await friends(server, 'Ann', 'Ben');
    const { write, listed } = await prepare(ann, ben);
    await write();
    // Somebody else's phone may have drawn the same id.
    await social.takeBack(ben.token, 'c1');
    expect(await listed()).toHaveLength(1);
    expect(await social.postSent(ben.token, 'c1')).toEqual({ sent: null });
    const { sent } = await social.postSent(ann.token, 'c1');
    expect(sent && server.app.content.of(sent.kind)?.find(sent.id)).toMatchObject({ author_id: ann.id });
    await social.takeBack(ann.token, 'c1');
    expect(await listed()).toEqual([]);
    expect(await social.postSent(ann.token, 'c1')).toEqual({ sent: null });
    await expect(write()).rejects.toThrow('You took that back');
    expect(await listed()).toEqual([]);
  },
);

test.each(MESSAGES.slice(0, 2))('%s is taken back by its id alone, as a log-out does', async (_, prepare) => {
  const [ann, ben] = await friends(server, 'Ann', 'Ben');
  const { write, listed } = await prepare(ann, ben);
  await write();
  await ben.heard();
  expect(JSON.stringify(await listed())).toContain('"hi"');
  await social.takeBack(ann.token, 'c1');
  expect(JSON.stringify(await listed())).not.toContain('"hi"');
  expect(await ben.heard()).not.toEqual([]);
  await social.takeBack(ann.token, 'c2');
  await expect(
    social.dmSend(ann.token, { username: ben.name, text: 'Late', client_id: 'c2' }),
  ).rejects.toThrow('You took that back');
});

test('a playlist or a feed that is made again is there once', async () => {
  const [ann, ben] = await friends(server, 'Ann', 'Ben');
  const post = await social.createPost(ben.token, { caption: 'Rain' });
  const genre = (await social.feedGenres(ann.token)).genres[0]!.id;
  const { id } = await social.createPlaylist(ann.token, 'Tee', null, 'c1');
  await social.renamePlaylist(ann.token, id, 'Coffee');
  expect(await social.createPlaylist(ann.token, 'Tee', null, 'c1')).toMatchObject({ id, name: 'Coffee' });
  await social.deletePlaylist(ann.token, id);
  // A copy that was late mustn't bring it back.
  await expect(social.createPlaylist(ann.token, 'Tee', null, 'c1')).rejects.toThrow('You took that back');
  const makings = [
    () => social.createPlaylist(ann.token, 'Tea'),
    () => social.createPlaylist(ann.token, 'Tea', post.id),
    () => social.createFeed(ann.token, 'Tea', [genre]),
  ];
  for (const make of makings) expect((await make()).id).toBe((await make()).id);
  expect((await social.myPlaylists(ann.token)).playlists.map(({ count }) => count).sort()).toEqual([0, 1]);
  expect((await social.myFeeds(ann.token)).feeds).toHaveLength(1);
});

function idOf(reply: unknown): string | undefined {
  const { id, message } = reply as { id?: string; message?: { id: string } };
  return id ?? message?.id;
}

test('a voice that is shared again keeps its post, with its words brought up to date', async () => {
  const [ann, ben] = await friends(server, 'Ann', 'Ben');
  const { id } = await social.createPost(ann.token, { caption: 'First', client_id: 'take' });
  const again = await social.createPost(ann.token, { caption: 'Better', topic: 'chai', client_id: 'take' });
  expect(again).toMatchObject({ id, caption: 'Better', topic: 'chai', client_id: 'take' });
  const { posts } = await social.userPosts(ben.token, { username: ann.name });
  expect(posts).toMatchObject([{ caption: 'Better' }]);
  expect(posts[0]).not.toHaveProperty('client_id');
  // Somebody else's phone may have drawn the same id.
  expect((await social.createPost(ben.token, { caption: 'Mine', client_id: 'take' })).id).not.toBe(id);
});
