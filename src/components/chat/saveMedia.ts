import { errorText } from '#/lib/errorText';
import { showToast } from '#/lib/toastBus';
import { readFile, writeCacheFile } from '#/platform/files';
import {
  askGalleryPermission,
  gallerySaving,
  pickFolder,
  SAVED,
  saveToGallery,
  writeIntoFolder,
} from '#/platform/gallery';
import { download } from '#/platform/download';
import * as kv from '#/platform/kv';

const FOLDER_KEY = 'kivo.saveDir';
const SILENCE_MS = 30_000;

const TYPES = new Map([
  ['mp4', 'video/mp4'],
  ['mov', 'video/quicktime'],
  ['webm', 'video/webm'],
  ['png', 'image/png'],
  ['webp', 'image/webp'],
  ['gif', 'image/gif'],
  ['heic', 'image/heic'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
]);

/** Saves a photo or video of a chat to the phone and tells how that went. */
export async function saveMedia(address: string | null, kind: 'image' | 'video'): Promise<void> {
  if (!address) return showToast('Still sending — try again in a moment', 2_000);
  const extension = extensionOf(address) ?? (kind === 'video' ? 'mp4' : 'jpg');
  const name = `Kivo_${Date.now()}.${extension}`;
  const mimeType = TYPES.get(extension) ?? (kind === 'video' ? 'video/mp4' : 'image/jpeg');
  try {
    const file = /^https?:/i.test(address) ? await fetched(address, name, mimeType) : address;
    if (gallerySaving) await intoGallery(file, name);
    else await intoFolder(file, name, mimeType);
  } catch (error) {
    const backedOut = /cancel|dismiss|abort/i.test(errorText(error));
    showToast(backedOut ? 'Not saved' : "Couldn't save — try again", 2_200);
  }
}

/** Inside the app: the address holds a key that must not reach the browser's history. */
async function fetched(address: string, name: string, mimeType: string): Promise<string> {
  showToast('Downloading…', 1_800);
  const { status, bytes } = await download(address, SILENCE_MS);
  if (status !== 200) throw new Error('The file is not there');
  return writeCacheFile(name, bytes, mimeType);
}

async function intoGallery(file: string, name: string): Promise<void> {
  if (!(await askGalleryPermission())) return showToast('Allow gallery access to save', 2_200);
  await saveToGallery(file, name);
  showToast(SAVED, 1_800);
}

async function intoFolder(uri: string, name: string, mimeType: string): Promise<void> {
  const file = { name, mimeType, bytes: await readFile(uri) };
  let folder = await kv.get(FOLDER_KEY).catch(() => null);
  const isWritten = folder !== null && (await writeIntoFolder(folder, file).then(...SUCCESS));
  if (!isWritten) {
    showToast('Choose Pictures, then “Use this folder”', 2_600);
    folder = await pickFolder();
    await writeIntoFolder(folder, file);
    await kv.set(FOLDER_KEY, folder).catch(() => undefined);
  }
  showToast('Saved', 1_800);
}

const SUCCESS = [() => true, () => false] as const;

/** Null also for "bin", as opened files of rarer types are called: with that no gallery would take a picture. */
function extensionOf(address: string): string | null {
  const [path = ''] = address.split('?', 1);
  return /\.(?!bin$)([a-z0-9]{2,5})$/i.exec(path.split('/').at(-1) ?? '')?.[1]?.toLowerCase() ?? null;
}
