import { Unavailable } from './unavailable';

const FORGET_AFTER_MS = 60_000;

export const gallerySaving = true;

export const SAVED: string = 'Saved';

export async function askGalleryPermission(): Promise<boolean> {
  return true;
}

/** The browser's gallery is its downloads. */
export async function saveToGallery(uri: string, name: string): Promise<void> {
  const reply = await fetch(uri);
  if (!reply.ok) throw new Error('The file can’t be read');
  const copy = URL.createObjectURL(await reply.blob());
  const link = document.createElement('a');
  link.href = copy;
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(copy), FORGET_AFTER_MS);
}

/** A page can't keep a folder's address. */
export async function pickFolder(): Promise<string> {
  throw new Unavailable('Folders are');
}

export async function writeIntoFolder(
  _folder: string,
  _file: { name: string; mimeType: string; bytes: Uint8Array },
): Promise<void> {
  throw new Unavailable('Folders are');
}
