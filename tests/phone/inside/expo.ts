/*
 * Makes Expo's native modules when the script first asks for them. A name read from expo.modules
 * goes to expoModule, which joins the entry in answers with the names that the host lists, fills
 * the gaps and remembers the result. Picked photos are copied into the cache folder, and the path
 * of one that was lost waits in a kept store until the app asks for it.
 */
import { host } from './host';
import { complete, watched, type Answers } from './native';
import { EventEmitter, NativeModule, SharedObject, SharedRef } from './expoObjects';
import { NativeRequest, NativeResponse } from './expoFetch';
import { FileSystemDirectory, FileSystemFile } from './expoFiles';
import { AudioPlayer, AudioRecorder } from './sound';
import { kept } from './storage';

const secrets = kept('secrets.json');
const documents = `${host.folder}/documents/`;
const cache = `${host.folder}/cache/`;
for (const folder of [documents, cache]) host.files.makeFolder(folder);

const granted = { status: 'granted', granted: true, canAskAgain: true, expires: 'never' };

/** The phone ends the app while its camera or gallery is open. */
export const picker = { isLost: false };
const lost = kept('lost.json');

/**
 * Copies the photo to a file ending in .taken first. Normally handOver copies that to a fresh
 * .jpg, which the app gets. When isLost is set, only the path is stored and the promise never
 * settles, as for an app that was ended while waiting; getPendingResultAsync hands the photo over
 * later.
 */
function pick() {
  const taken = `${newPick()}.taken`;
  host.files.copy(host.photo, taken);
  if (!picker.isLost) return Promise.resolve(handOver(taken));
  lost.set('photo', taken);
  return new Promise(() => undefined);
}

function handOver(taken: string) {
  const path = newPick();
  host.files.copy(taken, path);
  const photo = { uri: `file://${path}`, width: 1080, height: 1350, type: 'image', mimeType: 'image/jpeg' };
  return { canceled: false, assets: [{ ...photo, fileSize: host.files.size(path) }] };
}

function newPick() {
  host.files.makeFolder(`${cache}ImagePicker`);
  // Eight random bytes, written as decimal numbers in a row, make the name, so that one pick
  // doesn't overwrite another.
  return `${cache}ImagePicker/${host.randomBytes(8).join('')}.jpg`;
}

/**
 * The entry is deleted as it is read, so a lost photo is handed over once and the next call gets
 * null.
 */
function handOverLost() {
  const taken = lost.get('photo');
  lost.delete('photo');
  return Promise.resolve(taken ? handOver(taken) : null);
}

const answers: Record<string, Answers> = {
  ExponentConstants: {
    manifest: JSON.stringify({ name: 'Kivo', slug: 'kivo' }),
    executionEnvironment: 'bare',
  },
  ExpoUpdates: { isEnabled: false, initialContext: {} },
  ExpoTaskManager: {
    EVENT_NAME: 'TaskManager.executeTask',
    getRegisteredTasksAsync: () => Promise.resolve([]),
  },
  // As in a build without a service for pushes.
  ExpoPushTokenManager: {
    getDevicePushTokenAsync: () => Promise.reject(new Error('There is no FirebaseApp')),
  },
  ExpoAsset: { downloadAsync: (address: string) => Promise.resolve(address) },
  ExpoFontLoader: { getLoadedFonts: () => [] },
  ExpoSecureStore: {
    getValueWithKeyAsync: (name: string) => Promise.resolve(secrets.get(name) ?? null),
    getValueWithKeySync: (name: string) => secrets.get(name) ?? null,
    setValueWithKeyAsync: (text: string, name: string) => Promise.resolve(secrets.set(name, text)),
    setValueWithKeySync: (text: string, name: string) => secrets.set(name, text),
    deleteValueWithKeyAsync: (name: string) => Promise.resolve(secrets.delete(name)),
  },
  ExpoCrypto: { getRandomValues: (into: Uint8Array) => into.set(host.randomBytes(into.length)) },
  ExpoAudio: { AudioPlayer, AudioRecorder },
  ExpoFetchModule: { NativeRequest, NativeResponse },
  FileSystem: {
    FileSystemFile,
    FileSystemDirectory,
    documentDirectory: `file://${documents}`,
    cacheDirectory: `file://${cache}`,
    bundleDirectory: 'asset://',
  },
  ExponentImagePicker: {
    launchImageLibraryAsync: pick,
    launchCameraAsync: pick,
    getPendingResultAsync: handOverLost,
  },
};

const made = new Map<string, object>();

/**
 * Gives undefined for a module that the host doesn't list, even if answers has an entry for it.
 */
function expoModule(name: string): object | undefined {
  const names = host.natives.get(name);
  if (!names) return undefined;
  const found = made.get(name);
  if (found) return found;
  const module = Object.assign(new NativeModule(), { __expo_module_name__: name, ViewPrototypes: {} });
  const own = answers[name] ?? {};
  // The class comes from answers, or is an empty SharedObject. The same names go to the prototype
  // and to the class itself, so that calls on an instance and static ones both find something;
  // what the class already has stays. Putting it into own lets the later complete define it on the
  // module.
  for (const [each, members] of names.classes) {
    const Class = (own[each] as typeof SharedObject) ?? class extends SharedObject {};
    complete(`${name}.${each}`, Class.prototype, members, {});
    complete(`${name}.${each}`, Class, members, {});
    own[each] = Class;
  }
  for (const each of names.functions.keys()) {
    // Grants each permission that the module can ask for, such as getCameraPermissionsAsync. This
    // has to come before complete, which would otherwise fill these functions in with a null
    // result.
    if (/^(request|get)\w*PermissionsAsync$/.test(each)) own[each] = () => Promise.resolve(granted);
  }
  complete(name, module, names, own);
  const whole = watched(name, module, names);
  // Remembered by name, so that listeners added through one read of the module are there at the
  // next.
  made.set(name, whole);
  return whole;
}

export const expo = {
  EventEmitter,
  NativeModule,
  SharedObject,
  SharedRef,
  modules: new Proxy({}, { get: (_, name) => (typeof name === 'string' ? expoModule(name) : undefined) }),
  getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
  cacheDir: cache,
  documentsDir: documents,
};
