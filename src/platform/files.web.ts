import { useEffect, useReducer } from 'react';
import { inStore } from './database';
import { blobAt, documentAddress, documentName, type StoredBytes } from './fileBlobs';
import { checkFileName } from './fileNames';
import type { OpenFile } from './files';

/** The cache folder lasts as long as the page, as the addresses of its files do. */
const cache = new Map<string, string>();
/** Addresses for drawing documents, made once per page. */
const drawn = new Map<string, string>();

export async function readFile(address: string): Promise<Uint8Array> {
  return bytesOf(await blobAt(address));
}

export async function openFile(address: string): Promise<OpenFile> {
  const blob = await blobAt(address);
  return {
    size: blob.size,
    read: (from, to) => bytesOf(blob.slice(from, to)),
    close: () => undefined,
  };
}

export async function writeCacheFile(name: string, bytes: Uint8Array, type: string): Promise<string> {
  await deleteCacheFile(name);
  const address = URL.createObjectURL(new Blob([bytes as Uint8Array<ArrayBuffer>], { type }));
  cache.set(name, address);
  return address;
}

export async function listCacheFiles(): Promise<string[]> {
  return [...cache.keys()];
}

export async function deleteCacheFile(name: string): Promise<void> {
  release(cache, checkFileName(name));
}

/** What is picked or recorded lasts as long as the page. */
export async function deletePicked(): Promise<void> {}

/** So much is copied each time the page is left. A longer video is gone with the page. */
const MOST_KEPT = 50 * 1024 * 1024;

export async function keepPicked(address: string, name: string): Promise<string> {
  const { headers, body } = await fetch(address);
  void body?.cancel();
  if (Number(headers.get('content-length')) > MOST_KEPT) throw new Error('Too large to be copied');
  return keepDocument(address, name);
}

export async function findPicked(place: string): Promise<string> {
  const blob = await blobAt(place);
  // The document may be deleted before this is sent.
  return URL.createObjectURL(new Blob([await blob.arrayBuffer()], { type: blob.type }));
}

export const dropPicked = deleteDocument;

export async function keepDocument(address: string, name: string): Promise<string> {
  const blob = await blobAt(address);
  const keep = (document: Blob | StoredBytes) =>
    inStore('documents', 'readwrite', (store) => store.put(document, checkFileName(name)));
  // In a private window, Safari stores no files, but their bytes.
  await keep(blob).catch(async () => keep({ type: blob.type, bytes: await blob.arrayBuffer() }));
  release(drawn, name);
  return documentAddress(name);
}

export async function deleteDocument(address: string): Promise<void> {
  const name = documentName(address);
  if (name === null) return;
  await inStore('documents', 'readwrite', (store) => store.delete(name));
  release(drawn, name);
}

export function useFileAddress(address: string | null): string | null {
  const name = address === null ? null : documentName(address);
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);

  useEffect(() => {
    if (name === null || drawn.has(name)) return;
    let wanted = true;
    drawDocument(name).then(
      () => wanted && drawAgain(),
      () => undefined,
    );
    return () => {
      wanted = false;
    };
  }, [name]);

  return name === null ? address : (drawn.get(name) ?? null);
}

async function drawDocument(name: string): Promise<void> {
  const blob = await blobAt(documentAddress(name));
  if (!drawn.has(name)) drawn.set(name, URL.createObjectURL(blob));
}

function release(addresses: Map<string, string>, name: string): void {
  const address = addresses.get(name);
  if (address) URL.revokeObjectURL(address);
  addresses.delete(name);
}

async function bytesOf(blob: Blob): Promise<Uint8Array> {
  return new Uint8Array(await blob.arrayBuffer());
}
