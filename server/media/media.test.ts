import { existsSync, readdirSync, statSync, symlinkSync, writeFileSync } from 'node:fs';
import { Agent, request } from 'node:http';
import { join } from 'node:path';
import { crc32 } from 'node:zlib';
import sharp from 'sharp';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import type { ChunkReply, UploadReply } from '#/contract/media';
import type { StoredPiece } from '#/contract/overlays';
import { startServer, type TestServer } from '../../tests/server';
import { deleteAccount } from '../people/standing';
import { dropFiles, keepFiles, keptPath } from './kept';
import { readRange } from './range';
import { renderCut } from './render';
import { sniff } from './sniff';
import { createMedia } from './store';
import { hasFfmpeg, lengthIn, runFfmpeg, takePoster } from './video';

let server: TestServer;
let token: string;
let key: string;
beforeAll(async () => {
  server = await startServer({ uploadLimit: 50_000 });
  const anna = await server.newAccount('Anna');
  token = anna.token;
  key = server.app.media.keyOf(anna.user.user_id);
});
afterAll(() => server.close());

type Failed = { error: string };
async function send<T>(path: string, bytes: Buffer, headers: Record<string, string> = {}, as = token) {
  const reply = await fetch(server.address + path, {
    method: 'POST',
    headers: {
      'Content-Type': 'application/octet-stream',
      'X-Auth-Token': as,
      'X-Media-Type': 'audio/mp4',
      ...headers,
    },
    body: new Uint8Array(bytes),
  });
  return { status: reply.status, ...((await reply.json()) as T & Failed) };
}
const upload = (bytes: Buffer, headers?: Record<string, string>) =>
  send<UploadReply>('/media/upload', bytes, headers);
const fetchMedia = (id: string, range?: string) =>
  fetch(`${server.address}/media/${id}?k=${key}`, { headers: range ? { Range: range } : {} });

const box = (name: string, ...inside: Buffer[]) => {
  const content = Buffer.concat(inside);
  const head = Buffer.alloc(8);
  head.writeUInt32BE(content.length + 8);
  head.write(name, 4, 'latin1');
  return Buffer.concat([head, content]);
};
const track = (kind: string) =>
  box('trak', box('hdlr', Buffer.alloc(8), Buffer.from(kind), Buffer.alloc(12)));
const mp4 = (brand: string, ...tracks: string[]) =>
  Buffer.concat([
    box('ftyp', Buffer.from(`${brand}\0\0\0\0`)),
    box('mdat', Buffer.alloc(5000, 'vide')),
    box('moov', ...tracks.map(track)),
  ]);
/** The "V_" among the sound's own bytes doesn't make it a video. */
const webm = (codec: string) =>
  Buffer.from(`\x1aE\xdf\xa3....webm........${codec}\x1fC\xb6u..V_..`, 'latin1');

