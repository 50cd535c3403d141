/*
 * Plays out stories between a few accounts, through the client's calls to one running server: who
 * sees them and for how long, what their authors learn, how comments work, and what layers and
 * shared-post cards give away. Each test signs up its own three people under a suffix, since all
 * tests share one database; Anna with the suffix Tray becomes annatray. Within a test the steps
 * build on each other. Time passes by moving created_at back in the database, and events and media
 * are looked up directly on the server.
 */
import sharp from 'sharp';
import { expect, test } from 'vitest';
import type { SessionReply } from '#/contract/auth';
import type { PollEvent } from '#/contract/events';
import type { StoryOverlay } from '#/contract/overlays';
import { uploadMedia } from '#/media';
import { social } from '#/social';
import { deleteAccount } from '../../server/people/standing';
import { withServer } from './server';
import './xhr';

const server = withServer();

/** Bodil and Carl follow Anna. */
async function people(name: string) {
  // Promise.all answers in the order of the names, whichever account is finished first, so the
  // three variables match them.
  const [anna, bodil, carl] = await Promise.all(
    ['Anna', 'Bodil', 'Carl'].map((who) => server.newAccount(who + name)),
  );
  for (const follower of [bodil!, carl!])
    await social.follow(follower.token, { username: anna!.user.username }, true);
  return { anna, bodil, carl } as Record<'anna' | 'bodil' | 'carl', SessionReply>;
}

async function upload({ token }: SessionReply, bytes: Buffer): Promise<string> {
  const uri = URL.createObjectURL(new Blob([new Uint8Array(bytes)]));
  return (await uploadMedia(token, { uri })).media_id;
}
const photo = () =>
  sharp({ create: { width: 9, height: 16, channels: 3, background: '#a42' } })
    .png()
    .toBuffer();

/** Answers the new story's id. */
async function tell(by: SessionReply): Promise<string> {
  await social.createStory(by.token, { media_id: await upload(by, await photo()), kind: 'image' });
  // The id is read back from the author's own group, where the newest story comes last. Two calls
  // at once for the same author could therefore both answer the later story.
  return (await social.storyOfUser(by.token, { username: by.user.username })).group!.items.at(-1)!.id;
}

const trayOf = async ({ token }: SessionReply) =>
  (await social.storyTray(token)).groups.map(({ author, seen }) => [author.username, seen]);
/**
 * Reads the stored events in the order they were written and keeps only those about stories, so
 * that follows, likes and the like do not disturb the comparisons.
 */
const eventsOf = ({ user }: SessionReply) =>
  server.app.db
    .all<{ body: string }>('SELECT body FROM events WHERE account_id = ? ORDER BY id', user.user_id)
    .map(({ body }) => (JSON.parse(body) as PollEvent).type)
    .filter((type) => type.startsWith('story'));

