import { x25519 } from '@noble/curves/ed25519.js';
import { hkdf } from '@noble/hashes/hkdf.js';
import { sha256 as hash } from '@noble/hashes/sha2.js';

/** X25519 of a secret key with the base point. Any 32 bytes are a secret key. */
export function publicKeyOf(secretKey: Uint8Array): Uint8Array {
  return x25519.getPublicKey(secretKey);
}

/** X25519 of a secret key with someone's public key. A key that would give away a known secret is a "bad key". */
export function sharedSecret(secretKey: Uint8Array, publicKey: Uint8Array): Uint8Array {
  try {
    return x25519.getSharedSecret(secretKey, publicKey);
  } catch {
    throw new Error('bad key');
  }
}

export function sha256(bytes: Uint8Array): Uint8Array {
  return hash(bytes);
}

/** HKDF over SHA-256. Without a salt the standard's own (32 zero bytes) serves. */
export function hkdfSha256(
  input: Uint8Array,
  salt: Uint8Array | undefined,
  info: Uint8Array,
  length: number,
): Uint8Array {
  return hkdf(hash, input, salt, info, length);
}
