import { afterEach, describe, expect, test, vi } from 'vitest';
import { AuthClient } from '#/authClient';
import type { SessionReply } from '#/contract/auth';
import type { PollEvent, PollReply } from '#/contract/events';
import { social } from '#/social';
import { suspend } from '../../server/people/standing';
import { skip } from '../later';
import { PASSWORD } from '../server';
import { withServer } from './server';

/** Long enough for what is done while it rings, also on a busy machine. */
const RING_SECONDS = 6;
const server = withServer({ ringSeconds: RING_SECONDS });
afterEach(() => void vi.useRealTimers());

/** An app that listens as a phone does, and tells the calls' events that came since it was last asked. */
async function open(account: SessionReply, page?: string) {
  const { token, user } = account;
  const headers = { 'X-Auth-Token': token, ...(page && { 'X-Page': page }) };
  const ask = async (after: number, wait: number): Promise<PollReply> => {
    const query = `user_id=${user.user_id}&after=${after}&wait=${wait}`;
    const reply = await fetch(`${server.address}/poll?${query}`, { headers });
    return (await reply.json()) as PollReply;
  };
  let { cursor, events: told } = await ask(-1, 0);
  const heard = async (wait = 0): Promise<PollEvent[]> => {
    const batch = await ask(cursor, wait);
    cursor = batch.cursor;
    return batch.events.filter(({ type }) => /call|signal/.test(type));
  };
  return { account, token, id: user.user_id, name: user.username, told, heard };
}
type App = Awaited<ReturnType<typeof open>>;

async function two(tag: string) {
  const [anna, bodil] = await Promise.all([
    server.newAccount(`Anna${tag}`),
    server.newAccount(`Bodil${tag}`),
  ]);
  return { anna: await open(anna), bodil: await open(bodil) };
}
async function secondApp({ name }: App) {
  const reply = await new AuthClient(server.address).login(name, PASSWORD);
  return open(reply as SessionReply);
}
const call = async (from: App, to: App, video = false) =>
  (await social.callInvite(from.token, { to_username: to.name, video })).room;

