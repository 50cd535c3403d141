import { randomBytes } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { setAuthExpiredHandler } from '#/api/request';
import { setServerUrl } from '#/config';
import type { SessionReply } from '#/contract/auth';
import {
  clearChatMediaCache,
  MAX_PRIVATE_BYTES,
  resolveChatMedia,
  uploadChatMedia,
} from '#/crypto/chatMedia';
import { refreshMediaKey } from '#/media';
import { listCacheFiles, readFile, writeCacheFile } from '#/platform/files';
import { b64, sealFile } from '../sealing';
import { withServer } from './server';
import './xhr';

const server = withServer();
let anna: SessionReply;
let ben: SessionReply;

beforeAll(async () => {
  anna = await server.newAccount('Anna');
  ben = await server.newAccount('Ben');
});

const addressOf = (bytes: Uint8Array) => URL.createObjectURL(new Blob([bytes as Uint8Array<ArrayBuffer>]));
const failure = (work: Promise<unknown>) =>
  work.then(
    () => 'none',
    (error: Error) => error.message,
  );

async function upload(plain: Uint8Array, onProgress?: (part: number) => void) {
  const asset = { uri: addressOf(plain), mimeType: 'image/png' };
  return { asset, ...(await uploadChatMedia(anna.token, asset, onProgress)) };
}

/** The same phone in someone else's hands: nothing of the sender's is left on it. */
async function asBen() {
  await clearChatMediaCache();
  await refreshMediaKey(ben.token, ben.user.user_id);
}

test("a photo arrives whole, and no byte of it lies on the server's disk", async () => {
  const photo = Buffer.concat([Buffer.from('a very private photo '), randomBytes(200_000)]);
  const told: number[] = [];
  const { asset, ...message } = await upload(photo, (part) => told.push(part));
  expect(told.at(-1)).toBe(1);
  expect([...told].sort((a, b) => a - b)).toEqual(told);
  expect(await resolveChatMedia(message)).toBe(asset.uri);

  const { data } = server.app.settings;
  const files = readdirSync(data, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile());
  const contents = files.map((entry) => readFileSync(join(entry.parentPath, entry.name)));
  expect(contents.some((bytes) => bytes.includes('KIVOEM01'))).toBe(true);
  expect(contents.some((bytes) => bytes.includes('private photo'))).toBe(false);

  await asBen();
  const requests = vi.spyOn(globalThis, 'fetch');
  const [first, second] = await Promise.all([resolveChatMedia(message), resolveChatMedia({ ...message })]);
  expect(requests).toHaveBeenCalledOnce();
  requests.mockRestore();
  expect(second).toBe(first);
  expect(photo.equals(await readFile(first ?? ''))).toBe(true);
  expect(await listCacheFiles()).toContain(`e2ee_${message.media_id}.png`);
});

test('a photo or video goes out without the place where it was taken', async () => {
  const exif = { IFD3: { GPSLatitude: '48/1 51/1 2768/100' } };
  const photo = await sharp({ create: { width: 4, height: 2, channels: 3, background: '#a42' } })
    .withMetadata({ orientation: 6, exif })
    .jpeg()
    .toBuffer();
  const box = (name: string, inside: string) =>
    `\0\0\0${String.fromCharCode(inside.length + 8)}${name}${inside}`;
  const place = box('\xa9xyz', '\0\x12\x15\x48+48.8577+002.2950/');
  const film = box('ftyp', 'isom\0\0\0\0') + box('moov', box('udta', place));
  const video = Buffer.from(film, 'latin1');
  for (const [file, told] of [
    [photo, Buffer.from(Uint32Array.of(48, 1, 51, 1).buffer)],
    [video, '48.85'],
  ] as const) {
    const message = await upload(file);
    await asBen();
    const opened = Buffer.from(await readFile((await resolveChatMedia(message)) ?? ''));
    expect([file.includes(told), opened.includes(told), opened.length]).toEqual([true, false, file.length]);
    if (file === photo) expect(await sharp(opened).metadata()).toMatchObject({ orientation: 6 });
  }
});

