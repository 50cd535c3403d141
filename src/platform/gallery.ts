import { Directory, File, Paths } from 'expo-file-system';
import { nativeModule } from './nativeModule';
import { Unavailable } from './unavailable';

/** Where the folder picker opens: the phone's shared pictures. */
const PICTURES = 'content://com.android.externalstorage.documents/document/primary%3APictures';

/** Whether files can be saved without asking for a folder; an installed app that is older than this code may not. */
export const gallerySaving = nativeModule('ExpoMediaLibraryNext') !== null;

/** What users are told of a file that `saveToGallery` has saved. */
export const SAVED: string = 'Saved to gallery';

/** Only to add files, never to read them. */
export async function askGalleryPermission(): Promise<boolean> {
  const { requestPermissionsAsync } = await load();
  return (await requestPermissionsAsync(true)).granted;
}

/** Adds a local file. `name` serves where the file has none that says what it is. */
export async function saveToGallery(uri: string, name: string): Promise<void> {
  const { Asset } = await load();
  if (/\.(?!bin$)\w{2,5}$/.test(new File(uri).name)) {
    await Asset.create(uri);
    return;
  }
  const named = new File(Paths.cache, name);
  if (named.exists) named.delete();
  await new File(uri).copy(named);
  try {
    await Asset.create(named.uri);
  } finally {
    named.delete();
  }
}

/** The address of a folder that the user chose; it stays valid after a restart. Fails with "cancel" in its message when the user backs out. */
export async function pickFolder(): Promise<string> {
  return (await Directory.pickDirectoryAsync(PICTURES)).uri;
}

export async function writeIntoFolder(
  folder: string,
  file: { name: string; mimeType: string; bytes: Uint8Array },
): Promise<void> {
  const created = new Directory(folder).createFile(file.name, file.mimeType);
  created.write(file.bytes);
}

async function load() {
  if (!gallerySaving) throw new Unavailable('The gallery is');
  return import('expo-media-library');
}
