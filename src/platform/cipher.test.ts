import { expect, test, vi } from 'vitest';
import * as cipher from './cipher.web';
import { openPure, sealPure } from './cipherPure';
import { sharedSecret } from './curve';
import { randomBytes } from './random.web';

vi.mock('./cipherPure', { spy: true });

const hex = (text: string) => Uint8Array.from(Buffer.from(text.replace(/\s/g, ''), 'hex'));

test('sealing gives the published bytes, before the fast version is loaded and after', async () => {
  // The bytes of libsodium's own check, without associated text.
  const key = hex('808182838485868788898a8b8c8d8e8f909192939495969798999a9b9c9d9e9f');
  const nonce = hex('404142434445464748494a4b4c4d4e4f5051525354555657');
  const plain = new TextEncoder().encode(
    "Ladies and Gentlemen of the class of '99: If I could offer you only one tip for the future, sunscreen would be it.",
  );
  const body = hex(`
    bd6d179d3e83d43b9576579493c0e939572a1700252bfaccbed2902c21396cbb
    731c7f1b0b4aa6440bf3a82f4eda7e39ae64c6708c54c216cb96b72e1213b452
    2f8c9ba40db5d945b11b69b982c1bb9e3f3fac2bc369488f76b2383565d3fff9
    21f9664c97637da9768812f615c68b13b52e`);
  expect(cipher.seal(key, nonce, plain).subarray(0, body.length)).toEqual(body);
  expect(sealPure).toHaveBeenCalledOnce();
  await cipher.ready();
  expect(cipher.seal(key, nonce, plain).subarray(0, body.length)).toEqual(body);
  expect(sealPure).toHaveBeenCalledOnce();
});

test('the fast version and the pure one open what the other sealed', async () => {
  await cipher.ready();
  const key = randomBytes(32);
  const nonce = randomBytes(24);
  for (const [size, associated] of [
    [0, ''],
    [1, 'für dich'],
    [65_536, ''],
  ] as const) {
    // A part of a longer array, as the pieces of a file are.
    const plain = randomBytes(size + 7).subarray(7);
    const sealed = cipher.seal(key, nonce, plain, associated);
    expect(sealed).toEqual(sealPure(key, nonce, plain, associated));
    expect(cipher.open(key, nonce, sealed, associated)).toEqual(plain);
    expect(openPure(key, nonce, sealed, associated)).toEqual(plain);

    const changed = sealed.slice();
    changed[0] = (changed[0] ?? 0) ^ 1;
    expect(() => cipher.open(key, nonce, changed, associated)).toThrow();
    expect(() => cipher.open(key, nonce, sealed, `${associated}.`)).toThrow();
  }
  expect(() => cipher.open(key, nonce, new Uint8Array(15))).toThrow();
});

test('a public key that gives a known secret is a bad key', () => {
  const alice = hex('77076d0a7318a57d3c16c17251b26645df4c612f25f2d5e4d4f8f1e6c4d6a4a1');
  expect(() => sharedSecret(alice, new Uint8Array(32))).toThrow('bad key');
  expect(() => sharedSecret(alice, new Uint8Array(31))).toThrow('bad key');
});
