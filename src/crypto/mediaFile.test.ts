/*
 * Checks that sealed files come back whole, that damaged ones are refused, and that long work
 * gives up the thread. The blocking and the turn-taking variants get the same input, so they can't
 * drift apart. The sealing helper of the tests serves as a second implementation: it confirms the
 * exact bytes and supplies the chunks that are rearranged into damaged files.
 */
import { randomBytes } from 'node:crypto';
import { describe, expect, test } from 'vitest';
import { CHUNK } from '#/shared/sealedFile';
import { sealFile } from '../../tests/sealing';
import { decryptFile, decryptFileAsync, encryptFile, encryptFileAsync } from './mediaFile';

const MAGIC = 8;
const STORED = CHUNK + 16;

// An empty file still has one chunk: 8 bytes of magic and a tag of 16 make 24. One byte more than
// CHUNK needs a second tag, hence the 32.
test.each([
  [0, 24],
  [1, 25],
  [CHUNK, 65_560],
  [CHUNK + 1, CHUNK + 1 + 8 + 32],
  [3 * CHUNK + 5, 3 * CHUNK + 5 + 8 + 64],
])('a file of %d bytes is sealed into %d and comes back whole', async (size, sealedSize) => {
  const plain = randomBytes(size);
  for (const { cipher, key, prefix } of [encryptFile(plain), await encryptFileAsync(plain)]) {
    expect(cipher).toHaveLength(sealedSize);
    expect(sealFile(plain, Buffer.from(key), Buffer.from(prefix)).cipher.equals(cipher)).toBe(true);
    expect(plain.equals(decryptFile(cipher, key, prefix))).toBe(true);
    expect(plain.equals(await decryptFileAsync(cipher, key, prefix))).toBe(true);
  }
});

describe('a damaged file', () => {
  const { cipher, chunks, key, prefix } = sealFile(randomBytes(3 * CHUNK));
  const [first = [], second = [], third = []] = chunks.map((chunk) => [...chunk]);
  const magic = [...cipher.subarray(0, MAGIC)];

  // Where whole chunks are missing or swapped, each remaining chunk is intact in itself, so the
  // refusal has to come from its place or the number of chunks. Byte 70,000 lies in the second
  // chunk: the first one still opens.
  test.each([
    ['cut inside a chunk', cipher.subarray(0, -1)],
    ['cut between chunks', cipher.subarray(0, -STORED)],
    ['cut to its magic', cipher.subarray(0, MAGIC)],
    ['longer than it was', [...cipher, 0]],
    ['with chunks swapped', [...magic, ...second, ...first, ...third]],
    ['without its middle', [...magic, ...first, ...third]],
    ['with one changed byte', cipher.map((byte, at) => (at === 70_000 ? byte ^ 1 : byte))],
  ])('%s is refused', async (_, bytes) => {
    await expect(decryptFileAsync(Uint8Array.from(bytes), key, prefix)).rejects.toThrow();
    expect(() => decryptFile(Uint8Array.from(bytes), key, prefix)).toThrow();
  });

  test('is refused with another key or prefix, and what is no such file says so', () => {
    expect(() => decryptFile(cipher, randomBytes(32), prefix)).toThrow();
    expect(() => decryptFile(cipher, key, randomBytes(19))).toThrow();
    expect(() => decryptFile(cipher.subarray(0, 7), key, prefix)).toThrow('not an encrypted file');
    expect(() => decryptFile(Uint8Array.from(Buffer.from('KIVOEM02')), key, prefix)).toThrow(
      'not an encrypted file',
    );
  });
});

test('a large file tells its progress and lets the interface have its turns', async () => {
  const told: number[] = [];
  let turns = 0;
  // This timer fires only when the work lets go of the thread, so its count shows that turns were
  // really given.
  const drawing = setInterval(() => (turns += 1), 0);
  const { cipher, key, prefix } = await encryptFileAsync(new Uint8Array(32 * CHUNK), (part) =>
    told.push(part),
  );
  await decryptFileAsync(cipher, key, prefix, (part) => told.push(part));
  clearInterval(drawing);
  expect(told).toEqual([0.5, 1, 0.5, 1]);
  expect(turns).toBeGreaterThanOrEqual(3);
  // Fifteen chunks end before the first mark at sixteen, so nothing more is told.
  await encryptFileAsync(new Uint8Array(15 * CHUNK), (part) => told.push(part));
  expect(told).toHaveLength(4);
});