describe('an upload', () => {
  test.each([
    ['sound in an MP4 file', mp4('isom', 'soun'), 'audio', 'audio/mp4'],
    ['a video whose sound comes first', mp4('isom', 'soun', 'vide'), 'video', 'video/mp4'],
    ["a phone's video", mp4('qt  ', 'vide'), 'video', 'video/quicktime'],
    ["a browser's sound", webm('A_OPUS'), 'audio', 'audio/webm'],
    ['a sound whose track has an unlucky number', webm('V_\x01A_OPUS'), 'audio', 'audio/webm'],
    ["a browser's video", webm('A_OPUS V_VP9'), 'video', 'video/webm'],
    ['a sealed file', Buffer.from('KIVOEM01<script>'), 'file', 'application/octet-stream'],
  ])('is known by its bytes: %s', async (_, bytes, kind, type) => {
    const sent = await upload(bytes);
    expect(sent).toMatchObject({ status: 200, kind });
    const back = await fetchMedia(sent.media_id);
    expect(back.headers.get('content-type')).toBe(type);
    expect(Buffer.from(await back.arrayBuffer()).equals(bytes)).toBe(true);
  });

  test.each([
    ['a page', Buffer.from('<!doctype html><script>alert(1)</script>'), 415],
    ['a drawing', Buffer.from('<svg xmlns="http://www.w3.org/2000/svg"/>'), 415],
    ['nothing', Buffer.alloc(0), 400],
    ['a video without its end', mp4('isom', 'vide').subarray(0, 3000), 415],
    [
      'a video that ends within the long head of a box',
      Buffer.concat([box('ftyp', Buffer.from('isom')), Buffer.from('\0\0\0\x01mdat')]),
      415,
    ],
    [
      'thousands of empty boxes, which would keep everybody waiting',
      Buffer.concat([
        box('ftyp', Buffer.from('isom')),
        ...Array(4000).fill(box('free')),
        mp4('isom', 'vide'),
      ]),
      415,
    ],
    ['half the head of a picture', Buffer.from('\xff\xd8\xff\xe0', 'latin1'), 400],
    ['too much', Buffer.concat([Buffer.from('KIVOEM01'), Buffer.alloc(60_000)]), 413],
  ])('is refused and leaves nothing behind: %s', async (_, bytes, status) => {
    const folders = ['media', 'uploads'].map((name) => join(server.app.settings.data, name));
    const before = folders.map((folder) => readdirSync(folder));
    expect(await upload(bytes)).toMatchObject({ status, error: expect.any(String) });
    expect(folders.map((folder) => readdirSync(folder))).toEqual(before);
  });

  test('that is too large is refused without holding up the connection', async () => {
    const agent = new Agent({ keepAlive: true, maxSockets: 1 });
    const { hostname, port } = new URL(server.address);
    const ask = (path: string, method: string, bytes?: Buffer) =>
      new Promise<number | undefined>((resolve, reject) => {
        const headers = { 'Content-Type': 'application/octet-stream', 'X-Auth-Token': token };
        const options = { agent, hostname, port, path, method, headers, timeout: 3000 };
        const call = request(options, (reply) => reply.resume().on('end', () => resolve(reply.statusCode)));
        call.on('timeout', () => call.destroy(new Error('no answer')));
        call.on('error', reject).end(bytes);
      });
    expect(await ask('/media/upload', 'POST', Buffer.alloc(80_000))).toBe(413);
    expect(await ask('/healthz', 'GET')).toBe(200);
    agent.destroy();
  });

  test.runIf(existsSync('/dev/full'))(
    'that the disk has no room for is told and logged as the server’s fault',
    async () => {
      const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
      // A link, since the path is cleared away afterwards.
      const path = join(server.app.settings.data, 'full');
      symlinkSync('/dev/full', path);
      const full = vi.spyOn(server.app.media, 'newPath').mockReturnValue(path);
      const keep = vi.spyOn(server.app.media, 'add');
      expect(await upload(Buffer.alloc(40_000))).toMatchObject({ status: 500 });
      expect(JSON.stringify(log.mock.calls)).toContain('ENOSPC');
      expect(keep).not.toHaveBeenCalled();
      [log, full, keep].forEach((spy) => spy.mockRestore());
    },
  );

  test('whose sender deletes the account meanwhile is not kept', async () => {
    const { media, db, settings } = server.app;
    const { user } = await server.newAccount('Cleo');
    const path = media.newPath();
    writeFileSync(path, webm('A_OPUS'));
    const before = readdirSync(join(settings.data, 'media'));
    const adding = media.add(user.user_id, path);
    deleteAccount(server.app, user.user_id);
    await expect(adding).rejects.toMatchObject({ status: 401 });
    expect(db.all('SELECT id FROM media WHERE owner_id = ?', user.user_id)).toEqual([]);
    expect(readdirSync(join(settings.data, 'media'))).toEqual(before);
  });

  test('goes with its account, and with a report that is closed, also when the server ends before it has removed them', async () => {
    const { db, media, settings } = server.app;
    const { user, token: own } = await server.newAccount('Dot');
    const { media_id: id } = await send<UploadReply>('/media/upload', webm('A_OPUS'), {}, own);
    keepFiles(server.app, 'closed', [id]);
    const files = [media.path({ id }), keptPath(server.app, { report_id: 'closed', id })];
    const ended = vi.spyOn(db, 'afterCommit').mockImplementation(() => undefined);
    deleteAccount(server.app, user.user_id);
    dropFiles(server.app, 'closed');
    ended.mockRestore();
    expect(files.map((file) => existsSync(file))).toEqual([true, true]);
    createMedia(db, settings);
    expect(files.map((file) => existsSync(file))).toEqual([false, false]);
  });

  test('does not tell where it was taken', async () => {
    const exif = { IFD3: { GPSLatitude: '48/1 51/1 2768/100' } };
    const photo = sharp({ create: { width: 40, height: 20, channels: 3, background: '#a42' } }).withMetadata({
      orientation: 6,
      exif,
    });
    const photos = await Promise.all([photo.clone().jpeg(), photo.clone().webp(), photo.clone().png()]);
    const xmp = `<x:xmpmeta xmlns:x="adobe:ns:meta/"><rdf:RDF xmlns:rdf="http://www.w3.org/1999/02/22-rdf-syntax-ns#">
      <rdf:Description xmlns:exif="http://ns.adobe.com/exif/1.0/" exif:GPSLatitude="48,51.46N">
      <exif:GPSLongitude>2,17.70E</exif:GPSLongitude></rdf:Description></rdf:RDF></x:xmpmeta>`;
    const [withXmp, packed] = await Promise.all(
      [photo.clone().jpeg(), photo.clone().png()].map((each) => each.withXmp(xmp).toBuffer()),
    );
    const plain = await photo.clone().jpeg().toBuffer();
    // As photo programs name places: a title, then a district.
    const names = '\x1c\x02\x05\0\x05Title\x1c\x02\x5c\0\x0aMontmartre';
    const records = `Photoshop 3.0\x008BIM\x04\x04\0\0\0\0\0${String.fromCharCode(names.length)}${names}`;
    const segment = Buffer.from(`\xff\xed\0${String.fromCharCode(records.length + 2)}${records}`, 'latin1');
    const withNames = Buffer.concat([plain.subarray(0, 2), segment, plain.subarray(2)]);
    const latitude = Buffer.from(Uint32Array.of(48, 1, 51, 1).buffer);
    const video = (place: Buffer) =>
      Buffer.concat([box('ftyp', Buffer.from('isom')), box('moov', track('vide'), box('udta', place))]);
    const numbers = [
      Buffer.from('\0\0\0\0\x15\x47Home\0\0'),
      latitude.subarray(0, 12),
      Buffer.from('earth\0\0'),
    ];
    for (const [bytes, told] of [
      ...(await Promise.all(photos.map(async (each) => [await each.toBuffer(), latitude] as const))),
      [withXmp!, '48,51.46N'],
      [withXmp!, '2,17.70E'],
      [packed!, 'zTXtXML'],
      [withNames, 'Montmartre'],
      [video(box('\xa9xyz', Buffer.from('\0\x12\x15\x48+48.8577+002.2950/'))), '48.85'],
      [video(box('loci', ...numbers)), latitude.subarray(0, 12)],
    ] as const) {
      expect(bytes.includes(told)).toBe(true);
      const back = Buffer.from(await (await fetchMedia((await upload(bytes)).media_id)).arrayBuffer());
      expect([back.length, back.includes(told)]).toEqual([bytes.length, false]);
      // A note that is damaged is not read at all.
      if (bytes.includes(latitude) && !bytes.includes('ftyp'))
        expect(await sharp(back).metadata()).toMatchObject({ orientation: 6 });
    }
  });

  test('needs a session to send and a key to read', async () => {
    expect(await send('/media/upload', webm('A_OPUS'), {}, 'nobody')).toMatchObject({ status: 401 });
    const { media_id } = await upload(webm('A_OPUS'));
    const page = await fetch(`${server.address}/media/${media_id}`, { headers: { Accept: 'text/html' } });
    expect(await page.text()).toContain('Open Kivo');
    for (const wrong of ['', `${key}x`, `somebody.${key.split('.')[1]}`]) {
      expect((await fetch(`${server.address}/media/${media_id}?k=${wrong}`)).status).toBe(403);
    }
  });

  test('with holes in it is cut on a light ground', async () => {
    const nothing = { width: 200, height: 200, channels: 4, background: '#0000' } as const;
    const { media_id } = await upload(await sharp({ create: nothing }).png().toBuffer(), {
      'X-Crop': '0.1,0.1,0.8,0.8,90',
    });
    const { channels } = await sharp(Buffer.from(await (await fetchMedia(media_id)).arrayBuffer())).stats();
    expect(Math.min(...channels.map(({ min }) => min))).toBeGreaterThan(220);
  });

  test('is cut to its frame, turned clockwise about the middle of it', async () => {
    // Red on the left half, blue on the right one.
    const half = { create: { width: 200, height: 200, channels: 3 as const, background: '#f00' } };
    const red = await sharp(half).png().toBuffer();
    const picture = await sharp({ create: { ...half.create, width: 400, background: '#00f' } })
      .composite([{ input: red, left: 0, top: 0 }])
      .png()
      .toBuffer();
    const colours = async (crop: string) => {
      const { media_id } = await upload(picture, { 'X-Crop': crop });
      const cut = sharp(Buffer.from(await (await fetchMedia(media_id)).arrayBuffer()));
      const { data, info } = await cut.raw().toBuffer({ resolveWithObject: true });
      const at = (x: number, y: number) => {
        const place = (Math.floor(y * info.height) * info.width + Math.floor(x * info.width)) * info.channels;
        return data[place]! > 128 ? 'red' : data[place + 2]! > 128 ? 'blue' : 'black';
      };
      return [info.width, info.height, at(0.5, 0.2), at(0.5, 0.8), at(0.2, 0.5), at(0.8, 0.5)];
    };
    expect((await colours('0.25000,0.00000,0.50000,1.00000')).slice(4)).toEqual(['red', 'blue']);
    const turned = await colours('0.37500,0.25000,0.25000,0.50000,90.00000');
    expect(turned.slice(0, 4)).toEqual([100, 100, 'red', 'blue']);
    // A large one is made smaller while it is read.
    const few = { palette: true, colours: 2 };
    const wide = await sharp({ create: { ...half.create, width: 6000, height: 3000 } })
      .png(few)
      .toBuffer();
    expect(await upload(wide, { 'X-Crop': '0.2,0.1,0.4,0.8,30' })).toMatchObject({ status: 200 });
    expect(await upload(wide, { 'X-Crop': '0,2,1,2' })).toMatchObject({ status: 400 });
    // Its head alone says so: to make such a picture takes a busy machine half a minute.
    const huge = Buffer.from(red);
    huge.writeUInt32BE(12_100, 16);
    huge.writeUInt32BE(10_000, 20);
    huge.writeUInt32BE(crc32(huge.subarray(12, 29)), 29);
    expect(await upload(huge)).toMatchObject({ status: 413 });
    // The frame reaches past the picture's lower edge.
    const beyond = await colours('0.10000,0.75000,0.25000,0.50000,0.50000');
    expect(beyond.slice(0, 4)).toEqual([100, 100, 'red', 'black']);
  });
});