describe('a call between two people', () => {
  test('rings, is answered on one of two devices, carries signals in order and ends for the other side', async () => {
    const { anna, bodil } = await two('one');
    const tablet = await secondApp(bodil);
    const room = await call(anna, bodil, true);
    const invite = { type: 'call_invite', room, video: true, from: { username: anna.name } };
    expect(await bodil.heard()).toMatchObject([invite]);
    expect(await tablet.heard()).toMatchObject([invite]);
    expect((await secondApp(bodil)).told, 'an app that begins while it rings').toMatchObject([invite]);

    const offer = { type: 'offer', sdp: 'v=0' } as const;
    await expect(social.rtcSignal(anna.token, room, 'offer', offer)).rejects.toThrow(/answered/);
    await expect(social.callAccept(anna.token, room)).rejects.toThrow(/ended/);

    await social.callAccept(bodil.token, room);
    expect(await anna.heard()).toEqual([{ type: 'call_accept', room }]);
    expect(await tablet.heard()).toEqual([{ type: 'call_end', room }]);
    expect(await bodil.heard()).toEqual([]);
    await expect(social.callAccept(tablet.token, room)).rejects.toThrow(/another device/);
    await expect(social.callHangup(tablet.token, room)).rejects.toThrow(/ended/);

    await social.rtcSignal(anna.token, room, 'offer', offer, anna.id);
    for (const sdpMid of ['0', '1', '2']) await social.rtcSignal(anna.token, room, 'ice', { sdpMid });
    expect(await bodil.heard()).toEqual([
      { type: 'signal', room, kind: 'offer', payload: offer },
      ...['0', '1', '2'].map((sdpMid) => ({ type: 'signal', room, kind: 'ice', payload: { sdpMid } })),
    ]);
    await expect(social.rtcSignal(anna.token, room, 'offer', offer, bodil.id)).rejects.toThrow(/somebody/);

    await social.callHangup(bodil.token, room);
    expect(await anna.heard()).toEqual([{ type: 'call_end', room }]);
    await expect(social.rtcSignal(anna.token, room, 'offer', offer)).rejects.toThrow(/ended/);
  });

  test('is refused with a sentence, and a stranger to it can do nothing', async () => {
    const { anna, bodil } = await two('two');
    const carl = await open(await server.newAccount('Carltwo'));
    await expect(call(anna, anna)).rejects.toThrow(/yourself/);
    await expect(social.callInvite(anna.token, { to_username: 'nobody.at.all' })).rejects.toThrow(
      /not found/,
    );

    const room = await call(anna, bodil);
    await expect(call(bodil, anna)).rejects.toThrow(/calling you/);
    await expect(social.callAccept(carl.token, room)).rejects.toThrow(/ended/);
    await expect(social.callHangup(carl.token, room)).rejects.toThrow(/ended/);
    await social.callHangup(bodil.token, room, 'busy');
    expect(await anna.heard()).toEqual([{ type: 'call_end', room }]);

    await social.blockUser(bodil.token, { username: anna.name }, true);
    await expect(call(anna, bodil)).rejects.toThrow('User not found');
    await expect(call(bodil, anna)).rejects.toThrow(/You blocked/);
  });

  test('rings out on both sides, and unheard where calls are muted', async () => {
    const { anna, bodil } = await two('three');
    const room = await call(anna, bodil);
    await bodil.heard();
    expect(await anna.heard(RING_SECONDS + 3)).toEqual([{ type: 'call_end', room }]);
    expect(await bodil.heard()).toEqual([{ type: 'call_end', room }]);

    const { thread_id } = await social.dmOpen(bodil.token, { username: anna.name });
    await social.dmFlag(bodil.token, thread_id!, { muted_calls: true });
    const unheard = await call(anna, bodil);
    expect(await anna.heard(RING_SECONDS + 3)).toEqual([{ type: 'call_end', room: unheard }]);
    expect(await bodil.heard()).toEqual([]);
  });

  test('ends when an app is started anew or falls silent for a minute, and when somebody is suspended', async () => {
    const { anna, bodil } = await two('four');
    const first = await call(anna, bodil);
    await social.callAccept(bodil.token, first);
    await bodil.heard();
    const reloaded = await open(anna.account);
    expect(await bodil.heard()).toEqual([{ type: 'call_end', room: first }]);

    const second = await call(reloaded, bodil);
    await social.callAccept(bodil.token, second);
    await bodil.heard();
    skip(40_000);
    await bodil.heard();
    skip(30_000);
    expect(await bodil.heard(3)).toEqual([{ type: 'call_end', room: second }]);

    const third = await call(reloaded, bodil);
    await social.callAccept(bodil.token, third);
    await reloaded.heard();
    suspend(server.app, bodil.id, 'Insults');
    expect(await reloaded.heard(3)).toEqual([{ type: 'call_end', room: third }]);
  });

  test('goes on when the server’s clock is set forward', async () => {
    const { anna, bodil } = await two('set');
    await social.callAccept(bodil.token, await call(anna, bodil));
    await Promise.all([anna.heard(), bodil.heard()]);
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_600_000 });
    expect(await Promise.all([anna.heard(1), bodil.heard(1)])).toEqual([[], []]);
  });

  test('ends what its caller has ringing elsewhere, and nothing that was answered', async () => {
    const { anna, bodil } = await two('busy');
    const carl = await open(await server.newAccount('Carlbusy'));
    const [tablet, laptop] = [await secondApp(anna), await secondApp(anna)];
    const answered = await call(tablet, carl);
    await social.callAccept(carl.token, answered);
    const first = await call(anna, bodil);
    for (const app of [anna, carl, tablet, bodil]) await app.heard();

    const second = await call(laptop, bodil);
    const end = { type: 'call_end', room: first };
    expect(await anna.heard()).toEqual([end]);
    expect(await bodil.heard()).toMatchObject([end, { type: 'call_invite', room: second }]);
    expect(await carl.heard()).toEqual([]);
    await social.callHangup(tablet.token, answered);
  });

  test('ends when a phone in it is signed out from elsewhere', async () => {
    const { anna, bodil } = await two('gone');
    const room = await call(anna, bodil);
    await social.callAccept(bodil.token, room);
    await anna.heard();
    await new AuthClient(server.address).logout(bodil.token);
    expect(await anna.heard(3)).toEqual([{ type: 'call_end', room }]);
  });
});

