import { describe, expect, test } from 'vitest';
import { AuthClient } from '#/authClient';
import { social } from '#/social';
import type { SessionReply } from '#/contract/auth';
import type { PollEvent } from '#/contract/events';
import { uploadMedia } from '#/media';
import { deleteAccount } from '../../server/people/standing';
import { PASSWORD } from '../server';
import { friends, secondPhone } from './phone';
import { withServer } from './server';
import './xhr';

const PIXEL =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==';

const server = withServer();

/** Three people of a test's own. */
async function people(name: string) {
  const [anna, bodil, carl] = await Promise.all(
    ['Anna', 'Bodil', 'Carl'].map((who) => server.newAccount(who + name)),
  );
  return { anna, bodil, carl } as Record<'anna' | 'bodil' | 'carl', SessionReply>;
}
const kindsFor = async ({ token }: SessionReply) =>
  (await social.notifications(token)).notifications.map(({ kind, actor }) => `${kind} ${actor.username}`);

describe('following', () => {
  test('a public account is followed at once, told once, and not told when it ends', async () => {
    const { anna, bodil } = await people('One');
    expect(await social.follow(anna.token, { username: 'bodilone' }, true)).toEqual({
      following: true,
      requested: false,
      followers: 1,
    });
    await social.follow(anna.token, { username: 'bodilone' }, true);
    expect(await kindsFor(bodil)).toEqual(['follow annaone']);
    expect((await social.notificationsUnreadCount(bodil.token)).count).toBe(1);
    expect(await social.follow(anna.token, { username: 'bodilone' }, false)).toMatchObject({
      following: false,
      followers: 0,
    });
    expect(await kindsFor(bodil)).toEqual([]);
  });

  test('a private account is asked; the answer needs a request, and a withdrawn one leaves no trace', async () => {
    const { anna, bodil, carl } = await people('Two');
    await social.setPrivacy(bodil.token, true);
    expect(await social.follow(anna.token, { username: 'bodiltwo' }, true)).toMatchObject({
      following: false,
      requested: true,
    });
    await social.follow(carl.token, { username: 'bodiltwo' }, true);
    await social.follow(carl.token, { username: 'bodiltwo' }, false);
    expect((await social.followRequests(bodil.token)).requests.map((user) => user.username)).toEqual([
      'annatwo',
    ]);
    expect(await kindsFor(bodil)).toEqual(['follow_request annatwo']);

    expect(await social.followList(carl.token, { username: 'bodiltwo' }, 'followers', '', 0)).toMatchObject({
      private: true,
      users: [],
    });
    await social.followRespond(bodil.token, { username: 'annatwo' }, true);
    await expect(social.followRespond(bodil.token, { username: 'carltwo' }, true)).rejects.toThrow(
      /no longer there/,
    );
    expect(await kindsFor(anna)).toEqual(['follow_accept bodiltwo']);
    expect(await social.followList(anna.token, { username: 'bodiltwo' }, 'followers', '', 0)).toMatchObject({
      private: false,
      users: [{ username: 'annatwo', is_me: true }],
    });
  });
});

test('a call that says whom it means reaches that person, also while somebody else bears their name', async () => {
  const [anna, noor, sam] = await friends(server, 'Anna', 'Noor', 'Sam');
  const rename = (token: string, username: string) =>
    new AuthClient(server.address).usernameChange(token, username);
  await rename(noor.token, `${noor.name}x`);
  await rename(sam.token, noor.name);
  const whom = { username: noor.name, user_id: noor.id };

  const page = await social.dmOpen(anna.token, whom);
  expect(page.user).toMatchObject({ user_id: noor.id, username: `${noor.name}x` });
  const sent = await social.dmSend(anna.token, { ...whom, text: 'For Noor' });
  expect(sent.thread_id).toBe(page.thread_id);
  expect(await social.profile(anna.token, whom)).toMatchObject({ user_id: noor.id });
  await social.callInvite(anna.token, { to_username: noor.name, user_id: noor.id });
  await social.setNickname(anna.token, whom, 'N');
  await social.follow(anna.token, whom, false);
  await social.blockUser(anna.token, whom, true);
  expect(await social.profile(anna.token, { username: noor.name })).toMatchObject({
    user_id: sam.id,
    is_following: true,
    is_blocked: false,
    nickname: null,
  });
  expect((await social.blockedList(anna.token)).users).toMatchObject([{ user_id: noor.id }]);
  const toSam = (await sam.heard()).map(({ type }) => type);
  expect(toSam.filter((type) => type === 'dm' || type === 'call_invite')).toEqual([]);

  deleteAccount(server.app, noor.id);
  await expect(social.follow(anna.token, whom, true)).rejects.toThrow('User not found');
});

