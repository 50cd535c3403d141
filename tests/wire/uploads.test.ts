/*
 * Sends files through the client's upload functions to a running test server and checks what
 * arrives by fetching it back. The small files go straight to the server. The large ones pass
 * through a relay that breaks connections, so the client must resume. The client keeps one server
 * address for all its modules, so the second group points it at the relay and has to point it back
 * afterwards.
 */
import { createHash, randomBytes } from 'node:crypto';
import { connect, createServer, type AddressInfo, type Server } from 'node:net';
import sharp from 'sharp';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { setServerUrl } from '#/config';
import type { SessionReply } from '#/contract/auth';
import { mediaUrl, refreshMediaKey, uploadMedia, uploadMediaExact, type UploadProgress } from '#/media';
import { withServer } from './server';
import './xhr';

const MEGABYTE = 1024 * 1024;
const server = withServer();
let anna: SessionReply;

beforeAll(async () => {
  anna = await server.newAccount('Anna');
  await refreshMediaKey(anna.token, anna.user.user_id);
});

describe('a whole file', () => {
  test('is uploaded, cut to its square, and opened under the address that screens use', async () => {
    // The left half is red and the right half blue. The crop starts at 0.5 × 80 = 40 and is 40
    // wide and 40 high, so a correct cut leaves only blue.
    const picture = await sharp({ create: { width: 80, height: 40, channels: 3, background: 'red' } })
      .composite([{ input: await square('blue', 40), left: 40, top: 0 }])
      .png()
      .toBuffer();
    const parts: number[] = [];
    const asset = { uri: addressOf(picture), type: 'image', crop: { x: 0.5, y: 0, w: 0.5, h: 1 } } as const;
    const { media_id, kind } = await uploadMedia(anna.token, asset, (part) => parts.push(part));

    expect(kind).toBe('image');
    expect(parts.at(-1)).toBe(1);
    const served = Buffer.from(await (await fetch(mediaUrl(media_id))).arrayBuffer());
    const { dominant } = await sharp(served).stats();
    expect(dominant.b).toBeGreaterThan(200);
    const { width, height } = await sharp(served).metadata();
    expect(width).toBe(height);
  });

  test('that is empty, unreadable or refused says so', async () => {
    // A revoked URL leads to nothing, so reading it fails before there is anything to send.
    const gone = addressOf(Buffer.from('x'));
    URL.revokeObjectURL(gone);
    // Turns a failure into its message. An upload that succeeds yields an object instead, which
    // fails the match.
    const upload = (uri: string, token = anna.token) =>
      uploadMedia(token, { uri }).catch((error: Error) => error.message);
    expect(await upload(addressOf(Buffer.alloc(0)))).toMatch(/came through empty/);
    expect(await upload(gone)).toMatch(/Couldn't read that photo/);
    expect(await upload(addressOf(Buffer.from('<svg onload="">')))).toMatch(/can't be uploaded/);
    expect(await upload(addressOf(Buffer.from('ID3')), 'nobody')).toMatch(/log in again|expired/i);
  });
});

describe('a large file', () => {
  let line: Awaited<ReturnType<typeof openBadLine>>;
  beforeAll(async () => {
    line = await openBadLine(Number(new URL(server.address).port));
    await setServerUrl(line.address);
  });
  afterAll(async () => {
    line.close();
    await setServerUrl(server.address);
  });

  test('of 60 MB arrives whole after three cuts and a lost reply', { timeout: 60_000 }, async () => {
    // Random bytes make a lost, doubled or misplaced piece show in the digest.
    const bytes = Buffer.concat([Buffer.from('ID3'), randomBytes(60 * MEGABYTE)]);
    const progress: UploadProgress[] = [];
    // These positions count everything the client has sent over all connections, repeated pieces
    // included, not places in the file.
    line.cutAt = [7, 23, 41].map((megabytes) => megabytes * MEGABYTE);
    line.loseReplyAfter = 50 * MEGABYTE;

    const asset = { uri: addressOf(bytes), type: 'audio' } as const;
    const done = await uploadMediaExact(anna.token, asset, (step) => progress.push(step));

    // Three cuts and one swallowed reply: this proves that each planned fault really happened.
    expect(line.cuts).toBe(4);
    expect(done).toMatchObject({ kind: 'audio', total: bytes.length });
    expect(progress[0]).toEqual({ sent: 0, total: bytes.length, rate: null });
    expect(progress.at(-1)).toMatchObject({ sent: bytes.length });
    const served = await (await fetch(mediaUrl(done.media_id))).arrayBuffer();
    expect(digest(Buffer.from(served))).toBe(digest(bytes));
  });

  test('is given up when its sender changes their mind', async () => {
    let pieces = 0;
    const uri = addressOf(Buffer.concat([Buffer.from('ID3'), randomBytes(8 * MEGABYTE)]));
    // The callback is asked repeatedly and answers false, false, then true at the third call. The
    // count of 3 below shows that it isn't asked again after that.
    const cancelled = uploadMediaExact(anna.token, { uri }, undefined, () => (pieces += 1) > 2);
    await expect(cancelled).rejects.toThrow('cancelled');
    expect(pieces).toBe(3);
  });
});

function addressOf(bytes: Buffer): string {
  return URL.createObjectURL(new Blob([new Uint8Array(bytes)]));
}

function square(background: string, size: number): Promise<Buffer> {
  return sharp({ create: { width: size, height: size, channels: 3, background } })
    .png()
    .toBuffer();
}

function digest(bytes: Buffer): string {
  return createHash('sha256').update(bytes).digest('hex');
}

/** A connection to the server that breaks after so many bytes, and once swallows a reply. */
async function openBadLine(port: number) {
  // Shared by all connections and never reset, so a client that reconnects goes on towards the
  // next cut.
  let sent = 0;
  // The handlers read these fields anew for each piece, so a test can set them while the relay
  // runs. As they stand here, nothing is cut.
  const line = { address: '', cutAt: [] as number[], loseReplyAfter: Infinity, cuts: 0, close: () => {} };
  const relay: Server = createServer((client) => {
    const target = connect(port, '127.0.0.1');
    const cut = () => {
      client.destroy();
      target.destroy();
    };
    // Each side takes the other down with it. Without the error listeners, a reset socket would
    // throw in the test process.
    client.on('error', cut).on('close', cut);
    target.on('error', cut).on('close', cut);
    client.on('data', (piece) => {
      sent += piece.length;
      // The piece that crosses the mark is dropped, not passed on, so the server has fewer bytes
      // than the client sent.
      if (sent > (line.cutAt[0] ?? Infinity)) {
        line.cutAt.shift();
        line.cuts += 1;
        return cut();
      }
      // Holds the client back while the server's socket is full, so that large files don't pile up
      // in memory.
      if (!target.write(piece)) {
        client.pause();
        target.once('drain', () => client.resume());
      }
    });
    target.on('data', (piece) => {
      // By now the server has answered, but the client never learns of it. Setting the limit back
      // to Infinity makes this happen once.
      if (sent < line.loseReplyAfter) return client.write(piece);
      line.loseReplyAfter = Infinity;
      line.cuts += 1;
      cut();
    });
  });
  await new Promise<void>((resolve) => relay.listen(0, '127.0.0.1', resolve));
  line.address = `http://127.0.0.1:${(relay.address() as AddressInfo).port}`;
  line.close = () => void relay.close();
  return line;
}
