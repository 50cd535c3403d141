/* eslint-disable import/export -- these exports take the place of the app's own */
import type * as files from '#/platform/files';

export * from '#/platform/files.web';

/** The files of a phone that a day has made. Those of the cache go with the app, documents stay. */
declare const device: { documents: Map<string, Uint8Array> };

const cache = new Map<string, Uint8Array>();
const DOCUMENT = 'document:';
/** Any other address is a picture that somebody has picked. */
const PICTURE = new Uint8Array(900);

export const readFile: typeof files.readFile = async (address) => {
  if (!address.startsWith(DOCUMENT)) return cache.get(address) ?? PICTURE;
  const kept = device.documents.get(address);
  if (!kept) throw new Error('That file is gone');
  return kept;
};

export const openFile: typeof files.openFile = async (address) => {
  const bytes = await readFile(address);
  return {
    size: bytes.length,
    read: async (from, to) => bytes.subarray(from, to),
    close: () => undefined,
  };
};

export const writeCacheFile: typeof files.writeCacheFile = async (name, bytes) => {
  cache.set(name, bytes);
  return name;
};
export const listCacheFiles: typeof files.listCacheFiles = async () => [...cache.keys()];
export const deleteCacheFile: typeof files.deleteCacheFile = async (name) => void cache.delete(name);

export const keepDocument: typeof files.keepDocument = async (address, name) => {
  device.documents.set(DOCUMENT + name, await readFile(address));
  return DOCUMENT + name;
};
export const deleteDocument: typeof files.deleteDocument = async (address) =>
  void device.documents.delete(address);
export const useFileAddress: typeof files.useFileAddress = (address) => address;
