import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import type * as Files from './files.web';

/** A phone's folder. As there, nothing says that a write had room for a part only. */
const phone = vi.hoisted(() => ({ room: Infinity, files: new Map<string, number>() }));
vi.mock('expo-file-system', () => ({
  Paths: { cache: 'cache', document: 'document' },
  File: class {
    readonly uri: string;
    constructor(...parts: string[]) {
      this.uri = parts.join('/');
    }
    get exists() {
      return phone.files.has(this.uri);
    }
    get size() {
      return phone.files.get(this.uri) ?? null;
    }
    write(bytes: Uint8Array, { append = false } = {}) {
      const before = append ? this.size! : 0;
      phone.files.set(this.uri, Math.min(phone.room, before + bytes.length));
    }
    delete() {
      phone.files.delete(this.uri);
    }
  },
}));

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

test('a browser that stores no blobs, as Safari in a private window, keeps a document all the same', async () => {
  const { put } = IDBObjectStore.prototype;
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, value, key) {
    if (!(value instanceof Blob)) return put.call(this, value, key);
    const refused = { error: new DOMException('Error preparing Blob data', 'UnknownError') } as IDBRequest;
    queueMicrotask(() => refused.onerror?.(new Event('error')));
    return refused;
  });
  const kept = await files.keepDocument('data:image/jpeg;base64,AQID', 'chatbg_1.jpg');
  vi.restoreAllMocks();
  await restart();
  expect(await files.readFile(kept)).toEqual(Uint8Array.of(1, 2, 3));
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

test('on a phone a file is there whole, or fails and leaves nothing behind', async () => {
  const { writeCacheFile, keepDocument } = await vi.importActual<typeof Files>('./files.ts');
  const video = new Uint8Array(5_000_000);
  expect(phone.files.get(await writeCacheFile('upload_1', video, ''))).toBe(5_000_000);
  for (const room of [4_500_000, 1_000_000]) {
    phone.room = room;
    await expect(writeCacheFile('upload_1', video, '')).rejects.toThrow('Your phone is full');
    expect(phone.files.size).toBe(0);
  }
  phone.room = 3;
  await expect(keepDocument('data:,photo', 'chatbg_1.jpg')).rejects.toThrow('Your phone is full');
  expect(phone.files.size).toBe(0);
});

test.each(['../secrets', 'a/b', '', '..', '.hidden', 'a%2Fb'])('%j is no name for a file', async (name) => {
  await expect(files.writeCacheFile(name, BYTES, 'image/png')).rejects.toThrow('Not a file name');
  await expect(files.keepDocument('data:,x', name)).rejects.toThrow('Not a file name');
});
