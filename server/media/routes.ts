import { createReadStream, createWriteStream } from 'node:fs';
import { rm, stat, truncate, writeFile } from 'node:fs/promises';
import { finished, Transform, type Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { FastifyRequest } from 'fastify';
import type { ChunkReply, UploadReply } from '#/contract/media';
import type { Core } from '../core';
import { newId } from '../ids';
import { openPage } from '../openPage';
import { refuse } from '../refusal';
import { goneSignal } from '../route';
import { guarded, repeat } from '../timers';
import { readCrop } from './crop';
import { keptFile, keptPath } from './kept';
import { readRange } from './range';

/** A file that arrives in pieces. */
interface Pieces {
  owner: string;
  total: number;
  path: string;
  received: number;
  touchedAt: number;
  /** Set when all is there. It is told again to a client that lost the last reply. */
  finished: Promise<UploadReply> | null;
  /** Pieces of one file wait for each other. */
  turn: Promise<unknown>;
}

const LARGEST_IN_PIECES = 1024 ** 3;
const LARGEST_PIECE = 8 * 1024 ** 2;
const KNOWN_MS = 600_000;
/** Files in pieces that one account has under way. A phone sends a few stories side by side, and may give some up. */
const UNFINISHED_MOST = 20;
const TOO_LARGE = 'That file is too large to send';

export function serveMedia(core: Core): void {
  const { fastify, route, media, sessions, settings, onStop } = core;
  const uploads = new Map<string, Pieces>();
  /** Whose pieces are being received: each is held in memory. */
  const receiving: string[] = [];
  onStop(repeat(forgetOld, 60_000));

  route('/media/key', ({ me }) => ({ key: media.keyOf(me.id) }));

  // The bytes are written as they come; nothing of this size is held in memory.
  fastify.addContentTypeParser('application/octet-stream', (_request, payload, done) => done(null, payload));

  fastify.post('/media/upload', async (request, reply): Promise<UploadReply> => {
    const { me } = sessions.caller(request.headers['x-auth-token']);
    const frame = request.headers['x-crop'];
    const crop = typeof frame === 'string' && frame !== '' ? readCrop(frame) : null;
    if (Number(request.headers['content-length']) > settings.uploadLimit) refuse(413, TOO_LARGE);
    const path = media.newPath();
    // Nobody else learns of a single upload: when its caller hangs up, it is for nothing.
    const signal = goneSignal(reply);
    try {
      await receive(bytesOf(request), path, settings.uploadLimit);
      const { id, kind } = await media.add(me.id, path, { crop, signal });
      return { media_id: id, kind };
    } finally {
      await rm(path, { force: true });
    }
  });

  fastify.post('/media/upload/chunk', async (request): Promise<ChunkReply> => {
    const { me } = sessions.caller(request.headers['x-auth-token']);
    const total = wholeNumber(request, 'x-total-size');
    const offset = wholeNumber(request, 'x-offset');
    if (total === 0) refuse(400, 'That file is empty');
    if (total > LARGEST_IN_PIECES) refuse(413, TOO_LARGE);
    if (Number(request.headers['content-length']) > LARGEST_PIECE) refuse(413, 'That piece is too large');
    // Phones try again after a 503.
    if (receiving.filter((owner) => owner === me.id).length >= UNFINISHED_MOST) {
      refuse(503, 'Too many files at once. Try again in a moment');
    }
    receiving.push(me.id);
    try {
      const bytes = await readPiece(bytesOf(request));
      const { id, upload } = findOrBegin(request.headers['x-upload-id'], me.id, total, offset);
      const turn = upload.turn.then(() => take(id, upload, offset, bytes));
      upload.turn = turn.catch(() => undefined);
      return await turn;
    } finally {
      receiving.splice(receiving.indexOf(me.id), 1);
    }
  });

  fastify.get<{ Params: { id: string }; Querystring: { k?: unknown } }>(
    '/media/:id',
    async (request, reply) => {
      // A shared link carries nobody's key.
      if (request.query.k === undefined && request.headers.accept?.includes('text/html')) {
        const page = openPage('Something to see', '', 'It is shown in the app.');
        return reply.type('text/html; charset=utf-8').send(page);
      }
      const viewer = media.viewerWith(request.query.k);
      if (viewer === null) refuse(403, "That picture or recording can't be opened");
      const { file, path } = find(request.params.id, viewer);
      const size = (await stat(path).catch(() => null))?.size;
      if (!file || size === undefined) return refuse(404, "That picture or recording isn't there any more");

      reply.headers({
        'Content-Type': file.type,
        'Accept-Ranges': 'bytes',
        'Cache-Control': 'private, max-age=31536000, immutable',
      });
      const range = readRange(request.headers.range, size);
      if (range === 'outside') return reply.code(416).header('Content-Range', `bytes */${size}`).send();
      const { start, end } = range ?? { start: 0, end: size - 1 };
      reply.header('Content-Length', end - start + 1);
      if (range) reply.code(206).header('Content-Range', `bytes ${start}-${end}/${size}`);
      return reply.send(createReadStream(path, { start, end }));
    },
  );

  /** What was deleted is there for administrators alone, for as long as a report keeps it. */
  function find(id: string, viewer: string) {
    const file = media.byId(id);
    if (file) return { file, path: media.path(file) };
    const kept = keptFile(core, id, viewer);
    return { file: kept, path: kept ? keptPath(core, kept) : '' };
  }

  function findOrBegin(named: unknown, owner: string, total: number, offset: number) {
    const id = typeof named === 'string' ? named : '';
    const known = uploads.get(id);
    if (known?.owner === owner && known.total === total) return { id, upload: known };
    if (offset !== 0) refuse(409, 'The upload has to begin again: expected offset 0');
    const upload: Pieces = {
      owner,
      total,
      path: media.newPath(),
      received: 0,
      touchedAt: Date.now(),
      finished: null,
      turn: Promise.resolve(),
    };
    const fresh = newId();
    uploads.set(fresh, upload);
    // What was given up first gives way. Were it still wanted, it would begin anew.
    const unfinished = [...uploads].filter(([, each]) => each.owner === owner && each.finished === null);
    unfinished.sort(([, one], [, other]) => other.touchedAt - one.touchedAt);
    unfinished.slice(UNFINISHED_MOST).forEach(forget);
    return { id: fresh, upload };
  }

  async function take(id: string, upload: Pieces, offset: number, bytes: Buffer): Promise<ChunkReply> {
    const { received, total, path } = upload;
    upload.touchedAt = Date.now();
    if (offset !== received) refuse(409, `That piece is out of order: expected offset ${received}`);
    if (received + bytes.length > total) refuse(400, 'That file is longer than it was said to be');
    if (bytes.length > 0) {
      // A piece that could only be written in part leaves no trace.
      await writeFile(path, bytes, { flag: 'a' }).catch(async (error: unknown) => {
        await truncate(path, received).catch(() => undefined);
        throw error;
      });
      upload.received += bytes.length;
    }
    if (upload.received < total) return { upload_id: id, received: upload.received, done: false };

    upload.finished ??= media
      .add(upload.owner, path)
      .then((file) => ({ media_id: file.id, kind: file.kind }));
    const file = await upload.finished.catch((error: unknown) => {
      uploads.delete(id);
      throw error;
    });
    return { upload_id: id, received: total, done: true, ...file, url: `/media/${file.media_id}` };
  }

  function forgetOld() {
    for (const entry of uploads) if (Date.now() - entry[1].touchedAt >= KNOWN_MS) forget(entry);
  }

  function forget([id, upload]: [string, Pieces]) {
    uploads.delete(id);
    // A piece that is being written would bring the file back.
    guarded(() => upload.turn.then(() => rm(upload.path, { force: true })));
  }
}

function bytesOf(request: FastifyRequest): Readable {
  const body = request.body as Readable | undefined;
  if (typeof body?.pipe !== 'function') refuse(400, 'That file did not arrive');
  return body;
}

async function receive(bytes: Readable, path: string, most: number): Promise<void> {
  let size = 0;
  const counted = new Transform({
    transform(piece: Buffer, _encoding, done) {
      size += piece.length;
      done(size > most ? new TooLarge() : null, piece);
    },
  });
  // A fault on this side must not cut the connection, or the sender never hears of it.
  let isCut = false;
  finished(bytes, (error) => {
    isCut = error != null;
    if (error) counted.destroy(error);
  });
  await pipeline(bytes.pipe(counted), createWriteStream(path)).catch((error: unknown) => {
    if (error instanceof TooLarge) refuse(413, TOO_LARGE);
    if (isCut) refuse(400, 'That file did not arrive whole');
    throw error;
  });
  if (size === 0) refuse(400, 'That file is empty');
}

class TooLarge extends Error {}

async function readPiece(bytes: Readable): Promise<Buffer> {
  const parts: Buffer[] = [];
  let size = 0;
  for await (const part of bytes as AsyncIterable<Buffer>) {
    size += part.length;
    if (size > LARGEST_PIECE) refuse(413, 'That piece is too large');
    parts.push(part);
  }
  return Buffer.concat(parts);
}

function wholeNumber(request: FastifyRequest, header: string): number {
  const text = request.headers[header];
  if (typeof text !== 'string' || !/^\d{1,15}$/.test(text)) refuse(400, `The header ${header} is missing`);
  return Number(text);
}