describe('two tabs of one session', () => {
  /** A call as the page of that name makes it. */
  const as = (page: string) => async (path: string, body: object) => {
    const headers = { 'Content-Type': 'application/json', 'X-Page': page };
    const reply = await fetch(`${server.address}${path}`, {
      method: 'POST',
      headers,
      body: JSON.stringify(body),
    });
    return reply.status;
  };

  test('are two parties: one answers, the other falls silent and can cut nothing', async () => {
    const { anna, bodil } = await two('nine');
    const [first, second] = [await open(bodil.account, 'first'), await open(bodil.account, 'second')];
    const { token } = bodil;
    const room = await call(anna, bodil);
    for (const tab of [first, second]) expect(await tab.heard()).toHaveLength(1);
    expect(await as('first')('/call/accept', { token, room })).toBe(200);
    expect([await first.heard(), await second.heard()]).toEqual([[], [{ type: 'call_end', room }]]);
    expect(await as('second')('/call/accept', { token, room })).toBe(409);
    expect(await as('second')('/call/hangup', { token, room, reason: 'hangup' })).toBe(404);
    expect(await anna.heard()).toEqual([{ type: 'call_accept', room }]);
    expect(await as('first')('/call/hangup', { token, room, reason: 'hangup' })).toBe(200);
    expect(await anna.heard()).toEqual([{ type: 'call_end', room }]);
  });

  test('a page that was closed in a call is missed when another one begins beside it', async () => {
    const { anna, bodil } = await two('ten');
    await open(bodil.account, 'closed');
    const room = await call(anna, bodil);
    await as('closed')('/call/accept', { token: bodil.token, room });
    await anna.heard();
    await open(bodil.account, 'fresh');
    expect(await anna.heard(4)).toEqual([{ type: 'call_end', room }]);
  });
});