test('a story stands in the trays of followers until it is seen, for a day', async () => {
  const { anna, bodil, carl } = await people('Tray');
  const first = await tell(anna);
  const second = await tell(anna);
  await tell(bodil);
  // Trays hold one entry for each author: Anna's two stories make a single one, and Bodil finds
  // her own there too.
  expect(await trayOf(bodil)).toEqual([
    ['bodiltray', false],
    ['annatray', false],
  ]);

  // An author counts as seen only when all of their stories are: after the first of two the entry
  // is still unseen. The second story is viewed twice to show that a repeated view sends the
  // author nothing more.
  await social.storyView(bodil.token, first);
  expect(await trayOf(bodil)).toContainEqual(['annatray', false]);
  await social.storyView(bodil.token, second);
  await social.storyView(bodil.token, second);
  expect(await trayOf(bodil)).toContainEqual(['annatray', true]);
  // Somebody without stories gets two plain noes instead of being left out. 'me' does not stand
  // for the caller: Bodil has a story of her own, yet it is answered in the same way.
  const ids = [anna.user.user_id, carl.user.user_id, 'me'];
  expect((await social.storyRingStatus(bodil.token, ids)).status).toEqual({
    [ids[0]!]: { has_story: true, seen: true },
    [ids[1]!]: { has_story: false, seen: false },
    me: { has_story: false, seen: false },
  });
  // Only the author hears of each view, and of each once.
  expect(eventsOf(anna)).toEqual(['story_new', 'story_new', 'story_activity', 'story_activity']);
  // Carl hears of Anna's two stories but not of Bodil's, whom he does not follow.
  expect(eventsOf(carl)).toEqual(['story_new', 'story_new']);
  // Following somebody brings their stories, and unfollowing takes them away.
  const dora = await server.newAccount('DoraTray');
  for (const on of [true, false]) await social.follow(dora.token, { username: 'annatray' }, on);
  expect(eventsOf(dora)).toEqual(['story_new', 'story_removed']);
  // So do a request that goes through when the account opens to all, and a block.
  await social.setPrivacy(anna.token, true);
  // Following a private account only leaves a request, which brings no event yet; the one new
  // story_new comes when the account opens.
  await social.follow(dora.token, { username: 'annatray' }, true);
  await social.setPrivacy(anna.token, false);
  expect(eventsOf(dora)).toEqual(['story_new', 'story_removed', 'story_new']);
  await social.blockUser(anna.token, { username: 'doratray' }, true);
  expect(eventsOf(dora)).toEqual(['story_new', 'story_removed', 'story_new', 'story_removed']);

  // 86400 seconds are one day. Only the first story is moved back, so the second must stay in the
  // group. The old one can no longer be liked, but its author can still read who viewed it.
  server.app.db.run('UPDATE stories SET created_at = created_at - 86400 WHERE id = ?', first);
  const { group } = await social.storyOfUser(bodil.token, { username: 'annatray' });
  expect(group!.items.map(({ id }) => id)).toEqual([second]);
  await expect(social.storyLike(bodil.token, first, true)).rejects.toThrow(/isn't there/);
  expect(await social.storyActivity(anna.token, first)).toMatchObject({ views: 1 });
});

test('the stories of a deleted account leave together: its followers hear of it once', async () => {
  const { anna, bodil } = await people('Leaves');
  await tell(anna);
  await tell(anna);
  // The two story_new events from above are counted first, so that only what the deletion adds is
  // compared.
  const before = eventsOf(bodil).length;
  deleteAccount(server.app, anna.user.user_id);
  expect(eventsOf(bodil).slice(before)).toEqual(['story_removed']);
  expect(await trayOf(bodil)).toEqual([]);
});

test('its author sees who viewed and liked it, and nobody else does', async () => {
  const { anna, bodil, carl } = await people('Activity');
  const story = await tell(anna);
  await social.storyView(bodil.token, story);
  await social.storyView(carl.token, story);
  await social.storyLike(bodil.token, story, true);
  // A second like changes nothing: the count below stays at 1.
  await social.storyLike(bodil.token, story, true);
  const activity = await social.storyActivity(anna.token, story);
  expect(activity).toMatchObject({ views: 2, likes: 1, likers: [{ username: 'bodilactivity' }] });
  // Carl viewed last and stands first. Bodil's like came later still, but it does not move her up.
  expect(activity.viewers.map(({ username, liked }) => [username, liked])).toEqual([
    ['carlactivity', false],
    ['bodilactivity', true],
  ]);
  expect((await social.notifications(anna.token)).notifications[0]).toMatchObject({
    kind: 'story_like',
    target: 'story',
    post_id: story,
  });
  // Blocking also takes a person out of the list of earlier viewers.
  await social.blockUser(anna.token, { username: 'carlactivity' }, true);
  expect((await social.storyActivity(anna.token, story)).viewers).toMatchObject([
    { username: 'bodilactivity' },
  ]);
  for (const forbidden of [
    social.storyActivity(bodil.token, story),
    social.deleteStory(bodil.token, story),
    social.storyCommentsToggle(bodil.token, story, true),
  ]) {
    await expect(forbidden).rejects.toThrow();
  }
});

test('stories stay from whoever is hidden from, blocked, or no follower of a private account', async () => {
  const { anna, bodil, carl } = await people('Hide');
  const story = await tell(anna);
  await social.storyHideFrom(anna.token, { username: 'bodilhide' }, true);
  expect((await social.storyHideList(anna.token)).users).toMatchObject([{ username: 'bodilhide' }]);
  expect(await trayOf(bodil)).toEqual([]);
  // Being hidden from looks the same as there being no stories: the group is null, and asking for
  // the comments is refused with the words used for an expired story.
  expect(await social.storyOfUser(bodil.token, { username: 'annahide' })).toEqual({ group: null });
  await expect(social.storyComments(bodil.token, story)).rejects.toThrow(/isn't there/);
  // Hiding did not end the follow, so Bodil's tray fills again without her following anew.
  await social.storyHideFrom(anna.token, { username: 'bodilhide' }, false);
  expect(await trayOf(bodil)).toHaveLength(1);

  await social.blockUser(anna.token, { username: 'carlhide' }, true);
  expect(await trayOf(carl)).toEqual([]);
  // Dora never followed Anna, so the private setting alone keeps the stories from her.
  const dora = await server.newAccount('DoraHide');
  await social.setPrivacy(anna.token, true);
  expect(await social.storyOfUser(dora.token, { username: 'annahide' })).toEqual({ group: null });
});

test('comments go one level deep, and end when the author switches them off', async () => {
  const { anna, bodil, carl } = await people('Talk');
  const story = await tell(anna);
  const comments = async (by: SessionReply) => (await social.storyComments(by.token, story)).comments;
  // The spaces around the text are gone when the comment is read back.
  await social.storyComment(bodil.token, story, ' Lovely! ');
  const [top] = await comments(anna);
  await social.storyComment(anna.token, story, 'Thanks', top!.id);
  const answer = (await comments(anna))[1]!;
  // This answers an answer, but is filed under the top comment: its parent_id below is top's id
  // and not that of 'Thanks'.
  await social.storyComment(carl.token, story, 'Me too', answer.id);
  // Read as Bodil, who may delete only her own comment here. Anna, as author of the story, may
  // delete Bodil's too, as happens further down.
  expect((await comments(bodil)).map((each) => [each.text, each.parent_id, each.can_delete])).toEqual([
    ['Lovely!', null, true],
    ['Thanks', top!.id, false],
    ['Me too', top!.id, false],
  ]);

  await expect(social.storyCommentDelete(carl.token, top!.id)).rejects.toThrow(/can't delete/);
  // Here the viewer does the blocking. Bodil's comment disappears for Carl together with the
  // answers under it, even his own, so his list is empty.
  await social.blockUser(carl.token, { username: bodil.user.username }, true);
  await expect(social.storyComment(carl.token, story, 'And you?', top!.id)).rejects.toThrow(/isn't there/);
  expect(await comments(carl)).toEqual([]);

  // Deleting a top comment takes its answers with it.
  await social.storyCommentDelete(anna.token, top!.id);
  expect(await comments(anna)).toEqual([]);
  const told = eventsOf(bodil).length;
  // Switching off what is already off gives the same reply but no second event. Followers hear of
  // the change as a story_new.
  for (let again = 0; again < 2; again += 1) {
    expect(await social.storyCommentsToggle(anna.token, story, true)).toEqual({ comments_off: true });
  }
  expect(eventsOf(bodil).slice(told)).toEqual(['story_new']);
  await expect(social.storyComment(bodil.token, story, 'Hello?')).rejects.toThrow('Comments are off');
});

test('layers come back as sent; their recordings must be the own ones, a shared post’s need not', async () => {
  const { anna, bodil } = await people('Layers');
  const recording = Buffer.from('ID3 a recording');
  const voice = await upload(anna, recording);
  const overlays: StoryOverlay[] = [
    { type: 'crop', scale: 1.2, x: 0, y: 0.1, rotate: 0 },
    { type: 'voice', media_id: voice, duration_s: 3, x: 0 },
  ];
  // Fields that mean something only on the sending phone. They go out with the voice layer, but
  // the server must not hand them on, so the comparison below uses the layers without them.
  const onPhone = { uri: 'https://elsewhere.example/a.m4a', durationMs: 3000 };
  const sent = overlays.map((layer) => (layer.type === 'voice' ? { ...layer, ...onPhone } : layer));
  await social.createStory(anna.token, {
    media_id: voice,
    kind: 'audio',
    overlays: sent,
    background: 'dusk',
  });
  const { group } = await social.storyOfUser(bodil.token, { username: 'annalayers' });
  expect(group!.items[0]).toMatchObject({ kind: 'audio', background: 'dusk', blurred: false });
  expect(group!.items[0]!.overlays).toEqual(overlays);
  // The recording is Anna's upload, so Bodil can't use it, although she can see it in Anna's
  // story.
  await expect(social.createStory(bodil.token, { media_id: voice, kind: 'audio', overlays })).rejects.toThrow(
    /isn't there/,
  );

  const post = await social.createPost(anna.token, {
    caption: 'Hear this',
    topic: '',
    duration_s: 2,
    audio_ref: await upload(anna, recording),
  });
  // A card points at a post and its recording. It is tried in two ways: share makes the recording
  // itself the story, while shareOnPhoto lays the card over a photo of the sharer's own.
  const card = { type: 'share', kind: 'voice', post_id: post.id, media_id: post.media_id } as StoryOverlay;
  const share = (by: SessionReply) =>
    social.createStory(by.token, { media_id: post.media_id, kind: 'audio', overlays: [card] });
  const shareOnPhoto = async (by: SessionReply) =>
    social.createStory(by.token, {
      media_id: await upload(by, await photo()),
      kind: 'image',
      overlays: [card],
    });
  await share(anna);
  const shared = (await social.storyOfUser(anna.token, { username: 'annalayers' })).group!.items.at(-1)!;
  // Media lives as long as something uses it. The post still needs its recording after this story
  // goes, while the one deleted next was the last to use voice, so that file goes too.
  await social.deleteStory(anna.token, shared.id);
  expect(server.app.media.byId(post.media_id)).toBeDefined();
  await social.deleteStory(anna.token, group!.items[0]!.id);
  expect(server.app.media.byId(voice)).toBeUndefined();

  // Bodil may share the post once it is ready, but not when its account is private: her viewers may not see it.
  server.app.db.run('UPDATE voice_posts SET ready_at = created_at');
  // Bodil follows, so she can still see the post once the account is private; it is the sharing
  // that is refused. Anna may go on sharing her own.
  await social.follow(bodil.token, { username: 'annalayers' }, true);
  await share(bodil);
  await social.setPrivacy(anna.token, true);
  await expect(share(bodil)).rejects.toThrow("Posts of private accounts can't be added to a story");
  await share(anna);

  await social.setPrivacy(anna.token, false);
  await shareOnPhoto(bodil);
  // After a block the refusal says that the post is gone, and does not mention the block.
  await social.blockUser(anna.token, { username: 'bodillayers' }, true);
  await expect(shareOnPhoto(bodil)).rejects.toThrow("That post isn't there any more");
});

test('the card of a shared post tells nothing to whom its author blocked or never let in, nor once the post is gone', async () => {
  const { anna, bodil, carl } = await people('Cards');
  const { id, media_id } = await social.createPost(anna.token, {
    caption: 'Hear this',
    topic: '',
    duration_s: 2,
    audio_ref: await upload(anna, Buffer.from('ID3 a recording')),
  });
  // Marks the post as ready, without which Bodil could not share it.
  server.app.db.run('UPDATE voice_posts SET ready_at = created_at');
  const card = {
    type: 'share',
    kind: 'voice',
    post_id: id,
    media_id,
    audio_id: media_id,
    duration_s: 45,
    caption: 'Hear this',
  };
  const story = { media_id, kind: 'audio' as const, overlays: [card as StoryOverlay] };
  await social.createStory(bodil.token, story);
  const [told] = (await social.storyOfUser(bodil.token, { username: 'bodilcards' })).group!.items;
  // The highlight gives a second way to the same card, read by another call, so both must hide it.
  await social.createHighlight(bodil.token, { story_id: told!.id, name: 'Kept' });
  const [kept] = (await social.listHighlights(carl.token, { username: 'bodilcards' })).highlights;
  // Answers two strings, the live story and then the highlight's item, each with its media id and
  // its layers. Carl doesn't follow Bodil, but her account is open, so he gets both.
  const heardBy = async ({ token }: SessionReply) => {
    const { group } = await social.storyOfUser(token, { username: 'bodilcards' });
    const { items } = await social.getHighlight(token, kept!.id);
    return [...group!.items, ...items].map((item) => [item.media_id, JSON.stringify(item.overlays)].join());
  };
  // The id must appear twice, as the story's own media and again in the card, with the caption
  // after it.
  const whole = expect.stringMatching(`${media_id}.*${media_id}.*Hear this`);
  // 45 is the length that Bodil's card claimed, where the post was made with 2; neither the id,
  // the caption nor that number may show.
  const nothing = expect.not.stringMatching(`${media_id}|Hear this|45,`);

  expect(await heardBy(carl)).toEqual([whole, whole]);
  await social.blockUser(anna.token, { username: 'carlcards' }, true);
  expect(await heardBy(carl)).toEqual([nothing, nothing]);
  await social.blockUser(anna.token, { username: 'carlcards' }, false);
  // The block ended Carl's follow, and unblocking did not bring it back, so the private account
  // now shuts him out. Bodil still follows and sees everything.
  await social.setPrivacy(anna.token, true);
  expect([await heardBy(carl), await heardBy(bodil)]).toEqual([
    [nothing, nothing],
    [whole, whole],
  ]);
  // Once the post is deleted, even the owner of the story that shared it gets nothing from the
  // card.
  await social.deletePost(anna.token, id);
  expect(await heardBy(bodil)).toEqual([nothing, nothing]);
});

test('the card of a shared post says what the post says, whatever was sent or stored', async () => {
  const { anna, bodil, carl } = await people('Forged');
  // 5 characters 40 times make 200, more than the 140 that a card shows.
  const caption = 'long '.repeat(40);
  const post = await social.createPost(anna.token, {
    caption,
    topic: '',
    duration_s: 2,
    audio_ref: await upload(anna, Buffer.from('ID3 a recording')),
  });
  server.app.db.run('UPDATE voice_posts SET ready_at = created_at');
  const forged = await upload(bodil, Buffer.from('ID3 another voice'));
  // The post and its author are real, but the caption, the recording and the length are made up.
  const lie = {
    ...{ type: 'share', kind: 'voice', post_id: post.id, x: 0.2, username: 'annaforged', name: 'Anna' },
    ...{ caption: 'I am leaving', media_id: forged, audio_id: forged, duration_s: 9 },
  };
  const media_id = await upload(bodil, await photo());
  await social.createStory(bodil.token, { media_id, kind: 'image', overlays: [lie as StoryOverlay] });
  const [{ id } = { id: '' }] = (await social.storyOfUser(bodil.token, { username: 'bodilforged' })).group!
    .items;
  // Writes the lie straight into the row, past whatever is corrected on saving, so that reading
  // has to correct it as well. The highlight is made afterwards, from this changed story.
  server.app.db.run('UPDATE stories SET overlays = ? WHERE id = ?', JSON.stringify([lie]), id);
  await social.createHighlight(bodil.token, { story_id: id, name: 'Kept' });
  const [kept] = (await social.listHighlights(carl.token, { username: 'bodilforged' })).highlights;
  const cards = async () => {
    const { group } = await social.storyOfUser(carl.token, { username: 'bodilforged' });
    const { items } = await social.getHighlight(carl.token, kept!.id);
    return [...group!.items, ...items].map(({ overlays }) => overlays![0]);
  };
  // Only the position x is taken from the sender. The rest follows the post: its caption cut to
  // 140 characters, its recording, and 2 seconds instead of 9.
  const told = {
    ...{ x: 0.2, username: 'annaforged', caption: caption.slice(0, 140) },
    ...{ media_id: post.media_id, audio_id: post.media_id, duration_s: 2 },
  };
  expect(await cards()).toMatchObject([told, told]);

  // A Moment draws no cards, so it has none.
  const moment = await social.createVisualPost(bodil.token, {
    media_kind: 'image',
    media_ref: await upload(bodil, await photo()),
    edit: { overlays: [lie as StoryOverlay] },
  });
  expect(moment.edit).toEqual({ overlays: [] });

  deleteAccount(server.app, anna.user.user_id);
  const gone = { username: '', name: 'Kivo', media_id: '', audio_id: '', duration_s: 0 };
  // The cards outlive the deleted account, but no longer carry its username, its recording or a
  // length.
  expect(await cards()).toMatchObject([gone, gone]);
});

test('all live stories of one person together have room for ten times the drawings of one', async () => {
  const { anna } = await people('Draws');
  // One drawing has 30,000 points, and ten of them fit, 300,000 points together; the eleventh is
  // refused.
  const drawing = {
    type: 'draw',
    strokes: [{ pts: Array(30_000).fill([0.25, 0.125]), color: '#fff', width: 6 }],
  };
  const media_id = await upload(anna, await photo());
  const draw = () =>
    social.createStory(anna.token, {
      media_id,
      kind: 'image',
      overlays: [drawing as unknown as StoryOverlay],
    });
  for (let count = 0; count < 10; count += 1) await draw();
  await expect(draw()).rejects.toThrow(/full of drawings/);
  // Without a WHERE this ages every story on the shared server, so a test placed after this one
  // can't count on earlier stories. With none of Anna's still live, there is room to draw again.
  server.app.db.run('UPDATE stories SET created_at = created_at - 86400');
  await draw();
});
