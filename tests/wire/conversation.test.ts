import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { AuthClient } from '#/authClient';
import type * as Config from '#/config';
import type { PollReply } from '#/contract/events';
import type * as Direct from '#/lib/chat/conversation/direct';
import type * as Open from '#/lib/chat/conversation/open';
import type { ChatRow, DirectChat, GroupChat } from '#/lib/chat/conversation/types';
import type * as Incoming from '#/lib/chat/incomingBus';
import type * as List from '#/lib/chat/list/chatList';
import { pause } from '#/lib/pause';
import type * as Block from '#/lib/profiles/block';
import type * as ChatWith from '#/lib/profiles/chatWith';
import type * as PersonPage from '#/lib/profiles/personPage';
import type * as Calls from '#/screens/shell/calls';
import type * as Core from '#/screens/shell/core';
import { social } from '#/social';
import { friends, type Phone } from './phone';
import { startProxy } from './proxy';
import { withServer } from './server';
import './xhr';

vi.mock('#/platform/appState', () => ({ activity: () => 'active', onActivity: () => () => undefined }));

const photo = () => ({
  uri: URL.createObjectURL(new Blob([`photo ${Math.random()}`])),
  mimeType: 'image/png',
});
vi.mock('#/platform/picker', () => ({
  mayStaySilent: false,
  openLibrary: async () => [photo(), photo()],
}));

// There is no microphone here, without which nobody is rung.
vi.mock('#/platform/recorder', async (load) => ({ ...(await load<object>()), whyNoRecording: () => null }));

const server = withServer();
let network: Awaited<ReturnType<typeof startProxy>>;
beforeAll(async () => {
  network = await startProxy(server.address);
});
afterAll(() => network.close());

/** The client's modules as one phone has them: what they hold in memory is gone with the next start. */
async function start({ token, id, name }: Phone) {
  vi.resetModules();
  const { setServerUrl } = (await import('#/config')) as typeof Config;
  const { DIRECT_RULES } = (await import('#/lib/chat/conversation/direct')) as typeof Direct;
  const chats = (await import('#/lib/chat/conversation/open')) as typeof Open;
  const { chatList } = (await import('#/lib/chat/list/chatList')) as typeof List;
  const { createChatWith } = (await import('#/lib/profiles/chatWith')) as typeof ChatWith;
  const { blockPerson } = (await import('#/lib/profiles/block')) as typeof Block;
  const { createPersonPage } = (await import('#/lib/profiles/personPage')) as typeof PersonPage;
  const calls = (await import('#/screens/shell/calls')) as typeof Calls;
  const { createShellCore } = (await import('#/screens/shell/core')) as typeof Core;
  const { emitIncomingDm } = (await import('#/lib/chat/incomingBus')) as typeof Incoming;
  await setServerUrl(network.address);
  DIRECT_RULES.retryEvery = 60;
  let running = true;
  const me = { token, username: name };
  const used = new Set<object>();

  async function poll(cursor: number): Promise<number> {
    const query = `user_id=${id}&after=${cursor}&wait=1`;
    const reply = await fetch(`${network.address}/poll?${query}`, { headers: { 'X-Auth-Token': token } });
    const batch = (await reply.json()) as PollReply;
    for (const event of batch.events) {
      if (running && event.type === 'group') chats.groupChanged(token, event.group_id);
      if (!running || event.type !== 'dm') continue;
      if (event.message && event.from !== id) emitIncomingDm(event);
      else chats.directChanged(token, event.thread_id);
    }
    return batch.cursor;
  }
  void (async () => {
    for (let cursor = -1; running;) cursor = await poll(cursor).catch(() => pause(20).then(() => cursor));
  })();

  return {
    with(peer: Phone) {
      const chat = chats.directChat(me, { thread_id: null, user: whom(peer) });
      used.add(chat);
      return chat;
    },
    group(id: string) {
      const chat = chats.groupChat(me, id);
      used.add(chat);
      return chat;
    },
    hasUnsent: () => chats.hasUnsent(token),
    /** What the last run left goes out without a look into the chats. */
    begin() {
      chats.sendLeftovers(me);
      void chatList(token).load();
    },
    dress: (peer: Phone, theme: string) => createChatWith(token, whom(peer)).dress({ theme, font: null }),
    profile: (peer: Phone) => createPersonPage(token, whom(peer)),
    block: (peer: Phone) => blockPerson(token, whom(peer)),
    /** Rings until the answer is called; nobody picks up. */
    async call(peer: Phone) {
      const core = createShellCore({ session: { token, user: { user_id: id, username: name } } } as never);
      await calls.startCall(core, { thread_id: null, user: whom(peer) }, false);
      const call = core.calls.get().directCall;
      return async () => {
        calls.hangUpCall(core);
        if (call) await calls.writeCallLog(core, { video: false, connected: false, peer: call.peer });
      };
    },
    /** As when the system ends the app. */
    kill() {
      running = false;
      for (const chat of used) (chat as { stop(): void }).stop();
    },
  };
}

