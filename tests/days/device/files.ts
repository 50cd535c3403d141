/* eslint-disable import/export -- these exports take the place of the app's own */
import type * as files from '#/platform/files';

export * from '#/platform/files.web';

/** The files of a phone that a day has made. Those of the cache go with the app, documents stay. */
declare const device: {
  cache: Map<string, Uint8Array>;
  documents: Map<string, Uint8Array>;
  inStore<T>(work: () => T): Promise<T>;
};

const DOCUMENT = 'document:';
/** What the camera or the recorder has written. */
const TAKEN = 'taken:';
/** Any other address is a picture that somebody has picked. */
const PICTURE = new Uint8Array(900);

export const readFile: typeof files.readFile = async (address) => {
  const held = device.cache.get(address) ?? device.documents.get(address);
  if (!held && /^(document|taken):|^unsent_/.test(address)) throw new Error('That file is gone');
  return held ?? PICTURE;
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
  device.cache.set(name, bytes);
  return name;
};
export const listCacheFiles: typeof files.listCacheFiles = async () => [...device.cache.keys()];
export const deleteCacheFile: typeof files.deleteCacheFile = async (name) => void device.cache.delete(name);
export const deletePicked: typeof files.deletePicked = async () => {
  for (const name of [...device.cache.keys()]) if (name.startsWith(TAKEN)) device.cache.delete(name);
};

export const keepDocument: typeof files.keepDocument = async (address, name) => {
  const bytes = await readFile(address);
  await device.inStore(() => device.documents.set(DOCUMENT + name, bytes));
  return DOCUMENT + name;
};
export const deleteDocument: typeof files.deleteDocument = async (address) =>
  device.inStore(() => void device.documents.delete(address));
export const useFileAddress: typeof files.useFileAddress = (address) => address;