test('what somebody presses on one phone is told to their others, and counted once', async () => {
  const [anna, bodil] = await friends(server, 'Anna', 'Bodil');
  const tablet = await secondPhone(server, anna);
  const post = await social.createPost(bodil.token, { caption: 'Low tide' });
  const media_id = (await uploadMedia(bodil.token, { uri: PIXEL, mimeType: 'image/png' })).media_id;
  await social.createStory(bodil.token, { media_id, kind: 'image' });
  const whom = { username: bodil.name, user_id: bodil.id };
  const { group } = await social.storyOfUser(anna.token, whom);
  await Promise.all([anna.heard(), tablet.heard()]);

  expect(await social.like(anna.token, post.id, true)).toEqual({ likes: 1 });
  expect(await social.like(tablet.token, post.id, true)).toEqual({ likes: 1 });
  await social.storyView(anna.token, group!.items[0]!.id);
  await social.follow(anna.token, whom, false);
  await social.blockUser(anna.token, whom, true);
  const own = (events: PollEvent[]) =>
    events.filter(({ type }) => !/^(post_stats|post_removed|notify)$/.test(type));
  const about = { type: 'tie', user_id: bodil.id };
  expect(own(await tablet.heard())).toEqual([
    { type: 'post_mark', id: post.id, liked: true },
    { type: 'story_new' },
    { type: 'story_removed' },
    { ...about, following: false },
    { ...about, blocked: true },
  ]);
  expect(own(await anna.heard())).toEqual([{ type: 'story_removed' }]);
});

test("one person's many comments push nobody else's notifications out of the list", async () => {
  const { anna, bodil, carl } = await people('Flood');
  await social.follow(anna.token, { username: 'bodilflood' }, true);
  const [to, actor] = [bodil.user.user_id, carl.user.user_id];
  const { db, people: told } = server.app;
  db.write(() => {
    for (let index = 0; index < 120; index++) {
      told.notify({ to, actor, kind: 'comment', post_id: 'post', comment_id: `${index}` });
    }
  });
  const { notifications } = await social.notifications(bodil.token);
  expect(notifications).toHaveLength(100);
  expect(notifications.at(-1)).toMatchObject({ kind: 'follow', actor: { username: 'annaflood' } });
  expect(notifications[0]).toMatchObject({ kind: 'comment' });
  expect((await social.notificationsUnreadCount(bodil.token)).count).toBe(121);
});

test('notifications that are read or removed in one place are told to the others once, so that all badges agree', async () => {
  const [anna, bodil] = await friends(server, 'Anna', 'Bodil');
  const tablet = await secondPhone(server, bodil);
  await social.notificationsRead(bodil.token);
  expect([await tablet.heard(), await anna.heard()]).toEqual([[{ type: 'notify' }], []]);
  await social.notificationsRead(bodil.token);
  expect(await tablet.heard()).toEqual([]);
  const [first] = (await social.notifications(bodil.token)).notifications;
  await social.notificationDelete(bodil.token, first?.id ?? '');
  expect([await tablet.heard(), await bodil.heard()]).toEqual([[{ type: 'notify' }], []]);
  // A notification goes with the post that it is about.
  const post = await social.createPost(bodil.token, { caption: 'Low tide' });
  await social.like(anna.token, post.id, true);
  await tablet.heard();
  await social.deletePost(bodil.token, post.id);
  expect(await tablet.heard()).toContainEqual({ type: 'notify' });
});

