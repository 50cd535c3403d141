import { randomBytes } from '#/platform/random';

/**
 * An id for something that is written. Every retry carries it: the server then knows it again, and nothing stands
 * twice.
 */
export function newClientId(): string {
  return Array.from(randomBytes(12), (byte) => byte.toString(16).padStart(2, '0')).join('');
}