const whom = ({ id, name }: Phone) => ({ user_id: id, username: name });
const take = () => ({
  seconds: 2,
  file: Promise.resolve({ uri: URL.createObjectURL(new Blob(['voice'])), mimeType: 'audio/webm' }),
});
const shown = (chat: DirectChat | GroupChat) => chat.get().rows.map(({ kind, text }) => text || kind);
const numbers = (count: number) => Array.from({ length: count }, (_, index) => index);

test('with a broken network, switched chats and a restart each message arrives once, where it belongs', async () => {
  const [anna, ben, carl] = await friends(server, 'Anna', 'Ben', 'Carl');
  let annas = await start(anna);
  const bens = await start(ben);
  const failed = new Set<string>();
  const follow = (chat: DirectChat) => {
    const note = (rows: ChatRow[]) =>
      rows.forEach(({ state, text }) => state === 'failed' && failed.add(text));
    chat.subscribe(() => note(chat.get().rows));
    // One may fail, and go again, before its bubble has landed.
    chat.flying.subscribe(() => note(chat.flying.get()));
    return chat;
  };
  const cutting = (async () => {
    for (let cut = 0; cut < 30; cut += 1) {
      await pause(30 + Math.random() * 60);
      await network.cut(Math.random() * 20);
    }
  })();

  const answers = follow(bens.with(anna));
  answers.open();
  let attached = Promise.resolve();
  for (let part = 0; part < 4; part += 1) {
    const [toBen, toCarl] = [follow(annas.with(ben)), follow(annas.with(carl))];
    for (let turn = 0; turn < 25; turn += 1) {
      const [chat, name] = turn % 5 === 0 ? [toCarl, 'carl'] : [toBen, 'ben'];
      const close = chat.open();
      chat.send(`to ${name} ${part * 25 + turn}`, turn % 2 === 0);
      answers.send(`to anna ${part * 25 + turn}`);
      if (turn === 10) toBen.sendVoice(take());
      if (turn === 15 && part !== 1) {
        // Nobody picks more while the last pictures are on their way.
        await attached;
        attached = toBen.attach('gallery');
      }
      await pause(10);
      close();
    }
    if (part !== 1) continue;
    annas.kill();
    annas = await start(anna);
    attached = Promise.resolve();
  }
  await cutting;

  const toBen = follow(annas.with(ben));
  const toCarl = follow(annas.with(carl));
  toBen.open();
  toCarl.open();
  const all = [toBen, toCarl, answers];
  await vi.waitFor(
    async () => {
      const left = all.flatMap((chat) => {
        const waiting = chat.get().rows.filter((row) => row.state);
        waiting.filter(({ state }) => state === 'failed').forEach(chat.retry);
        return waiting.map(({ kind, text, state }) => `${kind} ${text} ${state}`);
      });
      expect(left).toEqual([]);
      for (const chat of all) await chat.loadOlder();
      expect(all.map((chat) => chat.get().older)).toEqual(['all', 'all', 'all']);
      expect(shown(toBen)).toEqual(shown(answers));
    },
    { timeout: 150_000, interval: 200 },
  );
  annas.kill();
  bens.kill();

  const kinds = (name: string) => shown(toBen).filter((text) => text === name);
  expect([kinds('voice').length, kinds('image').length]).toEqual([4, 6]);
  const texts = shown(toBen).filter((text) => text.startsWith('to '));
  const sent = numbers(100).flatMap((turn) => [
    `to anna ${turn}`,
    ...(turn % 5 === 0 ? [] : [`to ben ${turn}`]),
  ]);
  expect([...texts].sort()).toEqual(sent.sort());
  expect(shown(toCarl)).toEqual(expect.arrayContaining(numbers(20).map((turn) => `to carl ${turn * 5}`)));
  expect(shown(toCarl)).toHaveLength(20);

  // What never failed stands in the order in which it was written.
  const smooth = texts.filter((text) => !failed.has(text));
  for (const name of ['ben', 'anna']) {
    const turns = smooth.filter((text) => text.includes(name)).map((text) => Number(text.split(' ')[2]));
    expect(turns).toEqual([...turns].sort((one, other) => one - other));
  }
  expect(smooth.length).toBeGreaterThan(20);
  expect(failed.size).toBeGreaterThan(0);
}, 240_000);