test.each(['like', 'follow'])('a %s that comes again is told once, but all badges count it', async (kind) => {
  const [anna, bodil] = await friends(server, 'Anna', 'Bodil');
  const post = await social.createPost(bodil.token, { caption: 'High tide' });
  const act = (on: boolean) =>
    kind === 'like'
      ? social.like(anna.token, post.id, on)
      : social.follow(anna.token, { username: bodil.name }, on);
  const comesAgain = async () => {
    await act(false);
    await bodil.heard();
    await act(true);
    return (await bodil.heard()).filter(({ type }) => type === 'notify');
  };
  await act(true);
  expect(await comesAgain()).toEqual([{ type: 'notify' }]);
  await social.notificationsRead(bodil.token);
  expect(await comesAgain()).toEqual([]);
});

test('a new name, picture or ring is told to the own phones and to whoever has something of the person on show', async () => {
  const [anna, bodil, carl, dora] = await friends(server, 'Anna', 'Bodil', 'Carl', 'Dora');
  const tablet = await secondPhone(server, anna);
  const { id } = await social.createPost(anna.token, { caption: 'Me' });
  for (const { token } of [bodil, carl]) await social.postGet(token, id);
  await social.blockUser(anna.token, { username: carl.name }, true);
  await social.updateProfile(anna.token, { name: 'Anna', bio: 'Still me' });
  const phones = [tablet, bodil, carl, dora];
  const told = async () => {
    const heard = await Promise.all(phones.map((phone) => phone.heard()));
    return heard.map((events) => events.filter(({ type }) => type === 'person'));
  };
  await told();

  await social.updateProfile(anna.token, { avatar_kind: 'builtin', avatar_ref: 'v07' });
  const event = { type: 'person', user: { user_id: anna.id, name: 'Anna', avatar_ref: 'v07' } };
  expect(await told()).toMatchObject([[event], [event], [], []]);
  await social.updateProfile(anna.token, { bio: 'Only other words' });
  expect(await told()).toEqual([[], [], [], []]);

  const username = `${anna.name}new`;
  await new AuthClient(server.address).usernameChange(anna.token, username);
  const renamed = { type: 'person', user: { user_id: anna.id, username } };
  expect(await told()).toMatchObject([[renamed], [renamed], [], []]);
  // By the old name nobody is removed, and that must not look done.
  await expect(social.removeFollower(bodil.token, { username: anna.name })).rejects.toThrow(/not found/);
});

test('a block ends all ties and hides both from each other', async () => {
  const { anna, bodil } = await people('Three');
  await social.follow(anna.token, { username: 'bodilthree' }, true);
  await social.follow(bodil.token, { username: 'annathree' }, true);
  await social.blockUser(anna.token, { username: 'bodilthree' }, true);

  expect(await social.profile(bodil.token, { username: 'annathree' })).toEqual({ unavailable: true });
  expect(await social.profile(anna.token, { username: 'bodilthree' })).toMatchObject({
    is_blocked: true,
    is_following: false,
    followers: 0,
  });
  for (const [who, other] of [
    [anna, 'bodilthree'],
    [bodil, 'annathree'],
  ] as const) {
    expect((await social.searchUsers(who.token, other)).users).toEqual([]);
    expect((await social.suggestedAccounts(who.token)).accounts.map((user) => user.username)).not.toContain(
      other,
    );
  }
  await expect(social.follow(bodil.token, { username: 'annathree' }, true)).rejects.toThrow('User not found');
  expect((await social.blockedList(anna.token)).users).toMatchObject([{ username: 'bodilthree' }]);
});

