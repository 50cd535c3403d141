import type * as Audio from 'expo-audio';

let found: typeof Audio | null | undefined;

/** The phone's audio package, looked up once, on first use: a build without its native half runs on without sound. */
export function audioModule(): typeof Audio | null {
  if (found === undefined) {
    try {
      // eslint-disable-next-line @typescript-eslint/no-require-imports -- loading it throws when the native half is missing
      found = require('expo-audio') as typeof Audio;
    } catch {
      found = null;
    }
  }
  return found;
}
