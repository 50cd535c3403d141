import { createHmac, randomBytes } from 'node:crypto';
import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { x25519 } from '@noble/curves/ed25519.js';
import type { Envelope } from '#/contract/chat';

// Writes sealed messages and files by their format alone, without the app's own code.

export interface Device {
  /** "<user id>:<device id>". */
  id: string;
  secretKey: Buffer;
  publicKey: Buffer;
}

export function newDevice(userId: string, deviceId = randomBytes(6).toString('hex')): Device {
  const secretKey = randomBytes(32);
  return {
    id: `${userId}:${deviceId}`,
    secretKey,
    publicKey: Buffer.from(x25519.getPublicKey(secretKey)),
  };
}

/** Seals a message from `sender` for the devices of a conversation, "dm:<id>:<id>" or "grp:<id>". */
export function sealMessage(
  content: unknown,
  context: string,
  sender: Device,
  readers: Pick<Device, 'id' | 'publicKey'>[],
): Envelope {
  const contentKey = randomBytes(32);
  const nonce = randomBytes(24);
  const s = sender.id.split(':')[0] ?? '';
  const plain = Buffer.from(JSON.stringify(content));
  const w = readers.map(({ id, publicKey }) => {
    const once = newDevice('');
    const secrets = [once, sender].map(({ secretKey }) => x25519.getSharedSecret(secretKey, publicKey));
    const salt = Buffer.concat([once.publicKey, publicKey, sender.publicKey]);
    const key = hkdf(Buffer.concat(secrets), salt, 'kivo e2ee wrap v1');
    const n = randomBytes(24);
    const wrapped = {
      e: b64(once.publicKey),
      n: b64(n),
      c: b64(seal(key, n, contentKey, `${context}|${s}|${id}`)),
    };
    return [id, wrapped];
  });
  return {
    v: 1,
    s,
    n: b64(nonce),
    c: b64(seal(contentKey, nonce, plain, `${context}|${s}`)),
    w: Object.fromEntries(w),
  };
}

/** An encrypted media file, from chunks of 64 KiB. */
export function sealFile(plain: Buffer, key = randomBytes(32), prefix = randomBytes(19)) {
  const count = Math.max(1, Math.ceil(plain.length / 65_536));
  const chunks = Array.from({ length: count }, (_, index) => {
    const place = Buffer.alloc(5);
    place.writeUInt32BE(index);
    place[4] = index === count - 1 ? 1 : 0;
    return seal(key, Buffer.concat([prefix, place]), plain.subarray(index * 65_536, (index + 1) * 65_536));
  });
  return { cipher: Buffer.concat([Buffer.from('KIVOEM01'), ...chunks]), chunks, key, prefix };
}

export const b64 = (bytes: Uint8Array) => Buffer.from(bytes).toString('base64');

function seal(key: Buffer, nonce: Buffer, plain: Buffer, associated = ''): Uint8Array {
  return xchacha20poly1305(key, nonce, Buffer.from(associated)).encrypt(plain);
}

/** RFC 5869 with one block of output. */
function hkdf(input: Buffer, salt: Buffer, info: string): Buffer {
  const hmac = (key: Buffer, text: Buffer) => createHmac('sha256', key).update(text).digest();
  return hmac(hmac(salt, input), Buffer.concat([Buffer.from(info), Buffer.from([1])]));
}