test('a voice intro that was replaced or removed is gone from the server', async () => {
  const { token } = (await people('Six')).anna;
  const uri = URL.createObjectURL(new Blob(['ID3 a voice']));
  const record = async () => (await uploadMedia(token, { uri, type: 'audio' })).media_id;
  const [first, second] = [await record(), await record()];
  const isThere = () => [first, second].map((id) => server.app.media.byId(id) !== undefined);
  await social.updateProfile(token, { intro_ref: first, intro_dur: 3 });
  await social.updateProfile(token, { intro_ref: first, intro_dur: 3, name: 'Anna' });
  expect(isThere()).toEqual([true, true]);
  await social.updateProfile(token, { intro_ref: second, intro_dur: 4 });
  expect(isThere()).toEqual([false, true]);
  await social.updateProfile(token, { remove_intro: true });
  expect(isThere()).toEqual([false, false]);
});

test('friends who joined by my code and took a first step unlock rings', async () => {
  const host = await server.newAccount('Host');
  const { code } = await social.rings(host.token);
  const names = Array.from({ length: 5 }, (_, index) => `Guest${index}`);
  const guests = await Promise.all(names.map((name) => server.newAccount(name, { invite_code: code })));
  expect(await social.rings(host.token)).toMatchObject({
    active_invites: 0,
    pending_invites: 5,
    next: { need: 5 },
  });
  await expect(social.equipRing(host.token, 'neon')).rejects.toThrow("You haven't unlocked this kivo yet");

  for (const guest of guests) await social.follow(guest.token, { username: 'host' }, true);
  // One of them leaves Kivo before the host has looked: what was earned can still be put on and taken off.
  await social.deleteAccount(guests[4]!.token, { password: PASSWORD });
  const worn = { equipped: 'neon', active_invites: 4, next: { need: 10 } };
  expect(await social.equipRing(host.token, 'neon')).toMatchObject(worn);
  expect(await social.profile(guests[0]!.token, { username: 'host' })).toMatchObject({
    ring: 'neon',
    followers: 4,
  });
  await social.follow(guests[0]!.token, { username: 'host' }, false);
  await social.equipRing(host.token, '');
  expect(await social.equipRing(host.token, 'neon')).toMatchObject(worn);
});

test('a follow list goes on where it stood, whoever was unfollowed meanwhile', async () => {
  const { anna } = await people('Five');
  const { db } = server.app;
  const me = anna.user.user_id;
  for (let number = 0; number < 120; number += 1) {
    db.run(
      `INSERT INTO accounts (id, username, name, password, birth_date, created_at, invite_code)
       VALUES (:id, :id, '', '', '1990-01-01', 0, :id)`,
      { id: `followed${number}` },
    );
    // Some were followed in the same moment.
    const created_at = 1000 - Math.floor(number / 4);
    db.insert('follows', { follower_id: me, followed_id: `followed${number}`, created_at });
  }
  const seen: string[] = [];
  let cursor: number | null = 0;
  while (cursor !== null) {
    const page = await social.followList(
      anna.token,
      { username: anna.user.username },
      'following',
      '',
      cursor,
    );
    seen.push(...page.users.map(({ username }) => username));
    cursor = page.next_cursor;
    await social.follow(anna.token, { username: seen[0]! }, false);
    await social.follow(anna.token, { username: seen[1]! }, false);
  }
  expect(new Set(seen).size).toBe(120);
  expect(seen).toHaveLength(120);
});

test('contacts, matched by their last digits, are suggested first, then whom friends follow', async () => {
  const { anna, bodil, carl } = await people('Four');
  const dora = await server.newAccount('Dora');
  await social.follow(anna.token, { username: carl.user.username }, true);
  await social.follow(carl.token, { username: dora.user.username }, true);
  server.app.db.run('UPDATE accounts SET phone = ? WHERE id = ?', '9876543210', bodil.user.user_id);
  await social.connectContacts(anna.token, ['+91 98765 43210', 'no number']);
  const { accounts, contacts_connected } = await social.suggestedAccounts(anna.token);
  expect(contacts_connected).toBe(true);
  expect(accounts.slice(0, 2)).toMatchObject([
    { username: 'bodilfour', reason: 'In your contacts' },
    { username: 'dora', reason: 'Followed by @carlfour' },
  ]);
});
