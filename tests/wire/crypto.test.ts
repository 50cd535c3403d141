import { beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { post } from '#/api/request';
import type { DmMessage } from '#/contract/chat';
import type { SessionReply } from '#/contract/auth';
import { deviceKeys, onKeyChange } from '#/crypto/directory';
import { dmContext, groupContext } from '#/crypto/envelope';
import { decryptMessages, onMoreDecrypted } from '#/crypto/messages';
import { initE2EE, lockE2EE, me, shutdownE2EE, whenReady } from '#/crypto/state';
import { failedOpenings, refetchTimes } from '#/crypto/tables';
import { dropSecret, getSecret } from '#/tokenStore';
import { b64, newDevice, sealMessage, type Device } from '../sealing';
import { withServer } from './server';

const server = withServer();
let anna: SessionReply;
let ben: SessionReply;
let chat: string;
/** An older phone of Ben's, which still seals its messages. */
let benPhone: Device;

beforeAll(async () => {
  anna = await server.newAccount('Anna');
  ben = await server.newAccount('Ben');
  chat = dmContext(anna.user.user_id, ben.user.user_id);
  benPhone = newDevice(ben.user.user_id);
  await publish(ben, benPhone);
  await initE2EE(anna.token, anna.user.user_id);
});

async function publish({ token }: SessionReply, { id, publicKey }: Device) {
  await post('/keys/publish', { token, device_id: id.split(':')[1] ?? '', key: b64(publicKey) });
}

/** What the server lists for a user, once what was on its way is there. */
async function published({ user }: SessionReply) {
  await vi.waitFor(async () => expect(await listed(user.user_id)).not.toHaveLength(0), 15_000);
  return listed(user.user_id);
}
async function listed(userId: string) {
  return (await post('/keys/get', { token: ben.token, user_ids: [userId] })).keys[userId] ?? [];
}

let count = 0;
function message(fields: Partial<DmMessage> = {}): DmMessage {
  count += 1;
  return { id: `m${count}`, from: 'them', kind: 'text', text: '', created_at: count, ...fields } as DmMessage;
}
async function annasPhone() {
  const { myId, id } = await whenReady();
  return { id: myId, publicKey: Buffer.from(id.pk) };
}
async function seal(content: unknown, context = chat, sender = benPhone) {
  return sealMessage(content, context, sender, [newDevice(anna.user.user_id), await annasPhone()]);
}
async function read(enc: DmMessage['enc'], context = chat) {
  const [opened] = await decryptMessages([message({ enc })], context);
  return opened?.undecryptable ? null : opened?.text;
}

describe("a phone's keys", () => {
  test('are made once, published, and found again after signing out', async () => {
    const [first, second] = await Promise.all([
      initE2EE(anna.token, anna.user.user_id),
      initE2EE(anna.token, anna.user.user_id),
    ]);
    expect(second).toBe(first);
    expect(await published(anna)).toEqual([{ device_id: first.device, key: b64(first.id.pk) }]);

    lockE2EE();
    expect(me()).toBeUndefined();
    await expect(whenReady()).rejects.toThrow('Private messaging is not ready yet');
    const again = await initE2EE(anna.token, anna.user.user_id);
    expect([again.device, again.id.pk]).toEqual([first.device, first.id.pk]);
  });

  test('are replaced together when half of them is lost, and revoked with the account', async () => {
    const cleo = await server.newAccount('Cleo');
    const id = cleo.user.user_id;
    const first = await initE2EE(cleo.token, id);
    lockE2EE();
    await dropSecret(`e2ee.dev.${id}`);
    const second = await initE2EE(cleo.token, id);
    expect(second.device).not.toBe(first.device);
    expect(second.id.pk).not.toEqual(first.id.pk);
    await vi.waitFor(async () => expect(await listed(id)).toHaveLength(2), 15_000);

    await shutdownE2EE(cleo.token, id);
    expect((await listed(id)).map((device) => device.device_id)).toEqual([first.device]);
    expect(await getSecret(`e2ee.sk.${id}`)).toBe('');
    await initE2EE(anna.token, anna.user.user_id);
  });

  test('of someone else stay those that were seen first', async () => {
    const told: string[] = [];
    const stop = onKeyChange((userId) => told.push(userId));
    const userId = ben.user.user_id;
    const tablet = newDevice(userId, 'tablet');
    await deviceKeys([userId], -1);
    await publish(ben, tablet);
    // Another tab has met somebody meanwhile.
    const pins = () => JSON.parse(localStorage.getItem('morvex.e2ee.pins') ?? '{}') as Record<string, string>;
    localStorage.setItem('morvex.e2ee.pins', JSON.stringify({ ...pins(), 'met:elsewhere': 'key' }));
    await deviceKeys([userId], -1);
    expect(pins()).toMatchObject({ 'met:elsewhere': 'key', [tablet.id]: expect.any(String) as string });
    await publish(ben, newDevice(userId, 'tablet'));
    const devices = (await deviceKeys([userId], -1)).get(userId);
    stop();
    expect(devices?.find(({ id }) => id === tablet.id)?.pk).toEqual(new Uint8Array(tablet.publicKey));
    expect(told).toEqual([userId]);
  });
});

describe('a sealed message', () => {
  test('opens with all that it carries', async () => {
    const note = { k: 'audio', t: 'n'.repeat(100), by: 'anna' };
    const enc = await seal({ text: 'Hello 👋', mk: 'key', mp: 'prefix', nr: note });
    const quoted = await seal({ text: `${'q'.repeat(89)} and more` });
    const reply = { id: 'm0', from: 'me', name: 'Anna', kind: 'text', preview: '', enc: quoted } as const;
    const [opened] = await decryptMessages([message({ enc, reply })], chat);
    expect(opened).toMatchObject({
      text: 'Hello 👋',
      media_secret: { mk: 'key', mp: 'prefix', mime: '' },
      note_reply: { k: 'text', t: 'n'.repeat(80), by: 'anna' },
      reply: { preview: `${'q'.repeat(89)}…` },
      enc_n: enc.n,
    });
    expect(opened).not.toHaveProperty('enc');
    expect(opened?.reply).not.toHaveProperty('enc');
  });

  test('opens only in its conversation, from its sender, on its devices, unchanged', async () => {
    const group = groupContext('g1');
    const fresh = () => seal({ text: 'for you' }, group);
    expect(await read(await fresh(), group)).toBe('for you');
    expect(await read(await fresh(), groupContext('g2'))).toBeNull();
    expect(await read(await fresh())).toBeNull();

    const { c, ...rest } = await fresh();
    expect(await read({ ...rest, c: (c.startsWith('A') ? 'B' : 'A') + c.slice(1) }, group)).toBeNull();
    expect(await read({ ...(await fresh()), s: anna.user.user_id }, group)).toBeNull();
    expect(await read({ ...(await fresh()), v: 2 }, group)).toBeNull();
    expect(await read(await seal({ text: 'x' }, group, newDevice(ben.user.user_id)), group)).toBeNull();
    expect(await read(sealMessage({ text: 'x' }, group, benPhone, [newDevice('1')]), group)).toBeNull();
    expect(await read(await seal(null, group), group)).toBeNull();
  });

  test("opens from the sender's new phone, which is looked up once for a burst", async () => {
    // Within a second it isn't looked up again, however long the machine takes.
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const newPhone = newDevice(ben.user.user_id);
    const early = await seal({ text: 'too early' }, chat, newPhone);
    refetchTimes.clear();
    expect(await read(early)).toBeNull();
    await publish(ben, newPhone);
    failedOpenings.clear();
    expect(await read(early)).toBeNull();
    failedOpenings.clear();
    refetchTimes.clear();
    // The open chat, its stored copy and its media ask at once.
    const asked = await Promise.all([read(early), read(early), read(early)]);
    expect(asked).toEqual(['too early', 'too early', 'too early']);
  });

  test('of which the quoted photo is gone still says that it was a photo', async () => {
    const enc = sealMessage({}, chat, benPhone, []);
    const quote = { id: 'm0', from: 'me', name: 'Anna', preview: '', enc } as const;
    const previews = await decryptMessages(
      [message({ reply: { ...quote, kind: 'image' } }), message({ reply: { ...quote, kind: 'text' } })],
      chat,
    );
    expect(previews.map(({ reply }) => reply?.preview)).toEqual(['Photo', 'Message']);
  });
});

describe('a first page of sealed messages', () => {
  const page = async (texts: string[]) =>
    Promise.all(texts.map(async (text) => message({ enc: await seal({ text }) })));
  const copy = (messages: DmMessage[]) => messages.map((one) => ({ ...one }));
  const textsOf = (messages: DmMessage[]) => messages.map((one) => (one.deferred ? '…' : one.text));

  test('opens the newest at once and the rest in the background', async () => {
    const sealed = await page(['1', '2', '3', '4', '5']);
    let told = 0;
    const stop = onMoreDecrypted(() => (told += 1));
    expect(textsOf(await decryptMessages(copy(sealed), chat, { budget: 2 }))).toEqual([
      '…',
      '…',
      '…',
      '4',
      '5',
    ]);
    await vi.waitFor(() => expect(told).toBe(1), 15_000);
    expect(textsOf(await decryptMessages(copy(sealed), chat, { budget: 2 }))).toEqual([
      '1',
      '2',
      '3',
      '4',
      '5',
    ]);

    // What is newer than anything this phone knew is opened whatever the budget.
    const more = [...(await page(['-1', '0'])), ...sealed, ...(await page(['6', '7', '8']))];
    expect(textsOf(await decryptMessages(copy(more), chat, { budget: 1 }))).toEqual([
      '…',
      '0',
      '1',
      '2',
      '3',
      '4',
      '5',
      '6',
      '7',
      '8',
    ]);
    await vi.waitFor(() => expect(told).toBe(2), 15_000);
    stop();
  });

  test('is not loaded again for messages that never open', async () => {
    const lost = () => message({ enc: sealMessage({ text: 'x' }, chat, benPhone, []) });
    let told = 0;
    const stop = onMoreDecrypted(() => (told += 1));
    await decryptMessages([lost(), lost(), lost()], chat, { budget: 1 });
    await new Promise((resolve) => setTimeout(resolve, 900));
    stop();
    expect(told).toBe(0);
  });
});
