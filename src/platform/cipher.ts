import {
  crypto_aead_xchacha20poly1305_ietf_decrypt as openNative,
  crypto_aead_xchacha20poly1305_ietf_encrypt as sealNative,
} from 'react-native-libsodium';
import { openPure, sealPure, TAG_BYTES } from './cipherPure';

// The package puts its functions here when it loads, if the build has its native part. The phone's engine runs
// ciphers written in JavaScript some fifty times slower.
const isNative = 'jsi_crypto_aead_xchacha20poly1305_ietf_encrypt' in globalThis;

/** Settles when sealing and opening run at full speed. They give the same bytes before that, only slower. */
export function ready(): Promise<void> {
  return Promise.resolve();
}

/**
 * XChaCha20-Poly1305 with a 32-byte key and a 24-byte nonce: the sealed bytes end with their 16-byte tag.
 * The associated text is not sealed, but the bytes open only with the same one.
 */
export function seal(key: Uint8Array, nonce: Uint8Array, plain: Uint8Array, associated = ''): Uint8Array {
  if (!isNative) return sealPure(key, nonce, plain, associated);
  return sealNative(plain, associated, null, nonce, key);
}

/** Throws when anything was changed: a key, the nonce, the associated text or a single byte. */
export function open(key: Uint8Array, nonce: Uint8Array, sealed: Uint8Array, associated = ''): Uint8Array {
  // The native part takes the tag's length off without a look.
  if (sealed.length < TAG_BYTES) throw new Error('Nothing sealed is this short');
  if (!isNative) return openPure(key, nonce, sealed, associated);
  return openNative(null, sealed, associated, nonce, key);
}
