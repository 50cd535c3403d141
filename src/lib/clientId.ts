import { randomBytes } from '#/platform/random';

/** An id for something that is written. Every retry carries it, so that the server keeps it only once. */
export function newClientId(): string {
  return Array.from(randomBytes(12), (byte) => byte.toString(16).padStart(2, '0')).join('');
}
