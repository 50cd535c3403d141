import sharp from 'sharp';
import { expect, onTestFinished, test } from 'vitest';
import type { SessionReply } from '#/contract/auth';
import type { StoryOverlay } from '#/contract/overlays';
import type { Highlight } from '#/contract/stories';
import { uploadMedia } from '#/media';
import { social } from '#/social';
import { deleteAccount } from '../../server/people/standing';
import { withServer } from './server';
import './xhr';

const server = withServer();

async function picture({ token }: SessionReply): Promise<string> {
  const bytes = await sharp({ create: { width: 9, height: 16, channels: 3, background: '#a42' } })
    .png()
    .toBuffer();
  return (await uploadMedia(token, { uri: URL.createObjectURL(new Blob([new Uint8Array(bytes)])) })).media_id;
}

async function tell(by: SessionReply, overlays: StoryOverlay[] | null = null) {
  const media_id = await picture(by);
  await social.createStory(by.token, { media_id, kind: 'image', overlays });
  return (await social.storyOfUser(by.token, { username: by.user.username })).group!.items.at(-1)!;
}

const eventsOf = ({ user }: SessionReply) =>
  server.app.db.all(
    'SELECT 1 FROM events WHERE account_id = ? AND body LIKE \'%"highlights"%\'',
    user.user_id,
  ).length;
const listOf = async (by: SessionReply, username: string | null = null) =>
  (await social.listHighlights(by.token, username === null ? null : { username })).highlights;

test('a highlight outlives its stories and goes with its last one', async () => {
  const anna = await server.newAccount('Anna');
  const bodil = await server.newAccount('Bodil');
  await social.follow(bodil.token, { username: 'anna' }, true);
  const [one, two] = [await tell(anna), await tell(anna)];
  const summer = { name: 'A summer by the sea', story_id: one.id };
  await social.createHighlight(anna.token, summer);
  // Again, since the answer was lost: by an older app, and with a name corrected since.
  await social.createHighlight(anna.token, summer);
  const trips = { name: 'Tirps', story_id: one.id, client_id: 'c1' };
  const made = await social.createHighlight(anna.token, trips);
  expect(await social.createHighlight(anna.token, { ...trips, name: 'Trips' })).toEqual(made);
  await social.deleteHighlight(anna.token, made.highlight_id);
  // A copy that was late mustn't bring it back.
  await expect(social.createHighlight(anna.token, trips)).rejects.toThrow('You took that back');
  const highlight_id = (await listOf(anna))[0]!.id;
  await social.addToHighlight(anna.token, { highlight_id, story_id: two.id });
  await social.addToHighlight(anna.token, { highlight_id, story_id: two.id });
  expect(await listOf(bodil, 'anna')).toEqual([
    { id: highlight_id, name: 'A summer by the', cover_media_id: one.media_id, count: 2 },
  ]);
  expect([eventsOf(anna), eventsOf(bodil)]).toEqual([4, 4]);

  await social.storyLike(bodil.token, two.id, true);
  await social.deleteStory(anna.token, one.id);
  const detail = await social.getHighlight(anna.token, highlight_id);
  expect(detail).toMatchObject({ is_mine: true, owner: { username: 'anna' } });
  expect(detail.items.map(({ story_id, likes }) => [story_id, likes])).toEqual([
    ['', 0],
    [two.id, 1],
  ]);
  expect(server.app.media.byId(one.media_id)).toBeDefined();

  const remove = (index: number) =>
    social.removeHighlightItem(anna.token, { highlight_id, item_id: detail.items[index]!.id });
  expect(await remove(0)).toMatchObject({
    deleted: false,
    cover_media_id: two.media_id,
    items: [{ story_id: two.id }],
  });
  expect(server.app.media.byId(one.media_id)).toBeUndefined();
  expect(await remove(1)).toEqual({ deleted: true });
  expect(await listOf(anna)).toEqual([]);
  expect(server.app.media.byId(two.media_id)).toBeDefined();
});