describe('pictures', () => {
  const frame = { x: 0.1, y: 0.1, w: 0.8, h: 0.8, rot: 30 };
  let picture: Buffer;
  beforeAll(async () => {
    const create = { width: 2000, height: 2000, channels: 3, background: 'red' } as const;
    picture = await sharp({ create }).png({ palette: true }).toBuffer();
  });
  const add = (owner: string, crop: typeof frame | null = frame) => {
    const path = server.app.media.newPath();
    writeFileSync(path, picture);
    return server.app.media.add(owner, path, { crop });
  };

  test.each([
    ['that wait to be cut', frame],
    ['that have just arrived', null],
  ])("%s take turns with other people's", async (_, crop) => {
    const names = ['Many', 'One'].map((name) => name + (crop ? 'cut' : 'whole'));
    const [anna, ben] = await Promise.all(names.map((name) => server.newAccount(name)));
    const [many, one] = [anna!.user.user_id, ben!.user.user_id];
    const ended: string[] = [];
    const sent = [...Array.from({ length: 12 }, () => many), one];
    await Promise.all(sent.map((owner) => add(owner, crop).then(() => ended.push(owner))));
    expect(ended.indexOf(one)).toBeLessThan(7);
  });

  test('that wait to be cut are left out when their sender has hung up', async () => {
    const hanna = await server.newAccount('Hanna Hangs');
    const before = Array.from({ length: 8 }, () => add(hanna.user.user_id));
    const bytes = Buffer.concat([picture, Buffer.alloc(7)]);
    const headers = {
      'Content-Type': 'application/octet-stream',
      'X-Auth-Token': hanna.token,
      'X-Crop': '0,0,1,1',
    };
    const call = request(`${server.address}/media/upload`, { method: 'POST', headers });
    call.on('error', () => undefined).end(bytes);
    const folder = join(server.app.settings.data, 'uploads');
    const hasArrived = () =>
      readdirSync(folder).some(
        (name) => statSync(join(folder, name), { throwIfNoEntry: false })?.size === bytes.length,
      );
    await vi.waitFor(() => expect(hasArrived()).toBe(true), { timeout: 15_000, interval: 5 });
    call.destroy();
    await Promise.all(before);
    await vi.waitFor(() => expect(hasArrived()).toBe(false), 10_000);
    const kept = server.app.db.all('SELECT id FROM media WHERE owner_id = ?', hanna.user.user_id);
    expect(kept).toHaveLength(before.length);
  });
});