test('names that change hands reach and show nobody else, in open chats, offline and after a restart', async () => {
  const [maya, noor, sam, olga] = await friends(server, 'Maya', 'Noor', 'Sam', 'Olga');
  // What Maya's phone has on show stays as it was: it knows them by their old names.
  const client = new AuthClient(server.address);
  let phone = await start(maya);
  const both = () => [phone.with(noor), phone.with(sam)] as const;
  const write = (when: string) =>
    both().forEach((chat, at) => chat.send(`to ${at ? 'Sam' : 'Noor'} ${when}`));
  both().forEach((chat) => chat.open());
  write('before');
  const waits = () => both().flatMap((chat) => chat.get().rows.filter(({ state }) => state));
  await vi.waitFor(
    () => expect([waits(), both().map(shown)]).toEqual([[], [['to Noor before'], ['to Sam before']]]),
    15_000,
  );

  const offline = network.cut(1_500);
  write('offline');
  phone.with(olga).send('the first words');
  await client.usernameChange(noor.token, `${noor.name}x`);
  await client.usernameChange(sam.token, noor.name);
  write('with the names changed');
  await pause(300);
  phone.kill();
  await client.usernameChange(noor.token, sam.name);
  await offline;

  phone = await start(maya);
  phone.begin();
  const heard = async (person: Phone) =>
    (await social.dmPeek(person.token, { username: maya.name })).messages.map(({ text }) => text);
  const texts = (name: string) =>
    ['before', 'offline', 'with the names changed'].map((when) => `to ${name} ${when}`);
  await vi.waitFor(
    async () => {
      expect((await heard(noor)).sort()).toEqual(texts('Noor').sort());
      expect((await heard(sam)).sort()).toEqual(texts('Sam').sort());
      expect(await heard(olga)).toEqual(['the first words']);
    },
    { timeout: 20_000, interval: 200 },
  );

  both().forEach((chat) => chat.open());
  await Promise.all([phone.dress(noor, 'ocean'), social.setNickname(maya.token, whom(sam), 'Sammy')]);
  for (const { token, id } of [noor, sam])
    await social.dmSend(token, { username: maya.name, text: id === noor.id ? 'I am Noor' : 'I am Sam' });
  const looks = () =>
    both().map((chat) => {
      const { head, theme } = chat.get();
      return [shown(chat).at(-1), head.peer.username, head.peer.nickname, theme];
    });
  await vi.waitFor(
    async () => {
      await Promise.all(both().map((chat) => chat.refresh()));
      expect(looks()).toEqual([
        ['I am Noor', sam.name, null, 'ocean'],
        ['I am Sam', noor.name, 'Sammy', 'default'],
      ]);
    },
    { timeout: 15_000, interval: 200 },
  );

  await Promise.all([noor.heard(), sam.heard()]);
  const endCall = await phone.call(noor);
  const page = phone.profile(sam);
  await page.load();
  expect(await page.setFollowing(false)).toBe(true);
  const rang = async (person: Phone) => (await person.heard()).some(({ type }) => type === 'call_invite');
  expect([await rang(noor), await rang(sam)]).toEqual([true, false]);
  await endCall();
  expect((await heard(noor)).at(-1)).toBe('Missed voice call');
  expect((await heard(sam)).at(-1)).toBe('I am Sam');
  const follows = async (person: Phone) => {
    const profile = await social.profile(maya.token, { username: '', user_id: person.id });
    return !profile.unavailable && profile.is_following;
  };
  expect([await follows(noor), await follows(sam)]).toEqual([true, false]);
  await phone.block(noor);
  expect((await social.blockedList(maya.token)).users.map(({ user_id }) => user_id)).toEqual([noor.id]);
  phone.kill();
}, 60_000);

