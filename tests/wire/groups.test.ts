import { expect, test, vi } from 'vitest';
import { social } from '#/social';
import { PASSWORD } from '../server';
import { friends, newPhone, secondPhone, type Phone } from './phone';
import { withServer } from './server';

const server = withServer();

async function table() {
  const [anna, ben, carl] = await friends(server, 'Anna', 'Ben', 'Carl');
  const { group } = await social.groupCreate(anna.token, 'Sunday table', [ben.id, carl.id, ben.id]);
  await Promise.all([anna.heard(), ben.heard(), carl.heard()]);
  return { anna, ben, carl, id: group.group_id };
}
const texts = async ({ token }: Phone, id: string) =>
  (await social.groupOpen(token, id)).messages.map(({ text }) => text);

test('a message reaches every member, with who wrote it and how far each has read', async () => {
  const { anna, ben, carl, id } = await table();
  const { message } = await social.groupSend(anna.token, id, 'who brings what?');
  expect(message).toMatchObject({ from: 'me', sender: { username: anna.name } });
  expect(await ben.heard()).toEqual([{ type: 'group', group_id: id }]);
  expect(await anna.heard()).toEqual([]);
  const [row] = (await social.groupList(ben.token)).groups;
  expect(row).toMatchObject({
    group_id: id,
    unread: 1,
    preview: `${message.sender?.name}: who brings what?`,
    last: { from: 'them', text: 'who brings what?' },
  });
  expect((await social.groupList(anna.token)).groups[0]).toMatchObject({ preview: 'You: who brings what?' });

  await social.groupOpen(carl.token, id, 0, 40, true);
  const { members } = await social.groupOpen(ben.token, id);
  const hasRead = members.filter(({ read_at }) => read_at >= message.created_at);
  expect(hasRead.map(({ username }) => username)).toEqual([ben.name]);
  expect(await anna.heard()).toEqual([]);

  const answer = await social.groupSend(ben.token, id, 'mangoes', { reply_to: message.id });
  expect(answer.message.reply).toMatchObject({ from: 'them', preview: 'who brings what?' });
  expect((await social.groupLike(carl.token, id, message.id, true)).likes).toMatchObject({ count: 1 });
  expect((await social.groupReact(ben.token, id, message.id, '🥭')).likes.emojis).toEqual(['❤️', '🥭']);

  await expect(social.groupUnsend(ben.token, id, message.id)).rejects.toThrow(/your own/);
  await social.groupUnsend(anna.token, id, message.id);
  const [, unsent, left] = (await social.groupOpen(carl.token, id)).messages;
  expect(unsent).toMatchObject({ id: message.id, unsent: true, text: '', likes: { count: 0 } });
  expect(left?.reply).toMatchObject({ gone: true, preview: 'Message unsent' });
  await social.groupTyping(ben.token, id);
  expect((await carl.heard()).at(-1)).toMatchObject({ type: 'group_typing', from: ben.id });
});

test('of an open chat only the lists are sent again in which something changed', async () => {
  const { anna, ben, id } = await table();
  const { message } = await social.groupSend(ben.token, id, 'who brings what?');
  const fetched = vi.spyOn(globalThis, 'fetch');
  const open = async () => {
    const { messages, members } = await social.groupOpen(anna.token, id, 0, 200, true);
    const reply = fetched.mock.settledResults.at(-1)?.value as Response;
    const body = JSON.parse(bodies.get(reply) ?? '{}') as object;
    return { messages, members, sent: ['messages', 'members'].filter((list) => list in body) };
  };
  const bodies = new Map<Response, string>();
  const text = Response.prototype.text;
  vi.spyOn(Response.prototype, 'text').mockImplementation(async function (this: Response) {
    const read = await text.call(this);
    bodies.set(this, read);
    return read;
  });

  const first = await open();
  expect(first.sent).toEqual(['messages', 'members']);
  expect(await open()).toEqual({ ...first, sent: [] });
  await social.groupReact(ben.token, id, message.id, '🥭');
  const second = await open();
  expect(second).toMatchObject({ sent: ['messages'], members: first.members });
  expect(second.messages.at(-1)?.likes.emojis).toEqual(['🥭']);
  await social.groupMute(anna.token, id, ben.id, 60);
  const third = await open();
  expect(third).toMatchObject({ sent: ['members'], messages: second.messages });
  expect(third.members.find(({ user_id }) => user_id === ben.id)?.muted_until).toBeGreaterThan(0);

  // The first look at a chat of two marks it read, whatever the phone has of it already.
  await social.dmSend(ben.token, { username: anna.name, text: 'hello' });
  const peeked = await social.dmPeek(anna.token, { username: ben.name });
  expect(await social.dmOpen(anna.token, { username: ben.name })).toEqual(peeked);
  expect((await social.dmList(anna.token)).chats[0]).toMatchObject({ unread: 0 });
  vi.restoreAllMocks();
});