test.runIf(hasFfmpeg())('gigantic frames are not decoded, nor many videos at once', async () => {
  // 8000 x 8000 points.
  const side = [0x40, 0x1f];
  const video = server.app.media.newPath();
  const head = Buffer.from([...side, ...side, 0x80, 0, 0, 0, 0, 0, 255, 255, 255]);
  const dot = Buffer.from([0x2c, 0, 0, 0, 0, 1, 0, 1, 0, 0, 2, 2, 0x44, 1, 0, 0x3b]);
  writeFileSync(video, Buffer.concat([Buffer.from('GIF89a'), head, dot]));
  const tries = ['anna', 'anna', 'anna', 'ben', 'ben', 'ben'].map((whose) =>
    takePoster(video, `${video}.jpg`, whose),
  );
  const programs = process.getActiveResourcesInfo().filter((name) => name === 'ProcessWrap');
  for (const each of await Promise.allSettled(tries)) {
    expect(each).toMatchObject({ reason: { message: expect.stringMatching(/^ffmpeg ended/) } });
  }
  expect(programs).toHaveLength(3);
  expect(existsSync(`${video}.jpg`)).toBe(false);
});

test.runIf(hasFfmpeg())('a video of a studio camera can lose its sound', async () => {
  const { media } = server.app;
  const [film, silent] = [`${media.newPath()}.mov`, media.newPath()];
  await runFfmpeg(['-f', 'lavfi', '-i', 'testsrc=s=64x64:d=1', '-c:v', 'prores_ks', film]);
  await renderCut(film, { segments: [[0, 3600]], mute: true }, silent);
  expect(sniff(silent)).toMatchObject({ type: 'video/mp4' });
});