test('what people write in a group at once is there once, in one order for all; who is removed sees it', async () => {
  const people = await friends(server, 'Anna', 'Ben', 'Carl', 'Dora');
  const [anna, ben, , dora] = people;
  const { group } = await social.groupCreate(
    anna.token,
    'Trip',
    people.slice(1).map(({ id }) => id),
  );
  const phones: Awaited<ReturnType<typeof start>>[] = [];
  for (const person of people) phones.push(await start(person));
  const chats = phones.map((phone) => phone.group(group.group_id));
  chats.forEach((chat) => chat.open());

  const cutting = (async () => {
    for (let cut = 0; cut < 8; cut += 1) await pause(60).then(() => network.cut(10));
  })();
  for (const turn of numbers(15)) {
    chats.forEach((chat, index) => chat.send(`${index} says ${turn}`));
    await pause(20);
  }
  await cutting;
  const lines = (chat: GroupChat) =>
    shown(chat)
      .join('\n')
      .split('\n')
      .filter((line) => line.includes('says'));
  await vi.waitFor(
    async () => {
      for (const chat of chats) {
        await chat.refresh();
        // What couldn't be sent stands in the field again.
        if (chat.typed()) chat.send(chat.typed());
      }
      expect(chats.map((chat) => lines(chat).length)).toEqual([60, 60, 60, 60]);
      for (const chat of chats) expect(shown(chat)).toEqual(shown(chats[0]!));
    },
    { timeout: 25_000, interval: 200 },
  );
  expect(new Set(lines(chats[0]!)).size).toBe(60);

  phones[3]!.begin();
  chats[3]!.sendVoice(take());
  expect(phones[3]!.hasUnsent()).toBe(true);
  await vi.waitFor(() => expect(phones[3]!.hasUnsent()).toBe(false), 15_000);
  await social.groupRemove(anna.token, group.group_id, dora.id);
  await vi.waitFor(() => expect(chats[3]!.get().phase).toBe('gone'), 15_000);
  chats[3]!.send('still here?');
  const answered = () => [chats[3]!.typed(), chats[3]!.get().status];
  await expect.poll(answered).toEqual(['still here?', 'Group not found']);
  expect((await social.groupOpen(ben.token, group.group_id)).messages.at(-1)?.text).not.toBe('still here?');
  // A recording stays, but nothing can be lost by logging out.
  chats[3]!.sendVoice(take());
  await vi.waitFor(() => expect(chats[3]!.get().rows.at(-1)?.state).toBe('failed'), 15_000);
  expect(phones[3]!.hasUnsent()).toBe(false);
  phones.forEach((phone) => phone.kill());
}, 240_000);
