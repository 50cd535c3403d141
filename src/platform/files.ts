import { Directory, File, FileMode, Paths } from 'expo-file-system';
import { checkFileName } from './fileNames';
import * as kv from './kv';
import { lostPicker } from './openPicker';

/** A file that is read piece by piece, so that a long video never lies in memory whole. */
export interface OpenFile {
  size: number;
  /** The bytes from one offset up to another, or to the end of the file. */
  read: (from: number, to: number) => Promise<Uint8Array>;
  close: () => void;
}

/** Writing stops for the interface after each piece of this size. */
const PIECE = 2 * 1024 * 1024;

/** The bytes at a "file:", "content:", "blob:" or "data:" address. */
export async function readFile(address: string): Promise<Uint8Array> {
  return address.startsWith('data:') ? dataBytes(address) : new File(address).bytes();
}

export async function openFile(address: string): Promise<OpenFile> {
  if (!address.startsWith('file:')) return inMemory(await readFile(address));
  const handle = new File(address).open(FileMode.ReadOnly);
  return {
    size: handle.size ?? 0,
    read: async (from, to) => {
      handle.offset = from;
      return handle.readBytes(to - from);
    },
    close: () => handle.close(),
  };
}

/**
 * Writes a file of the cache folder, over one of the same name, and answers its address. It is there whole or, as on a
 * full phone, not at all.
 */
export async function writeCacheFile(name: string, bytes: Uint8Array, _type: string): Promise<string> {
  return writeWhole(new File(Paths.cache, checkFileName(name)), bytes);
}

export async function listCacheFiles(): Promise<string[]> {
  return Paths.cache.list().flatMap((entry) => (entry instanceof File ? [entry.name] : []));
}

export async function deleteCacheFile(name: string): Promise<void> {
  const file = new File(Paths.cache, checkFileName(name));
  if (file.exists) file.delete();
}

/** The picker and the camera put their files here. */
const PICKED = 'ImagePicker';
/** Addresses of those that a later run of the app needs. */
const KEPT = 'kivo.keptPicks.v1';

/** Deletes what the phone's picker, camera and recorder have handed to the app, but for what is kept. */
export async function deletePicked(): Promise<void> {
  const recorded = new Directory(Paths.cache, 'Audio');
  if (recorded.exists) recorded.delete();
  const picked = new Directory(Paths.cache, PICKED);
  // What the camera took while the phone ended the app hasn't been handed over yet.
  if (!picked.exists || (await lostPicker())) return;
  const kept = await keptPicks();
  if (kept.length === 0) return picked.delete();
  const names = kept.map((address) => new File(address).name);
  for (const entry of picked.list()) if (!names.includes(entry.name)) entry.delete();
}

/**
 * Keeps a picked or recorded file for a later run of the app, and answers by what `findPicked` finds it there. What was
 * picked stays where it is, as a video may be large. One call at a time.
 */
export async function keepPicked(address: string, name: string): Promise<string> {
  if (!isPicked(address)) return keepDocument(address, name);
  const kept = await keptPicks();
  if (!kept.includes(address)) await kv.set(KEPT, JSON.stringify([...kept, address]));
  return address;
}

/** An address at which the file can be used, and deleted, in this run. Fails when it is gone. */
export async function findPicked(place: string): Promise<string> {
  const file = new File(place);
  if (!file.exists) throw new Error('That file is gone');
  if (isPicked(place)) return place;
  // By this name a log-out or the next start clears it away.
  const copy = new File(Paths.cache, `unsent_${file.name}`);
  await file.copy(copy, { overwrite: true });
  return copy.uri;
}

/** No later run needs it. What this one may still use goes with the next start. */
export async function dropPicked(place: string): Promise<void> {
  if (!isPicked(place)) return deleteDocument(place);
  const left = (await keptPicks()).filter((address) => address !== place);
  await (left.length > 0 ? kv.set(KEPT, JSON.stringify(left)) : kv.remove(KEPT));
}

const isPicked = (address: string) => address.includes(`/${PICKED}/`);
const keptPicks = async () => JSON.parse((await kv.get(KEPT)) ?? '[]') as string[];

/** Copies a file into the document folder. The answered address is good after a restart too. */
export async function keepDocument(address: string, name: string): Promise<string> {
  const kept = new File(Paths.document, checkFileName(name));
  if (address.startsWith('data:')) return writeWhole(kept, dataBytes(address));
  await new File(address).copy(kept, { overwrite: true });
  return kept.uri;
}

/** Deletes a file of the document folder; a file anywhere else stays. */
export async function deleteDocument(address: string): Promise<void> {
  const file = new File(address);
  const isDocument = new File(Paths.document, file.name).uri === file.uri;
  if (isDocument && file.exists) file.delete();
}

/** The address under which views can draw a file: null for the moment that a browser takes to find a document. */
export function useFileAddress(address: string | null): string | null {
  return address;
}

async function writeWhole(file: File, bytes: Uint8Array): Promise<string> {
  try {
    file.write(bytes.subarray(0, PIECE));
    for (let at = PIECE; at < bytes.length; at += PIECE) {
      await new Promise((resolve) => setTimeout(resolve, 0));
      file.write(bytes.subarray(at, at + PIECE), { append: true });
    }
    // The package doesn't tell when the phone has taken only a part of a piece.
    if (file.size !== bytes.length) throw new Error('Your phone is full');
    return file.uri;
  } catch (error) {
    if (file.exists) file.delete();
    throw error;
  }
}

function inMemory(bytes: Uint8Array): OpenFile {
  return { size: bytes.length, read: async (from, to) => bytes.subarray(from, to), close: () => undefined };
}

function dataBytes(address: string): Uint8Array {
  const comma = address.indexOf(',');
  const content = decodeURIComponent(address.slice(comma + 1));
  if (!address.slice(0, comma).endsWith(';base64')) return new TextEncoder().encode(content);
  return Uint8Array.from(atob(content), (character) => character.charCodeAt(0));
}
