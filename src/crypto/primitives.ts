import { publicKeyOf, sharedSecret } from '#/platform/curve';
import { randomBytes } from '#/platform/random';
import { toB64 } from './base64';
import { setWithin } from './tables';

export { fromB64, toB64 } from './base64';

/** An X25519 pair, of a device or made for one message. */
export interface KeyPair {
  sk: Uint8Array;
  pk: Uint8Array;
}

/** X25519 of a secret key with someone's public key. */
export type Curve = (secretKey: Uint8Array, publicKey: Uint8Array) => Uint8Array;

const MOST_STATIC_SECRETS = 400;

let nativeCurve: Curve | null = null;
const staticSecrets = new Map<string, Uint8Array>();

/** Puts a faster X25519 in place of the one written in JavaScript; anything that is no function takes it out. */
export function useNativeCurve(curve: unknown): void {
  nativeCurve = typeof curve === 'function' ? (curve as Curve) : null;
}

export function newIdentity(): KeyPair {
  const sk = randomBytes(32);
  return { sk, pk: publicKeyOf(sk) };
}

export function dhPublic(secretKey: Uint8Array): Uint8Array {
  return publicKeyOf(secretKey);
}

/** A result that is all zero would be a secret that everybody knows: "bad key". */
export function dhShared(secretKey: Uint8Array, publicKey: Uint8Array): Uint8Array {
  const secret = fastSecret(secretKey, publicKey) ?? sharedSecret(secretKey, publicKey);
  if (secret.every((byte) => byte === 0)) throw new Error('bad key');
  return secret;
}

/** The secret that two devices always share. It takes part in every message between them, so it is kept. */
export function staticShared(secretKey: Uint8Array, ownKey: Uint8Array, otherKey: Uint8Array): Uint8Array {
  const name = `${toB64(ownKey)}:${toB64(otherKey)}`;
  const known = staticSecrets.get(name);
  if (known) return known;
  const secret = dhShared(secretKey, otherKey);
  setWithin(staticSecrets, MOST_STATIC_SECRETS, name, secret);
  return secret;
}

export function newDeviceId(): string {
  return toB64(randomBytes(9)).replace(/[+/]/g, 'x');
}

function fastSecret(secretKey: Uint8Array, publicKey: Uint8Array): Uint8Array | null {
  try {
    return nativeCurve && nativeCurve(secretKey, publicKey);
  } catch {
    return null;
  }
}
