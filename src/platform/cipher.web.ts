import type * as Sodium from 'react-native-libsodium';
import { openPure, sealPure, TAG_BYTES } from './cipherPure';

let sodium: typeof Sodium | null = null;
let loading: Promise<void> | null = null;

/** Loads the WebAssembly version, which no first paint waits for. Where it can't run, the slower one stays. */
export function ready(): Promise<void> {
  loading ??= load().catch(() => {
    loading = null;
  });
  return loading;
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

async function load(): Promise<void> {
  const library = await import('react-native-libsodium');
  await library.ready;
  sodium = library;
}
