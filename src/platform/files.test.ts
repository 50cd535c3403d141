import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import type * as Files from './files.web';

const BYTES = Uint8Array.from({ length: 10 }, (_, index) => index);
let files: typeof Files;

/** A reload of the page: only what the browser stored is left. */
async function restart(): Promise<void> {
  vi.resetModules();
  files = await import('./files.web');
}
beforeEach(restart);

test('a kept document is read under the same address after a restart, until it is deleted', async () => {
  const picked = URL.createObjectURL(new Blob([BYTES], { type: 'image/jpeg' }));
  const kept = await files.keepDocument(picked, 'chatbg_1.jpg');
  URL.revokeObjectURL(picked);

  await restart();
  expect(await files.readFile(kept)).toEqual(BYTES);
  await files.deleteDocument(kept);
  await expect(files.readFile(kept)).rejects.toThrow();
});

test('a cache file is written over, read in pieces and deleted', async () => {
  await files.writeCacheFile('e2ee_1.mp4', new Uint8Array(3), 'video/mp4');
  const address = await files.writeCacheFile('e2ee_1.mp4', BYTES, 'video/mp4');
  const file = await files.openFile(address);
  expect(file.size).toBe(10);
  expect(await file.read(4, 6)).toEqual(BYTES.slice(4, 6));
  expect(await file.read(8, 99)).toEqual(BYTES.slice(8));

  expect(await files.listCacheFiles()).toEqual(['e2ee_1.mp4']);
  await files.deleteCacheFile('e2ee_1.mp4');
  expect(await files.listCacheFiles()).toEqual([]);
  await expect(files.readFile(address)).rejects.toThrow();
});

test.each(['../secrets', 'a/b', '', '..', '.hidden', 'a%2Fb'])('%j is no name for a file', async (name) => {
  await expect(files.writeCacheFile(name, BYTES, 'image/png')).rejects.toThrow('Not a file name');
  await expect(files.keepDocument('data:,x', name)).rejects.toThrow('Not a file name');
});
