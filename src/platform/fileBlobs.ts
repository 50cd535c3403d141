import { inStore } from './database';

/** In the browser a document's address names it in the database; other addresses are the browser's own. */
const DOCUMENT = 'document:';

export function documentAddress(name: string): string {
  return DOCUMENT + name;
}

export function documentName(address: string): string | null {
  return address.startsWith(DOCUMENT) ? address.slice(DOCUMENT.length) : null;
}

export async function blobAt(address: string): Promise<Blob> {
  const name = documentName(address);
  if (name === null) return (await fetch(address)).blob();
  const blob = await inStore<Blob | undefined>('documents', 'readonly', (store) => store.get(name));
  if (!blob) throw new Error('There is no such document');
  return blob;
}
