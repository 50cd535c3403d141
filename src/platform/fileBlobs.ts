import { inStore } from './database';

/** In the browser a document's address names it in the database; other addresses are the browser's own. */
const DOCUMENT = 'document:';

/** A document, where the browser stores no blobs. */
export interface StoredBytes {
  type: string;
  bytes: ArrayBuffer;
}

export function documentAddress(name: string): string {
  return DOCUMENT + name;
}

export function documentName(address: string): string | null {
  return address.startsWith(DOCUMENT) ? address.slice(DOCUMENT.length) : null;
}

export async function blobAt(address: string): Promise<Blob> {
  const name = documentName(address);
  if (name === null) return (await fetch(address)).blob();
  const kept = await inStore<Blob | StoredBytes | undefined>('documents', 'readonly', (store) =>
    store.get(name),
  );
  if (!kept) throw new Error('There is no such document');
  return kept instanceof Blob ? kept : new Blob([kept.bytes], { type: kept.type });
}
