import { getRandomBytes } from 'expo-crypto';

const MOST_AT_ONCE = 1024;

/** Bytes from the system's secure random source. */
export function randomBytes(count: number): Uint8Array {
  if (count <= MOST_AT_ONCE) return getRandomBytes(count);
  const bytes = new Uint8Array(count);
  for (let at = 0; at < count; at += MOST_AT_ONCE) {
    bytes.set(getRandomBytes(Math.min(MOST_AT_ONCE, count - at)), at);
  }
  return bytes;
}