test('only its owner changes it; a private one is for followers', async () => {
  const carl = await server.newAccount('Carl');
  const dora = await server.newAccount('Dora');
  const story = await tell(carl);
  await social.createHighlight(carl.token, { name: 'Trips', story_id: story.id });
  const highlight_id = (await listOf(carl))[0]!.id;
  await expect(social.createHighlight(dora.token, { name: 'Mine', story_id: story.id })).rejects.toThrow();
  await expect(social.editHighlight(dora.token, { highlight_id, name: 'Hers' })).rejects.toThrow();
  await expect(social.deleteHighlight(dora.token, highlight_id)).rejects.toThrow();

  const cover = await picture(carl);
  await social.editHighlight(carl.token, { highlight_id, cover_media_id: cover });
  await social.editHighlight(carl.token, { highlight_id, name: 'Trips' });
  expect(eventsOf(carl)).toBe(2);
  expect(await listOf(dora, 'carl')).toMatchObject([{ name: 'Trips', cover_media_id: cover }]);

  // A Moment's picture goes with the Moment, not with the cover.
  const shown = await picture(carl);
  await social.createVisualPost(carl.token, { media_kind: 'image', media_ref: shown });
  await social.editHighlight(carl.token, { highlight_id, cover_media_id: shown });
  await social.editHighlight(carl.token, { highlight_id, cover_media_id: await picture(carl) });
  expect(server.app.media.byId(cover)).toBeUndefined();
  expect(server.app.media.byId(shown)).toBeDefined();
  await social.storyHideFrom(carl.token, { username: 'dora' }, true);
  expect(await listOf(dora, 'carl')).toEqual([]);
  await expect(social.getHighlight(dora.token, highlight_id)).rejects.toThrow(/isn't there/);
  await social.storyHideFrom(carl.token, { username: 'dora' }, false);
  await social.setPrivacy(carl.token, true);
  expect(await listOf(dora, 'carl')).toEqual([]);
  await expect(social.getHighlight(dora.token, highlight_id)).rejects.toThrow(/isn't there/);
});

test('the first picture among voices becomes the cover', async () => {
  const fay = await server.newAccount('Fay');
  const uri = URL.createObjectURL(new Blob(['ID3 noise']));
  const { media_id } = await uploadMedia(fay.token, { uri, type: 'audio', mimeType: 'audio/mp4' });
  await social.createStory(fay.token, { media_id, kind: 'audio' });
  const [voice] = (await social.storyOfUser(fay.token, { username: 'fay' })).group!.items;
  await social.createHighlight(fay.token, { name: 'Songs', story_id: voice!.id });
  const [{ id: highlight_id, cover_media_id }] = (await listOf(fay)) as [Highlight];
  expect(cover_media_id).toBeNull();
  const shown = await tell(fay);
  for (const story of [shown, await tell(fay)])
    await social.addToHighlight(fay.token, { highlight_id, story_id: story.id });
  expect(await listOf(fay)).toMatchObject([{ cover_media_id: shown.media_id, count: 3 }]);
});

const PLACED = { type: 'crop', scale: 1, x: 0, y: 0, rotate: 0 } as const;
const CRAYON = { type: 'draw', strokes: [] } satisfies StoryOverlay;
const SCRIBBLE: StoryOverlay = {
  type: 'draw',
  strokes: [{ pts: Array(6_000).fill([0.25, 0.125]), color: '#fff', width: 6, brush: 'pen' }],
};

test.each<[string, StoryOverlay[] | null, { bare: boolean; drawn: boolean }]>([
  ['nothing was done to', null, { bare: true, drawn: false }],
  ['was left as it lay on a page', [{ ...PLACED, aspect: 0.5, ar: 2 }], { bare: true, drawn: true }],
  ['was moved', [{ ...PLACED, x: 0.2 }], { bare: false, drawn: true }],
  ['has something laid over it', [PLACED, CRAYON], { bare: false, drawn: true }],
  ['is drawn over at length', [SCRIBBLE], { bare: false, drawn: false }],
])('the cover shows no more than a story that %s', async (_, overlays, { bare, drawn }) => {
  const hal = await server.newAccount('Hal');
  onTestFinished(() => deleteAccount(server.app, hal.user.user_id));
  const { id: story_id, media_id } = await tell(hal, overlays);
  const { highlight_id } = await social.createHighlight(hal.token, { name: 'Trips', story_id });
  const shown = {
    cover_media_id: bare ? media_id : null,
    ...(drawn && { cover: { kind: 'image', media_id, overlays } }),
  };
  expect(await listOf(hal)).toEqual([{ id: highlight_id, name: 'Trips', count: 1, ...shown }]);
  expect(await social.getHighlight(hal.token, highlight_id)).toMatchObject(shown);

  const cover_media_id = await picture(hal);
  await social.editHighlight(hal.token, { highlight_id, cover_media_id });
  expect(await listOf(hal)).toEqual([{ id: highlight_id, name: 'Trips', count: 1, cover_media_id }]);
});

test('a story that is taken down leaves every highlight', async () => {
  const emil = await server.newAccount('Emil');
  const story = await tell(emil);
  await social.createHighlight(emil.token, { name: 'Best', story_id: story.id });
  server.app.db.write(() => server.app.content.of('story')!.remove(story.id));
  expect(await listOf(emil)).toEqual([]);
  expect(server.app.media.byId(story.media_id)).toBeUndefined();
});

test('a highlight has an end; one that is longer already opens with whole stories, and shows the rest as they go', async () => {
  const by = await server.newAccount('Frida');
  const story = await tell(by);
  const { highlight_id } = await social.createHighlight(by.token, { name: 'Long', story_id: story.id });
  const { db } = server.app;
  const overlays = JSON.stringify([
    { type: 'draw', strokes: [{ pts: Array(60_000).fill([0.25, 0.125]), color: '#fff', width: 6 }] },
  ]);
  const hold = (id: string, layers: string | null) =>
    db.insert('highlight_items', {
      ...db.get<{ id: string }>('SELECT * FROM highlight_items WHERE highlight_id = ?', highlight_id)!,
      ...{ id, story_id: `story ${id}`, overlays: layers, added_at: 2_000_000_000 + Number(id) },
    });
  const shown = async () =>
    (await social.getHighlight(by.token, highlight_id)).items.map(({ overlays: layers }) => layers?.length);

  const later = await tell(by);
  for (const id of ['1', '2', '3', '4']) hold(id, overlays);
  const whole = Math.floor(2_000_000 / overlays.length);
  expect(await shown()).toEqual([undefined, ...Array(whole).fill(1)]);
  await expect(social.addToHighlight(by.token, { highlight_id, story_id: later.id })).rejects.toThrow(/full/);
  const after = await social.removeHighlightItem(by.token, { highlight_id, item_id: '1' });
  expect(after).toMatchObject({ deleted: false });
  expect('items' in after && after.items.map(({ id }) => id)).toEqual([expect.any(String), '2', '3']);

  // Without layers it is the number of stories that ends it.
  for (const id of ['2', '3', '4']) await social.removeHighlightItem(by.token, { highlight_id, item_id: id });
  db.write(() => {
    for (let id = 10; id < 510; id += 1) hold(String(id), null);
  });
  expect(await shown()).toHaveLength(500);
  await expect(social.addToHighlight(by.token, { highlight_id, story_id: later.id })).rejects.toThrow(/full/);
});