test('admins look after the group, within their rights', async () => {
  const { anna, ben, carl, id } = await table();
  const dora = await newPhone(server, 'Dora');
  await expect(social.groupUpdate(ben.token, id, { name: 'Mine' })).rejects.toThrow(/Only admins/);
  await expect(social.groupUpdate(anna.token, id, { name: 'x'.repeat(41) })).rejects.toThrow(/too long/);
  expect(await social.groupUpdate(anna.token, id, { name: 'Brunch' })).toMatchObject({
    group: { name: 'Brunch', is_admin: true },
    members: [{}, {}, {}],
  });
  expect(await carl.heard()).toEqual([{ type: 'group', group_id: id }]);

  await social.groupMute(anna.token, id, carl.id, 3600);
  await expect(social.groupSend(carl.token, id, 'but')).rejects.toThrow('An admin muted you in this group.');
  await social.groupMute(anna.token, id, carl.id, 0);
  await social.groupSend(carl.token, id, 'thanks');

  await social.groupAdmin(anna.token, id, ben.id);
  await social.groupAdmin(anna.token, id, carl.id);
  await expect(social.groupAdmin(ben.token, id, carl.id, false)).rejects.toThrow(/Only who created/);
  await expect(social.groupRemove(ben.token, id, anna.id)).rejects.toThrow(/created the group/);
  await expect(social.groupMute(ben.token, id, anna.id, 60)).rejects.toThrow(/created the group/);
  await social.groupLook(ben.token, id, 'ocean', 'default');
  expect((await social.groupOpen(carl.token, id)).group).toMatchObject({ theme: 'ocean', font: 'default' });

  await carl.heard();
  await social.groupRemove(ben.token, id, carl.id);
  expect(await carl.heard()).toEqual([{ type: 'group', group_id: id }]);
  await expect(social.groupOpen(carl.token, id)).rejects.toThrow('Group not found');
  await expect(social.groupSend(dora.token, id, 'hi')).rejects.toThrow('Group not found');

  await social.messageSettings(dora.token, { group_add: 'following' });
  await expect(social.groupAdd(anna.token, id, [dora.id])).rejects.toThrow(/people they follow/);
  await social.follow(dora.token, { username: anna.name }, true);
  const { message: early } = await social.groupSend(anna.token, id, 'before Dora');
  await social.groupAdd(anna.token, id, [dora.id]);
  const { members } = await social.groupOpen(anna.token, id);
  expect(members.at(-1)).toMatchObject({ username: dora.name, read_at: 0 });
  expect((await social.groupList(dora.token)).groups).toMatchObject([{ unread: 0, last: null }]);
  const [hello] = await texts(dora, id);
  expect(hello).toMatch(/^Anna\d+ added Dora\d+$/);
  const { message: blind } = await social.groupSend(dora.token, id, 'what?', { reply_to: early.id });
  expect(blind).toMatchObject({ text: 'what?', reply: null });
  await social.blockUser(carl.token, { username: anna.name }, true);
  // Being blocked looks as if the other were gone.
  for (const gone of [carl.id, 'nobody']) {
    await expect(social.groupAdd(anna.token, id, [gone])).rejects.toThrow('User not found');
    await expect(social.groupCreate(anna.token, 'More', [gone])).rejects.toThrow('User not found');
  }
  await expect(social.groupCreate(carl.token, 'Ours', [anna.id])).rejects.toThrow(/can't add/);
});

test('an answer to somebody whose account is gone since goes out without the quote', async () => {
  const { ben, carl, id } = await table();
  const { message } = await social.groupSend(carl.token, id, 'who brings what?');
  await social.deleteAccount(carl.token, { password: PASSWORD });
  const answer = await social.groupSend(ben.token, id, 'mangoes', { reply_to: message.id });
  expect(answer.message).toMatchObject({ text: 'mangoes', reply: null });
});

test('strangers reach nobody through a group who is private, or has left one of theirs', async () => {
  const { anna, ben, id } = await table();
  const [noor, kabir] = [await newPhone(server, 'Noor'), await newPhone(server, 'Kabir')];
  const add = () => social.groupCreate(kabir.token, 'Hello', [noor.id]);
  await social.setPrivacy(noor.token, true);
  await expect(add()).rejects.toThrow(/^You can't add Noor\d*\.$/);
  await expect(social.groupAdd(anna.token, id, [noor.id])).rejects.toThrow(/can't add/);
  // Somebody who was let in as a follower isn't a stranger.
  await social.follow(anna.token, { username: noor.name }, true);
  await social.followRespond(noor.token, { username: anna.name }, true);
  await social.groupAdd(anna.token, id, [noor.id]);

  await social.setPrivacy(noor.token, false);
  await social.groupLeave(noor.token, (await add()).group.group_id);
  await expect(add()).rejects.toThrow(/can't add/);
  await social.dmSend(noor.token, { username: kabir.name, text: 'Now you may' });
  await add();
  // Friends come back.
  await social.groupLeave(ben.token, id);
  await social.groupAdd(anna.token, id, [ben.id]);
});

test('no stranger among the admins brings somebody back into a group that they left, not even who made it', async () => {
  const [maker, ben, carl, dora] = (await Promise.all(
    ['Anna', 'Ben', 'Carl', 'Dora'].map((name) => newPhone(server, name)),
  )) as [Phone, Phone, Phone, Phone];
  const { group } = await social.groupCreate(maker.token, 'Sunday table', [ben.id, carl.id, dora.id]);
  const id = group.group_id;
  for (const admin of [ben, carl]) await social.groupAdmin(maker.token, id, admin.id);
  for (const leaver of [dora, maker]) {
    await social.groupLeave(leaver.token, id);
    await expect(social.groupAdd(ben.token, id, [leaver.id])).rejects.toThrow(/can't add/);
    // Another group is another matter, and people may be added again by those they follow.
    await social.groupCreate(ben.token, 'Another', [leaver.id]);
    await social.follow(leaver.token, { username: carl.name }, true);
    await social.groupAdd(carl.token, id, [leaver.id]);
  }
});

test('what somebody mutes or clears is told to their own phones only, so that all badges agree', async () => {
  const { anna, ben, id } = await table();
  const tablet = await secondPhone(server, ben);
  const { thread_id } = await social.dmOpen(ben.token, { username: anna.name });
  for (const change of [
    () => social.groupSilence(ben.token, id, true),
    () => social.groupClear(ben.token, id),
    () => social.dmFlag(ben.token, thread_id ?? '', { muted_msgs: true }),
  ]) {
    await change();
    expect([await tablet.heard(), await ben.heard(), await anna.heard()]).toMatchObject([[{}], [], []]);
  }
});

test('what somebody has cleared away is still taken back by the id that their phone gave it, and by nobody else', async () => {
  const { anna, ben, carl, id } = await table();
  await social.groupSend(anna.token, id, 'oops', { client_id: 'c1' });
  await social.groupClear(anna.token, id);
  const { messages, cleared_to = 0 } = await social.groupOpen(anna.token, id);
  expect([messages, cleared_to > 0]).toEqual([[], true]);
  await social.groupUnsendSent(ben.token, id, 'c1');
  expect((await texts(carl, id)).at(-1)).toBe('oops');
  // It may not have arrived at all.
  for (const sent of ['c1', 'c2']) await social.groupUnsendSent(anna.token, id, sent);
  expect((await texts(carl, id)).at(-1)).toBe('');
});

test('whoever leaves is missed, the last admin is followed by the oldest member, and a deleted group is gone', async () => {
  const { anna, ben, carl, id } = await table();
  await social.groupSend(anna.token, id, 'bye');
  await social.groupClear(ben.token, id);
  await social.groupSilence(ben.token, id, true);
  expect((await social.groupList(ben.token)).groups).toMatchObject([
    { last: null, unread: 0, muted_msgs: true },
  ]);
  expect([await texts(ben, id), (await texts(carl, id)).at(-1)]).toEqual([[], 'bye']);

  // The second time as after a lost answer.
  await social.groupLeave(anna.token, id);
  await social.groupLeave(anna.token, id);
  expect(await texts(ben, id)).toEqual([expect.stringMatching(/^Anna\d+ left$/)]);
  expect((await social.groupOpen(ben.token, id)).group).toMatchObject({ is_admin: true });
  expect((await social.groupOpen(carl.token, id)).group).toMatchObject({ is_admin: false });
  await expect(social.groupDelete(carl.token, id)).rejects.toThrow(/Only admins/);
  await carl.heard();
  await social.groupDelete(ben.token, id);
  expect(await carl.heard()).toEqual([{ type: 'group', group_id: id }]);
  expect(await social.groupList(carl.token)).toEqual({ groups: [] });
});
