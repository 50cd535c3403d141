/*
 * Checks the curve, key derivation, Base64 and key wrapping against published vectors and through
 * round trips. The installed curve, the table of static secrets and the stock of prepared pairs
 * live in module variables, so what one test leaves there reaches the next. That is why the curve
 * is taken out after each X25519 test and modules are reset between the native cases.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { hkdfSha256 } from '#/platform/curve';
import {
  dhPublic,
  dhShared,
  fromB64,
  newDeviceId,
  newIdentity,
  staticShared,
  toB64,
  useNativeCurve as installCurve,
} from './primitives';
import { unwrapKey, warmEphemerals, warmFor, wrapKey, wrapKeyAsync } from './wrap';

const hex = (text: string) => Uint8Array.from(Buffer.from(text, 'hex'));
const text = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');

/**
 * The same keys as in nativeCurve, in hex instead of Base64; the native cases below rely on the
 * two agreeing.
 */
const ALICE = hex('77076d0a7318a57d3c16c17251b26645df4c2f87ebc0992ab177fba51db92c2a');
const BOB_PUBLIC = hex('de9edb7d7b7dc1b4d35b61c2ece435373f8343c85b78674dadfc7e146f882b4f');
const SHARED = '4a5d9d5ba4ce2de1728e3bf480350f25e07e21c947d19e3376f09b3c1e161742';

describe('X25519', () => {
  afterEach(() => installCurve(null));

  test('gives the results of RFC 7748, with the native part, without it, and when it fails', () => {
    expect(text(dhPublic(ALICE))).toBe('8520f0098930a754748b7ddcb43ef75a0dbf3a0d26381af4eba4a98eaa9b4e6a');
    expect(text(dhShared(ALICE, BOB_PUBLIC))).toBe(SHARED);
    installCurve(() => {
      throw new Error('no such key');
    });
    // The throwing curve counts as no answer, so dhShared falls back to the JavaScript one.
    expect(text(dhShared(ALICE, BOB_PUBLIC))).toBe(SHARED);
    const native = vi.fn(() => hex(SHARED));
    installCurve(native);
    // The other key is random here, so SHARED can only have come from the installed curve.
    expect(text(dhShared(ALICE, newIdentity().pk))).toBe(SHARED);
    expect(native).toHaveBeenCalledOnce();
  });

  test('refuses a key that would give away the secret', () => {
    expect(() => dhShared(ALICE, new Uint8Array(32))).toThrow('bad key');
    // The check for zeros comes after either curve, so a native answer is refused just the same.
    installCurve(() => new Uint8Array(32));
    expect(() => dhShared(ALICE, BOB_PUBLIC)).toThrow('bad key');
  });

  test('computes the secret of two devices once, and forgets the oldest of 400', () => {
    // Returns the other key as the secret, which is cheap and, for the keys made below, never all
    // zero.
    const curve = vi.fn((_: Uint8Array, other: Uint8Array) => other);
    installCurve(curve);
    const own = newIdentity();
    // The number goes into the first two bytes, low byte first: 300 gives 44 and 1. The remaining
    // ones keep key(0) from being all zero.
    const key = (number: number) =>
      new Uint8Array(32)
        .fill(1)
        .fill(number % 256, 0, 1)
        .fill(number >> 8, 1, 2);
    for (let number = 0; number < 401; number += 1) staticShared(own.sk, own.pk, key(number));
    // Key 400 was one too many and pushed out key 0, while key 1 is still held. Asking for key 0
    // first would store it again and push out key 1.
    staticShared(own.sk, own.pk, key(1));
    expect(curve).toHaveBeenCalledTimes(401);
    staticShared(own.sk, own.pk, key(0));
    expect(curve).toHaveBeenCalledTimes(402);
  });
});

describe('the native X25519', () => {
  // The probe runs once, while its module loads; without a reset the second case would get the
  // first one's result.
  afterEach(() => vi.resetModules());

  test.each([
    ['is used when it knows the published answer', SHARED, true],
    ['is left alone when it answers anything else', SHARED.replace('4a', '4b'), false],
  ])('%s', async (_, answer, used) => {
    const x25519 = vi.fn(() => Buffer.from(answer, 'hex').toString('base64'));
    // Unlike vi.mock, doMock isn't lifted to the top, so it can use this case's x25519, but it has
    // to precede the import.
    vi.doMock('#/platform/nativeModule', () => ({ nativeModule: () => ({ x25519 }) }));
    const { nativeX25519 } = await import('./nativeCurve');
    expect(nativeX25519 !== null).toBe(used);
    expect(x25519).toHaveBeenCalledWith(toB64(ALICE), toB64(BOB_PUBLIC));
  });
});

