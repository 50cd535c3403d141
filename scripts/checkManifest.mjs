// What the phone app may do and which services it has, as it will be built: the manifest of the native project, which
// `npx expo prebuild` has just made, together with those of the packages. An update of one can bring more with it.
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fail, ROOT } from './prepare.mjs';

const WANTED = {
  'uses-permission': [
    'ACCESS_NETWORK_STATE',
    'BLUETOOTH',
    'BLUETOOTH_CONNECT',
    'CAMERA',
    'FOREGROUND_SERVICE',
    'FOREGROUND_SERVICE_CAMERA',
    'FOREGROUND_SERVICE_MICROPHONE',
    'INTERNET',
    'MODIFY_AUDIO_SETTINGS',
    'POST_NOTIFICATIONS',
    'READ_CONTACTS',
    'READ_EXTERNAL_STORAGE',
    'RECEIVE_BOOT_COMPLETED',
    'RECORD_AUDIO',
    'VIBRATE',
    'WAKE_LOCK',
    'WRITE_EXTERNAL_STORAGE',
  ],
  service: [
    'CallService',
    'ExpoFirebaseMessagingService',
    'MediaProjectionService',
    'ModuleDependencies',
    'TaskJobService',
  ],
};

const { dependencies } = JSON.parse(readFileSync(join(ROOT, 'package.json'), 'utf8'));
const manifests = ['android/app', ...Object.keys(dependencies).map((name) => `node_modules/${name}/android`)]
  .map((folder) => join(ROOT, folder, 'src/main/AndroidManifest.xml'))
  .filter(existsSync)
  .map((file) => readFileSync(file, 'utf8').replace(/<!--.*?-->/gs, ''));

for (const [tag, wanted] of Object.entries(WANTED)) {
  const found = new Set();
  const removed = new Set();
  for (const [entry] of manifests.join('').matchAll(new RegExp(`<${tag}\\s[^>]*>`, 'g'))) {
    const name = /android:name="(?:[^"]*\.)?(\w+)"/.exec(entry)?.[1];
    (entry.includes('tools:node="remove"') ? removed : found).add(name);
  }
  const more = [...found].filter((name) => !removed.has(name) && !wanted.includes(name));
  const missing = wanted.filter((name) => !found.has(name) || removed.has(name));
  if (more.length > 0) fail(`The phone app has a ${tag} that nobody asked for: ${more.join(', ')}.`);
  if (missing.length > 0) fail(`The phone app lacks a ${tag}: ${missing.join(', ')}.`);
}
