import type { WrappedKey } from '#/contract/chat';
import { pause } from '#/lib/pause';
import { open, seal } from '#/platform/cipher';
import { hkdfSha256 } from '#/platform/curve';
import { randomBytes } from '#/platform/random';
import { nextTurn } from '#/platform/turn';
import { dhShared, fromB64, newIdentity, staticShared, toB64, type KeyPair } from './primitives';

/** A pair made ahead for one recipient, with the secret that it shares with them. */
interface Prepared {
  eph: KeyPair;
  dh1: Uint8Array;
}

const KEY_BYTES = 32;
const NONCE_BYTES = 24;
const POOL_PAUSE_MS = 30;
const PREPARE_PAUSE_MS = 40;
const LABEL = new TextEncoder().encode('kivo e2ee wrap v1');

const pool: KeyPair[] = [];
/** By the recipient's public key in Base64. */
const prepared = new Map<string, Prepared[]>();
let filling = false;
let preparing = false;

/** Makes key pairs ahead of their use, one at a time, so that sending needn't wait for them. */
export function warmEphemerals(count = 6): void {
  if (filling || pool.length >= count) return;
  filling = true;
  void (async () => {
    try {
      await pause(0);
      for (pool.push(newIdentity()); pool.length < count; pool.push(newIdentity()))
        await pause(POOL_PAUSE_MS);
    } catch {
      // Sending makes pairs of its own.
    }
    filling = false;
  })();
}

/** Does the slow half of wrapping for these recipients ahead of time. */
export function warmFor(identity: KeyPair, publicKeys: Uint8Array[], count = 2): void {
  const jobs = publicKeys.flatMap((key) => {
    const missing = count - (prepared.get(toB64(key))?.length ?? 0);
    return Array<Uint8Array>(Math.max(0, missing)).fill(key);
  });
  if (preparing || jobs.length === 0) return;
  preparing = true;
  void (async () => {
    await pause(0);
    for (const key of jobs) {
      prepare(identity, key);
      await pause(PREPARE_PAUSE_MS);
    }
    preparing = false;
  })();
}

/** Wraps a content key so that only the recipient's device opens it, and only as coming from this sender. */
export async function wrapKeyAsync(
  sender: KeyPair,
  recipient: Uint8Array,
  contentKey: Uint8Array,
  associated: string,
): Promise<WrappedKey> {
  const ready = prepared.get(toB64(recipient))?.pop();
  if (ready) return wrapWith(ready, sender, recipient, contentKey, associated);
  const eph = pool.pop() ?? newIdentity();
  await nextTurn();
  const dh1 = dhShared(eph.sk, recipient);
  await nextTurn();
  return wrapWith({ eph, dh1 }, sender, recipient, contentKey, associated);
}

export function wrapKey(
  sender: KeyPair,
  recipient: Uint8Array,
  contentKey: Uint8Array,
  associated: string,
): WrappedKey {
  const eph = newIdentity();
  return wrapWith({ eph, dh1: dhShared(eph.sk, recipient) }, sender, recipient, contentKey, associated);
}

/** Throws when the key was wrapped by another sender, for another device or with another associated text. */
export function unwrapKey(
  own: KeyPair,
  senderKey: Uint8Array,
  wrapped: WrappedKey,
  associated: string,
): Uint8Array {
  const ephemeralKey = fromB64(wrapped.e);
  if (ephemeralKey.length !== KEY_BYTES || senderKey.length !== KEY_BYTES) throw new Error('bad key');
  const secrets = [dhShared(own.sk, ephemeralKey), staticShared(own.sk, own.pk, senderKey)];
  const key = keyFrom(secrets, [ephemeralKey, own.pk, senderKey]);
  return open(key, fromB64(wrapped.n), fromB64(wrapped.c), associated);
}

function wrapWith(
  { eph, dh1 }: Prepared,
  sender: KeyPair,
  recipient: Uint8Array,
  contentKey: Uint8Array,
  associated: string,
): WrappedKey {
  const secrets = [dh1, staticShared(sender.sk, sender.pk, recipient)];
  const key = keyFrom(secrets, [eph.pk, recipient, sender.pk]);
  const nonce = randomBytes(NONCE_BYTES);
  return { e: toB64(eph.pk), n: toB64(nonce), c: toB64(seal(key, nonce, contentKey, associated)) };
}

/** `publicKeys`: ephemeral, recipient's, sender's. */
function keyFrom(secrets: Uint8Array[], publicKeys: Uint8Array[]): Uint8Array {
  return hkdfSha256(joined(secrets), joined(publicKeys), LABEL, KEY_BYTES);
}

function joined(parts: Uint8Array[]): Uint8Array {
  return Uint8Array.from(parts.flatMap((part) => [...part]));
}

function prepare(identity: KeyPair, recipient: Uint8Array): void {
  try {
    staticShared(identity.sk, identity.pk, recipient);
    const eph = newIdentity();
    const entry = { eph, dh1: dhShared(eph.sk, recipient) };
    const name = toB64(recipient);
    prepared.set(name, [...(prepared.get(name) ?? []), entry]);
  } catch {
    // Nothing can be sealed for this key; sending says so.
  }
}
