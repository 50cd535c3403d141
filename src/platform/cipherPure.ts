import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';

export const TAG_BYTES = 16;

export function sealPure(key: Uint8Array, nonce: Uint8Array, plain: Uint8Array, associated = ''): Uint8Array {
  return xchacha20poly1305(key, nonce, new TextEncoder().encode(associated)).encrypt(plain);
}

export function openPure(
  key: Uint8Array,
  nonce: Uint8Array,
  sealed: Uint8Array,
  associated = '',
): Uint8Array {
  return xchacha20poly1305(key, nonce, new TextEncoder().encode(associated)).decrypt(sealed);
}
