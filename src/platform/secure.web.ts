import { inStore } from './database';
import * as kv from './kv';
import { Unavailable } from './unavailable';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const KEY_FORM = /^[A-Za-z0-9._-]+$/;
/** Stands in the plain store once a secret has been stored. */
const HOLDS_SOME = 'kivo.secrets';
let master: Promise<CryptoKey> | null = null;

/**
 * A browser has no keystore. Values are sealed with a key that scripts can use but never read out, and both
 * stay in this browser's database. A page from an unsafe address has no such keys, and in some private windows the
 * database never opens. Fails while one that holds secrets can't be opened: they are still there.
 */
export async function available(): Promise<boolean> {
  try {
    await masterKey();
    return true;
  } catch (error) {
    if (error instanceof Unavailable || !(await kv.get(HOLDS_SOME).catch(() => null))) return false;
    throw error;
  }
}

export async function get(key: string): Promise<string | null> {
  checkKey(key);
  const sealed = await inStore<Sealed | undefined>('secrets', 'readonly', (store) => store.get(key));
  if (!sealed) return null;
  const master = await masterKey();
  // What another key has sealed is lost for good, as on a phone: it counts as nothing.
  const plain = await crypto.subtle.decrypt(algorithm(key, sealed.iv), master, sealed.data).catch(() => null);
  return plain && new TextDecoder().decode(plain);
}

export async function set(key: string, value: string): Promise<void> {
  checkKey(key);
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const plain = new TextEncoder().encode(value);
  const data = await crypto.subtle.encrypt(algorithm(key, iv), await masterKey(), plain);
  await inStore('secrets', 'readwrite', (store) => store.put({ iv, data } satisfies Sealed, key));
  await kv.set(HOLDS_SOME, 'yes').catch(() => undefined);
}

export async function remove(key: string): Promise<void> {
  checkKey(key);
  await inStore('secrets', 'readwrite', (store) => store.delete(key));
}

function checkKey(key: string): void {
  if (!KEY_FORM.test(key)) throw new Error(`Not a key of the secure store: ${JSON.stringify(key)}`);
}

/** A sealed value opens only under the key that it was stored for. */
function algorithm(key: string, iv: Uint8Array<ArrayBuffer>): AesGcmParams {
  return { name: 'AES-GCM', iv, additionalData: new TextEncoder().encode(key) };
}

function masterKey(): Promise<CryptoKey> {
  master ??= loadMasterKey().catch((error: unknown) => {
    master = null;
    throw error;
  });
  return master;
}

async function loadMasterKey(): Promise<CryptoKey> {
  if (typeof indexedDB === 'undefined' || !globalThis.crypto?.subtle)
    throw new Unavailable('Secure storage is');
  const read = () => inStore<CryptoKey | undefined>('keys', 'readonly', (store) => store.get('master'));
  const stored = await read();
  if (stored) return stored;

  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  // Another tab may have stored one meanwhile: `add` leaves it in place, and then that one counts.
  await inStore('keys', 'readwrite', (store) => store.add(made, 'master')).catch(() => undefined);
  const kept = await read();
  if (!kept) throw new Unavailable('Secure storage is');
  return kept;
}
