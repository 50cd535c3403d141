import type Sodium from 'libsodium-wrappers';
import { openPure, sealPure, TAG_BYTES } from './cipherPure';

/** On a line that is slower than that, the pure version is done first. */
const PATIENCE_MS = 10_000;

let sodium: typeof Sodium | null = null;
let loading: Promise<void> | null = null;

/**
 * Loads the WebAssembly version, which no first paint waits for. Where it can't run or doesn't come, the slower one
 * stays, and the next call tries again.
 */
export async function ready(): Promise<void> {
  if (sodium) return;
  loading ??= load().finally(() => {
    loading = null;
  });
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLong = new Promise<void>((resolve) => (timer = setTimeout(resolve, PATIENCE_MS)));
  await Promise.race([loading.catch(() => undefined), tooLong]);
  clearTimeout(timer);
}

export function seal(key: Uint8Array, nonce: Uint8Array, plain: Uint8Array, associated = ''): Uint8Array {
  if (!sodium) return sealPure(key, nonce, plain, associated);
  return sodium.crypto_aead_xchacha20poly1305_ietf_encrypt(plain, associated, null, nonce, key);
}

export function open(key: Uint8Array, nonce: Uint8Array, sealed: Uint8Array, associated = ''): Uint8Array {
  if (sealed.length < TAG_BYTES) throw new Error('Nothing sealed is this short');
  if (!sodium) return openPure(key, nonce, sealed, associated);
  return sodium.crypto_aead_xchacha20poly1305_ietf_decrypt(null, sealed, associated, nonce, key);
}

/** The package for phones brings this one along, too, but never tells when that couldn't be loaded. */
async function load(): Promise<void> {
  const { default: library } = await import('libsodium-wrappers');
  await library.ready;
  sodium = library;
}