test('HKDF gives the results of RFC 5869', () => {
  const input = hex('0b'.repeat(22));
  const info = hex('f0f1f2f3f4f5f6f7f8f9');
  // 42 bytes are more than one SHA-256 block of 32, so the expansion has to run twice.
  expect(text(hkdfSha256(input, hex('000102030405060708090a0b0c'), info, 42))).toBe(
    '3cb25f25faacd57a90434f64d0362f2a2d2d0a90cf1a5a4c5db02d56ecc4c5bf34007208d5b887185865',
  );
  expect(text(hkdfSha256(input, undefined, new Uint8Array(), 42))).toBe(
    '8da4e775a563c18f715f802a063c5a31b8a11f5c5ee1879ec3454e5f3c738d2d9d201395faa4b61a96c8',
  );
});

test('Base64 is read whatever stands between its characters', () => {
  for (let length = 0; length < 40; length += 1) {
    const bytes = newIdentity().sk.slice(0, length);
    const written = toB64(bytes);
    expect(written).toBe(Buffer.from(bytes).toString('base64'));
    // Puts a space, a line break, "-" and "_" after every five characters; the last two are
    // skipped too, not read as the URL-safe alphabet.
    expect(fromB64(written.replace(/.{5}/g, '$& \n-_'))).toEqual(bytes);
    expect(fromB64(written.replace(/=+$/, ''))).toEqual(bytes);
  }
  expect(fromB64('=')).toHaveLength(0);
  // Nine bytes fill exactly 12 characters, so no "=" can turn up in the id.
  expect(newDeviceId()).toMatch(/^[A-Za-z0-9]{12}$/);
});

describe('a wrapped key', () => {
  const sender = newIdentity();
  const reader = newIdentity();
  const key = newIdentity().sk;

  test('opens for its reader alone, from its sender alone, for its text alone', () => {
    const wrapped = wrapKey(sender, reader.pk, key, 'chat');
    expect(unwrapKey(reader, sender.pk, wrapped, 'chat')).toEqual(key);

    const other = newIdentity();
    // Flips one bit in a copy, so the original stays whole for the next field.
    const changed = (field: 'e' | 'n' | 'c') => {
      const bytes = fromB64(wrapped[field]);
      bytes[9] = (bytes[9] ?? 0) ^ 1;
      return { ...wrapped, [field]: toB64(bytes) };
    };
    expect(() => unwrapKey(other, sender.pk, wrapped, 'chat')).toThrow();
    expect(() => unwrapKey(reader, other.pk, wrapped, 'chat')).toThrow();
    expect(() => unwrapKey(reader, sender.pk, wrapped, 'another chat')).toThrow();
    for (const field of ['e', 'n', 'c'] as const) {
      expect(() => unwrapKey(reader, sender.pk, changed(field), 'chat')).toThrow();
    }
    // One byte short: the length check refuses it before any curve is run.
    const short = { ...wrapped, e: toB64(new Uint8Array(31)) };
    expect(() => unwrapKey(reader, sender.pk, short, 'chat')).toThrow('bad key');
  });

  test('is made from what was prepared for its reader, and each preparation serves once', async () => {
    vi.useFakeTimers();
    warmFor(sender, [reader.pk]);
    warmEphemerals(1);
    // Both warm-ups work between timer pauses, and this runs them to their end.
    await vi.runAllTimersAsync();
    vi.useRealTimers();
    const wraps = await Promise.all(
      Array.from({ length: 4 }, () => wrapKeyAsync(sender, reader.pk, key, 'chat')),
    );
    // Two wraps use the pairs prepared for the reader, the third takes the one from the pool and
    // the fourth makes its own. Four different ephemeral keys show that none served twice.
    expect(new Set(wraps.map(({ e }) => e)).size).toBe(4);
    for (const wrapped of wraps) expect(unwrapKey(reader, sender.pk, wrapped, 'chat')).toEqual(key);
  });
});
