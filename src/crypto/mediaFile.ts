/*
 * Seals a file chunk by chunk under a key of its own, and opens it again. Sealing and opening each
 * only prepare a piece of work: the number of chunks, a step for one chunk and a result allocated
 * in full. One of two runners then takes the steps in order, either in one go or with pauses for
 * the interface. The variants with pauses first wait until the cipher is ready; the others don't.
 */
import { open, ready, seal } from '#/platform/cipher';
import { hkdfSha256 } from '#/platform/curve';
import { randomBytes } from '#/platform/random';
import { nextTurn } from '#/platform/turn';
import { CHUNK, FILE_MAGIC, nonceOf, PREFIX_BYTES, TAG_BYTES } from '#/shared/sealedFile';

const MAGIC = new TextEncoder().encode(FILE_MAGIC);
const LABEL = new TextEncoder().encode('kivo e2ee media v1');
const CHUNKS_PER_TURN = 16;
/** A phone without native ciphers takes longer over a chunk, and must draw in between all the same. */
const LONGEST_TURN_MS = 5;

export interface SealedFile {
  cipher: Uint8Array;
  key: Uint8Array;
  prefix: Uint8Array;
}

type Progress = (fraction: number) => void;

/**
 * The steps fill `result` in place, so it is whole only after each index below `chunks` has had
 * its step.
 */
interface Work<T> {
  chunks: number;
  step: (index: number) => void;
  result: T;
}

/**
 * `plain` must not change until this is done: each chunk is read from it only when its step comes.
 */
export async function encryptFileAsync(plain: Uint8Array, onProgress?: Progress): Promise<SealedFile> {
  await ready();
  return inTurns(sealing(plain), onProgress);
}

export function encryptFile(plain: Uint8Array): SealedFile {
  return atOnce(sealing(plain));
}

export async function decryptFileAsync(
  file: Uint8Array,
  key: Uint8Array,
  prefix: Uint8Array,
  onProgress?: Progress,
): Promise<Uint8Array> {
  await ready();
  return inTurns(opening(file, key, prefix), onProgress);
}

export function decryptFile(file: Uint8Array, key: Uint8Array, prefix: Uint8Array): Uint8Array {
  return atOnce(opening(file, key, prefix));
}

function sealing(plain: Uint8Array): Work<SealedFile> {
  const key = hkdfSha256(randomBytes(32), undefined, LABEL, 32);
  const prefix = randomBytes(PREFIX_BYTES);
  const chunks = Math.max(1, Math.ceil(plain.length / CHUNK));
  const cipher = new Uint8Array(MAGIC.length + plain.length + TAG_BYTES * chunks);
  cipher.set(MAGIC);
  return {
    chunks,
    step(index) {
      const chunk = plain.subarray(index * CHUNK, (index + 1) * CHUNK);
      // Each earlier chunk takes its tag along: chunk 1 starts at 8 + 65,552 = 65,560.
      const at = MAGIC.length + index * (CHUNK + TAG_BYTES);
      cipher.set(seal(key, nonceOf(prefix, index, chunks), chunk), at);
    },
    result: { cipher, key, prefix },
  };
}

function opening(file: Uint8Array, key: Uint8Array, prefix: Uint8Array): Work<Uint8Array> {
  // A file shorter than the magic fails here too, as its missing bytes are undefined.
  if (MAGIC.some((byte, at) => file[at] !== byte)) throw new Error('not an encrypted file');
  const body = file.subarray(MAGIC.length);
  const stored = CHUNK + TAG_BYTES;
  const chunks = Math.max(1, Math.ceil(body.length / stored));
  // A body shorter than a tag would give a negative length, which Uint8Array refuses with a
  // RangeError.
  const plain = new Uint8Array(Math.max(0, body.length - TAG_BYTES * chunks));
  return {
    chunks,
    step(index) {
      const chunk = body.subarray(index * stored, (index + 1) * stored);
      plain.set(open(key, nonceOf(prefix, index, chunks), chunk), index * CHUNK);
    },
    result: plain,
  };
}

async function inTurns<T>({ chunks, step, result }: Work<T>, onProgress?: Progress): Promise<T> {
  let since = Date.now();
  for (let index = 0; index < chunks; index += 1) {
    step(index);
    const isMark = (index + 1) % CHUNKS_PER_TURN === 0;
    // Only full marks are told: 40 chunks give 0.4 and 0.8, never 1.
    if (isMark) onProgress?.((index + 1) / chunks);
    if (!isMark && Date.now() - since < LONGEST_TURN_MS) continue;
    await nextTurn();
    since = Date.now();
  }
  return result;
}

function atOnce<T>({ chunks, step, result }: Work<T>): T {
  for (let index = 0; index < chunks; index += 1) step(index);
  return result;
}
