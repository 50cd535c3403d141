import { notifyAuthExpired } from '#/api/request';
import { sessionAddress } from '#/config';
import type { ChunkHeaders, MediaKind, UploadHeaders, UploadReply } from '#/contract/media';
import { pause } from '#/lib/pause';
import { reportTiming } from '#/lib/sendTiming';
import { holdUpdates } from '#/lib/unsavedWork';
import { openFile, type OpenFile } from '#/platform/files';
import { upload, type HttpReply } from '#/platform/http';
import { uploadType, type UploadAsset } from './mime';
import { averageRate, FIRST_PIECE, nextPieceSize, type SentPiece } from './pace';

export interface UploadProgress {
  /** Bytes. */
  sent: number;
  total: number;
  /** Bytes a second; null until it can be told. */
  rate: number | null;
}

export interface ExactUpload extends UploadReply {
  url: string;
  /** The file's size in bytes. */
  total: number;
}

/** A reply to a whole file or a piece; its fields depend on how far the upload is. */
interface Answer {
  upload_id?: string;
  received?: number;
  done?: boolean;
  media_id?: string;
  kind?: MediaKind;
  url?: string;
  error?: unknown;
}

const PIECE_LIMIT_MS = 60_000;
const RETRIES = 4;
const RETRY_PAUSE_MS = 600;
const RATED_PIECES = 6;

const NO_CONNECTION = 'Upload failed — check your connection';
const ODD_END = 'Upload finished oddly — try again';
const NO_FILE = 'That file looks empty — pick it again';

/** A piece that didn't arrive. Without a status the server was never heard. */
class PieceError extends Error {
  constructor(
    message: string,
    readonly status: number | null,
  ) {
    super(message);
  }
}

/** Sends a whole file at once. `onProgress` gets the part that is sent, from 0 to 1. */
export async function uploadMedia(
  token: string,
  asset: UploadAsset,
  onProgress?: (part: number) => void,
): Promise<UploadReply> {
  const size = await measure(token, asset.uri);
  if (size === 0) throw new Error('That photo came through empty — please pick it again');
  const address = sessionAddress('/media/upload', token);
  const letGo = holdUpdates();
  const reply = await upload({
    address,
    headers: {
      'X-Auth-Token': token,
      'X-Media-Type': uploadType(asset),
      'Content-Type': 'application/octet-stream',
      ...(asset.crop && { 'X-Crop': cropHeader(asset.crop) }),
    } satisfies UploadHeaders,
    body: asset.uri,
    onProgress: (sent, total) => onProgress?.(sent / total),
  })
    .catch(() => {
      reportTiming(token, 'uploadfail', { stage: 2, bytes: size });
      throw new Error(NO_CONNECTION);
    })
    .finally(letGo);
  const media = readReply(reply);
  if (!media.media_id) throw new Error(ODD_END);
  onProgress?.(1);
  return media as UploadReply;
}

/** Sends a large file in pieces and goes on where the server stands after a lost connection. */
export async function uploadMediaExact(
  token: string,
  asset: UploadAsset,
  onProgress?: (progress: UploadProgress) => void,
  isCancelled?: () => boolean,
): Promise<ExactUpload> {
  const file = await openFile(asset.uri).catch(() => null);
  if (!file?.size) {
    file?.close();
    throw new Error(NO_FILE);
  }
  const letGo = holdUpdates();
  try {
    return await sendPieces(token, file, uploadType(asset), onProgress, isCancelled);
  } finally {
    letGo();
    file.close();
  }
}

