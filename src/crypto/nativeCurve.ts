import { nativeModule } from '#/platform/nativeModule';
import { fromB64, toB64 } from './base64';
import type { Curve } from './primitives';

interface KivoCrypto {
  /** Keys and result in Base64. */
  x25519?: (secretKey: string, publicKey: string) => string;
}

// RFC 7748, section 6.1: Alice's secret key, Bob's public key, and what they share.
const ALICE = 'dwdtCnMYpX08FsFyUbJmRd9ML4frwJkqsXf7pR25LCo=';
const BOB = '3p7bfXt9wbTTW2HC7OQ1Nz+DQ8hbeGdNrfx+FG+IK08=';
const SHARED = 'Sl2dW6TOLeFyjjv0gDUPJeB+IclH0Z4zdvCbPB4WF0I=';

/** X25519 by a native module, which this project doesn't have: null without it. A known answer must come out right. */
export const nativeX25519 = probe();

function probe(): Curve | null {
  try {
    const module = nativeModule<KivoCrypto>('KivoCrypto');
    if (typeof module?.x25519 !== 'function') return null;
    const curve: Curve = (secretKey, publicKey) =>
      fromB64(module.x25519!(toB64(secretKey), toB64(publicKey)));
    return toB64(curve(fromB64(ALICE), fromB64(BOB))) === SHARED ? curve : null;
  } catch {
    return null;
  }
}