test.runIf(hasFfmpeg())(
  'pieces keep their length where pictures begin late and sound ends early',
  async () => {
    const { media } = server.app;
    const [film, cut] = [`${media.newPath()}.mp4`, media.newPath()];
    const sources = ['testsrc=s=64x64:d=1.5', 'sine=d=0.5'].flatMap((source) => [
      '-f',
      'lavfi',
      '-i',
      source,
    ]);
    await runFfmpeg(['-itsoffset', '0.5', ...sources, '-copyts', film]);
    const segments: StoredPiece[] = [[0, 0.8], [1, 2, 0.5]]; // prettier-ignore
    for (const mute of [false, true]) {
      await renderCut(film, { segments, mute }, cut);
      expect(lengthIn(await runFfmpeg(['-i', cut, '-f', 'null', '-']))).toBeCloseTo(1.8, 1);
    }
  },
);

describe('an upload in pieces', () => {
  const whole = mp4('isom', 'soun');
  const piece = (from: number, to: number, id?: string, as = token) =>
    send<ChunkReply>(
      '/media/upload/chunk',
      whole.subarray(from, to),
      { 'X-Total-Size': `${whole.length}`, 'X-Offset': `${from}`, ...(id && { 'X-Upload-Id': id }) },
      as,
    );

  test('goes on where it stopped and tells its end again', async () => {
    const first = await piece(0, 2000);
    expect(first).toMatchObject({ received: 2000, done: false });
    const id = first.upload_id;
    expect(await piece(3000, 4000, id)).toMatchObject({
      status: 409,
      error: expect.stringMatching(/expected offset 2000$/),
    });
    const last = await piece(2000, whole.length, id);
    expect(last).toMatchObject({ received: whole.length, done: true, kind: 'audio' });
    // The client that lost this reply sends its piece again.
    const again = await piece(2000, whole.length, id);
    expect(again.error).toMatch(new RegExp(`expected offset ${whole.length}$`));
    expect(await piece(whole.length, whole.length, id)).toEqual(last);
  });

  test('belongs to one person, and begins anew when it is not known', async () => {
    const { upload_id } = await piece(0, 2000);
    const bo = await server.newAccount('Bo Berg');
    const foreign = await piece(2000, 3000, upload_id, bo.token);
    expect(foreign).toMatchObject({ status: 409, error: expect.stringMatching(/expected offset 0$/) });
    const fresh = await piece(0, 1000, 'gone');
    expect(fresh).toMatchObject({ status: 200, received: 1000 });
    expect(fresh.upload_id).not.toBe('gone');
  });

  test('gives way to newer ones when somebody leaves many unfinished', async () => {
    const cleo = await server.newAccount('Cleo Chunks');
    const mine = await piece(0, 1000);
    const begun: string[] = [];
    for (let count = 0; count < 25; count++) {
      begun.push((await piece(0, 1000, undefined, cleo.token)).upload_id);
    }
    const goOn = (id: string, as?: string) => piece(1000, 2000, id, as);
    const replies = await Promise.all(begun.map((id) => goOn(id, cleo.token)));
    expect(replies.map(({ status }) => status)).toEqual([...Array(5).fill(409), ...Array(20).fill(200)]);
    expect(await goOn(mine.upload_id)).toMatchObject({ status: 200, received: 2000 });
  });

  test('ends nothing when what is left of it can not be removed', async () => {
    const eve = await server.newAccount('Eve Eager');
    const { media, settings } = server.app;
    const log = vi.spyOn(console, 'error').mockReturnValue();
    // Another program may hold a file; a folder can't be removed like one either.
    vi.spyOn(media, 'newPath').mockReturnValueOnce(settings.data);
    for (let count = 0; count < 21; count++) await piece(0, 1000, undefined, eve.token);
    const failure = expect.objectContaining({ code: 'ERR_FS_EISDIR' });
    await vi.waitFor(() => expect(log).toHaveBeenCalledWith(failure));
    vi.restoreAllMocks();
  });

  test("takes no more of one person's pieces at once than fit into memory", async () => {
    const dana = await server.newAccount('Dana Drip');
    const headers = {
      'Content-Type': 'application/octet-stream',
      'X-Auth-Token': dana.token,
      'X-Total-Size': '5000',
      'X-Offset': '0',
      'Content-Length': '5000',
    };
    const refused: unknown[] = [];
    const calls = Array.from({ length: 25 }, () => {
      const call = request(`${server.address}/media/upload/chunk`, { method: 'POST', headers });
      call.on('response', ({ statusCode }) => refused.push(statusCode));
      call.on('error', () => undefined).write('half');
      return call;
    });
    // A further piece that came between these would take the place of one of them.
    await vi.waitFor(() => expect(refused).toEqual(Array(5).fill(503)), 15_000);
    expect(await piece(0, 1000, undefined, dana.token)).toMatchObject({ status: 503 });
    expect(await piece(0, 1000)).toMatchObject({ status: 200 });
    for (const call of calls) call.destroy();
    await vi.waitFor(
      async () => expect(await piece(0, 1000, undefined, dana.token)).toMatchObject({ status: 200 }),
      15_000,
    );
  });
});

test.each([
  [undefined, null],
  ['bytes=0-', { start: 0, end: 99 }],
  ['bytes=10-19', { start: 10, end: 19 }],
  ['bytes=90-500', { start: 90, end: 99 }],
  ['bytes=-10', { start: 90, end: 99 }],
  ['bytes=-500', { start: 0, end: 99 }],
  ['bytes=100-', 'outside'],
  ['bytes=-0', 'outside'],
  ['bytes=5-2', null],
  ['bytes=0-1,5-6', null],
  ['lines=0-1', null],
])('the range %s of 100 bytes', (header, expected) => expect(readRange(header, 100)).toEqual(expected));

test('part of a file is answered as that part', async () => {
  const { media_id } = await upload(Buffer.from('KIVOEM01abcdef'));
  const part = await fetchMedia(media_id, 'bytes=8-10');
  expect([part.status, part.headers.get('content-range'), await part.text()]).toEqual([
    206,
    'bytes 8-10/14',
    'abc',
  ]);
  expect((await fetchMedia(media_id, 'bytes=14-')).status).toBe(416);
});
