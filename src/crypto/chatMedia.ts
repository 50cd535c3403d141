import { useEffect, useState } from 'react';
import { notifyAuthExpired } from '#/api/request';
import { sessionAddress } from '#/config';
import type { DmMessage, MediaSecret } from '#/contract/chat';
import type { MediaKind, SealedMediaType, UploadReply } from '#/contract/media';
import { NoAnswer } from '#/lib/insist';
import { emitUnanswered, tryLater } from '#/lib/serverBack';
import { createStore, useStore } from '#/lib/store';
import { holdUpdates } from '#/lib/unsavedWork';
import { mediaUrl } from '#/media';
import { uploadType, type UploadAsset } from '#/media/mime';
import { download } from '#/platform/download';
import { deleteCacheFile, listCacheFiles, openFile, writeCacheFile } from '#/platform/files';
import { upload, type HttpReply } from '#/platform/http';
import { nextTurn } from '#/platform/turn';
import { forgetPlaces } from '#/shared/forgetPlaces';
import { decryptFileAsync, encryptFileAsync } from './mediaFile';
import { fromB64, toB64 } from './primitives';

type Media = Pick<DmMessage, 'media_id' | 'media_secret'>;
type Progress = (fraction: number) => void;

export const MAX_PRIVATE_BYTES = 104_857_600;
export const E2EE_MEDIA_TYPE: SealedMediaType = 'application/x-kivo-e2ee';

const SEALING_SHARE = 0.15;
/** A download that stands still for so long is given up, and can be asked for again. */
const SILENCE_MS = 15_000;
const READ_BYTES = 1024 * 1024;
const CACHE_PREFIX = 'e2ee_';
/** The id comes from another phone and becomes part of a file's name. */
const MEDIA_ID = /^[A-Za-z0-9_-]{1,128}$/;
/**
 * Types that are safe to open on their own: any other file may hold scripts, which a browser runs with all that this
 * page may do. Of several types in a row a browser takes the last: only the first counts here.
 */
const SHOWN = /^(image|video|audio)\/(?!svg)[\w.+-]+/i;
const EXTENSIONS = new Map([
  ['image/jpeg', 'jpg'],
  ['image/png', 'png'],
  ['image/webp', 'webp'],
  ['image/heic', 'heic'],
  ['video/mp4', 'mp4'],
  ['video/quicktime', 'mov'],
  ['video/webm', 'webm'],
  ['audio/mp4', 'm4a'],
  ['audio/aac', 'aac'],
  ['audio/mpeg', 'mp3'],
  ['audio/wav', 'wav'],
  ['audio/ogg', 'ogg'],
  ['audio/webm', 'weba'],
]);

/** Media id -> the address of its plain file on this phone. */
const resolved = createStore<ReadonlyMap<string, string>>(new Map());
const flights = new Map<string, Promise<string>>();
/** Goes up when the cache is cleared: a download that began before leaves nothing behind. */
let clearings = 0;

/** Seals a file on this phone and uploads it. The server never sees a plain byte, nor the key. */
export async function uploadChatMedia(
  token: string,
  asset: UploadAsset,
  onProgress?: Progress,
): Promise<{ media_id: string; kind: MediaKind; media_secret: MediaSecret }> {
  const mime = uploadType({ ...asset, uri: asset.uri.split('?', 1)[0] ?? '' });
  const letGo = holdUpdates();
  try {
    const plain = await readPrivately(asset.uri);
    // The server gets the file sealed, and can't take out where it was made.
    await forgetPlaces(plain, nextTurn);
    const { cipher, key, prefix } = await encryptFileAsync(plain, (done) =>
      onProgress?.(done * SEALING_SHARE),
    );
    const { media_id, kind } = await send(token, cipher, (done) =>
      onProgress?.(SEALING_SHARE + (1 - SEALING_SHARE) * done),
    );
    onProgress?.(1);
    // The sender's own views show the picked file; it is never downloaded here.
    if (asset.uri && !resolved.get().has(media_id)) setResolved(media_id, asset.uri);
    return { media_id, kind, media_secret: { mk: toB64(key), mp: toB64(prefix), mime } };
  } finally {
    letGo();
  }
}

/** The address of the plain file. It is downloaded and opened once, however many ask. */
export async function resolveChatMedia(message: Media | null | undefined): Promise<string | null> {
  const { media_id: id, media_secret: secret } = message ?? {};
  if (!id || !secret) return null;
  const known = resolved.get().get(id);
  if (known) return known;
  let flight = flights.get(id);
  if (!flight) {
    const started = fetchAndOpen(id, secret).finally(() => {
      if (flights.get(id) === started) flights.delete(id);
    });
    flight = started;
    flights.set(id, started);
  }
  return flight;
}