describe('a call in a group', () => {
  async function group(tag: string) {
    const { anna, bodil } = await two(tag);
    const carl = await open(await server.newAccount(`Carl${tag}`));
    const members = [bodil.id, carl.id];
    const { group_id } = (await social.groupCreate(anna.token, 'Choir', members)).group;
    for (const app of [anna, bodil, carl]) await app.heard();
    return { anna, bodil, carl, group_id };
  }

  test('rings the members, connects those who come, and ends with the last one', async () => {
    const { anna, bodil, carl, group_id } = await group('five');
    expect(await social.groupCallState(bodil.token, group_id)).toMatchObject({ active: false, count: 0 });
    await expect(social.groupCallJoin(bodil.token, group_id)).rejects.toThrow(/ended/);
    const started = { peers: [], video: true, is_admin: true, forced_mute: false };
    expect(await social.groupCallStart(anna.token, group_id, true)).toEqual(started);
    const from = { username: anna.name };
    const invite = { type: 'group_call_invite', group_id, name: 'Choir', video: true, from };
    expect(await bodil.heard()).toMatchObject([invite]);
    expect(await carl.heard()).toMatchObject([invite]);

    // Starting a call that runs joins it as it is.
    const joined = await social.groupCallStart(bodil.token, group_id, false);
    expect(joined).toMatchObject({ peers: [{ username: anna.name }], video: true, is_admin: false });
    expect(await anna.heard()).toMatchObject([{ type: 'group_call_join', user: { username: bodil.name } }]);
    expect(await social.groupCallState(carl.token, group_id)).toEqual({
      active: true,
      in_call: false,
      video: true,
      count: 2,
    });

    await social.groupCallSignal(bodil.token, group_id, anna.id, 'meta', { front: false });
    const meta = { type: 'group_signal', group_id, from: bodil.id, kind: 'meta', payload: { front: false } };
    expect(await anna.heard()).toEqual([meta]);
    await expect(
      social.groupCallSignal(bodil.token, group_id, carl.id, 'meta', { front: false }),
    ).rejects.toThrow(/not in this call/);

    await social.groupCallLeave(anna.token, group_id);
    expect(await bodil.heard()).toEqual([{ type: 'group_call_leave', group_id, user_id: anna.id }]);
    await social.groupCallLeave(bodil.token, group_id);
    const end = { type: 'group_call_end', group_id };
    for (const app of [anna, bodil, carl]) expect(await app.heard()).toEqual([end]);
  });

  test('is kept in order by admins alone, whose muting lasts as long as the call', async () => {
    const { anna, bodil, carl, group_id } = await group('six');
    await social.groupCallStart(anna.token, group_id);
    await social.groupCallJoin(bodil.token, group_id);
    await social.groupCallJoin(carl.token, group_id);
    for (const app of [anna, bodil, carl]) await app.heard();

    await expect(social.groupCallKick(bodil.token, group_id, anna.id)).rejects.toThrow(/admins/);
    await social.groupCallForceMute(anna.token, group_id, bodil.id);
    expect(await bodil.heard()).toEqual([{ type: 'group_call_mute', group_id, on: true }]);
    expect(await carl.heard()).toEqual([{ type: 'group_call_muted', group_id, user_id: bodil.id, on: true }]);

    await social.groupCallLeave(bodil.token, group_id);
    expect(await social.groupCallJoin(bodil.token, group_id)).toMatchObject({ forced_mute: true });
    const muted = { type: 'group_call_muted', group_id, user_id: bodil.id, on: true };
    for (const app of [anna, carl]) expect((await app.heard()).at(-1)).toEqual(muted);
    await social.groupCallLeave(carl.token, group_id);
    await social.groupCallJoin(carl.token, group_id);
    expect(await carl.heard()).toEqual([muted]);
    for (const app of [anna, bodil]) await app.heard();

    await social.groupCallKick(anna.token, group_id, bodil.id);
    expect(await bodil.heard()).toEqual([{ type: 'group_call_kicked', group_id }]);
    expect(await carl.heard()).toEqual([{ type: 'group_call_leave', group_id, user_id: bodil.id }]);
    for (const enter of [social.groupCallJoin, social.groupCallStart]) {
      await expect(enter(bodil.token, group_id)).rejects.toThrow(/removed you/);
    }
    expect(await social.groupCallState(bodil.token, group_id)).toMatchObject({ active: false });
    for (const app of [anna, carl]) await social.groupCallLeave(app.token, group_id);
    await social.groupCallStart(bodil.token, group_id);
  });

  test('stops ringing where nobody answers, and lets go of who leaves the group or starts the app anew', async () => {
    const { anna, bodil, carl, group_id } = await group('seven');
    const end = { type: 'group_call_end', group_id };
    await social.groupCallStart(anna.token, group_id);
    await social.groupCallJoin(bodil.token, group_id);
    await carl.heard();
    expect(await carl.heard(RING_SECONDS + 3)).toEqual([end]);
    await anna.heard();

    await social.groupRemove(anna.token, group_id, bodil.id);
    expect(await anna.heard(3)).toEqual([{ type: 'group_call_leave', group_id, user_id: bodil.id }]);
    await expect(social.groupCallJoin(bodil.token, group_id)).rejects.toThrow('Group not found');

    await open(anna.account);
    expect(await social.groupCallState(carl.token, group_id)).toMatchObject({ active: false });
  });

  test('rings anew when who was alone in it calls from another app', async () => {
    const { anna, bodil, group_id } = await group('again');
    await social.groupCallStart(anna.token, group_id);
    await bodil.heard();
    const phone = await secondApp(anna);
    await social.groupCallStart(phone.token, group_id);
    const types = async (app: App) => (await app.heard()).map(({ type }) => type);
    expect(await types(bodil)).toEqual(['group_call_end', 'group_call_invite']);
    expect(await types(phone)).toEqual([]);
    await social.groupCallJoin(bodil.token, group_id);
    await social.groupCallStart(anna.token, group_id);
    expect(await types(bodil)).toEqual(['group_call_leave', 'group_call_join']);
  });

  test('is not taken for over by who hung up, called again at once and hears of the first call late', async () => {
    const { anna, bodil, group_id } = await group('redial');
    const tablet = await secondApp(anna);
    await social.groupCallStart(anna.token, group_id);
    await social.groupCallLeave(anna.token, group_id);
    await social.groupCallStart(anna.token, group_id);
    const types = async (app: App) => (await app.heard()).map(({ type }) => type);
    expect(await types(anna)).toEqual([]);
    expect(await types(tablet)).toEqual(['group_call_end']);
    expect(await types(bodil)).toEqual(['group_call_invite', 'group_call_end', 'group_call_invite']);
  });

  test('goes on for who left, is back at once, and whose goodbye comes late', async () => {
    const { anna, bodil, group_id } = await group('late');
    await social.groupCallStart(anna.token, group_id, false, 'first');
    await social.groupCallJoin(bodil.token, group_id);
    await social.groupCallStart(anna.token, group_id, false, 'second');
    await social.groupCallLeave(anna.token, group_id, 'first');
    expect(await social.groupCallState(anna.token, group_id)).toMatchObject({ in_call: true });
    await social.groupCallLeave(anna.token, group_id, 'second');
    expect(await social.groupCallState(anna.token, group_id)).toMatchObject({ in_call: false });
  });

  test('stops ringing on the other devices of who came, and where the group is gone', async () => {
    const { anna, bodil, carl, group_id } = await group('eight');
    const tablet = await secondApp(bodil);
    const end = { type: 'group_call_end', group_id };
    await social.groupCallStart(anna.token, group_id);
    for (const app of [bodil, tablet, carl]) await app.heard();
    await social.groupCallJoin(bodil.token, group_id);
    expect([await bodil.heard(), await tablet.heard()]).toEqual([[], [end]]);
    await social.groupDelete(anna.token, group_id);
    expect([...(await carl.heard()), ...(await carl.heard(1))]).toEqual([end]);
  });
});