describe('a file from someone else', () => {
  test('is refused with a wrong key, and can be asked for again', async () => {
    const { media_id, media_secret } = await upload(randomBytes(50));
    await asBen();
    const wrong = { ...media_secret, mk: b64(randomBytes(32)) };
    expect(await failure(resolveChatMedia({ media_id, media_secret: wrong }))).not.toBe('none');
    expect(await listCacheFiles()).toEqual([]);
    expect(await resolveChatMedia({ media_id, media_secret })).toMatch(/^blob:/);
    expect(await failure(resolveChatMedia({ media_id: 'nosuchfile', media_secret }))).toMatch(
      /^download failed \(4/,
    );
    expect(await resolveChatMedia({ media_id, media_secret: undefined })).toBeNull();
  });

  test.each([
    ['image/png', 'image/png'],
    ['video/quicktime', 'video/quicktime'],
    ['image/svg+xml', 'application/octet-stream'],
    ['text/html', 'application/octet-stream'],
    ['image/png,text/html', 'image/png'],
    ['audio/webm;codecs=opus,text/html', 'audio/webm'],
    ['', 'application/octet-stream'],
  ])('that claims to be "%s" is kept as %s, and never run', async (mime, type) => {
    const { media_id, media_secret } = await upload(Buffer.from('<script>alert(1)</script>'));
    await asBen();
    const address = await resolveChatMedia({ media_id, media_secret: { ...media_secret, mime } });
    expect((await (await fetch(address ?? '')).blob()).type).toBe(type);
  });

  test('names no path on this phone', async () => {
    const { cipher, key, prefix } = sealFile(Buffer.from('x'));
    const requests = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(cipher));
    const media_secret = { mk: b64(key), mp: b64(prefix), mime: 'x/../../y' };
    for (const media_id of ['../../shared_prefs/x', 'a/b', 'a.b', 'a'.repeat(129)]) {
      expect(await failure(resolveChatMedia({ media_id, media_secret }))).toBe('not a media id');
    }
    expect(requests).not.toHaveBeenCalled();
    await resolveChatMedia({ media_id: 'a-fine_id', media_secret });
    requests.mockRestore();
    expect(await listCacheFiles()).toContain('e2ee_a-fine_id.bin');
  });

  test('is gone with the log-out, even one that was still on its way', async () => {
    const message = await upload(randomBytes(50));
    await asBen();
    await writeCacheFile('another.txt', new Uint8Array(1), 'text/plain');
    await resolveChatMedia(message);
    await clearChatMediaCache();
    const late = resolveChatMedia(message);
    await clearChatMediaCache();
    expect(await failure(late)).not.toBe('none');
    expect(await listCacheFiles()).toEqual(['another.txt']);

    // The next account opens the same file while the first download still hangs.
    const { fetch } = globalThis;
    let goOn = () => undefined as void;
    const held = new Promise<void>((resolve) => (goOn = () => resolve()));
    const requests = vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
      await held;
      return fetch(...request);
    });
    const before = failure(resolveChatMedia(message));
    await clearChatMediaCache();
    const address = (await resolveChatMedia(message)) ?? '';
    goOn();
    expect(await before).not.toBe('none');
    requests.mockRestore();
    expect(await readFile(address)).toHaveLength(50);
  });
});

test('an upload that fails says why', async () => {
  const send = (uri: string, token = anna.token) => failure(uploadChatMedia(token, { uri }));
  expect(await send(addressOf(new Uint8Array()))).toBe('That file looks empty — pick it again');
  expect(await send(addressOf(new Uint8Array(MAX_PRIVATE_BYTES + 1)))).toBe(
    'That file is too large to send privately (max 100 MB).',
  );
  const gone = addressOf(new Uint8Array(1));
  URL.revokeObjectURL(gone);
  expect(await send(gone)).toBe('Could not read that file');

  const expired = vi.fn();
  setAuthExpiredHandler(expired);
  expect(await send(addressOf(new Uint8Array(1)), 'nobody')).toMatch(/log in again|expired/i);
  expect(expired).toHaveBeenCalledOnce();
  setAuthExpiredHandler(null);
  await setServerUrl('http://127.0.0.1:1');
  expect(await send(addressOf(new Uint8Array(1)))).toBe('Upload failed — check your connection');
  await setServerUrl(server.address);
});