async function sendPieces(
  token: string,
  file: OpenFile,
  type: string,
  onProgress?: (progress: UploadProgress) => void,
  isCancelled?: () => boolean,
): Promise<ExactUpload> {
  const total = file.size;
  let uploadId: string | undefined;
  let offset = 0;
  let pieceSize = FIRST_PIECE;
  let retries = 0;
  let sent: SentPiece[] = [];
  onProgress?.({ sent: 0, total, rate: null });

  for (;;) {
    if (isCancelled?.()) throw new Error('cancelled');
    // The system may clear away a picked file meanwhile.
    const bytes = await file.read(offset, Math.min(total, offset + pieceSize)).catch(() => {
      throw new Error(NO_FILE);
    });
    const start = performance.now();
    let reply: Answer;
    try {
      reply = await sendPiece(token, type, total, offset, uploadId, bytes);
    } catch (error) {
      const expected = expectedOffset(error, total);
      // A server that asks for the very piece it has just refused would be sent it for ever.
      if (expected !== null && expected !== offset) {
        offset = expected;
        continue;
      }
      if (!mayPass(error) || retries === RETRIES) throw error;
      retries += 1;
      // The line has become slow: a piece that was measured for the quick one would never get through in time.
      if (performance.now() - start >= PIECE_LIMIT_MS / 2) pieceSize = FIRST_PIECE;
      await pause(RETRY_PAUSE_MS * retries);
      continue;
    }

    retries = 0;
    const received = reply.received ?? offset;
    const piece = {
      bytes: Math.max(0, received - offset),
      seconds: Math.max(0.001, (performance.now() - start) / 1000),
    };
    if (!reply.done && received === offset) throw new Error(ODD_END);
    uploadId = reply.upload_id || uploadId;
    offset = received;
    sent = [...sent, piece].slice(-RATED_PIECES);
    pieceSize = nextPieceSize(piece);
    onProgress?.({ sent: offset, total, rate: averageRate(sent) });
    if (!reply.done) continue;

    const { media_id, kind, url } = reply;
    if (!media_id) throw new Error(ODD_END);
    return { media_id, kind, url, total } as ExactUpload;
  }
}

async function sendPiece(
  token: string,
  type: string,
  total: number,
  offset: number,
  uploadId: string | undefined,
  body: Uint8Array,
): Promise<Answer> {
  const reply = await upload({
    address: sessionAddress('/media/upload/chunk', token),
    headers: {
      'X-Auth-Token': token,
      'X-Media-Type': type,
      'X-Total-Size': String(total),
      'X-Offset': String(offset),
      ...(uploadId && { 'X-Upload-Id': uploadId }),
      'Content-Type': 'application/octet-stream',
    } satisfies ChunkHeaders,
    body,
    timeoutMs: PIECE_LIMIT_MS,
  }).catch(() => {
    throw new PieceError(NO_CONNECTION, null);
  });
  return readReply(reply);
}

/** Where the server stands, when it refused a piece because it expected another one. */
function expectedOffset(error: unknown, total: number): number | null {
  if (!(error instanceof PieceError) || error.status !== 409) return null;
  const offset = Number(/expected offset (\d+)/.exec(error.message)?.[1] ?? NaN);
  return offset <= total ? offset : null;
}

/** A lost connection and a stumbling server may be better the next time; a refusal stays one. */
function mayPass(error: unknown): boolean {
  return error instanceof PieceError && (error.status === null || error.status >= 500);
}

function readReply({ status, text }: HttpReply): Answer {
  const reply = parse(text);
  if (status === 401) notifyAuthExpired();
  if (status >= 200 && status < 300) return reply;
  throw new PieceError(String(reply.error || '') || `Upload failed (${status})`, status);
}

function parse(text: string): Answer {
  try {
    return (JSON.parse(text) as Answer | null) ?? {};
  } catch {
    return {};
  }
}

async function measure(token: string, uri: string): Promise<number> {
  try {
    const file = await openFile(uri);
    file.close();
    return file.size;
  } catch {
    const isFile = uri.startsWith('file:') ? 1 : 0;
    const isContent = uri.startsWith('content:') ? 1 : 0;
    reportTiming(token, 'uploadfail', { stage: 1, isFile, isContent });
    throw new Error("Couldn't read that photo — please pick it again");
  }
}

function cropHeader({ x, y, w, h, rot }: NonNullable<UploadAsset['crop']>): string {
  return [x, y, w, h, ...(rot ? [rot] : [])].map((value) => value.toFixed(5)).join(',');
}