/** For views: the address as soon as there is one, or that it failed. Then it is tried again later. */
export function useChatMedia(message: Media | null | undefined): { uri: string | null; failed: boolean } {
  const id = message?.media_id ?? null;
  const { mk, mp = '', mime = '' } = message?.media_secret ?? {};
  const uri = useStore(resolved, (files) => (id ? (files.get(id) ?? null) : null));
  const [failed, setFailed] = useState<string | null>(null);

  useEffect(() => {
    if (!id || !mk) return undefined;
    let isOver = false;
    let stop = () => {};
    const load = (tries: number): Promise<void> =>
      resolveChatMedia({ media_id: id, media_secret: { mk, mp, mime } }).then(
        () => setFailed(null),
        () => {
          if (isOver) return;
          setFailed(id + mk);
          stop = tryLater(tries, () => void load(tries + 1));
        },
      );
    void load(0);
    return () => {
      isOver = true;
      stop();
    };
  }, [id, mk, mp, mime]);

  return { uri, failed: failed !== null && failed === `${id}${mk}` };
}

/** At log-out: deletes every opened file. */
export async function clearChatMediaCache(): Promise<void> {
  clearings += 1;
  flights.clear();
  resolved.set(new Map());
  const names = await listCacheFiles().catch(() => []);
  const ours = names.filter((name) => name.startsWith(CACHE_PREFIX));
  await Promise.all(ours.map((name) => deleteCacheFile(name).catch(() => undefined)));
}

async function readPrivately(address: string): Promise<Uint8Array> {
  const unreadable = () => {
    throw new Error('Could not read that file');
  };
  const file = await openFile(address).catch(unreadable);
  try {
    if (file.size === 0) throw new Error('That file looks empty — pick it again');
    if (file.size > MAX_PRIVATE_BYTES) {
      throw new Error('That file is too large to send privately (max 100 MB).');
    }
    // Piece by piece, so that a long video never holds the interface up.
    const plain = new Uint8Array(file.size);
    for (let at = 0; at < plain.length; at += READ_BYTES) {
      plain.set(await file.read(at, Math.min(at + READ_BYTES, plain.length)).catch(unreadable), at);
      await nextTurn();
    }
    return plain;
  } finally {
    file.close();
  }
}

async function send(token: string, cipher: Uint8Array, onProgress: Progress): Promise<UploadReply> {
  const reply = await upload({
    address: sessionAddress('/media/upload', token),
    headers: {
      'X-Auth-Token': token,
      'X-Media-Type': E2EE_MEDIA_TYPE,
      'Content-Type': 'application/octet-stream',
    },
    body: cipher,
    onProgress: (sent, total) => onProgress(sent / total),
  }).catch(() => {
    emitUnanswered();
    throw new NoAnswer('Upload failed — check your connection');
  });
  if (reply.status === 401) notifyAuthExpired();
  const answer = bodyOf(reply);
  if (reply.status < 200 || reply.status > 299) {
    const isAway = reply.status >= 502 && reply.status <= 504;
    throw new (isAway ? NoAnswer : Error)(answer.error || `Upload failed (${reply.status})`);
  }
  if (!answer.media_id) throw new Error('Upload finished oddly — try again');
  return answer as UploadReply;
}

function bodyOf({ text }: HttpReply): Partial<UploadReply> & { error?: string } {
  try {
    return (JSON.parse(text) as object | null) ?? {};
  } catch {
    return {};
  }
}

async function fetchAndOpen(id: string, { mk, mp, mime }: MediaSecret): Promise<string> {
  if (!MEDIA_ID.test(id)) throw new Error('not a media id');
  const before = clearings;
  const checkWanted = () => {
    if (clearings !== before) throw new Error('signed out meanwhile');
  };
  const { status, bytes } = await download(mediaUrl(id), SILENCE_MS);
  if (status < 200 || status > 299) throw new Error(`download failed (${status})`);
  const plain = await decryptFileAsync(bytes, fromB64(mk), fromB64(mp));

  const name = `${CACHE_PREFIX}${id}.${EXTENSIONS.get(mime) ?? 'bin'}`;
  // The next account, signed in since, may have the same file open.
  checkWanted();
  try {
    const address = await writeCacheFile(name, plain, SHOWN.exec(mime)?.[0] ?? 'application/octet-stream');
    checkWanted();
    setResolved(id, address);
    return address;
  } catch (error) {
    // This is a file of an account that was logged out meanwhile.
    await deleteCacheFile(name).catch(() => undefined);
    throw error;
  }
}

function setResolved(id: string, address: string): void {
  resolved.set((files) => new Map(files).set(id, address));
}
